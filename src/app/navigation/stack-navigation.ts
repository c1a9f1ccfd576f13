import { Navigation, type ModalOptions, type PageParams } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-names';
import type { TabName } from '../../pages/start/tabs/tab-host';

/** What every stack of the app answers to. */
export interface Stacks extends Pick<
  Navigation,
  'appRootChanged' | 'setAppRoot' | 'modal' | 'closeModals' | 'selectTab' | 'returnToStart'
> {
  pushOn(stack: HTMLIonNavElement, page: PageName, params?: PageParams): Promise<void>;
  popFrom(stack: HTMLIonNavElement): Promise<boolean>;
  replace(stack: HTMLIonNavElement, page: PageName, params?: PageParams): Promise<void>;
  leaveOn(stack: HTMLIonNavElement, result?: unknown): Promise<void>;
  closeModal(result?: unknown, modal?: HTMLIonModalElement): Promise<void>;
}

/** The app's navigation as a page on one stack uses it: it opens and leaves pages there, whichever tab is chosen. */
export class StackNavigation extends Navigation {
  readonly appRootChanged;

  constructor(
    private readonly app: Stacks,
    private readonly stack: HTMLIonNavElement,
  ) {
    super();
    this.appRootChanged = app.appRootChanged;
  }

  push(page: PageName, params?: PageParams): Promise<void> {
    return this.app.pushOn(this.stack, page, params);
  }

  pop(): Promise<boolean> {
    return this.app.popFrom(this.stack);
  }

  setRoot(page: PageName, params?: PageParams): Promise<void> {
    return this.app.replace(this.stack, page, params);
  }

  setAppRoot(page: PageName, params?: PageParams): Promise<void> {
    return this.app.setAppRoot(page, params);
  }

  modal<T = unknown>(page: PageName, params?: PageParams, options?: ModalOptions): Promise<T | undefined> {
    return this.app.modal<T>(page, params, options);
  }

  async closeModal(result?: unknown): Promise<void> {
    // A page that answers late, when it has been closed already, must not close the modal opened since.
    if (this.stack.isConnected) await this.app.closeModal(result, this.stack.closest('ion-modal') ?? undefined);
  }

  closeModals(): Promise<void> {
    return this.app.closeModals();
  }

  leave(result?: unknown): Promise<void> {
    return this.app.leaveOn(this.stack, result);
  }

  selectTab(tab: TabName): Promise<void> {
    return this.app.selectTab(tab);
  }

  returnToStart(tab: 'home' | 'results'): Promise<void> {
    return this.app.returnToStart(tab);
  }
}

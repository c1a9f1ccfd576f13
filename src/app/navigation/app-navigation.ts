// Brings the types of Ionic's elements.
import type {} from '@ionic/angular';
import { Subject } from 'rxjs';
import type { BackButtonEvent } from '../../platform/back-presses';
import { Navigation, type ModalOptions, type PageParams } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-names';
import type { TabHost, TabName } from '../../pages/start/tabs/tab-host';
import type { OpenPages } from './open-pages';
import { PageFocus } from './page-focus';
import { StackNavigation, type Stacks } from './stack-navigation';

type Stack = HTMLIonNavElement;

const OTHER_OVERLAYS = 'ion-alert, ion-action-sheet, ion-loading, ion-popover';
/** Ionic closes overlays with 100; a page on top of another one in a modal goes back first. */
const BEFORE_OVERLAYS = 101;
const LARGE_SCREEN = '(min-width: 768px) and (min-height: 600px)';

export interface StackModal {
  page: PageName;
  params: PageParams;
  backdropDismiss: boolean;
  canDismiss(result: unknown, role?: string): Promise<boolean>;
}

/** The stacks of the whole app: the root, one in each tab, one in each open modal. */
export class AppNavigation extends Navigation implements Stacks {
  private readonly rootChanges = new Subject<PageName>();
  readonly appRootChanged = this.rootChanges.asObservable();

  private root!: Stack;
  private readonly modals: HTMLIonModalElement[] = [];
  private readonly opening = new Set<PageName>();
  /** Stacks on which a page is just being opened, or left: quick second taps do nothing. */
  private readonly pushing = new Set<Stack>();
  private readonly popping = new Set<Stack>();
  /** The elements of the pages that the user sees. */
  private readonly inSight = new Set<Element>();
  private focus?: PageFocus;
  private looking = Promise.resolve();
  /** Ionic draws modals smaller than a large screen. */
  private largeScreen?: MediaQueryList;

  constructor(
    private readonly pages: OpenPages,
    /** Makes a modal that holds a stack with the page. */
    private readonly createModal: (modal: StackModal) => Promise<HTMLIonModalElement>,
    /** Android has a back gesture of its own: one swipe would go back twice. */
    private readonly hasSwipes = true,
  ) {
    super();
  }

  /** Takes over the app's root stack and follows what comes into sight and goes. */
  async begin(root: Stack, firstPage: PageName): Promise<void> {
    this.root = root;
    const document = root.ownerDocument;
    this.focus = new PageFocus(document);
    document.addEventListener('ionNavDidChange', () => void this.look(), true);
    document.addEventListener('ionViewDidLeave', (event) => this.hide(event.target as Element), true);
    document.addEventListener('click', (event) => this.takeBackButton(event), true);
    document.addEventListener('ionBackButton', (event) => this.takeDeviceButton(event as BackButtonEvent));
    // A phone that is turned, or unfolded, may show what lies around an open modal.
    this.largeScreen = document.defaultView?.matchMedia(LARGE_SCREEN);
    this.largeScreen?.addEventListener('change', () => void this.look());
    await root.setRoot(firstPage);
  }

  /** What a page on the given stack uses. On the root stack, that is the navigation of the whole app. */
  on(stack: Stack): Navigation {
    return stack === this.root ? this : new StackNavigation(this, stack);
  }

  async push(page: PageName, params?: PageParams): Promise<void> {
    await this.pushOn(await this.front(), page, params);
  }

  async pop(): Promise<boolean> {
    return this.popFrom(await this.front());
  }

  async setRoot(page: PageName, params?: PageParams): Promise<void> {
    await this.replace(await this.front(), page, params);
  }

  async setAppRoot(page: PageName, params?: PageParams): Promise<void> {
    await this.replace(this.root, page, params);
  }

  async selectTab(tab: TabName): Promise<void> {
    const tabs = this.pages.in(await top(this.root)) as Partial<TabHost> | undefined;
    tabs?.chooseTab?.(tab);
    await this.look();
  }

  async returnToStart(tab: TabName): Promise<void> {
    const stack = (await top(this.root))?.querySelector<Stack>(`[data-tab="${tab}"] > ion-nav`);
    if (await stack?.canGoBack()) await stack!.popToRoot({ animated: false });
  }

  async modal<T = unknown>(page: PageName, params?: PageParams, options?: ModalOptions): Promise<T | undefined> {
    if (this.opening.has(page)) return undefined;
    this.opening.add(page);
    let modal: HTMLIonModalElement;
    try {
      modal = await this.createModal({
        page,
        params: { asModal: true, ...params },
        backdropDismiss: options?.tapOutsideCloses ?? true,
        canDismiss: async (_result, role) => role === undefined || this.mayLeave(stackIn(modal)),
      });
      this.modals.push(modal);
      // The pages that the modal covers need not be refreshed while it opens.
      void this.look();
      await modal.present().catch((error: unknown) => {
        this.forget(modal);
        throw error;
      });
      // The modal has taken the focus as a whole.
      void this.look();
    } finally {
      this.opening.delete(page);
    }
    await modal.onWillDismiss();
    this.hide(modal);
    this.forget(modal);
    const { data } = await modal.onDidDismiss<T>();
    return data;
  }

  /** Forgets a modal as soon as it begins to close, when the pages under it come into sight. */
  private forget(modal: HTMLIonModalElement): void {
    this.modals.splice(this.modals.indexOf(modal), 1);
    void this.look();
  }

  async closeModal(result?: unknown, modal = this.modals.at(-1)): Promise<void> {
    await modal?.dismiss(result);
  }

  async closeModals(): Promise<void> {
    await Promise.all(this.modals.map((modal) => modal.dismiss()));
  }

  async leave(result?: unknown): Promise<void> {
    await this.leaveOn(await this.front(), result);
  }

  async leaveOn(stack: Stack, result?: unknown): Promise<void> {
    const modal = stack.closest('ion-modal');
    if (modal && !(await stack.canGoBack())) await this.closeModal(result, modal);
    else await this.popFrom(stack);
  }

  /** Whether a page lies under the one in front. */
  async canGoBack(): Promise<boolean> {
    return (await this.front()).canGoBack();
  }

  async pushOn(stack: Stack, page: PageName, params?: PageParams): Promise<void> {
    await once(this.pushing, stack, () => stack.push(page, params));
  }

  /** False when the page refused to be left, or is the only one. */
  async popFrom(stack: Stack): Promise<boolean> {
    return once(this.popping, stack, async () => {
      // Removed by its place, since another page may be pushed while this one is asked.
      const place = (await stack.getLength()) - 1;
      return place > 0 && (await this.mayLeave(stack)) && stack.removeIndex(place);
    });
  }

  async replace(stack: Stack, page: PageName, params?: PageParams): Promise<void> {
    await stack.setRoot(page, params);
    if (stack === this.root) this.rootChanges.next(page);
  }

  private async front(): Promise<Stack> {
    const modal = this.modalStacks().at(-1);
    if (modal) return modal;
    return (await top(this.root))?.querySelector<Stack>('[data-chosen-tab] > ion-nav') ?? this.root;
  }

  private modalStacks(): Stack[] {
    return this.modals.map(stackIn).filter((stack) => stack !== null);
  }

  private async mayLeave(stack: Stack | null): Promise<boolean> {
    return !stack || (await this.pages.in(await top(stack))?.canLeave?.()) !== false;
  }

  /** Tells the pages that have come into sight, and those that are covered now. */
  private look(): Promise<void> {
    const look = this.looking.then(async () => {
      const rootPage = await top(this.root);
      const tab = rootPage?.querySelector<Stack>('[data-chosen-tab] > ion-nav');
      const stacks = tab ? [tab, ...this.modalStacks()] : this.modalStacks();
      const tops = await Promise.all(stacks.map(top));
      const isCovered = this.modals.length > 0 && !this.largeScreen?.matches;
      for (const page of rootPage?.querySelectorAll('ion-nav > .ion-page') ?? [])
        this.pages.rest(page, isCovered || !tab?.contains(page));
      const now = new Set<Element>([rootPage, ...tops].filter((page) => page !== undefined));
      for (const page of this.inSight) if (!now.has(page)) this.hide(page);
      for (const page of now) {
        if (this.inSight.has(page)) continue;
        this.inSight.add(page);
        this.pages.tell(page, 'pageShown');
      }
      // A swipe cannot wait for an answer, so pages that may refuse to be left are not swiped away.
      stacks.forEach((stack, i) => (stack.swipeGesture = this.hasSwipes && !this.pages.in(tops[i])?.canLeave));
      this.focus?.moveTo(stacks.length ? tops.at(-1) : rootPage);
    });
    // If this look fails, the next one must still run.
    this.looking = look.catch(() => undefined);
    return look;
  }

  /** Tells the pages in an element that it has left the screen. */
  private hide(element: Element): void {
    for (const page of this.inSight) {
      if (!element.contains(page)) continue;
      this.inSight.delete(page);
      this.pages.tell(page, 'pageHidden');
    }
  }

  /** Ionic's own back button would not ask the page. */
  private takeBackButton(event: Event): void {
    const button = (event.target as Element).closest?.('ion-back-button');
    const stack = button?.closest('ion-nav');
    if (!stack) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    void this.popFrom(stack);
  }

  private takeDeviceButton(event: BackButtonEvent): void {
    const stack = this.modalStacks().at(-1);
    if (!stack || this.root.ownerDocument.querySelector(OTHER_OVERLAYS)) return;
    event.detail.register(BEFORE_OVERLAYS, async (next) => {
      if (await stack.canGoBack()) {
        await this.popFrom(stack);
        return;
      }
      const page = await top(stack);
      // The page is still being loaded, and has nothing to save.
      if (!page) return void stack.closest('ion-modal')?.dismiss();
      // Like a tap on the page's cross, which saves what is being typed and hands the page's result back.
      const cross = page.querySelector<HTMLElement>('.zv-close');
      if (cross) cross.click();
      else next();
    });
  }
}

/** None while the modal is only just being opened, or already gone. */
const stackIn = (modal: Element): Stack | null => modal.querySelector('ion-nav');
const top = async (stack: Stack): Promise<HTMLElement | undefined> => (await stack.getActive())?.element;

async function once(busy: Set<Stack>, stack: Stack, move: () => Promise<boolean>): Promise<boolean> {
  if (busy.has(stack)) return false;
  busy.add(stack);
  try {
    return await move();
  } finally {
    busy.delete(stack);
  }
}

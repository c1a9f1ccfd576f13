import { inject, Injectable, Injector, runInInjectionContext } from '@angular/core';
import type { ModalController } from '@ionic/angular/modal-controller';
import type { StackModal } from './app-navigation';
import { ModalStack } from './modal-stack';
import { TITLE } from './page-focus';

/** The start needs no modals, so their script is loaded later. */
export const loadModals = () => import('@ionic/angular/modal-controller');

/** A screen reader calls a modal what the page in front of it is called. */
function nameDialog(modal: HTMLIonModalElement): void {
  const title = modal.querySelector(`ion-nav > .ion-page:last-child :is(${TITLE})`)?.textContent?.trim();
  if (title) modal.shadowRoot?.querySelector('[role="dialog"]')?.setAttribute('aria-label', title);
}

/** Modals that hold a stack of pages. To make one takes as long as to fill it, so those that were closed are used again. */
@Injectable()
export class PageModals {
  private readonly services = inject(Injector);
  private modals?: ModalController;
  private readonly made: HTMLIonModalElement[] = [];

  async open({ page, params, ...options }: StackModal): Promise<HTMLIonModalElement> {
    // Its pages are taken out only after it has closed.
    const closed = this.made.find((modal) => !modal.isConnected && !modal.firstChild);
    const own = { ...options, componentProps: { page, params } };
    if (closed) {
      document.querySelector('ion-app')?.append(Object.assign(closed, own));
      return closed;
    }
    // The stack is there at once, and need not be waited for.
    const mounted = { keepContentsMounted: true };
    const modals = (this.modals ??= await this.controller());
    const modal = await modals.create({ component: ModalStack, ...own, ...mounted });
    this.made.push(modal);
    modal.addEventListener('ionNavDidChange', () => nameDialog(modal), true);
    return modal;
  }

  private async controller(): Promise<ModalController> {
    const { ModalController } = await loadModals();
    return runInInjectionContext(this.services, () => new ModalController());
  }
}

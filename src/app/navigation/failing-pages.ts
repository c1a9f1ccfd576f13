import { ErrorHandler, inject, Injectable, NgZone, type ApplicationRef, type ViewRef } from '@angular/core';
import type { AngularDelegate } from '@ionic/angular/common';
import { OpenPages } from './open-pages';

type Delegate = ReturnType<AngularDelegate['create']>;

/** Takes a page away again that can't be built, and with it the modal that was opened for it. */
export function dropUnbuilt(delegate: Delegate): Delegate {
  const app = delegate['applicationRef'];
  const attachView = (page: ViewRef): void => {
    app.attachView(page);
    try {
      page.detectChanges();
    } catch (error) {
      page.destroy();
      throw error;
    }
  };
  delegate['applicationRef'] = { attachView } as ApplicationRef;

  const attach = delegate.attachViewToDom.bind(delegate);
  delegate.attachViewToDom = async (stack: Element, ...page) => {
    try {
      return await attach(stack, ...page);
    } catch (error) {
      if (!stack.firstElementChild) void stack.closest('ion-modal')?.dismiss();
      throw error;
    }
  };
  return delegate;
}

/** A page that fails later on must not keep others from being refreshed. */
@Injectable()
export class PageErrors extends ErrorHandler {
  private readonly pages = inject(OpenPages);

  constructor() {
    super();
    inject(NgZone).onMicrotaskEmpty.subscribe(() => this.pages.retry());
  }

  override handleError(error: unknown): void {
    super.handleError(error);
    this.pages.setFailingApart(document.querySelectorAll('.ion-page'));
  }
}

import { ErrorHandler, inject, Injectable, NgZone, type ApplicationRef, type ViewRef } from '@angular/core';
import type { AngularDelegate } from '@ionic/angular/common';
import { OpenPages } from './open-pages';

type Delegate = ReturnType<AngularDelegate['create']>;

/** Takes a page away again that can't be built. */
export function dropUnbuilt(delegate: Delegate): Delegate {
  const app = delegate['applicationRef'];
  let latest: ViewRef | undefined;
  delegate['applicationRef'] = { attachView: (view) => app.attachView((latest = view)) } as ApplicationRef;

  const attach = delegate.attachViewToDom.bind(delegate);
  delegate.attachViewToDom = async (stack: Element, ...page) => {
    latest = undefined;
    const attached = attach(stack, ...page);
    // The view is made, and refreshed for the first time, within that call.
    const view = latest as ViewRef | undefined;
    try {
      return await attached;
    } catch (error) {
      view?.destroy();
      throw error;
    }
  };
  return delegate;
}

/** Closes the modal that was opened for a page when that can't be loaded or built. */
export async function orClose<T>(stack: Element, page: Promise<T>): Promise<T> {
  try {
    return await page;
  } catch (error) {
    if (!stack.firstElementChild) void stack.closest('ion-modal')?.dismiss();
    throw error;
  }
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

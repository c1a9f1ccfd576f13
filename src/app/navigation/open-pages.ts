import type { ChangeDetectorRef } from '@angular/core';
import type { PageHooks } from '../../providers/navigation/navigation';

/** Which page stands in which element. */
export class OpenPages {
  private readonly pages = new WeakMap<Element, PageHooks>();
  private readonly views = new WeakMap<Element, ChangeDetectorRef>();
  private readonly resting = new WeakSet<Element>();

  add(element: Element, page: PageHooks, view?: ChangeDetectorRef): void {
    this.pages.set(element, page);
    if (view) this.views.set(element, view);
  }

  in(element: Element | undefined): PageHooks | undefined {
    return element && this.pages.get(element);
  }

  /** A page of a tab that is not chosen is not refreshed at every reading; it catches up as soon as it is seen. */
  rest(element: Element, rests: boolean): void {
    const view = this.views.get(element);
    if (!view || this.resting.has(element) === rests) return;
    if (rests) {
      this.resting.add(element);
      view.detach();
    } else {
      this.resting.delete(element);
      view.reattach();
      view.detectChanges();
    }
  }
}

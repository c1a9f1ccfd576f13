import type { ChangeDetectorRef } from '@angular/core';
import type { PageHooks } from '../../providers/navigation/navigation';

/** Which page stands in which element. */
export class OpenPages {
  private readonly pages = new WeakMap<Element, PageHooks>();
  private readonly views = new WeakMap<Element, ChangeDetectorRef>();
  private readonly resting = new WeakSet<Element>();
  /** Angular refreshes pages one after the other, and none after one that fails: such pages are refreshed apart. */
  private readonly failing = new Set<Element>();

  add(element: Element, page: PageHooks, view?: ChangeDetectorRef): void {
    this.pages.set(element, page);
    if (view) this.views.set(element, view);
  }

  in(element: Element | undefined): PageHooks | undefined {
    return element && this.pages.get(element);
  }

  /** Tells a page that it is shown or hidden. If it throws an error, the navigation goes on. */
  tell(element: Element, what: 'pageShown' | 'pageHidden'): void {
    try {
      this.pages.get(element)?.[what]?.();
    } catch (error) {
      console.error(error);
    }
  }

  /** A page of a tab that is not chosen is not refreshed at every reading; it catches up as soon as it is seen. */
  rest(element: Element, rests: boolean): void {
    if (!this.views.has(element) || this.resting.has(element) === rests) return;
    if (rests) {
      this.resting.add(element);
      this.failing.delete(element);
      this.views.get(element)?.detach();
    } else {
      this.resting.delete(element);
      this.refresh(element);
    }
  }

  /** Called after an error that may come from one of these pages. Those that fail are refreshed apart from then on. */
  setFailingApart(elements: Iterable<Element>): void {
    for (const element of elements) if (!this.resting.has(element)) this.refresh(element);
  }

  /** Gives failing pages another chance. */
  retry(): void {
    for (const element of this.failing)
      if (element.isConnected) this.refresh(element);
      else this.failing.delete(element);
  }

  private refresh(element: Element): void {
    const view = this.views.get(element);
    try {
      view?.reattach();
      view?.detectChanges();
      this.failing.delete(element);
    } catch (error) {
      if (!this.failing.has(element)) console.error(error);
      this.failing.add(element);
      view?.detach();
    }
  }
}

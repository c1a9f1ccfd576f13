import type { PageHooks } from '../../providers/navigation/navigation';

/** Which page stands in which element. */
export class OpenPages {
  private readonly pages = new WeakMap<Element, PageHooks>();

  add(element: Element, page: PageHooks): void {
    this.pages.set(element, page);
  }

  in(element: Element | undefined): PageHooks | undefined {
    return element && this.pages.get(element);
  }
}

const CONTROLS = 'a[href], button, ion-button, [tabindex="0"]';
export const TITLE = '[role="heading"][aria-level="1"], h1';
/** Where the focus may stay while the page behind changes. */
const ELSEWHERE = 'ion-tab-bar, ion-alert, ion-action-sheet, ion-popover, ion-loading';

/**
 * Keyboards and screen readers go on from where the focus is: at the title of a page that has just come, and at the
 * control that had opened another page once that is left. iPhones give no button the focus that is merely tapped.
 */
export class PageFocus {
  private readonly lastUsed = new WeakMap<Element, HTMLElement>();
  private front?: HTMLElement;
  /** After a tap, the focus shows no ring, not even if something was typed before. */
  private readonly how: FocusOptions & { focusVisible?: boolean } = { preventScroll: true };

  constructor(private readonly document: Document) {
    document.addEventListener('pointerdown', () => (this.how.focusVisible = false), true);
    document.addEventListener('keydown', ({ key }) => key === 'Tab' && (this.how.focusVisible = true), true);
    document.addEventListener('focusin', ({ target }) => this.remember(target), true);
    document.addEventListener(
      'click',
      ({ target }) => {
        const control = this.remember(target);
        // A view within the page may take the place of the one that it stood in.
        if (control) onceInPlace(() => control.isConnected || this.enter(this.front));
      },
      true,
    );
  }

  private remember(target: EventTarget | null): Element | null {
    const control = target instanceof Element ? target.closest<HTMLElement>(CONTROLS) : null;
    const page = control?.closest('.ion-page');
    if (control && page) this.lastUsed.set(page, control);
    return control;
  }

  moveTo(page: HTMLElement | undefined): void {
    this.front = page;
    onceInPlace(() => page === this.front && this.enter(page));
  }

  private enter(page: HTMLElement | undefined): void {
    const { activeElement } = this.document;
    if (!page?.isConnected || page.contains(activeElement) || activeElement?.closest(ELSEWHERE)) return;
    const used = this.lastUsed.get(page);
    if (used?.isConnected) {
      const inner = used.shadowRoot?.querySelector<HTMLElement>('a, button') ?? used;
      inner.focus(this.how);
      if (page.contains(this.document.activeElement)) return;
    }
    const title = [...page.querySelectorAll<HTMLElement>(TITLE)].find(isInSight) ?? page;
    title.tabIndex = -1;
    title.focus(this.how);
  }
}

/** ms in which a page slides in. Moving the focus lays it out once more, which would make it stutter. */
const SLIDE = 400;
const onceInPlace = (work: () => void): void => void setTimeout(work, SLIDE);

/** A slide that comes later stands beside the screen. */
const isInSight = (title: Element): boolean => {
  const { left } = title.getBoundingClientRect();
  return left >= 0 && left < innerWidth;
};

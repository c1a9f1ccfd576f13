import { DestroyRef, Directive, effect, ElementRef, inject, input } from '@angular/core';

const FULL_SIZE = 20;
/** What does not fit in this size takes a second line. */
const SMALLEST = 16;

/**
 * A title in its full size, a smaller one, or on two lines, as its place allows. It is measured only once the page has
 * been laid out: to ask before would lay out the whole page twice.
 */
@Directive({
  selector: '[fittedTitle]',
  host: { '[textContent]': 'fittedTitle()', style: `font-size: ${FULL_SIZE}px; white-space: nowrap` },
})
export class FittedTitle {
  readonly fittedTitle = input.required<string>();
  private readonly line = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private shrunk = false;

  constructor() {
    const watch = new ResizeObserver(() => this.fit());
    inject(DestroyRef).onDestroy(() => watch.disconnect());
    effect(() => {
      this.fittedTitle();
      const place = this.line.parentElement;
      if (!place) return;
      // Observed anew, the place is reported after the next layout.
      watch.unobserve(place);
      watch.observe(place);
    });
  }

  private fit(): void {
    if (this.shrunk) this.draw(FULL_SIZE, 'nowrap');
    const [room, width] = [this.line.clientWidth, this.line.scrollWidth];
    this.shrunk = room > 0 && width > room;
    if (!this.shrunk) return;
    const size = Math.floor((FULL_SIZE * room) / width);
    this.draw(Math.max(size, SMALLEST), size < SMALLEST ? 'normal' : 'nowrap');
  }

  private draw(size: number, whiteSpace: string): void {
    // Two lines of the largest texts are still no higher than the bar.
    const fontSize = whiteSpace === 'normal' ? `min(${size}px, 20px / var(--zv-text-scale, 1))` : `${size}px`;
    Object.assign(this.line.style, { fontSize, whiteSpace });
  }
}

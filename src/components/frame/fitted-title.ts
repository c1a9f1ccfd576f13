import { afterNextRender, DestroyRef, Directive, effect, ElementRef, inject, input } from '@angular/core';

const FULL_SIZE = 20;
/** What does not fit in this size takes a second line. */
const SMALLEST = 16;

/** A title in its full size, a smaller one, or on two lines, as its place allows. */
@Directive({ selector: '[fittedTitle]', host: { '[textContent]': 'fittedTitle()' } })
export class FittedTitle {
  readonly fittedTitle = input.required<string>();
  private readonly line = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    const watch = new ResizeObserver(() => this.fit());
    afterNextRender(() => this.line.parentElement && watch.observe(this.line.parentElement));
    inject(DestroyRef).onDestroy(() => watch.disconnect());
    effect(() => {
      this.fittedTitle();
      queueMicrotask(() => this.fit());
    });
  }

  private fit(): void {
    const { style } = this.line;
    Object.assign(style, { fontSize: `${FULL_SIZE}px`, whiteSpace: 'nowrap' });
    const [room, width] = [this.line.clientWidth, this.line.scrollWidth];
    if (!room || width <= room) return;
    const size = Math.floor((FULL_SIZE * room) / width);
    Object.assign(style, {
      fontSize: `${Math.max(size, SMALLEST)}px`,
      whiteSpace: size < SMALLEST ? 'normal' : 'nowrap',
    });
  }
}

/*
 * Enlarges its host element through a CSS transform, driven by touch events and double clicks.
 * Every gesture is measured against a snapshot that begin takes, so small errors do not add up
 * from one move to the next. All changes end in draw, which brings scale and shift back into their
 * limits before it styles the element.
 */
import { Directive, ElementRef, inject } from '@angular/core';

/**
 * Spreading two fingers to four times their distance from scale 1 still ends at 3.
 */
const LARGEST = 3;

/** Two fingers, or a double tap, enlarge an element; one finger then moves it. */
@Directive({
  selector: '[zoom]',
  host: {
    '[style.touch-action]': '"pan-x pan-y"',
    '(dblclick)': 'toggle()',
    '(touchstart)': 'begin($event)',
    '(touchmove)': 'move($event)',
    '(touchend)': 'end($event)',
  },
})
export class Zoom {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private scale = 1;
  private x = 0;
  private y = 0;
  /**
   * Scale, shift and finger positions at the start of the gesture; apart stays 0 with a single
   * finger.
   */
  private start = { scale: 1, x: 0, y: 0, apart: 0, atX: 0, atY: 0 };

  protected toggle(): void {
    this.scale = this.scale > 1 ? 1 : 2;
    this.draw();
  }

  protected begin(event: TouchEvent): void {
    const [first, second] = event.touches;
    this.start = {
      scale: this.scale,
      x: this.x,
      y: this.y,
      apart: second ? distance(first, second) : 0,
      atX: first.clientX,
      atY: first.clientY,
    };
  }

  protected move(event: TouchEvent): void {
    const [first, second] = event.touches;
    // Fingers 100 px apart that spread to 200 double the scale the gesture began with. The check
    // of apart also avoids a division by zero.
    if (second && this.start.apart) this.scale = (this.start.scale * distance(first, second)) / this.start.apart;
    else if (this.scale > 1) {
      this.x = this.start.x + first.clientX - this.start.atX;
      this.y = this.start.y + first.clientY - this.start.atY;
    } else return;
    // Reached only when the element itself changes; at normal size a single finger returns
    // earlier, so the slides can still scroll.
    event.preventDefault();
    this.draw();
  }

  protected end(event: TouchEvent): void {
    // A finger stays down after a pinch. Without a new snapshot its shift would be measured from
    // the old start, and the picture would jump.
    if (event.touches.length) this.begin(event);
  }

  private draw(): void {
    this.scale = Math.min(Math.max(this.scale, 1), LARGEST);
    const { offsetWidth, offsetHeight, style } = this.element;
    const within = (at: number, size: number) => {
      // Half of what the element has grown: 300 px wide at scale 2 gives 150, so a shift of 180
      // becomes 150. At scale 1 it is 0, which also centres the element again.
      const room = ((this.scale - 1) * size) / 2;
      return Math.min(Math.max(at, -room), room);
    };
    this.x = within(this.x, offsetWidth);
    this.y = within(this.y, offsetHeight);
    style.transform = this.scale > 1 ? `translate(${this.x}px, ${this.y}px) scale(${this.scale})` : '';
    // While enlarged, the browser must not scroll, as the finger moves the picture instead.
    style.touchAction = this.scale > 1 ? 'none' : 'pan-x pan-y';
  }
}

/**
 * A const below the class is enough, because the methods call it only after the module has loaded.
 */
const distance = (a: Touch, b: Touch): number => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);

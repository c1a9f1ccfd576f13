import { Directive, input, linkedSignal } from '@angular/core';
import type { NeedleView } from './view-model/top-dials';

/** Degrees that nobody sees, a third of a pixel at the tip: readings that waver so little don't move the needle. */
const STILL = 0.25;
/** Degrees that are less than a pixel at the tip: such a step is taken at once, since a glide would look the same. */
const GLIDES = 0.75;
/** How long a glide takes, ms; the dials' style sheet says the same. */
const GLIDE = 500;

interface Place {
  angle: number;
  glides: boolean;
  /** When the last glide ends. A small step before then would make the needle leap to its end. */
  arrives: number;
}

/**
 * Turns a drawing about the pivot of its dial. It has an element of its own over the dial's, so that the browser moves it
 * without painting anything anew.
 */
@Directive({
  selector: 'svg[zvNeedle]',
  host: {
    class: 'zv-needle',
    '[id]': 'zvNeedle().id',
    '[style.transform]': '"rotate(" + place().angle + "deg)"',
    '[style.transition]': 'place().glides ? null : "none"',
    '[style.visibility]': 'zvNeedle().visible ? null : "hidden"',
    '[attr.fill]': 'zvNeedle().color',
  },
})
export class Needle {
  readonly zvNeedle = input.required<NeedleView>();

  protected readonly place = linkedSignal<number, Place>({
    source: () => this.zvNeedle().angle,
    computation: (angle, shown) => {
      const step = Math.abs(angle - (shown?.value.angle ?? angle));
      if (shown && step < STILL) return shown.value;
      const now = performance.now();
      const arrives = step >= GLIDES ? now + GLIDE : (shown?.value.arrives ?? 0);
      return { angle, glides: now < arrives, arrives };
    },
  });
}

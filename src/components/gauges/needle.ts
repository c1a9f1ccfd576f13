import { Directive, input, linkedSignal } from '@angular/core';
import type { NeedleView } from './view-model/top-dials';

/** Degrees that nobody sees, a third of a pixel at the tip: readings that waver so little don't move the needle. */
const STILL = 0.25;

/**
 * Turns a drawing about the pivot of its dial. It has an element of its own over the dial's, so that the browser moves it
 * without painting anything anew.
 */
@Directive({
  selector: 'svg[zvNeedle]',
  host: {
    class: 'zv-needle',
    '[id]': 'zvNeedle().id',
    '[style.transform]': '"rotate(" + angle() + "deg)"',
    '[style.visibility]': 'zvNeedle().visible ? null : "hidden"',
    '[attr.fill]': 'zvNeedle().color',
  },
})
export class Needle {
  readonly zvNeedle = input.required<NeedleView>();

  protected readonly angle = linkedSignal<number, number>({
    source: () => this.zvNeedle().angle,
    computation: (angle, shown) => (shown && Math.abs(angle - shown.value) < STILL ? shown.value : angle),
  });
}

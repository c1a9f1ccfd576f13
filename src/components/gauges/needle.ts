import { Directive, input } from '@angular/core';
import type { NeedleView } from './view-model/top-dials';

/** Turns an SVG group about the pivot of its dial, which stands at 0, 0. */
@Directive({
  selector: '[zvNeedle]',
  host: {
    class: 'zv-needle',
    '[id]': 'zvNeedle().id',
    '[style.transform]': '"rotate(" + zvNeedle().angle + "deg)"',
    '[style.visibility]': 'zvNeedle().visible ? null : "hidden"',
    '[attr.fill]': 'zvNeedle().color',
  },
})
export class Needle {
  readonly zvNeedle = input.required<NeedleView>();
}

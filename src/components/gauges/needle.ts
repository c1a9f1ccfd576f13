import { Directive, input } from '@angular/core';
import type { NeedleView } from './view-model/top-dials';

/**
 * Turns a drawing about the pivot of its dial. It has an element of its own over the dial's, so that the browser moves it
 * without painting anything anew.
 */
@Directive({
  selector: 'svg[zvNeedle]',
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

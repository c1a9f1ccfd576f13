/*
 * Shows two dots, of which the one for the current page is lit, and tells a screen reader the page
 * in words, as the dots themselves hold no text.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** Which of a view's two pages is on the screen. */
@Component({
  selector: 'zv-pager-dots',
  template: `
    <i [class.lit]="!second()"></i>
    <i [class.lit]="second()"></i>
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      gap: 9px;
    }
    i {
      width: 9px;
      height: 9px;
      border-radius: 50%;
      background: #c3ccd6;
    }
    .lit {
      background: var(--zv-ink);
    }
  `,
  host: { role: 'img', '[attr.aria-label]': 'second() ? "Page 2 of 2" : "Page 1 of 2"' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PagerDots {
  /**
   * False lights the first dot, true the second.
   */
  readonly second = input.required<boolean>();
}

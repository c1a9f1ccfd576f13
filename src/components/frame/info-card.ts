/*
 * Draws a card with an optional heading over formatted text, and nothing while both inputs are
 * empty. Links put in through `innerHTML` carry no Angular handlers, so one click listener on the
 * host catches their taps as they bubble up and passes the address on.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { informationCircle } from 'ionicons/icons';
import { BROWSER } from '../../platform/tokens';
import { Icon } from '../icons/icon';

/**
 * What a page is about, at its end. The text may be formatted (bold, paragraphs, lists); it is sanitised. Its links open
 * in the phone's browser.
 */
@Component({
  selector: 'zv-info-card',
  imports: [Icon],
  template: `
    @if (html() || title()) {
      <div class="zv-card zv-card-text">
        <zv-icon name="information-circle" aria-hidden="true" />
        @if (title(); as text) {
          <h3>{{ text }}</h3>
        }
        <div [innerHTML]="html()"></div>
      </div>
    }
  `,
  styles: `
    zv-icon {
      display: block;
      margin: 0 auto 10px;
      font-size: 28px;
    }
    h3 {
      color: var(--zv-ink);
      text-align: center;
    }
  `,
  host: { '[attr.title]': 'null', '(click)': 'follow($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InfoCard {
  private readonly browser = inject(BROWSER);
  readonly html = input<string>('');
  readonly title = input<string>();

  constructor() {
    addIcons({ informationCircle });
  }

  protected follow(tap: Event): void {
    // A tap can land on bold text inside a link, so the nearest enclosing `a` counts; beside links
    // the result is null.
    const link = tap.target instanceof Element ? tap.target.closest('a') : null;
    if (!link) return;
    // Otherwise the app's own view would follow the link as well.
    tap.preventDefault();
    void this.browser.outside(link.href);
  }
}

import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { informationCircle } from 'ionicons/icons';

/** What a page is about, at its end. The text may be formatted (bold, paragraphs, lists); it is sanitised. */
@Component({
  selector: 'zv-info-card',
  imports: [IonIcon],
  template: `
    @if (html() || title()) {
      <div class="zv-card zv-card-text">
        <ion-icon name="information-circle" aria-hidden="true" />
        @if (title(); as text) {
          <h3>{{ text }}</h3>
        }
        <div [innerHTML]="html()"></div>
      </div>
    }
  `,
  styles: `
    ion-icon {
      display: block;
      margin: 0 auto 10px;
      font-size: 28px;
    }
    h3 {
      color: var(--zv-ink);
      text-align: center;
    }
  `,
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InfoCard {
  readonly html = input<string>('');
  readonly title = input<string>();

  constructor() {
    addIcons({ informationCircle });
  }
}

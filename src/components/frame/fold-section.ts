import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';

/**
 * A block of rows under a header that folds it. Whoever keeps the open flag binds it: `[(open)]="..."`.
 * Marks of one's own in the header: `<span mark>..</span>`.
 */
@Component({
  selector: 'zv-fold-section',
  imports: [IonIcon],
  template: `
    <button
      type="button"
      class="head"
      [class.pale]="colour() === 'pale'"
      [attr.aria-expanded]="open()"
      (click)="open.set(!open())"
    >
      @if (icon(); as name) {
        <ion-icon [name]="name" aria-hidden="true" />
      }
      <span class="title">{{ title() }}</span>
      <ng-content select="[mark]" />
      <ion-icon class="sign" [name]="open() ? 'remove' : 'add'" aria-hidden="true" />
    </button>
    @if (open()) {
      <div class="zv-rows"><ng-content /></div>
    }
  `,
  styles: `
    .head {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 50px;
      padding: 4px 12px 4px 16px;
      border: 0;
      background: var(--zv-bar);
      color: #ffffff;
      font: inherit;
      font-size: 18px;
      font-weight: 600;
      text-align: start;
    }
    .head.pale {
      background: var(--ion-color-light);
      color: var(--zv-ink);
    }
    .head:focus-visible {
      outline: 3px solid var(--ion-color-warning);
      outline-offset: -3px;
    }
    .head ion-icon {
      flex: none;
      font-size: 24px;
    }
    .head + .zv-rows {
      border-top: 0;
    }
    .title {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
  `,
  host: { class: 'zv-card', '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FoldSection {
  readonly title = input.required<string>();
  readonly open = model(false);
  readonly colour = input<'bar' | 'pale'>('bar');
  readonly icon = input<string>();

  constructor() {
    addIcons({ add, remove });
  }
}

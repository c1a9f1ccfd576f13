import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { finishEntry } from '../../../../components/entries/finish-entry';
import type { RowButton } from './row-buttons';

const TAKES_AWAY: readonly RowButton['text'][] = ['Clear', 'Deactivate'];

/** What can be done with a reading, below its row. */
@Component({
  selector: 'zv-test-buttons',
  imports: [IonButton],
  template: `
    @for (button of buttons(); track button.text) {
      <ion-button
        size="small"
        shape="round"
        [fill]="button.text === 'Deactivate' || button.isChosen === false ? 'outline' : 'solid'"
        [attr.aria-pressed]="button.isChosen"
        [color]="takesAway(button) ? 'danger' : 'primary'"
        (click)="act(button)"
        >{{ button.text }}</ion-button
      >
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      justify-content: end;
      gap: 8px;
      padding: 0 12px 10px;
    }
  `,
})
export class TestButtons {
  readonly buttons = input.required<readonly RowButton[]>();

  protected act(button: RowButton): void {
    finishEntry();
    button.act();
  }

  protected takesAway({ text }: RowButton): boolean {
    return TAKES_AWAY.includes(text);
  }
}

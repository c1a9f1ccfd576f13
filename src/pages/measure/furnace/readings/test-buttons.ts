import { Component, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { finishEntry } from '../../../../components/entries/finish-entry';
import type { RowButton } from './row-buttons';

const TAKES_AWAY: readonly RowButton['text'][] = ['Clear', 'Deactivate'];

/** The analyzer takes some seconds for these. */
const TAKES_TIME: readonly RowButton['text'][] = ['Activate', 'Deactivate'];
/** ms after which the analyzer may be told again. */
const PATIENCE = 12_000;

/** What can be done with a reading, below its row. */
@Component({
  selector: 'zv-test-buttons',
  imports: [IonButton, IonSpinner],
  template: `
    @for (button of buttons(); track button.text) {
      <ion-button
        size="small"
        shape="round"
        [fill]="button.text === 'Deactivate' || button.isChosen === false ? 'outline' : 'solid'"
        [attr.aria-pressed]="button.isChosen"
        [color]="takesAway(button) ? 'danger' : 'primary'"
        [disabled]="told() === button.text"
        (click)="act(button)"
      >
        @if (told() === button.text) {
          <ion-spinner slot="start" name="crescent" aria-hidden="true" />
        }
        {{ button.text }}
      </ion-button>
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
    ion-spinner {
      --color: currentColor;
      width: 20px;
      height: 20px;
      margin-inline-end: 8px;
    }
  `,
})
export class TestButtons {
  readonly buttons = input.required<readonly RowButton[]>();

  /** The button that was tapped last, until it is gone: then the analyzer has done it, and may be told again. */
  protected readonly told = linkedSignal<readonly RowButton[], string | undefined>({
    source: this.buttons,
    computation: (buttons, before) => buttons.find(({ text }) => text === before?.value)?.text,
  });
  private patience?: ReturnType<typeof setTimeout>;

  protected act(button: RowButton): void {
    finishEntry();
    button.act();
    if (!TAKES_TIME.includes(button.text)) return;
    this.told.set(button.text);
    clearTimeout(this.patience);
    this.patience = setTimeout(() => this.told.set(undefined), PATIENCE);
  }

  protected takesAway({ text }: RowButton): boolean {
    return TAKES_AWAY.includes(text);
  }
}

/*
 * Shows an Ionic alert with one number field per entry and resolves to the typed texts by entry
 * name, or to undefined when the alert closes by anything but Submit. The Submit handler marks
 * fields that the browser could not parse, so a mistyped value can be told from an empty one.
 */
import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { AskOnce } from '../../../providers/dialogs/ask-once';
import type { EntryPrompt } from '../../../providers/engine/sides/charge-side';

/** Stands for what is no number, such as "10-12": the browser gives it as an empty text. */
const UNREADABLE = 'NaN';

/** Asks for numbers in an alert. */
@Injectable()
export class AlertNumberPrompt implements EntryPrompt {
  private readonly alerts = inject(AlertController);
  private readonly questions = new AskOnce();

  async ask(title: string, entries: Parameters<EntryPrompt['ask']>[1]): Promise<Record<string, string> | undefined> {
    const typed = await this.questions.ask(title, async () => {
      const alert: HTMLIonAlertElement = await this.alerts.create({
        header: title,
        inputs: entries.map((entry) => ({
          ...entry,
          type: 'number',
          attributes: { step: 'any', inputmode: 'decimal' },
        })),
        buttons: [
          { text: 'Cancel', role: 'cancel' },
          {
            text: 'Submit',
            role: 'submit',
            handler: (values: Record<string, string>) => {
              // Inputs and entries are paired by position, so the alert has to render the fields
              // in the order of `entries`.
              const fields = alert.querySelectorAll('input');
              const unreadable = entries.filter((_, place) => fields[place].validity.badInput);
              // Ionic merges what a handler returns into the dismiss data, so this `values`
              // replaces the one it collected itself. With "10-12" typed, '' becomes 'NaN'.
              return { values: { ...values, ...Object.fromEntries(unreadable.map(({ name }) => [name, UNREADABLE])) } };
            },
          },
        ],
      });
      await alert.present();
      const { role, data } = await alert.onDidDismiss<{ values: Record<string, string> }>();
      return role === 'submit' ? (data?.values ?? {}) : null;
    });
    return typed ?? undefined;
  }
}

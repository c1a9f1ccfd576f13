/*
 * Defines a prompt for numbers as an abstract class, which unlike an interface exists at run time
 * and can serve as an injection token, and implements it with an Ionic alert that has one number
 * field per entry.
 */
import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular';

export interface NumberEntry {
  name: string;
  placeholder: string;
  value: string;
}

/** Asks for numbers. */
export abstract class NumberPrompt {
  /** The entries as typed, by name; none when the user gave up. */
  abstract ask(title: string, entries: readonly NumberEntry[]): Promise<Record<string, string> | undefined>;
}

@Injectable()
export class AlertNumberPrompt extends NumberPrompt {
  private readonly alerts = inject(AlertController);

  async ask(title: string, entries: readonly NumberEntry[]): Promise<Record<string, string> | undefined> {
    const alert = await this.alerts.create({
      header: title,
      inputs: entries.map((entry) => ({ ...entry, type: 'number', attributes: { step: 'any', inputmode: 'decimal' } })),
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Submit', role: 'submit' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values: Record<string, string> }>();
    // A tap on the backdrop has a role of its own and so counts as giving up; Submit without data
    // gives an empty record instead.
    return role === 'submit' ? (data?.values ?? {}) : undefined;
  }
}

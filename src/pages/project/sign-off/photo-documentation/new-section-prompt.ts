/*
 * Opens an alert with one text field and hands back what was typed, through AskOnce under the key
 * 'name'.
 */
import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { AskOnce } from '../../../../providers/dialogs/ask-once';

/** Asks for a section's name; empty when the user thinks better of it. */
@Injectable()
export class NewSectionPrompt {
  private readonly alerts = inject(AlertController);
  private readonly questions = new AskOnce();

  async ask(): Promise<string> {
    const name = await this.questions.ask('name', async () => {
      const alert = await this.alerts.create({
        header: 'Add New Section',
        inputs: [{ name: 'name', type: 'text', placeholder: 'New Section Name' }],
        buttons: [
          { text: 'Cancel', role: 'cancel' },
          { text: 'Create', role: 'create' },
        ],
      });
      await alert.present();
      const { role, data } = await alert.onDidDismiss<{ values?: { name?: string } }>();
      // Any role but 'create' gives null, which ask turns into an empty string. "Create" with
      // nothing typed ends as the same empty string, so callers can't tell the two apart.
      return role === 'create' ? (data?.values?.name ?? '') : null;
    });
    return name ?? '';
  }
}

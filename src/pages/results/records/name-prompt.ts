import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { AskOnce } from '../../../providers/dialogs/ask-once';

/** Asks for a project's name. */
@Injectable({ providedIn: 'root' })
export class NamePrompt {
  private readonly alerts = inject(AlertController);
  private readonly questions = new AskOnce();

  /** Gives the text as it was typed; null when the user thinks better of it. */
  ask(header: string, message: string | undefined, placeholder: string, button: string): Promise<string | null> {
    return this.questions.ask(header, async () => {
      const alert = await this.alerts.create({
        header,
        message,
        inputs: [{ name: 'name', type: 'text', placeholder }],
        buttons: [
          { text: 'Cancel', role: 'cancel' },
          { text: button, role: 'confirm' },
        ],
      });
      await alert.present();
      const { role, data } = await alert.onDidDismiss<{ values?: { name?: string } }>();
      return role === 'confirm' ? (data?.values?.name ?? '') : null;
    });
  }
}

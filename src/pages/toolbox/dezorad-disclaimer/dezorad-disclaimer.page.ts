/*
 * Shows the notes on electrical measuring in a modal and lets the user confirm them. Confirming
 * first marks the disclaimer as accepted in the shared global variables and then closes the modal.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';

/** What to heed when measuring electrically, opened as a modal from the clamp meters. */
@Component({
  selector: 'page-dezorad-disclaimer',
  imports: [IonHeader, IonContent, IonFooter, IonButton, PageHeader],
  templateUrl: './dezorad-disclaimer.page.html',
  styles: `
    h2 {
      margin: 20px 0 8px;
      font-size: 17px;
      font-weight: 700;
      text-decoration: underline;
    }
    ul {
      margin: 0 0 12px;
      padding-inline-start: 22px;
    }
    li {
      margin-bottom: 12px;
    }
  `,
})
export class DezoradDisclaimerPage {
  private readonly globalVars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);

  async confirmation(): Promise<void> {
    // Runs before the modal is closed, so code that resumes once the modal has gone runs after
    // this call. Closing the page by any route that bypasses this method leaves the acceptance
    // unset.
    this.globalVars.setDezoradDisclaimerAccepted();
    await this.navigation.closeModal();
  }
}

/*
 * Shows the disclaimer in a modal and closes it when the user confirms. It keeps no state and
 * hands no result to the navigation, so the closing itself is the only sign of confirmation.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { Navigation } from '../../../providers/navigation/navigation';

/** What every user reads once. The page that opens it notes that it has been read. */
@Component({
  selector: 'page-disclaimer',
  imports: [IonHeader, IonContent, IonFooter, IonButton, PageHeader],
  templateUrl: './disclaimer.page.html',
  styles: `
    li {
      margin-bottom: 12px;
    }
    ul {
      margin: 0 0 12px;
      padding-inline-start: 22px;
    }
    b {
      color: var(--zv-ink);
    }
  `,
})
export class ZVDisclaimerPage {
  private readonly navigation = inject(Navigation);

  /**
   * Waits for the closing, so an error in it reaches the caller.
   */
  async confirmation(): Promise<void> {
    await this.navigation.closeModal();
  }
}

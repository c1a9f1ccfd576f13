import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { Navigation } from '../../../providers/navigation/navigation';

/** The Home tab while a system is being evacuated. */
@Component({
  selector: 'page-home',
  imports: [IonButton, IonContent, IonHeader, PageHeader],
  template: `
    <ion-header><zv-page-header title="System Evacuation" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <div class="zv-card zv-card-text">
          The test mode is "System Evacuation". The gauges and all readings stand on the measuring screen.
        </div>
        <ion-button class="zv-submit" expand="block" (click)="measure()">Measuring Screen</ion-button>
      </div>
    </ion-content>
  `,
})
export class HomePage {
  private readonly navigation = inject(Navigation);

  async measure(): Promise<void> {
    await this.navigation.setRoot('VOZPage');
  }
}

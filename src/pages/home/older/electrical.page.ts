import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { Navigation } from '../../../providers/navigation/navigation';

/** The Home tab while only voltages, currents and powers are measured. */
@Component({
  selector: 'page-electrical',
  imports: [IonButton, IonContent, IonHeader, PageHeader],
  template: `
    <ion-header><zv-page-header title="Electrical" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <ion-button class="zv-submit" expand="block" (click)="measure()">Electrical Measurements</ion-button>
        <ion-button class="zv-submit" expand="block" fill="outline" (click)="leave()">Measuring Screen</ion-button>
      </div>
    </ion-content>
  `,
})
export class ElectricalPage {
  private readonly navigation = inject(Navigation);

  async measure(): Promise<void> {
    await this.navigation.push('VozModalSubpageElectricalMeasurementsPage', { isPushed: true });
  }

  async leave(): Promise<void> {
    await this.navigation.setRoot('VOZPage');
  }
}

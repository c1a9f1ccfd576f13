import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';

/** Kept for its name; nothing stands on it. */
@Component({
  selector: 'page-special-tests-equipment',
  imports: [IonContent, IonHeader, PageHeader],
  template: `<ion-header><zv-page-header title="Equipment" /></ion-header><ion-content />`,
})
export class SpecialTestsEquipmentPage {}

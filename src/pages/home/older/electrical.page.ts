/*
 * Shows the latest power of the two parts of the system and leads on to the pages where measuring
 * is done. The page keeps no readings of its own: the template asks the engine for both values and
 * leaves all changes of page to the navigation.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { InfoCard } from '../../../components/frame/info-card';
import { PageHeader } from '../../../components/frame/page-header';
import { ValueRow } from '../../../components/rows/value-row';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { Navigation } from '../../../providers/navigation/navigation';

/** The Home tab while only voltages, currents and powers are measured. */
@Component({
  selector: 'page-electrical',
  imports: [IonButton, IonContent, IonHeader, InfoCard, PageHeader, ValueRow],
  template: `
    <ion-header><zv-page-header title="Electrical" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <section class="zv-card">
          <zv-value-row label="Evaporator Fan Power" [value]="power('power_ahu')" [readOnly]="true" />
          <zv-value-row label="Condensing Unit Power" [value]="power('power_condenser')" [readOnly]="true" />
        </section>
        <ion-button class="zv-submit" expand="block" (click)="measure()">Electrical Measurements</ion-button>
        <ion-button class="zv-submit" expand="block" fill="outline" (click)="leave()">Measuring Screen</ion-button>
        <zv-info-card [html]="ABOUT" />
      </div>
    </ion-content>
  `,
})
export class ElectricalPage {
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  /**
   * Bound as HTML by the info card, hence the tags in the text.
   */
  protected readonly ABOUT =
    'Voltage, current and power of the evaporator fan and of the condensing unit, typed in or captured from a clamp ' +
    'meter. With them the app calculates the <b>EER</b> (Energy Efficiency Ratio) of the system.';

  /** The power as it was measured last. */
  protected power(key: 'power_ahu' | 'power_condenser'): string {
    // Reads the engine anew at each call, so the rows follow later measurements. The engine also
    // does the formatting, which keeps units and rounding out of this page.
    return this.engine.prettifyData(this.engine.data[key], 'power');
  }

  /**
   * Pushed, unlike the measuring screen below, and the parameter tells the opened page so.
   */
  async measure(): Promise<void> {
    await this.navigation.push('VozModalSubpageElectricalMeasurementsPage', { isPushed: true });
  }

  /**
   * Sets the measuring screen as the root instead of pushing it over this page.
   */
  async leave(): Promise<void> {
    await this.navigation.setRoot('VOZPage');
  }
}

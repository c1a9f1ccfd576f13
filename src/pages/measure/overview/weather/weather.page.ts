/*
 * Lists the air conditions that the shared engine holds as read-only rows, and offers a button to
 * request the weather as long as the engine has no temperature. The page keeps no copy of the
 * readings: its getters go to the engine and to the chosen units whenever the template is checked.
 * A tap only starts the request, so new values reach the screen through the engine's state and not
 * through a returned result.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { location } from 'ionicons/icons';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { Icon } from '../../../../components/icons/icon';
import { ValueRow } from '../../../../components/rows/value-row';
import { hasReading } from '../../../../providers/engine/formulas/presence';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { APP_SETTINGS } from '../../../../providers/settings/app-settings.provider';
import { weatherNote } from './weather-credit';
import { weatherRows, type WeatherRow } from './weather-rows';

/** The air around the system: its pressure from the place, the rest from the weather service. */
@Component({
  selector: 'page-weather-conditions',
  imports: [IonHeader, IonContent, Icon, IonButton, PageHeader, ValueRow, InfoCard],
  template: `
    <ion-header>
      <zv-page-header title="Weather Conditions" />
    </ion-header>
    <ion-content>
      <div class="zv-form">
        <div class="zv-card">
          @for (row of rows; track row.label) {
            <zv-value-row [label]="row.label" [unit]="row.unit" [value]="row.value" [readOnly]="true">
              <zv-icon class="pin" name="location" aria-hidden="true" />
            </zv-value-row>
          }
        </div>
        @if (!temperatureKnown) {
          <ion-button expand="block" fill="outline" (click)="getWeather()">Get Weather</ion-button>
        }
        <zv-info-card [html]="about" />
      </div>
    </ion-content>
  `,
  styles: `
    .pin {
      flex: none;
      font-size: 22px;
      color: var(--ion-color-primary);
    }
  `,
})
export class VozModalSubpageWeatherConditionsPage {
  protected readonly engine = inject(RAVAzedavo);
  private readonly vars = inject(GlobalVars);
  /**
   * Built once with the page, from the credit URL that the settings hold at that moment.
   */
  protected readonly about = weatherNote(inject(APP_SETTINGS).weatherCreditURL);

  constructor() {
    // Registers the icon under the name that the template uses for the pin.
    addIcons({ location });
  }

  protected get rows(): WeatherRow[] {
    // Asked again at each check, so a change of units shows without reopening the page. The
    // template tracks rows by label, so two rows must not share one.
    return weatherRows(this.engine, this.vars.units);
  }

  protected get temperatureKnown(): boolean {
    // The temperature alone decides whether the button is offered, whatever else is known.
    return hasReading(this.engine.weather.currently.temperature);
  }

  protected getWeather(): void {
    // Nothing waits for the outcome here; the button disappears once the engine holds a
    // temperature.
    void this.engine.getWeatherData(true);
  }
}

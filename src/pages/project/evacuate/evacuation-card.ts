import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { refresh } from 'ionicons/icons';
import { TextRow } from '../../../components/rows/text-row';
import { BROWSER } from '../../../platform/tokens';
import type { EvacuationFields } from '../../../providers/global-vars/fields/partner';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { DurationRow } from './duration-row';

const TIMES = [
  { field: 'evacuation_time', label: 'Evacuation Time', unit: 'HH:mm:ss' },
  { field: 'decay_time', label: 'Decay Time', unit: 'HH:mm:ss' },
] as const;
const VACUUMS = [
  { field: 'ultimate_vacuum', label: 'Ultimate Vacuum', unit: 'Microns' },
  { field: 'final_decay_vacuum', label: 'Final Decay Vacuum', unit: 'Microns' },
] as const;

/**
 * The results of an evacuation: typed in until the vacuum gauge's own app has handed them over. Any app can open the
 * link that does so, so they are shown as text only.
 */
@Component({
  selector: 'zv-evacuation',
  imports: [IonButton, IonIcon, DurationRow, TextRow],
  template: `
    <ion-button expand="block" fill="outline" color="sarnell" (click)="openZephlonApp()">
      <ion-icon slot="start" name="refresh" aria-hidden="true" />Open Zephlon App
    </ion-button>
    <section class="zv-card">
      @if (record().zephlon_evacuation_completed) {
        @for (row of results; track row.field) {
          <div class="zv-row">
            <span class="zv-row-label">{{ row.label }} ({{ row.unit }})</span>
            <span class="zv-row-value">{{ record()[row.field] }}</span>
          </div>
        }
      } @else {
        @for (row of times; track row.field) {
          <zv-duration-row
            [label]="row.label + ' (' + row.unit + ')'"
            [value]="record()[row.field]"
            (valueChange)="record()[row.field] = $event"
          />
        }
        @for (row of vacuums; track row.field) {
          <zv-text-row
            kind="number"
            [unit]="row.unit"
            [label]="row.label"
            [value]="record()[row.field]"
            (valueChange)="record()[row.field] = $event"
          />
        }
      }
    </section>
  `,
  styles: ':host { display: block; }',
})
export class EvacuationCard {
  private readonly browser = inject(BROWSER);
  private readonly vars = inject(GlobalVars);
  readonly record = input.required<EvacuationFields>();
  /** The key of the project, or of an earlier customer of the quick tests. */
  readonly project = input.required<string>();

  protected readonly times = TIMES;
  protected readonly vacuums = VACUUMS;
  protected readonly results = [...TIMES, ...VACUUMS];

  constructor() {
    addIcons({ refresh });
  }

  /** Notes the beginning first: the gauge's app covers this one for as long as the evacuation takes. */
  protected async openZephlonApp(): Promise<void> {
    await this.vars.beginEvacuation(this.project());
    await this.browser.outside('zephlon://evacuate').catch(() => undefined);
  }
}

/*
 * Shows one finished recording as a read-only list of labels and texts. The recording comes in as
 * a navigation parameter, and the rows are worked out from it whenever the template reads them,
 * with defaults for what is missing.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { ValueRow } from '../../../components/rows/value-row';
import { writeDate } from '../../../providers/global-vars/dates';

interface Recording {
  timestamp_created?: number;
  /** ms */
  total_time?: number;
  min?: number | string;
  max?: number | string;
  average?: number | string;
  recorded_data?: { units?: string }[];
}

/** A recording of a clamp meter. */
@Component({
  selector: 'page-dezorad-test',
  imports: [IonContent, IonHeader, PageHeader, ValueRow],
  template: `
    <ion-header><zv-page-header title="Electrical" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <div class="zv-card">
          @for (row of rows; track row[0]) {
            <zv-value-row [label]="row[0]" [value]="row[1]" [readOnly]="true" />
          }
        </div>
      </div>
    </ion-content>
  `,
})
export class DezoradTestPage {
  /** Navigation parameter: what the test keeps. */
  data: Recording = {};

  /**
   * The labels also serve as tracking keys in the template, so they have to differ from each
   * other.
   */
  protected get rows(): [label: string, value: string][] {
    const { average, max, min, recorded_data = [], timestamp_created, total_time = 0 } = this.data;
    // The last reading's unit is used for all three values; without readings they stand without a
    // unit.
    const unit = recorded_data.at(-1)?.units ?? '';
    // Just a missing value becomes dashes; a measured 0 is shown.
    const reading = (value: number | string | undefined) => (value === undefined ? '--' : `${value} ${unit}`.trim());
    // Rounded before it is split, so that 59,700 ms gives 1:00 and not 0:60.
    const seconds = Math.round(total_time / 1000);
    return [
      ['Recorded', timestamp_created ? writeDate(new Date(timestamp_created)) : '--'],
      ['Length', `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')} min`],
      ['Minimum', reading(min)],
      ['Average', reading(average)],
      ['Maximum', reading(max)],
      ['Readings', String(recorded_data.length)],
    ];
  }
}

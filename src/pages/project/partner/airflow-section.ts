/*
 * Shows the airflow part of a partner's project: maintenance tasks, the return and supply air, and
 * the class of the airflow, which the parent works out and passes in. Typed temperatures and
 * humidities go through take into the engine's shared data, where the moisture values are then
 * brought up to date. The entered output lets the parent know of such an entry.
 */
import { Component, inject, input, model, output } from '@angular/core';
import { unitLabel } from '../../../components/entries/unit-label';
import { FoldSection } from '../../../components/frame/fold-section';
import { TickRow } from '../../../components/rows/tick-row';
import { ValueRow } from '../../../components/rows/value-row';
import { NO_VALUE } from '../../../providers/engine/units/prettify-data';
import type { Reading } from '../../../providers/engine/state/keys';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { streamKeys, updateMoisture, type AirStream } from '../../measure/shared/air-moisture';
import { FamilyPicture } from '../evacuate/family-picture';
import { FAMILIES } from '../evacuate/instrument-families';
import { AIRFLOW_CLASSES, type AirflowClass } from './airflow-class';

/**
 * The fields are keys of the partner's record. The mark 'large' is present or absent rather than
 * true or false, and tasks() tests for the key itself.
 */
const TASKS = [
  { field: 'replace_air_filters', label: 'Replace Air Filters' },
  { field: 'clean_coils_blowers', label: 'Clean Coils and Blowers' },
  { field: 'check_belts_pulleys', label: 'Check Belts and Pulleys' },
  { field: 'confirm_vfd_settings', label: 'Confirm VFD Settings', large: true },
  { field: 'verify_damper_operation', label: 'Verify Damper Operation', large: true },
] as const;
/** Tons up to which a system has no variable drive and no dampers. */
const SMALL = 20;

const STREAMS = [
  { stream: 'entering', name: 'Return Air' },
  { stream: 'leaving', name: 'Supply Air' },
] as const;

/** What keeps the airflow right, and whether it is. */
@Component({
  selector: 'zv-partner-airflow',
  imports: [FamilyPicture, FoldSection, TickRow, ValueRow],
  templateUrl: './airflow-section.html',
  styles: `
    :host {
      display: block;
    }
    .low {
      color: var(--ion-color-blue);
    }
    .normal {
      color: var(--ion-color-secondary);
    }
    .high {
      color: var(--ion-color-danger);
    }
  `,
})
export class AirflowSection {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  readonly record = input.required<PartnerRecord>();
  readonly airflow = input.required<AirflowClass>();
  /** Whether the list of tasks is folded. */
  readonly collapsed = model(false);
  /** A temperature or a humidity has been typed. */
  readonly entered = output<void>();

  protected readonly families = FAMILIES;
  /**
   * The keys depend on nothing but the stream, so they are looked up once per component and not at
   * each rendering.
   */
  protected readonly streams = STREAMS.map(({ stream, name }) => ({ stream, name, keys: streamKeys(stream) }));
  protected readonly classes = AIRFLOW_CLASSES;

  protected tasks() {
    const { nominal_tonnage: tons } = this.record();
    // At 20 tons the two large tasks are hidden, at 25 they show. Null or an empty text converts
    // to 0 and hides them; undefined gives NaN, for which the comparison is false, so they show.
    return TASKS.filter((task) => !('large' in task && Number(tons) <= SMALL));
  }

  protected take(stream: AirStream, quantity: 'dryBulb' | 'humidity', value: Reading): void {
    const { data, source } = this.engine;
    // The key under which the engine keeps both the value and its source for this stream and
    // quantity.
    const key = streamKeys(stream)[quantity];
    // An instrument has supplied a reading since the user began to type: that one counts.
    if (source[key]) return;
    // Must come before updateMoisture, which gets the same data object and is told which quantity
    // has changed.
    data[key] = value;
    updateMoisture(data, stream, quantity);
  }

  protected split(value: unknown): string {
    const shown = this.engine.prettifyData(value, 'temperature_differential1');
    // A missing value is shown without a unit. The non-breaking space keeps a number and its unit
    // on one line.
    return shown === NO_VALUE ? shown : `${shown}\u00A0${unitLabel('temperature_differential1', this.vars.units)}`;
  }
}

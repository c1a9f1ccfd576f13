/*
 * Gathers the refrigerant readings taken at the condensing unit. Opening the page enters the
 * outdoor half of the test, keeps what that returns and builds the rows from it. Each time the
 * page is shown, the rows are built again from the kept result and the engine's present state.
 * Which readings count as crucial depends on the mode.
 */
import { Component } from '@angular/core';
import { SubmitPage } from '../../../../components/frame/submit-page';
import { TickRow } from '../../../../components/rows/tick-row';
import type { Data } from '../../../../providers/engine/state/families';
import type { DataKey } from '../../../../providers/engine/state/keys';
import { knownReading } from '../../../../providers/engine/state/known-reading';
import { isNonInvasive } from '../../../../providers/engine/state/mode-and-device';
import { CaptureHead } from '../../shared/capture-head';
import { MeasurementsPage } from '../../shared/measurements.page';
import type { ReadingRow } from '../../shared/reading-row';
import { ReadingRowComponent } from '../../shared/reading-row.component';
import type { CrucialReading } from '../../shared/submit-measurements';
import { outdoorRows } from './outdoor-rows';

/** The refrigerant side, measured at the condensing unit. */
@Component({
  selector: 'page-outdoor-measurements',
  imports: [CaptureHead, ReadingRowComponent, SubmitPage, TickRow],
  template: `
    <zv-submit-page
      title="Outdoor Measurements"
      [viewing]="vars.lumetra"
      [about]="about"
      (closed)="closeModal()"
      (submitted)="submit()"
    >
      <section class="zv-card">
        <zv-capture-head title="Pressures & Temps" group="pressures-temperatures" />
        @for (row of rows; track row.key) {
          <zv-reading-row [row]="row" />
        }
        @if (energyStar) {
          <zv-tick-row
            label="Charged by the manufacturer's test procedure instead of the subcooling or superheat target"
            [value]="engine.data.oem_test_procedure_used"
            [readOnly]="vars.lumetra"
            (valueChange)="engine.data.oem_test_procedure_used = $event"
          />
        }
      </section>
    </zv-submit-page>
  `,
})
export class VozModalSubpageOutdoorMeasurementsPage extends MeasurementsPage {
  protected readonly group = 'outdoor';
  protected rows: ReadingRow[] = [];
  /**
   * What enterTestHalf returned, kept so that the rows can be rebuilt without entering the test
   * half again.
   */
  private finished?: Data;

  protected readonly about =
    '<strong>Outdoor Measurements</strong> are those taken at the condensing unit on a split system or at the ' +
    'condensing section on package equipment. These measurements are the primary refrigeration circuit measurements ' +
    'used to diagnose mechanical and refrigerant side problems. These measurements are also used to determine the ' +
    'system benchmarks during the commissioning process.';

  protected open(): void {
    // Must come before makeRows, which passes this result on to the rows.
    this.finished = this.engine.enterTestHalf(this.testSection, 'outdoor');
    this.makeRows();
  }

  /** The measuring screen may have turned to another circuit meanwhile. */
  override pageShown(): void {
    super.pageShown();
    this.makeRows();
  }

  /**
   * Replaces the whole list and starts with empty `entries`, so the new rows take over none from
   * the old ones. The template tracks rows by key: a row whose key is still there keeps its
   * component and gets the new row object.
   */
  private makeRows(): void {
    const { engine, finished: savedTestData, vars } = this;
    this.rows = outdoorRows({ engine, vars, savedTestData, entries: {} });
  }

  protected crucialReadings(): CrucialReading[] {
    const { mode } = this.engine;
    const read = (key: DataKey) => knownReading(this.engine, key);
    const lines = [
      { name: 'Suction Line Temperature', value: read('temperature_suction_line_condenser') },
      { name: 'Liquid Line Temperature', value: read('temperature_liquid_line') },
      { name: 'Outdoor Air Temperature', value: read('temperature_outdoor_dry_bulb') },
    ];
    // Either mode is enough to leave out the pressures, the engine's or that of vars. Then the
    // three temperatures are returned; otherwise there are five readings, with the low and high
    // pressure at the end.
    if (isNonInvasive(mode) || isNonInvasive(this.vars.mode)) return lines;
    return [
      ...lines,
      { name: 'Low Pressure', value: read('pressure_evaporator') },
      { name: 'High Pressure', value: read('pressure_condenser') },
    ];
  }
}

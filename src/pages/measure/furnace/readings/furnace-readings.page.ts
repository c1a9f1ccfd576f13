/*
 * Shows the readings of one group of a gas furnace's checklist and submits them. `type` picks the
 * title, the group and the rows, and `ngOnInit` turns each row into a `FurnaceReading` for the
 * template. On every pass the template asks anew which readings are visible and which buttons
 * stand below them, so both follow the state of the engine. The buttons and `submit` share one
 * `AnalyzerTests`, so a test started at a row is the one that submitting can end. Clamp meters
 * take part only at the electrical readings, from `pageShown` until `pageHidden`.
 */
import { Component, inject, NgZone, type OnInit } from '@angular/core';
import { SubmitPage } from '../../../../components/frame/submit-page';
import { TickRow } from '../../../../components/rows/tick-row';
import { BluetoothConnect } from '../../../../providers/instruments/toolbox/bluetooth-connect';
import { measureHere } from '../../../../providers/engine/state/left-analyzer';
import { keepResults } from '../../../../providers/engine/state/live-readings';
import { CaldrixConnect } from '../../../../providers/instruments/meters/analyzer/caldrix-connect';
import { CALDRIX_SOURCE } from '../../../../providers/instruments/meters/analyzer/heating-readings';
import { DezoradConnect } from '../../../../providers/instruments/meters/clamp-meter/dezorad-connect';
import type { PageHooks } from '../../../../providers/navigation/navigation';
import { ReadingRowComponent } from '../../shared/reading-row.component';
import { HeatingPage } from '../heating.page';
import { StageButton } from '../stage-button';
import { AnalyzerTests } from './analyzer-tests';
import { ClampMeters } from './clamp-meters';
import { ElectricalReadings } from './electrical-readings';
import { FurnaceReading, heatingFamily } from './furnace-reading';
import { AMBIENT_ROWS, PRESSURE_ROWS, TEMPERATURE_ROWS, type FurnaceRow } from './furnace-rows';
import type { RowButton } from './row-buttons';
import { TestButtons } from './test-buttons';

/** What the page can be opened for, and the group of the project's checklist that each one completes. */
const TYPES = {
  'Ambient CO': { title: 'Ambient CO & Inspection', group: 'ambient', rows: AMBIENT_ROWS },
  Temperatures: { title: 'Temperatures', group: 'temperature', rows: TEMPERATURE_ROWS },
  Pressures: { title: 'Pressures', group: 'pressure', rows: PRESSURE_ROWS },
  Electrical: { title: 'Electrical', group: 'electrical_gas', rows: [] },
} as const satisfies Record<string, { title: string; group: string; rows: readonly FurnaceRow[] }>;

/** Readings at a gas furnace: typed, from probes and meters, or from the single tests of a combustion analyzer. */
@Component({
  selector: 'page-furnace-readings',
  imports: [ElectricalReadings, ReadingRowComponent, StageButton, SubmitPage, TestButtons, TickRow],
  template: `
    <zv-submit-page [title]="kind?.title ?? type" [viewing]="vars.lumetra" (submitted)="submit()">
      @if (hasStages) {
        <zv-stage-button />
      }
      @if (readings.length) {
        <section class="zv-card">
          @for (reading of readings; track reading.row.key) {
            @if (isShown(reading)) {
              <div>
                <zv-reading-row [row]="reading.shown" [saveOn]="reading.saveOn" />
                @let buttons = buttonsOf(reading);
                @if (buttons.length) {
                  <zv-test-buttons [buttons]="buttons" />
                }
              </div>
            }
          }
          @if (type === 'Ambient CO') {
            <zv-tick-row
              label="Gas Leak Test Completed"
              [readOnly]="vars.lumetra"
              [value]="engine.data_heating.gas_leak_test_completed"
              (valueChange)="engine.data_heating.gas_leak_test_completed = $event"
            />
            <zv-tick-row
              label="Visual Inspection Completed"
              [readOnly]="vars.lumetra"
              [value]="engine.data_heating.visual_inspection_completed"
              (valueChange)="engine.data_heating.visual_inspection_completed = $event"
            />
          }
        </section>
      }
      @if (type === 'Electrical') {
        <zv-electrical-readings [clamps]="clamps" />
      }
    </zv-submit-page>
  `,
})
export class VozModalSubpageTemperaturePressurePage extends HeatingPage implements OnInit, PageHooks {
  /**
   * Must be set before `ngOnInit`, which builds the rows from it once. A later change would swap
   * the title and the group, but leave the old rows standing.
   */
  type = '';

  /**
   * Stays empty for the electrical type, so the template leaves out the whole card.
   */
  protected readings: FurnaceReading[] = [];
  /**
   * Has to stand above `needs`, which takes it over as the fields are initialised in order.
   */
  private readonly tests = new AnalyzerTests(inject(CaldrixConnect), this.engine);
  private readonly needs = { engine: this.engine, tests: this.tests, toMainScreen: () => this.toMainScreen() };

  private readonly zone = inject(NgZone);
  /**
   * Work handed to `show` runs inside Angular's zone, so the screen is updated even when the call
   * comes from outside it.
   */
  protected readonly clamps = new ClampMeters({
    bluetooth: inject(BluetoothConnect),
    dezorad: inject(DezoradConnect),
    show: (work) => this.zone.run(work),
  });

  ngOnInit(): void {
    const { engine, vars } = this;
    // One object for all rows: `entries` is shared by every reading of this page and starts empty
    // with each page.
    const page = { engine, vars, entries: {}, family: heatingFamily };
    this.readings = (this.kind?.rows ?? []).map((row) => new FurnaceReading(page, row));
  }

  override pageShown(): void {
    super.pageShown();
    // For the temperatures this is "temperature_measurements". `submit` must build the same name,
    // as it decides whether a running test belongs to this page.
    measureHere(this.engine, `${this.kind?.group}_measurements`);
    if (this.type === 'Electrical') this.clamps.enter();
  }

  /**
   * Runs for every type, also where `enter` was never called, so `leave` has to manage without it.
   */
  pageHidden(): void {
    this.clamps.leave();
  }

  protected get kind() {
    // `hasOwn` keeps inherited names such as "toString" from passing as a type. Anything unknown
    // gives undefined, and the title falls back to `type`.
    return Object.hasOwn(TYPES, this.type) ? TYPES[this.type as keyof typeof TYPES] : undefined;
  }

  /** The gas supply, the room and the wires read the same at every fire. */
  protected get hasStages(): boolean {
    // One row with a low fire is enough: the pressures get the stage button although the inlet
    // pressure has no second value, while the ambient CO gets none.
    return this.readings.some(({ row }) => row.hasLowFire);
  }

  protected isShown({ row }: FurnaceReading): boolean {
    // A row without a condition is shown. The induced draft has one: it appears for "80+ Furnace"
    // and "90+ Furnace", and stays hidden while the heat type is unset.
    return row.shown?.(this.vars.equipmentOf()?.heat_type) ?? true;
  }

  protected buttonsOf({ row }: FurnaceReading): readonly RowButton[] {
    // When only viewing, the left side is false, and for a row without buttons it is undefined;
    // both become an empty list, whose length the template can read.
    return (!this.vars.lumetra && row.buttons?.(this.needs)) || [];
  }

  async submit(): Promise<void> {
    this.engine.checkHeatingTargets();
    keepResults(this.engine, CALDRIX_SOURCE);
    // Ends the analyzer's test only if it belongs to this group and has measured something. A test
    // of another group, or one still waiting for its first reading, goes on.
    this.tests.endSubmitted(`${this.kind?.group}_measurements`);
    await this.complete(this.kind?.group);
  }

  /** To the measuring screen, where the steps of the manifold adjustment are captured. The analyzer's test goes on. */
  private toMainScreen(): void {
    this.engine.activeBottomView = 'input';
    void this.navigation.leave();
  }
}

import { recalculateHeating } from '../../../engine/pass/recalculate';
import { conversionDegCToDegF, conversionHPaToInH2O } from '../../../engine/formulas/conversions';
import { isEntered } from '../../../engine/formulas/presence';
import type { RAVAzedavo } from '../../../engine/ravazedavo';
import { FIRING_STAGES, stageKey, type FurnaceQuantity, type HeatingKey } from '../../../engine/state/heating-keys';
import { firingKey, hasStage } from '../../../engine/state/heating-stage';
import { captureMark } from '../../../engine/state/keys';
import { beginAnalyzing } from '../../../engine/state/left-analyzer';
import { dropSent, endTest, keepLast, noteSender, stopSlot } from '../../../engine/state/live-readings';
import { followRise, keepFlueGas, returnFlueGas } from '../../../engine/state/rising-oxygen';
import { pressureOfStep } from '../../../engine/state/taken-off';
import type { GlobalVars } from '../../../global-vars/global-vars';
import { rounded, type DictionaryEntry } from './decode-caldrix';
import { manifoldSlot, rescaleGasInput } from '../../manifold-sequence';

export const CALDRIX_SOURCE = 'Caldrix';

/** What each position of the measure list holds: °C, hPa, or a number as it is shown. */
const QUANTITIES = [
  'temperature_stack',
  'temperature_air',
  'dew_point',
  'o2',
  'co2',
  'losses_ncv',
  'efficiency_ncv',
  'efficiency_gcv',
  'lambda',
  'excess_air',
  'poison_index',
  'co',
  'coaf',
  'co_x_per_o2',
  'co_x_per_o2_alt',
  'co_0_per_o2_alt',
  'co_energy_reference',
  'draft',
  'pressure_differential',
  'pressure',
] as const;
type Quantity = (typeof QUANTITIES)[number];

/** Readings outside the combustion test: °F, hPa. Quantities that the analyzer does not tell are absent. */
export type TempVals = { [Q in Quantity]?: number | null };

const TEMPERATURES = 3;
/** Above this oxygen, %, the probe is in the air. Once it was there, only below the other one is it in a flue again. */
const AIR = 19;
const FLUE = 18.5;
/** % by which the oxygen of a steady flame may rise between two readings. */
const NOISE = 0.15;

const inInH2O = (hPa: number | null, decimals: number): number | null =>
  hPa === null ? null : rounded(conversionHPaToInH2O(hPa), decimals);

export interface HeatingNeeds {
  engine: RAVAzedavo;
  globalVars: Pick<GlobalVars, 'equipmentOf'>;
}

/** Brings the analyzer's readings to the heating values that the running test measures. */
export class HeatingReadings {
  tempVals: TempVals = {};
  /** The test whose readings arrive. */
  private test?: string;
  /** Where a combustion test's probe is: still in the air, in a flue, or out of it again. */
  private probe?: 'air' | 'flue' | 'out';
  /** The oxygen in this flue, %: the latest reading, and the one before. */
  private oxygen: number[] = [];
  private isRising = false;

  constructor(private readonly needs: HeatingNeeds) {}

  /**
   * Ends the analyzer's readings when the link is gone. A test that was ended before keeps its results, and a running
   * combustion test its last flue gas: the analyzer may still be in the flue while the technician has gone out of its
   * reach. Other readings of a running test go.
   */
  leave(): void {
    const { engine } = this.needs;
    this.follow(engine.active_heating_mode);
    if (engine.active_heating_mode === 'combustion' && !engine.analyzing?.left) keepLast(engine, CALDRIX_SOURCE);
    engine.active_heating_mode = undefined;
    this.endReadings(stopSlot);
    recalculateHeating(engine);
  }

  private follow(test: string | undefined): void {
    if (test === this.test) return;
    this.endReadings(endTest);
    this.test = test;
    this.probe = undefined;
  }

  /** Those of a furnace that the technician has left go with it. */
  private endReadings(end: typeof endTest): void {
    const { engine } = this.needs;
    returnFlueGas(engine);
    (engine.analyzing?.left ? dropSent : end)(engine, CALDRIX_SOURCE);
    engine.analyzing = undefined;
    [this.oxygen, this.isRising] = [[], false];
    // The valve may be adjusted while nobody measures: the last reading can be replaced like a typed pressure.
    if (this.test === 'pressure_manifold')
      for (const stage of FIRING_STAGES) engine.source_heating[stageKey('pressure_manifold', stage)] = null;
  }

  /**
   * Notes when something new is measured: a flue is another one if the probe was in the air before. One that is pulled
   * out ends the readings, as "Stop" does, though the analyzer runs on.
   */
  private followProbe(oxygen?: number | null): void {
    const { engine } = this.needs;
    const before = this.probe;
    if (typeof oxygen === 'number') {
      const isInFlue = oxygen <= (before && before !== 'flue' ? FLUE : AIR);
      this.probe = isInFlue ? 'flue' : before === 'flue' ? 'out' : (before ?? 'air');
    }
    if (this.probe === 'out') {
      if (before === 'flue') this.endReadings(endTest);
      return;
    }
    if (!engine.analyzing || this.probe !== before) {
      beginAnalyzing(engine, CALDRIX_SOURCE, engine.collaborators.clock.now());
      this.isRising = this.probe === 'air' && keepFlueGas(engine, CALDRIX_SOURCE);
    }
    if (this.probe === 'flue' && typeof oxygen === 'number') this.followOxygen(oxygen);
  }

  /** While it rises, the probe may be on its way out. */
  private followOxygen(oxygen: number): void {
    const [last = oxygen, earlier = last] = this.oxygen;
    // Near that of the air it rises slowly, and may seem to pause.
    this.isRising = oxygen > (this.isRising ? earlier : last) + NOISE;
    this.oxygen = [oxygen, last];
  }

  /** The readings are those at the first positions of the measure list. */
  take(readings: readonly DictionaryEntry[]): void {
    const { engine } = this.needs;
    this.follow(engine.active_heating_mode);
    const isCombustion = engine.active_heating_mode === 'combustion';
    // Stopped on its own keys, the analyzer has no values before it tells that it has stopped. The last ones stay.
    const hasStopped = readings.every(({ value }) => value === null);
    if (this.test) this.followProbe(isCombustion ? readings[QUANTITIES.indexOf('o2')]?.value : undefined);
    const isFlueGas = isCombustion && !hasStopped && this.probe !== 'out';
    const isShown = isFlueGas && followRise(engine, CALDRIX_SOURCE, this.isRising);
    const found: TempVals = {};
    readings.forEach(({ value, decimals }, position) => {
      const quantity = QUANTITIES[position];
      const converted = value !== null && position < TEMPERATURES ? conversionDegCToDegF(value) : value;
      if (!isCombustion) found[quantity] = rounded(converted, decimals);
      else if (isShown)
        this.write(this.staged(quantity), quantity === 'draft' ? inInH2O(value, 3) : rounded(converted, decimals));
    });
    if (!isCombustion) this.tempVals = found;
    if (isCombustion || hasStopped) engine.checkHeatingTargets('logit');
    else this.routePressures();
  }

  routePressures(): void {
    const { engine } = this.needs;
    const { co, temperature_stack, temperature_air, draft, pressure, pressure_differential } = this.tempVals;
    switch (engine.active_heating_mode) {
      case 'co':
        this.writeAlways('co_ambient', co);
        break;
      case 'delta_t':
        this.writeAlways(this.ofFiring('temperature_supply'), temperature_stack);
        this.writeAlways(this.ofFiring('temperature_return'), temperature_air);
        this.setRise();
        break;
      case 'pressure_manifold':
        if (pressure !== undefined) this.feedManifold(inInH2O(pressure, 2));
        break;
      case 'pressure_fuel':
        this.writeUncaptured('pressure_fuel', pressure, (hPa) => inInH2O(hPa, 3));
        break;
      case 'pressure_differential':
        this.writeUncaptured(this.ofFiring('pressure_static_total_external'), pressure_differential, (hPa) =>
          inInH2O(hPa, 3),
        );
        break;
      case 'pressure':
        // The combustion air zone is kept in Pa.
        this.writeUncaptured(this.ofFiring('pressure_caz'), pressure, (hPa) => rounded(hPa * 100, 1));
        break;
      case 'draft':
        this.writeUncaptured(this.ofFiring('draft'), draft, (hPa) => inInH2O(hPa, 3));
        break;
      case 'draft_induced':
        this.writeUncaptured(this.ofFiring('draft_induced'), pressure, (hPa) => inInH2O(Math.abs(hPa), 3));
        break;
    }
    engine.checkHeatingTargets('logit');
  }

  /** Flue gas is read for each stage and cell. The plain pressure is usually kept once, but goes with the rest. */
  private staged(quantity: Quantity): HeatingKey {
    return stageKey(quantity, this.needs.engine.active_heating_stage_or_cell) as HeatingKey;
  }

  private ofFiring(quantity: FurnaceQuantity): HeatingKey {
    return firingKey(quantity, this.needs.engine.active_heating_stage_or_cell);
  }

  private write(key: HeatingKey, value: number | null, source = value === null ? null : CALDRIX_SOURCE): void {
    const { engine } = this.needs;
    engine.data_heating[key] = value;
    engine.source_heating[key] = source;
    noteSender(engine, 'heating', key, { label: CALDRIX_SOURCE, slot: null });
  }

  /** The source stays the analyzer's while it has no reading. */
  private writeAlways(key: HeatingKey, value: number | null | undefined): void {
    if (value !== undefined) this.write(key, value, CALDRIX_SOURCE);
  }

  private writeUncaptured(
    key: HeatingKey,
    hPa: number | null | undefined,
    convert: (hPa: number) => number | null,
  ): void {
    if (hPa === undefined || this.needs.engine.data_heating[captureMark(key)]) return;
    this.write(key, hPa === null ? null : convert(hPa));
  }

  private setRise(): void {
    const { data_heating } = this.needs.engine;
    const supply = data_heating[this.ofFiring('temperature_supply')];
    const back = data_heating[this.ofFiring('temperature_return')];
    if (isEntered(supply) && isEntered(back))
      data_heating[this.ofFiring('temperature_rise')] = Number(supply) - Number(back);
  }

  private feedManifold(pressure: number | null): void {
    const { engine } = this.needs;
    const { data_heating, active_heating_stage_or_cell: stage } = engine;
    const key = this.ofFiring('pressure_manifold');
    if (!data_heating[captureMark(key)]) this.write(key, pressure);
    const slot = manifoldSlot(data_heating, stage, hasStage(engine, '_low_fire'));
    if (!slot) return;
    this.write(slot, pressureOfStep(engine, slot, pressure) as number | null);
    rescaleGasInput(data_heating, slot);
  }
}

import {
  clockedInput,
  heatContentOf,
  isExcessive,
  manifoldTarget,
} from '../../../../providers/engine/formulas/gas-clock';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { hasStage } from '../../../../providers/engine/state/heating-stage';
import type { Reading } from '../../../../providers/engine/state/keys';
import { bandKey } from '../../../../providers/engine/state/target-keys';
import { fromNonZero, nonZero, type Amount } from '../../../../providers/engine/formulas/amounts';
import { hasReading, isEntered } from '../../../../providers/engine/formulas/presence';
import {
  adjustableManifold,
  applianceOf,
  leastShare,
  manifoldPlace,
  ratedManifold,
  type ManifoldPlace,
} from '../../../../providers/engine/targets/furnace-zones';
import type { EquipmentRecord } from '../../../../providers/global-vars/records';
import { aimLowFire, rescaleGasInput } from '../../../../providers/instruments/manifold-sequence';
import { Timer } from '../../../../providers/location/stopwatch';
import { dialFor, getDial } from './meter-dials';

const IDLE = 0;
const RUNNING = 1;

export type Verdict = 'excessive' | 'upsize' | 'downsize' | null;

/** Measures a furnace's gas input by the time that the meter takes for some turns. */
export class GasClock {
  private readonly timer = new Timer();

  constructor(
    private readonly engine: RAVAzedavo,
    /** Looked up anew each time, since others replace records. */
    private readonly equipment: () => EquipmentRecord,
  ) {}

  /** ms; of the last tick. */
  get time(): number {
    return this.timer.time;
  }

  get time_display(): string {
    return (this.time / 1000).toFixed(1);
  }

  /** 0 idle, 1 running, 2 stopped. */
  get timerStatus(): Timer['setting'] {
    return this.timer.setting;
  }

  /** Completes what the system's record says about its meter and its gas. */
  open(): void {
    const equipment = this.equipment();
    const dial = dialFor(this.engine.globalVars.units.gas_meter_dial_units, equipment.dial);
    // The time that was taken on another dial says nothing about this one.
    if (equipment.dial && equipment.dial !== dial) this.engine.gas_clock_time = 0;
    equipment.dial = dial;
    equipment.fuel_type ||= 'Natural Gas';
    if (!nonZero(equipment.gas_heat_content)) this.changeDefaultHeatContent();
    // A timing goes on while the page is closed, for the meter keeps turning.
    if (this.engine.gas_clock_started) this.timer.start(this.engine.gas_clock_started);
    // The fuel may have been corrected since, on the system's own form, or what the target lacked has come, such as the
    // elevation. A pressure that isn't captured may be another one than that of the clocking.
    const { gas_clock_time, data_heating } = this.engine;
    const input = this.inputOf(gas_clock_time);
    const isOther = input !== nonZero(data_heating.gas_input_before);
    const hasPressure = this.target === undefined || data_heating.pressure_manifold_before_captured;
    if (isOther || (hasPressure && this.targetPlace !== this.placeOf(this.aim(input)))) this.recalculate();
  }

  changeDefaultHeatContent(): void {
    const equipment = this.equipment();
    equipment.gas_heat_content = heatContentOf(equipment.fuel_type);
  }

  start(): void {
    this.timer.start();
    this.engine.gas_clock_started ??= Date.now();
  }

  stop(): void {
    if (this.timerStatus !== RUNNING) return;
    this.timer.stop();
    this.engine.gas_clock_time = this.time;
    this.engine.gas_clock_started = undefined;
    this.calculateHeat(this.time);
  }

  /** The next clocking starts from nothing. The band of the last one stays for the live pressure. */
  reset(): void {
    this.timer.reset();
    const { data_heating: data, targets_heating: targets } = this.engine;
    data.gas_input = data.gas_input_before = null;
    this.engine.gas_clock_time = 0;
    targets.pressure_manifold_before = targets.pressure_manifold_after = null;
  }

  /** Called when the page is left. A timing that still runs goes on when the page is opened again. */
  close(): void {
    this.timer.reset();
  }

  /** Works out the results anew after an entry, which also counts for what was clocked on an earlier visit. */
  recalculate(): void {
    const { data_heating: data, gas_clock_time: time } = this.engine;
    if (this.timerStatus === RUNNING || !time || this.gasInput === undefined) return;
    const { gas_input, gas_input_before: clocked, gas_input_low_fire } = data;
    this.calculateHeat(time);
    // For an input that follows from a later adjustment or a typed pressure: it changes in the same proportion.
    const corrected = (input: Reading): Reading =>
      fromNonZero([input, clocked, data.gas_input_before], (before, old, next) => (before / old) * next) ?? null;
    if (data.pressure_manifold_after_captured) rescaleGasInput(data, 'pressure_manifold_after');
    else if (hasReading(data.pressure_manifold_after)) data.gas_input = corrected(gas_input);
    if (data.pressure_manifold_low_fire_captured) rescaleGasInput(data, 'pressure_manifold_low_fire');
    else if (nonZero(gas_input_low_fire)) data.gas_input_low_fire = corrected(gas_input_low_fire);
    if (data.pressure_manifold_after_captured) aimLowFire(this.engine, this.equipment());
    this.engine.checkHeatingTargets();
  }

  private inputOf(time: number): Amount {
    const { dial, gas_heat_content } = this.equipment();
    const volume = getDial(dial, (metres) => Number(this.engine.convertData(metres, 'volume')));
    return fromNonZero([volume, time, gas_heat_content], clockedInput);
  }

  /**
   * The manifold pressure that the furnace needs, inH2O. In thin air it may burn less than its plate says: then it is the
   * one that the valve can best be adjusted to.
   */
  private aim(input: Amount): Amount {
    if (!this.hasTarget) return undefined;
    const equipment = this.equipment();
    const { data, data_heating } = this.engine;
    const [least, most] = adjustableManifold(equipment);
    return fromNonZero(
      [data_heating.pressure_manifold_before, equipment.gas_input_rated, input],
      (pressure, rated, clocked) => {
        const enough = manifoldTarget(pressure, rated * leastShare(nonZero(data.elevation)), clocked);
        return Math.min(Math.max((least + most) / 2, enough), manifoldTarget(pressure, rated, clocked));
      },
    );
  }

  private calculateHeat(time: number): void {
    const { data_heating: data, targets_heating: targets } = this.engine;
    const input = this.inputOf(time);
    data.gas_input = data.gas_input_before = input || null;
    for (const key of ['gas_input', 'gas_input_before']) this.engine.visit.noteTyped('data_heating', key);
    // The low fire's pressure may have been measured before.
    if (hasStage(this.engine, '_low_fire')) rescaleGasInput(data, 'pressure_manifold_low_fire');

    const target = this.aim(input) ?? null;
    const [least, most] = adjustableManifold(this.equipment());
    // A target that can't be calculated doesn't replace those of the steps before.
    const keys = ['pressure_manifold_after', 'pressure_manifold', 'pressure_manifold_before'] as const;
    for (const key of target === null ? keys.slice(0, 1) : keys) {
      targets[key] = target;
      targets[bandKey(key, '_ideal_low')] = beyond(target, least, 1);
      targets[bandKey(key, '_ideal_high')] = beyond(target, most, -1);
    }
    this.engine.checkHeatingTargets();
  }

  // What it comes to

  get gasInput(): Amount {
    return nonZero(this.engine.data_heating.gas_input);
  }

  /** Some appliances have no manifold pressure to adjust. Then only their input is measured. */
  private get hasTarget(): boolean {
    return ratedManifold(applianceOf(this.equipment())) !== undefined;
  }

  /** inH2O; none while the gas is off. */
  get target(): Amount {
    return this.gasInput && nonZero(this.engine.targets_heating.pressure_manifold_after);
  }

  /** What the target can't be calculated without. */
  get missing(): 'pressure' | 'rating' | null {
    if (!this.hasTarget) return null;
    if (!isEntered(this.engine.data_heating.pressure_manifold_before)) return 'pressure';
    return isEntered(this.equipment().gas_input_rated) ? null : 'rating';
  }

  /** How the target lies to what a valve may be adjusted to. */
  get targetPlace(): ManifoldPlace | null {
    return this.placeOf(this.target);
  }

  private placeOf(target: Amount): ManifoldPlace | null {
    return target === undefined ? null : manifoldPlace(this.equipment(), target);
  }

  get verdict(): Verdict {
    const [input, rated] = [this.gasInput, nonZero(this.equipment().gas_input_rated)];
    if (input === undefined || rated === undefined) return null;
    if (isExcessive(input, rated)) return 'excessive';
    return this.targetPlace === 'over' ? 'upsize' : this.targetPlace === 'under' ? 'downsize' : null;
  }

  get canSubmit(): boolean {
    if (this.timerStatus === IDLE || this.timerStatus === RUNNING) return false;
    return this.hasTarget ? this.targetPlace === 'within' : this.gasInput !== undefined && !this.verdict;
  }
}

/** How far a target lies above (1) or below (-1) an end of the band; none when it does not. */
function beyond(target: number | null, end: number, side: 1 | -1): number | null {
  const distance = target === null ? 0 : side * (target - end);
  return distance > 0 ? distance : null;
}

import { isSet } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { DataKey, Reading } from '../../../providers/engine/state/keys';
import type { MeterReading } from '../../../providers/instruments/meters/clamp-meter/meter-reading';
import { lineOfStep, wiringOf, type ElectricalLine } from './electrical-lines';

export const GUIDED_SOURCE = 'iDVM-510';
const WAITING = 'Waiting for zero....';

const DONE = 13;
/** A clamp is plugged in before the first current of each unit. */
const CLAMP_STEPS = [4, 10];
const STEPS = 12;

/** The voltages between which a reading belongs to a nominal one. */
const RANGES = new Map<number, readonly [above: number, below: number]>([
  [120, [100, 140]],
  [208, [190, 230]],
  [240, [220, 260]],
  [480, [460, 500]],
  [575, [500, 600]],
]);

/** A series of readings in range: the first ones settle, the last ones make the value. */
const SETTLING = 4;
const AVERAGED = 5;

type Engine = Parameters<typeof wiringOf>[0] & Pick<RAVAzedavo, 'data' | 'source'>;
/** What a clamp gives for one ampere. */
export type ClampMode = '10mV' | '1mV';

/** What is to be done after a step of the capture. */
export interface Wanted {
  sound?: boolean;
  clamp?: boolean;
}

/** Halves go up, also where the tenfold misses them by a hair. */
const oneDecimal = (value: number): number => Math.round(Number((value * 10).toFixed(9))) / 10;
const isEmpty = (value: Reading): boolean => value === null || value === undefined || value === '';

/** Where the live value shows. */
function displayKey({ side, quantity, line, toLine, toGround }: ElectricalLine, engine: Engine): DataKey {
  const { phase, captureType } = wiringOf(engine, side);
  if (line === 1) return captureType === 'Phase to Ground' ? toGround : toLine;
  if (line === 3 && quantity === 'voltage') return toLine;
  return phase === 'Single' ? toGround : toLine;
}

/** Where an accepted value is kept; nowhere while the unit's phase is not known. */
function storedKey(line: ElectricalLine, engine: Engine): DataKey | undefined {
  const { phase, captureType } = wiringOf(engine, line.side);
  const isSingle = phase === 'Single';
  if (line.line === 1) {
    if (!isSingle && phase !== 'Three') return undefined;
    return isSingle && captureType === 'Phase to Ground' ? line.toGround : line.toLine;
  }
  return line.step === 9 && isSingle ? line.toGround : displayKey(line, engine);
}

/** The step that the unit's wiring calls for next. */
function stepAfter({ side, step, line }: ElectricalLine, engine: Engine): number {
  const { phase, captureType, volts } = wiringOf(engine, side);
  const hasNextLine =
    line === 1
      ? phase === 'Three' || (captureType === 'Phase to Ground' && volts > 200)
      : line === 2 && phase !== 'Single';
  return hasNextLine ? step + 1 : step - line + 4;
}

/**
 * Fills the voltages and currents of the condensing unit and the air handler's fan from a clamp meter, one after the
 * other, while the technician's hands are at the unit.
 */
export class GuidedCapture {
  step = 1;
  /** Whether each step has been accepted since the page was opened, from step 1 on. */
  measured = Array<boolean>(STEPS).fill(false);
  dezoradMeasurements = Array<number>(AVERAGED).fill(0);
  inRangeCount = 0;
  /** Readings are shown and counted; otherwise the meter has to come back to zero first. */
  nextReady = true;
  clampMode: ClampMode = '10mV';
  /** The technician is being asked to plug in the clamp. */
  clampNeeded = false;
  lastVoltage = 0;
  lastVoltage_ahu = 0;

  /** The step in which the running series began. */
  private seriesStep?: number;
  /** The step whose value is a reading that nobody has accepted. */
  private shownStep?: number;

  constructor(private readonly engine: Engine) {}

  enter(): void {
    const { data } = this.engine;
    [this.lastVoltage, this.lastVoltage_ahu] = this.voltages();
    this.inRangeCount = 0;
    this.step = isSet(data.voltage_l1) || isSet(data.voltage_l1_ph_to_gnd) ? DONE : 1;
  }

  /** Clears a live value that was shown, but not accepted. */
  leave(): void {
    if (!this.measured[this.step - 1] || this.shownStep === this.step) this.clearStep(this.step);
  }

  startOver(): void {
    this.nextReady = false;
    this.inRangeCount = 0;
    this.step = 1;
    this.measured.fill(false);
  }

  dezoradAutofill(reading: Pick<MeterReading, 'true_value' | 'true_units'>): Wanted {
    if (this.clampNeeded) this.nextReady = false;
    const line = lineOfStep(this.step);
    if (!line) return {};
    if (this.hasNewVoltage()) {
      this.clearStep(this.step);
      this.step = 1;
      return {};
    }
    const value = Number(reading.true_value || NaN);
    if (!this.nextReady && Math.abs(value) < 0.1) {
      this.nextReady = true;
      return {};
    }
    this.show(line, this.nextReady ? oneDecimal(this.converted(line, value)) : WAITING);
    return this.nextReady ? this.count(line, value, this.inRange(reading)) : {};
  }

  inRange({ true_value, true_units }: Pick<MeterReading, 'true_value' | 'true_units'>): boolean {
    const line = lineOfStep(this.step);
    const range = line && RANGES.get(wiringOf(this.engine, line.side).volts);
    if (!line || !range) return false;
    const value = Number(true_value || NaN);
    if (line.quantity === 'voltage') return true_units === 'V' && value > range[0] && value < range[1];
    const amperes = line.side === 'ahu' ? this.converted(line, value) : value / 10;
    return true_units === 'mV' && amperes > 0.2;
  }

  acceptValue(): Wanted {
    const line = lineOfStep(this.step);
    if (!line) return {};
    const key = storedKey(line, this.engine);
    if (key) {
      this.engine.data[key] = oneDecimal(this.dezoradMeasurements.reduce((sum, one) => sum + one, 0) / AVERAGED);
      this.engine.source[key] = GUIDED_SOURCE;
      this.shownStep = undefined;
      const next = stepAfter(line, this.engine);
      this.step = this.isFree(next) ? next : DONE;
    }
    this.measured[line.step - 1] = true;
    this.nextReady = false;
    this.inRangeCount = 0;
    return { sound: key !== undefined, clamp: this.needsClamp() };
  }

  /** Whether the step has been accepted, since the page was opened or before. */
  isMeasured(step: number): boolean {
    const line = lineOfStep(step);
    const { source } = this.engine;
    return this.measured[step - 1] || (!!line && [source[line.toLine], source[line.toGround]].includes(GUIDED_SOURCE));
  }

  setStep(step: number): Wanted {
    this.measured[step - 1] = false;
    this.clearStep(this.step);
    this.step = step;
    return { clamp: this.needsClamp() };
  }

  clearStep(step: number): void {
    const line = lineOfStep(step);
    if (!line) return;
    const { data, source } = this.engine;
    for (const key of [line.toLine, line.toGround]) data[key] = source[key] = null;
  }

  private needsClamp(): boolean {
    const isNeeded = CLAMP_STEPS.includes(this.step);
    if (isNeeded) this.clampNeeded = true;
    return isNeeded;
  }

  /** Free for a capture: neither measured nor typed. */
  private isFree(step: number): boolean {
    const line = lineOfStep(step);
    const { data } = this.engine;
    return !!line && !this.measured[step - 1] && isEmpty(data[line.toLine]) && isEmpty(data[line.toGround]);
  }

  /**
   * Whether a unit's nominal voltage has changed since it was last asked. Of two changes, the next reading notices the
   * second.
   */
  private hasNewVoltage(): boolean {
    const [unit, fan] = this.voltages();
    if (fan !== this.lastVoltage_ahu) this.lastVoltage_ahu = fan;
    else if (unit !== this.lastVoltage) this.lastVoltage = unit;
    else return false;
    return true;
  }

  private voltages(): [unit: number, fan: number] {
    return [wiringOf(this.engine, 'condenser').volts, wiringOf(this.engine, 'ahu').volts];
  }

  /** Volts, or amperes from the clamp's millivolts. */
  private converted({ quantity }: ElectricalLine, value: number): number {
    return quantity === 'amperage' && this.clampMode === '10mV' ? value / 10 : value;
  }

  private show(line: ElectricalLine, value: Reading): void {
    this.engine.data[displayKey(line, this.engine)] = value;
    this.shownStep = line.step;
  }

  private count(line: ElectricalLine, value: number, isInRange: boolean): Wanted {
    if (!isInRange) {
      this.inRangeCount = 0;
      return {};
    }
    // A series does not go on with another line.
    if (this.seriesStep !== line.step) this.inRangeCount = 0;
    this.seriesStep = line.step;
    this.inRangeCount++;
    if (this.inRangeCount > SETTLING)
      this.dezoradMeasurements[this.inRangeCount - SETTLING - 1] = this.converted(line, value);
    return this.inRangeCount === SETTLING + AVERAGED ? this.acceptValue() : {};
  }
}

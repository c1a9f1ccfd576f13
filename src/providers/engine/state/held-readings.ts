import type { Data, Grill } from './families';
import type { StageSuffix } from './heating-keys';
import type { CircuitNumber, StabilityQuantity } from './keys';

export type Values = Partial<Record<string, unknown>>;

/**
 * How long the gas meter was timed, ms, since the size of its dial may be corrected later; and the manifold pressures
 * to aim at that followed from it.
 */
export interface ClockedMeter {
  time: number;
  targets: Values;
}

/** What was submitted of a project's cooling test, as far as instruments had supplied it. */
export interface HeldSubmitted {
  data: Values;
  source: Values;
  /** Whether these had settled when they were submitted. */
  stable: Partial<Record<StabilityQuantity, boolean>>;
}

/** What counts in place of instruments that have been taken off (`taken-off.ts`). */
export interface InstrumentsOff {
  /** The engine's `data` or `data_heating` to which this belongs. Once that has been replaced, this no longer counts. */
  of: object;
  /** What was submitted, or captured until its test was saved. */
  data: Values;
  /** Which of it is on the gauges, and what the instruments read meanwhile; undefined while they are silent. */
  off: Map<string, unknown>;
  /** Readings whose instruments showed no difference any more when they were last heard. */
  idle?: Set<string>;
  /** A saved test holds it: another one may have it until then, ms. */
  until?: number;
  /** Set once the system may have been adjusted: what its instruments last read, and when that was, ms. */
  adjusted?: { time: number; data: Values };
}

export type SubmittedCooling = HeldSubmitted & InstrumentsOff;

/** What the technician has typed, captured or tested. No instrument sends it again, so it has to be stored. */
export interface HeldReadings {
  data: Values;
  source: Values;
  data_heating: Values;
  source_heating: Values;
  grills: Grill[];
  clocked?: ClockedMeter;
  /** Since when the gas meter is being timed, ms since 1970. */
  clocking?: number;
  /** The answers to the measuring screen's own forms about a job. */
  forms?: Forms;
  /** The quick tests' system is no longer the usual one. */
  isSetUp?: true;
  /** Which of humidity and wet bulb follows from the other. */
  calculated?: Data['calculated'];
  /** What was submitted of instruments that may still be sending. */
  submitted?: HeldSubmitted;
  /** The half of a program's test for which the readings were taken. */
  half?: HeldHalf;
  /** The circuit and the stage on the screen, with which the technician goes on. */
  circuit?: CircuitNumber;
  stage?: StageSuffix;
}

export interface HeldHalf {
  index: 0 | 1;
  done: string[];
  /** Readings that the saved test holds, and the technician has cleared since. */
  cleared?: string[];
}

export type Forms = Record<'title24' | 'energystar', object>;

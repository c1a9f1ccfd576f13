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

/** What was submitted of a cooling test, as far as instruments had supplied it. */
export interface HeldSubmitted {
  data: Values;
  source: Values;
  /** A saved test holds it, or it may soon be another customer's: it stays until then, ms. */
  until?: number;
  /** Whether these had settled when they were submitted. */
  stable: Partial<Record<StabilityQuantity, boolean>>;
}

/** Instruments that have been taken off or are silent, while something else counts in their place (`taken-off.ts`). */
export interface InstrumentsOff {
  /** The engine's `data` or `data_heating` to which this belongs. Once that has been replaced, this no longer counts. */
  of: object;
  /** By reading: what the instrument reads now, and read when a test was saved; undefined while it is silent. */
  off: Map<string, { now?: unknown; saved?: unknown }>;
  /** Readings whose instruments showed no difference any more when they were last heard. */
  idle?: Set<string>;
  /** A saved test holds what counts in their place, or it may soon be another customer's: it stays until then, ms. */
  until?: number;
}

export interface SubmittedCooling extends HeldSubmitted, InstrumentsOff {
  /** What the instruments read lately, and when that was, ms. */
  read?: { time: number; data: Values };
  /** The system has been charged since, or the instruments were put on again. */
  isAdjusted?: boolean;
}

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

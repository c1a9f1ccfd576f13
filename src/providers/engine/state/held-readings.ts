import type { Data, Grill } from './families';
import type { StageSuffix } from './heating-keys';
import type { CircuitNumber } from './keys';

export type Values = Partial<Record<string, unknown>>;

/** How long the gas meter was timed, ms, for a dial that is corrected later, and the manifold pressures that it asks for. */
export interface ClockedMeter {
  time: number;
  targets: Values;
}

/** What a technician has typed, captured or tested: none of it comes back by itself. */
export interface HeldReadings {
  data: Values;
  source: Values;
  data_heating: Values;
  source_heating: Values;
  grills: Grill[];
  clocked?: ClockedMeter;
  /** Since when the gas meter is being timed, ms since 1970. */
  clocking?: number;
  /** What the measuring screen's own forms ask about a job. */
  forms?: Forms;
  /** The quick tests' system is no longer the usual one. */
  isSetUp?: true;
  /** Which of humidity and wet bulb follows from the other. */
  calculated?: Data['calculated'];
  /** The half of a program's test that they were taken for. */
  half?: HeldHalf;
  /** What the screen shows: there the technician goes on. */
  circuit?: CircuitNumber;
  stage?: StageSuffix;
}

export interface HeldHalf {
  index: 0 | 1;
  done: string[];
  /** What its saved test holds, and has been cleared since. */
  cleared?: string[];
}

export type Forms = Record<'title24' | 'energystar', object>;

import type { DiagnosticKey } from '../state/families';

export type Verdict = 1 | 0 | -1 | -10 | null | undefined;

/** What the analysis reads. Temperatures in °F; a missing one is not a number, so that no comparison holds. */
export interface ChargeReadings {
  step: number;
  fixedDevice: boolean;
  /** The temperatures without which nothing can be said. */
  complete: boolean;
  superheat: number;
  superheatTarget: number;
  superheatIdealLow: number;
  superheatIdealHigh: number;
  subcooling: number;
  subcoolingTarget: number;
  split: number;
  splitTarget: number;
  /** How a reading stands to its band; fails for one that has not been judged. */
  verdict(quantity: DiagnosticKey): Verdict;
  airflow(verdict: Verdict): boolean;
  /** Whether the valve can be adjusted: "yes" or "no". */
  adjustable: false | string;
  blowerSpeed: string | number | undefined;
  canRunStability: boolean;
  /** 0 when the system runs steadily. */
  unsteadiness: number;
  /** Supply air and liquid line. */
  keyReadingsStable: boolean;
  /** The check whether the charge stays in range has been started; it stays on when it has passed. */
  checkOn: boolean;
  checkPassed: boolean;
  /** The text of a part of the charge, %. */
  amount(percent: number): string;
}

export interface Instruction {
  step: number;
  /** At once, only when the readings ask for nothing else for a while, or not: then the step has a new text at most. */
  shown: 'now' | 'held' | 'as it is';
  /** What the step says from now on. */
  description?: string;
  startsCheck?: true;
}

/** The first rule that applies decides. One without a step leaves all as it is. */
export interface Rule {
  when(readings: ChargeReadings): boolean;
  step?: number;
  shown?: Instruction['shown'];
  says?(readings: ChargeReadings): string | undefined;
  startsCheck?: true;
}

export function decide(rules: readonly Rule[], readings: ChargeReadings): Instruction | undefined {
  const rule = rules.find(({ when }) => when(readings));
  if (rule?.step === undefined) return undefined;
  const { step, shown = 'held', says, startsCheck } = rule;
  return { step, shown, description: says?.(readings), startsCheck };
}

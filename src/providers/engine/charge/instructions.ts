import { STEP } from '../state/charge-procedure';
import type { ProcedureButtons } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import type { DiagnosticKey } from '../state/families';
import type { SystemFault } from '../state/keys';

export type Verdict = 1 | 0 | -1 | -10 | null | undefined;

/** What the analysis reads. Temperatures in °F; a missing one is not a number, so that no comparison holds. */
export interface ChargeReadings {
  step: number;
  fixedDevice: boolean;
  /** As inverters have. */
  electronicValve: boolean;
  /** The readings without which nothing can be said, and that are not there. */
  missing: readonly string[];
  /** What the diagnosis names first of all that can be mended. */
  cause: SystemFault | undefined;
  /** There is no liquid left to charge by. */
  isEmpty: boolean;
  /** What it still finds, whatever it is. */
  finding: string | undefined;
  outdoorAir: number;
  /**
   * Head pressure and subcooling are high, and yet the liquid is no colder: gas that doesn't condense looks like that.
   * Then this is the head pressure above which the resting system has some.
   */
  foreignGasPressure: string | undefined;
  degrees(fahrenheit: number): string;
  superheat: number;
  superheatTarget: number;
  superheatIdealLow: number;
  superheatIdealHigh: number;
  subcooling: number;
  subcoolingTarget: number;
  /** Below, inside or above what a sound system's split may be. */
  splitSide: -1 | 0 | 1 | undefined;
  /** The suction pressure is high and the head pressure low. */
  compressorIsWeak: boolean;
  /** How a reading stands to its band; fails for one that has not been judged. */
  verdict(quantity: DiagnosticKey): Verdict;
  airflow(verdict: Verdict): boolean;
  /** The airflow has been measured, and the one to expect is known. */
  airflowIsJudged: boolean;
  /** Whether the technician has looked after the fault, or after the load. */
  isChecked(cause: SystemFault | 'full_load'): boolean;
  /** Whether the valve can be adjusted: "yes", "no", or "turned" when that didn't help. */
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
  /** Minutes and seconds. */
  checkLeft: string;
  /** This run has asked to add refrigerant, and to remove some: from now on small amounts are enough. */
  turnedBack: boolean;
  /** The text of a part of the charge, %. */
  amount(percent: number): string;
}

export interface Instruction {
  step: number;
  /**
   * `now`: at once. `held`: once the readings have asked for nothing else for a while. `as it is`: the step on the
   * screen stays, with a new text at most.
   */
  shown: 'now' | 'held' | 'as it is';
  /** What the step says from now on. */
  description?: string;
  beside?: string;
  startsCheck?: true;
  /** In place of the step's own. */
  buttons?: ProcedureButtons;
}

/** The steps that tell what to do, without `STEP.done`. */
export const TASKS: readonly number[] = [
  STEP.moreAir,
  STEP.blockedAir,
  STEP.addMuch,
  STEP.addSome,
  STEP.addLittle,
  STEP.removeMuch,
  STEP.removeSome,
  STEP.lessAir,
  STEP.doneLessAir,
  STEP.doneMoreAir,
  STEP.addMuchBySubcooling,
  STEP.addSomeBySubcooling,
  STEP.addLittleBySubcooling,
  STEP.removeLittleBySubcooling,
  STEP.removeSomeBySubcooling,
  STEP.removeMuchBySubcooling,
  STEP.raiseSuperheat,
  STEP.lowerSuperheat,
  STEP.floodingValve,
  STEP.lookAfter,
  STEP.restingTest,
];

/** Whether the guided charge, which only cooling has, wants something done. */
export const isAtWork = ({
  mode,
  charge_airflow_precheck: runs,
  charge_airflow_current_step: step,
}: Pick<EngineState, 'mode' | 'charge_airflow_precheck' | 'charge_airflow_current_step'>): boolean =>
  runs && mode === 'efficiency' && TASKS.includes(step);

/** The first rule that applies decides. One without a step leaves all as it is. */
export interface Rule {
  when(readings: ChargeReadings): boolean;
  step?: number;
  shown?: Instruction['shown'];
  says?(readings: ChargeReadings): string | undefined;
  /** In smaller type below what the step says. */
  beside?(readings: ChargeReadings): string;
  startsCheck?: true;
  buttons?: ProcedureButtons;
}

export function decide(rules: readonly Rule[], readings: ChargeReadings): Instruction | undefined {
  const rule = rules.find(({ when }) => when(readings));
  if (rule?.step === undefined) return undefined;
  const { step, shown = 'held', says, beside, startsCheck, buttons } = rule;
  return { step, shown, description: says?.(readings), beside: beside?.(readings), startsCheck, buttons };
}

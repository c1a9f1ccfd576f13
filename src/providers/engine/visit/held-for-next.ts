import { heldByProject } from '../../global-vars/quick-tests';
import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { linesOf } from '../../global-vars/storing/marks';
import { STEP } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import { agesOfLines, ENTERING, ON_THE_WAY, OF_PROJECT, type Ages } from './ages';

/** Its results belong together: the last field tells whose all are. */
const EVACUATION = /evacuation|_vacuum$|^decay_/;

/** ms: when the last customer was tested or named last. */
function servedBefore(tested: readonly number[], { times: { named = 0 } }: Ages, since: number): number {
  return Math.max(tested.findLast((time) => time < since) ?? 0, named < since ? named : 0);
}

/** Whether something was entered nearer to the next customer's first test, or his name, than to the last one's. */
export function isEnteredForNext(tested: readonly number[], ages: Ages, since: number, what: string): boolean {
  const { [what]: entered = 0 } = ages.times;
  return !since || since - entered < entered - servedBefore(tested, ages, since);
}

/** They are written at the end, which may be long after the last test, and right before the next one is named. */
function notesForNext({ notes, tests = [] }: ProjectRecord, tested: readonly number[], ages: Ages, since: number) {
  // The last one is only put right.
  if (!since) return notes ?? '';
  const firstOf = (times: readonly number[]): number => times.find((time) => time >= since) ?? Infinity;
  const first = firstOf(tested);
  const test = firstOf(tests.map(({ timestamp_created }) => Number(timestamp_created)));
  const begun = Math.max(Math.min(first, test - ENTERING), servedBefore(tested, ages, first));
  const names = agesOfLines(notes);
  return linesOf(notes)
    .filter((_, index) => ages.times[names[index]] >= begun)
    .join('\n');
}

/** ms, of "HH:mm:ss" */
function durationOf(text = ''): number {
  const [hours, minutes, seconds = 0] = text.split(':').map(Number);
  return ((hours * 60 + minutes) * 60 + seconds) * 1000;
}

/** What the quick tests' project holds that was entered for the customer who is served from `since` on. */
export function heldForNext(engine: EngineState, tested: readonly number[], ages: Ages, since: number): ProjectRecord {
  const { charge_airflow_current_step: step, charge_airflow_precheck: isChecked, collaborators, globalVars } = engine;
  const { named = Infinity } = ages.times;
  const { evacuation_time, tests = [] } = globalVars.projects[STAGING];
  // Who names his customers before their tests has done little for the next one yet.
  const isNamedFirst = named <= (tested[0] ?? since) && !tested.some((time) => time >= since);
  const isBegun = (field: string): boolean => {
    const { [OF_PROJECT + field]: entered = 0 } = ages.times;
    const isNew = collaborators.clock.now() - entered < ENTERING;
    if (field === 'guided_charge') return isNew || (isChecked && step !== STEP.awaitReadings);
    if (field !== 'evacuation_time') return false;
    // The pump was started too late for the last one. Photos don't tell: the next one's system may be on them.
    const { time = entered } = globalVars.evacuating.find(({ project }) => project === STAGING) ?? {};
    const begun = Math.min(time, entered - durationOf(evacuation_time));
    const saved = tests.map(({ timestamp_created }) => Number(timestamp_created));
    return isNew && begun - servedBefore(saved, ages, since) >= ON_THE_WAY;
  };
  const isHis = (field: string): boolean =>
    (!isNamedFirst || isBegun(field)) && isEnteredForNext(tested, ages, since, OF_PROJECT + field);
  const held = heldByProject(globalVars).filter(([field]) => field !== 'notes');
  const isEvacuated = held.some(([field]) => EVACUATION.test(field) && isHis(field));
  const his = held.filter(([field]) => (EVACUATION.test(field) ? isEvacuated : isHis(field)));
  const notes = notesForNext(globalVars.projects[STAGING], tested, ages, since);
  return { ...Object.fromEntries(his), notes };
}

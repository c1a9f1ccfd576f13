import { heldByProject } from '../../global-vars/quick-tests';
import { allFields, STAGING, type ProjectRecord } from '../../global-vars/records';
import { linesOf } from '../../global-vars/storing/marks';
import { VISIT } from '../state/charge-progress';
import { STEP } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import { agesOfLines, CONNECTING, ENTERING, OF_PROJECT, ON_THE_WAY, type Ages } from './ages';

/** Those of a pressure test and of an evacuation belong together, which take long: the last one tells whose they are. */
const PRESSURE_TEST = /^(time|temperature|pressure)_(start|end|test)$|^elapsed_time$|^leak_test_/;
const EVACUATION = /evacuation|_vacuum$|^decay_/;
const LONG_TESTS = [PRESSURE_TEST, EVACUATION];

/** ms of a time as "HH:mm:ss" */
function lengthOf(time: unknown): number {
  const [hours, minutes = 0, seconds = 0] = String(time ?? '')
    .split(':')
    .map((part) => Number(part) || 0);
  return ((hours * 60 + minutes) * 60 + seconds) * 1000;
}

/** ms: when the last customer was tested or named last. */
function servedBefore(tested: readonly number[], { times: { named = 0 } }: Ages, since: number): number {
  return Math.max(tested.findLast((time) => time < since) ?? 0, named < since ? named : 0);
}

/** Whether something was entered nearer to the next customer's first test, or his name, than to the last one's. */
export function isEnteredForNext(tested: readonly number[], ages: Ages, since: number, what: string): boolean {
  const { [what]: entered = 0 } = ages.times;
  return !since || since - entered < entered - servedBefore(tested, ages, since);
}

/** Whose is what the quick tests' project holds, when another customer is served from `since` on? */
class Handover {
  private readonly project: ProjectRecord;
  private readonly held: string[];
  private readonly named: number;
  /** The last one was named before his tests, and so is this one: he gets what is done from now on. */
  private readonly isNamedFirst: boolean;

  constructor(
    private readonly engine: EngineState,
    private readonly tested: readonly number[],
    private readonly ages: Ages,
    private readonly since: number,
  ) {
    const { globalVars } = engine;
    this.project = globalVars.projects[STAGING];
    this.held = heldByProject(globalVars).map(([field]) => field);
    this.named = ages.times['named'] ?? Infinity;
    this.isNamedFirst = this.named <= (tested[0] ?? since) && !tested.some((time) => time >= since);
  }

  get forNext(): ProjectRecord {
    const held = allFields(this.project);
    const fields = this.held.filter((field) => field !== 'notes' && this.goesAlong(field));
    return { ...Object.fromEntries(fields.map((field) => [field, held[field]])), notes: this.notesOfNext };
  }

  private goesAlong(field: string): boolean {
    const test = LONG_TESTS.find((fields) => fields.test(field));
    return this.held.some((other) => (field === other || test?.test(other)) && this.isHis(other));
  }

  private entered(field: string): number {
    return this.ages.times[OF_PROJECT + field] ?? 0;
  }

  private begun(field: string): number {
    const { evacuation_time, decay_time } = this.project;
    if (PRESSURE_TEST.test(field)) return this.entered('time_start') || this.entered(field);
    return this.entered(field) - (EVACUATION.test(field) ? lengthOf(evacuation_time) + lengthOf(decay_time) : 0);
  }

  private isHis(field: string): boolean {
    const [begun, entered] = [this.begun(field), this.entered(field)];
    // What ended hours before was the last one's, such as a pressure test over the weekend.
    if (this.since - entered >= VISIT || this.isLong(begun)) return false;
    const isCharge = field === 'guided_charge' && this.isCharging(entered);
    if (this.isNamedFirst && !isCharge && !this.isJustDone(begun, entered)) return false;
    return isEnteredForNext(this.tested, this.ages, this.since, OF_PROJECT + field);
  }

  /** They are written at the end, which may be long after the last test, and right before the next one is named. */
  private get notesOfNext(): string {
    const { ages, project, since, tested } = this;
    const isFirst = this.named === Infinity && !tested.some((time) => time < since);
    // The last one is only put right, or there was none.
    if (!since || isFirst) return project.notes ?? '';
    const firstOf = (times: readonly number[]): number => times.find((time) => time >= since) ?? Infinity;
    const first = firstOf(tested);
    const test = firstOf((project.tests ?? []).map(({ timestamp_created }) => Number(timestamp_created)));
    const begun = Math.max(Math.min(first, test - CONNECTING), servedBefore(tested, ages, first));
    const names = agesOfLines(project.notes);
    return linesOf(project.notes)
      .filter((_, index) => ages.times[names[index]] >= begun)
      .join('\n');
  }

  /** As long as his system stands under pressure, the last one is being served, also over the weekend. */
  private isLong(begun: number): boolean {
    return this.named <= begun && this.since - begun >= VISIT;
  }

  /** A moment ago he may have been there: nobody leaves so soon after an evacuation. */
  private isJustDone(begun: number, entered: number): boolean {
    const served = servedBefore(this.tested, this.ages, this.since);
    return this.since - entered < ENTERING && !this.isLong(begun) && begun - served >= ON_THE_WAY;
  }

  /** Whoever is named during a charge is the customer whose system gets it. */
  private isCharging(answered: number): boolean {
    const { charge_airflow_current_step: step, charge_airflow_precheck: isChecked, collaborators } = this.engine;
    return collaborators.clock.now() - answered < ENTERING || (isChecked && step !== STEP.awaitReadings);
  }
}

/** What the project holds that was entered for the next one. */
export const heldForNext = (engine: EngineState, tested: readonly number[], ages: Ages, since: number): ProjectRecord =>
  new Handover(engine, tested, ages, since).forNext;

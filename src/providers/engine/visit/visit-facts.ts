import { isLookedUp } from '../../global-vars/names';
import { timesAtSite } from '../../global-vars/quick-tests/visit-times';
import { PROJECT_FIELDS } from '../../global-vars/owners';
import type { Position } from '../../global-vars/positions';
import { DRIVE, heldByProject } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, type SiteRecord } from '../../global-vars/records';
import { STEP } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import type { Values } from '../state/held-readings';
import { captureMark } from '../state/keys';
import { OF_FORMS, OF_PROJECT, type Ages } from './ages';
import type { Span, VisitFacts } from './drive';

/*
 * Gathers when the quick tests' customer was served: from the records, and from the times at which things were entered.
 * From these facts, `drive.ts` finds out when the next customer began.
 */

/** ms for which a technician may weigh refrigerant without a tap on the phone. */
const CHARGING = 60 * 60_000;

/** Whether a field belongs to an evacuation. These fields stay together. */
export const isOfEvacuation = (field: string): boolean => /evacuation|_vacuum$|^decay_/.test(field);

/** ms, of "HH:mm:ss" */
function durationOf(text = ''): number {
  const [hours, minutes, seconds = 0] = text.split(':').map(Number);
  return ((hours * 60 + minutes) * 60 + seconds) * 1000;
}

const at = (time: number): Span => [time, time];

/** The last evacuation that has ended, and one whose results are still to come. */
function evacuations({ globalVars }: EngineState, ended: number): Span[] {
  const { time } = globalVars.evacuating.find(({ project }) => project === STAGING) ?? {};
  if (!(ended > 0)) return time ? [at(time)] : [];
  const begun = ended - durationOf(globalVars.projects[STAGING].evacuation_time);
  return time && time > ended ? [[begun, ended], at(time)] : [[Math.min(time ?? begun, begun), ended]];
}

/** Whether a field of the project is about the system, such as a test of its ducts. */
const isOfSystem = (field: string): boolean => PROJECT_FIELDS[field as keyof typeof PROJECT_FIELDS] === 'system';

/**
 * When each field of the project was entered. An evacuation has times of its own, notes may be written on the way, and
 * marks are set by the app.
 */
const timesOfHeld = ({ globalVars }: EngineState, { times }: Ages): [field: string, time: number][] =>
  heldByProject(globalVars)
    .filter(([field]) => !/^notes$|_(completed|submitted)$/.test(field) && !isOfEvacuation(field))
    .map(([field]): [string, number] => [field, times[OF_PROJECT + field] ?? 0])
    .filter(([, time]) => time);

/** Evacuations, duct tests and the like, which need the system. Each ends when its results were entered. */
function deedsThere(engine: EngineState, ages: Ages): Span[] {
  const ended = heldByProject(engine.globalVars)
    .filter(([field]) => isOfEvacuation(field))
    .map(([field]) => ages.times[OF_PROJECT + field] ?? 0);
  const held = timesOfHeld(engine, ages).filter(([field]) => isOfSystem(field));
  return [...held.map(([, time]) => at(time)), ...evacuations(engine, Math.max(...ended))];
}

const nameplates = ({ ofNameplate, times }: Ages): number[] => [
  ...ofNameplate,
  ...(times['nameplate'] ? [times['nameplate']] : []),
];

/** When photos and all that isn't about the system were entered, perhaps at the office. */
const paperwork = (engine: EngineState, ages: Ages): number[] => [
  ...timesAtSite(engine.globalVars).photos,
  ...timesOfHeld(engine, ages).flatMap(([field, time]) => (isOfSystem(field) ? [] : [time])),
];

/**
 * A guided charge that is running counts as work, though the technician taps nothing for a while. One that was begun
 * soon after the last test may only have been left open.
 */
function weighing(engine: EngineState, { times }: Ages): Span[] {
  const { charge_airflow_current_step: step, charge_airflow_precheck: isChecked, collaborators, globalVars } = engine;
  const begun = times[`${OF_PROJECT}guided_charge`];
  const { tests } = timesAtSite(globalVars);
  const isNew = begun - (tests.findLast((time) => time <= begun) ?? 0) >= DRIVE;
  if (!isNew || !isChecked || step === STEP.awaitReadings) return [];
  const tested = tests.find((time) => time > begun) ?? Infinity;
  // The charge has ended at the latest when the technician left for another house.
  const { stays = [] } = globalVars.projects[STAGING];
  const { to: left = Infinity } = stays[stays.findIndex(({ from }) => from > begun) - 1] ?? {};
  return [[begun, Math.max(begun, Math.min(begun + CHARGING, tested, left, collaborators.clock.now()))]];
}

/** When each reading was typed or captured. Those that an instrument has left behind don't count. */
export function readingTimes(engine: EngineState, { times }: Ages): number[] {
  const isByHand = (family: 'data' | 'data_heating', key: string): boolean => {
    const [data, source]: Values[] =
      family === 'data' ? [engine.data, engine.source] : [engine.data_heating, engine.source_heating];
    // The temperature rise is worked out.
    const isLeft = key.startsWith('temperature_rise') || engine.outlasting.get(key) === data[key];
    return !!data[captureMark(key)] || (!source[key] && !isLeft);
  };
  return Object.entries(times).flatMap(([name, time]) => {
    const [family, key] = name.split('.');
    return (family === 'data' || family === 'data_heating') && isByHand(family, key) ? [time] : [];
  });
}

/** When all that was entered since then was begun, notes excepted, ms. */
export const begunSince = (engine: EngineState, ages: Ages, since: number): number[] =>
  [
    ...deedsThere(engine, ages),
    ...[
      ...paperwork(engine, ages),
      ...nameplates(ages),
      ...readingTimes(engine, ages),
      ...timesAtSite(engine.globalVars).tests,
    ].map(at),
  ]
    .filter(([, entered]) => entered > since)
    .map(([from]) => from);

/**
 * Gathers the facts of a visit. `site`: as it was before the next customer was entered there, and `isNamed`, whether it
 * told of anybody; `here`: where the phone was while the next customer was entered.
 */
export function gatherFacts(
  engine: EngineState,
  ages: Ages,
  site: SiteRecord = {},
  isNamed = false,
  here?: Position,
): VisitFacts {
  const { collaborators, globalVars } = engine;
  const { stays = [] } = globalVars.projects[STAGING];
  const { customer: changed, entering, found, named = 0, ...times } = ages.times;
  const answers = Object.keys(times).filter((name) => name.startsWith(OF_FORMS));
  // What is typed on the same form as the next customer's name goes with the name.
  const entries = [...answers.map((name) => times[name]), ...nameplates(ages)].filter((time) => !(time >= entering));
  const deeds = [...deedsThere(engine, ages), ...weighing(engine, ages)];
  // A technician who types a reading stands beside the system.
  const read = readingTimes(engine, ages);
  return {
    now: collaborators.clock.now(),
    tests: timesAtSite(globalVars).tests,
    deeds,
    read,
    done: [...deeds, ...[...paperwork(engine, ages), ...entries, ...read].map(at)],
    named: isNamed ? named : undefined,
    found: !isNamed && isLookedUp(site) ? found : undefined,
    changed,
    stays,
    here,
    entering,
  };
}

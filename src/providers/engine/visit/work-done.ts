import { isLookedUp } from '../../global-vars/names';
import { timesAtSite } from '../../global-vars/next-customer';
import { PROJECT_FIELDS } from '../../global-vars/owners';
import type { Position } from '../../global-vars/positions';
import { DRIVE, heldByProject } from '../../global-vars/quick-tests';
import { STAGING, type SiteRecord } from '../../global-vars/records';
import { STEP } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import type { Values } from '../state/held-readings';
import { captureMark } from '../state/keys';
import { OF_FORMS, OF_PROJECT, type Ages } from './ages';
import type { Span, Work } from './drive';

/* When the quick tests' customer was served, as far as his records and the age of what was entered tell. */

/** ms for which nobody taps anything while he adds refrigerant. */
const CHARGING = 60 * 60_000;

/** Its results belong together. */
export const isOfEvacuation = (field: string): boolean => /evacuation|_vacuum$|^decay_/.test(field);

/** ms, of "HH:mm:ss" */
function durationOf(text = ''): number {
  const [hours, minutes, seconds = 0] = text.split(':').map(Number);
  return ((hours * 60 + minutes) * 60 + seconds) * 1000;
}

const at = (time: number): Span => [time, time];

/** The last one that has ended, and the one whose results are still to come. */
function evacuations({ globalVars }: EngineState, ended: number): Span[] {
  const { time } = globalVars.evacuating.find(({ project }) => project === STAGING) ?? {};
  if (!(ended > 0)) return time ? [at(time)] : [];
  const begun = ended - durationOf(globalVars.projects[STAGING].evacuation_time);
  return time && time > ended ? [[begun, ended], at(time)] : [[Math.min(time ?? begun, begun), ended]];
}

/** Such as a test of its ducts. */
const isOfSystem = (field: string): boolean => PROJECT_FIELDS[field as keyof typeof PROJECT_FIELDS] === 'system';

/** When the project got what it holds beside an evacuation. Notes may be written on the way, and marks follow. */
const agesOfHeld = ({ globalVars }: EngineState, { times }: Ages): [field: string, time: number][] =>
  heldByProject(globalVars)
    .filter(([field]) => !/^notes$|_(completed|submitted)$/.test(field) && !isOfEvacuation(field))
    .map(([field]): [string, number] => [field, times[OF_PROJECT + field] ?? 0])
    .filter(([, time]) => time);

/** What nobody does but beside a system, except for its tests; each ends when it was entered. */
function deedsThere(engine: EngineState, ages: Ages): Span[] {
  const ended = heldByProject(engine.globalVars)
    .filter(([field]) => isOfEvacuation(field))
    .map(([field]) => ages.times[OF_PROJECT + field] ?? 0);
  const held = agesOfHeld(engine, ages).filter(([field]) => isOfSystem(field));
  return [...held.map(([, time]) => at(time)), ...evacuations(engine, Math.max(...ended))];
}

const nameplates = ({ ofNameplate, times }: Ages): number[] => [
  ...ofNameplate,
  ...(times['nameplate'] ? [times['nameplate']] : []),
];

/** What he may do at the office as well, beside the nameplate. */
const paperwork = (engine: EngineState, ages: Ages): number[] => [
  ...timesAtSite(engine.globalVars).photos,
  ...agesOfHeld(engine, ages).flatMap(([field, time]) => (isOfSystem(field) ? [] : [time])),
];

/** He is still weighing refrigerant, unless the last one's charge was left open. */
function weighing(engine: EngineState, { times }: Ages): Span[] {
  const { charge_airflow_current_step: step, charge_airflow_precheck: isChecked, collaborators, globalVars } = engine;
  const begun = times[`${OF_PROJECT}guided_charge`];
  const { tests } = timesAtSite(globalVars);
  const isNew = begun - (tests.findLast((time) => time <= begun) ?? 0) >= DRIVE;
  if (!isNew || !isChecked || step === STEP.awaitReadings) return [];
  const tested = tests.find((time) => time > begun) ?? Infinity;
  // Nor once he works elsewhere.
  const { stays = [] } = globalVars.projects[STAGING];
  const { to: left = Infinity } = stays[stays.findIndex(({ from }) => from > begun) - 1] ?? {};
  return [[begun, Math.max(begun, Math.min(begun + CHARGING, tested, left, collaborators.clock.now()))]];
}

/** When each reading was typed or captured. An instrument also leaves some behind when he walks away from it. */
export function readingTimes(engine: EngineState, { times }: Ages): number[] {
  const isByHand = (family: 'data' | 'data_heating', key: string): boolean => {
    const [data, source]: Values[] =
      family === 'data' ? [engine.data, engine.source] : [engine.data_heating, engine.source_heating];
    // The rise follows its two ends.
    const isLeft = key.startsWith('temperature_rise') || engine.outlasting.get(key) === data[key];
    return !!data[captureMark(key)] || (!source[key] && !isLeft);
  };
  return Object.entries(times).flatMap(([name, time]) => {
    const [family, key] = name.split('.');
    return (family === 'data' || family === 'data_heating') && isByHand(family, key) ? [time] : [];
  });
}

/** When what was entered since then beside a system was begun. */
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

/** `site`: as it was before the next one was entered there; `here`: where the phone was then. */
export function workDone(
  engine: EngineState,
  ages: Ages,
  site: SiteRecord = {},
  isNamed = false,
  here?: Position,
): Work {
  const { collaborators, globalVars } = engine;
  const { stays = [] } = globalVars.projects[STAGING];
  const { customer: served, entering, found, named = 0, ...times } = ages.times;
  const answers = Object.keys(times).filter((name) => name.startsWith(OF_FORMS));
  // What is typed on the form that names him goes with the name.
  const entries = [...answers.map((name) => times[name]), ...nameplates(ages)].filter((time) => !(time >= entering));
  const deeds = [...deedsThere(engine, ages), ...weighing(engine, ages)];
  // Whoever types a reading stands beside the system.
  const read = readingTimes(engine, ages);
  return {
    now: collaborators.clock.now(),
    tests: timesAtSite(globalVars).tests,
    deeds,
    read,
    done: [...deeds, ...[...paperwork(engine, ages), ...entries, ...read].map(at)],
    named: isNamed ? named : undefined,
    found: !isNamed && isLookedUp(site) ? found : undefined,
    served,
    stays,
    here,
    entering,
  };
}

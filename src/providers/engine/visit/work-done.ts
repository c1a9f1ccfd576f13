import { isLookedUp } from '../../global-vars/names';
import { timesAtSite } from '../../global-vars/next-customer';
import { heldByProject } from '../../global-vars/quick-tests';
import { STAGING, type SiteRecord } from '../../global-vars/records';
import { STEP } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import { OF_FORMS, OF_PROJECT, type Ages } from './ages';
import { DRIVE, type Work } from './drive';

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

/** What the project holds, beside its notes, which may be written on the way. */
function heldSpans(engine: EngineState, { times }: Ages): Work['done'] {
  const { charge_airflow_current_step: step, charge_airflow_precheck: isChecked, collaborators, globalVars } = engine;
  const fields = heldByProject(globalVars).map(([field]) => field);
  const ageOf = (field: string): number => times[OF_PROJECT + field] ?? 0;
  const spans = fields
    .filter((field) => !/^notes$|_(completed|submitted)$/.test(field) && !isOfEvacuation(field) && ageOf(field))
    .map((field) => [ageOf(field), ageOf(field)] as const);
  if (fields.includes('guided_charge') && isChecked && step !== STEP.awaitReadings) {
    // He is still weighing, unless the last one's was left open.
    const begun = ageOf('guided_charge');
    const { tests } = timesAtSite(globalVars);
    const tested = tests.find((time) => time > begun) ?? Infinity;
    const isNew = begun - (tests.findLast((time) => time <= begun) ?? 0) >= DRIVE;
    spans.push([begun, isNew ? Math.min(begun + CHARGING, tested, collaborators.clock.now()) : begun]);
  }
  const { time } = globalVars.evacuating.find(({ project }) => project === STAGING) ?? {};
  const ended = Math.max(...fields.filter(isOfEvacuation).map(ageOf));
  if (ended > 0) {
    const begun = ended - durationOf(globalVars.projects[STAGING].evacuation_time);
    spans.push([Math.min(time ?? begun, begun), ended]);
  } else if (time) spans.push([time, time]);
  return spans;
}

/** `site`: as it was before the next one was entered there. */
export function workDone(engine: EngineState, ages: Ages, site: SiteRecord = {}, isNamed = false): Work {
  const { collaborators, globalVars } = engine;
  const { tests, photos } = timesAtSite(globalVars);
  const { customer: served, entering, found, named = 0, ...times } = ages.times;
  // What is typed on the form that names him goes with the name.
  const entries = Object.keys(times)
    .filter((name) => name === 'nameplate' || name.startsWith(OF_FORMS))
    .map((name) => times[name])
    .concat(ages.ofNameplate)
    .filter((time) => !(time >= entering));
  const { apart } = globalVars.projects[STAGING].tested_at ?? {};
  return {
    now: collaborators.clock.now(),
    tests,
    done: [...[...photos, ...entries].map((time) => [time, time] as const), ...heldSpans(engine, ages)],
    named: isNamed ? named : undefined,
    found: !isNamed && isLookedUp(site) ? found : undefined,
    served,
    apart: apart?.every((time) => tests.includes(time)) ? apart : undefined,
    entering,
  };
}

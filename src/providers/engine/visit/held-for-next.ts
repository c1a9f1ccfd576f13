import { DRIVE, heldByProject } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { linesOf } from '../../global-vars/storing/marks';
import type { EngineState } from '../state/engine-state';
import { namesOfLines, OF_PROJECT, type Ages } from './ages';
import { isNamedBeforeFirstTest, type VisitFacts } from './drive';
import { isOfEvacuation } from './visit-facts';

/**
 * The lines of the notes that are about the next customer. Notes are often written at the end of a visit, long after
 * the last test and just before the next customer is named.
 */
function notesForNext({ notes }: ProjectRecord, facts: VisitFacts, ages: Ages, since: number): string {
  const { done, named = 0, stays, tests } = facts;
  // No other customer has begun: a name was corrected, or given for the first time.
  if (!since) return notes ?? '';
  const begins = [...tests, ...done.map(([from]) => from)];
  const ends = [...tests, ...done.map(([, to]) => to)];
  const firstOf = (times: readonly number[]): number => Math.min(...times.filter((time) => time >= since));
  // A customer who was named after his first test was served until then.
  const leftAt = Math.max(isNamedBeforeFirstTest(facts) ? 0 : named, ...ends.filter((time) => time < since));
  const { arrived = Infinity } = stays.find(({ to }) => to >= since) ?? {};
  const first = firstOf(begins);
  // Between neighbours there are only minutes: what was noted in their first half is about the previous customer.
  const begun = Math.max(Math.min(first, firstOf(tests) - DRIVE, arrived), leftAt + (first - leftAt) / 2);
  const names = namesOfLines(notes);
  return linesOf(notes)
    .filter((_, index) => ages.times[names[index]] >= begun)
    .join('\n');
}

/** What the quick tests' project holds for the next customer, who is served from `since` on, ms. */
export function heldForNext({ globalVars }: EngineState, facts: VisitFacts, ages: Ages, since: number): ProjectRecord {
  const isHis = (field: string): boolean => (ages.times[OF_PROJECT + field] ?? 0) >= since;
  const held = heldByProject(globalVars).filter(([field]) => field !== 'notes');
  const isEvacuated = held.some(([field]) => isOfEvacuation(field) && isHis(field));
  const his = held.filter(([field]) => (isOfEvacuation(field) ? isEvacuated : isHis(field)));
  return { ...Object.fromEntries(his), notes: notesForNext(globalVars.projects[STAGING], facts, ages, since) };
}

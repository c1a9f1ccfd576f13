import { DRIVE, heldByProject } from '../../global-vars/quick-tests';
import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { linesOf } from '../../global-vars/storing/marks';
import type { EngineState } from '../state/engine-state';
import { agesOfLines, OF_PROJECT, type Ages } from './ages';
import { isNamedFirst, type Work } from './drive';
import { isOfEvacuation } from './work-done';

/** They are written at the end, which may be long after the last test, and right before the next one is named. */
function notesForNext({ notes }: ProjectRecord, work: Work, ages: Ages, since: number): string {
  const { done, named = 0, stays, tests } = work;
  // The last one is only put right.
  if (!since) return notes ?? '';
  const begins = [...tests, ...done.map(([from]) => from)];
  const ends = [...tests, ...done.map(([, to]) => to)];
  const firstOf = (times: readonly number[]): number => Math.min(...times.filter((time) => time >= since));
  // Whoever is named after his tests is served until then.
  const left = Math.max(isNamedFirst(work) ? 0 : named, ...ends.filter((time) => time < since));
  const { arrived = Infinity } = stays.find(({ to }) => to >= since) ?? {};
  const first = firstOf(begins);
  // Next door, he is at work within minutes: what was written sooner after the last one's work is about that.
  const begun = Math.max(Math.min(first, firstOf(tests) - DRIVE, arrived), left + (first - left) / 2);
  const names = agesOfLines(notes);
  return linesOf(notes)
    .filter((_, index) => ages.times[names[index]] >= begun)
    .join('\n');
}

/** What the quick tests' project holds that was entered for the customer who is served from `since` on. */
export function heldForNext({ globalVars }: EngineState, work: Work, ages: Ages, since: number): ProjectRecord {
  const isHis = (field: string): boolean => (ages.times[OF_PROJECT + field] ?? 0) >= since;
  const held = heldByProject(globalVars).filter(([field]) => field !== 'notes');
  const isEvacuated = held.some(([field]) => isOfEvacuation(field) && isHis(field));
  const his = held.filter(([field]) => (isOfEvacuation(field) ? isEvacuated : isHis(field)));
  return { ...Object.fromEntries(his), notes: notesForNext(globalVars.projects[STAGING], work, ages, since) };
}

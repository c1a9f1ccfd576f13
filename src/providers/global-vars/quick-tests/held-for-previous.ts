import type { Evacuating } from '../fields/partner';
import { addNotes } from './notes';
import { heldByProject, newEarlierKey, noteUnsent, systemAtVisit, testsOf, type Records } from './quick-tests';
import { STAGING, type ProjectRecord } from '../records';
import { emptyOut } from '../storing/content';
import { linesOf } from '../storing/marks';

/*
 * What the quick tests' project holds of one customer makes room for the next one: his notes and results go to his tests
 * and systems, and so will the results of an evacuation that still runs.
 */

/**
 * Keeps a record for what is left of the previous customer's system, such as an evacuation. If its only test was given
 * away by hand, and comes back, the two are one again.
 */
function keepRecord(vars: Records, key: string, siteKey: string): void {
  vars.equipment[key] ??= { siteKey, parted: systemAtVisit(vars, STAGING)?.parted };
}

/** Moves running evacuations of the previous customer to his last system. He may have no other record yet. */
export function leaveEvacuations(
  vars: Records,
  left: string[],
  place: string,
  isOfNext: (time: number) => boolean,
): void {
  const isLeft = ({ project, time }: Evacuating): boolean => project === STAGING && !isOfNext(time);
  if (!vars.evacuating?.some(isLeft)) return;
  if (!left.length) left.push(newEarlierKey(vars));
  const project = left.at(-1)!;
  keepRecord(vars, project, place);
  vars.evacuating = vars.evacuating.map((one) => (isLeft(one) ? { ...one, project } : one));
}

/** The previous customer's notes: all but those for the next one (`ofNext`). */
function notesWithout({ notes: ofNext }: ProjectRecord, { notes }: ProjectRecord): string {
  const lines = linesOf(notes);
  for (const line of linesOf(ofNext)) lines.splice(lines.lastIndexOf(line), 1);
  return lines.join('\n').trim();
}

/** Fields that say how far the upload of a vacuum report has come. They go wherever the report goes. */
const OF_REPORT = ['evacuation_upload', 'zephlon_evacuation_s3_id'] as const;

/** Gives the project's results to the previous customer's systems, and its notes to his tests, for their reports. */
export function giveHeldToPrevious(
  vars: Records,
  all: readonly string[],
  place: string,
  ofNext: ProjectRecord = {},
): void {
  const project = vars.projects[STAGING];
  const free = all.filter((systemKey) => !vars.equipment[systemKey].quick_tests);
  // A system whose test was given to him by hand may be given back, without his results.
  const own = free.filter((systemKey) => !vars.equipment[systemKey].customer_given);
  const systemKeys = own.length ? own : free;
  const held: ProjectRecord = Object.fromEntries(heldByProject(vars).filter(([field]) => !(field in ofNext)));
  const notes = notesWithout(ofNext, project);
  if (notes) held.notes = notes;
  if (held.evacuation_pdf) for (const field of OF_REPORT) Object.assign(held, { [field]: project[field] });
  // The report is the next customer's, and still has to be sent.
  else if (project.evacuation_pdf) noteUnsent(project, STAGING);
  for (const field of OF_REPORT) delete project[field];
  if (!Object.keys(held).length) return;
  emptyOut(project, Object.keys(held));
  if (ofNext.notes) project.notes = ofNext.notes.trim();
  const tests = systemKeys.flatMap((systemKey) => testsOf(vars, systemKey));
  if (tests.length) {
    for (const { testInfo = {} } of tests) addNotes(testInfo, held.notes);
    delete held.notes;
  }
  const last = systemKeys.at(-1) ?? newEarlierKey(vars);
  keepRecord(vars, last, place);
  const { evacuation_pdf: _pdf, evacuation_upload: _upload, ...results } = held;
  for (const systemKey of systemKeys) vars.equipment[systemKey].quick_tests = { ...results };
  vars.equipment[last].quick_tests = held;
  if (!held.evacuation_pdf) return;
  vars.equipment[last].evacuated = 1;
  noteUnsent(project, last);
}

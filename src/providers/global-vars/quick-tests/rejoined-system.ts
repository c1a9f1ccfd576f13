import { jsonCopy } from '../copies';
import { move } from './record-keys';
import { photoTimesOf } from './visit-times';
import { forgetUnsent, heldByProject, noteUnsent, systemAtVisit, testsOf, type Records } from './quick-tests';
import { allFields, NAMEPLATES, STAGING, type EquipmentRecord, type Photo } from '../records';
import { isEmpty, isNote } from '../storing/content';
import { filesOf, movePhotos, takenAt } from '../system-photos';
import { addNotes, leaveNotes, notesWithProjects } from './notes';

/*
 * A quick test that is given to another customer gets a record of its own for its system. If that was a wrong tap, and
 * the test is given back, the two records are one again.
 */

/** In which fields both records have an entry, but another one. If their nameplates differ, they are of two systems. */
export function differingIn(
  one: EquipmentRecord,
  other: EquipmentRecord,
  fields: readonly string[] = NAMEPLATES,
): string[] {
  const [here, there] = [one, other].map(allFields);
  return fields.filter((field) => here[field] && there[field] && here[field] !== there[field]);
}

/** What was entered of a system, and what was done for its customer. */
const enteredIn = (system: EquipmentRecord): [field: string, value: unknown][] =>
  Object.entries(system).filter(
    ([field, value]) => !/^(photo.*|siteKey|evacuated)$/.test(field) && !isNote(field) && !isEmpty(value ?? ''),
  );

/** Lets the project hold the present customer's results again, such as his evacuation. */
function returnResults(vars: Records, system: EquipmentRecord): void {
  const project = vars.projects[STAGING];
  if (system.evacuated) noteUnsent(project, STAGING);
  Object.assign(project, { ...system.quick_tests, ...Object.fromEntries(heldByProject(vars)) });
  delete system.quick_tests;
  delete system.evacuated;
}

/** Moves all that one record holds of a system to another one, and deletes it. */
function join(vars: Records, gone: string, kept: string): void {
  const project = vars.projects[STAGING];
  const [other, system] = [gone, kept].map((systemKey) => systemAtVisit(vars, systemKey));
  // The present customer's system always stands under "staging": the record that is kept moves there.
  const [from, to] = gone === STAGING ? [kept, gone] : [gone, kept];
  const key = to === STAGING ? (project.equipmentKey ?? STAGING) : to;
  const { siteKey } = vars.equipment[key];
  if (from === kept) move(vars, 'equipment', from, key);
  if (to === STAGING) delete system.customer_given;
  Object.assign(system, { siteKey }, other.evacuated && { evacuated: 1 });
  movePhotos(other, system, filesOf(other));
  const inOrder = (one: Photo, next: Photo): number => takenAt(one.file_name) - takenAt(next.file_name) || 0;
  for (const { photos } of Object.values(system.photos ?? {})) photos.sort(inOrder);
  if (other.photos_misfiled) system.photos_misfiled = [...(system.photos_misfiled ?? []), ...other.photos_misfiled];
  for (const { testInfo = {} } of testsOf(vars, from))
    if (to === STAGING) delete testInfo['equipmentKey'];
    else testInfo['equipmentKey'] = to;
  vars.evacuating = vars.evacuating?.map((one) => (one.project === from ? { ...one, project: to } : one));
  delete vars.equipment[from];
  forgetUnsent(vars, from);
  const tests = testsOf(vars, to).map(({ testInfo = {} }) => testInfo);
  const { notes_of_visit: notes } = tests.find((test) => test['notes_of_visit']) ?? {};
  if (to === STAGING) {
    // His next test is to have them, too.
    for (const test of tests) leaveNotes(test);
    if (notes) project.notes = notesWithProjects(notes, project.notes);
    returnResults(vars, system);
  } else for (const test of tests) addNotes(test, notes);
  if (system.cloud_id || photoTimesOf(vars, to).length) noteUnsent(project, to);
}

/**
 * Makes one record of two, unless their nameplates differ. `given`: the one of the test that was given back. If the
 * cloud has both, they stay two, since photos would stay behind at the wrong one.
 */
export function rejoin(vars: Records, given: string, stayed: string): void {
  const [back, there] = [given, stayed].map((systemKey) => systemAtVisit(vars, systemKey));
  if (differingIn(back, there).length) return;
  const entered = Object.fromEntries([back, there].flatMap(enteredIn));
  for (const system of [back, there]) Object.assign(system, jsonCopy(entered));
  const isListed = [given, stayed].includes(STAGING) && vars.projects[STAGING].equipmentKey !== STAGING;
  const [gone, kept] = back.cloud_id && !isListed ? [stayed, given] : [given, stayed];
  // All that the customer had was given away: what the cloud got since is an empty system.
  const isUnused = !testsOf(vars, gone).length && !photoTimesOf(vars, gone).length;
  if (!systemAtVisit(vars, gone).cloud_id || isUnused) join(vars, gone, kept);
  else noteUnsent(vars.projects[STAGING], stayed);
}

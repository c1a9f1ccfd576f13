import type { Evacuating } from '../fields/partner';
import { fieldsOf, PROJECT_FIELDS } from '../owners';
import type { RecordKeeper } from '../record-keeper';
import { allFields, isRecord, STAGING, type EquipmentRecord, type ProjectRecord, type StoredTest } from '../records';
import { isEmpty, isNote } from '../storing/content';
import type { RecordMaps } from '../storing/stored-records';
import { filesOf } from '../system-photos';

/*
 * How the records of the quick tests' customers are found. The present customer's site and system stand under
 * "staging". When the next one begins, these records move to keys of their own: each test of that visit names its
 * system, and the system names its site. (Only a system that was chosen from the list is copied.) So the project itself
 * holds the present customer alone.
 *
 * Words that have a meaning of their own, here and in `engine/visit`:
 *
 *     visit    the time in which one customer is served: until another one is named, work begins elsewhere, or nothing
 *              has been entered for four hours. The key of one of its systems (`visitOf`) tells a visit: tests, site and
 *              customer are found by it. In `engine/visit`, `visit` is the object that follows the visits
 *     earlier  records of a past visit; of an ordinary project, the units that were replaced
 *     held     what the quick tests' project itself has of the present customer, such as notes and an evacuation
 *              (`heldByProject`); readings that were typed, captured or tested (`HeldReadings`); and a record that the
 *              cloud has just as it is here (`isHeld`)
 *     noted    the customer as he was before a form opened on which the next one may be typed over him (`NOTED_SITE`).
 *              A field that is a note (`isNote`) is something else: the phone or the cloud writes it
 *     left     in `cloud`: the quick tests of another user, who was signed in before
 */

export interface Records extends RecordMaps {
  readonly recordKeeper: Pick<RecordKeeper, 'records'>;
  evacuating?: readonly Evacuating[];
  newKey(): string;
}

/** ms that a technician needs at least to drive to the next customer and begin there. */
export const DRIVE = 20 * 60_000;

const EARLIER = `${STAGING}_`;

/** Whether a key is that of a past visit's record. Such records are in no list, and aren't sent with a project. */
export const isOfPastVisit = (key?: string): boolean => !!key?.startsWith(EARLIER);

/** The number of records in the lists, for the name of the next one. */
export const countRecords = (map: object): number => Object.keys(map).filter((key) => !isOfPastVisit(key)).length;

export const isOfQuickTests = (key: string): boolean => key === STAGING || isOfPastVisit(key);

/** The key under which a customer is kept while a form may write another one over him. */
export const NOTED_SITE = `${EARLIER}noted`;

export const newEarlierKey = ({ newKey }: Records): string => EARLIER + newKey();

/**
 * The key by which `siteOf` and `equipmentOf` find a quick test's site and system, as they find a project's by its key.
 */
export function visitOf(test: object): string {
  const { equipmentKey } = test as { equipmentKey?: string };
  return equipmentKey !== undefined && isOfPastVisit(equipmentKey) ? equipmentKey : STAGING;
}

/**
 * Gives a substitute project for a past visit, which names its site and its system. If the present customer had another
 * system before, that one names "staging" as its site, which may be a saved site by now.
 */
export function earlierVisit(
  { equipment, projects }: Pick<Records, 'equipment' | 'projects'>,
  key?: string,
): ProjectRecord | undefined {
  if (!key || !isOfPastVisit(key) || !equipment[key]) return undefined;
  const { siteKey } = equipment[key];
  return { siteKey: siteKey === STAGING ? (projects[STAGING]?.siteKey ?? siteKey) : siteKey, equipmentKey: key };
}

/** The system of a visit. The present one may be a system from the list. */
export const systemAtVisit = ({ equipment, projects }: Pick<Records, 'equipment' | 'projects'>, systemKey: string) =>
  equipment[systemKey === STAGING ? (projects[STAGING]?.equipmentKey ?? STAGING) : systemKey];

/** Fields of the quick tests' project that belong to no single customer. */
const OF_ALL: readonly string[] = fieldsOf(PROJECT_FIELDS, 'all');

/** What the project holds of the present customer, such as notes, an evacuation or a duct test. */
export const heldByProject = ({ projects }: Pick<Records, 'projects'>): [field: string, value: unknown][] =>
  Object.keys(projects[STAGING] ?? {})
    .filter((field) => !OF_ALL.includes(field) && !isNote(field))
    .map((field): [string, unknown] => [field, allFields(projects[STAGING])[field]])
    .filter(([, value]) => value !== undefined && !isEmpty(value));

/** The quick tests' project with what it held for the customer of that visit. */
export function projectOfVisit(vars: Pick<Records, 'equipment' | 'projects'>, systemKey: string): ProjectRecord {
  const project = vars.projects[STAGING] ?? {};
  const { quick_tests, siteKey } = vars.equipment[systemKey] ?? {};
  if (!isOfPastVisit(systemKey) || (siteKey === STAGING && !quick_tests)) return project;
  const present = Object.fromEntries(heldByProject(vars).map(([field]) => [field, undefined]));
  return { ...project, ...present, ...quick_tests };
}

/** Systems of past visits that have a vacuum report. */
export const evacuated = (vars: Records): string[] =>
  vars.recordKeeper.records.find(vars, 'equipment', 'evacuated', 1).filter(isOfPastVisit);

/** The tests that were taken of these systems, the oldest first. */
export const testsOf = ({ projects }: Pick<Records, 'projects'>, ...systemKeys: string[]): StoredTest[] =>
  (projects[STAGING]?.tests ?? []).filter(
    ({ testInfo }) => isRecord(testInfo) && systemKeys.includes(visitOf(testInfo)),
  );

/** Writes into tests of which system they are. */
export const nameSystem = (tests: readonly StoredTest[], equipmentKey: string): void => {
  for (const { testInfo } of tests) Object.assign(testInfo ?? {}, { equipmentKey });
};

export const hasPhoto = (system: EquipmentRecord | undefined, file: string): boolean => filesOf(system).includes(file);

export function noteUnsent(project: ProjectRecord, systemKey: string): void {
  project.quick_tests_unsent = [...new Set([...(project.quick_tests_unsent ?? []), systemKey])];
}

/** The projects at a site: the quick tests' own, unless given. */
export const othersAtSite = (vars: Records, siteKey = STAGING): string[] =>
  vars.recordKeeper.records.find(vars, 'projects', 'siteKey', siteKey).filter((key) => key !== STAGING);

/** The systems of past visits, or replaced ones of the present visit, that name this site. */
export const earlierSystemsAt = (vars: Records, siteKey: string): string[] =>
  vars.recordKeeper.records.find(vars, 'equipment', 'siteKey', siteKey).filter(isOfPastVisit);

/** Lets a customer who was changed be sent again, with his system there, if the cloud has him. */
export function noteRenamed(vars: Records): void {
  // A system from the list is sent with its own site.
  const systemKeys = [...earlierSystemsAt(vars, STAGING), vars.projects[STAGING].equipmentKey ?? STAGING];
  const sent = systemKeys.findLast((systemKey) => isOfQuickTests(systemKey) && vars.equipment[systemKey]?.cloud_id);
  if (sent) noteUnsent(vars.projects[STAGING], sent);
}

/**
 * Deletes the records of a past visit if it has no test any more, unless something of them still has to be sent, or
 * they may turn out to be the next customer's.
 */
export function dropUnused(vars: Records, systemKey: string): void {
  const { evacuated, siteKey = '' } = vars.equipment[systemKey] ?? {};
  const isNeeded = evacuated || siteKey === STAGING || vars.projects[STAGING]?.quick_tests_unsent?.includes(systemKey);
  const isBeingEvacuated = vars.evacuating?.some(({ project }) => project === systemKey);
  if (!isOfPastVisit(systemKey) || isNeeded || isBeingEvacuated || testsOf(vars, systemKey).length) return;
  delete vars.equipment[systemKey];
  // A customer without a test may still be given one.
  const isOffered = siteKey in (vars.projects[STAGING]?.customers_without_test ?? {});
  if (isOfPastVisit(siteKey) && !isOffered && !earlierSystemsAt(vars, siteKey).length) delete vars.sites[siteKey];
}

/** To be called when the cloud has a past visit's system with its photos, or when nobody needs them any more. */
export function forgetUnsent(vars: Records, systemKey: string): void {
  const project = vars.projects[STAGING];
  const left = project?.quick_tests_unsent?.filter((key) => key !== systemKey);
  if (left?.length) project.quick_tests_unsent = left;
  else delete project?.quick_tests_unsent;
  dropUnused(vars, systemKey);
}

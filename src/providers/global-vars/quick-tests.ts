import type { Evacuating } from './fields/partner';
import { fieldsOf, PROJECT_FIELDS } from './owners';
import type { RecordKeeper } from './record-keeper';
import { allFields, isRecord, STAGING, type EquipmentRecord, type ProjectRecord, type StoredTest } from './records';
import { isEmpty, isNote } from './storing/content';
import type { RecordMaps } from './storing/stored-records';
import { filesOf } from './system-photos';

/*
 * The quick tests serve one customer after the other. Whom they serve now has his site and his system under "staging".
 * When another one begins, these move to keys of their own: each test of that visit names its system, and the system its
 * site. Nothing is copied, so that only the present customer goes along with the project.
 *
 * The words for it, here and in `engine/visit`:
 *
 *     visit    the time in which they serve one customer: until another one is named, work begins elsewhere, or
 *              nobody has worked for four hours. A variable `visit` holds the key of one of its systems, by which
 *              tests, site and customer are found
 *     earlier  a visit, unit or system that has made room for the next one
 *     held     what their project itself has of the present customer, such as notes and an evacuation. Two other things
 *              are held as well: readings that were typed, captured or tested (`HeldReadings`), and a record that the
 *              cloud has as it is here (`isHeld`)
 *     noted    the customer as he was before a form opened that may write the next one over him (`NOTED_SITE`). A field
 *              that is a note (`isNote`) is something else: the phone or the cloud writes it
 *     left     the quick tests of somebody else who had signed in before
 */

export interface Records extends RecordMaps {
  readonly recordKeeper: Pick<RecordKeeper, 'records'>;
  evacuating?: readonly Evacuating[];
  newKey(): string;
}

/** ms. In less, nobody gets from one customer to the next and works there. */
export const DRIVE = 20 * 60_000;

const EARLIER = `${STAGING}_`;

/** Records that have moved. Nobody chooses, counts or sends them with a project. */
export const isEarlier = (key?: string): boolean => !!key?.startsWith(EARLIER);

/** How many records there are, for the name of the next one. */
export const countRecords = (map: object): number => Object.keys(map).filter((key) => !isEarlier(key)).length;

export const isOfQuickTests = (key: string): boolean => key === STAGING || isEarlier(key);

/** Where a customer is noted while a form writes over him. */
export const NOTED_SITE = `${EARLIER}noted`;

export const newEarlierKey = ({ newKey }: Records): string => EARLIER + newKey();

/** The key by which a quick test's site and system are found, as a project's are by its own. */
export function visitOf(test: object): string {
  const { equipmentKey } = test as { equipmentKey?: string };
  return equipmentKey !== undefined && isEarlier(equipmentKey) ? equipmentKey : STAGING;
}

/**
 * Stands for the project of an earlier customer's test. A system that was renewed for the present one names "staging" as
 * its site: it stands wherever he is served.
 */
export function earlierVisit(
  { equipment, projects }: Pick<Records, 'equipment' | 'projects'>,
  key?: string,
): ProjectRecord | undefined {
  if (!key || !isEarlier(key) || !equipment[key]) return undefined;
  const { siteKey } = equipment[key];
  return { siteKey: siteKey === STAGING ? (projects[STAGING]?.siteKey ?? siteKey) : siteKey, equipmentKey: key };
}

/** The quick tests may work with a system that was added to the list. */
export const systemAtVisit = ({ equipment, projects }: Pick<Records, 'equipment' | 'projects'>, visit: string) =>
  equipment[visit === STAGING ? (projects[STAGING]?.equipmentKey ?? STAGING) : visit];

/** What the quick tests' project says of itself, or of all that they have served. */
const OF_ALL: readonly string[] = fieldsOf(PROJECT_FIELDS, 'all');

/** All else that their project holds belongs to the present visit: notes, and the tests of circuit and ducts. */
export const heldByProject = ({ projects }: Pick<Records, 'projects'>): [field: string, value: unknown][] =>
  Object.keys(projects[STAGING] ?? {})
    .filter((field) => !OF_ALL.includes(field) && !isNote(field))
    .map((field): [string, unknown] => [field, allFields(projects[STAGING])[field]])
    .filter(([, value]) => value !== undefined && !isEmpty(value));

/** The project as it was for whom that system belongs to. */
export function projectOfVisit(vars: Pick<Records, 'equipment' | 'projects'>, visit: string): ProjectRecord {
  const project = vars.projects[STAGING] ?? {};
  const { quick_tests, siteKey } = vars.equipment[visit] ?? {};
  if (!isEarlier(visit) || (siteKey === STAGING && !quick_tests)) return project;
  const present = Object.fromEntries(heldByProject(vars).map(([field]) => [field, undefined]));
  return { ...project, ...present, ...quick_tests };
}

/** The earlier customers' systems with a report of the vacuum gauge. */
export const evacuated = (vars: Records): string[] =>
  vars.recordKeeper.records.find(vars, 'equipment', 'evacuated', 1).filter(isEarlier);

/** The tests that were taken of these systems, the oldest first. */
export const testsOf = ({ projects }: Pick<Records, 'projects'>, ...visits: string[]): StoredTest[] =>
  (projects[STAGING]?.tests ?? []).filter(({ testInfo }) => isRecord(testInfo) && visits.includes(visitOf(testInfo)));

export const hasPhoto = (system: EquipmentRecord | undefined, file: string): boolean => filesOf(system).includes(file);

export function noteUnsent(project: ProjectRecord, visit: string): void {
  project.quick_tests_unsent = [...new Set([...(project.quick_tests_unsent ?? []), visit])];
}

/** The projects that were begun at the quick tests' site. */
export const othersAtSite = (vars: Records): string[] =>
  vars.recordKeeper.records.find(vars, 'projects', 'siteKey', STAGING).filter((key) => key !== STAGING);

/** The earlier systems that stand at a site. */
export const earlierSystemsAt = (vars: Records, siteKey: string): string[] =>
  vars.recordKeeper.records.find(vars, 'equipment', 'siteKey', siteKey).filter(isEarlier);

/**
 * An earlier customer's records go with his last test, unless the cloud still lacks something of them, or they may turn out
 * to be the next customer's.
 */
export function dropUnused(vars: Records, visit: string): void {
  const { evacuated, siteKey = '' } = vars.equipment[visit] ?? {};
  const isNeeded = evacuated || siteKey === STAGING || vars.projects[STAGING]?.quick_tests_unsent?.includes(visit);
  const isEvacuated = vars.evacuating?.some(({ project }) => project === visit);
  if (!isEarlier(visit) || isNeeded || isEvacuated || testsOf(vars, visit).length) return;
  delete vars.equipment[visit];
  if (isEarlier(siteKey) && !earlierSystemsAt(vars, siteKey).length) delete vars.sites[siteKey];
}

/** The cloud has an earlier customer's system with its photos, or nobody needs them any more. */
export function forgetUnsent(vars: Records, visit: string): void {
  const project = vars.projects[STAGING];
  const left = project?.quick_tests_unsent?.filter((key) => key !== visit);
  if (left?.length) project.quick_tests_unsent = left;
  else delete project?.quick_tests_unsent;
  dropUnused(vars, visit);
}

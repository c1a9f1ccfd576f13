import { dropSite, move, moveSite, noteWithoutTest, type MapName } from './sites';
import type { Evacuating } from '../fields/partner';
import { isNamed } from '../names';
import { placeTested } from './on-site';
import { defaultEquipment, defaultSite } from '../record-defaults';
import {
  allFields,
  isRecord,
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteRecord,
  type Stay,
  type StoredTest,
} from '../records';
import { isNote } from '../storing/content';
import { linesOf } from '../storing/marks';
import { filesOf, isOfProject, noteMisfiled, numbersOf, sendAnew, takenAt, takePhotos } from '../system-photos';
import { addNotes } from './notes';
import {
  type Records,
  isOfQuickTests,
  newEarlierKey,
  systemAtVisit,
  heldByProject,
  testsOf,
  noteUnsent,
  othersAtSite,
  earlierSystemsAt,
  dropUnused,
  forgetUnsent,
  visitOf,
} from './quick-tests';

/*
 * What happens to the quick tests' records when the next customer begins. The records under "staging" are his from then
 * on. What was tested and photographed before that moment belongs to the previous customer, and moves:
 *
 *     the previous customer's …    go to …
 *     site                         a key of its own ("staging_…"), unless he is a saved customer. If he was only
 *                                  entered, he becomes one, unless the next customer was typed over him
 *     present system               such a key, with its photos. His tests name the system, and that names the site
 *     systems before that one      nowhere: they have such keys already. Tests and photos of the next customer get a
 *                                  record of their own
 *     notes                        his tests, whose reports print them, or else his systems
 *     results in the project       his systems (`quick_tests`)
 *     running evacuation           his last system, which will get the results
 *
 * How a previous customer's records are found again stands in `quick-tests.ts`.
 */

/** Fields that say how far the upload of a vacuum report has come. They go wherever the report goes. */
const OF_REPORT = ['evacuation_upload', 'zephlon_evacuation_s3_id'] as const;

/** Empties fields of a record. Texts stay as empty ones, since the cloud keeps what a record doesn't name. */
function emptyOut(record: object, fields: readonly string[]): void {
  const texts = allFields(record);
  for (const field of fields)
    if (typeof texts[field] === 'string') texts[field] = '';
    else delete texts[field];
}

/** The previous customer's notes: all but those for the next one (`ofNext`). */
function notesWithout({ notes: ofNext }: ProjectRecord, { notes }: ProjectRecord): string {
  const lines = linesOf(notes);
  for (const line of linesOf(ofNext)) lines.splice(lines.lastIndexOf(line), 1);
  return lines.join('\n').trim();
}

/**
 * Keeps a record for what is left of the previous customer's system, such as an evacuation. If its only test was given
 * away by hand, and comes back, the two are one again.
 */
function keepRecord(vars: Records, key: string, siteKey: string): void {
  vars.equipment[key] ??= { siteKey, parted: systemAtVisit(vars, STAGING)?.parted };
}

/** Gives the project's results to the previous customer's systems, and its notes to his tests, for their reports. */
function giveHeldToPrevious(vars: Records, all: readonly string[], place: string, ofNext: ProjectRecord = {}): void {
  const project = vars.projects[STAGING];
  const free = all.filter((visit) => !vars.equipment[visit].quick_tests);
  // A system whose test was given to him by hand may be given back, without his results.
  const own = free.filter((visit) => !vars.equipment[visit].customer_given);
  const visits = own.length ? own : free;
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
  const tests = visits.flatMap((visit) => testsOf(vars, visit));
  if (tests.length) {
    for (const { testInfo = {} } of tests) addNotes(testInfo, held.notes);
    delete held.notes;
  }
  const last = visits.at(-1) ?? newEarlierKey(vars);
  keepRecord(vars, last, place);
  const { evacuation_pdf: _pdf, evacuation_upload: _upload, ...results } = held;
  for (const visit of visits) vars.equipment[visit].quick_tests = { ...results };
  vars.equipment[last].quick_tests = held;
  if (!held.evacuation_pdf) return;
  vars.equipment[last].evacuated = 1;
  noteUnsent(project, last);
}

/** Moves running evacuations of the previous customer to his last system. He may have no other record yet. */
function leaveEvacuations(vars: Records, left: string[], place: string, isOfNext: (time: number) => boolean): void {
  const isLeft = ({ project, time }: Evacuating): boolean => project === STAGING && !isOfNext(time);
  if (!vars.evacuating?.some(isLeft)) return;
  if (!left.length) left.push(newEarlierKey(vars));
  const project = left.at(-1)!;
  keepRecord(vars, project, place);
  vars.evacuating = vars.evacuating.map((one) => (isLeft(one) ? { ...one, project } : one));
}

const nameSystem = (tests: readonly StoredTest[], equipmentKey: string): void => {
  for (const { testInfo } of tests) Object.assign(testInfo ?? {}, { equipmentKey });
};

/** ms */
export const timeOf = ({ timestamp_created }: StoredTest): number => Number(timestamp_created);

export function nameplateOfTests(tests: readonly StoredTest[]): EquipmentRecord | undefined {
  // A duct test holds nothing about the system.
  const facts = tests.map(({ testInfo }) => testInfo?.['equipment']).findLast(isRecord);
  return facts as EquipmentRecord | undefined;
}

/** Resets a system's record, over which another was typed, to `before`, or else to what its last test recorded. */
export function asBefore(
  system: EquipmentRecord,
  tests: readonly StoredTest[],
  before = nameplateOfTests(tests),
): EquipmentRecord {
  const entered = (record: object = {}) =>
    Object.entries(record).filter(
      ([field, value]) => typeof value !== 'object' && !/^photo_|^siteKey$/.test(field) && !isNote(field),
    );
  emptyOut(
    system,
    entered(system).map(([field]) => field),
  );
  return Object.assign(system, Object.fromEntries(entered(before)));
}

/** Fields that identify a single system. */
export const IDENTITY = [...NAMEPLATES, 'name', 'system_barcode', 'ahri_certificate'] as const;

/** Removes a system's nameplate from a test, which repeats it beside its readings. */
export function forgetPlate({ testInfo = {} }: StoredTest, system: EquipmentRecord): void {
  for (const record of [testInfo, testInfo['equipment'] ?? {}].map(allFields))
    for (const field of IDENTITY) if (record[field] === system[field]) delete record[field];
}

/**
 * Removes the previous system's nameplate and place from the next customer's first tests, which may have copied them:
 * they were still in the record.
 */
function forgetPreviousSystem(last: EquipmentRecord, tests: readonly StoredTest[]): void {
  for (const test of tests) {
    const facts = test.testInfo?.['equipment'] as EquipmentRecord | undefined;
    // The place is the previous customer's, whatever else was entered since.
    delete facts?.latitude;
    delete facts?.longitude;
    if (facts && isOfOnePlate(facts, last)) forgetPlate(test, last);
  }
}

export const hasNameplate = (system: EquipmentRecord): boolean => NAMEPLATES.some((field) => system[field]);

export const isOfOnePlate = (one: EquipmentRecord, other: EquipmentRecord): boolean =>
  NAMEPLATES.every((field) => (one[field] || '') === (other[field] || ''));

const hasPhotos = (system: EquipmentRecord | undefined): boolean => filesOf(system).some((file) => takenAt(file));

export const photoTimesOf = (vars: Records, visit: string): number[] =>
  filesOf(systemAtVisit(vars, visit))
    .map(takenAt)
    .filter((time) => time > 0);

/**
 * The systems of the present visit. A test that was given to the customer by hand may be of an earlier one: then others
 * were tested since.
 */
function systemsOfVisit(vars: Records): string[] {
  const visits = [STAGING, ...earlierSystemsAt(vars, STAGING)];
  const { tests = [] } = vars.projects[STAGING] ?? {};
  const other = tests.findLast(({ testInfo }) => isRecord(testInfo) && !visits.includes(visitOf(testInfo)));
  const isEarlier = (visit: string): boolean =>
    !!other &&
    !!vars.equipment[visit]?.customer_given &&
    testsOf(vars, visit).some((test) => timeOf(test) < timeOf(other));
  return visits.filter((visit) => !isEarlier(visit));
}

/** When the present customer's systems were tested, and photographed, ms, in order. */
export function timesAtSite(vars: Records): { tests: number[]; photos: number[] } {
  const visits = systemsOfVisit(vars);
  const inOrder = (times: number[]) => times.sort((one, other) => one - other);
  return {
    tests: inOrder(
      testsOf(vars, ...visits)
        .map(timeOf)
        .filter((time) => time > 0),
    ),
    photos: inOrder(visits.flatMap((visit) => photoTimesOf(vars, visit))),
  };
}

/** A system from the list also has photos of other projects. */
const isOfQuickTest = (file: unknown): boolean => isOfProject(file, STAGING);

/** Takes the photos that were taken for the next customer out of a previous system's record. */
const photosOfNext = (system: EquipmentRecord, isOfNext: (time: number) => boolean): EquipmentRecord =>
  takePhotos(system, ({ file_name: file }) => isOfNext(takenAt(file)) && isOfQuickTest(file));

/** Lets a system that turned out to be the next customer's be sent again, so that the cloud files it with him. */
function giveToNext(vars: Records, visit: string): void {
  const system = systemAtVisit(vars, visit);
  sendAnew(system, isOfQuickTest);
  if (system.cloud_id || hasPhotos(system)) noteUnsent(vars.projects[STAGING], visit);
}

/** Lets a customer who was changed be sent again, with his system there, if the cloud has him. */
export function noteRenamed(vars: Records): void {
  // A system from the list is sent with its own site.
  const visits = [...earlierSystemsAt(vars, STAGING), vars.projects[STAGING].equipmentKey ?? STAGING];
  const sent = visits.findLast((visit) => isOfQuickTests(visit) && vars.equipment[visit]?.cloud_id);
  if (sent) noteUnsent(vars.projects[STAGING], sent);
}

/** Moves the next customer's tests and photos out of a previous system's record, into one of their own. */
function partOff(vars: Records, visit: string, isOfNext: (time: number) => boolean): void {
  const system = vars.equipment[visit];
  const tests = testsOf(vars, visit);
  const ofNext = tests.filter((test) => isOfNext(timeOf(test)));
  const photos = photosOfNext(system, isOfNext);
  if (!ofNext.length && !hasPhotos(photos)) return;
  const key = newEarlierKey(vars);
  asBefore(
    system,
    tests.filter((test) => !ofNext.includes(test)),
  );
  forgetPreviousSystem(system, ofNext);
  vars.equipment[key] = { ...photos, ...asBefore({}, ofNext), siteKey: STAGING };
  nameSystem(ofNext, key);
  if (hasPhotos(photos)) noteUnsent(vars.projects[STAGING], key);
  if (system.cloud_id) noteUnsent(vars.projects[STAGING], visit);
}

/** Puts a new record under "staging", which the cloud doesn't know yet. */
function begin(vars: Records, map: MapName, record: SiteRecord | EquipmentRecord): void {
  const { records } = vars.recordKeeper;
  const wasKnown = records.inCloud(vars, map, STAGING);
  Object.assign(vars[map], { [STAGING]: record });
  if (!wasKnown) return;
  records.hold(map, STAGING, 'cloud', -1);
  records.noteInCloud(vars, map, STAGING, undefined);
}

/** A copy for the visit: a system that was chosen from the list stays there. */
function copyOfChosen(system: EquipmentRecord): EquipmentRecord {
  const { cloud_id: _id, record_key: _key, ...copy } = structuredClone(system);
  return copy;
}

/** Moves the present system to a key of its own, if anything still needs it, and returns the key. */
function moveSystem(
  vars: Records,
  tests: readonly StoredTest[],
  siteKey: string,
  isAwaited = false,
): string | undefined {
  const project = vars.projects[STAGING];
  const { equipmentKey: from = STAGING } = project;
  const system = vars.equipment[from];
  // A nameplate alone counts, too: the system may have been evacuated, for example.
  const isOfPrevious = from === STAGING && siteKey !== STAGING && !!system && hasNameplate(system);
  if (!system || !(tests.length || hasPhotos(system) || isOfPrevious || isAwaited)) return undefined;
  const key = newEarlierKey(vars);
  const isKnown = !!vars.recordKeeper.records.inCloud(vars, 'equipment', from);
  if (from === STAGING) move(vars, 'equipment', from, key);
  else {
    vars.equipment[key] = copyOfChosen(system);
    delete system.parted;
  }
  vars.equipment[key].siteKey = siteKey;
  nameSystem(tests, key);
  if (hasPhotos(system) || isAwaited || isKnown) noteUnsent(project, key);
  return key;
}

/** The quick tests' system before it was replaced by a new one, and the key to which it has moved, if any. */
export interface RenewedSystem {
  system?: EquipmentRecord;
  key?: string;
}

/** Gives the quick tests another system of the same customer: `next`, or a default one. */
export function renewSystem(vars: Records, next = defaultEquipment()): RenewedSystem {
  const project = vars.projects[STAGING];
  if (!project) return {};
  const { equipmentKey: from = STAGING } = project;
  const chosen = from !== STAGING && vars.equipment[from];
  const system = chosen ? copyOfChosen(chosen) : vars.equipment[STAGING];
  const key = moveSystem(vars, testsOf(vars, STAGING), STAGING);
  project.equipmentKey = STAGING;
  begin(vars, 'equipment', next);
  return { system, key };
}

/** Takes back what `renewSystem` did: the work with the previous system goes on. */
export function undoRenewal(vars: Records, { system, key }: RenewedSystem): void {
  if (!system) return;
  if (!key) vars.equipment[STAGING] = system;
  else {
    for (const { testInfo } of testsOf(vars, key)) delete testInfo?.['equipmentKey'];
    move(vars, 'equipment', key, STAGING);
    delete vars.equipment[key];
    delete vars.equipment[STAGING].siteKey;
    forgetUnsent(vars, key);
  }
}

export interface NextCustomer {
  /** What was tested and photographed from then on is the next customer's, ms. */
  since: number;
  site?: SiteRecord;
  /** The key of his site, if he is a saved customer. */
  siteKey?: string;
  system: EquipmentRecord;
  /** The previous customer's system before the next one's nameplate was typed over it, if that is known. */
  previousSystem?: EquipmentRecord;
  /** What the quick tests' project holds for the next customer. */
  held?: ProjectRecord;
  /** Where the next customer has been served until now. */
  stays?: Stay[];
  /**
   * Whether the previous customer's site is kept among the saved ones. Unless given: if he was only entered, and the
   * next customer wasn't typed over him.
   */
  isListed?: boolean;
}

/**
 * Whether the present customer has a name, but no test before the next one began: he may be served another day. If his
 * name was only corrected (`since` is 0), his tests show that he was served.
 */
const isEnteredAhead = (vars: Records, since: number): boolean =>
  isNamed(vars.sites[STAGING]) &&
  testsOf(vars, STAGING, ...earlierSystemsAt(vars, STAGING)).every((test) => since > 0 && timeOf(test) >= since);

/** Begins the next customer, and moves the previous one's records. Returns the key of the previous one's site. */
export function nextCustomer(
  vars: Records,
  {
    since,
    site,
    siteKey = STAGING,
    system,
    previousSystem,
    held,
    stays = [],
    isListed = !site && isEnteredAhead(vars, since),
  }: NextCustomer,
): string {
  const { equipment, projects, sites } = vars;
  const project = projects[STAGING];
  const { siteKey: before = STAGING } = project;
  const isOfNext = (time: number): boolean => time >= since;
  const systemsHere = () => [STAGING, ...earlierSystemsAt(vars, STAGING)].map((visit) => systemAtVisit(vars, visit));
  const numbers = new Map(systemsHere().flatMap((one) => numbersOf(one)));
  if (before !== STAGING && othersAtSite(vars).length) moveSite(vars);
  const place = before === STAGING ? moveSite(vars, isListed) : before;

  const isAllOfNext = (visit: string): boolean => {
    const times = [...testsOf(vars, visit).map(timeOf), ...photoTimesOf(vars, visit)];
    return times.length > 0 && times.every(isOfNext);
  };
  // Systems that the previous customer had before the present one.
  const systems = earlierSystemsAt(vars, STAGING);
  for (const key of systems)
    // Its tests were given to the previous customer by hand.
    if (equipment[key].customer_given) equipment[key].siteKey = place;
    else if (isAllOfNext(key)) giveToNext(vars, key);
    else {
      equipment[key].siteKey = place;
      partOff(vars, key, isOfNext);
    }

  project.siteKey = siteKey;
  // If the previous customer's system was only evacuated, its nameplate may be all there is of him, and needs a record.
  const isNextsAlone = isAllOfNext(STAGING) && !(previousSystem && hasNameplate(previousSystem));
  if (isNextsAlone && isOfOnePlate(systemAtVisit(vars, STAGING), system)) giveToNext(vars, STAGING);
  else {
    const last = systemAtVisit(vars, STAGING);
    const photos = last && photosOfNext(last, isOfNext);
    const [tests, ofNext] = [false, true].map((isNext) =>
      testsOf(vars, STAGING).filter((test) => isOfNext(timeOf(test)) === isNext),
    );
    // The next customer's nameplate was typed over the previous one.
    if (last && hasNameplate(system))
      asBefore(last, tests, previousSystem && { ...defaultEquipment(), ...previousSystem });
    if (last) forgetPreviousSystem(last, ofNext);
    const key = moveSystem(vars, tests, place, project.quick_tests_unsent?.includes(STAGING));
    if (key) systems.push(key);
    forgetUnsent(vars, STAGING);
    project.equipmentKey = STAGING;
    begin(vars, 'equipment', { ...system, ...photos });
    if (photos && hasPhotos(photos)) noteUnsent(project, STAGING);
  }
  // Photos that were sent before he was named are still filed with the previous customer.
  for (const one of systemsHere()) if (one) noteMisfiled(one, numbers);
  begin(vars, 'sites', site ?? defaultSite());
  project.stays = stays;
  const { tests: times } = timesAtSite(vars);
  const tested = stays.find(({ from, to }) => times.some((time) => from <= time && time <= to));
  if (tested) placeTested(sites[siteKey] ?? {}, systemAtVisit(vars, STAGING), tested);
  const left = systems.filter((key) => equipment[key].siteKey === place);
  leaveEvacuations(vars, left, place, isOfNext);
  giveHeldToPrevious(vars, left, place, held);
  noteWithoutTest(vars, place, since);
  for (const key of left) dropUnused(vars, key);
  if (!(place in (project.customers_without_test ?? {}))) dropSite(vars, place);
  return place;
}

/** What a user has entered before it was known that he is of another company than the previous one. */
export type Entered = Pick<NextCustomer, 'site' | 'system' | 'previousSystem' | 'held'>;

/**
 * Begins the quick tests anew for another company, whose user has worked `since` then, and has `entered` this. The
 * present customer belongs to the previous company, and stays among its sites, unless the new user has named him.
 */
export function leaveCompany(vars: Records, since: number, entered: Entered = { system: defaultEquipment() }): void {
  const { equipment, projects, sites } = vars;
  const site = sites[STAGING];
  if (entered.site) site.customer = defaultSite().customer;
  nextCustomer(vars, { ...entered, since, isListed: isNamed(site) });
  // Photos that are still to be sent go to the company for which they were taken.
  for (const visit of projects[STAGING].quick_tests_unsent ?? []) {
    const system = equipment[visit] as EquipmentRecord | undefined;
    if (!system || system.company_id || visit === STAGING || system.siteKey === STAGING) continue;
    const at = sites[system.siteKey ?? ''] ?? {};
    const { company_id, made_by } = at.company_id || at.made_by ? at : site;
    Object.assign(system, made_by ? { made_by } : { company_id });
  }
}

import type { Evacuating } from './fields/partner';
import { isNamed } from './names';
import { placeTested } from './on-site';
import { defaultEquipment, defaultSite } from './record-defaults';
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
} from './records';
import { isNote } from './storing/content';
import { HOLDERS } from './storing/holders';
import { linesOf } from './storing/marks';
import { filesOf, sendAnew, takenAt, takePhotos } from './system-photos';
import { notesWithProjects } from './test-notes';
import {
  type Records,
  isEarlier,
  isOfQuickTests,
  countRecords,
  newEarlierKey,
  systemAtVisit,
  heldByProject,
  testsOf,
  noteUnsent,
  othersAtSite,
  earlierSystemsAt,
  dropUnused,
  forgetUnsent,
} from './quick-tests';

/*
 * The way to the next customer of the quick tests. What was tested and photographed before a given moment is the last
 * one's, and makes room for the next one, who has "staging" from then on:
 *
 *     the last one's …             goes to …
 *     site                         a key of its own ("staging_…"), unless he is one of the saved customers. Who was only
 *                                  entered becomes one
 *     present system               such a key, with his photos; his tests and it name their system and site by these keys
 *     systems before that one      nowhere: they name his site now. What the next one has of them gets a record of its own
 *     notes                        his tests, whose reports show them, or else his systems
 *     results, held by the project his systems (`quick_tests`)
 *     running evacuation           his last system, for which its results will come
 *
 * Whose a record is afterwards, `quick-tests.ts` tells.
 */

/** How far the vacuum gauge's report is on its way goes along with it. */
const OF_REPORT = ['evacuation_upload', 'zephlon_evacuation_s3_id'] as const;

/** The cloud keeps what a record doesn't name: a text that is gone is sent as an empty one. */
function emptyOut(record: object, fields: readonly string[]): void {
  const texts = allFields(record);
  for (const field of fields)
    if (typeof texts[field] === 'string') texts[field] = '';
    else delete texts[field];
}

/** The notes without those of the next customer. */
function notesWithout({ notes: ofNext }: ProjectRecord, { notes }: ProjectRecord): string {
  const lines = linesOf(notes);
  for (const line of linesOf(ofNext)) lines.splice(lines.lastIndexOf(line), 1);
  return lines.join('\n').trim();
}

/** What the project holds of the last customer stays with his systems, and the notes with his tests, whose reports show them. */
function leaveHeld(vars: Records, all: readonly string[], place: string, ofNext: ProjectRecord = {}): void {
  const project = vars.projects[STAGING];
  const visits = all.filter((visit) => !vars.equipment[visit].quick_tests);
  const held: ProjectRecord = Object.fromEntries(heldByProject(vars).filter(([field]) => !(field in ofNext)));
  const notes = notesWithout(ofNext, project);
  if (notes) held.notes = notes;
  if (held.evacuation_pdf) for (const field of OF_REPORT) Object.assign(held, { [field]: project[field] });
  // The next one's is still to reach him.
  else if (project.evacuation_pdf) noteUnsent(project, STAGING);
  for (const field of OF_REPORT) delete project[field];
  if (!Object.keys(held).length) return;
  emptyOut(project, Object.keys(held));
  if (ofNext.notes) project.notes = ofNext.notes.trim();
  const tests = visits.flatMap((visit) => testsOf(vars, visit));
  if (tests.length) {
    for (const { testInfo = {} } of tests) testInfo['notes'] = notesWithProjects(testInfo['notes'], held.notes);
    delete held.notes;
  }
  const last = visits.at(-1) ?? newEarlierKey(vars);
  vars.equipment[last] ??= { siteKey: place };
  const { evacuation_pdf: _pdf, evacuation_upload: _upload, ...results } = held;
  for (const visit of visits) vars.equipment[visit].quick_tests = { ...results };
  vars.equipment[last].quick_tests = held;
  if (!held.evacuation_pdf) return;
  vars.equipment[last].evacuated = 1;
  noteUnsent(project, last);
}

/** An evacuation that was begun at the last customer's is his, though he may have nothing else yet. */
function leaveEvacuations(vars: Records, left: string[], place: string, isOfNext: (time: number) => boolean): void {
  const isLeft = ({ project, time }: Evacuating): boolean => project === STAGING && !isOfNext(time);
  if (!vars.evacuating?.some(isLeft)) return;
  if (!left.length) left.push(newEarlierKey(vars));
  const project = left.at(-1)!;
  vars.equipment[project] ??= { siteKey: place };
  vars.evacuating = vars.evacuating.map((one) => (isLeft(one) ? { ...one, project } : one));
}

const nameSystem = (tests: readonly StoredTest[], equipmentKey: string): void => {
  for (const { testInfo } of tests) Object.assign(testInfo ?? {}, { equipmentKey });
};

const timeOf = ({ timestamp_created }: StoredTest): number => Number(timestamp_created);

function factsOf(tests: readonly StoredTest[]): EquipmentRecord | undefined {
  // A test of the ducts says nothing of the system.
  const facts = tests.map(({ testInfo }) => testInfo?.['equipment']).findLast(isRecord);
  return facts as EquipmentRecord | undefined;
}

/** The record says of its system again what it did before, or the last of these tests: the rest was entered of another one. */
export function asBefore(
  system: EquipmentRecord,
  tests: readonly StoredTest[],
  before = factsOf(tests),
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

const OF_ONE_SYSTEM = [...NAMEPLATES, 'name', 'system_barcode', 'ahri_certificate'] as const;

/** The last customer's system still stood there when the next one's first tests were taken. */
function forgetLast(last: EquipmentRecord, tests: readonly StoredTest[]): void {
  for (const { testInfo } of tests) {
    const facts = testInfo?.['equipment'] as EquipmentRecord | undefined;
    // Whatever was entered of it since, it stood where the last one lives.
    delete facts?.latitude;
    delete facts?.longitude;
    if (!facts || !isOfOnePlate(facts, last)) continue;
    for (const field of OF_ONE_SYSTEM) if (facts[field] === last[field]) delete facts[field];
  }
}

export const hasNameplate = (system: EquipmentRecord): boolean => NAMEPLATES.some((field) => system[field]);

const isOfOnePlate = (one: EquipmentRecord, other: EquipmentRecord): boolean =>
  NAMEPLATES.every((field) => (one[field] || '') === (other[field] || ''));

const hasPhotos = (system: EquipmentRecord | undefined): boolean => filesOf(system).some((file) => takenAt(file));

export const photoTimesOf = (vars: Records, visit: string): number[] =>
  filesOf(systemAtVisit(vars, visit))
    .map(takenAt)
    .filter((time) => time > 0);

/** When the present customer's systems were tested, and photographed, ms, in order. */
export function timesAtSite(vars: Records): { tests: number[]; photos: number[] } {
  const visits = [STAGING, ...earlierSystemsAt(vars, STAGING)];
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

/** The whole system turns out to be the next customer's: in the cloud it moves to him, but not what is filed under the last one. */
function giveToNext(vars: Records, visit: string): void {
  const system = systemAtVisit(vars, visit);
  sendAnew(system);
  if (system.cloud_id || hasPhotos(system)) noteUnsent(vars.projects[STAGING], visit);
}

/** The cloud has the present customer's site with one of his systems, which takes along what was entered since. */
export function noteRenamed(vars: Records): void {
  // One that was chosen from the list is sent with its own site.
  const visits = [...earlierSystemsAt(vars, STAGING), vars.projects[STAGING].equipmentKey ?? STAGING];
  const sent = visits.findLast((visit) => isOfQuickTests(visit) && vars.equipment[visit]?.cloud_id);
  if (sent) noteUnsent(vars.projects[STAGING], sent);
}

/** Those tests and photos of an earlier system that are the next customer's get a record of their own. */
function partOff(vars: Records, visit: string, isOfNext: (time: number) => boolean): void {
  const system = vars.equipment[visit];
  const tests = testsOf(vars, visit);
  const ofNext = tests.filter((test) => isOfNext(timeOf(test)));
  const photos = takePhotos(system, ({ file_name }) => isOfNext(takenAt(file_name)));
  if (!ofNext.length && !hasPhotos(photos)) return;
  const key = newEarlierKey(vars);
  asBefore(
    system,
    tests.filter((test) => !ofNext.includes(test)),
  );
  forgetLast(system, ofNext);
  vars.equipment[key] = { ...photos, ...asBefore({}, ofNext), siteKey: STAGING };
  nameSystem(ofNext, key);
  if (hasPhotos(photos)) noteUnsent(vars.projects[STAGING], key);
  if (system.cloud_id) noteUnsent(vars.projects[STAGING], visit);
}

type MapName = 'sites' | 'equipment';

/** The record itself goes to another key, with what is known of its copy in the cloud. */
function move(vars: Records, map: MapName, from: string, to: string): void {
  const { records } = vars.recordKeeper;
  const inCloud = records.inCloud(vars, map, from);
  const holders = HOLDERS.filter((holder) => records.isHeld(map, from, holder));
  Object.assign(vars[map], { [to]: vars[map][from] });
  if (inCloud) records.noteInCloud(vars, map, to, inCloud);
  for (const holder of holders) records.hold(map, to, holder, records.versionOf(vars, map, to));
}

/** A new record that the cloud doesn't know. */
function begin(vars: Records, map: MapName, record: SiteRecord | EquipmentRecord): void {
  const { records } = vars.recordKeeper;
  const wasKnown = records.inCloud(vars, map, STAGING);
  Object.assign(vars[map], { [STAGING]: record });
  if (!wasKnown) return;
  records.hold(map, STAGING, 'cloud', -1);
  records.noteInCloud(vars, map, STAGING, undefined);
}

/** One that was chosen among the customers' systems stays there. */
function copyOfChosen(system: EquipmentRecord): EquipmentRecord {
  const { cloud_id: _id, record_key: _key, ...copy } = structuredClone(system);
  return copy;
}

/** Moves the present system, if a test or a photo needs it, and gives its key. */
function moveSystem(
  vars: Records,
  tests: readonly StoredTest[],
  siteKey: string,
  isAwaited = false,
): string | undefined {
  const project = vars.projects[STAGING];
  const { equipmentKey: from = STAGING } = project;
  const system = vars.equipment[from];
  // Where only his nameplate was entered, something else may have been done for the last customer.
  const isOfLast = from === STAGING && siteKey !== STAGING && !!system && hasNameplate(system);
  if (!system || !(tests.length || hasPhotos(system) || isOfLast || isAwaited)) return undefined;
  const key = newEarlierKey(vars);
  const isKnown = !!vars.recordKeeper.records.inCloud(vars, 'equipment', from);
  if (from === STAGING) move(vars, 'equipment', from, key);
  else vars.equipment[key] = copyOfChosen(system);
  vars.equipment[key].siteKey = siteKey;
  nameSystem(tests, key);
  if (hasPhotos(system) || isAwaited || isKnown) noteUnsent(project, key);
  return key;
}

/** What a renewed system was before. */
export interface RenewedSystem {
  system?: EquipmentRecord;
  key?: string;
}

/** The same customer has another system from now on: the usual one, unless given. */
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

/** The work with a renewed system goes on. */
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
  /** ms: what was tested and photographed from then on is the next one's. */
  since: number;
  site?: SiteRecord;
  /** Where he is one of the saved customers. */
  siteKey?: string;
  system: EquipmentRecord;
  /** What had been entered of the last one's, where that is known. */
  lastSystem?: EquipmentRecord;
  /** What the project holds that was entered for him. */
  held?: ProjectRecord;
  /** Where he was served until now. */
  stays?: Stay[];
  /** The last customer's site stays in the list, as it does anyway where he was only entered. */
  isListed?: boolean;
}

/** Nobody has tested anything at his house yet: he may be served another day. */
const isEnteredAhead = (vars: Records): boolean =>
  isNamed(vars.sites[STAGING]) && !testsOf(vars, STAGING, ...earlierSystemsAt(vars, STAGING)).length;

/** Another customer begins: the last one's site and system move, with his tests and photos. Gives the key of his site. */
export function nextCustomer(
  vars: Records,
  {
    since,
    site,
    siteKey = STAGING,
    system,
    lastSystem,
    held,
    stays = [],
    isListed = !site && isEnteredAhead(vars),
  }: NextCustomer,
): string {
  const { equipment, projects, sites } = vars;
  const project = projects[STAGING];
  const { siteKey: before = STAGING } = project;
  const isOfNext = (time: number): boolean => time >= since;
  if (before !== STAGING && othersAtSite(vars).length) moveSite(vars);
  const place = before === STAGING ? moveSite(vars, isListed) : before;

  const isAllOfNext = (visit: string): boolean => {
    const times = [...testsOf(vars, visit).map(timeOf), ...photoTimesOf(vars, visit)];
    return times.length > 0 && times.every(isOfNext);
  };
  // Those that were renewed while he was served.
  const systems = earlierSystemsAt(vars, STAGING);
  for (const key of systems)
    if (isAllOfNext(key)) giveToNext(vars, key);
    else {
      equipment[key].siteKey = place;
      partOff(vars, key, isOfNext);
    }

  project.siteKey = siteKey;
  // Whoever was only evacuated may have a nameplate alone.
  const isNextsAlone = isAllOfNext(STAGING) && !(lastSystem && hasNameplate(lastSystem));
  if (isNextsAlone && isOfOnePlate(systemAtVisit(vars, STAGING), system)) giveToNext(vars, STAGING);
  else {
    const last = systemAtVisit(vars, STAGING);
    const photos = last && takePhotos(last, ({ file_name }) => isOfNext(takenAt(file_name)));
    const [tests, ofNext] = [false, true].map((isNext) =>
      testsOf(vars, STAGING).filter((test) => isOfNext(timeOf(test)) === isNext),
    );
    // The next one's nameplate has been written over the last one's.
    if (last && hasNameplate(system)) asBefore(last, tests, lastSystem && { ...defaultEquipment(), ...lastSystem });
    if (last) forgetLast(last, ofNext);
    const key = moveSystem(vars, tests, place, project.quick_tests_unsent?.includes(STAGING));
    if (key) systems.push(key);
    forgetUnsent(vars, STAGING);
    project.equipmentKey = STAGING;
    begin(vars, 'equipment', { ...system, ...photos });
    if (photos && hasPhotos(photos)) noteUnsent(project, STAGING);
  }
  begin(vars, 'sites', site ?? defaultSite());
  project.stays = stays;
  const { tests: times } = timesAtSite(vars);
  const tested = stays.find(({ from, to }) => times.some((time) => from <= time && time <= to));
  if (tested) placeTested(sites[siteKey] ?? {}, systemAtVisit(vars, STAGING), tested);
  const left = systems.filter((key) => equipment[key].siteKey === place);
  leaveEvacuations(vars, left, place, isOfNext);
  leaveHeld(vars, left, place, held);
  for (const key of left) dropUnused(vars, key);
  if (isEarlier(place) && !earlierSystemsAt(vars, place).length) delete sites[place];
  return place;
}

/**
 * The quick tests begin anew for another company, whose user works `since` then. Whoever was entered last is a customer of
 * the one before, and stays one of its sites.
 */
export function leaveCompany(vars: Records, since: number): void {
  const { equipment, projects, sites } = vars;
  const site = sites[STAGING];
  nextCustomer(vars, { since, system: defaultEquipment(), isListed: isNamed(site) });
  // Their photos are still to reach their own company.
  for (const visit of projects[STAGING].quick_tests_unsent ?? []) {
    const system = equipment[visit] as EquipmentRecord | undefined;
    if (!system || system.company_id || visit === STAGING || system.siteKey === STAGING) continue;
    const at = sites[system.siteKey ?? ''] ?? {};
    const { company_id, made_by } = at.company_id || at.made_by ? at : site;
    Object.assign(system, made_by ? { made_by } : { company_id });
  }
}

/** They keep it, as a site like any other; so does a company, `isListed`. */
function moveSite(vars: Records, isListed = false): string {
  const { projects } = vars;
  const others = othersAtSite(vars);
  const key = isListed || others.length ? vars.newKey() : newEarlierKey(vars);
  if (!vars.sites[STAGING]) vars.sites[STAGING] = defaultSite();
  move(vars, 'sites', STAGING, key);
  const { records } = vars.recordKeeper;
  const nameIt = () => (vars.sites[key].site_name ||= `Site ${countRecords(vars.sites)}`);
  // Those that the cloud has still count as synced.
  if (isListed) records.changeQuietly(vars, 'sites', key, nameIt);
  for (const other of others) records.changeQuietly(vars, 'projects', other, () => (projects[other].siteKey = key));
  return key;
}

import type { CloudId } from './fields/cloud';
import { defaultEquipment, defaultSite } from './record-defaults';
import type { RecordKeeper } from './record-keeper';
import {
  allFields,
  isRecord,
  STAGING,
  type EquipmentRecord,
  type Photo,
  type ProjectRecord,
  type SiteRecord,
  type StoredTest,
} from './records';
import type { RecordMaps } from './storing/stored-records';

/*
 * The quick tests serve one customer after the other. Whom they serve now has his site and his system under "staging".
 * When another one begins, these move to keys of their own: each test of that visit names its system, and the system its
 * site. Nothing is copied, so that only the present customer goes along with the project.
 */

export interface Records extends RecordMaps {
  readonly recordKeeper: Pick<RecordKeeper, 'records'>;
  newKey(): string;
}

const EARLIER = `${STAGING}_`;

/** Records that have moved. Nobody chooses, counts or sends them with a project. */
export const isEarlier = (key?: string): boolean => !!key?.startsWith(EARLIER);

/** How many records there are, for the name of the next one. */
export const countRecords = (map: object): number => Object.keys(map).filter((key) => !isEarlier(key)).length;

export const isOfQuickTests = (key: string): boolean => key === STAGING || isEarlier(key);

/** Where a customer is noted while a form writes over him. */
export const NOTED_SITE = `${EARLIER}noted`;

const newEarlierKey = ({ newKey }: Records): string => EARLIER + newKey();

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

/** The tests that were taken of that system, the oldest first. */
const testsOf = ({ projects }: Pick<Records, 'projects'>, visit: string): StoredTest[] =>
  (projects[STAGING]?.tests ?? []).filter(({ testInfo }) => isRecord(testInfo) && visitOf(testInfo) === visit);

const nameSystem = (tests: readonly StoredTest[], equipmentKey: string): void => {
  for (const { testInfo } of tests) Object.assign(testInfo ?? {}, { equipmentKey });
};

/** ms; the file's name tells when a photo was taken. */
const takenAt = (file: unknown): number => Number(/_(\d+)\.jpg$/.exec(String(file))?.[1]);

/** What the present customer's last test before that time says of the system. */
export function factsOfLast(vars: Records, before: number): EquipmentRecord | undefined {
  const last = testsOf(vars, STAGING).findLast(({ timestamp_created: time }) => Number(time) < before);
  const facts = last?.testInfo?.['equipment'];
  return isRecord(facts) ? (facts as EquipmentRecord) : undefined;
}

const filesOf = (system: EquipmentRecord | undefined): unknown[] => [
  ...Object.entries(system ?? {}).flatMap(([field, file]) => (field.startsWith('photo_') ? [file] : [])),
  ...Object.values(system?.photos ?? {}).flatMap(({ photos }) => photos.map(({ file_name }) => file_name)),
];

const hasPhotos = (system: EquipmentRecord | undefined): boolean => filesOf(system).some((file) => takenAt(file));

/** When the tests and photos at the present customer's site were taken, ms, in order. */
export function timesAtSite(vars: Records): number[] {
  const { equipmentKey = STAGING } = vars.projects[STAGING] ?? {};
  const renewed = systemsAt(vars, STAGING);
  const tests = [STAGING, ...renewed].flatMap((visit) => testsOf(vars, visit));
  const photos = [equipmentKey, ...renewed].flatMap((key) => filesOf(vars.equipment[key]));
  return [...tests.map(({ timestamp_created }) => Number(timestamp_created)), ...photos.map(takenAt)]
    .filter((time) => time > 0)
    .sort((one, other) => one - other);
}

/**
 * Takes some of the photos out of a system's record, for another one. They also go to that one's customer, unless they
 * stay as they were sent.
 */
export function takePhotos(
  system: EquipmentRecord,
  isHis: (photo: Partial<Photo>) => boolean,
  stayAsSent = false,
): EquipmentRecord {
  const tagged = Object.entries(system).filter(
    ([field, file]) => field.startsWith('photo_') && isHis({ file_name: file }),
  );
  for (const [field] of tagged) delete allFields(system)[field];
  const his = Object.fromEntries(tagged) as EquipmentRecord;
  if (stayAsSent && system.photos_sent) his.photos_sent = { ...system.photos_sent };
  const sections = Object.entries(system.photos ?? {});
  if (!sections.some(([, { photos }]) => photos.some(isHis))) return his;
  his.photos = {};
  for (const [key, section] of sections) {
    const photos = section.photos.filter(isHis);
    const anew = stayAsSent ? photos : photos.map(({ id: _id, ...photo }) => photo);
    his.photos[key] = { ...section, notes: null, photos: anew };
    section.photos = section.photos.filter((photo) => !photos.includes(photo));
  }
  return his;
}

const takePhotosSince = (system: EquipmentRecord, since: number): EquipmentRecord =>
  takePhotos(system, ({ file_name }) => takenAt(file_name) >= since);

/** Tests that were taken at another site than the present one. */
export function giveOwnRecords(
  vars: Records,
  tests: readonly StoredTest[],
  site: SiteRecord,
  photos: EquipmentRecord,
): void {
  const [visit, place] = [newEarlierKey(vars), newEarlierKey(vars)];
  vars.sites[place] = site;
  vars.equipment[visit] = { ...photos, siteKey: place };
  nameSystem(tests, visit);
  if (isUnsent(photos)) noteUnsent(vars.projects[STAGING], visit);
}

/** Whether the cloud lacks one of a system's photos. */
function isUnsent(system: EquipmentRecord): boolean {
  const listed = Object.values(system.photos ?? {}).flatMap(({ photos }) => photos);
  const sent = { ...system.photos_sent, ...Object.fromEntries(listed.map((photo) => [photo.file_name, photo])) };
  return filesOf(system).some((file) => takenAt(file) && !sent[String(file)]?.id);
}

/** What was tested before the present customer was served never gets his name. */
export function leaveToNobody(vars: Records, before: number): void {
  const isOld = ({ file_name }: Partial<Photo>) => takenAt(file_name) < before;
  for (const visit of [STAGING, ...systemsAt(vars, STAGING)]) {
    const tests = testsOf(vars, visit).filter(({ timestamp_created: time }) => Number(time) < before);
    if (!tests.length) continue;
    giveOwnRecords(vars, tests, defaultSite(), takePhotos(vars.equipment[visit] ?? {}, isOld, true));
    if (!hasPhotos(vars.equipment[visit])) dropUnused(vars, visit);
  }
}

type MapName = 'sites' | 'equipment';

/** The record itself goes to another key, with what is known of its copy in the cloud. */
function move(vars: Records, map: MapName, from: string, to: string): void {
  const { records } = vars.recordKeeper;
  const inCloud = vars[map][from].cloud_id && records.inCloud(vars, map, from);
  Object.assign(vars[map], { [to]: vars[map][from] });
  if (inCloud) records.noteInCloud(vars, map, to, inCloud);
}

/** A new record that the cloud doesn't know. */
function begin(vars: Records, map: MapName, record: SiteRecord | EquipmentRecord): void {
  const { records } = vars.recordKeeper;
  const wasKnown = vars[map][STAGING]?.cloud_id;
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
function putAway(vars: Records, tests: readonly StoredTest[], siteKey: string, isAwaited = false): string | undefined {
  const project = vars.projects[STAGING];
  const { equipmentKey: from = STAGING } = project;
  const system = vars.equipment[from];
  if (!system || !(tests.length || hasPhotos(system) || isAwaited)) return undefined;
  const key = newEarlierKey(vars);
  if (from === STAGING) move(vars, 'equipment', from, key);
  else vars.equipment[key] = copyOfChosen(system);
  vars.equipment[key].siteKey = siteKey;
  nameSystem(tests, key);
  if (hasPhotos(system) || isAwaited) noteUnsent(project, key);
  return key;
}

export function noteUnsent(project: ProjectRecord, visit: string): void {
  project.quick_tests_unsent = [...new Set([...(project.quick_tests_unsent ?? []), visit])];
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
  const key = putAway(vars, testsOf(vars, STAGING), STAGING);
  project.equipmentKey = STAGING;
  begin(vars, 'equipment', next);
  return { system, key };
}

/** The work with a renewed system goes on. */
export function bringBack(vars: Records, { system, key }: RenewedSystem): void {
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
  /** ms: what was tested and photographed from then on is his. */
  since: number;
  /** ms: what is older than that was not the last customer's, either. */
  from: number;
  site?: SiteRecord;
  /** Where he is one of the saved customers. */
  siteKey?: string;
  system: EquipmentRecord;
}

/** Another customer begins: the last one's site and system move, with his tests and photos. */
export function nextCustomer(vars: Records, { since, from, site, siteKey = STAGING, system }: NextCustomer): void {
  const { equipment, projects, sites } = vars;
  const project = projects[STAGING];
  const { siteKey: before = STAGING } = project;
  const isHis = ({ timestamp_created }: StoredTest): boolean => Number(timestamp_created) >= since;
  if (before !== STAGING && othersAtSite(vars).length) moveSite(vars);
  const place = before === STAGING ? moveSite(vars) : before;

  leaveToNobody(vars, from);
  // Those that were renewed while he was served.
  for (const key of systemsAt(vars, STAGING)) {
    const tests = testsOf(vars, key);
    const his = tests.filter(isHis);
    equipment[key].siteKey = place;
    if (!his.length) continue;
    const next = newEarlierKey(vars);
    equipment[next] = { ...takePhotosSince(equipment[key], since), siteKey: STAGING };
    nameSystem(his, next);
    if (hasPhotos(equipment[next])) noteUnsent(project, next);
    if (!hasPhotos(equipment[key])) dropUnused(vars, key);
  }

  const last = equipment[project.equipmentKey ?? STAGING];
  const photos = last && takePhotosSince(last, since);
  const isAwaited = project.quick_tests_unsent?.includes(STAGING);
  putAway(
    vars,
    testsOf(vars, STAGING).filter((test) => !isHis(test)),
    place,
    isAwaited,
  );
  forgetUnsent(vars, STAGING);
  Object.assign(project, { siteKey, equipmentKey: STAGING });
  begin(vars, 'equipment', { ...system, ...photos });
  begin(vars, 'sites', site ?? defaultSite());
  if (isEarlier(place) && !systemsAt(vars, place).length) delete sites[place];
}

/** Whether anything is known of a customer or where he lives. */
export const hasEntries = ({ customer, location }: SiteRecord): boolean =>
  Object.values({ ...customer, ...location }).some((text: unknown) => typeof text === 'string' && !!text.trim());

/**
 * The quick tests begin anew for another company. Whoever was entered last is a customer of the one before, and stays one
 * of its sites.
 */
export function leaveCompany(vars: Records, company_id: CloudId): void {
  const { equipment, projects, sites } = vars;
  const project = projects[STAGING];
  const site = sites[STAGING] ?? {};
  const isEntered = project.siteKey === STAGING && hasEntries(site);
  renewSystem(vars);
  const systems = systemsAt(vars, STAGING);
  if (isEntered || systems.length || othersAtSite(vars).length) {
    site.site_name ||= `Site ${countRecords(sites)}`;
    site.company_id = company_id;
    const place = moveSite(vars, isEntered);
    // Unless they were served at a saved site, which stays.
    const { siteKey: last = STAGING } = project;
    for (const key of systems) equipment[key].siteKey = last === STAGING ? place : last;
    if (isEarlier(place) && !systemsAt(vars, place).length) delete sites[place];
  }
  // Their photos are still to reach their own company.
  for (const visit of project.quick_tests_unsent ?? [])
    if (equipment[visit])
      equipment[visit].company_id ??= sites[equipment[visit].siteKey ?? '']?.company_id ?? company_id;
  begin(vars, 'sites', defaultSite());
  project.siteKey = STAGING;
}

/** The projects that were begun at the quick tests' site. */
const othersAtSite = (vars: Records): string[] =>
  vars.recordKeeper.records.find(vars, 'projects', 'siteKey', STAGING).filter((key) => key !== STAGING);

/** They keep it, as a site like any other; so does a company, `isListed`. */
function moveSite(vars: Records, isListed = false): string {
  const { projects } = vars;
  const others = othersAtSite(vars);
  const key = isListed || others.length ? vars.newKey() : newEarlierKey(vars);
  if (!vars.sites[STAGING]) vars.sites[STAGING] = defaultSite();
  move(vars, 'sites', STAGING, key);
  for (const other of others) projects[other].siteKey = key;
  return key;
}

/** The earlier systems that stand at a site. */
export const systemsAt = (vars: Records, siteKey: string): string[] =>
  vars.recordKeeper.records.find(vars, 'equipment', 'siteKey', siteKey).filter(isEarlier);

/** An earlier customer's records go with the last of his tests. */
export function dropUnused(vars: Records, visit: string): void {
  if (!isEarlier(visit) || testsOf(vars, visit).length) return;
  const { siteKey = '' } = vars.equipment[visit] ?? {};
  delete vars.equipment[visit];
  if (isEarlier(siteKey) && !systemsAt(vars, siteKey).length) delete vars.sites[siteKey];
  forgetUnsent(vars, visit);
}

/** The cloud has the photos of an earlier customer's system, or nobody needs them any more. */
export function forgetUnsent({ projects }: Pick<Records, 'projects'>, visit: string): void {
  const project = projects[STAGING];
  const left = project?.quick_tests_unsent?.filter((key) => key !== visit);
  if (left?.length) project.quick_tests_unsent = left;
  else delete project?.quick_tests_unsent;
}

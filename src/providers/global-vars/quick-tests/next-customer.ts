import { isNamed } from '../names';
import { giveHeldToPrevious, leaveEvacuations } from './held-for-previous';
import { placeTested } from './on-site';
import {
  type Records,
  dropUnused,
  earlierSystemsAt,
  forgetUnsent,
  nameSystem,
  newEarlierKey,
  noteUnsent,
  othersAtSite,
  systemAtVisit,
  testsOf,
} from './quick-tests';
import { beginRecord } from './record-keys';
import { defaultEquipment, defaultSite } from '../record-defaults';
import {
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteRecord,
  type Stay,
  type StoredTest,
} from '../records';
import { moveSystem } from './renewed-system';
import { dropSite, moveSite, noteWithoutTest } from './sites';
import { asBefore, forgetPlate, hasNameplate, isOfOnePlate } from './system-nameplate';
import { hasPhotos, isOfProject, noteMisfiled, numbersOf, sendAnew, takenAt, takePhotos } from '../system-photos';
import { photoTimesOf, timeOf, timesAtSite } from './visit-times';

/*
 * What happens to the quick tests' records when the next customer begins. The records under "staging" are his from then
 * on. What was tested and photographed before that moment belongs to the previous customer, and moves, in this order:
 *
 *     the previous customer's …    go to …
 *     site                         a key of its own ("staging_…"), unless he is a saved customer. If he was only
 *                                  entered, he becomes one, unless the next customer was typed over him
 *     systems before the present   nowhere: they have such keys already. Tests and photos of the next customer get a
 *                                  record of their own
 *     present system               such a key, with its photos. His tests name the system, and that names the site
 *     running evacuation           his last system, which will get the results
 *     notes                        his tests, whose reports print them, or else his systems
 *     results in the project       his systems (`quick_tests`)
 *
 * How a previous customer's records are found again stands in `quick-tests.ts`.
 */

/** Scripts from outside look for it here. */
export { renewSystem } from './renewed-system';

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

type IsOfNext = (time: number) => boolean;

/**
 * Whether the present customer has a name, but no test before the next one began: he may be served another day. If his
 * name was only corrected (`since` is 0), his tests show that he was served.
 */
const isEnteredAhead = (vars: Records, since: number): boolean =>
  isNamed(vars.sites[STAGING]) &&
  testsOf(vars, STAGING, ...earlierSystemsAt(vars, STAGING)).every((test) => since > 0 && timeOf(test) >= since);

/** Moves the previous customer's site, unless it is a saved one, and returns its key. */
function leaveSite(vars: Records, isListed: boolean): string {
  const { siteKey = STAGING } = vars.projects[STAGING];
  if (siteKey === STAGING) return moveSite(vars, isListed);
  if (othersAtSite(vars).length) moveSite(vars);
  return siteKey;
}

/** A system from the list also has photos of other projects. */
const isOfQuickTest = (file: unknown): boolean => isOfProject(file, STAGING);

/** Takes the photos that were taken for the next customer out of a previous system's record. */
const photosOfNext = (system: EquipmentRecord, isOfNext: IsOfNext): EquipmentRecord =>
  takePhotos(system, ({ file_name: file }) => isOfNext(takenAt(file)) && isOfQuickTest(file));

/** Whether a system was tested or photographed for the next customer alone. */
function isAllOfNext(vars: Records, systemKey: string, isOfNext: IsOfNext): boolean {
  const times = [...testsOf(vars, systemKey).map(timeOf), ...photoTimesOf(vars, systemKey)];
  return times.length > 0 && times.every(isOfNext);
}

/** Lets a system that turned out to be the next customer's be sent again, so that the cloud files it with him. */
function giveToNext(vars: Records, systemKey: string): void {
  const system = systemAtVisit(vars, systemKey);
  sendAnew(system, isOfQuickTest);
  if (system.cloud_id || hasPhotos(system)) noteUnsent(vars.projects[STAGING], systemKey);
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

/** Moves the next customer's tests and photos out of a previous system's record, into one of their own. */
function partOff(vars: Records, systemKey: string, isOfNext: IsOfNext): void {
  const system = vars.equipment[systemKey];
  const tests = testsOf(vars, systemKey);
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
  if (system.cloud_id) noteUnsent(vars.projects[STAGING], systemKey);
}

/** Leaves the systems that the previous customer had before the present one at his site, and returns their keys. */
function leaveEarlierSystems(vars: Records, place: string, isOfNext: IsOfNext): string[] {
  const { equipment } = vars;
  const systems = earlierSystemsAt(vars, STAGING);
  for (const key of systems)
    // Its tests were given to the previous customer by hand.
    if (equipment[key].customer_given) equipment[key].siteKey = place;
    else if (isAllOfNext(vars, key, isOfNext)) giveToNext(vars, key);
    else {
      equipment[key].siteKey = place;
      partOff(vars, key, isOfNext);
    }
  return systems;
}

/**
 * Moves the present system to the previous customer's site, and puts the next one's in its place. Returns the key to
 * which it has moved, if anything still needs it.
 */
function leavePresentSystem(
  vars: Records,
  place: string,
  isOfNext: IsOfNext,
  { system, previousSystem }: NextCustomer,
): string | undefined {
  const project = vars.projects[STAGING];
  const last = systemAtVisit(vars, STAGING);
  // If the previous customer's system was only evacuated, its nameplate may be all there is of him, and needs a record.
  const isNextsAlone = isAllOfNext(vars, STAGING, isOfNext) && !(previousSystem && hasNameplate(previousSystem));
  if (isNextsAlone && isOfOnePlate(last, system)) {
    giveToNext(vars, STAGING);
    return undefined;
  }
  const photos = last && photosOfNext(last, isOfNext);
  const [tests, ofNext] = [false, true].map((isNext) =>
    testsOf(vars, STAGING).filter((test) => isOfNext(timeOf(test)) === isNext),
  );
  // The next customer's nameplate was typed over the previous one.
  if (last && hasNameplate(system))
    asBefore(last, tests, previousSystem && { ...defaultEquipment(), ...previousSystem });
  if (last) forgetPreviousSystem(last, ofNext);
  const key = moveSystem(vars, tests, place, project.quick_tests_unsent?.includes(STAGING));
  forgetUnsent(vars, STAGING);
  project.equipmentKey = STAGING;
  beginRecord(vars, 'equipment', { ...system, ...photos });
  if (photos && hasPhotos(photos)) noteUnsent(project, STAGING);
  return key;
}

/** Begins the next customer's site and stays. If he has been tested already, his site gets the place of that test. */
function beginSite(vars: Records, { site = defaultSite(), siteKey = STAGING, stays = [] }: NextCustomer): void {
  beginRecord(vars, 'sites', site);
  vars.projects[STAGING].stays = stays;
  const { tests } = timesAtSite(vars);
  const tested = stays.find(({ from, to }) => tests.some((time) => from <= time && time <= to));
  if (tested) placeTested(vars.sites[siteKey] ?? {}, systemAtVisit(vars, STAGING), tested);
}

/** All systems that stand with the quick tests' present customer. */
const systemsHere = (vars: Records): EquipmentRecord[] =>
  [STAGING, ...earlierSystemsAt(vars, STAGING)].map((systemKey) => systemAtVisit(vars, systemKey));

/** Begins the next customer, and moves the previous one's records. Returns the key of the previous one's site. */
export function nextCustomer(vars: Records, next: NextCustomer): string {
  const { since, site, siteKey = STAGING, held, isListed = !site && isEnteredAhead(vars, since) } = next;
  const project = vars.projects[STAGING];
  const isOfNext = (time: number): boolean => time >= since;
  const numbers = new Map(systemsHere(vars).flatMap((system) => numbersOf(system)));

  const place = leaveSite(vars, isListed);
  const systems = leaveEarlierSystems(vars, place, isOfNext);
  project.siteKey = siteKey;
  const last = leavePresentSystem(vars, place, isOfNext, next);
  if (last) systems.push(last);
  // Photos that were sent before he was named are still filed with the previous customer.
  for (const system of systemsHere(vars)) if (system) noteMisfiled(system, numbers);
  beginSite(vars, next);

  const left = systems.filter((key) => vars.equipment[key].siteKey === place);
  leaveEvacuations(vars, left, place, isOfNext);
  giveHeldToPrevious(vars, left, place, held);
  noteWithoutTest(vars, place, since);
  for (const key of left) dropUnused(vars, key);
  if (!(place in (project.customers_without_test ?? {}))) dropSite(vars, place);
  return place;
}

import { renewed } from './copies';
import { isNamed } from './names';
import { asBefore, hasNameplate, IDENTITY, isOfOnePlate, nameplateOfTests, renewSystem, timeOf } from './next-customer';
import {
  earlierSystemsAt,
  earlierVisit,
  isOfPastVisit,
  newEarlierKey,
  noteUnsent,
  systemAtVisit,
  testsOf,
  visitOf,
  type Records,
} from './quick-tests';
import { isRecord, STAGING, type EquipmentRecord, type ProjectRecord, type StoredTest } from './records';
import { filesOf, isOfProject, listedIn, movePhotos, sendAnew, takenAt } from './system-photos';

/*
 * The app guesses whose each quick test is. The technician has the last word: he can give a test to another customer.
 * With the test go the photos that were taken nearer to it than to the previous customer's other tests, and its
 * nameplate if that was typed for this test. All other tests stay as they are.
 */

const infoOf = ({ testInfo }: StoredTest): Record<string, unknown> => (isRecord(testInfo) ? testInfo : {});

/** What the test itself says of its system. A duct test says nothing. */
export const systemIn = (test: StoredTest): EquipmentRecord => (infoOf(test)['equipment'] ?? {}) as EquipmentRecord;

/** The key of the site where a quick test was taken. */
export function siteOfTest(vars: Records, test: StoredTest): string {
  const { siteKey = STAGING } = earlierVisit(vars, visitOf(infoOf(test))) ?? vars.projects[STAGING];
  return siteKey;
}

/** The sites of all customers of the quick tests, by their keys: the one who was served last stands first. */
export function servedSites(vars: Records): string[] {
  const { customers_without_test: others = {}, siteKey = STAGING, tests = [] } = vars.projects[STAGING];
  const served = [
    ...tests.map((test) => [siteOfTest(vars, test), timeOf(test)] as const),
    ...Object.entries(others),
  ].sort(([, one], [, other]) => other - one);
  return [...new Set([siteKey, ...served.map(([key]) => key)])].filter((key) => vars.sites[key]);
}

/**
 * Gives the test a system's record of its own, and returns its key. The nameplate stays behind if the test has only
 * copied it from an earlier one.
 */
function partFromOthers(vars: Records, test: StoredTest): string {
  const visit = visitOf(infoOf(test));
  const ofSystem = testsOf(vars, visit);
  const system = systemAtVisit(vars, visit);
  if (ofSystem.length === 1 && visit !== STAGING) return visit;
  const isFromList = visit === STAGING && vars.projects[STAGING].equipmentKey !== STAGING;
  if (ofSystem.length === 1 && !isFromList) return renewSystem(vars, renewed(system)).key!;
  const facts = systemIn(test);
  const withPlate = ofSystem.filter((one) => one !== test && isOfOnePlate(systemIn(one), facts));
  const lender = withPlate.find((one) => timeOf(one) < timeOf(test));
  if (lender && hasNameplate(facts)) {
    for (const field of IDENTITY) delete facts[field];
    Object.assign(infoOf(test), { plate_of: lender.test_id });
  } else if (!withPlate.length && !isFromList && isOfOnePlate(system, facts)) {
    // The nameplate goes along: the record says again what the other tests say.
    const left = nameplateOfTests(ofSystem.filter((one) => one !== test));
    for (const field of IDENTITY) if (system[field]) Object.assign(system, { [field]: left?.[field] ?? '' });
  }
  // The place is that of the system's first test.
  delete facts.latitude;
  delete facts.longitude;
  const key = newEarlierKey(vars);
  vars.equipment[key] = { ...asBefore({}, [test]), siteKey: system.siteKey };
  Object.assign(infoOf(test), { equipmentKey: key });
  return key;
}

/** Shares the customer's photos between this test and his other ones: each goes with the one nearest to it in time. */
function sharePhotos(vars: Records, test: StoredTest, others: readonly StoredTest[], visits: readonly string[]): void {
  const own = visitOf(infoOf(test));
  const nearestTo = (file: unknown): StoredTest => {
    const distance = (one: StoredTest): number => Math.abs(timeOf(one) - takenAt(file));
    return others.reduce((nearest, one) => (distance(one) <= distance(nearest) ? one : nearest), test);
  };
  for (const visit of new Set([...visits, own])) {
    const system = systemAtVisit(vars, visit);
    const moved = new Map<string, unknown[]>();
    for (const file of filesOf(system)) {
      // A system from the list also has photos of other projects.
      if (!(takenAt(file) > 0) || !isOfProject(file, STAGING)) continue;
      const nearest = nearestTo(file);
      if ((nearest === test) === (visit === own)) continue;
      const to = visitOf(infoOf(nearest));
      moved.set(to, [...(moved.get(to) ?? []), file]);
    }
    for (const [to, files] of moved) movePhotos(system, systemAtVisit(vars, to), files);
  }
}

/** The cloud's numbers of photos, by file. */
const numbersOf = (system: EquipmentRecord): (readonly [file: unknown, id: number | undefined])[] => [
  ...Object.entries(system.photos_sent ?? {}).map(([file, { id }]) => [file, id] as const),
  ...listedIn(system).map(({ file_name, id }) => [file_name, id] as const),
];

/** Notes which of the test's photos the cloud has filed with the previous customer: they are sent anew. */
function noteMisfiled(system: EquipmentRecord, before: ReadonlyMap<unknown, number | undefined>): void {
  const left = numbersOf(system).flatMap(([file, id]) => (id ? [] : (before.get(file) ?? [])));
  if (left.length) system.photos_misfiled = [...new Set([...(system.photos_misfiled ?? []), ...left])];
}

/** Gives a test its nameplate back if it had copied that from the other one: they are with one customer again. */
function returnPlate(vars: Records, test: StoredTest, lender: StoredTest): void {
  const info = infoOf(test);
  if (!lender.test_id || info['plate_of'] !== lender.test_id) return;
  delete info['plate_of'];
  if (hasNameplate(systemIn(test))) return;
  const facts = systemIn(lender);
  const plate = Object.fromEntries(IDENTITY.filter((field) => facts[field]).map((field) => [field, facts[field]]));
  Object.assign((info['equipment'] ??= {}) as object, plate);
  const system = systemAtVisit(vars, visitOf(info));
  if (!hasNameplate(system)) Object.assign(system, plate);
}

/** Keeps a customer who has no test any more, if he has a name: another one may still be given to him. */
function leaveWithoutTest(vars: Records, siteKey: string, time: number): void {
  if (isNamed(vars.sites[siteKey])) (vars.projects[STAGING].customers_without_test ??= {})[siteKey] = time;
  else if (isOfPastVisit(siteKey) && !earlierSystemsAt(vars, siteKey).length) delete vars.sites[siteKey];
}

/** The keys of all systems that were tested or photographed at this site in quick tests. */
function visitsAt(vars: Records, siteKey: string): string[] {
  if (siteKey !== vars.projects[STAGING].siteKey) return earlierSystemsAt(vars, siteKey);
  return [...new Set([siteKey, STAGING].flatMap((key) => earlierSystemsAt(vars, key))), STAGING];
}

/** Leaves what the project held for the previous customer, such as his evacuation, with his other tests. */
function leaveResults(vars: Records, key: string, others: readonly StoredTest[]): void {
  const { [key]: system } = vars.equipment;
  const heir = others.map((one) => visitOf(infoOf(one))).findLast((visit) => visit !== key && isOfPastVisit(visit));
  if (!heir || !system.quick_tests) return;
  const { evacuated, quick_tests } = system;
  if (evacuated) Object.assign(vars.equipment[heir], { evacuated, quick_tests });
  delete system.evacuated;
  delete system.quick_tests;
}

/** Lets the quick tests be sent once more, if the cloud has them: to be called when one of them was changed. */
export const sendTestsAnew = (project: ProjectRecord): void => {
  if (project.cloud_id) noteUnsent(project, STAGING);
};

/** Gives a quick test to the customer who lives at this site, with what belongs to it. */
export function giveTest(vars: Records, test: StoredTest, siteKey: string): void {
  const project = vars.projects[STAGING];
  const from = siteOfTest(vars, test);
  if (from === siteKey || !vars.sites[siteKey]) return;
  const testsAt = (site: string) => (project.tests ?? []).filter((one) => siteOfTest(vars, one) === site);
  const others = testsAt(from).filter((one) => one !== test);
  const visits = visitsAt(vars, from);
  const numbers = new Map(visits.flatMap((visit) => numbersOf(systemAtVisit(vars, visit))));
  const key = partFromOthers(vars, test);
  sharePhotos(vars, test, others, visits);
  leaveResults(vars, key, others);
  const system = vars.equipment[key];
  // Systems that the present customer had before name the quick tests' site, whichever that is.
  system.siteKey = siteKey === project.siteKey ? STAGING : siteKey;
  system.customer_given = 1;
  sendAnew(system);
  noteMisfiled(system, numbers);
  noteUnsent(project, key);
  for (const visit of visits) if (systemAtVisit(vars, visit)?.cloud_id) noteUnsent(project, visit);
  sendTestsAnew(project);
  delete project.customers_without_test?.[siteKey];
  if (!others.length) leaveWithoutTest(vars, from, timeOf(test));
  for (const other of testsAt(siteKey)) {
    returnPlate(vars, other, test);
    returnPlate(vars, test, other);
  }
}

import { renewed } from '../copies';
import { dropSite } from './sites';
import { isNamed } from '../names';
import { asBefore, forgetPlate, hasNameplate, IDENTITY, isOfOnePlate, nameplateOfTests } from './system-nameplate';
import { renewSystem } from './renewed-system';
import { timeOf } from './visit-times';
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
import { isRecord, NAMEPLATES, STAGING, type EquipmentRecord, type ProjectRecord, type StoredTest } from '../records';
import { rejoin } from './rejoined-system';
import { filesOf, isOfProject, movePhotos, noteMisfiled, numbersOf, sendAnew, takenAt } from '../system-photos';
import { leaveNotes } from './notes';

/*
 * The app guesses whose each quick test is. The technician has the last word: he can give a test to another customer.
 * With the test go the photos that were taken nearer to it than to the previous customer's other tests, and its
 * nameplate if that was typed for this test: later tests have only copied it, and lose it. Otherwise they stay as they
 * are.
 */

export const infoOf = ({ testInfo }: StoredTest): Record<string, unknown> => (isRecord(testInfo) ? testInfo : {});

/** What the test itself says of its system. A duct test says nothing. */
export const systemIn = (test: StoredTest): EquipmentRecord => (infoOf(test)['equipment'] ?? {}) as EquipmentRecord;

/** The key of the site where a quick test was taken. */
export function siteOfTest(vars: Records, test: StoredTest): string {
  const { siteKey = STAGING } = earlierVisit(vars, visitOf(infoOf(test))) ?? vars.projects[STAGING];
  return siteKey;
}

/** The sites of all customers of the quick tests, by their keys: whoever was served nearest to that time stands first. */
export function servedSites(vars: Records, time = Infinity): string[] {
  const { customers_without_test: others = {}, siteKey = STAGING, tests = [] } = vars.projects[STAGING];
  const tested = tests.map((test) => [siteOfTest(vars, test), timeOf(test)] as const);
  const latest = Math.max(...tested.map(([, taken]) => taken));
  const isTested = tested.some(([key]) => key === siteKey);
  const distance = (served: number): number => Math.abs(served - Math.min(time, latest));
  const served = [
    // The present customer may have been entered after his test.
    ...(isTested ? [] : [[siteKey, latest] as const]),
    ...tested.toReversed(),
    ...Object.entries(others),
  ].sort(([, one], [, other]) => distance(one) - distance(other));
  return [...new Set(served.map(([key]) => key))].filter((key) => vars.sites[key]);
}

/** The earlier test of the same system from which this one has copied its nameplate. */
function lenderOf(vars: Records, test: StoredTest): StoredTest | undefined {
  const facts = systemIn(test);
  const isLender = (one: StoredTest): boolean => timeOf(one) < timeOf(test) && isOfOnePlate(systemIn(one), facts);
  return hasNameplate(facts) ? testsOf(vars, visitOf(infoOf(test))).find(isLender) : undefined;
}

/**
 * Gives the test a system's record of its own, and returns its key. The nameplate stays behind if the test has only
 * copied it from an earlier one.
 */
function partFromOthers(vars: Records, test: StoredTest): string {
  const systemKey = visitOf(infoOf(test));
  const ofSystem = testsOf(vars, systemKey);
  const system = systemAtVisit(vars, systemKey);
  if (ofSystem.length === 1 && systemKey !== STAGING) return systemKey;
  const isFromList = systemKey === STAGING && vars.projects[STAGING].equipmentKey !== STAGING;
  if (ofSystem.length === 1 && !isFromList)
    return renewSystem(vars, { ...renewed(system), parted: system.parted }).key!;
  const facts = systemIn(test);
  const withPlate = ofSystem.filter((one) => one !== test && isOfOnePlate(systemIn(one), facts));
  if (lenderOf(vars, test)) forgetPlate(test, facts);
  else if (!isFromList && (hasNameplate(facts) || !withPlate.length)) {
    // The nameplate goes along: later tests have only copied it.
    for (const one of withPlate) {
      forgetPlate(one, facts);
      infoOf(one)['plate_of'] = test.test_id;
    }
    // The record says again what the other tests say.
    const left = nameplateOfTests(ofSystem.filter((one) => one !== test));
    if (isOfOnePlate(system, facts))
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

/** The test on whose own page a photo was taken. */
export const photographedFor = (tests: readonly StoredTest[], file: unknown): StoredTest | undefined =>
  tests.find((test) => (infoOf(test)['photographed'] as unknown[] | undefined)?.includes(file));

/**
 * The test to which a photo belongs: the one on whose page it was taken, or else the nearest in time; of two, the later
 * one in the list.
 */
function testOfPhoto(tests: readonly StoredTest[], file: unknown): StoredTest {
  const distance = (one: StoredTest): number => Math.abs(timeOf(one) - takenAt(file));
  const nearer = (one: StoredTest, next: StoredTest) => (distance(next) <= distance(one) ? next : one);
  return photographedFor(tests, file) ?? tests.reduce(nearer);
}

/** Shares the customer's photos between this test and his other ones. */
export function sharePhotos(
  vars: Records,
  test: StoredTest,
  others: readonly StoredTest[],
  systemKeys: readonly string[],
): void {
  const own = visitOf(infoOf(test));
  for (const systemKey of new Set([...systemKeys, own])) {
    const system = systemAtVisit(vars, systemKey);
    const moved = new Map<string, unknown[]>();
    for (const file of filesOf(system)) {
      // A system from the list also has photos of other projects.
      if (!(takenAt(file) > 0) || !isOfProject(file, STAGING)) continue;
      const nearest = testOfPhoto([test, ...others], file);
      if ((nearest === test) === (systemKey === own)) continue;
      const to = visitOf(infoOf(nearest));
      moved.set(to, [...(moved.get(to) ?? []), file]);
    }
    for (const [to, files] of moved) movePhotos(system, systemAtVisit(vars, to), files);
  }
}

/** Gives a test its nameplate back if it had copied that from the other one: they are with one customer again. */
function returnPlate(vars: Records, test: StoredTest, lender: StoredTest): void {
  const info = infoOf(test);
  if (!lender.test_id || info['plate_of'] !== lender.test_id) return;
  delete info['plate_of'];
  givePlate(vars, test, systemIn(lender));
}

/** Gives a test and its system this nameplate, unless they have one. */
function givePlate(vars: Records, test: StoredTest, facts: EquipmentRecord): void {
  const info = infoOf(test);
  if (hasNameplate(systemIn(test))) return;
  const plate = Object.fromEntries(IDENTITY.filter((field) => facts[field]).map((field) => [field, facts[field]]));
  Object.assign((info['equipment'] ??= {}) as object, plate);
  // A test repeats the nameplate beside its readings.
  for (const field of NAMEPLATES) if (facts[field]) info[field] = facts[field];
  const system = systemAtVisit(vars, visitOf(info));
  if (!hasNameplate(system)) Object.assign(system, plate);
}

/** Keeps a customer who has no test any more, if he has a name: another one may still be given to him. */
function leaveWithoutTest(vars: Records, siteKey: string, time: number): void {
  if (isNamed(vars.sites[siteKey])) (vars.projects[STAGING].customers_without_test ??= {})[siteKey] = time;
  else dropSite(vars, siteKey);
}

/** The keys of all systems that were tested or photographed at this site in quick tests. */
function visitsAt(vars: Records, siteKey: string): string[] {
  if (siteKey !== vars.projects[STAGING].siteKey) return earlierSystemsAt(vars, siteKey);
  return [...new Set([siteKey, STAGING].flatMap((key) => earlierSystemsAt(vars, key))), STAGING];
}

/** Leaves what the project held for the previous customer, such as his evacuation, with his other tests. */
function leaveResults(vars: Records, key: string, others: readonly StoredTest[]): void {
  const { [key]: system } = vars.equipment;
  const heir = others
    .map((one) => visitOf(infoOf(one)))
    .findLast((systemKey) => systemKey !== key && isOfPastVisit(systemKey));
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

/**
 * Lets a quick test get to another customer, in whichever way (`change`). If that puts a wrong tap right, the test has
 * its nameplate again, and is of its former system.
 */
export function changeHands(vars: Records, test: StoredTest, change: () => void): void {
  const systemKey = (): string => visitOf(infoOf(test));
  const name = (systemAtVisit(vars, systemKey()).parted ??= vars.newKey());
  const [lender, facts] = [lenderOf(vars, test), { ...systemIn(test) }];
  change();
  if (!lender) givePlate(vars, test, facts);
  else if (!hasNameplate(systemIn(test))) infoOf(test)['plate_of'] = lender.test_id;
  const site = siteOfTest(vars, test);
  for (const other of vars.projects[STAGING].tests ?? []) {
    if (siteOfTest(vars, other) !== site) continue;
    returnPlate(vars, other, test);
    returnPlate(vars, test, other);
  }
  systemAtVisit(vars, systemKey()).parted = name;
  for (const other of visitsAt(vars, site))
    if (other !== systemKey() && systemAtVisit(vars, other)?.parted === name) rejoin(vars, systemKey(), other);
}

/** Gives a quick test to the customer who lives at this site, with what belongs to it. */
export function giveTest(vars: Records, test: StoredTest, siteKey: string): void {
  if (siteOfTest(vars, test) !== siteKey && vars.sites[siteKey])
    changeHands(vars, test, () => give(vars, test, siteKey));
}

function give(vars: Records, test: StoredTest, siteKey: string): void {
  const project = vars.projects[STAGING];
  const from = siteOfTest(vars, test);
  const testsAt = (site: string) => (project.tests ?? []).filter((one) => siteOfTest(vars, one) === site);
  const others = testsAt(from).filter((one) => one !== test);
  const systemKeys = visitsAt(vars, from);
  const numbers = new Map(systemKeys.flatMap((systemKey) => numbersOf(systemAtVisit(vars, systemKey))));
  // A test that was given to this customer by hand has brought its photos and results with it.
  const isGiven = (systemKey: string): boolean => !!systemAtVisit(vars, systemKey)?.customer_given;
  const own = visitOf(infoOf(test));
  const mixed = isGiven(own) ? [own] : systemKeys.filter((systemKey) => !isGiven(systemKey));
  const ofMixed = testsOf(vars, ...mixed).filter((one) => one !== test);
  const key = partFromOthers(vars, test);
  sharePhotos(vars, test, ofMixed, mixed);
  leaveResults(vars, key, ofMixed);
  if (others.length) leaveNotes(infoOf(test));
  const system = vars.equipment[key];
  // Systems that the present customer had before name the quick tests' site, whichever that is.
  system.siteKey = siteKey === project.siteKey ? STAGING : siteKey;
  system.customer_given = 1;
  // Photos that projects took of a system from the list stay where they are in the cloud.
  sendAnew(system, (file) => isOfProject(file, STAGING));
  noteMisfiled(system, numbers);
  // If the cloud has neither the quick tests nor a photo of this system, it would be an empty one there.
  if (project.cloud_id || system.cloud_id || filesOf(system).length) noteUnsent(project, key);
  for (const systemKey of systemKeys) if (systemAtVisit(vars, systemKey)?.cloud_id) noteUnsent(project, systemKey);
  sendTestsAnew(project);
  delete project.customers_without_test?.[siteKey];
  if (!others.length) leaveWithoutTest(vars, from, timeOf(test));
}

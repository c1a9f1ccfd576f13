import { correctedIn } from './corrected-nameplate';
import { infoOf, nearestTo, sendTestsAnew, siteOfTest, systemIn, testOfPhoto } from './given-test';
import type { GlobalVars } from './global-vars';
import { asBefore, timeOf } from './next-customer';
import { newEarlierKey, noteUnsent, systemAtVisit, testsOf, visitOf, type Records } from './quick-tests';
import { allFields, NAMEPLATES, STAGING, type EquipmentRecord, type StoredTest } from './records';
import { differingIn, rejoin } from './rejoined-system';
import { filesOf, isOfProject, movePhotos, noteMisfiled, numbersOf, takenAt } from './system-photos';

/*
 * A technician tests both units of a house, but enters only the first one's nameplate. Later he corrects it on the
 * tests' own pages. Once that was done in two tests, and the nameplates differ, each unit gets a record of its own.
 */

/** The first corrected test of each unit, if the tests of this record are of several ones. */
function unitsWith(vars: Records, visit: string): StoredTest[] {
  const isOther = (one: StoredTest, other: StoredTest): boolean =>
    differingIn(systemIn(one), systemIn(other)).some((field) =>
      [one, other].every((test) => correctedIn(test).includes(field)),
    );
  const corrected = testsOf(vars, visit).filter((test) => correctedIn(test).length);
  return corrected.filter((test, index) => corrected.slice(0, index).every((earlier) => isOther(test, earlier)));
}

const isOneUnit = (one: EquipmentRecord, other: EquipmentRecord): boolean => !differingIn(one, other).length;

/** The key of another record of the same unit, from an earlier correction. */
function recordOf(vars: Records, unit: StoredTest): string | undefined {
  const own = visitOf(infoOf(unit));
  const { parted } = systemAtVisit(vars, own);
  const ofHouse = vars.projects[STAGING].tests?.filter((test) => siteOfTest(vars, test) === siteOfTest(vars, unit));
  return ofHouse
    ?.map((test) => visitOf(infoOf(test)))
    .find((visit) => {
      const system = systemAtVisit(vars, visit);
      return visit !== own && parted && system.parted === parted && isOneUnit(system, systemIn(unit));
    });
}

/** Makes a record for a unit that was tested at the same visit. */
function addRecord(vars: Records, visit: string, tests: readonly StoredTest[]): string {
  const { parted, quick_tests: held, siteKey } = systemAtVisit(vars, visit);
  const key = newEarlierKey(vars);
  // The vacuum gauge's report is sent once.
  const { evacuation_pdf: _pdf, evacuation_upload: _upload, ...results } = held ?? {};
  const record = { ...asBefore({}, tests), parted, siteKey: visit === STAGING ? STAGING : siteKey };
  vars.equipment[key] = held ? { ...record, quick_tests: results } : record;
  return key;
}

/** A test keeps no photo that it had copied from the other unit's record. */
function forgetOthersPhotos(vars: Records, test: StoredTest): void {
  const facts = allFields(systemIn(test));
  const own = filesOf(systemAtVisit(vars, visitOf(infoOf(test))));
  for (const field of Object.keys(facts))
    if (field.startsWith('photo_') && !own.includes(facts[field])) delete facts[field];
}

/**
 * Gives each unit a record of its own, with its tests and photos, if this one turns out to be that of several. To be
 * called before a form about one of them opens, and when it is left.
 */
export async function partUnits(vars: GlobalVars, visit: string): Promise<void> {
  if (unitsWith(vars, visit).length) await vars.recordKeeper.records.complete;
  const units = unitsWith(vars, visit);
  const records = new Map(units.map((unit) => [unit, recordOf(vars, unit)]));
  if (units.length < 2) {
    // Two tests were thought to be of two units until the second one's nameplate was corrected, too.
    for (const twin of records.values()) if (twin) rejoin(vars, visit, twin);
    return;
  }
  const project = vars.projects[STAGING];
  const system = systemAtVisit(vars, visit);
  const tests = testsOf(vars, visit);
  const numbers = new Map(numbersOf(system));
  system.parted ??= vars.newKey();

  const hasThis = (unit: StoredTest): boolean => isOneUnit(systemIn(unit), system);
  const others = units.filter((unit) => !records.get(unit));
  // This record may say what was corrected last, though that unit has another one.
  const staying = others.findLast(hasThis) ?? (units.some(hasThis) ? others[0] : undefined);
  if (staying && !hasThis(staying))
    for (const field of NAMEPLATES) Object.assign(system, { [field]: systemIn(staying)[field] ?? '' });

  const unitOf = (test: StoredTest): StoredTest | undefined => {
    const likely = units.filter((unit) => isOneUnit(systemIn(unit), systemIn(test)));
    return likely.length ? nearestTo(timeOf(test), likely) : undefined;
  };
  for (const unit of units.filter((one) => one !== staying)) {
    const moved = tests.filter((test) => unitOf(test) === unit);
    const isMoved = (file: unknown): boolean =>
      takenAt(file) > 0 && isOfProject(file, STAGING) && moved.includes(testOfPhoto(tests, file));
    const key = records.get(unit) ?? addRecord(vars, visit, moved);
    const next = systemAtVisit(vars, key);
    movePhotos(system, next, filesOf(system).filter(isMoved));
    noteMisfiled(next, numbers);
    for (const test of moved) infoOf(test)['equipmentKey'] = key;
    if (system.cloud_id || filesOf(next).length) noteUnsent(project, key);
  }
  for (const test of tests) forgetOthersPhotos(vars, test);
  if (system.cloud_id) noteUnsent(project, visit);
  sendTestsAnew(project);
}

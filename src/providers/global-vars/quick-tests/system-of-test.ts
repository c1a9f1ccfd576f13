import { renewed } from '../copies';
import { infoOf, sendTestsAnew, sharePhotos, systemIn } from './given-test';
import { asBefore, forgetPlate, IDENTITY, isOfOnePlate, nameplateOfTests } from './system-nameplate';
import { renewSystem } from './renewed-system';
import { isOfPastVisit, newEarlierKey, noteUnsent, systemAtVisit, testsOf, visitOf, type Records } from './quick-tests';
import { allFields, isRecord, NAMEPLATES, SERIALS, STAGING, type EquipmentRecord, type StoredTest } from '../records';
import { differingIn } from './rejoined-system';
import { filesOf, noteMisfiled, numbersOf } from '../system-photos';

/* The technician puts right of which system a quick test is, and what its nameplate says. */

/** Fields that a test also repeats beside its copy of the system's record. */
const REPEATED: readonly string[] = [...NAMEPLATES, 'system_type'];

/**
 * A copy of the system that a quick test's report prints (`printed`), to be corrected in a form. What is written to it
 * counts for all tests of that system, and for its record, unless another nameplate has been typed there since. A house
 * may have two units: a test that has another serial number when the form opens, or another entry in the same field,
 * stays as it is.
 */
export function correctedNameplate(vars: Records, test: StoredTest, printed: EquipmentRecord): EquipmentRecord {
  const project = vars.projects[STAGING];
  const visitNow = visitOf(infoOf(test));
  const isOfRecord = !differingIn(systemAtVisit(vars, visitNow) ?? {}, printed).length;
  const before = { ...printed };
  const tested = new Map(testsOf(vars, visitNow).map((one) => [one, { ...systemIn(one) }]));
  const isOfOther = (one: StoredTest, field: string): boolean => {
    const there = tested.get(one) ?? {};
    // The first one that both have tells: the indoor unit may have been replaced since.
    const serial = SERIALS.find((name) => there[name] && before[name]) ?? field;
    return differingIn(there, before, [serial, field]).length > 0;
  };
  return new Proxy(
    { ...printed },
    {
      set(shown, field, value) {
        // The next customer may have begun while the form was open: then the test's system has moved.
        const systemKey = visitOf(infoOf(test));
        const change = { [field]: value as unknown };
        if (isOfRecord) Object.assign(systemAtVisit(vars, systemKey) ?? {}, change);
        for (const one of testsOf(vars, systemKey)) {
          const info = infoOf(one);
          // A duct test holds nothing about the system: its report prints what the record says.
          if (!isRecord(info['equipment']) || isOfOther(one, String(field))) continue;
          Object.assign(info['equipment'], change);
          if (REPEATED.includes(String(field))) Object.assign(info, change);
        }
        if (isOfPastVisit(systemKey)) noteUnsent(project, systemKey);
        sendTestsAnew(project);
        return Reflect.set(shown, field, value);
      },
    },
  );
}

const identityOf = (system: EquipmentRecord): EquipmentRecord =>
  Object.fromEntries(IDENTITY.map((field) => [field, system[field] ?? ''])) as EquipmentRecord;

/** A test keeps no photo that it had copied from the other unit's record. */
function forgetOthersPhotos(vars: Records, test: StoredTest): void {
  const facts = allFields(systemIn(test));
  const own = filesOf(systemAtVisit(vars, visitOf(infoOf(test))));
  for (const field of Object.keys(facts))
    if (field.startsWith('photo_') && !own.includes(facts[field])) delete facts[field];
}

/** A record for the system of a single test, beside that of the customer's other unit. */
function recordOf(test: StoredTest, { customer_given, quick_tests, siteKey }: EquipmentRecord): EquipmentRecord {
  // The vacuum gauge's report is sent once.
  const { evacuation_pdf: _pdf, evacuation_upload: _upload, ...results } = quick_tests ?? {};
  return {
    ...asBefore({}, [test]),
    siteKey,
    ...(customer_given && { customer_given }),
    ...(quick_tests && { quick_tests: results }),
  };
}

/**
 * Gives a quick test a system's record of its own, with the photos that were taken nearest to it: it is of another unit
 * than the other tests of its record. If it is the latest of them, the quick tests go on with that unit.
 */
export function partUnit(vars: Records, test: StoredTest): void {
  const project = vars.projects[STAGING];
  const info = infoOf(test);
  const systemKey = visitOf(info);
  const system = systemAtVisit(vars, systemKey);
  const tests = testsOf(vars, systemKey);
  const others = tests.filter((one) => one !== test);
  const numbers = new Map(numbersOf(system));
  const facts = systemIn(test);
  const isLatest = systemKey === STAGING && test === tests.at(-1);
  // The next customer's nameplate may have been typed over it since.
  const isTyped = isLatest && differingIn(system, facts).length > 0;
  if (others.some((one) => isOfOnePlate(systemIn(one), facts))) forgetPlate(test, { ...facts });

  let [from, to] = [systemKey, STAGING];
  if (isLatest && !isTyped) {
    from = renewSystem(vars, { ...renewed(system), ...identityOf(facts) }).key!;
    // This unit's nameplate may have been typed over that of the others.
    const left = nameplateOfTests(others) ?? {};
    if (differingIn(system, left).length) Object.assign(vars.equipment[from], identityOf(left));
    delete info['equipmentKey'];
  } else {
    info['equipmentKey'] = to = newEarlierKey(vars);
    vars.equipment[to] = recordOf(test, systemKey === STAGING ? { ...system, siteKey: STAGING } : system);
  }
  if (!isTyped) sharePhotos(vars, test, others, [from]);
  const [before, own] = [from, to].map((key) => systemAtVisit(vars, key));
  noteMisfiled(own, numbers);
  for (const one of tests) forgetOthersPhotos(vars, one);
  if (before.cloud_id) noteUnsent(project, from);
  if (before.cloud_id || filesOf(own).length) noteUnsent(project, to);
  sendTestsAnew(project);
}

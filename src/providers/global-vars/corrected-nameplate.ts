import { infoOf, systemIn, sendTestsAnew, siteOfTest } from './given-test';
import { isOfPastVisit, noteUnsent, systemAtVisit, visitOf, type Records } from './quick-tests';
import { allFields, isRecord, NAMEPLATES, STAGING, type EquipmentRecord, type StoredTest } from './records';

/** All fields of the nameplate on which this one stands; of all nameplates, if it is about the whole system. */
function plateWith(field: string): readonly string[] {
  const [machine] = field.split('_', 1);
  const plate = NAMEPLATES.filter((name) => name.startsWith(`${machine}_`));
  return plate.length ? plate : NAMEPLATES;
}

const isSame = (one: object, other: object, fields: readonly string[]): boolean =>
  fields.every((field) => (allFields(one)[field] || '') === (allFields(other)[field] || ''));

/** What was corrected of the system on the test's own page: the names of the fields. */
export const correctedIn = (test: StoredTest): readonly string[] =>
  (infoOf(test)['plate_corrected'] ?? []) as readonly string[];

/** Fields that a test also repeats beside its copy of the system's record. */
const REPEATED: readonly string[] = [...NAMEPLATES, 'system_type'];

/**
 * A copy of the system that a quick test's report prints (`printed`), to be corrected in a form. What is written to it
 * also counts for the test itself, for the customer's other tests that had the same nameplate unless theirs was
 * corrected, too, and for their system's record if it still has that.
 */
export function correctedNameplate(vars: Records, test: StoredTest, printed: EquipmentRecord): EquipmentRecord {
  const project = vars.projects[STAGING];
  const site = siteOfTest(vars, test);
  const others = (project.tests ?? []).filter((one) => one !== test && siteOfTest(vars, one) === site);
  const before = { ...printed };
  const visitNow = ({ testInfo = {} }: StoredTest): string => visitOf(testInfo);
  /** The tests that had the nameplate on which this field stands, and those whose systems had it. */
  const holdersOf = (field: string): { tests: StoredTest[]; ofSystems: StoredTest[] } => {
    const plate = plateWith(field);
    const isEntered = plate.some((name) => allFields(before)[name]);
    // A nameplate that was corrected on another test's own page stays: it may be that of the house's second unit.
    const hasPlate = (one: StoredTest): boolean =>
      isEntered && !one.testInfo?.['plate_corrected'] && isSame(systemIn(one), before, plate);
    const tests = [test, ...others.filter(hasPlate)];
    const hasSystem = (one: StoredTest): boolean => isSame(systemAtVisit(vars, visitNow(one)) ?? {}, before, plate);
    return { tests, ofSystems: tests.filter(hasSystem) };
  };
  // Looked for before the first letter is typed: afterwards, nothing is the same.
  const holders = new Map(['', ...NAMEPLATES].map((field) => [field, holdersOf(field)]));
  const correct = (field: string, value: unknown): void => {
    const { tests, ofSystems } = holders.get(field) ?? holders.get('')!;
    for (const { testInfo } of tests) {
      // A duct test holds nothing about the system: its report prints what the record says.
      if (!isRecord(testInfo?.['equipment'])) continue;
      Object.assign(testInfo['equipment'], { [field]: value });
      if (REPEATED.includes(field)) testInfo[field] = value;
    }
    // The next customer may have begun while the form was open: his system isn't meant.
    for (const visit of new Set(ofSystems.map(visitNow))) {
      Object.assign(systemAtVisit(vars, visit) ?? {}, { [field]: value });
      if (isOfPastVisit(visit)) noteUnsent(project, visit);
    }
  };
  return new Proxy(
    { ...printed },
    {
      set(shown, field, value) {
        sendTestsAnew(project);
        if (isRecord(test.testInfo?.['equipment']))
          test.testInfo['plate_corrected'] = [...new Set([...correctedIn(test), String(field)])];
        correct(String(field), value);
        return Reflect.set(shown, field, value);
      },
    },
  );
}

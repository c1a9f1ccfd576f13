import {
  asks,
  isEnergyStarType,
  isTitle24Type,
  isVendorType,
  isZuzType,
  utilityProgram,
} from '../../providers/global-vars/project-types';
import { isRecord, type ProjectRecord, type StoredTest } from '../../providers/global-vars/records';
import type { SavedTest } from '../../providers/reports/report-records';
import { resultsOf, verdict } from './title24-results';
import type { ResultRow } from './result-groups';

export type TestType = 'Duct Test' | 'Test In' | 'Test Out' | 'Measurements';

/**
 * A project's tests of one of its units, by default the present one, or of the unit of a given test. A house may have two,
 * which are tested one after the other.
 */
export const testsOfSameUnit = (
  { equipmentKey, tests = [] }: ProjectRecord,
  { equipmentKey: unit = equipmentKey }: Pick<SavedTest, 'equipmentKey'> = {},
): StoredTest[] => tests.filter(({ testInfo }) => (testInfo?.['equipmentKey'] ?? equipmentKey) === unit);

/** Where a project keeps its tests: a place in its list, or apart from it. */
type Places = { [Type in TestType]?: number | 'apart' };

/** Whether the project has a single test, taken after the work, which stands for all kinds. */
const hasOneTest = ({ specialProjectType: type }: ProjectRecord): boolean =>
  utilityProgram(type)?.office.tests === 'out';

/** How many tests the project's answers ask for: a duct test, and those before and after a tune-up. */
export function testCount({ performDuctTest, performTuneUp }: ProjectRecord): number {
  return (performDuctTest === 'Yes' ? 1 : 0) + (performTuneUp === 'Yes' ? 2 : 0);
}

/** Undefined for a project whose tests are not shown by their kind. */
function placesOf(project: ProjectRecord): Places | undefined {
  const { specialProjectType: type, maxTestLength, tests } = project;
  const count = maxTestLength || testCount(project);
  if (isTitle24Type(type)) return { 'Duct Test': 0, 'Test In': 1 };
  if (hasOneTest(project)) return { 'Duct Test': 0, 'Test In': 0, 'Test Out': 0, Measurements: 0 };
  if (isEnergyStarType(type) || isVendorType(type)) return { Measurements: 0 };
  if (!asks(type, 'whether to tune up')) return undefined;
  if (count === 2) return { 'Test In': 0, 'Test Out': 1 };
  if (count !== 3) return {};
  const holdsAll = (tests?.length ?? 0) >= 3;
  return holdsAll
    ? { 'Duct Test': 0, 'Test In': 1, 'Test Out': 2 }
    : { 'Duct Test': 'apart', 'Test In': 0, 'Test Out': 1 };
}

/** Whether the project shows its tests by their kind. */
export const showsTests = (project: ProjectRecord): boolean => !!placesOf(project);

export function testOf(project: ProjectRecord, type: TestType): StoredTest | undefined {
  const place = placesOf(project)?.[type];
  // In a utility program, a test keeps its place in the list whichever unit it is of.
  const tests = isZuzType(project.specialProjectType) ? (project.tests ?? []) : testsOfSameUnit(project);
  const test = place === 'apart' ? project.return_duct_leakage_test : tests[place ?? -1];
  return isRecord(test) ? test : undefined;
}

/** The kinds under which the project's tests are to be offered; a test that counts as several is offered once. */
export const testsOffered = (project: ProjectRecord): TestType[] =>
  (hasOneTest(project)
    ? (['Measurements'] as const)
    : (['Duct Test', 'Test In', 'Test Out', 'Measurements'] as const)
  ).filter((type) => testOf(project, type));

/**
 * Deletes a test from the project's list, where the later ones move up. A duct test that is kept apart can then be
 * taken anew.
 */
export function removeTest(project: ProjectRecord, type: TestType): void {
  const test = testOf(project, type);
  if (placesOf(project)?.[type] === 'apart') {
    delete project.return_duct_leakage_test;
    project.duct_test_return_leakage_completed = false;
  } else if (test) project.tests?.splice(project.tests.indexOf(test), 1);
}

/** The `lockLevel` that the project goes back to without the test. */
export const lockLevelWithout = (project: ProjectRecord, type: TestType): number =>
  type === 'Test In' || (type === 'Test Out' && hasOneTest(project)) ? 3 : type === 'Test Out' ? 5 : 2;

const VERDICTS = [
  ['Duct Test', 'duct_test_pass_non_compliant'],
  ['Temperature Split Test', 'temp_split_pass_non_compliant'],
  ['Subcool Test', 'subcool_pass_non_compliant'],
  ['Superheat Test', 'superheat_pass_non_compliant'],
  ['Airflow Verification', 'airflow_pass_non_compliant'],
  ['Fan Watt Draw Test', 'fan_watt_pass_non_compliant'],
] as const;

/** The verdicts of the energy code, which replace a test's readings. A duct test has only its own. */
export function verdictsOf(project: ProjectRecord, type: TestType, test: SavedTest): ResultRow[] | undefined {
  const replaces = type === 'Duct Test' || hasOneTest(project);
  if (!test.title24 || !replaces) return undefined;
  const shown = VERDICTS.slice(0, type === 'Test In' ? VERDICTS.length : type === 'Duct Test' ? 1 : 0);
  return shown.map(([label, key]) => ({ label, value: verdict(resultsOf(test)[key]) }));
}

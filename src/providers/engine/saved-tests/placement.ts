import { utilityProgram } from '../../global-vars/project-types';
import type { ProjectRecord, StoredTest } from '../../global-vars/records';
import { contentOf, groupsOf, isComplete, ofUnit, operationOf } from '../completion/required-readings';
import { keepTime } from './completed-test';
import type { TestRecord } from './test-record';
import { withWritten } from './written-on-tests';

export function appendTest(project: ProjectRecord, record: TestRecord): void {
  (project.tests ??= []).push(record);
}

/**
 * Most programs keep one furnace test before the work and one after it. In other projects each is added to the earlier
 * ones.
 */
export const replacesFurnaceTests = ({ specialProjectType }: ProjectRecord): boolean =>
  utilityProgram(specialProjectType)?.office.tests === 'in and out';

/**
 * A project's tests that have places of their own, and those that are only added behind them: the furnaces' of the program
 * whose office gets the first test alone.
 */
export function byPlace({ specialProjectType: type, tests = [] }: ProjectRecord): [StoredTest[], StoredTest[]] {
  const isAdded = (test: StoredTest): boolean =>
    utilityProgram(type)?.office.tests === 'out' && operationOf(test) === 'furnace';
  return [tests.filter((test) => !isAdded(test)), tests.filter(isAdded)];
}

type Groups = ReturnType<typeof groupsOf>;

/** The groups of readings that would be lost if an incomplete test took the place of a saved one. */
function missingIn(next: TestRecord, saved: StoredTest | undefined): Groups {
  if (!saved || isComplete(operationOf(next), contentOf(next))) return [];
  const held = groupsOf(operationOf(next), contentOf(next));
  return groupsOf(operationOf(saved), contentOf(saved)).filter((group) => !held.includes(group));
}

/**
 * Utility programs keep one test before the work and one after it; a repeated one takes the place of the earlier.
 * Returns why the test finds no place: there is no first one, there are more than two, or groups of readings are missing.
 */
export function placeTestInOrOut(
  project: ProjectRecord,
  record: TestRecord,
  kind: 'Test In' | 'Test Out',
): 'no first test' | 'too many tests' | Groups | undefined {
  const [tests, added] = byPlace(project);
  const place = kind === 'Test In' ? 0 : 1;
  if (tests.length < place) return 'no first test';
  if (tests.length > 2) return 'too many tests';
  const earlier = ofUnit(project, tests[place]);
  const missing = missingIn(record, earlier);
  if (missing.length) return missing;
  tests[place] = Object.assign(record, withWritten(record, earlier));
  keepTime(record, earlier);
  (project.tests ??= []).splice(0, Infinity, ...tests, ...added);
  return undefined;
}

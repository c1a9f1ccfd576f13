import type { ProjectRecord, StoredTest } from '../../global-vars/records';
import { contentOf, groupsOf, isComplete, ofUnit, operationOf } from '../completion/required-readings';
import { keepTime } from './completed-test';
import type { TestRecord } from './test-record';
import { withWritten } from './written-on-tests';

export function appendTest(project: ProjectRecord, record: TestRecord): void {
  (project.tests ??= []).push(record);
}

type Groups = ReturnType<typeof groupsOf>;

/** The groups of readings that would be lost if an incomplete test took the place of a saved one. */
function missingIn(next: TestRecord, saved: StoredTest | undefined): Groups {
  if (!saved || isComplete(operationOf(next), contentOf(next))) return [];
  const held = groupsOf(operationOf(next), contentOf(next));
  return groupsOf(operationOf(saved), contentOf(saved)).filter((group) => !held.includes(group));
}

/**
 * Utility programs keep one test before the work and one after it; a repeated one takes the place of the earlier. With
 * more than two tests the list stays as it is. Returns why the test finds no place: there is no first one, or groups of
 * readings are missing.
 */
export function placeTestInOrOut(
  project: ProjectRecord,
  record: TestRecord,
  kind: 'Test In' | 'Test Out',
): 'no first test' | Groups | undefined {
  const tests = (project.tests ??= []);
  const place = kind === 'Test In' ? 0 : 1;
  if (tests.length < place) return 'no first test';
  if (tests.length > 2) return undefined;
  const earlier = ofUnit(project, tests[place]);
  const missing = missingIn(record, earlier);
  if (missing.length) return missing;
  tests[place] = Object.assign(record, withWritten(record, earlier));
  keepTime(record, earlier);
  return undefined;
}

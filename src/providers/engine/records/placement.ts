import type { ProjectRecord } from '../../global-vars/records';
import type { TestKind, TestRecord } from './test-record';

/** A project whose tests have changed must reach the cloud again before it may be deleted here. */
export function testsChanged(project: ProjectRecord): void {
  project.synced = false;
}

export function appendTest(project: ProjectRecord, record: TestRecord): void {
  (project.tests ??= []).push(record);
  testsChanged(project);
}

/**
 * Utility programs keep one test before the work and one after it; a repeated one takes the place of the earlier.
 * With more than two tests the list stays as it is. False when there is no first test that a second could follow.
 */
export function placeTestInOrOut(project: ProjectRecord, record: TestRecord, kind: TestKind | undefined): boolean {
  const tests = (project.tests ??= []);
  const place = kind === 'Test In' ? 0 : 1;
  if (tests.length < place) return false;
  if (tests.length > 2) return true;
  tests[place] = record;
  testsChanged(project);
  return true;
}

/** Ticks off the heating or the cooling measurements of a contractor's checklist. */
export function completeMeasurements(project: ProjectRecord, side: 'heating' | 'cooling'): void {
  project[`${side}_measurements_completed`] = true;
  project[`${side}_snapshot_index`] = (project.tests?.length ?? 0) - 1;
}

/*
 * Checks how a project's saved tests are found by their kind, deleted and judged. The projects
 * hold tests with short names, and shown turns what testOf finds into one line with a slot for
 * each kind, so that an expectation pictures the whole project. Deletions change the project in
 * place, so later expectations in a case build on the removals before them.
 */
import { describe, expect, it } from 'vitest';
import type { ProjectRecord } from '../../providers/global-vars/records';
import type { SavedTest } from '../../providers/reports/report-records';
import {
  lockLevelWithout,
  removeTest,
  showsTests,
  testOf,
  testsOfSameUnit,
  verdictsOf,
  type TestType,
} from './stored-tests';

/**
 * The order fixes the slots in the lines from shown and the columns of the expected lock levels.
 */
const TYPES: TestType[] = ['Duct Test', 'Test In', 'Test Out', 'Measurements'];
const LOW_INCOME = 'REDozezu - Low Income';

/** A project whose tests are called a, b, c; the duct test that lies apart is called duct. */
const project = (specialProjectType: string, count: number, more: ProjectRecord = {}): ProjectRecord => ({
  specialProjectType,
  tests: ['a', 'b', 'c'].slice(0, count).map((test_name) => ({ test_name })),
  return_duct_leakage_test: { test_name: 'duct' },
  ...more,
});
/**
 * A dash marks a kind without a test: 'a b - -' has a as the duct test and b as the test in.
 */
const shown = (given: ProjectRecord) => TYPES.map((type) => testOf(given, type)?.['test_name'] ?? '-').join(' ');

describe('Of a project’s tests', () => {
  // A maxTestLength of 0 falls back on the answers: a duct test alone counts 1, which has no
  // places, and with a tune-up it is 1 + 2 = 3. At 3, the duct test is read from its separate
  // field until the list itself holds three tests.
  it.each<[ProjectRecord, string]>([
    [project('Title 24 - AOR', 1), 'a - - -'],
    [project('Title 24 - RNC', 2), 'a b - -'],
    [project(LOW_INCOME, 2, { maxTestLength: 0 }), '- - - -'],
    [project(LOW_INCOME, 2, { performDuctTest: 'Yes' }), '- - - -'],
    [project(LOW_INCOME, 2, { performDuctTest: 'Yes', performTuneUp: 'Yes' }), 'duct a b -'],
    [project(LOW_INCOME, 2, { maxTestLength: 2 }), '- a b -'],
    [project(LOW_INCOME, 2, { maxTestLength: 3 }), 'duct a b -'],
    [project(LOW_INCOME, 3, { maxTestLength: 3 }), 'a b c -'],
    [project('REDozezu - Midstream', 1), 'a a a a'],
    [project('DozidadUzede', 2), '- - - a'],
    [project('RAZ', 2), '- - - -'],
  ])('%o shows %s', (given, expected) => expect(shown(given)).toBe(expected));

  it('a deleted test can be taken anew', () => {
    const tuned = project(LOW_INCOME, 2, { maxTestLength: 3, duct_test_return_leakage_completed: true });
    removeTest(tuned, 'Test Out');
    expect(shown(tuned)).toBe('duct a - -');
    // This one lies apart from the list, so a keeps its place as the test in; only the field and
    // the completed flag change.
    removeTest(tuned, 'Duct Test');
    expect([shown(tuned), tuned.duct_test_return_leakage_completed]).toEqual(['- a - -', false]);
    const levels = [project(LOW_INCOME, 2), project('REDozezu - Midstream', 1)].map((given) =>
      TYPES.map((type) => lockLevelWithout(given, type)),
    );
    // The rows differ at 'Test Out' alone: where a single test stands for all kinds, it goes back
    // to 3, as 'Test In' does.
    expect(levels).toEqual([
      [2, 3, 5, 2],
      [2, 3, 3, 2],
    ]);
  });

  it('only the present unit’s tests are shown and deleted; each test finds the duct test of its own unit', () => {
    // Without a key, as for 'ducts', a test counts as one of the project's present unit.
    const test = (test_name: string, equipmentKey?: string) => ({ test_name, testInfo: { test_name, equipmentKey } });
    const tests = [test('first ducts', 'first'), test('first', 'first'), test('ducts'), test('second', 'unit')];
    const house: ProjectRecord = { specialProjectType: 'Title 24 - AOR', equipmentKey: 'unit', tests };
    expect(shown(house)).toBe('ducts second - -');
    const ductsOf = (name: string) =>
      testsOfSameUnit(house, tests.find((one) => one.test_name === name)!.testInfo)[0].test_name;
    expect(['first', 'second'].map(ductsOf)).toEqual(['first ducts', 'ducts']);
    // The test in is second among the present unit's tests but fourth in the whole list. Removing
    // by the filtered place would delete 'first' instead of 'second'.
    removeTest(house, 'Test In');
    expect(house.tests!.map(({ test_name }) => test_name)).toEqual(['first ducts', 'first', 'ducts']);
  });

  it('programs without tests of their own send the technician to measure', () => {
    // The program decides here, not the number of tests: an empty list still gives true.
    expect([project('RAZ', 2), project('Title 24 - AOR', 0)].map(showsTests)).toEqual([false, true]);
  });
});

it('gives the verdict of a duct test by the energy code', () => {
  const test = { title24: { test_results: { duct_test_pass_non_compliant: 'Fail' } } } as SavedTest;
  const aor = project('Title 24 - AOR', 2);
  expect(verdictsOf(aor, 'Duct Test', test)).toEqual([{ label: 'Duct Test', value: 'Non-Compliant' }]);
  // In a project with several tests, only the duct test has its readings replaced by verdicts.
  expect(verdictsOf(aor, 'Test In', test)).toBeUndefined();
  expect(verdictsOf(project('REDozezu - Midstream', 1), 'Test In', { title24: false })).toBeUndefined();
});

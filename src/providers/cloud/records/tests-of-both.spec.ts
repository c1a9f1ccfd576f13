/*
 * Checks how the test lists of cloud and phone become one. Short names such as "in 1, out 3" are
 * turned into tests, layOver merges the two projects field by field with the marks of what both
 * had before, and arrangeTests then settles the tests in the merged project. The result is turned
 * back into names and compared. The last two tests look at a single duct test and at a field
 * emptied on both sides.
 */
import { expect, it } from 'vitest';
import { arrangeTests } from './tests-of-both';
import { layOver } from './lay-over';
import { marksOf } from '../../global-vars/storing/marks';
import type { ProjectRecord, StoredTest } from '../../global-vars/records';

/**
 * "in 3": a test that was taken at 3 o'clock; "in 3+5": and completed at 5; "old in 3": of a unit that is gone; "duct 3",
 * "furnace 3": of another type.
 */
function testOf(name: string): StoredTest {
  // "old in 3+5" gives old, kind "in", hour 3 and completed 5. A name of another shape makes exec
  // return null, and the destructuring throws, so a typing error in the table does not pass
  // unnoticed.
  const [, old, kind, hour, completed] = /^(old )?(\w+) (\d+)(?:\+(\d+))?$/.exec(name)!;
  // "in" and "out" are not listed and both become a system snapshot. Apart from the test_id
  // nothing in such a test tells which of them it is, so the order in the list matters.
  const types: Partial<Record<string, string>> = { duct: 'Duct Test', furnace: 'Gas Furnace Data' };
  const testInfo = old ? { equipmentKey: 'old' } : {};
  const times = { timestamp_created: Number(hour), ...(completed && { timestamp_completed: Number(completed) }) };
  return { test_id: name, type: types[kind] ?? 'A/C System Snapshot', ...times, testInfo };
}
/**
 * An empty string gives an empty list, not a missing one: that side has a project without tests.
 */
const listOf = (names: string): StoredTest[] =>
  names
    .split(',')
    .filter((name) => name.trim())
    .map((name) => testOf(name.trim()));
const namesOf = (tests: ProjectRecord['tests']): string => (tests ?? []).map(({ test_id }) => test_id).join(', ');

const MIDSTREAM = 'REDozezu - Midstream';

// `before`: what both sides had.
it.each([
  ['RAZ', 'in 1', 'in 1, out 3', 'in 2', 'in 2, out 3', 'the newest counts in each place'],
  ['RAZ', 'in 1', 'in 2, out 3', 'in 4', 'in 2, out 3', 'nobody tests "before the work" when it is done'],
  [
    'RAZ',
    'in 1',
    'in 4',
    'in 1, out 3',
    'in 1, out 3',
    'nor does a colleague, and one that he has replaced comes back',
  ],
  [
    'RAZ',
    'in 1, out 3',
    'in 1, out 3',
    'in 4, out 3',
    'in 4, out 3',
    'but who knows of the later test may repeat the first',
  ],
  ['RAZ', 'in 1', 'in 1+4', 'in 1, out 3', 'in 1+4, out 3', 'unless he has only completed it'],
  ['RAZ', '', 'in 1+4', 'in 2', 'in 1+4', 'which counts as newer'],
  ['RAZ', 'in 1', 'in 1, out 3', '', 'in 1, out 3', 'no later test moves up in the place of a deleted one'],
  ['RAZ', 'in 1, out 3', 'in 1, out 3', 'out 3', 'out 3', 'unless that is what the user sees'],
  [
    'RAZ',
    'old in 1, old out 2',
    'old in 5, old out 2',
    'in 4, old out 2',
    'in 4, old out 2',
    'the present unit goes first',
  ],
  ['RAZ', 'duct 1', 'duct 1, in 2', 'duct 1, in 3', 'duct 1, in 3', 'the duct test keeps its position'],
  ['RAZ', '', 'in 2, out 4', 'in 1, duct 3', 'in 2, out 4, duct 3', 'and is no test after the work'],
  ['Sarnell', '', 'in 1, out 3', 'in 2, out 4', 'in 2, out 4, out 3', 'the partner keeps each test of the work'],
  [
    'Sarnell',
    'old in 1, old out 2',
    'old in 1, old out 2, in 4',
    'old in 1, old out 2, in 3',
    'old in 1, old out 2, in 4',
    '',
  ],
  [MIDSTREAM, '', 'in 1', 'in 2', 'in 2', 'its office gets one'],
  [MIDSTREAM, '', 'furnace 2', 'furnace 1', 'furnace 1, furnace 2', 'furnaces stand as they were taken'],
  [MIDSTREAM, '', 'in 1', 'furnace 2', 'in 1, furnace 2', 'and take no place of a system'],
  [MIDSTREAM, '', 'furnace 1, furnace 3', 'in 5', 'in 5, furnace 1, furnace 3', 'which is what the office gets'],
  [
    'efficiency',
    'in 1',
    'in 1, in 3',
    'in 1, in 2, in 4',
    'in 1, in 2, in 3, in 4',
    'all others stand as they were taken',
  ],
  ['Title 24 - AOR', 'duct 1', 'duct 1, in 3', 'duct 1, in 2', 'duct 1, in 2, in 3', ''],
])('%s: had "%s"; cloud "%s" and phone "%s" give "%s" (%s)', (specialProjectType, before, cloud, phone, wanted) => {
  const [had, theirs, ours] = [before, cloud, phone].map((names) => ({
    specialProjectType,
    equipmentKey: 'unit',
    tests: listOf(names),
  }));
  // The marks of "had" tell who has changed what. With "in 1" before, "in 1, out 3" in the cloud
  // and "in 2" here, both sides have changed the list, and "in 2, out 3" is wanted.
  const merged: ProjectRecord = layOver(theirs, ours, marksOf(had));
  // Each side brings one deleted name of its own. Both must be in the merged list, and no test
  // that is kept may stand among the deleted ones, or it would count as both.
  arrangeTests(merged, { ...ours, tests_deleted: ['x'] }, { ...theirs, tests_deleted: ['y'] });
  expect(namesOf(merged.tests)).toBe(wanted);
  const kept = merged.tests!.map(({ test_id }) => test_id);
  expect(merged.tests_deleted).toEqual(expect.arrayContaining(['x', 'y']));
  expect(merged.tests_deleted!.filter((name) => kept.includes(name))).toEqual([]);
});

it("takes the newer test of a program's ducts whole", () => {
  const project = (test_id: string, timestamp_created: number, data: object): ProjectRecord => ({
    return_duct_leakage_test: { test_id, timestamp_created, testInfo: { data } },
  });
  const before = project('a', 1, { leakage: 5, fan: 1 });
  // Merged field by field, these would give leakage 7 from one test and fan 2 from the other, a
  // measurement nobody took. The newer test has no fan at all, and none may be added, whichever
  // side it comes from.
  const [older, newer] = [project('b', 2, { leakage: 5, fan: 2 }), project('c', 3, { leakage: 7 })];
  for (const [theirs, ours] of [
    [older, newer],
    [newer, older],
  ]) {
    const merged: ProjectRecord = layOver(theirs, ours, marksOf(before));
    arrangeTests(merged, ours, theirs);
    expect(merged).toEqual(newer);
  }
});

it('leaves a field empty that both sides have emptied', () => {
  const known = marksOf({ filters: 'old' });
  // The null has to stay: toEqual would not accept a missing field here, nor the "old" of the
  // marks.
  expect(layOver({ filters: null }, { filters: null }, known)).toEqual({ filters: null });
});

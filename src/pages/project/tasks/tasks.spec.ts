/*
 * Checks which tasks a project lists, in what order and with which marks, and the two small rules
 * about counting tests and showing duct results. The lists are built from the project templates in
 * the app's assets, so a change to a template can fail these tests too.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { projectKind, type ProjectType } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { entryAt, type TemplateEntry } from '../../../providers/project-template/template-tree';
import { showsDuctResults, tasksOf, testCount, type TaskList } from './tasks';

/**
 * Parsed anew at each call, so no case sees another's changes to a template.
 */
const templateOf = (type: ProjectType): TemplateEntry =>
  JSON.parse(
    readFileSync(join(import.meta.dirname, '../../../assets/project_templates', projectKind(type)!.template), 'utf8'),
  );

/**
 * Picks the template page as the tasks page does: `precheck_tasks` before the work, otherwise
 * `tasks`. The type is written after the project's own fields, so it wins over one given there.
 */
function tasks(type: ProjectType, list: Partial<TaskList> = {}, project: ProjectRecord = {}) {
  const preTest = list.preTest === true;
  const page = entryAt(templateOf(type), preTest ? 'precheck_tasks' : 'tasks');
  return tasksOf({ ...project, specialProjectType: type }, page, { ...list, preTest });
}

const titles = (...given: Parameters<typeof tasks>): string =>
  tasks(...given)
    .map(({ title }) => title)
    .join(', ');

describe('The tasks of a project', () => {
  // The titles are compared as one text, so a missing, extra or misplaced task fails. For 'VUZO
  // IEMF', the test type 'Gas Furnace' swaps both cooling tests for furnace tests.
  it.each<[ProjectType, Partial<TaskList>, ProjectRecord, string]>([
    ['RAZ', { preTest: true }, {}, 'System Profile, Return Duct Leakage Test, A/C System Test In'],
    ['RAZ', {}, {}, 'System Profile, Corrective Actions, A/C System Test Out'],
    ['REDozezu - Midstream', {}, {}, 'System Profile, A/C System Test In, Work Done'],
    ['Title 24 - AOR', {}, {}, 'System Profile, Duct Test, A/C System Test In'],
    ['VUZO IEMF', {}, {}, 'System Profile, A/C System Test In, Corrective Actions, A/C System Test Out'],
    [
      'VUZO IEMF',
      {},
      { test_type: 'Gas Furnace' },
      'System Profile, Gas Furnace System Test In, Corrective Actions, Gas Furnace System Test Out',
    ],
    ['Sarnell', { forPartner: true }, {}, 'Pressure Leak Test, Evacuation, System Profile'],
  ])('%s, %o, %o', (type, list, project, expected) => expect(titles(type, list, project)).toBe(expected));

  it('are done when the test was saved with all its readings', () => {
    const marks = (project: ProjectRecord) => tasks('VUZO Whole House', {}, project).map(({ mark }) => mark);
    // A snapshot that was taken is not enough; the mark turns to 'done' with the `completed` flag,
    // and for that task alone.
    expect(marks({ test_in_snapshot_taken: true })).toEqual(['missing', 'missing', 'missing', 'missing']);
    expect(marks({ ac_system_test_in_completed: true })).toEqual(['missing', 'done', 'missing', 'missing']);
  });
});

it('counts the tests that the answers ask for', () => {
  const counts = [
    { performDuctTest: 'Yes', performTuneUp: 'Yes' },
    { performDuctTest: 'Yes', performTuneUp: 'No' },
    { performTuneUp: 'Yes' },
    { performDuctTest: 'No' },
  ].map(testCount);
  // A duct test counts 1 and a tune-up 2, in and out: 1 + 2 = 3, then 1, 2 and 0.
  expect(counts).toEqual([3, 1, 2, 0]);
});

it('opens the entries of the duct test until it has been made, also after a system test', () => {
  const [tests, duct_test_return_leakage_completed] = [[{}], true];
  // Neither a system test nor the completed flag is enough alone; results are shown when both are
  // there.
  const shown = [{}, { tests }, { duct_test_return_leakage_completed }, { tests, duct_test_return_leakage_completed }];
  expect(shown.map(showsDuctResults)).toEqual([false, false, false, true]);
});

/*
 * Covers the order of the project list and what removeProject leaves behind: which project becomes
 * active, and that sites are not touched.
 */
import { expect, it } from 'vitest';
import { writeDate } from '../../../providers/global-vars/dates';
import { plainGlobals } from '../../../providers/engine/stand-ins';
import { newestFirst, removeProject } from './project-list';

it('lists projects by their last change, and what has none at the end', () => {
  const at = (hour: number) => ({ updated_timestamp: writeDate(new Date(2026, 1, 3, hour)) });
  const projects = {
    old: at(8),
    none: {},
    one: at(10),
    odd: { updated_timestamp: 'yesterday' },
    two: at(10),
    newest: at(15),
  };
  // The projects one and two share their hour and keep the order of the map.
  expect(newestFirst(projects)).toEqual(['newest', 'one', 'two', 'old', 'none', 'odd']);
});

it('goes on in another project when the active one is deleted, at last in the quick tests', () => {
  const vars = plainGlobals();
  Object.assign(vars.projects, { a: { siteKey: 'house' }, b: {}, c: {} });
  vars.sites['house'] = {};
  Object.assign(vars, { activeProject: 'a', activeSite: 'house' });
  const activeAfter = (key: string) => {
    removeProject(vars, key);
    return vars.activeProject;
  };
  // The deletions run one after the other on the same globals. Without staging and b, a stays
  // active; without a, the last key left is c; without c there is none, and the default project is
  // set up.
  expect(['staging', 'b', 'a', 'c'].map(activeAfter)).toEqual(['a', 'a', 'c', 'staging']);
  expect(vars.projects['staging'].name).toBe('Quick Tests');
  expect([vars.sites['house'], vars.activeSite]).toEqual([{}, 'house']);
});

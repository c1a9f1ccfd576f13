/*
 * Checks the mark that signOf gives a project and the pins that projectPins makes of the whole
 * map. The marks are a table of records against wording; the pins come from one set of globals in
 * which systems, a site and the projects themselves compete for the place.
 */
import { expect, it } from 'vitest';
import { globalVarsForTests } from '../../../providers/global-vars/for-tests';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { projectPins } from './project-pins';
import { signOf } from './project-signs';

const RAZ = { specialProjectType: 'RAZ' };

// The synced flag of the same record also goes in as the third argument of signOf. Undefined in
// the last column stands for no wording at all.
it.each<[string, string, ProjectRecord, string | undefined]>([
  ['quick tests, whatever else they are', 'staging', { completed: true, synced: true }, 'Quick Tests results'],
  ['an ordinary project', 'p', {}, 'Project not synced'],
  ['one that is only completed', 'p', { completed: true }, 'Project not synced'],
  ['one that is only synced', 'p', { synced: true }, undefined],
  ['one that is both', 'p', { completed: true, synced: true }, 'Cloud Sync complete'],
  ["a program's", 'p', { ...RAZ, completed: true }, 'Special project NOT submitted'],
  ["a program's, submitted", 'p', { ...RAZ, submitted: true, synced: true }, 'Special project submitted'],
  ["a program's, all done", 'p', { ...RAZ, submitted: true, completed: true, synced: true }, 'Cloud Sync complete'],
])('marks %s', (_, key, project, says) => expect(signOf(key, project, project.synced === true)?.says).toBe(says));

it('pins a project where its system is, else its site, else itself; the active one can’t be deleted', () => {
  const { globals: vars } = globalVarsForTests();
  vars.equipment = {
    half: { latitude: 41 },
    whole: { latitude: 42, longitude: -81 },
    off: { latitude: 91, longitude: 1 },
  };
  // A latitude stored as text has to come out as the number 40.5.
  vars.sites = { s: { latitude: '40.5' as unknown as number, longitude: -80 } };
  vars.projects = {
    staging: { latitude: 1, longitude: 2 },
    a: { equipmentKey: 'whole', siteKey: 's' },
    b: { equipmentKey: 'half', siteKey: 's' },
    c: { equipmentKey: 'off' },
    d: { latitude: 0, longitude: 5 },
  };
  vars.activeProject = 'a';
  // The system of b lacks a longitude, so the site places it. There is no pin for c, as 91 is no
  // latitude, nor for d with its latitude of 0.
  expect(projectPins(vars).map(({ hasDelete, id, latitude }) => [id, latitude, hasDelete])).toEqual([
    ['staging', 1, true],
    ['a', 42, false],
    ['b', 40.5, true],
  ]);
});

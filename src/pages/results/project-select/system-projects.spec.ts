/*
 * Checks how projects are listed for a system, deleted from it and added to it, with a new engine
 * and its records before each test. The common start is one system whose list names three projects
 * and a key without a record. Tests that add go through one helper, which puts a reading into the
 * engine, adds a project at a fixed time and returns the record that has become active.
 */
import { beforeEach, expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { STAGING } from '../../../providers/global-vars/records';
import { addProject, deleteProject, otherProjects } from './system-projects';

const now = new Date(2026, 2, 17, 9, 41);
let { engine, globals: vars } = createEngine();

beforeEach(() => {
  ({ engine, globals: vars } = createEngine());
  Object.assign(vars.projects, { a: { projectName: 'A' }, b: { projectName: 'B' }, c: { projectName: 'C' } });
  // No project is stored under 'gone', so it must not be offered: with 'a' active, this list comes
  // out as ['b', 'c'].
  vars.equipment['unit'] = { projectKey: 'a', projectList: ['a', 'gone', 'b', 'c'], siteKey: 'house' };
  Object.assign(vars, { activeProject: 'a', activeEquipment: 'unit' });
});

const add = (name: string) => {
  Object.assign(engine.data, { superheat: 12 });
  addProject({ vars, engine }, name, now);
  return vars.projects[vars.activeProject!];
};

it('offers the other projects of the system', () => {
  expect(otherProjects(vars)).toEqual(['b', 'c']);
  deleteProject(vars, 'b');
  expect(otherProjects(vars)).toEqual(['c']);
  expect(vars.projects['b']).toBeUndefined();
  // A list of one key gives nothing by its length alone, before the key itself is looked at.
  vars.equipment['unit'].projectList = ['b'];
  expect(otherProjects(vars)).toEqual([]);
});

it('adds a project, and leaves the earlier one with what was measured', () => {
  vars.projects['a'].workflow = { mode: 'evacuation' };
  const project = add(' Second visit ');
  expect(vars.projects['a']).toMatchObject({ data: { superheat: 12 }, title24_duct_test: { leakage_rate: 15 } });
  expect(project).toMatchObject({
    projectName: ' Second visit ',
    tests: [],
    title24_duct_test: {},
    equipmentKey: 'unit',
  });
  expect(project.workflow).toEqual({ mode: 'evacuation', modeList: ['efficiency', 'evacuation'] });
  expect(vars.equipment['unit']).toMatchObject({ projectName: ' Second visit ', projectKey: vars.activeProject });
  expect(vars.equipment['unit'].projectList?.at(-1)).toBe(vars.activeProject);
  expect(vars.mode).toBe('evacuation');
});

it('gives a project that begins with the quick tests a customer and a system of its own', () => {
  vars.activeProject = undefined;
  vars.setDefaultProject();
  vars.activeEquipment = STAGING;
  vars.equipment[STAGING].tonnage_nominal = '4';
  vars.siteOf()!.customer!.name = 'Before';
  // The customer is called 'Before' by now, so the empty name expected below shows that the new
  // project's site doesn't take it over.
  const project = add('Next');
  // The quick tests go on with the next customer, and the app starts anew.
  vars.siteOf(STAGING)!.customer!.name = 'After';
  const added = vars.activeProject!;
  vars.activeProject = STAGING;
  vars.setDefaultProject();
  expect(vars.equipmentOf(added)).toMatchObject({ tonnage_nominal: '4', projectList: [STAGING, added] });
  expect([vars.siteOf(added)?.customer?.name, project.specialProjectType]).toEqual(['', 'efficiency']);
});

it('leaves the system at the site where it was', () => {
  vars.projects['a'].siteKey = 'house';
  // With no site on the system, addProject falls back on the siteKey of the project that is being
  // left.
  delete vars.equipment['unit'].siteKey;
  expect(add('Next').siteKey).toBe('house');
});

it('names a project without a name after its time', () => {
  // Two spaces trim to nothing, so the time gives the name. ' Second visit ' above keeps its outer
  // spaces, because trimming only decides whether anything was typed.
  const { projectName, timestamp } = add('  ');
  expect(projectName).toBe(`Project @ ${timestamp}`);
});

it('turns the scratch records into records of their own first', () => {
  vars.equipment['temp'] = { projectKey: 'temp', siteKey: 'temp', projectList: ['temp'] };
  vars.projects['temp'] = { projectName: 'Begun', siteKey: 'temp' };
  vars.sites['temp'] = { site_name: 'House' };
  Object.assign(vars, { activeProject: 'temp', activeEquipment: 'temp' });
  add('Next');
  const system = vars.equipment[vars.activeEquipment!];
  // The begun project stands first because the scratch records are settled before the new key is
  // appended to the list.
  const [begun, next] = system.projectList!;
  expect(vars.projects[begun]).toMatchObject({ projectName: 'Begun', data: { superheat: 12 } });
  expect([next, vars.sites[system.siteKey!].site_name]).toEqual([vars.activeProject, 'House']);
  expect([vars.equipment['temp'], vars.projects['temp'], vars.sites['temp']]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

/*
 * Checks how an engine gathers its Title 24 and Energy Star forms from project, site and system,
 * and how a duct test is saved or filed among the project's tests. Each case gets a fresh engine
 * from engineInProject, alters the records or the engine's own forms in place, and then looks at
 * what the copy or the filing left on both sides.
 */
import { expect, it } from 'vitest';
import { engineInProject } from './records.fixture';

it('collects the Title 24 forms of project, site and system', () => {
  const { engine, job, house, unit } = engineInProject({ name: 'Mill Street' });
  house.location = { city: 'Davis' };
  house.title24 = { project_information: { jurisdiction: 'Yolo' } };
  engine.title24.system_information.asbestos = true;
  engine.copyTitle24('job');
  expect(engine.title24.project_information).toMatchObject({
    project_name: 'Mill Street',
    city: 'Davis',
    jurisdiction: 'Yolo',
    new_or_existing: 'new',
    duct_test: undefined,
  });
  // The asbestos tick stood only on the engine, not in the unit's record, so the copy drops it
  // instead of merging it in.
  expect(engine.title24.system_information).toEqual({});
  expect(job.title24).toEqual({ project_information: {} });
  expect(unit['title24']).toEqual({ system_information: {} });
});

it('takes the contractor from the active project and the house from the given one', () => {
  const { engine, globals } = engineInProject({ energystar: { project_information: { contractor_name: 'Ann' } } });
  // Bob must not show up: the active project is still "job", with Ann. Only the house plan is
  // found through this project's siteKey.
  globals.projects['other'] = { siteKey: 'cabin', energystar: { project_information: { contractor_name: 'Bob' } } };
  globals.sites['cabin'] = { energystar: { project_information: { house_plan: 'B' } } };
  engine.copyEnergyStar('other');
  expect(engine.energystar.project_information).toMatchObject({ contractor_name: 'Ann', house_plan: 'B' });
});

it('keeps the duct test of the engine where the project has none', () => {
  const { engine, job } = engineInProject();
  engine.saveDuctTest();
  expect(job).not.toHaveProperty('title24_duct_test');

  job['title24_duct_test'] = { leakage_rate: 0, location: 'Attic', manual_override: false };
  // The project's rate of 0 and its override of false give way to the 15 and the true that the
  // engine holds; its location is taken over.
  engine.title24.duct_test.manual_override = true;
  engine.copyDuctTest();
  expect(engine.title24.duct_test).toMatchObject({ leakage_rate: 15, location: 'Attic', manual_override: true });
  engine.saveDuctTest();
  expect(job['title24_duct_test']).toMatchObject({ leakage_rate: 15, manual_override: true });
});

const DUCTS = { duct_test_type: 'cooling', target_airflow: 180, pass_non_compliant: 'Pass by Smoke', tested_cfm: 200 };

it('a duct test made after the system was measured stands in the saved test', async () => {
  const { engine, job, nextSave } = engineInProject({ specialProjectType: 'Title 24 - AOR' });
  // Subscribed before the snapshot starts, so that a save that comes early is not missed.
  const saved = nextSave();
  engine.startSnapshot('test in');
  await saved;
  Object.assign(engine.title24.duct_test, DUCTS, { pass_by_smoke: true });
  engine.fileDuctTest();
  expect(job.tests).toHaveLength(1);
  expect(job.tests?.[0].testInfo).toMatchObject({
    title24: { duct_test: DUCTS, test_results: { duct_test_pass_non_compliant: 'Pass' } },
  });
});

it('a duct test that a job asks for alone is a test of its own, of which the last one counts', async () => {
  const project_information = { duct_test: true, airflow: false };
  const { engine, job } = engineInProject({ specialProjectType: 'Title 24 - RNC', title24: { project_information } });
  Object.assign(engine.title24.duct_test, DUCTS);
  engine.fileDuctTest();
  // The second filing replaces the first: toMatchObject also compares the length of an array, so
  // two entries would fail.
  engine.title24.duct_test.tested_cfm = 120;
  engine.fileDuctTest();
  expect(job.tests).toMatchObject([
    { type: 'Duct Test', testInfo: { title24: { duct_test: { tested_cfm: 120 }, project_information } } },
  ]);
});

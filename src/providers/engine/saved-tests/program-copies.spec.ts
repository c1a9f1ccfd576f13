/*
 * Checks how answers travel between the stored records and the engine. The first tests copy the
 * energy code and Energy Star forms of project, site and system into the engine; the later ones
 * follow a duct test between engine, project and saved tests. Each test gets an engine and a
 * project of its own from engineInProject and changes those records in place before it calls the
 * engine. The order of calls matters where the unit changes, because the old one has to be kept
 * before the new one begins.
 */
import { expect, it } from 'vitest';
import { filledIn } from '../../global-vars/own-names.fixture';
import type { ProjectRecord, SiteRecord } from '../../global-vars/records';
import { keepTestedUnit } from '../equipment/earlier-unit';
import { engineInProject } from '../fixtures/records.fixture';

/**
 * Job and site keep their answers in blocks of the same name, so the prefix is what reveals a copy
 * from the wrong record.
 */
const OF_JOB = 'project.title24.project_information';
const OF_SITE = 'site.title24.project_information';
/** What the engine holds of a job under the energy code, with the form's answer that it comes from. */
const TITLE24 = {
  project_name: 'project.name',
  job_number: `${OF_JOB}.job_number`,
  job_date: `${OF_JOB}.job_date`,
  rater: `${OF_JOB}.rater`,
  address: 'site.location.address',
  city: 'site.location.city',
  zip: 'site.location.zip',
  feet_served_by_system: `${OF_SITE}.feet_served_by_system`,
  permit_number: `${OF_JOB}.permit_number`,
  permit_date: `${OF_JOB}.permit_date`,
  jurisdiction: `${OF_SITE}.jurisdiction`,
  incentive_program: `${OF_JOB}.incentive_program`,
  client_name: `${OF_SITE}.client_name`,
  client_phone: `${OF_SITE}.client_phone`,
  owner: `${OF_SITE}.owner`,
  owner_phone: `${OF_SITE}.owner_phone`,
  duct_test: `${OF_JOB}.duct_test`,
  refrigerant_charge: `${OF_JOB}.refrigerant_charge`,
  airflow: `${OF_JOB}.airflow`,
  fan_watt: `${OF_JOB}.fan_watt`,
  notes: 'project.notes',
};
const HOUSE = 'site.energystar.project_information';
const ENERGY_STAR = {
  contractor_name: 'project.energystar.project_information.contractor_name',
  contractor_company: 'project.energystar.project_information.contractor_company',
  job_date: 'project.energystar.project_information.job_date',
  credentialed: 'project.energystar.project_information.credentialed',
  hvac_design_report_verified: `${HOUSE}.hvac_design_report_verified`,
  area_served: `${HOUSE}.area_served`,
  area_served_other: `${HOUSE}.area_served_other`,
  house_plan: `${HOUSE}.house_plan`,
  house_plan_design_type: `${HOUSE}.house_plan_design_type`,
  house_plan_group_design_number: `${HOUSE}.house_plan_group_design_number`,
};

it('takes each answer of the forms to its place in the engine', () => {
  const answers = [...Object.values(TITLE24), ...Object.values(ENERGY_STAR)];
  // Each path is filled with its own name: job_number holds the text
  // project.title24.project_information.job_number. So the tables serve as the input and as the
  // expected result.
  const { project, site } = filledIn<{ project: ProjectRecord; site: SiteRecord }>(answers);
  const { engine, house } = engineInProject(project);
  Object.assign(house, site);
  engine.copyTitle24('job');
  engine.copyEnergyStar('job');
  expect(engine.title24.project_information).toMatchObject(TITLE24);
  expect(engine.energystar.project_information).toMatchObject(ENERGY_STAR);
});

it('collects the Title 24 forms of project, site and system', () => {
  const { engine, job, house, unit } = engineInProject({ name: 'Mill Street' });
  house.location = { city: 'Davis' };
  house.title24 = { project_information: { jurisdiction: 'Yolo' } };
  // Stands only in the engine. The unit has no such form, and copyTitle24 replaces the system's
  // block as a whole, so this answer has to be gone afterwards.
  engine.title24.system_information.asbestos = true;
  engine.copyTitle24('job');
  // new_or_existing is in none of the copied lists and keeps the engine's value. duct_test is
  // copied although the project has none, and so becomes undefined.
  expect(engine.title24.project_information).toMatchObject({
    project_name: 'Mill Street',
    city: 'Davis',
    jurisdiction: 'Yolo',
    new_or_existing: 'new',
    duct_test: undefined,
  });
  expect(engine.title24.system_information).toEqual({});
  // The copy reads through partOf, which creates missing blocks, so empty forms stay behind in the
  // records.
  expect(job.title24).toEqual({ project_information: {} });
  expect(unit['title24']).toEqual({ system_information: {} });
});

it('takes the contractor from the active project and the house from the given one', () => {
  const { engine, globals } = engineInProject({ energystar: { project_information: { contractor_name: 'Ann' } } });
  // The job stays active, so Bob must not appear although his project is the one that is asked
  // for.
  globals.projects['other'] = { siteKey: 'cabin', energystar: { project_information: { contractor_name: 'Bob' } } };
  globals.sites['cabin'] = { energystar: { project_information: { house_plan: 'B' } } };
  engine.copyEnergyStar('other');
  expect(engine.energystar.project_information).toMatchObject({ contractor_name: 'Ann', house_plan: 'B' });
});

it('keeps the duct test of the engine where the project has none', () => {
  const { engine, job } = engineInProject();
  // Without a stored duct test saveDuctTest returns early and does not create one.
  engine.saveDuctTest();
  expect(job).not.toHaveProperty('title24_duct_test');

  job['title24_duct_test'] = { leakage_rate: 0, location: 'Attic', manual_override: false };
  engine.title24.duct_test.manual_override = true;
  // The stored 0 and false do not count as set and leave the engine's 15 and true alone; the
  // location is taken over.
  engine.copyDuctTest();
  expect(engine.title24.duct_test).toMatchObject({ leakage_rate: 15, location: 'Attic', manual_override: true });
  // Saving has no such filter: the duct test's fields are written as they are, so the stored 0
  // turns into 15.
  engine.saveDuctTest();
  expect(job['title24_duct_test']).toMatchObject({ leakage_rate: 15, manual_override: true });
});

const DUCTS = { duct_test_type: 'cooling', target_airflow: 180, pass_non_compliant: 'Pass by Smoke', tested_cfm: 200 };

it('a duct test made after the system was measured stands in the saved test', async () => {
  const { engine, job, nextSave } = engineInProject({ specialProjectType: 'Title 24 - AOR' });
  const saved = nextSave();
  engine.startSnapshot('test in');
  await saved;
  // The system's test is already saved when these come in. 200 is above the target of 180, but the
  // pass by smoke still gives the verdict Pass.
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
  // Filing again replaces the 200 by 120. The list is compared with its length, so a second entry
  // would fail the test.
  engine.title24.duct_test.tested_cfm = 120;
  engine.fileDuctTest();
  expect(job.tests).toMatchObject([
    { type: 'Duct Test', testInfo: { title24: { duct_test: { tested_cfm: 120 }, project_information } } },
  ]);
});

it('the ducts of the next unit are tested apart, and those of the first one keep their result', async () => {
  const leaky = { ...DUCTS, tested_cfm: 900, pass_non_compliant: 'Fail' };
  // The job gets a copy of the leaky result, since the object itself is compared with later and
  // must not change along with the stored one.
  const { engine, globals, job, nextSave } = engineInProject({
    specialProjectType: 'Title 24 - AOR',
    title24_duct_test: { ...leaky },
    duct_test_return_leakage_completed: true,
    duct_attic_run_length: 20,
  });
  const saved = nextSave();
  engine.startSnapshot('test in');
  await saved;
  // Brings the stored result into the engine again after the snapshot, so that filing puts it into
  // the first unit's test.
  engine.copyDuctTest();
  engine.fileDuctTest();
  const result = () => job.tests?.[0].testInfo?.['title24'];
  // keepTestedUnit runs while the job still points to the old unit. The duct test is copied last,
  // when the job already has the new key.
  const turnTo = (key: string) => {
    globals.equipment[key] ??= { name: 'Upstairs' };
    keepTestedUnit(globals, 'job', key);
    engine.beginUnit();
    job.equipmentKey = key;
    engine.copyDuctTest();
  };
  turnTo('second');
  expect(engine.title24.duct_test).toMatchObject({ tested_cfm: undefined, pass_non_compliant: undefined });
  expect(job).toMatchObject({ duct_test_return_leakage_completed: null, duct_attic_run_length: null });
  Object.assign(engine.title24.duct_test, DUCTS);
  engine.fileDuctTest();
  // Filing for the second unit must leave the first unit's test at 900 and Fail.
  expect(result()).toMatchObject({ duct_test: leaky, test_results: { duct_test_pass_non_compliant: 'Fail' } });
  turnTo('unit');
  expect(engine.title24.duct_test).toMatchObject(leaky);
  expect(job).toMatchObject({ duct_test_return_leakage_completed: true, duct_attic_run_length: 20 });
});

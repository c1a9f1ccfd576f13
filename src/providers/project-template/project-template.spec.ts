/*
 * Runs ProjectTemplate with a real engine and, where a test needs one, a template file read from
 * disk. openTemplate sets up one active project under the key "job" and returns the very records
 * that the template reads, so a test changes an answer by mutating them and asks again. Checks
 * that read the records see such a change at once; flags kept in the template tree need
 * validateProject or checkIncomeQualified to run first.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { createEngine } from '../engine/create-engine';
import { SilentDialogs } from '../engine/stand-ins';
import type { ProjectRecord } from '../global-vars/records';
import { ProjectTemplate } from './project-template';

/**
 * Reads the same asset files that the app fetches, so editing a template there can change the
 * outcome of these tests.
 */
const fromFiles = async (file: string): Promise<unknown> =>
  JSON.parse(await readFile(join(import.meta.dirname, '../../assets/project_templates', file), 'utf8'));

/**
 * The project is spread last, so a test can override the default keys. The spread also makes a new
 * object, which is why job is read back from vars: changing the argument afterwards would not
 * reach the template.
 */
function openTemplate(project: ProjectRecord, load = fromFiles) {
  const { engine, globals: vars } = createEngine();
  Object.assign(vars.projects, { job: { siteKey: 'job', equipmentKey: 'job', ...project } });
  vars.sites['job'] = {};
  vars.equipment['job'] = {};
  vars.activeProject = 'job';
  const dialogs = new SilentDialogs();
  const template = new ProjectTemplate({ vars, engine, dialogs, load });
  return { template, vars, engine, dialogs, job: vars.projects['job'], equipment: vars.equipment['job'] };
}

describe('The project template', () => {
  it('judges an answer by the type of its field', () => {
    const { template, equipment } = openTemplate({});
    // Each call overwrites the same key in the equipment record, so the answer is found through
    // the mapping and not in the field itself.
    const valid = (type: string, value: unknown) => {
      Object.assign(equipment, { answer: value });
      return template.validateDataField({ required: true, type, global_mapping: 'equipment' }, 'answer');
    };
    // The order matters: each digit in the strings below stands for the answer at the same
    // position. For "text", 11100000 means that '0', 'x' and 5 pass, while -5, 0, the empty
    // string, undefined and the object fail.
    const answers = ['0', 'x', 5, -5, 0, '', undefined, { name: 'R410A' }];
    const validOf = (type: string) => answers.map((answer) => Number(valid(type, answer))).join('');
    expect(validOf('text')).toBe('11100000');
    expect(validOf('select')).toBe('11100000');
    // A number field is not checked for being numeric: 'x' and the object pass as well as -5. The
    // number 0 fails, although the string '0' passes.
    expect(validOf('number')).toBe('11110001');
    expect(validOf('pass_fail')).toBe('11110001');
    // A toggle is valid even when undefined, since a switch that was not touched is an answer too.
    expect(validOf('toggle')).toBe('11111111');
    // Without a type, a mapping or a value, a required field counts as unanswered.
    expect(template.validateDataField({ required: true }, 'answer')).toBe(false);
  });

  it('finds answers in the record that the mapping names, and makes missing parts of it', () => {
    const { template, vars, engine, job } = openTemplate({});
    vars.sites['job'].customer = { phone: '555' };
    engine.data.power_ahu = 410;
    const value = (global_mapping: string, key: string) => template.mapToGlobalVars({ global_mapping }, key);
    expect(value('sites.customer', 'phone')).toBe('555');
    // The mapping "active" leads to the engine instead of a stored record, so live readings can
    // serve as answers.
    expect(value('active', 'power_ahu')).toBe(410);
    expect(value('projects.sarnell', 'refrigerant')).toBeUndefined();
    // The lookup above has a side effect: it put an empty object into the project's record,
    // although it found no value.
    expect(job.sarnell).toEqual({});
    // An unknown record and a mapping with too many parts both give undefined instead of throwing.
    expect(value('elsewhere', 'phone')).toBeUndefined();
    expect(value('projects.a.b.c', 'phone')).toBeUndefined();
    // A field without a mapping answers with its own value.
    expect(template.mapToGlobalVars({ value: 'own' }, 'phone')).toBe('own');
  });

  it('needs a dependent field only beside its answer, and none because of the system type', () => {
    const { template, equipment } = openTemplate({});
    const field = (values: object) => ({ required: true, type: 'text', global_mapping: 'equipment', ...values });
    // Only basement_sqft can hold this section back. The condition of ah_make is met by 'Split'
    // but is disregarded because it names system_type, and rent depends on a key that has no
    // answer.
    const section = {
      basement: field({ required: false }),
      basement_sqft: field({ dependency: { basement: ['Yes'] } }),
      system_type: field({ required: false }),
      ah_make: field({ dependency: { system_type: ['Split'] } }),
      rent: field({ dependency: { not_here: ['Yes'] } }),
    };
    Object.assign(equipment, { basement: 'No', system_type: 'Split' });
    expect(template.validateDataSection(section)).toBe(true);
    // The same empty basement_sqft that was ignored beside 'No' is now needed, until it gets '900'
    // below.
    Object.assign(equipment, { basement: 'Yes' });
    expect(template.validateDataSection(section)).toBe(false);
    Object.assign(equipment, { basement_sqft: '900' });
    expect(template.validateDataSection(section)).toBe(true);
  });

  it('marks a required field at once, and as missing only after its form was submitted', async () => {
    const { template, vars, job } = openTemplate({ specialProjectType: 'RAZ' });
    const phone = ['data.job_site.customer_information.phone'];
    // The pair reads as required, then missing. Both are worked out anew on each call.
    const marks = () => [template.checkRequired(phone), template.checkMissing(phone)];
    // Before a template is loaded the tree is empty, so no path in it can be required.
    expect(marks()).toEqual([false, false]);
    await template.setTemplate('RAZ');
    expect(marks()).toEqual([true, false]);
    job.customer_information_submitted = true;
    expect(marks()).toEqual([true, true]);
    // The text '0' is an answer, so the mark for missing goes away while the one for required
    // stays.
    vars.sites['job'].customer = { phone: '0' };
    expect(marks()).toEqual([true, false]);
    // A path that leads nowhere is not required, and must not throw.
    expect(template.checkRequired(['data.nowhere.at.all', 'data.job_site.site_name'])).toBe(false);
    template.initData();
    expect(marks()).toEqual([false, false]);
  });

  it('marks nothing as missing that the project does not need', async () => {
    // The form counts as submitted from the start, so the test type alone decides whether the
    // empty condenser_make is missing.
    const { template, job } = openTemplate({ specialProjectType: 'VUZO IEMF', system_information_submitted: true });
    await template.setTemplate('VUZO IEMF');
    const isMissing = (test_type: string) => {
      // The test type is read from the record at each check, so changing it needs no new load of
      // the template.
      job.test_type = test_type;
      return template.checkMissing(['data.equipment_information.system_information.condenser_make']);
    };
    expect(['AC w/ Propane', 'Gas Furnace'].map(isMissing)).toEqual([true, false]);
  });

  it('of the tests before and after the work, the last one submitted decides what is missing', () => {
    const { template, job, engine } = openTemplate({});
    // The two tests keep their airflow in different places: "before" in the engine, "after" in the
    // equipment record. That makes it visible which one was consulted.
    const test = (name: string, global_mapping: string) => ({
      [name]: {
        [`${name}_submitted`]: { required: true, type: 'review', global_mapping: 'projects' },
        airflow: { required: true, type: 'number', global_mapping },
      },
    });
    template.data = { tests: { ...test('before', 'active'), ...test('after', 'equipment') } };
    const paths = ['data.tests.before.airflow', 'data.tests.after.airflow'];
    // Only the engine gets an airflow. With "before" submitted the 800 is found and nothing is
    // missing; once "after" is submitted too, its empty equipment record decides, even though both
    // paths are still asked about.
    engine.data.airflow = 800;
    Object.assign(job, { before_submitted: true });
    expect(template.checkMissing(paths)).toBe(false);
    Object.assign(job, { after_submitted: true });
    expect(template.checkMissing(paths)).toBe(true);
  });

  it('opens with what the records hold; of two templates the one asked for last stays', async () => {
    const answers: (() => void)[] = [];
    const { template, job } = openTemplate(
      { specialProjectType: 'Dozevuz Arezozizave', program_type: 'HPIQ', project_submitted: true },
      async (file) => {
        // Holds each load until the test releases it, in whatever order it likes.
        await new Promise<void>((resolve) => answers.push(resolve));
        return fromFiles(file);
      },
    );
    // Both calls reach the loader before their first wait, so answers already holds two entries
    // here without anything being awaited.
    const first = template.setTemplate('RAZ');
    const second = template.setTemplate('Dozevuz Arezozizave');
    // The second call goes first. It drew number 2, which is still current, so its template is
    // used, and that raises the counter to 3. The first call then finds its number 1 outdated and
    // returns false without touching the data.
    answers[1]();
    expect(await second).toBe(true);
    answers[0]();
    expect(await first).toBe(false);

    expect(template.entry('project')?.complete).toBe(true);
    expect(template.entry('job_site')?.complete).toBe(false);
    expect(template.entry('project.program_type')?.value).toBe('HPIQ');
    const proof = ['data.review.photo_proof_low_income'];
    expect(template.checkRequired(proof)).toBe(true);
    job.program_type = 'HP';
    // The flag for this proof is stored in the template, so a new program type has no effect on it
    // until this call.
    template.checkIncomeQualified();
    expect(template.checkRequired(proof)).toBe(false);
    // No third answer is released, so a load would wait forever here. The rejection has to come
    // before that, because the type has no template file.
    await expect(template.setTemplate('Heat Pump System Test')).rejects.toThrow();
  });

  it('counts saved tests as measurements, but neither the duct test among them nor an empty one', async () => {
    const ducts = { type: 'Return Duct Leakage Test', testInfo: { data: { airflow: 900 } } };
    const empty = { type: 'A/C System Snapshot', testInfo: { data: {} } };
    const measured = { type: 'A/C System Snapshot', testInfo: { data: { airflow: 900 } } };
    const { template, job } = openTemplate({ specialProjectType: 'efficiency', tests: [measured] });
    await template.setTemplate('efficiency');
    // Loading a template already validates the project, so no separate call is needed for the
    // first result.
    expect(job.measurements_completed).toBe(true);
    // The flag was true and must fall back to false: it is derived anew from the tests, not kept
    // once set. The duct test has data but does not count, and the snapshot counts only with data.
    Object.assign(job, { duct_test_return_leakage_completed: true, tests: [ducts, empty] });
    template.validateProject();
    expect([job.measurements_completed, job.quick_tests_completed]).toEqual([false, false]);
    // The snapshot with data brings the measurements back even beside the duct test. The quick
    // tests become complete with the skipped leak test and the evacuation.
    Object.assign(job, { tests: [ducts, measured], leak_test_skipped: true, zephlon_evacuation_completed: true });
    template.validateProject();
    expect([job.measurements_completed, job.quick_tests_completed]).toEqual([true, true]);
  });

  it('scores the photos of a unit, with readings in their place, apart from its form', async () => {
    const { template, job, equipment } = openTemplate({ specialProjectType: 'Brandvik - Package Heat Pump' });
    await template.setTemplate('Brandvik - Package Heat Pump');
    // The photo sections did not exist in the equipment record before; loading the template made
    // them.
    const sections = Object.values(equipment.photos!);
    expect([equipment.system_type, sections.length, job.photo_score]).toEqual(['Package', 9, 0]);
    // Six of the nine sections get a photo. The bypassed bulbs count as a seventh, and 7 of 9 is
    // 77.8 percent, rounded to 78.
    for (const section of sections.slice(3)) section.photos.push({ tag: 'x', section: 'x', aspect_ratio: 1 });
    Object.assign(job, { photo_bulbs_bypassed: true });
    // The result tells whether the form was submitted, not whether the photos suffice, so it is
    // false here whatever the score.
    expect(template.validatePhotoDocumentation()).toBe(false);
    expect([job.photo_count, job.photo_score]).toEqual([7, 78]);
    job.photo_documentation_submitted = true;
    template.validateProject();
    // Submitting the form completes the part although the score is still 78.
    expect(template.entry('photo_documentation')?.complete).toBe(true);
  });

  it('asks before a page with gaps is left only when that is wanted', async () => {
    const { template, vars, dialogs } = openTemplate({});
    const asked: string[] = [];
    // Answers the first question with the first button, which leaves the page, and the second with
    // the next one, which goes on editing.
    dialogs.ask = async (_title, text, buttons) => {
      asked.push(text);
      return buttons[asked.length - 1];
    };
    // These fields carry their values themselves, because this check looks at the field and not at
    // the records. Only phone is both required and empty.
    const section = { phone: { required: true, type: 'text', value: '' }, city: { required: true, value: 'Reno' } };
    // Returns true without asking, as the setting is still off. That is why three calls leave only
    // two questions in asked.
    expect(await template.checkIfMissingFieldPopupShouldDisplay(section)).toBe(true);
    vars.showMissingFieldsPopup = true;
    expect(await template.checkIfMissingFieldPopupShouldDisplay(section)).toBe(true);
    expect(await template.checkIfMissingFieldPopupShouldDisplay(section)).toBe(false);
    expect(asked).toEqual(Array(2).fill('The following fields need to be input:<br>phone'));
  });
});

/*
 * Runs validateProject on small hand-made templates and compares what stays open with a table of
 * text lines. The first column of a table is input as well as expectation: it names the answers
 * that are written to the project. For each name, a new project and a new template are made, that
 * one answer is set to false and the others to true, and the outcome is put into words in the
 * table's own format. Template parts and the quick tests are reported side by side, though the
 * latter are read from the project.
 */
import { expect, it } from 'vitest';
import { writeAt } from '../global-vars/answer-paths';
import type { ProjectRecord } from '../global-vars/records';
import { childOf, type TemplateEntry } from './template-tree';
import { validateProject } from './validate-project';

/** Each section asks for the mark that its form leaves when it is submitted. */
const section = (name: string, global_mapping = 'projects'): TemplateEntry => ({
  complete: false,
  [`${name}_submitted`]: { required: true, type: 'review', global_mapping },
});
/**
 * Takes section names separated by spaces, with one mapping for all of them: 'controls
 * driers_seals' gives two sections, whose fields are controls_submitted and
 * driers_seals_submitted. The page itself starts without a complete flag, which openParts counts
 * as open.
 */
const page = (sections: string, global_mapping?: string): TemplateEntry =>
  Object.fromEntries(sections.split(' ').map((name) => [name, section(name, global_mapping)]));

const EQUIPMENT = 'system_information system_profile current_condition electrical_information';
/**
 * Holds the tests of both kinds, so that test_type has to decide which of them count. With 'Gas
 * Furnace' the two ac_ marks are never written, and their sections would turn up in every line if
 * they were still asked for.
 */
const TESTS = 'ac_system_test_in ac_system_test_out gas_furnace_system_test_in gas_furnace_system_test_out';
/**
 * Spread into projects together with zephlon_evacuation_completed where the quick tests are not
 * the subject. Otherwise "quick tests" would stand in each line of such a table.
 */
const quickTests = { duct_test_return_leakage_completed: true, leak_test_completed: true };

/**
 * A project's type, what else it says, and what its template holds. Then the answers, all given: which one is missing |
 * what is open without it, pages with their open sections behind ">" | "complete" if the project is so all the same.
 */
const PROJECTS: [type: string, also: ProjectRecord, template: () => TemplateEntry, answers: string][] = [
  [
    'Vuvaziz Azuvozuv - HES',
    {},
    () => ({
      project: section('project'),
      project_notes: section('project_notes'),
      job_site: page('customer_information building_information utility_information'),
      equipment_information: page(`${EQUIPMENT} title_24_information installation_information`),
      precheck_tasks: page('system_profile duct_test_return_leakage ac_system_test_in'),
      measurements: section('measurements'),
      tasks: page(`system_profile duct_test duct_test_return_leakage ${TESTS} corrective_actions`),
      review: { ...section('review'), ...page('verification report customer_review') },
    }),
    `
project_submitted | project
project_notes_submitted | project_notes
customer_information_submitted | job_site > customer_information
building_information_submitted | job_site > building_information
utility_information_submitted | job_site > utility_information
system_information_submitted | equipment_information > system_information
system_profile_submitted | equipment_information > system_profile, precheck_tasks > system_profile, tasks > system_profile
current_condition_submitted | equipment_information > current_condition
electrical_information_submitted | equipment_information > electrical_information
title_24_information_submitted | equipment_information > title_24_information
installation_information_submitted | equipment_information > installation_information
duct_test_return_leakage_completed | precheck_tasks > duct_test_return_leakage, tasks > duct_test_return_leakage, quick tests
ac_system_test_in_completed | precheck_tasks > ac_system_test_in, tasks > ac_system_test_in
measurements_completed | measurements
duct_test_submitted | tasks > duct_test
ac_system_test_out_completed | tasks > ac_system_test_out
gas_furnace_system_test_in_completed | tasks > gas_furnace_system_test_in
gas_furnace_system_test_out_completed | tasks > gas_furnace_system_test_out
corrective_actions_submitted | tasks > corrective_actions
sarnell_verification_completed | review (done) > verification | complete
sarnell_report_completed | review (done) > report | complete
customer_review_submitted | review (done) > customer_review | complete
review_submitted | review
zephlon_evacuation_skipped | quick tests | complete
leak_test_completed | quick tests | complete`,
  ],
  [
    'VUZO IEMF',
    { ...quickTests, zephlon_evacuation_completed: true, test_type: 'Gas Furnace' },
    () => ({ tasks: page(TESTS) }),
    `
gas_furnace_system_test_in_completed | tasks > gas_furnace_system_test_in
gas_furnace_system_test_out_completed | tasks > gas_furnace_system_test_out`,
  ],
  [
    'VUZO IEMF',
    { ...quickTests, zephlon_evacuation_completed: true, test_type: 'Dual-Fuel HP' },
    () => ({ tasks: page(TESTS) }),
    `
ac_system_test_in_completed | tasks > ac_system_test_in
ac_system_test_out_completed | tasks > ac_system_test_out`,
  ],
  [
    'Brandvik - Upflow Split',
    {},
    () => ({
      cooling_measurements: section('a'),
      heating_measurements: section('b'),
      photo_documentation: section('c'),
    }),
    `
skip_cooling | cooling_measurements
heating_measurements_completed | heating_measurements
photo_documentation_submitted | photo_documentation
duct_test_return_leakage_completed | quick tests | complete
zephlon_evacuation_completed | quick tests | complete
leak_test_skipped | quick tests | complete`,
  ],
  [
    'Brandvik - Gas Package Unit',
    { ...quickTests, zephlon_evacuation_completed: true },
    () => ({ cooling_measurements: section('a'), heating_measurements: section('b') }),
    `
cooling_measurements_completed | cooling_measurements
skip_heating | heating_measurements`,
  ],
  [
    'Sarnell',
    { leak_test_completed: true, zephlon_evacuation_completed: true, sarnell: { require_retrofit: true } },
    () => ({
      precheck_tasks: page('system_profile', 'projects.sarnell'),
      tasks: page('system_profile refrigerant_charge', 'projects.sarnell'),
      baseline: page('profile baseline_charge baseline_airflow', 'projects.sarnell'),
      recover: section('recover', 'projects.sarnell'),
      retrofit: page('controls driers_seals', 'projects.sarnell'),
      tests: page('leak_check evacuate', 'projects.sarnell'),
      charge: section('charge', 'projects.sarnell'),
      label: section('label', 'projects.sarnell'),
    }),
    `
sarnell.system_profile_submitted | precheck_tasks > system_profile, tasks > system_profile
sarnell.refrigerant_charge_submitted | tasks (done) > refrigerant_charge | complete
sarnell_leak_test_completed | tasks
sarnell_evacuation_completed | tasks
duct_test_return_leakage_completed | tasks, quick tests
ac_system_test_out_completed | tasks
sarnell.profile_submitted | baseline > profile
sarnell.baselined | baseline > baseline_charge
sarnell.baseline_airflow_submitted | baseline > baseline_airflow
sarnell.recover_submitted | recover
sarnell.controls_submitted | retrofit > controls
sarnell.driers_seals_submitted | retrofit > driers_seals
sarnell.leak_check_submitted | tests > leak_check | complete
sarnell.evacuate_submitted | tests > evacuate | complete
sarnell.charge_submitted | charge
sarnell.label_submitted | label`,
  ],
  [
    'Sarnell',
    { ...quickTests, zephlon_evacuation_completed: true, sarnell: { require_retrofit: false } },
    () => ({
      retrofit: page('controls driers_seals', 'projects.sarnell'),
      label: section('label', 'projects.sarnell'),
    }),
    `
sarnell.label_submitted | label`,
  ],
];

function openParts(template: TemplateEntry): string[] {
  return Object.keys(template).flatMap((name) => {
    const entry = childOf(template, name);
    // Compares with false itself, so a marker field, which has no complete flag, is not taken for
    // an open section.
    const sections = Object.keys(entry ?? {}).filter((key) => childOf(entry, key)?.complete === false);
    // Passes over values that are no records, such as the template's own complete flag, and parts
    // that are done throughout.
    if (!entry || (entry.complete && !sections.length)) return [];
    // A finished page can still have an open section: review without its report reads "review
    // (done) > report". An unfinished one with no open section gives its bare name, as "tasks"
    // does for Sarnell without sarnell_leak_test_completed.
    return [`${name}${entry.complete ? ' (done)' : ''}${sections.length ? ` > ${sections.join(', ')}` : ''}`];
  });
}

// The title shows the type and the further answers, which tells rows of the same type apart.
it.each(PROJECTS)(
  'of %s with %o, each missing answer leaves its own parts open',
  (type, also, makeTemplate, answers) => {
    // Trimming removes the line break after the opening backtick, which would otherwise count as
    // an answer with an empty name.
    const expected = answers.trim().split('\n');
    const names = expected.map((line) => line.split(' | ')[0]);
    const judged = names.map((missing) => {
      // A deep copy, because a path such as "projects.sarnell.label_submitted" leads into a nested
      // object that a plain spread would share with the table. The type is set last and so wins
      // over the copied answers.
      const projects: ProjectRecord = { ...structuredClone(also), specialProjectType: type };
      // The missing answer is written as false, not left out. In the round for skip_cooling, that
      // one is false while heating_measurements_completed and the others are true, which leaves
      // cooling_measurements open.
      for (const name of names) writeAt({ projects }, `projects.${name}`, name !== missing);
      // Made anew for each answer, since validateProject changes the complete flags that openParts
      // reads.
      const template = makeTemplate();
      // Sites and equipment can stay empty: the sections built here map to projects or
      // projects.sarnell.
      validateProject(template, { projects, sites: {}, equipment: {}, active: {} });
      // Has to come after validateProject, which settles quick_tests_completed on the project. The
      // quick tests are put last, as in "tasks, quick tests".
      const open = [...openParts(template), ...(projects.quick_tests_completed ? [] : ['quick tests'])];
      // The third column appears only for a complete project: "leak_test_completed | quick tests |
      // complete" says that the open quick tests do not hold it up.
      return [missing, open.join(', '), ...(template.complete ? ['complete'] : [])].join(' | ');
    });
    // Compares the whole list in the table's order, so one failure shows every line that differs.
    expect(judged).toEqual(expected);
  },
);

/*
 * Checks the project templates against filled-in records, one project type at a time. Records are
 * built with an answer in the fields that the forms show, a freshly parsed template is run through
 * validateProject, and the tree's complete flag is the result. A walk over the same template lists
 * its required answers, so that each can be left out in turn. The remaining cases change a
 * finished project before judging it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { PROJECT_TYPES, projectKind, type ProjectType } from '../global-vars/project-types';
import { isRecord, type ProjectRecord } from '../global-vars/records';
import { COOLING_FIELDS, finishedWork, shownFields } from './shown-fields.fixture';
import type { TemplateEntry } from './template-tree';
import { validateProject } from './validate-project';

type Fields = Record<string, unknown>;

/**
 * Parsed anew on each call, because validateProject writes its result into the tree and one case
 * would otherwise pass its marks to the next.
 */
const templateOf = (type: ProjectType): TemplateEntry =>
  JSON.parse(
    readFileSync(join(import.meta.dirname, '../../assets/project_templates', projectKind(type)!.template), 'utf8'),
  );

const SARNELL_ANSWERS = [
  'system_type',
  'nominal_tonnage',
  'metering_device',
  'seer',
  'heating_type',
  'refrigerant',
  'nameplate_charge',
  'recovered_charge',
  'starting_charge',
  'dryer_photo',
  'label_photo',
];
const SARNELL_MARKS = [
  'profile_submitted',
  'baselined',
  'baseline_airflow_submitted',
  'recover_submitted',
  'controls_submitted',
  'driers_seals_submitted',
  'require_retrofit',
  'charge_submitted',
  'label_submitted',
];

/** Values of the kinds that forms store. */
const ANSWERS: Fields = {
  'equipment.refrigerant': { name: 'R410A', hex: '#d68ca1' },
  duct_test: true,
  test_type: 'AC w/ Propane',
  tested_cfm: 30,
};

/** A project whose forms have all been filled in, but for one answer. */
function finished(type: ProjectType, without?: string) {
  const records = { projects: { specialProjectType: type, name: 'Job' } as ProjectRecord, sites: {}, equipment: {} };
  Object.assign(records.projects, finishedWork(type));
  // The spread comes last, so a 'projects.sarnell' list from shownFields would replace
  // SARNELL_ANSWERS, not add to it.
  const shown = type === 'Sarnell' ? { 'projects.sarnell': SARNELL_ANSWERS, ...shownFields(type) } : shownFields(type);
  for (const [place, fields] of Object.entries(shown)) {
    // Walks to the record and creates what is absent: "sites.customer" ends in a new customer
    // object inside sites.
    const record = place
      .split('.')
      .reduce<Fields>((parent, key) => (parent[key] ??= {}) as Fields, records as unknown as Fields);
    // The full path wins over the bare name, and 'x1' fills the rest: refrigerant is an object in
    // equipment, but 'x1' in projects.sarnell.
    for (const field of fields)
      if (`${place}.${field}` !== without) record[field] = ANSWERS[`${place}.${field}`] ?? ANSWERS[field] ?? 'x1';
  }
  if (type === 'Sarnell')
    for (const mark of SARNELL_MARKS) if (mark !== without) Object.assign(records.projects.sarnell!, { [mark]: true });
  return records;
}

function isComplete(type: ProjectType, records: ReturnType<typeof finished>): boolean {
  const tree = templateOf(type);
  validateProject(tree, records);
  return tree.complete === true;
}

/** The required answers of the pages that a project waits for, as "sites.customer.phone". */
function requiredAnswers(page: TemplateEntry): string[] {
  return Object.entries(page).flatMap(([key, part]) => {
    if (key === 'tests' || key === 'measurements' || !isRecord(part)) return [];
    // A part without a type is a page or section and is searched in turn. A field ends the walk:
    // phone with the mapping "sites.customer" gives "sites.customer.phone".
    if (!('type' in part)) return requiredAnswers(part);
    return part['required'] && 'value' in part && part['type'] !== 'toggle' ? [`${part['global_mapping']}.${key}`] : [];
  });
}

describe('The templates', () => {
  it.each(PROJECT_TYPES)(
    '%s: what its forms show completes the project, and each required answer is needed',
    (type) => {
      // Without this check, a type that can never be completed would pass the one below.
      expect(isComplete(type, finished(type))).toBe(true);
      const required = requiredAnswers(templateOf(type)).filter(
        // The partner's first readings are taken with its first test; its root has the project's name.
        (answer) => !/\.baseline_|^projects\.name$/.test(answer),
      );
      // An empty list would satisfy the last expectation without testing anything.
      expect(required.length).toBeGreaterThan(3);
      // Keeps the answers whose absence goes unnoticed, so a failure names them.
      expect(required.filter((answer) => isComplete(type, finished(type, answer)))).toEqual([]);
    },
  );

  it.each([
    ['Gas Furnace Test', {}],
    ['VUZO IEMF', { test_type: 'Gas Furnace' }],
    ['Brandvik - Upflow Gas Split', { cooling_measurements_completed: false, skip_cooling: true }],
  ] as const)('%s: a furnace without an air conditioner can be completed', (type, answers) => {
    const records = finished(type);
    // Assigned after the project is finished, so that these answers replace the ones already
    // there.
    Object.assign(records.projects, answers);
    for (const field of COOLING_FIELDS) delete (records.equipment as Fields)[field];
    expect(isComplete(type, records)).toBe(true);
  });

  it.each([
    ['REDozezu - Low Income', { performTuneUp: 'No', ac_system_test_in_completed: false }, true],
    ['REDozezu - Low Income', { performTuneUp: 'No', duct_test_return_leakage_completed: false }, true],
    ['REDozezu - Low Income', { performTuneUp: 'Yes', duct_test_return_leakage_completed: false }, false],
    ['Vuvaziz Azuvozuv - HES', { installation_detail: 'No Entry - Dogs', review_submitted: false }, true],
    ['Vuvaziz Azuvozuv - HES', { installation_detail: 'Installation Successful' }, false],
  ] as const)('%s with %o, not tested after the work, is complete: %s', (type, answers, complete) => {
    const records = finished(type);
    // The case's answers are spread over the missing test-out, which alone keeps the last row from
    // being complete.
    Object.assign(records.projects, { ac_system_test_out_completed: false, ...answers });
    expect(isComplete(type, records)).toBe(complete);
  });

  it('asks a system that only heats for nothing that its forms do not show', () => {
    const records = finished('DozidadUzede');
    for (const field of COOLING_FIELDS) delete (records.equipment as Fields)[field];
    // Shows that the missing fields do matter until system_type says otherwise.
    expect(isComplete('DozidadUzede', records)).toBe(false);
    Object.assign(records.equipment, { system_type: 'Heat Only' });
    expect(isComplete('DozidadUzede', records)).toBe(true);
  });

  it('asks a Title 24 project for a duct test only where one is to be made', () => {
    const records = finished('Title 24 - AOR');
    // Object.assign is shallow: the whole title24 object is replaced, and the earlier answers
    // inside it go too.
    Object.assign(records.projects, { title24: { project_information: { duct_test: false } }, title24_duct_test: {} });
    expect(isComplete('Title 24 - AOR', records)).toBe(true);
  });
});

import { isEnergyStarType } from '../../global-vars/project-types';
import { allFields, isRecord } from '../../global-vars/records';
import { isSet, type Loose } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import { initialTitle24, type Title24 } from '../state/title24';
import { jsonCopy } from '../../global-vars/copies';

export type Fields = Record<string, unknown>;

/** The record under that key, created empty when there is none. */
export const partOf = (parent: object, key: string): Fields => {
  const fields = allFields(parent);
  const child = fields[key];
  return isRecord(child) ? child : ((fields[key] = {}) as Fields);
};

const copyFields = (target: object, source: object, fields: readonly string[]): void => {
  for (const field of fields) Object.assign(target, { [field]: allFields(source)[field] });
};

const FROM_PROJECT = [
  'job_number',
  'job_date',
  'rater',
  'permit_number',
  'permit_date',
  'incentive_program',
  'duct_test',
  'refrigerant_charge',
  'airflow',
  'fan_watt',
];
const FROM_SITE = ['feet_served_by_system', 'jurisdiction', 'client_name', 'client_phone', 'owner', 'owner_phone'];

/** Takes what the Title 24 forms of a project, its site and its system hold into the engine. */
export function copyTitle24({ globalVars, title24 }: EngineState, projectKey: string): void {
  const project = globalVars.projects[projectKey];
  if (!project) return;
  const site = globalVars.siteOf(projectKey) ?? {};
  const system = partOf(partOf(globalVars.equipmentOf(projectKey) ?? {}, 'title24'), 'system_information');
  const ofSite = partOf(partOf(site, 'title24'), 'project_information');
  const ofProject = partOf(partOf(project, 'title24'), 'project_information');

  title24.system_information = jsonCopy(system) as Title24['system_information'];
  const information = title24.project_information;
  information.project_name = project.name;
  information.notes = project.notes;
  copyFields(information, site.location ?? {}, ['address', 'city', 'zip']);
  copyFields(information, ofSite, FROM_SITE);
  copyFields(information, ofProject, FROM_PROJECT);
}

const ENERGY_STAR_FROM_PROJECT = ['contractor_name', 'contractor_company', 'job_date', 'credentialed'];
const ENERGY_STAR_FROM_SITE = [
  'hvac_design_report_verified',
  'area_served',
  'area_served_other',
  'house_plan',
  'house_plan_design_type',
  'house_plan_group_design_number',
];

/** Takes the contractor from the active project, and the house from the site of the project that is given. */
export function copyEnergyStar({ globalVars, energystar }: EngineState, projectKey: string): void {
  const project = globalVars.projectOf();
  if (!project) return;
  const ofProject = partOf(partOf(project, 'energystar'), 'project_information');
  const block = globalVars.siteOf(projectKey)?.energystar;
  const ofSite = isRecord(block) && isRecord(block.project_information) ? block.project_information : {};
  copyFields(energystar.project_information, ofProject, ENERGY_STAR_FROM_PROJECT);
  copyFields(energystar.project_information, ofSite, ENERGY_STAR_FROM_SITE);
}

type Program = 'title24' | 'energystar';

/**
 * Whether the active project belongs to the program. Then it has forms of its own, which ask the same as the measuring
 * screen and are read by its tests and reports.
 */
const hasForms = ({ globalVars }: EngineState, program: Program): boolean =>
  program === 'title24' ? globalVars.projectIsT24() : isEnergyStarType(globalVars.projectOf()?.specialProjectType);

/** Takes over what has been answered in the project's own forms since. */
export function takeProjectAnswers(engine: EngineState): void {
  const { activeProject = '' } = engine.globalVars;
  if (hasForms(engine, 'title24')) copyTitle24(engine, activeProject);
  if (hasForms(engine, 'energystar')) copyEnergyStar(engine, activeProject);
}

/** Writes an answer of the measuring screen into the project's own form, too. */
export function answerForProject(engine: EngineState, program: Program, field: string, value: unknown): void {
  const project = engine.globalVars.projectOf();
  if (!project || !hasForms(engine, program)) return;
  const [ofProject, ofSite] =
    program === 'title24' ? [FROM_PROJECT, FROM_SITE] : [ENERGY_STAR_FROM_PROJECT, ENERGY_STAR_FROM_SITE];
  if (field === 'project_name') project.name = String(value ?? '');
  if (field === 'notes') project.notes = String(value ?? '');
  const record = ofProject.includes(field) ? project : ofSite.includes(field) ? engine.globalVars.siteOf() : undefined;
  if (!record) return;
  const form = partOf(partOf(record, program), 'project_information');
  // Its own form has a tick for each organization, which the report prints.
  if (field === 'credentialed')
    for (const one of [form[field], value])
      if (typeof one === 'string') form[`credentialed_${one.replace('-', '_')}`] = one === value;
  form[field] = value;
}

export const DUCT_TEST_FIELDS = Object.keys(initialTitle24().duct_test) as (keyof Title24['duct_test'])[];

const storedDuctTest = ({ globalVars }: EngineState): Fields | undefined => {
  const stored = globalVars.projectOf()?.title24_duct_test;
  return isRecord(stored) ? stored : undefined;
};

export function copyDuctTest(engine: EngineState): void {
  const stored = storedDuctTest(engine);
  if (!stored) return;
  for (const field of DUCT_TEST_FIELDS)
    if (isSet(stored[field])) engine.title24.duct_test[field] = stored[field] as Loose;
}

export function saveDuctTest(engine: EngineState): void {
  const stored = storedDuctTest(engine);
  if (!stored) return;
  copyFields(stored, engine.title24.duct_test, DUCT_TEST_FIELDS);
  void engine.globalVars.storeProjectStructure();
}

export function resetDuctTest({ title24 }: EngineState): void {
  Object.assign(title24.duct_test, {
    location: undefined,
    r_value: undefined,
    duct_test_type: undefined,
    tested_cfm: undefined,
    target_airflow: null,
    btu_per_hour: null,
    manual_override: false,
    pass_non_compliant: false,
    pass_by_smoke: false,
    leakage_rate: 15,
  });
}

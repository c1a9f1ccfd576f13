import type { WorkOnSystem } from './fields/project';
import { fieldsOf, PROJECT_FIELDS } from './owners';
import { isRecord, STAGING, type EquipmentRecord, type ProjectRecord, type StoredTest } from './records';
import { marksOf } from './storing/marks';
import type { RecordMaps } from './storing/stored-records';
import { filesOf, isOfProject, sendAnew } from './system-photos';

/*
 * A house may have two systems, which one project has one after the other. What was done to a system stands in the
 * project itself as long as it is the present one, and is set aside under its key when the next one comes.
 */

const REFRIGERANT = [
  'lbsAdjustment',
  'ozAdjustment',
  'guided_charge',
] as const satisfies readonly (keyof ProjectRecord)[];

const WORK = fieldsOf(PROJECT_FIELDS, 'system');

export const workOf = (project: ProjectRecord, fields: readonly (keyof ProjectRecord)[] = WORK): WorkOnSystem =>
  Object.fromEntries(fields.flatMap((field) => (field in project ? [[field, project[field]]] : [])));

/** Fields are emptied, not taken out: a field that is only missing here would stay on other phones. */
const emptied = (record: object): object => Object.fromEntries(Object.keys(record).map((field) => [field, null]));

/**
 * Parts of a project whose own fields are emptied, too: pages make an empty part where there is none, and other phones
 * would keep the previous system's fields in it.
 */
const FILLED_IN = [
  'sarnell',
  'title24_duct_test',
  'title24_system_information',
  'title24_test_results',
] as const satisfies readonly (typeof WORK)[number][];

/** What was done to one system is set aside, and what was done to the next one comes back. */
function exchange(project: ProjectRecord, work: WorkOnSystem, system: string, next: string): void {
  const isWorkedOn = Object.values(work).some((value) => value && marksOf({ value }));
  const again = project.work_on_systems?.[next];
  Object.assign(project, emptied(work), again);
  for (const field of FILLED_IN)
    if (isRecord(work[field])) Object.assign(project, { [field]: { ...emptied(work[field]), ...again?.[field] } });
  if (isWorkedOn || again)
    project.work_on_systems = {
      ...project.work_on_systems,
      ...(again && { [next]: null }),
      ...(isWorkedOn && { [system]: work }),
    };
}

/** In the quick tests only the refrigerant is one system's: the rest belongs to the whole visit. */
export const turnCharge = (project: ProjectRecord, system: string, next: string): void =>
  exchange(project, workOf(project, REFRIGERANT), system, next);

/**
 * Sets aside what was done to a project's system when the project turns to another one. A system that comes back has
 * all that was done to it again.
 */
export function turnWork(project: ProjectRecord, nextKey: string): void {
  const { equipmentKey = '', evacuation_upload, zephlon_evacuation_s3_id: id } = project;
  exchange(project, workOf(project), equipmentKey, nextKey);

  // The vacuum gauge's report on the present system may still be on its way to the cloud.
  const { [nextKey]: back, ...uploads } = project.evacuation_uploads ?? {};
  const upload = evacuation_upload ?? (id ? {} : undefined);
  if (!upload && !back) return;
  if (upload) uploads[equipmentKey] = id ? Object.assign(upload, { id }) : upload;
  Object.assign(project, {
    evacuation_uploads: uploads,
    evacuation_upload: back,
    zephlon_evacuation_s3_id: back?.id,
  });
}

type Records = Pick<RecordMaps, 'equipment' | 'projects'>;

/** Whether an energy-code duct test has a result. Its other fields may be filled in before, by a job or a page. */
const isTestOfDucts = (ducts: unknown): ducts is object => isRecord(ducts) && !!marksOf(ducts['tested_cfm']);

export interface TestedRecords {
  project?: ProjectRecord;
  equipment?: EquipmentRecord;
}

interface Tested {
  equipmentKey?: unknown;
  equipment?: unknown;
}

/** Whether a test names that system. Another phone may have another key for it, but the same number of the cloud. */
function isOfSystem({ equipment }: Pick<Records, 'equipment'>, test: Tested, system: string): boolean {
  const key = String(test.equipmentKey);
  const id = key in equipment ? undefined : (test.equipment as EquipmentRecord | undefined)?.cloud_id;
  return key === system || (!!id && String(equipment[system]?.cloud_id) === String(id));
}

/** Whether a saved test names that system. It names none as long as its system is the project's present one. */
export const isTestOf = (records: Pick<Records, 'equipment'>, { testInfo }: StoredTest, system: string): boolean =>
  !!testInfo?.['equipmentKey'] && isOfSystem(records, testInfo, system);

/**
 * What a saved test is about: its system, and its project with the work on that system. The project may have turned to
 * another system since. Not for the quick tests' earlier customers, whose records lie elsewhere (quick-tests.ts).
 */
export function aboutTest({ equipment, projects }: Records, projectKey: string, test: Tested = {}): TestedRecords {
  const project = projects[projectKey] as ProjectRecord | undefined;
  const present = project?.equipmentKey ?? '';
  const { equipmentKey: named = present } = test;
  if (!project || projectKey === STAGING || isOfSystem({ equipment }, { ...test, equipmentKey: named }, present))
    return { project, equipment: equipment[present] };
  const system = project.earlier_systems?.find((key) => isOfSystem({ equipment }, test, key)) ?? String(named);
  const others = { ...project };
  for (const field of WORK) delete others[field];
  return {
    project: { ...others, ...project.work_on_systems?.[system] },
    equipment: equipment[system] ?? (test.equipment as EquipmentRecord | undefined),
  };
}

export const isPhotographed = (system: EquipmentRecord | undefined, projectKey: string): boolean =>
  filesOf(system).some((file) => isOfProject(file, projectKey));

/** Fields of the partner firm's record that only work fills in. The others may come from the system's profile. */
const PARTNERS_WORK =
  /^(baselined|(nameplate|recovered)_charge|time_start|evacuation_pdf|.+_photo|(?!profile).+_submitted)$/;

export function isWork(done: WorkOnSystem): boolean {
  const { sarnell, title24_duct_test: ducts, ...others } = done;
  const { title24_system_information: _facts, title24_test_results: _verdicts, ...work } = others;
  const ofPartner = Object.entries(sarnell ?? {}).flatMap(([field, value]) =>
    PARTNERS_WORK.test(field) ? [value] : [],
  );
  return isTestOfDucts(ducts) || [...Object.values(work), ...ofPartner].some((value) => value && marksOf({ value }));
}

/** To be called before a project turns to another system: one that was tested or photographed for it is sent with it. */
export function noteSystem({ equipment, projects }: Records, projectKey: string): void {
  const project = projects[projectKey];
  const { earlier_systems = [], equipmentKey = '', tests = [], work_on_systems } = project;
  const isTested =
    isWork(work_on_systems?.[equipmentKey] ?? {}) || tests.some((test) => isTestOf({ equipment }, test, equipmentKey));
  if (isTested || isPhotographed(equipment[equipmentKey], projectKey))
    project.earlier_systems = [...new Set([...earlier_systems, equipmentKey])];
}

/** The systems that go along with a project beside its present one. Another company's, chosen by mistake, stays here. */
export const earlierSystems = ({ equipment }: Pick<Records, 'equipment'>, project: ProjectRecord = {}): string[] =>
  (project.earlier_systems ?? []).filter((key) => {
    const owner = equipment[key]?.company_id;
    return key !== project.equipmentKey && key in equipment && (!owner || String(owner) === String(project.company_id));
  });

/**
 * To be called before a project turns to another site. The cloud files photos and reports with their customer: for
 * another customer, they are sent again. `isWhole`: its earlier systems go there, too.
 */
export function sendFilesAnew(vars: RecordMaps, projectKey: string, nextSite: string, isWhole = true): void {
  const project = vars.projects[projectKey];
  const { equipmentKey = '', siteKey = '' } = project;
  const [before, next] = [siteKey, nextSite].map((key) => vars.sites[key]?.customer?.cloud_id);
  if (siteKey === nextSite || (next && String(next) === String(before))) return;
  for (const key of [...(isWhole ? earlierSystems(vars, project) : []), equipmentKey])
    if (vars.equipment[key]) sendAnew(vars.equipment[key], (file) => isOfProject(file, projectKey));
  project.evacuation_upload = project.zephlon_evacuation_s3_id = undefined;
  if (isWhole) project.evacuation_uploads = undefined;
}

import { isWork, noteSystem, turnCharge, turnWork, workOf } from '../../global-vars/earlier-systems';
import type { Evacuating } from '../../global-vars/fields/partner';
import { fieldsOf, PROJECT_FIELDS } from '../../global-vars/owners';
import { isArkansasType, isPartnerType, unitOf } from '../../global-vars/project-types';
import { countRecords } from '../../global-vars/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import {
  allFields,
  isRecord,
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
} from '../../global-vars/records';
import { areSame, marksOf, type Marks } from '../../global-vars/storing/marks';
import { ASSUMED_TONNAGE, isUsualTonnage } from '../state/assumed-tonnage';
import { hasReadings } from '../state/capture';
import type { EngineGlobals } from '../state/collaborators';
import { copyOfSystem } from '../../global-vars/copies';
import { filesOf, isOfProject, isShared, movePhotos } from '../../global-vars/system-photos';
import type { RecordsState } from '../saved-tests/records-state';
import { isMeasured, isOfEarlierUnit } from '../completion/required-readings';

const isSerial = (field: string): boolean => field.endsWith('_serial');
const SERIALS = NAMEPLATES.filter(isSerial);
const MODELS = NAMEPLATES.filter((field) => !isSerial(field));

const textOf = (system: EquipmentRecord, field: string): string =>
  String(allFields(system)[field] ?? '')
    .trim()
    .toUpperCase();

/** Whether two systems agree in what both have of the fields; undefined when that is nothing. */
function agree(one: EquipmentRecord, other: EquipmentRecord, fields: readonly string[]): boolean | undefined {
  const shared = fields.filter((field) => textOf(one, field) && textOf(other, field));
  return shared.length ? shared.every((field) => textOf(one, field) === textOf(other, field)) : undefined;
}

const hasNameplate = (system: EquipmentRecord): boolean => NAMEPLATES.some((field) => textOf(system, field));

/** Systems are called "System 3" as long as nobody names them. */
const NO_NAME = /^(SYSTEM|EQUIPMENT) \d+$/;

const ownName = (system: EquipmentRecord): string => textOf(system, 'name').replace(NO_NAME, '');

/** Whether something tells a system from others. */
const isIdentified = (system: EquipmentRecord): boolean => hasNameplate(system) || !!ownName(system);

/** Tons; 0 until somebody has chosen them. */
const chosenTons = ({ tonnage_nominal: tons }: EquipmentRecord): number =>
  isUsualTonnage(tons) ? 0 : Number(tons) || 0;

const USUAL_REFRIGERANT = defaultEquipment().refrigerant?.name;

/** Another tonnage, or another refrigerant than it was tested with. The usual one may only not have been named yet. */
function isOfOtherKind(before: EquipmentRecord, next: EquipmentRecord, isTested: boolean): boolean {
  const [tons, nextTons] = [chosenTons(before), Number(next.tonnage_nominal)];
  const [gas, nextGas] = [before, next].map(({ refrigerant }) => refrigerant?.name);
  const isNamed = isTested || gas !== USUAL_REFRIGERANT;
  return (
    (tons > 0 && nextTons > ASSUMED_TONNAGE && tons !== nextTons) || (isNamed && !!gas && !!nextGas && gas !== nextGas)
  );
}

/** Of a system without a nameplate the record may just have been found, or is about to be written. */
function isOther(before: EquipmentRecord, next: EquipmentRecord, isTested: boolean): boolean {
  const sameSerial = agree(before, next, SERIALS);
  if (sameSerial !== undefined) return !sameSerial;
  const sameModel = agree(before, next, MODELS);
  if (sameModel === false || isOfOtherKind(before, next, isTested)) return true;
  if (sameModel) return false;
  const [name, nextName] = [ownName(before), ownName(next)];
  const isRenamed = !!name && !!nextName && name !== nextName;
  return isRenamed || hasNameplate(before) || (isTested && !isIdentified(next));
}

type Records = Pick<EngineGlobals, 'equipment' | 'projects'>;

const isTested = ({ projects }: Records, projectKey: string): boolean => {
  const project = projects[projectKey];
  return projectKey !== STAGING && !!project?.tests?.some((test) => !isOfEarlierUnit(project, test));
};

/** The project has left that unit for another one. Earlier versions have only noted what had been done to it. */
function isLeft({ equipment, projects }: Records, projectKey: string, unit: EquipmentRecord): boolean {
  const { other_units = [], tests = [], work_on_systems = {} } = projects[projectKey] ?? {};
  const tested = tests.map(({ testInfo }) => (isRecord(testInfo) ? String(testInfo['equipmentKey']) : ''));
  const workedOn = Object.keys(work_on_systems).filter((key) => isWork(work_on_systems[key] ?? {}));
  return [...other_units, ...tested, ...workedOn].some((key) => equipment[key] === unit);
}

/** What was done, tested and submitted for the present unit; undefined when that is nothing. */
function marksOfUnit(project: ProjectRecord): Marks | undefined {
  const { tests = [], return_duct_leakage_test: ducts } = project;
  const taken = [...tests, ...(isRecord(ducts) ? [ducts] : [])].map(({ timestamp_created }) => timestamp_created);
  const work = { ...workOf(project), return_duct_leakage_test: undefined };
  return marksOf({ work, tests: taken, forms: submittedForms(project) });
}

/** Whether nothing but photos was added since a project has another record of the same unit. */
export const isUntouched = (project: ProjectRecord): boolean =>
  areSame(project.record_before?.marks as Marks, marksOfUnit(project));

/** The record whose work, tests or photos have gone along to the present one. */
export const givenBy = ({ record_before: before }: ProjectRecord): string | undefined =>
  before?.marks || before?.photos?.length ? before.system : undefined;

/** A better record was chosen by mistake, and nothing has been done since: all goes back with the one before. */
const isTakenBack = ({ equipment, projects }: Records, projectKey: string, next: EquipmentRecord): boolean => {
  const before = givenBy(projects[projectKey]);
  return !!before && equipment[before] === next && isUntouched(projects[projectKey]);
};

/** The other photos in its record are of the house and the visit. */
const OF_MACHINE = /^photo_(pre_)?(condenser|air_handler|evaporator)/;

/** Whether anything was entered of a project's system. Until then it is no unit yet: what was done is the next one's. */
export function isEntered(records: Records, projectKey: string): boolean {
  const project = records.projects[projectKey] ?? {};
  const { specialProjectType: type } = project;
  const system = records.equipment[project.equipmentKey ?? ''] ?? {};
  const { refrigerant } = system;
  const isUsual = refrigerant?.name === 'R22' && (isArkansasType(type) || isPartnerType(type));
  return (
    isIdentified(system) ||
    chosenTons(system) > 0 ||
    (!!refrigerant && refrigerant.name !== USUAL_REFRIGERANT && !isUsual) ||
    submittedForms(project).length > 0 ||
    Object.keys(system).some((field) => OF_MACHINE.test(field) && textOf(system, field))
  );
}

/** Whether a project that turns to another record has another unit. */
export function isAnotherUnit(records: Records, projectKey: string, next: EquipmentRecord): boolean {
  const before = records.equipment[records.projects[projectKey]?.equipmentKey ?? ''];
  if (!before || before === next || isTakenBack(records, projectKey, next)) return false;
  if (projectKey !== STAGING && isLeft(records, projectKey, next)) return true;
  const tested = isTested(records, projectKey);
  const isAdded = !next.name && !hasNameplate(next);
  return isEntered(records, projectKey) ? isOther(before, next, tested) : tested && isAdded;
}

/** The same, when the one before has been measured. */
export function isOtherUnit(engine: RecordsState, projectKey: string, next: EquipmentRecord): boolean {
  const { globalVars, inHand } = engine;
  const isRead = [engine, ...(inHand?.aside.values() ?? [])].some(
    (test) => hasReadings(test) || isMeasured('furnace', { data: test.data_heating, targets: {} }),
  );
  const isOfUse = isTested(globalVars, projectKey) || (projectKey === globalVars.activeProject && isRead);
  return isOfUse && isAnotherUnit(globalVars, projectKey, next);
}

const FORMS: readonly string[] = fieldsOf(PROJECT_FIELDS, 'form');

const submittedForms = (project: ProjectRecord): string[] =>
  Object.keys(project).filter((field) => FORMS.includes(field) && allFields(project)[field]);

/** What was submitted about one system says nothing of the next one; a system that comes back has its marks again. */
function keepForms(project: ProjectRecord, nextKey: string): void {
  const marks = allFields(project);
  const submitted = submittedForms(project);
  const { [nextKey]: again = [], ...others } = project.forms_of_systems ?? {};
  for (const mark of submitted) marks[mark] = false;
  for (const mark of again) marks[mark] = true;
  if (submitted.length || again.length)
    project.forms_of_systems = { ...others, [project.equipmentKey ?? '']: submitted };
}

interface Evacuated extends Records {
  evacuating?: readonly Evacuating[];
}

/** A unit that is left for another one is noted, and keeps its tests; one that comes back has its tests again. */
export function keepTests(records: Evacuated, projectKey: string, nextKey: string, isOther = true): void {
  const { equipment, evacuating, projects } = records;
  const project = projects[projectKey] ?? {};
  const { equipmentKey = '', other_units = [], tests = [] } = project;
  if (isOther) project.other_units = [...new Set([...other_units, equipmentKey])];
  // The vacuum gauge stays at the same unit, which has a better record now.
  else
    records.evacuating = evacuating?.map((one) =>
      one.project === projectKey && one.system === equipmentKey ? { ...one, system: nextKey } : one,
    );
  const { benchmarks: _benchmarks, ...unit } = copyOfSystem(equipment[equipmentKey] ?? {});
  for (const test of tests) {
    const { testInfo } = test;
    if (!isRecord(testInfo)) continue;
    if (testInfo['equipmentKey'] === nextKey) {
      delete testInfo['equipmentKey'];
      delete testInfo['equipment'];
    } else if (isOther && !isOfEarlierUnit(project, test)) Object.assign(testInfo, { equipmentKey, equipment: unit });
  }
}

/**
 * What was photographed before a system was identified is the next one's, and returns with all else. To be called
 * when a project turns to another record of the same unit; gives the photos' files. `isTold`: another phone has chosen it.
 */
export function takePhotosAlong(
  records: Records,
  projectKey: string,
  next: EquipmentRecord,
  isTold = false,
): unknown[] {
  const { equipmentKey = '', record_before: before, specialProjectType: type } = records.projects[projectKey];
  const system = records.equipment[equipmentKey];
  if (isTakenBack(records, projectKey, next)) return movePhotos(system, next, before?.photos ?? [], true);
  // As its template begins a record without photos.
  if (!next.photos && unitOf(type)?.isPackage) next.system_type = 'Package';
  const files = filesOf(system).filter((file) => isOfProject(file, projectKey) && !(isTold && isShared(system, file)));
  return movePhotos(system, next, [...new Set(files)], false);
}

/** The quick tests work with copies of the saved systems: a unit that comes back is known by its serial number. */
const numberOf = ({ equipment }: Records, key: string): string =>
  SERIALS.map((field) => textOf(equipment[key] ?? {}, field)).find(Boolean) ?? key;

/** A project turns to another record, of another unit or only a better one of the same. */
export function keepTestedUnit(
  records: Evacuated,
  projectKey: string,
  nextKey: string,
  isOther = true,
  next = records.equipment[nextKey],
): void {
  const project = records.projects[projectKey];
  const { equipmentKey = '' } = project ?? {};
  if (!records.equipment[equipmentKey] || equipmentKey === nextKey) return;
  if (projectKey === STAGING) {
    // They keep the tests of each system anyway.
    if (isOther) turnCharge(project, numberOf(records, equipmentKey), numberOf(records, nextKey));
    return;
  }
  const isKnown = isOther && isEntered(records, projectKey);
  const marks = isOther ? undefined : marksOfUnit(project);
  const photos = isOther ? [] : takePhotosAlong(records, projectKey, next);
  project.record_before = isOther ? undefined : { system: equipmentKey, marks, photos };
  if (isOther || project.forms_of_systems?.[nextKey]) keepForms(project, nextKey);
  if (isOther || project.work_on_systems?.[nextKey]) turnWork(project, nextKey);
  keepTests(records, projectKey, nextKey, isOther);
  noteSystem(records, projectKey);
  // Lists pass over a nameless one, which could not come back.
  if (isKnown || marks || photos.length || project.earlier_systems?.includes(equipmentKey))
    records.equipment[equipmentKey].name ||= `System ${countRecords(records.equipment)}`;
}

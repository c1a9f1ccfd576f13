import { isTestOf, isWork, noteSystem, turnCharge, turnWork, workOf } from '../../global-vars/earlier-systems';
import type { Evacuating } from '../../global-vars/fields/partner';
import { fieldsOf, PROJECT_FIELDS } from '../../global-vars/owners';
import { unitOf } from '../../global-vars/project-types';
import { countRecords } from '../../global-vars/quick-tests/quick-tests';
import {
  allFields,
  isRecord,
  NAMEPLATES,
  SERIALS,
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
  type StoredTest,
} from '../../global-vars/records';
import type { EngineGlobals } from '../state/collaborators';
import { copyOfSystem } from '../../global-vars/copies';
import { isShared, movePhotos, photosBy } from '../../global-vars/system-photos';
import { isOfEarlierUnit } from '../completion/required-readings';
import { isUsualTonnage } from '../state/assumed-tonnage';

/*
 * A project turns to another system record because it has another unit, or because that is a better record of the same
 * unit: only the technician knows. What was done stays with the previous unit, or goes along to the better record.
 */

type Records = Pick<EngineGlobals, 'equipment' | 'projects'>;
export type Unit = readonly [key: string, record: EquipmentRecord];

/** Systems are called "System 3" as long as nobody names them. */
const NO_NAME = /^(system|equipment) \d+$/i;

export const hasName = ({ name = '' }: EquipmentRecord): boolean => !!name.trim() && !NO_NAME.test(name.trim());

/** Whether a record says which system it is. */
export const isIdentified = (system: EquipmentRecord = {}): boolean =>
  hasName(system) || NAMEPLATES.some((field) => system[field]);

const TELLING = [...SERIALS, 'name', 'condenser_model', 'ah_model', 'condenser_make'] as const;
type Telling = (typeof TELLING)[number];

/**
 * The text by which a field tells which system it is, if it does: "System 3" names none, and "N/A" or "000" stands on
 * many.
 */
function saidBy(system: EquipmentRecord, field: Telling): string {
  const text = String(system[field] ?? '')
    .trim()
    .toUpperCase();
  return (field.endsWith('_serial') ? /[1-9]/.test(text) : !NO_NAME.test(text)) ? text : '';
}

/** Whether two records say the same in the first of these fields that both fill in; undefined where there is none. */
function agreeIn(fields: readonly Telling[], ...systems: [EquipmentRecord, EquipmentRecord]): boolean | undefined {
  const common = fields
    .map((field) => systems.map((system) => saidBy(system, field)))
    .find((both) => both.every(Boolean));
  return common && common[0] === common[1];
}

export const namesSame = (one: EquipmentRecord, other: EquipmentRecord): boolean => !!agreeIn(TELLING, one, other);

/** Two records with the same serial number are of one unit. Two units may share a name. */
export const hasSameSerial = (one: EquipmentRecord, other: EquipmentRecord): boolean => !!agreeIn(SERIALS, one, other);

/** Tons, once somebody has chosen them; else 0. */
export const sizeOf = ({ tonnage_nominal: tons = '' }: EquipmentRecord): number =>
  isUsualTonnage(tons) ? 0 : Number(tons);

export function nameOthers(one: EquipmentRecord, other: EquipmentRecord): boolean {
  const [size, otherSize] = [one, other].map(sizeOf);
  return !(agreeIn([...SERIALS, 'name'], one, other) ?? (!size || !otherSize || size === otherSize));
}

/** What a project has of one of its systems. */
export interface Done {
  tests: number;
  photos: number;
  isWorkedOn: boolean;
}

/** What a project has of the system under that key; undefined when that is nothing. */
export function doneWith({ equipment, projects }: Records, projectKey: string, key: string): Done | undefined {
  const project = projects[projectKey] ?? {};
  const isPresent = project.equipmentKey === key;
  const isOfUnit = isPresent
    ? (test: StoredTest) => !isOfEarlierUnit(project, test)
    : (test: StoredTest) => isTestOf({ equipment }, test, key);
  const tests = (project.tests ?? []).filter(isOfUnit).length;
  const photos = photosBy(projectKey, equipment[key]).length;
  const isWorkedOn = isWork((isPresent ? workOf(project) : project.work_on_systems?.[key]) ?? {});
  return tests || photos || isWorkedOn ? { tests, photos, isWorkedOn } : undefined;
}

const idsOf = ([key, { cloud_id }]: Unit): string[] => [key, ...(cloud_id ? [String(cloud_id)] : [])];

/** The key of the record that has what was done with that one: its own, or that of a better one of the same unit. */
export const heirOf = ({ records_left: heirs = {} }: ProjectRecord, unit: Unit): string =>
  idsOf(unit).flatMap((name) => heirs[name] ?? [])[0] ?? unit[0];

/**
 * Notes which record has the work that was done with the one before, so that all phones of a team come to the same
 * result.
 */
function noteLeft(project: ProjectRecord, before: Unit, next: Unit, isOther: boolean): void {
  const { records_left: heirs = {} } = project;
  const [[key], [nextKey]] = [before, next];
  const followers = Object.keys(heirs).filter((name) => heirs[name] === key);
  const names = isOther ? [] : [...followers, ...idsOf(before)];
  // A record that was replaced before, and is chosen again, stands for itself.
  names.push(...idsOf(next).filter((name) => name in heirs));
  project.records_left = { ...heirs, [key]: key, ...Object.fromEntries(names.map((name) => [name, nextKey])) };
}

const FORMS: readonly string[] = fieldsOf(PROJECT_FIELDS, 'form');

const submittedForms = (project: ProjectRecord): string[] =>
  Object.keys(project).filter((field) => FORMS.includes(field) && allFields(project)[field]);

/** What was submitted about one system says nothing of the next one; a system that comes back has its marks again. */
export function keepForms(project: ProjectRecord, nextKey: string): void {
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

/**
 * A unit that is left for another one keeps its tests, and one that comes back has its tests again. `before`: the unit
 * that the tests belong to, if that is not the project's present record.
 */
export function keepTests(
  records: Evacuated,
  projectKey: string,
  nextKey: string,
  isOther: boolean,
  before?: Unit,
): void {
  const { evacuating, projects } = records;
  const project = projects[projectKey] ?? {};
  const { equipmentKey: present = '', tests = [] } = project;
  const [equipmentKey, record] = before ?? [present, records.equipment[present] ?? {}];
  // The vacuum gauge stays at the same unit, which has a better record now.
  if (!isOther)
    records.evacuating = evacuating?.map((one) =>
      one.project === projectKey && one.system === present ? { ...one, system: nextKey } : one,
    );
  const { benchmarks: _benchmarks, ...equipment } = copyOfSystem(record);
  for (const test of tests) {
    const { testInfo } = test;
    if (!isRecord(testInfo)) continue;
    if (isTestOf(records, test, nextKey)) {
      delete testInfo['equipmentKey'];
      delete testInfo['equipment'];
    } else if (isOther && !isOfEarlierUnit(project, test)) Object.assign(testInfo, { equipmentKey, equipment });
  }
}

/**
 * Photos go along to a better record of the same unit. `isTold`: a colleague has chosen that record, and his phone
 * takes care of the photos that the cloud has.
 */
export function takePhotosAlong(records: Records, projectKey: string, next: EquipmentRecord, isTold = false): void {
  const { equipmentKey = '', specialProjectType: type } = records.projects[projectKey];
  const system = records.equipment[equipmentKey];
  // As its template begins a record without photos.
  if (!next.photos && unitOf(type)?.isPackage) next.system_type = 'Package';
  const files = photosBy(projectKey, system).filter((file) => !(isTold && isShared(system, file)));
  movePhotos(system, next, files);
}

/**
 * The quick tests work with copies of the saved systems, so a unit that comes back is known by its serial number, or by
 * its name.
 */
function labelOf({ equipment }: Pick<Records, 'equipment'>, key: string): string {
  const system = equipment[key] ?? {};
  const serial = SERIALS.map((field) => saidBy(system, field)).find(Boolean);
  return (serial ?? (system.name?.trim() || key)).toUpperCase();
}

/** To be called before a project turns to another record: that of another unit, or else a better one of the same. */
export function keepTestedUnit(
  records: Evacuated,
  projectKey: string,
  nextKey: string,
  isOther = true,
  next = records.equipment[nextKey],
): void {
  const project = records.projects[projectKey];
  const { equipmentKey = '' } = project ?? {};
  const system = records.equipment[equipmentKey];
  if (!system || equipmentKey === nextKey) return;
  if (projectKey === STAGING) {
    // The quick tests keep the tests of each system anyway.
    if (isOther) turnCharge(project, labelOf(records, equipmentKey), labelOf(records, nextKey));
    return;
  }
  const isUsed = isIdentified(system) || !!doneWith(records, projectKey, equipmentKey);
  noteLeft(project, [equipmentKey, system], [nextKey, next ?? {}], isOther);
  if (isOther) {
    keepForms(project, nextKey);
    turnWork(project, nextKey);
  } else takePhotosAlong(records, projectKey, next);
  keepTests(records, projectKey, nextKey, isOther);
  noteSystem(records, projectKey);
  // Lists leave out a system without a name or a nameplate, so that it could not be chosen again.
  if (isUsed) system.name ||= `System ${countRecords(records.equipment)}`;
}

import { restoreDefaultTargets } from './record-defaults';
import { benchmarkOf, NAMEPLATES, type EquipmentRecord } from './records';
import { isNote } from './storing/content';

/** Records also come from the cloud and from links; these keys would reach the prototype of whatever receives them. */
const UNSAFE_KEYS: readonly string[] = ['__proto__', 'constructor', 'prototype'];

/** Earlier reports have left pictures in the records. Each goes to the cloud once, as a file, and not with its record. */
export const withoutPictures = (key: string, value: unknown): unknown => (key === 'base64' ? undefined : value);

/** A deep copy as storing and reading back would give it: keys that are not set are absent. */
export function jsonCopy<T>(value: T, replacer?: (key: string, value: unknown) => unknown): T {
  const text = JSON.stringify(value, replacer) as string | undefined;
  return text === undefined
    ? value
    : (JSON.parse(text, (key, part: unknown) => (UNSAFE_KEYS.includes(key) ? undefined : part)) as T);
}

/** Writes every key of the source over the target, and gives the target back. */
export function extend<T extends object>(target: T, source: object): T {
  for (const [key, value] of Object.entries(source))
    if (!UNSAFE_KEYS.includes(key)) Object.assign(target, { [key]: value });
  return target;
}

/** Photos, and those that the cloud still has elsewhere: they belong to the phone and the project that took them. */
export const isOfPhotos = (field: string): boolean => /^photo(s$|s_misfiled$|_)/.test(field);

/** A system's copy for another project, without photos. */
export const copyOfSystem = (system: EquipmentRecord): EquipmentRecord =>
  Object.fromEntries(Object.entries(jsonCopy(system)).filter(([field]) => !isOfPhotos(field) && field !== 'parted'));

/** Fields that identify a single system, also for the cloud, and those that say what was found out about it. */
const IDENTITY_AND_FINDINGS =
  /^(cloud_id|record_key|photos_(sent|deleted)|.*serial|serial_number|system_barcode|equipment(_reference)?_id|latitude|longitude|siteKey|projectKey|projectList|projectName|benchmarks|efficiency_loss|percent|.*_current_condition|(voltage|amperage)_l\d.*_strip)$/;

/** Another system with the same profile. It has not been measured yet, so that the usual targets hold. */
export function anotherLike(system: EquipmentRecord): EquipmentRecord {
  const copy = copyOfSystem(system);
  if (benchmarkOf(copy)) {
    restoreDefaultTargets(copy);
    delete copy.seerType;
  }
  return Object.fromEntries(Object.entries(copy).filter(([field]) => !IDENTITY_AND_FINDINGS.test(field)));
}

/** Fields that no second record of a system takes over, besides its nameplate: where it belongs, how it was scanned. */
const OF_ONE_RECORD =
  /^(photos_deleted|siteKey|projectKey|projectList|projectName|latitude|longitude|model|serial_number|system_barcode|ahri_certificate)$/;

/** Another record of the same system, whose nameplate is still to be read. */
export function renewed(system: EquipmentRecord): EquipmentRecord {
  const nameplates: readonly string[] = NAMEPLATES;
  const isOwn = (field: string): boolean => nameplates.includes(field) || isNote(field) || OF_ONE_RECORD.test(field);
  return Object.fromEntries(Object.entries(copyOfSystem(system)).filter(([field]) => !isOwn(field)));
}

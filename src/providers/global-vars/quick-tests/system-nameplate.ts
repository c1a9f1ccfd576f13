import { emptyOut, isNote } from '../storing/content';
import { allFields, isRecord, NAMEPLATES, type EquipmentRecord, type StoredTest } from '../records';

/*
 * A system is known by its nameplate. That stands in the system's record and once more in each of its quick tests, so
 * that a record over which another nameplate was typed can be reset.
 */

/** Fields that identify a single system. */
export const IDENTITY = [...NAMEPLATES, 'name', 'system_barcode', 'ahri_certificate'] as const;

export const hasNameplate = (system: EquipmentRecord): boolean => NAMEPLATES.some((field) => system[field]);

export const isOfOnePlate = (one: EquipmentRecord, other: EquipmentRecord): boolean =>
  NAMEPLATES.every((field) => (one[field] || '') === (other[field] || ''));

export function nameplateOfTests(tests: readonly StoredTest[]): EquipmentRecord | undefined {
  // A duct test holds nothing about the system.
  const facts = tests.map(({ testInfo }) => testInfo?.['equipment']).findLast(isRecord);
  return facts as EquipmentRecord | undefined;
}

/** Removes a system's nameplate from a test, which repeats it beside its readings. */
export function forgetPlate({ testInfo = {} }: StoredTest, system: EquipmentRecord): void {
  for (const record of [testInfo, testInfo['equipment'] ?? {}].map(allFields))
    for (const field of IDENTITY) if (record[field] === system[field]) delete record[field];
}

/** Resets a system's record, over which another was typed, to `before`, or else to what its last test recorded. */
export function asBefore(
  system: EquipmentRecord,
  tests: readonly StoredTest[],
  before = nameplateOfTests(tests),
): EquipmentRecord {
  const entered = (record: object = {}) =>
    Object.entries(record).filter(
      ([field, value]) => typeof value !== 'object' && !/^photo_|^siteKey$/.test(field) && !isNote(field),
    );
  emptyOut(
    system,
    entered(system).map(([field]) => field),
  );
  return Object.assign(system, Object.fromEntries(entered(before)));
}

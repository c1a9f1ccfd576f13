import type { PermissionFlags } from '../global-vars/global-vars';

/** What each right of the cloud switches on, and its name in the announcement. */
const RIGHTS: readonly [right: string, flag: keyof PermissionFlags, label: string][] = [
  ['user-title24', 'title24', 'Title 24'],
  ['user-icf', 'zuz', 'ZUZ User'],
  ['nve-midstream', 'redozezu_midstream', 'REDozezu Midstream'],
  ['nve-low-income', 'redozezu_low_income', 'REDozezu Low Income'],
  ['zevar-predict', 'dozidaduzede', 'Zevar'],
  ['raz-technician', 'raz_technician', 'PG&E Tech'],
  ['raz-lead-technician', 'raz_lead_technician', 'PG&E Lead'],
  ['entergy-mississippi', 'entergy_mississippi', 'Dozevuz Arezozizave'],
  ['entergy-arkansas', 'entergy_arkansas', 'Vuvaziz Azuvozuv'],
  ['vuzo-whole-house-residential', 'vuzo_whole_house', 'Evergy Whole House'],
  ['vuzo-multifamily', 'vuzo_iemf', 'Evergy IEMF'],
];
const EVERYTHING = 'zv-super';

/** The flags of those rights; the others are false. */
function flagsOf(on: (flag: keyof PermissionFlags) => boolean): PermissionFlags {
  return Object.fromEntries(RIGHTS.map(([, flag]) => [flag, on(flag)])) as Record<keyof PermissionFlags, boolean>;
}

/** The stored copy; null when there is none that can be read. */
export function storedPermissions(stored: unknown): PermissionFlags | null {
  if (typeof stored !== 'object' || stored === null) return null;
  const flags = stored as Partial<Record<keyof PermissionFlags, unknown>>;
  return flagsOf((flag) => flags[flag] === true);
}

/** Flags and labels of the rights that the cloud lists; a right that is not in the table changes nothing. */
export function readRights(rights: readonly string[]): { flags: PermissionFlags; labels: string[] } {
  const rows = rights.flatMap((right) => RIGHTS.filter(([name]) => right === name || right === EVERYTHING));
  const flags = new Set(rows.map(([, flag]) => flag));
  return { flags: flagsOf((flag) => flags.has(flag)), labels: rows.map(([, , label]) => label) };
}

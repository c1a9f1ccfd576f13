import { RIGHT_ROWS, type PermissionFlags, type Right } from '../global-vars/rights';

const EVERYTHING = 'zv-super';

/** The flags of those rights; the others are false. */
const flagsOf = (isOn: (right: Right) => boolean): PermissionFlags =>
  Object.fromEntries(RIGHT_ROWS.map(([right]) => [right, isOn(right)]));

/** The stored copy; null when there is none that can be read. */
export function storedPermissions(stored: unknown): PermissionFlags | null {
  if (typeof stored !== 'object' || stored === null) return null;
  const flags = stored as Partial<Record<Right, unknown>>;
  return flagsOf((right) => flags[right] === true);
}

/** Flags and labels of the rights that the cloud lists; a right that is not in the table changes nothing. */
export function readRights(listed: readonly string[]): { flags: PermissionFlags; labels: string[] } {
  const rows = listed.flatMap((name) =>
    RIGHT_ROWS.filter(([, { inCloud }]) => name === inCloud || name === EVERYTHING),
  );
  const rights = new Set(rows.map(([right]) => right));
  return { flags: flagsOf((right) => rights.has(right)), labels: rows.map(([, { label }]) => label) };
}

import { SCALES, type DisplaySettings } from './unit-scales';

/** What an entry can be; each has the display kinds of the same name, followed by a number of decimals. */
export type EntryKind = keyof typeof SCALES;

/**
 * An entry in the user's units as a value in the engine's. Without a conversion, and when nothing was entered, it comes
 * back as it was given: a text stays text. An entry that should be converted but is no number gives no value.
 */
export function convertData<Entry extends number | string | null | undefined>(
  entry: Entry,
  kind: EntryKind,
  settings: DisplaySettings,
): Entry | number | undefined {
  const scale = Object.hasOwn(SCALES, kind) ? SCALES[kind](settings) : undefined;
  if (!scale || entry === null || entry === undefined || String(entry).trim() === '') return entry;
  const value = scale.read(Number(entry));
  return Number.isFinite(value) ? value : undefined;
}

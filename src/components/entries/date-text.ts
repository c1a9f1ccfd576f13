import { dayText, readDate } from '../../providers/global-vars/dates';

/**
 * The day of a stored date, "2026-12-31", as a date field holds it. Reads the forms that older records carry; an
 * unreadable text gives an empty field.
 */
export function dateEntry(stored: unknown): string {
  if (typeof stored !== 'string') return '';
  if (/^\d{4}-\d\d-\d\d/.test(stored)) return stored.slice(0, 10);
  const date = readDate(stored);
  return date ? dayText(date) : '';
}

/** The same day for a reader, "12/31/2026". */
export const shownDate = (stored: unknown): string => dateEntry(stored).replace(/^(\d+)-(\d+)-(\d+)$/, '$2/$3/$1');

/** A picked day as it is stored: at noon, so that it is the same day in every time zone that reads it. */
export const storedDate = (entry: string): string => entry && `${entry}T12:00:00.000Z`;

/** Where the user is: in the evening another day may have begun elsewhere. */
export const today = (): string => storedDate(dayText(new Date()));

import { readDate } from '../../providers/global-vars/dates';

/**
 * The one stored form of an entered date, "2026-12-31", which is also what a date field holds.
 * Reads the longer forms that older records carry; an unreadable text gives an empty field.
 */
export function dateEntry(stored: unknown): string {
  if (typeof stored !== 'string') return '';
  if (/^\d{4}-\d\d-\d\d/.test(stored)) return stored.slice(0, 10);
  const date = readDate(stored);
  if (!date) return '';
  const two = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

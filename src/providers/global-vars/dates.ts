/**
 * Records hold dates as the device's own text, such as "3/17/2020, 2:05:09 PM". The language's own date parser cannot
 * read all of them and swaps day and month in others, so every date is written and read here.
 */
export function writeDate(date: Date, locale?: string): string {
  let writer = writers.get(locale);
  if (!writer) writers.set(locale, (writer = new Intl.DateTimeFormat(locale, WRITTEN)));
  return Number.isNaN(date.getTime()) ? 'Invalid Date' : writer.format(+date - date.getTimezoneOffset() * 60_000);
}

const twoDigits = (part: number): string => String(part).padStart(2, '0');

/** The day where the phone is, "2026-12-31". */
export const dayText = (date: Date): string =>
  [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-');

const PARTS = ['year', 'month', 'day', 'hour', 'minute', 'second'] as const;
/**
 * A writer keeps the time zone in which it was made, but the technician may drive into the next one. So it writes UTC,
 * and is given the phone's own time as if it were that.
 */
const WRITTEN: Intl.DateTimeFormatOptions = {
  calendar: 'gregory',
  numberingSystem: 'latn',
  timeZone: 'UTC',
  ...Object.fromEntries(PARTS.map((part) => [part, 'numeric'])),
};
/** Lists write many dates, and a writer takes long to make. */
const writers = new Map<string | undefined, Intl.DateTimeFormat>();

type Field = 'year' | 'month' | 'day';

/** Lists read thousands of dates, and asking the language each time would take a second. */
const orders = new Map<string | undefined, Field[]>();

/** In which order a locale writes the three numbers of a date. */
function dateOrder(locale?: string): Field[] {
  const known = orders.get(locale);
  if (known) return known;
  const order = new Intl.DateTimeFormat(locale, { calendar: 'gregory', numberingSystem: 'latn' })
    .formatToParts(new Date(2020, 10, 22))
    .map((part) => part.type)
    .filter((type): type is Field => type === 'year' || type === 'month' || type === 'day');
  orders.set(locale, order);
  return order;
}

/** Reads what `writeDate` wrote, and ISO 8601 texts; null for anything else. */
export function readDate(text: unknown, locale?: string): Date | null {
  if (typeof text !== 'string') return null;
  if (/^\d{4}-\d\d-\d\dT/.test(text)) return valid(new Date(text));

  const numbers = text.match(/\d+/g)?.map(Number);
  if (!numbers || numbers.length < 3) return null;
  // Vietnamese writes the time first.
  const dateAt = /^\D*\d+:/.test(text) ? numbers.length - 3 : 0;
  const date = numbers.splice(dateAt, 3);
  const own = dateOrder(locale);
  const order = date[0] > 31 && own[0] !== 'year' ? (['year', 'month', 'day'] as const) : own;
  const at = (field: Field) => date[order.indexOf(field)];
  const year = at('year');
  let [month, day] = [at('month'), at('day')];
  // Written before the phone's language was changed.
  if (month > 12 && day <= 12) [month, day] = [day, month];

  const [hours = 0, minutes = 0, seconds = 0] = numbers;
  const half = halfOfDay(text, locale);
  const hour = half === null ? hours : (hours % 12) + (half === 'pm' ? 12 : 0);
  const moment = new Date(year, month - 1, day, hour, minutes, seconds);
  return moment.getMonth() === month - 1 && moment.getDate() === day ? valid(moment) : null;
}

const valid = (date: Date): Date | null => (Number.isNaN(date.getTime()) ? null : date);

/** Which half of the day a text names, in English or in the locale's own words. */
function halfOfDay(text: string, locale?: string): 'am' | 'pm' | null {
  const english = /\b([ap])\.?\s?m\b/i.exec(text);
  if (english) return english[1].toLowerCase() === 'p' ? 'pm' : 'am';
  const word = (hour: number) =>
    new Intl.DateTimeFormat(locale, { hour: 'numeric', numberingSystem: 'latn' })
      .formatToParts(new Date(2020, 10, 22, hour))
      .find((part) => part.type === 'dayPeriod')?.value;
  const [morning, afternoon] = [word(9), word(15)];
  if (afternoon && text.includes(afternoon)) return 'pm';
  return morning && text.includes(morning) ? 'am' : null;
}

import { isRecord } from '../records';
import { isEmpty, isNote, isNoteOfFile } from './content';

/** What tells one content from another: of each field of a record, and of each item of a list whose items have names. */
export type Marks = string | { [name: string]: Marks };

/** Characters of a text that stands for itself. */
const SHORT = 40;

/** The name by which the same item is found in two lists. */
function itemName(item: unknown): string | undefined {
  if (!isRecord(item)) return undefined;
  const name = item['file_name'] ?? item['test_id'] ?? item['timestamp'];
  return name ? String(name) : undefined;
}

/** The items of a list by their names; undefined where an item has none of its own. */
export function namedItems(value: unknown): Map<string, unknown> | undefined {
  if (!Array.isArray(value)) return undefined;
  const items = new Map(value.map((item): [string, unknown] => [itemName(item) ?? '', item]));
  return items.size === value.length && !items.has('') ? items : undefined;
}

/** Two sums, since texts of the same length are often alike in one. */
function sumOf(text: string): string {
  let [first, second] = [text.length, 7];
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    first = (Math.imul(first, 31) + code) | 0;
    second = Math.imul(second ^ code, 16_777_619);
  }
  return `#${(first >>> 0).toString(36)}.${(second >>> 0).toString(36)}`;
}

/** The same marks without a text that stands for itself. */
export const sumsOf = (marks: Marks): Marks => {
  if (typeof marks === 'string') return marks.startsWith('#') ? marks : sumOf(marks);
  return Object.fromEntries(Object.entries(marks).map(([name, mark]) => [name, sumsOf(mark)]));
};

/** A field among the marks: the sum of the notes, and of each line. `areSame` looks only at the mark of `notes`. */
const LINES = 'notes_lines';

export const linesOf = (text: unknown): string[] => (typeof text === 'string' && text ? text.split(/\r?\n/) : []);
export const sumsOfLines = (text: unknown): string[] => linesOf(text).map((line) => sumOf(line.trimEnd()));

/** Marks of notes: of the whole text, and of each line. */
export interface MarksOfNotes {
  whole: string;
  lines: readonly string[];
}

export function marksOfNotes(marks: Marks | undefined): MarksOfNotes {
  const whole = sumsOf(within(marks, 'notes') ?? '') as string;
  const [of, ...lines] = String(within(marks, LINES) ?? '').split(' ');
  return { whole, lines: of === whole ? lines : [] };
}

/** The marks with those of other notes. */
export function withNotes(marks: Marks | undefined, notes: unknown): Marks | undefined {
  const { notes: _notes, [LINES]: _lines, ...others } = Object(marks) as Record<string, Marks>;
  const next = { ...others, ...(marksOf({ notes }) as object | undefined) };
  return Object.keys(next).length ? next : undefined;
}

function markOf(value: unknown): string {
  const text = JSON.stringify(value, function (this: Record<string, unknown>, field, part: unknown) {
    return this['file_name'] && isNoteOfFile(field) ? undefined : part;
  });
  return text.length > SHORT ? sumOf(text) : text;
}

/** Undefined for what counts as empty. What the phone and the cloud note by themselves has no marks. */
export function marksOf(value: unknown, name = ''): Marks | undefined {
  if (isRecord(value)) {
    const marks: Record<string, Marks> = {};
    const skipsNotes = name === '' || name === 'customer';
    for (const [field, part] of Object.entries(value)) {
      const mark = skipsNotes && isNote(field) ? undefined : marksOf(part, field);
      if (mark === undefined) continue;
      marks[field] = mark;
      if (field === 'notes' && typeof part === 'string') marks[LINES] = [sumsOf(mark), ...sumsOfLines(part)].join(' ');
    }
    return Object.keys(marks).length ? marks : undefined;
  }
  if (value === undefined || isEmpty(value)) return undefined;
  // Infinity and NaN are stored as null.
  if (typeof value === 'number' && !Number.isFinite(value)) return undefined;
  const items = namedItems(value);
  return items ? Object.fromEntries([...items].map(([item, part]) => [item, markOf(part)])) : markOf(value);
}

export function areSame(a: Marks | undefined, b: Marks | undefined): boolean {
  if (a === b || typeof a !== 'object' || typeof b !== 'object') return a === b;
  const names = namesIn(a);
  return names.length === namesIn(b).length && names.every((name) => areSame(a[name], b[name]));
}

const namesIn = (marks: object): string[] => Object.keys(marks).filter((name) => name !== LINES);

export const within = (marks: Marks | undefined, name: string): Marks | undefined =>
  typeof marks === 'object' ? marks[name] : undefined;

/** A field among the marks of what the cloud had: the marks of what was sent since, as long as no answer has come. */
export const UNDER_WAY = 'under_way';
/** A field among a site's marks: those of its customer's own row, if the site's row repeats another version of him. */
export const CUSTOMER = 'customer_row';

/**
 * Applies the change from `before` to `after` to `marks`, and to the marks in it of what is still under way and of the
 * customer's own row.
 */
export function movedOn(
  marks: Marks | undefined,
  before: Marks | undefined,
  after: Marks | undefined,
): Marks | undefined {
  if (areSame(before, after)) return marks;
  if (typeof (after ?? {}) !== 'object' || typeof (before ?? {}) !== 'object') return after;
  const moved: Record<string, Marks> = typeof marks === 'object' ? { ...marks } : {};
  // What was emptied elsewhere has no marks, but what was emptied here is still to be sent.
  for (const name of new Set([...Object.keys(before ?? {}), ...Object.keys(after ?? {})])) {
    const mark = movedOn(moved[name], within(before, name), within(after, name));
    if (mark === undefined) delete moved[name];
    else moved[name] = mark;
  }
  const { [UNDER_WAY]: sent, [CUSTOMER]: owner } = moved;
  if (sent) moved[UNDER_WAY] = movedOn(sent, before, after) ?? {};
  if (owner) moved[CUSTOMER] = movedOn(owner, within(before, 'customer'), within(after, 'customer')) ?? {};
  return Object.keys(moved).length ? (moved as Marks) : undefined;
}

/**
 * The later marks, with the earlier ones of tests that are still to be sent: a test has one mark for all that it holds, by
 * which what somebody has changed there would count as sent.
 */
export function withUnsentTests(known: Marks | undefined, before: Marks | undefined, after: Marks | undefined) {
  const [sent, earlier, later] = [known, before, after].map((marks) => within(marks, 'tests'));
  if (typeof earlier !== 'object' || typeof later !== 'object') return after;
  const unsent = Object.entries(earlier).filter(([id, mark]) => id in later && !areSame(within(sent, id), mark));
  return unsent.length ? { ...(after as object), tests: { ...later, ...Object.fromEntries(unsent) } } : after;
}

export const withUnderWay = (marks: Marks | undefined, sent: Marks): Marks => ({
  ...(typeof marks === 'object' && marks),
  [UNDER_WAY]: sent,
});

/**
 * Finds out, once the cloud's record can be read again, which of the fields that were sent without an answer have
 * arrived: those in which the cloud no longer has the old content. Gives the marks of what the cloud had before others
 * changed it.
 */
export function settled(marks: Marks | undefined, there: Marks | undefined): Marks | undefined {
  const sent = within(marks, UNDER_WAY);
  if (sent === undefined) return marks;
  const before = Object.fromEntries(Object.entries(marks as object).filter(([name]) => name !== UNDER_WAY)) as Marks;
  return arrived(before, sent, there) ?? {};
}

/** `settled` for a site. Its customer is compared with his own row. */
export function settledSite(marks: Marks | undefined, there: Marks | undefined): Marks | undefined {
  const owner = within(marks, CUSTOMER);
  const site = settled(marks, there);
  return owner ? { ...(site as object), customer: settled(owner, within(there, 'customer')) ?? {} } : site;
}

function arrived(before: Marks | undefined, sent: Marks | undefined, there: Marks | undefined): Marks | undefined {
  if (areSame(before, sent)) return before;
  if (typeof (before ?? {}) !== 'object' || typeof (sent ?? {}) !== 'object')
    return areSame(before, there) ? before : sent;
  const marks: Record<string, Marks> = {};
  for (const name of new Set([...Object.keys(before ?? {}), ...Object.keys(sent ?? {})])) {
    const mark = arrived(within(before, name), within(sent, name), within(there, name));
    if (mark !== undefined) marks[name] = mark;
  }
  return Object.keys(marks).length ? marks : undefined;
}

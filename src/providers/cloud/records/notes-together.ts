import { isRecord } from '../../global-vars/records';
import { linesTogether } from '../../global-vars/storing/lines-together';
import {
  marksOf,
  marksOfNotes,
  sumsOfLines,
  UNDER_WAY,
  within,
  withNotes,
  type Marks,
} from '../../global-vars/storing/marks';
import type { CloudKind, Row } from './columns';

/** How many versions of its notes, and deleted lines, a record names. */
const LONGEST = 30;

type Path = readonly string[];

/** Where notes stand: a project's own, and those of a system's photo sections. */
function placesOf(kind: CloudKind, { photos }: Row): Path[] {
  if (kind === 'projects') return [[]];
  return kind === 'equipment' && isRecord(photos) ? Object.keys(photos).map((section) => ['photos', section]) : [];
}

const at = (record: unknown, path: Path): Row | undefined =>
  path.reduce<unknown>((part, field) => (isRecord(part) ? part[field] : undefined), record) as Row | undefined;

/** A copy with another part in that place. */
function withPart<T>(record: T, [field, ...path]: Path, change: (part: T) => T | undefined): T | undefined {
  if (field === undefined) return change(record);
  const { [field]: part, ...others } = Object(record) as Record<string, T>;
  const next = withPart(part, path, change);
  return { ...others, ...(next !== undefined && { [field]: next }) } as T;
}

const textsIn = (list: unknown): string[] | undefined => (Array.isArray(list) ? list.map(String) : undefined);

/** The newest ones, each once. */
const latest = (texts: Iterable<string>): string[] => [...new Set(texts)].slice(-LONGEST);

const versionOf = (notes: unknown): string => marksOfNotes(marksOf({ notes })).whole;

interface Sides {
  ours: Row;
  /** Its marks, and those of what the cloud had. */
  now?: Marks;
  known?: Marks;
}

/**
 * Joins the notes of both sides line by line. Gives this phone's record with the joined notes, and the cloud's marks
 * with the notes that it has now: what differs is still to be sent. `had`: the cloud's marks as they were noted.
 *
 * A line that only this phone has was deleted on another one, or was lost when two phones sent at once. To tell which,
 * a record names the versions that its notes have had, and the lines that were deleted from them.
 */
export function notesTogether(
  kind: CloudKind,
  theirs: Row,
  sides: Sides,
  had: Marks | undefined,
): Sides & { noted?: Row } {
  const [seen, own] = [theirs, sides.ours].map(({ notes_seen }) => textsIn(notes_seen));
  const deleted = textsIn(sides.ours['notes_deleted']) ?? [];
  const versions = [...(seen ?? [])];
  const sent = within(had, UNDER_WAY);
  const result = { ...sides };
  const places = placesOf(kind, sides.ours);
  if (!places.length) return result;
  for (const path of places) {
    const [there, here] = [at(theirs, path), at(sides.ours, path)].map((part) => part && { notes: part['notes'] });
    if (!there || !here) continue;
    const [before, lines] = [versionOf(there.notes), sumsOfLines(there.notes)];
    const isSeen = (version = ''): boolean => version === before || !!seen?.includes(version);
    const marks = (sent === undefined ? [had] : [sent, had]).map((all) => marksOfNotes(at(all, path) as Marks));
    const last = marks.find(({ whole }) => isSeen(whole)) ?? marks[marks.length - 1];
    let known = last.lines;
    // The phone that wrote the cloud's notes had not read this phone's.
    if (seen && !isSeen(last.whole) && !isSeen(own?.at(-1)))
      known = lines.filter((line) => known.includes(line) || deleted.includes(line));
    const notes = linesTogether(there.notes, here.notes, known);
    const [after, left] = [versionOf(notes), sumsOfLines(notes)];
    versions.push(before, after);
    deleted.push(...lines.filter((line) => !left.includes(line)));
    if (after !== versionOf(here.notes)) {
      result.ours = withPart(result.ours, path, (part) => ({ ...part, notes }))!;
      result.now = withPart(result.now, path, (own) => withNotes(own, notes));
    }
    if (result.known || before !== after)
      result.known = withPart(result.known, path, (all) => withNotes(all, there.notes));
  }
  return { ...result, noted: { notes_seen: latest(versions), notes_deleted: latest(deleted) } };
}

import { jsonCopy } from '../../global-vars/copies';
import {
  isRecord,
  type EquipmentRecord,
  type Photo,
  type PhotoSection,
  type ProjectRecord,
} from '../../global-vars/records';
import { workOf } from '../../global-vars/earlier-systems';
import { withLast } from '../../global-vars/fields/cloud';
import { fieldsOf, PROJECT_FIELDS } from '../../global-vars/owners';
import { areSame, marksOf, movedOn, namedItems, settled, within, type Marks } from '../../global-vars/storing/marks';
import { parseRecord } from './job-document';
import { withColumns, type CloudKind, type Row } from './columns';
import { layOver } from './lay-over';
import { notesTogether } from './notes-together';
import { arrangeTests } from './tests-of-both';

/** A record as it is here, and what the cloud has of it. */
export interface Known {
  now: Marks;
  cloud?: Marks;
}

/** A record of this phone beside the cloud's. */
export interface Compared<T> {
  /** The cloud's record with this phone's changes laid over it, as it is to be sent. */
  merged: T;
  /** What the cloud had before others changed it; of notes, what it has now. */
  known: Marks | undefined;
  /** This phone's record, with the notes of both sides. */
  now: Marks | undefined;
  /** Where record and columns differ: what is newer, and what is older. */
  differs?: { newer: Marks | undefined; older: Marks | undefined };
}

/**
 * Tests that the cloud lacks although nobody has deleted them were lost when two phones sent at once: they count as
 * new, and are sent again. A test that was deleted there must have arrived before, even if this phone got no answer.
 */
function withoutLost(known: Marks | undefined, now: Marks | undefined, { tests, tests_deleted }: Row) {
  const there = namedItems(tests ?? []);
  const marks = within(known, 'tests');
  if (!there || typeof marks === 'string') return known;
  const deleted = (Array.isArray(tests_deleted) ? (tests_deleted as string[]) : []).filter((test) => !there.has(test));
  const left = Object.entries(marks ?? {}).filter(([test]) => there.has(test) || deleted.includes(test));
  const unheard = deleted.flatMap((test) => {
    const mark = within(marks, test) === undefined && within(within(now, 'tests'), test);
    return mark ? [[test, mark] as const] : [];
  });
  if (!marks && !unheard.length) return known;
  return { ...(known as object), tests: Object.fromEntries([...left, ...unheard]) };
}

/** Tests that were deleted here before the phone knew that the cloud had the project: they count as known. */
function withDeleted({ tests_deleted: deleted }: Row): Marks | undefined {
  if (!Array.isArray(deleted) || !deleted.length) return undefined;
  return { tests: Object.fromEntries(deleted.map((test) => [String(test), 'deleted'])) };
}

/** Names the deleted tests, so that other phones can tell them from tests that only they know. */
function noteDeleted(merged: Row, { tests }: Row, known: Marks | undefined): void {
  const here = namedItems(tests ?? []);
  const marks = within(known, 'tests');
  const deleted = here && typeof marks === 'object' ? Object.keys(marks).filter((test) => !here.has(test)) : [];
  const noted = (merged['tests_deleted'] ?? []) as string[];
  if (deleted.length) merged['tests_deleted'] = [...new Set([...noted, ...deleted])];
}

/** Field of a row whose record was turned to another unit after it had been read: the record as it came. */
export const AS_READ = 'o_json_as_read';

const OF_UNIT = fieldsOf(PROJECT_FIELDS, 'system', 'form');
const marksOfUnit = (project: object = {}): Marks | undefined => marksOf(workOf(project, OF_UNIT));

/** Joins the systems that both sides have seen at the project, in the order of the cloud. */
function uniteSystems(merged: ProjectRecord, ...sides: ProjectRecord[]): void {
  const seen = sides.flatMap(({ systems_seen: ids }) => (Array.isArray(ids) ? ids : []));
  if (seen.length) merged.systems_seen = seen.reduce(withLast, []);
}

/**
 * Stands for the record of a row that no app has written yet: its notes are those of the column, and all else counts as
 * equal to this phone's record.
 */
const ofColumns = ({ s_notes: notes }: Row, ours: object): Row => ({
  ...jsonCopy(ours),
  ...(notes !== undefined && { notes }),
  notes_seen: undefined,
});

/** `cloud`: what the cloud has, as far as this phone knows. */
export function compare<T extends object>(
  kind: CloudKind,
  row: Row,
  ours: T,
  { now, cloud }: Partial<Known>,
): Compared<T> {
  const written = parseRecord(row['o_json'] as string | undefined);
  const read = parseRecord(row[AS_READ] as string | undefined) ?? written;
  // A row without a record shows that nothing has arrived of what was sent.
  let known = settled(cloud, read ? marksOf(read) : cloud);
  // Work on the next unit counts as new, even if it equals the work on the previous one.
  if (read !== written) known = movedOn(known, marksOfUnit(read), marksOfUnit(written));
  if (kind === 'projects' && written) known = withoutLost(known ?? withDeleted(ours as Row), now, written);
  // A site's record repeats its customer, who has a row of his own: that one counts.
  if (kind === 'sites' && written) written['customer'] = jsonCopy((ours as Row)['customer']);
  const { record, older } = withColumns(kind, row, written ?? ofColumns(row, ours), known);
  const notes = notesTogether(kind, record, { ours: ours as Row, now, known }, cloud);
  const merged = layOver(record, notes.ours as T, notes.known, notes.now);
  Object.assign(merged, notes.noted);
  if (kind === 'projects') {
    noteDeleted(merged as Row, ours as Row, known);
    arrangeTests(merged, ours, record);
    uniteSystems(merged, ours, record);
  }
  const differs = written && older && { newer: marksOf(record), older: marksOf(older) };
  // The notes beside a system's photos are joined in the cloud only: each phone keeps its own.
  const taken = kind === 'projects' ? notes : { known, now };
  return {
    merged,
    known: taken.known,
    now: taken.now,
    ...(differs && !areSame(differs.newer, differs.older) && { differs }),
  };
}

/** Another app may have written the record, so its sections may lack photos. */
const photosOf = ({ photos }: EquipmentRecord = {}): Photo[] =>
  Object.values(photos ?? {}).flatMap((section?: Partial<PhotoSection>) =>
    Array.isArray(section?.photos) ? section.photos.filter(isRecord) : [],
  );

function photoNumbersIn(row: object): Map<string | undefined, number | undefined> {
  const theirs = parseRecord((row as Row)['o_json'] as string | undefined) as EquipmentRecord | undefined;
  return new Map(photosOf(theirs).map(({ file_name, id }) => [file_name, id]));
}

/** Notes which photos the cloud has: they are not sent again. */
export function takePhotoNumbers(row: object, ours: EquipmentRecord): void {
  const numbers = photoNumbersIn(row);
  for (const photo of photosOf(ours)) photo.id ??= numbers.get(photo.file_name);
}

/** Whether the cloud's record of the system has its photos' numbers, which they get only after the record was sent. */
export function hasPhotoNumbers(row: object, ours: EquipmentRecord): boolean {
  const numbers = photoNumbersIn(row);
  return photosOf(ours).every(({ file_name, id }) => !id || !numbers.has(file_name) || numbers.get(file_name) === id);
}

/** Whether one of its photos is still to be sent. */
export const awaitsPhotos = (ours: EquipmentRecord): boolean =>
  photosOf(ours).some(({ dismissed, file_name, id }) => file_name && !id && !dismissed);

/**
 * Whether the cloud's project of a job has become one of another kind: two phones have begun the job at once. `known`: what
 * the cloud had; a corrected job may have changed the kind here.
 */
export function hasBecomeOtherKind(row: unknown, { specialProjectType: own }: ProjectRecord, known?: Marks): boolean {
  const theirs = isRecord(row) ? parseRecord(row['o_json'] as string | undefined)?.['specialProjectType'] : undefined;
  return !!own && !!theirs && theirs !== own && !areSame(marksOf(theirs), within(known, 'specialProjectType'));
}

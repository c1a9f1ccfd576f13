import { WebError } from '../../../platform/web-client';
import { isRecord, NAMEPLATES, type EquipmentRecord, type Photo, type PhotoSection } from '../../global-vars/records';
import type { CloudId } from '../../global-vars/fields/cloud';
import { areSame, marksOf, within, type Marks } from '../../global-vars/storing/marks';
import { parseRecord } from '../links/job-document';
import { OLDER_CALLS } from '../older-calls';
import type { CloudTransport } from '../transport';
import { layOver } from './lay-over';

type Row = Record<string, unknown>;

/** Columns that the company's office may have corrected, and the fields that they repeat. */
const COLUMNS = {
  customers: { s_first_name: 'first_name', s_last_name: 'last_name', s_phone_number: 'phone', email: 'email' },
  sites: { s_site_name: 'site_name' },
  equipment: {
    s_equipment_name: 'name',
    ...Object.fromEntries(NAMEPLATES.map((field) => [`s_${field}`, field])),
  },
  projects: { s_project_name: 'name', s_job_number: 'job_number', s_notes: 'notes' },
} satisfies Record<string, Record<string, string>>;
type CloudKind = keyof typeof COLUMNS;

/** What stands in a column where there is nothing. */
const PLACEHOLDERS: unknown[] = ['First Name', 'Last Name', '0'];

const letters = (value: unknown): string => String(value ?? '').replace(/[^\p{L}\p{N}]/gu, '');

/** The app's record in a row; undefined where there is none. Its office may have corrected a column alone. */
function recordInRow(kind: CloudKind, row: Row, known: Marks | undefined): Row | undefined {
  const record = parseRecord(row['o_json'] as string | undefined);
  if (!record) return undefined;
  for (const [column, field] of Object.entries(COLUMNS[kind])) {
    const value = row[column];
    if (!value || PLACEHOLDERS.includes(value) || letters(value) === letters(record[field])) continue;
    // Of two that differ, the one that was there before is the older. The app itself writes both.
    const mark = within(known, field);
    if (!record[field] || !(areSame(marksOf(value, field), mark) || letters(value) === letters(mark)))
      record[field] = value;
  }
  return record;
}

/** A record as it is to be sent: with what was changed here laid over what its row has. */
export function withTheirs<T extends object>(kind: CloudKind, row: unknown, ours: T, known: Marks | undefined): T {
  const theirs = isRecord(row) ? recordInRow(kind, row, known) : undefined;
  return theirs ? layOver(theirs, ours, known) : ours;
}

/** Of whatever another app has written, too. */
const photosOf = ({ photos }: EquipmentRecord = {}): Photo[] =>
  Object.values(photos ?? {}).flatMap((section?: Partial<PhotoSection>) =>
    Array.isArray(section?.photos) ? section.photos.filter(isRecord) : [],
  );

/** Whether the cloud's system knows its photos by their numbers, which they get after it has gone. */
export function hasPhotoNumbers(row: object, ours: EquipmentRecord): boolean {
  const theirs = parseRecord((row as Row)['o_json'] as string | undefined) as EquipmentRecord | undefined;
  const numbers = new Map(photosOf(theirs).map(({ file_name, id }) => [file_name, id]));
  return photosOf(ours).every(({ file_name, id }) => !id || !numbers.has(file_name) || numbers.get(file_name) === id);
}

/** The cloud's own words for a record that it once gave an id and no longer has. */
export const saysGone = (error: unknown): boolean => typeof error === 'string' && error.includes('No query results');
export const isGone = (error: unknown): boolean =>
  saysGone(error) || (error instanceof WebError && error.status === 404);

/** It also refuses a record whose owner it no longer has. */
export const missesOwner = (error: unknown): boolean =>
  isGone(error) || /zv.(customer|site|equipment).id/i.test(error instanceof WebError ? error.text : String(error));

const OLDER = {
  customers: 'getCustomer',
  sites: 'getSites',
  equipment: 'getEquipment',
  projects: 'getProject',
} as const;

/**
 * The row of a record, from the older calls: what they answer is not settled. Null when the cloud has none, undefined
 * when it cannot be told.
 */
export async function olderRow(cloud: CloudTransport, kind: CloudKind, id: CloudId): Promise<Row | null | undefined> {
  try {
    const { data } = await cloud.apiCallGET(`${OLDER_CALLS[OLDER[kind]][1]}/${id}`);
    if (Array.isArray(data) && !data.length) return null;
    const row: unknown = Array.isArray(data) ? data[0] : data;
    return isRecord(row) && String(row['id']) === String(id) ? row : undefined;
  } catch (error) {
    // Without a connection nothing may go either: it would be laid over nothing.
    if (error instanceof WebError && !error.status) throw error;
    return saysGone(error) ? null : undefined;
  }
}

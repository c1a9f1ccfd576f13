import { WebError } from '../../../platform/web-client';
import { jsonCopy } from '../../engine/records/copies';
import { isRecord, NAMEPLATES, type EquipmentRecord, type Photo, type PhotoSection } from '../../global-vars/records';
import type { CloudId } from '../../global-vars/fields/cloud';
import { areSame, marksOf, within, type Marks } from '../../global-vars/storing/marks';
import { parseRecord } from '../links/job-document';
import { OLDER_CALLS } from '../older-calls';
import type { CloudTransport } from '../transport';
import { layOver } from './lay-over';

type Row = Record<string, unknown>;

/** Columns that the company's office may have corrected, and the fields that they repeat. */
const PLACE = { lat: 'latitude', lng: 'longitude' };
const COLUMNS = {
  customers: { s_first_name: 'first_name', s_last_name: 'last_name', s_phone_number: 'phone', email: 'email' },
  sites: { s_site_name: 'site_name', ...PLACE },
  equipment: {
    s_equipment_name: 'name',
    ...Object.fromEntries(NAMEPLATES.map((field) => [`s_${field}`, field])),
    ...PLACE,
  },
  projects: { s_project_name: 'name', s_job_number: 'job_number', s_notes: 'notes' },
} satisfies Record<string, Record<string, string>>;
type CloudKind = keyof typeof COLUMNS;

/** What stands in a column where there is nothing. */
const PLACEHOLDERS: unknown[] = ['First Name', 'Last Name', '0', 0];

const isNumber = (field: string): boolean => field === 'latitude' || field === 'longitude';

/** Alike for a column and the field that it repeats, or the field's mark. */
function comparable(field: string, value: unknown): string {
  const text = String(value ?? '').trim();
  if (field === 'phone') return text.replace(/\D/g, '');
  return isNumber(field) && text ? Number(text).toFixed(5) : text;
}

/**
 * Writes a corrected column into the record that repeats it. Of two that differ, the one that was there before is the
 * older: the app itself writes both.
 */
function correct(record: Row, field: string, value: unknown, known: Marks | undefined): boolean {
  if (!value || PLACEHOLDERS.includes(value) || comparable(field, value) === comparable(field, record[field]))
    return false;
  const mark = within(known, field);
  const isOlder = areSame(marksOf(value, field), mark) || comparable(field, value) === comparable(field, mark);
  if (record[field] && isOlder) return false;
  record[field] = isNumber(field) ? Number(value) : value;
  return true;
}

const ADDRESS = { line1: 'address', line2: 'address2', city: 'city', state: 'state', postal_code: 'zip' };

function correctAddress(record: Row, address: unknown, known: Marks | undefined, prefix = ''): void {
  if (!isRecord(address)) return;
  const parts = Object.entries(ADDRESS).map(([column, field]) => [prefix + field, address[column]] as const);
  const [hasNewStreet] = parts.map(([field, value]) => correct(record, field, value, known));
  // What the old one had besides, such as a floor, does not belong to the new one.
  if (hasNewStreet) for (const [field, value] of parts) if (!value) delete record[field];
}

/** What the cloud has of a record, by the app's own in its row and the columns; some rows have columns alone. */
function recordInRow(kind: CloudKind, row: Row, ours: object, known: Marks | undefined): Row {
  const record = parseRecord(row['o_json'] as string | undefined) ?? (jsonCopy(ours) as Row);
  for (const [column, field] of Object.entries(COLUMNS[kind])) correct(record, field, row[column], known);
  if (kind === 'customers') correctAddress(record, row['billing_address'], known, 'billing_');
  if (kind === 'sites') correctAddress((record['location'] ??= {}) as Row, row['address'], within(known, 'location'));
  return record;
}

/** A record as it is to be sent: with what was changed here laid over what its row has. */
export function withTheirs<T extends object>(kind: CloudKind, row: unknown, ours: T, known: Marks | undefined): T {
  return isRecord(row) ? layOver(recordInRow(kind, row, ours, known), ours, known) : ours;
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

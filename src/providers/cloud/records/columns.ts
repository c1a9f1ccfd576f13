import { jsonCopy } from '../../global-vars/copies';
import { readAt, writeAt } from '../../global-vars/answer-paths';
import { NAMELESS } from '../../global-vars/fields/cloud';
import { NAMEPLATES } from '../../global-vars/records';
import { areSame, marksOf, within, type Marks } from '../../global-vars/storing/marks';

export type Row = Record<string, unknown>;

const ADDRESS = { line1: 'address', line2: 'address2', city: 'city', state: 'state', postal_code: 'zip' };
const addressIn = (column: string, prefix: string) =>
  Object.entries(ADDRESS).map(([part, field]) => [`${column}.${part}`, prefix + field] as const);
const PLACE = [
  ['lat', 'latitude'],
  ['lng', 'longitude'],
] as const;

/** Columns that the company's office may have corrected, and the fields that they repeat. Their order is stored. */
const COLUMNS = {
  customers: [
    ['s_first_name', 'first_name'],
    ['s_last_name', 'last_name'],
    ['s_phone_number', 'phone'],
    ['email', 'email'],
    ...addressIn('billing_address', 'billing_'),
  ],
  sites: [['s_site_name', 'site_name'], ...PLACE, ...addressIn('address', 'location.')],
  equipment: [['s_equipment_name', 'name'], ...PLACE, ...NAMEPLATES.map((field) => [`s_${field}`, field] as const)],
  projects: [
    ['s_project_name', 'name'],
    ['s_job_number', 'job_number'],
    ['s_notes', 'notes'],
  ],
} as const satisfies Record<string, readonly (readonly [column: string, field: string])[]>;
export type CloudKind = keyof typeof COLUMNS;

/** What stands in a column where there is nothing. */
const PLACEHOLDERS: unknown[] = [...Object.values(NAMELESS), 0];

const isNumber = (field: string): boolean => field === 'latitude' || field === 'longitude';

/** A text that is the same for a column, for the field that it repeats, and for the field's mark. */
function comparable(field: string, value: unknown): string {
  const text = PLACEHOLDERS.includes(value) ? '' : String(value ?? '').trim();
  if (field === 'phone') return text.replace(/\D/g, '');
  return isNumber(field) && text ? Number(text).toFixed(5) : text;
}

/** Characters of a sum. */
const LENGTH = 4;

function sumOf(text: string): string {
  let sum = 7;
  for (let i = 0; i < text.length; i++) sum = Math.imul(sum ^ text.charCodeAt(i), 16_777_619) + i;
  return ((sum >>> 0) % 36 ** LENGTH).toString(36).padStart(LENGTH, '0');
}

/**
 * What this app writes into the columns, as short sums beside the record: so every phone can tell whether the office has
 * corrected a column since, or the record.
 */
export const noteColumns = <T extends object>(kind: CloudKind, record: T): T & { columns_written: string } => ({
  ...record,
  made_by: undefined,
  columns_written: COLUMNS[kind].map(([, field]) => sumOf(comparable(field, readAt(record, field)))).join(''),
});

/**
 * A row's record, as it was just read, with what was corrected in the columns alone. `known`: what the cloud had, as
 * far as this phone knows. If another app has written the row, only that tells whether a column or its field is newer:
 * `older` is then the record with the older values.
 */
export function withColumns(kind: CloudKind, row: Row, written: Row, known?: Marks): { record: Row; older?: Row } {
  const { columns_written: sums, ...record } = written;
  const older = typeof sums === 'string' ? undefined : jsonCopy(record);
  let hasNewStreet = false;
  for (const [index, [column, field]] of COLUMNS[kind].entries()) {
    const value = readAt(row, column);
    const own = readAt(record, field);
    const text = comparable(field, value);
    if (value === undefined || text === comparable(field, own)) continue;
    const next = isNumber(field) ? Number(value) : text && value;
    const mark = field.split('.').reduce<Marks | undefined>(within, known);
    const isOlder = areSame(marksOf(value), mark) || text === comparable(field, mark);
    if (typeof sums === 'string') {
      const sum = sums.slice(index * LENGTH, (index + 1) * LENGTH);
      const isBoth = sumOf(comparable(field, own)) !== sum;
      const isCorrected = sumOf(text) !== sum && !(isBoth && isOlder);
      if (isCorrected && (text || !isNumber(field))) writeAt(record, field, next);
      continue;
    }
    if (!text) {
      // What an old address had besides, such as a floor, does not belong to the new one.
      if (hasNewStreet && column.includes('address.')) writeAt(record, field, '');
      continue;
    }
    if (own && isOlder) writeAt(older!, field, next);
    else {
      writeAt(record, field, next);
      hasNewStreet ||= column.endsWith('.line1');
    }
  }
  return { record, older };
}

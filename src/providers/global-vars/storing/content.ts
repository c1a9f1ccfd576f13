import { CUSTOMER_FIELDS, fieldsOf, PROJECT_FIELDS, SITE_FIELDS } from '../owners';
import { allFields, isRecord } from '../records';

/** Fields in which the cloud answers, or this phone notes something by itself: they change without anybody's work. */
const NOTES: readonly string[] = [
  ...fieldsOf(PROJECT_FIELDS, 'note', 'phone'),
  ...fieldsOf(SITE_FIELDS, 'note'),
  ...fieldsOf(CUSTOMER_FIELDS, 'note'),
  // Of a system
  'photos_sent',
  'photos_misfiled',
  'customer_given',
  'parted',
  'site_seen',
];

/** Such fields of a photo: how far its upload is, which may end long after the record's, and a report's copy of it. */
const NOTES_OF_FILES = ['id', 'stored_id', 'dismissed', 'base64'];

/** Fields that say how far measurements and photos are. They follow from these, so they are nobody's work, either. */
const MARKS = [
  /^test_(in|out)_.*_(completed|taken)$/,
  /_system_test_(in|out)_completed$/,
  /^(cooling_|heating_)?measurements_completed$/,
  /_snapshot_index$/,
  /^photo_(count|score|.*_bypassed)$/,
];

/** Pages complete a record with empty fields when they open it. */
export const isEmpty = (value: unknown): boolean =>
  value === '' || value === null || (typeof value === 'object' && Object.keys(value).length === 0);

/** Empties fields of a record. Texts stay as empty ones, since the cloud keeps what a record doesn't name. */
export function emptyOut(record: object, fields: readonly string[]): void {
  const texts = allFields(record);
  for (const field of fields)
    if (typeof texts[field] === 'string') texts[field] = '';
    else delete texts[field];
}

type Rule = (field: string) => boolean;
export const isNote: Rule = (field) => NOTES.includes(field) || MARKS.some((mark) => mark.test(field));
export const isNoteOfFile: Rule = (field) => NOTES_OF_FILES.includes(field);

/** A record's text without notes and empty fields: it stays the same as long as nobody works on the record. */
export function contentOf(text: string): string {
  const content = JSON.parse(text, (key, value: unknown) => {
    if (!isRecord(value)) return isEmpty(value) ? undefined : value;
    // A site holds its customer, who has notes of his own, such as his number in the cloud.
    const isLeftOut = key === '' || key === 'customer' ? isNote : value['file_name'] ? isNoteOfFile : undefined;
    const fields = Object.entries(value).filter(([field]) => !isLeftOut?.(field));
    // A field that was taken out and put back stands last.
    return fields.length ? Object.fromEntries(fields.sort(([a], [b]) => (a < b ? -1 : 1))) : undefined;
  }) as unknown;
  return JSON.stringify(content) ?? '';
}

import { CUSTOMER_FIELDS, fieldsOf, PROJECT_FIELDS, SITE_FIELDS } from '../owners';
import { isRecord } from '../records';

/** What the cloud answers, and what this phone notes by itself. It changes without anybody having worked on the record. */
const NOTES: readonly string[] = [
  ...fieldsOf(PROJECT_FIELDS, 'note', 'phone'),
  ...fieldsOf(SITE_FIELDS, 'note'),
  ...fieldsOf(CUSTOMER_FIELDS, 'note'),
  // Of a system
  'photos_sent',
];

/** The same of a photo, which may arrive long after its record, and of which reports leave a copy there. */
const NOTES_OF_FILES = ['id', 'stored_id', 'dismissed', 'base64'];

/** What a project's marks say of its measurements and photos follows from these, and from the readings of the moment. */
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

type Rule = (field: string) => boolean;
export const isNote: Rule = (field) => NOTES.includes(field) || MARKS.some((mark) => mark.test(field));
export const isNoteOfFile: Rule = (field) => NOTES_OF_FILES.includes(field);

/** A record's text without such notes and without empty fields: alike as long as nobody has worked on the record. */
export function contentOf(text: string): string {
  const content = JSON.parse(text, (key, value: unknown) => {
    if (!isRecord(value)) return isEmpty(value) ? undefined : value;
    // A site holds its customer, whom the cloud knows by a number of his own.
    const isLeftOut = key === '' || key === 'customer' ? isNote : value['file_name'] ? isNoteOfFile : undefined;
    const fields = Object.entries(value).filter(([field]) => !isLeftOut?.(field));
    // A field that was taken out and put back stands last.
    return fields.length ? Object.fromEntries(fields.sort(([a], [b]) => (a < b ? -1 : 1))) : undefined;
  }) as unknown;
  return JSON.stringify(content) ?? '';
}

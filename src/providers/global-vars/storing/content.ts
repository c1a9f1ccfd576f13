import { isRecord } from '../records';

/** What the cloud answers, and what this phone notes by itself. It changes without anybody having worked on the record. */
const NOTES = [
  'cloud_id',
  'cloud_id_tests',
  'special_test_cloud_id',
  'record_key',
  'company_id',
  'synced',
  'synced_at',
  'completed',
  'submitted',
  'evacuation_upload',
  'zephlon_evacuation_s3_id',
  'geolocation_log',
  'mapImg',
  'mapImgLatitude',
  'mapImgLongitude',
  'lastMapImgLatitude',
  'lastMapImgLongitude',
  'show_photo_documentation',
];

/** Pages complete a record with empty fields when they open it. */
const isEmpty = (value: unknown): boolean =>
  value === '' || value === null || (typeof value === 'object' && Object.keys(value).length === 0);

/** A record's text without such notes and without empty fields: alike as long as nobody has worked on the record. */
export function contentOf(text: string): string {
  const record = JSON.parse(text, (_, value: unknown) => (isEmpty(value) ? undefined : value)) as unknown;
  if (!isRecord(record)) return '';
  // A site holds its customer, whom the cloud knows by a number of his own.
  for (const one of [record, record['customer']]) if (isRecord(one)) for (const note of NOTES) delete one[note];
  return JSON.stringify(record);
}

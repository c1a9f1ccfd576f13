import { writeDate } from '../../global-vars/dates';
import { isRecord } from '../../global-vars/records';
import { msToHMS, type EvacuationTest, type Sample } from './evacuation-test';

/** Spreadsheets run a text that begins like a formula; behind an apostrophe it stays text. */
function harmless(value: unknown): string {
  const text = String(value);
  return /^\s*[=+\-@]/.test(text) && Number.isNaN(Number(text)) ? `'${text}` : text;
}
const quoted = (value: unknown): string => `"${harmless(value).replaceAll('"', '""')}"`;
/** A comma or a line break would begin a new cell. */
const plain = (value: unknown): string => (/[",\r\n]/.test(String(value)) ? quoted(value) : harmless(value));
const date = (ms: unknown): string => quoted(writeDate(new Date(Number(ms))));

const SERIES = [
  ['timestamps', msToHMS],
  ['vacuum_readings', plain],
  ['vacuum_rate_readings', plain],
  ['temperature_saturation_readings', plain],
  ['temperature_ambient_readings', plain],
] as const satisfies [keyof EvacuationTest, (sample: Sample) => string][];

/** What is known of the evacuation as a whole stands in the first row alone. */
const SINGLE = [
  ['record_name', quoted],
  ['record_id', plain],
  ['device_name', plain],
  ['timestamp_start', date],
  ['timestamp_end', date],
  ['vacuum_units', plain],
  ['vacuum_rate_units', plain],
  ['temperature_units', plain],
  ['target_pull_down', plain],
  ['target_decay', plain],
  ['notes', quoted],
] as const satisfies [keyof EvacuationTest, (value: unknown) => string][];

const INFO = [
  'customer_name',
  'customer_email',
  'customer_address_line_1',
  'customer_address_line_2',
  'customer_city',
  'customer_state',
  'customer_zip',
  'equipment_make',
  'equipment_model',
  'equipment_serial',
];

const cell = <T>(value: T, write: (value: NonNullable<T>) => string): string => (value ? write(value) : '');

function infoCells(info: unknown): string[] {
  if (!isRecord(info)) return [];
  const further = Object.keys(info).filter((field) => !INFO.includes(field));
  return [...INFO, ...further].map((field) => cell(info[field], quoted));
}

/** All samples of an evacuation as a table; what is known of it as a whole stands beside the first one. */
export function ConvertToCSV(test: EvacuationTest): string {
  const samples = Math.max(1, ...SERIES.map(([field]) => test[field]?.length ?? 0));
  const rows = Array.from({ length: samples }, (_, at) =>
    SERIES.map(([field, write]) => {
      const sample = test[field]?.[at];
      return sample === undefined || sample === null ? '' : write(sample);
    }),
  );
  rows[0].push(...SINGLE.map(([field, write]) => cell<unknown>(test[field], write)), ...infoCells(test.info));
  const header = [...SERIES, ...SINGLE].map(([field]): string => field);
  return [[...header, ...INFO], ...rows].map((cells) => `${cells.join(',')}\n`).join('');
}

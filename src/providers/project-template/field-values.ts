import { isRecord } from '../global-vars/records';
import type { TemplateEntry } from './template-tree';

type Fields = Record<string, unknown>;

/** What the fields of a template stand for, by the first word of their mapping. */
export interface TemplateRecords {
  projects?: object;
  sites?: object;
  equipment?: object;
  /** The measuring engine. */
  active?: object;
  /** These belong to this visit alone, whatever the system's record says. */
  visitPhotos?: object;
}

const fieldsOf = (record: unknown): Fields | undefined => (isRecord(record) ? record : undefined);

/** Forms fill these records, so a missing one is made. */
function within(record: Fields, key: string): Fields {
  return fieldsOf(record[key]) ?? ((record[key] = {}) as Fields);
}

/** The engine keeps a value itself, or among its readings. */
const liveValue = (engine: Fields, key: string): unknown =>
  engine[key] || fieldsOf(engine['data'])?.[key] || fieldsOf(engine['calculated'])?.[key];

/** The answer to a template's field, from the record that its mapping names. */
export function valueOf(records: TemplateRecords, field: TemplateEntry | undefined, key: string): unknown {
  if (!field) return null;
  if (!field.global_mapping) return field.value;
  const visitPhotos = fieldsOf(records.visitPhotos);
  if (visitPhotos && key in visitPhotos) return visitPhotos[key];
  const [base, ...inner] = field.global_mapping.split('.');
  const record = fieldsOf(records[base as keyof TemplateRecords]);
  if (!record || inner.length > 2) return undefined;
  if (base === 'active' && !inner.length) return liveValue(record, key);
  return inner.reduce(within, record)[key];
}

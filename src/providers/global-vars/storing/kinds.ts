import { isRecord } from '../records';
import type { MapName } from './stored-records';

type Kind = 'text' | 'plain' | 'named' | 'record' | 'records';

/** Fields that pages and the engine rely on, where they are set at all. */
const KINDS: Record<MapName, Record<string, Kind>> = {
  projects: {
    name: 'text',
    siteKey: 'text',
    equipmentKey: 'text',
    specialProjectType: 'text',
    notes: 'text',
    created_timestamp: 'text',
    workflow: 'record',
    title24: 'record',
    tests: 'records',
  },
  equipment: {
    name: 'text',
    targets: 'record',
    calculated: 'record',
    refrigerant: 'named',
    // Its older name, in the oldest records.
    active_refrigerant: 'named',
    photos: 'record',
    filters: 'records',
    benchmarks: 'records',
    title24: 'record',
    system_type: 'plain',
    metering_device: 'plain',
    efficiency_seasonal: 'plain',
    seerType: 'plain',
    heat_type: 'plain',
    fuel_type: 'plain',
    phase: 'plain',
    phase_ahu: 'plain',
    voltage_nominal: 'plain',
    voltage_nominal_ahu: 'plain',
    tonnage_nominal: 'plain',
    airflow_nominal: 'plain',
    airflow_rated: 'plain',
  },
  sites: {
    site_name: 'text',
    location: 'record',
    customer: 'record',
    title24: 'record',
    title24_project_information: 'record',
  },
};

const FITS: Record<Kind, (value: unknown) => boolean> = {
  text: (value) => typeof value === 'string',
  plain: (value) => typeof value !== 'object',
  named: (value) => isRecord(value) && typeof value['name'] === 'string',
  record: isRecord,
  records: (value) => Array.isArray(value) && value.every(isRecord),
};

/**
 * Puts fields of the wrong kind right where that is possible. The others are set aside in the record's own field
 * "unreadable", since a page would fail at them without a word.
 */
export function mended(map: MapName, record: Record<string, unknown>): Record<string, unknown> {
  const aside: Record<string, unknown> = {};
  for (const [field, kind] of Object.entries(KINDS[map])) {
    const value = record[field];
    if (value === undefined || value === null || FITS[kind](value)) continue;
    if (kind === 'text' && typeof value !== 'object') record[field] = String(value);
    else if (kind === 'named' && typeof value === 'string' && value) record[field] = { name: value };
    else {
      aside[field] = value;
      if (kind === 'records' && Array.isArray(value)) record[field] = value.filter(isRecord);
      else delete record[field];
    }
  }
  if (Object.keys(aside).length) record['unreadable'] = aside;
  return record;
}

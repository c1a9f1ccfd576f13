import { writeDate } from '../../global-vars/dates';
import { NAMEPLATES } from '../../global-vars/records';
import type { KeyValueStore } from '../../../platform/key-value-store';
import type { Dialogs } from '../../dialogs/dialogs';
import { extend } from '../../global-vars/copies';
import type { RecordsState } from './records-state';
import { makeID, type TestRecord } from './test-record';

/** The tests, the customer and the equipment of the current recording run, until its record is written. */
const TESTS = 'temporary_test_references';
const CUSTOMER = 'temporary_customer_references';
const EQUIPMENT = 'temporary_equip_references';
const RECORDS = 'record_references';

/** Lists and records were once stored as text of their own. */
async function read<T>(store: KeyValueStore, key: string): Promise<T | undefined> {
  const value = await store.get<T | string>(key);
  return (typeof value === 'string' ? (JSON.parse(value) as T | null) : value) ?? undefined;
}

async function readList<T>(store: KeyValueStore, key: string): Promise<T[]> {
  const list = await read<T[]>(store, key);
  return Array.isArray(list) ? list : [];
}

function tellNotSaved(dialogs: Pick<Dialogs, 'tell'>): void {
  const text = 'This device could not store the data. Free some storage, then save again.';
  void dialogs.tell('Record Not Saved', text, 'OK');
}

/** Adds a test to the current run. */
export const appendToRun = (
  { olderRecords, collaborators: { store } }: RecordsState,
  record: TestRecord,
): Promise<void> => olderRecords.add(() => store.append(TESTS, record));

const replace = ({ olderRecords, collaborators: { store } }: RecordsState, key: string, value: object): void =>
  void olderRecords.add(() => store.set(key, value)).catch(() => undefined);

const CUSTOMER_FIELDS = ['name', 'email', 'address', 'address2', 'city', 'state', 'zip', 'custPhoneNum'] as const;
export const EQUIPMENT_FIELDS = ['ahri_certificate', 'system_type', ...NAMEPLATES] as const;

/** A text for each of the fields, in their order. */
type Texts<Fields extends readonly string[]> = { [Index in keyof Fields]: string | null | undefined };
export type CustomerTexts = Texts<typeof CUSTOMER_FIELDS>;
export type EquipmentTexts = Texts<typeof EQUIPMENT_FIELDS>;

const named = (fields: readonly string[], texts: readonly unknown[]): object =>
  Object.fromEntries(fields.map((field, index) => [field, texts[index]]));

export const saveTemporaryCustomer = (engine: RecordsState, texts: CustomerTexts): void =>
  replace(engine, CUSTOMER, named(CUSTOMER_FIELDS, texts));

export const saveTemporaryEquipment = (engine: RecordsState, texts: EquipmentTexts): void =>
  replace(engine, EQUIPMENT, named(EQUIPMENT_FIELDS, texts));

const emptyTexts = (...names: string[]): Record<string, string> => Object.fromEntries(names.map((name) => [name, '']));

const superPinInfo = () => ({
  ...emptyTexts('localID', 'cloudID'),
  location_object: emptyTexts('address1', 'address2', 'city', 'state', 'zip', 'title'),
  ...emptyTexts('user_id', 'company_id', 'longitude', 'latitude', 'status', 'timestamps'),
});

const subPinInfo = () => ({
  ...emptyTexts('localID', 'cloudID', 'location_id'),
  obj: emptyTexts('title', 'description', 'model_num', 'serial_num', 'equip_make'),
  ...emptyTexts('longitude', 'latitude', 'type', 'status'),
});

type Named<Fields extends readonly string[]> = Partial<Record<Fields[number], string | null>>;

/** What one recording run leaves. Each of its tests lies in the store under its own identifier. */
export interface LegacyRecord {
  record_id: string;
  record_name: string;
  /** ms, as the other times. */
  timestamp_updated: number;
  info_obj: { notes: string };
  customer_info?: Named<typeof CUSTOMER_FIELDS>;
  equip_info?: Named<typeof EQUIPMENT_FIELDS>;
  /** The address of the site's map. */
  chartSrc: string;
  tests: Pick<TestRecord, 'test_id' | 'test_name' | 'type' | 'timestamp_created'>[];
  timestamp_created: number;
  superPinInfo: ReturnType<typeof superPinInfo>;
  subPinInfo: ReturnType<typeof subPinInfo>;
}

/**
 * Ends the run and writes its record. The temporary values go last, so that whatever interrupts this loses nothing;
 * a test that is saved in the meantime waits for its turn and starts the next run.
 */
export function saveData(engine: RecordsState): Promise<void> {
  const { store, clock } = engine.collaborators;
  const record_id = makeID();
  const start = engine.timestampStart ?? clock.now();
  const { chartSrc } = engine.mapGlobalVars;
  engine.timestampStart = null;
  const reference = {
    record_id,
    record_name: `Recorded on ${writeDate(new Date(start))}`,
    timestamp_updated: start,
  };

  const written = engine.olderRecords.add(async () => {
    const customer_info = await read<LegacyRecord['customer_info']>(store, CUSTOMER);
    const equip_info = await read<LegacyRecord['equip_info']>(store, EQUIPMENT);
    const tests: LegacyRecord['tests'] = [];
    for (const { test_id, type, timestamp_created, test_name, testInfo } of await readList<TestRecord>(store, TESTS)) {
      await store.set(test_id, extend({ ...testInfo }, { test_id, type, timestamp_created, test_name }));
      tests.push({ test_id, test_name, type, timestamp_created });
    }
    const record: LegacyRecord = {
      ...reference,
      info_obj: { notes: '' },
      customer_info,
      equip_info,
      chartSrc,
      tests,
      timestamp_created: start,
      superPinInfo: superPinInfo(),
      subPinInfo: subPinInfo(),
    };
    await store.set(record_id, record);
    await store.set(RECORDS, [...(await readList(store, RECORDS)), reference]);
    for (const key of [TESTS, CUSTOMER, EQUIPMENT]) await store.remove(key);
  });
  return written.catch(() => {
    engine.timestampStart = start;
    tellNotSaved(engine.collaborators.dialogs);
  });
}

/*
 * Drives the engine through snapshots and saves under a clock set by hand, then reads the store
 * directly. The reference list leads to the records, and a record to its tests. One case covers
 * successive runs, the other a write that fails.
 */
import { expect, it } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { engineInProject } from '../fixtures/records.fixture';
import type { TestRecord } from './test-record';

interface StoredRecord {
  record_id: string;
  record_name: string;
  timestamp_created: number;
  tests: TestRecord[];
  customer_info?: { name: string; custPhoneNum: string };
}

it('turns the run into a record; what is saved meanwhile belongs to the next one', async () => {
  let now = 1_000_000;
  const { engine, store } = engineInProject({}, { clock: { now: () => now } });
  Object.assign(engine.data, { pressure_evaporator: 118, superheat: 12 });
  engine.takeSnapshot('A/C System Snapshot');
  engine.saveTemoraryCustomer('Ann', '', '', '', '', '', '', '555');
  now = 2_000_000;
  // Not awaited yet: the start time is taken and cleared at once, so the next snapshot opens a run
  // at 2,000,000.
  const first = engine.saveData();
  engine.takeSnapshot('Refrigeration');
  await first;
  now = 3_000_000;
  await engine.saveData();
  // No run is open now, so the start falls back to the clock, 3,000,000.
  await engine.saveData();

  const references = (await store.get<StoredRecord[]>('record_references')) ?? [];
  const records = await Promise.all(references.map(({ record_id }) => store.get<StoredRecord>(record_id)));
  expect(records.map((record) => record?.timestamp_created)).toEqual([1_000_000, 2_000_000, 3_000_000]);
  expect(records.map((record) => record?.tests.map(({ type }) => type))).toEqual([
    ['A/C System Snapshot'],
    ['Refrigeration'],
    [],
  ]);
  expect(records.map((record) => record?.customer_info?.custPhoneNum)).toEqual(['555', undefined, undefined]);
  const test = records[0]?.tests[0];
  // The record itself lists no readings; they lie under the test's identifier.
  expect(await store.get(test?.test_id ?? '')).toMatchObject({ ...test, data: { superheat: 12 } });
  expect(await store.get('temporary_test_references')).toBeNull();
});

it('keeps the run when its record cannot be written', async () => {
  class FullStore extends MemoryStore {
    override async set(key: string, value: unknown): Promise<void> {
      // This list is written after the record but before the temporary keys are removed, so
      // failing here leaves them.
      if (key === 'record_references') throw new Error('full');
      return super.set(key, value);
    }
  }
  const { engine, store, told } = engineInProject({}, { store: new FullStore(), clock: { now: () => 5 } });
  engine.takeSnapshot('Refrigeration');
  await engine.saveData();
  expect(told).toEqual(['Record Not Saved']);
  // Cleared when saving began, then put back by the failure.
  expect(engine.timestampStart).toBe(5);
  expect(await store.get('temporary_test_references')).toHaveLength(1);
});

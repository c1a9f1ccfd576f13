/*
 * Runs StoredRuns against a real engine and its store. savedRuns leaves two stored records, with
 * two tests and one, and a third run that is still open, so the tests can change both finished
 * records and the current run. Reads go through runs.latest when earlier changes have to be waited
 * for, and straight to the store when the point is what was written.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import type { LegacyRecord } from '../../../providers/engine/saved-tests/older-records';
import type { TestRecord } from '../../../providers/engine/saved-tests/test-record';
import { StoredRuns, type StoredRunsNeeds } from './stored-runs';

type Reference = Pick<LegacyRecord, 'record_id' | 'record_name' | 'timestamp_updated'>;

/** A run with two tests has been saved, then another, and a third one has begun. */
async function savedRuns() {
  // The snapshots between two calls of saveData belong to one run, so the first record gets two
  // tests.
  const { engine, store, globals } = engineInProject({});
  const takeTest = () => engine.takeSnapshot('A/C System Snapshot');
  takeTest();
  takeTest();
  await engine.saveData();
  takeTest();
  await engine.saveData();
  // Not saved, which leaves this test in the list of the current run.
  takeTest();
  const runs = new StoredRuns({ vars: globals, engine: engine as unknown as StoredRunsNeeds['engine'] });
  const references = async () => (await runs.latest<Reference[]>('record_references')) ?? [];
  // The first entry belongs to the run that was saved first, the one with two tests.
  const [{ record_id }] = await references();
  const record = (await runs.latest<LegacyRecord>(record_id))!;
  return { engine, store, runs, references, record };
}

describe('records of the older layout', () => {
  let saved: Awaited<ReturnType<typeof savedRuns>>;
  // Built anew for each test, because the tests change the record and the store.
  beforeEach(async () => void (saved = await savedRuns()));

  it('get a name and a time in both places, also where they were stored as text', async () => {
    const { runs, record, references, store } = saved;
    // Puts the list back as JSON text, the form that read has to parse before saveRecord can find
    // the entry.
    await store.set('record_references', JSON.stringify(await references()));
    await runs.saveRecord({ ...record, record_name: 'Roof', timestamp_updated: 7 });
    // The empty object matches the second entry whatever it holds; it only fixes the length of the
    // list at two.
    expect(await references()).toMatchObject([{ record_name: 'Roof', timestamp_updated: 7 }, {}]);
    expect(await store.get(record.record_id)).toMatchObject({ record_name: 'Roof', timestamp_updated: 7 });
  });

  it('lose one test after the other, and go with the last one', async () => {
    const { runs, record, references, store } = saved;
    const [one, two] = record.tests;
    // The caller takes the test out of the record first; deleteTest looks only at what is left.
    // One test left means that the record is stored again, none that it is deleted.
    record.tests = [two];
    await runs.deleteTest(record, one.test_id);
    expect(await store.get(one.test_id)).toBeNull();
    expect(await store.get(record.record_id)).toMatchObject({ tests: [{ test_id: two.test_id }] });

    record.tests = [];
    await runs.deleteTest(record, two.test_id);
    expect([await store.get(two.test_id), await store.get(record.record_id)]).toEqual([null, null]);
    // Of the two references the one to the deleted record has gone.
    expect(await references()).toHaveLength(1);
  });

  it('know their tests by the names that these have got', async () => {
    const { runs, record, store } = saved;
    const { test_id } = record.tests[1];
    const test = (await runs.latest<TestRecord>(test_id))!;
    await runs.renameTest({ ...test, test_name: 'After the repair' }, record.record_id);
    // The list in the record and the test under its own key both carry the name, so both are
    // checked.
    expect(await store.get(record.record_id)).toMatchObject({ tests: [{}, { test_name: 'After the repair' }] });
    expect(await store.get(test_id)).toMatchObject({ test_name: 'After the repair', data: {} });
  });

  it('take over what was written about a test while its run went on', async () => {
    const { engine, runs, references } = saved;
    // The current run is kept as a list of its tests, and it holds one so far.
    const [{ test_id, testInfo }] = (await runs.latest<TestRecord[]>('temporary_test_references'))!;
    const test = { ...testInfo, test_id, test_name: 'Before lunch', notes: 'Windy' };
    // Neither change is awaited. The saving below still has to find both, as they were begun
    // before it.
    void runs.renameTest(test, '');
    void runs.saveNotes(test, '');
    // Saved in the meantime.
    engine.takeSnapshot('Refrigeration');
    await engine.saveData();
    // A newly saved run is added at the end of the references.
    const newest = (await references()).at(-1)!;
    const { tests } = (await runs.latest<LegacyRecord>(newest.record_id))!;
    expect(tests).toMatchObject([{ test_name: 'Before lunch' }, { type: 'Refrigeration' }]);
    expect(await runs.latest(test_id)).toMatchObject({ test_name: 'Before lunch', notes: 'Windy' });
  });
});

import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { LegacyRecord } from '../../../providers/engine/saved-tests/older-records';
import type { TestRecord } from '../../../providers/engine/saved-tests/test-record';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';

/** The tests of the current recording run. */
const RUN = 'temporary_test_references';
const RECORDS = 'record_references';

type Reference = Pick<LegacyRecord, 'record_id' | 'record_name' | 'timestamp_updated'>;
/** A test as it lies in the store under its own identifier. */
export interface LegacyTest {
  test_id: string;
  test_name?: string;
  notes?: string;
}

export interface StoredRunsNeeds {
  vars: Pick<GlobalVars, 'keepTrying'>;
  engine: Pick<RAVAzedavo, 'olderRecords' | 'collaborators'>;
}

/** What the recording runs of the older layout keep in the store. Each change waits for the one before it. */
export class StoredRuns {
  constructor(private readonly needs: StoredRunsNeeds) {}

  /** A stored value with all changes that were begun before. */
  latest<T>(key: string): Promise<T | undefined> {
    return this.needs.engine.olderRecords.add(() => this.read<T>(key));
  }

  /** A stored value, also one that was once stored as text; undefined when there is none that can be read. */
  private async read<T>(key: string): Promise<T | undefined> {
    const value = await this.needs.engine.collaborators.store.get<T | string>(key);
    if (typeof value !== 'string') return value ?? undefined;
    try {
      return (JSON.parse(value) as T | null) ?? undefined;
    } catch {
      return undefined;
    }
  }

  /** Stores a record's name and time with its entry in the list of all records. */
  saveRecord(record: LegacyRecord): Promise<void> {
    const { record_id, record_name, timestamp_updated } = record;
    return this.change(async () => {
      const list = await this.readList<Reference>(RECORDS);
      const entry = list.find((reference) => reference.record_id === record_id);
      if (entry) Object.assign(entry, { record_name, timestamp_updated });
      return { [record_id]: record, ...(entry && { [RECORDS]: list }) };
    });
  }

  /** Takes a test away, and stores the record without it; with its last test the record goes, too. */
  deleteTest(record: LegacyRecord, test: string): Promise<void> {
    return this.change(async () => {
      if (record.tests.length) return { [test]: null, [record.record_id]: record };
      const list = await this.readList<Reference>(RECORDS);
      const others = list.filter(({ record_id }) => record_id !== record.record_id);
      return { [test]: null, [record.record_id]: null, [RECORDS]: others };
    });
  }

  /** Stores a test's name where it is listed: in its record, or in the current run. */
  renameTest(test: LegacyTest, recordID: string): Promise<void> {
    return this.change(async () => {
      const record = recordID ? await this.read<LegacyRecord>(recordID) : undefined;
      const tests = recordID ? record?.tests : await this.readList<TestRecord>(RUN);
      const entry = tests?.find(({ test_id }) => test_id === test.test_id);
      if (entry) entry.test_name = test.test_name;
      if (record) return { [recordID]: record, [test.test_id]: test };
      return entry ? { [RUN]: tests } : {};
    });
  }

  /** Stores a test with its notes. The current run notes them, too, since its record is written from that. */
  saveNotes(test: LegacyTest, recordID: string): Promise<void> {
    return this.change(async () => {
      const run = recordID ? [] : await this.readList<TestRecord>(RUN);
      const entry = run.find(({ test_id }) => test_id === test.test_id);
      if (entry) (entry.testInfo ??= {})['notes'] = test.notes;
      return { [test.test_id]: test, ...(entry && { [RUN]: run }) };
    });
  }

  private async readList<T>(key: string): Promise<T[]> {
    const list = await this.read<T[]>(key);
    return Array.isArray(list) ? list : [];
  }

  /** Writes all values together; those that are null go. */
  private change(values: () => Promise<Record<string, unknown>>): Promise<void> {
    const { engine, vars } = this.needs;
    const write = async (): Promise<void> => engine.collaborators.store.change(new Map(Object.entries(await values())));
    return vars.keepTrying(() => engine.olderRecords.add(write));
  }
}

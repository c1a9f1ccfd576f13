import { describe, expect, it } from 'vitest';
import { MemoryStore, MemoryTable } from './memory-store';
import { JoinedReads } from './joined-reads';
import { QueuedStore } from './queued-store';

/** Writes end in the order in which the test lets them, and may fail. */
class SlowTable extends MemoryTable {
  readonly written: (string | null)[] = [];
  failing = false;

  override async change(texts: ReadonlyMap<string, string | null>): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, this.written.length ? 0 : 5));
    this.written.push(...texts.values());
    if (this.failing) throw new Error('No space left');
    await super.change(texts);
  }
}

function slowStore() {
  const table = new SlowTable(new Map());
  return { table, store: new QueuedStore(async () => table) };
}

describe('QueuedStore', () => {
  it('keeps a value as it was at the call', async () => {
    const store = new MemoryStore();
    const record = { name: 'first' };
    const written = store.set('record', record);
    record.name = 'half edited';
    await written;
    expect(await store.get('record')).toEqual({ name: 'first' });
  });

  it('lets the last of several quick calls win, and a read sees the writes before it', async () => {
    const { table, store } = slowStore();
    void store.set('key', 1);
    await Promise.resolve();
    await Promise.resolve();
    for (const value of [2, 3, 4]) void store.set('key', value);
    expect(await store.get('key')).toBe(4);
    expect(table.written.at(-1)).toBe('4');
    void store.set('key', 5);
    void store.remove('key');
    expect(await store.get('key')).toBeNull();
  });

  it('adds an item to the list that was written before it, and not to a later one', async () => {
    const { store } = slowStore();
    void store.set('list', [1]);
    void store.append('list', 2);
    expect(await store.get('list')).toEqual([1, 2]);
    void store.set('list', ['a']);
    void store.append('list', 'b');
    void store.set('list', ['c']);
    expect(await store.get('list')).toEqual(['c']);
  });

  it('keeps a change of several values in its turn among the writes of each', async () => {
    const { store } = slowStore();
    void store.set('a', 1);
    void store.set('b', 1);
    void store.change(
      new Map([
        ['a', 2],
        ['b', null],
      ]),
    );
    void store.set('a', 3);
    expect(await store.list('')).toEqual([['a', 3]]);
  });

  it('gives a value that lies in another form to whoever asks for it, until somebody writes it himself', async () => {
    const store = new MemoryStore();
    store.answer('sum', async () => 42);
    expect(await store.get('sum')).toBe(42);
    await store.set('sum', 7);
    expect(await store.get('sum')).toBe(7);
  });

  it('goes on after a failed write', async () => {
    const { table, store } = slowStore();
    table.failing = true;
    await expect(store.set('key', 1)).rejects.toThrow('No space left');
    table.failing = false;
    await store.set('key', 2);
    expect(await store.get('key')).toBe(2);
  });

  it('writes a value that is stored already only when something else may have taken its place', async () => {
    const { table, store } = slowStore();
    await table.change(new Map([['on', 'true']]));
    await store.get('on');
    await store.set('on', true);
    expect(table.written).toEqual(['true']);
    table.failing = true;
    await expect(store.set('on', false)).rejects.toThrow();
    table.failing = false;
    await store.set('on', true);
    void store.set('on', false);
    await store.set('on', true);
    await store.append('on', 1);
    await store.set('on', true);
    expect(table.written).toEqual(['true', 'false', 'true', 'true', '[1]', 'true']);
    expect(await store.get('on')).toBe(true);
  });

  it('tries again when the device was not ready to open its store', async () => {
    let attempts = 0;
    const store = new QueuedStore(async () => {
      if (!attempts++) throw new Error('locked');
      return new MemoryTable(new Map([['key', '"there"']]));
    });
    await expect(store.get('key')).rejects.toThrow('locked');
    expect(await store.get('key')).toBe('there');
  });

  it('gives a damaged text as it stands, and nothing for a value that is unset', async () => {
    const store = new MemoryStore(new Map([['project_list', '{"a":{"na']]));
    expect(await store.get('project_list')).toBe('{"a":{"na');
    await store.set('company_logo', undefined);
    expect(await store.get('company_logo')).toBeNull();
  });
});

it('reads in one call what is asked for in one moment, and loses only the value that cannot be read', async () => {
  const calls: string[][] = [];
  const reads = new JoinedReads(async (keys) => {
    calls.push(keys);
    if (keys.includes('damaged')) throw new Error('damaged');
    return new Map(keys.map((key) => [key, `text of ${key}`]));
  });
  const read = (...keys: string[]) => Promise.allSettled(keys.map((key) => reads.read(key)));
  expect(await read('a', 'b', 'a')).toMatchObject([
    { value: 'text of a' },
    { value: 'text of b' },
    { value: 'text of a' },
  ]);
  expect(calls).toEqual([['a', 'b']]);
  expect(await read('a', 'damaged')).toMatchObject([{ value: 'text of a' }, { status: 'rejected' }]);
});

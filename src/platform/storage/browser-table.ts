import { createStore, promisifyRequest } from 'idb-keyval';
import { JoinedReads } from './joined-reads';
import { withItem } from './list-text';
import type { TextTable } from './text-table';

/** Where the items lie that were added to a list since it was last written: under its key and their number. */
const addedTo = (key: string): IDBKeyRange => IDBKeyRange.bound([key], [key, []]);

/** The browser's own database "zelvora", with one object store "values". */
export class BrowserTable implements TextTable {
  private readonly values = createStore('zelvora', 'values');
  private readonly reads = new JoinedReads((keys) =>
    this.values('readonly', async (values) => {
      const found = keys.map((key) => ({ key, text: values.get(key), items: values.getAll(addedTo(key)) }));
      await promisifyRequest(values.transaction);
      return new Map(
        found.map(({ key, text, items }) => [
          key,
          items.result.length ? withItem(text.result, items.result.join(',')) : (text.result as unknown),
        ]),
      );
    }),
  );

  async open(): Promise<void> {
    await this.values('readonly', () => undefined);
  }

  read(key: string): Promise<unknown> {
    return this.reads.read(key);
  }

  list(beginning: string, after: string, count: number): Promise<[string, unknown][]> {
    const start = after > beginning ? after : beginning;
    const range = IDBKeyRange.bound(start, `${beginning}\uffff`, start === after);
    return this.values('readonly', async (values) => {
      const [keys, texts] = [values.getAllKeys(range, count), values.getAll(range, count)];
      await promisifyRequest(values.transaction);
      return keys.result.map((key, index) => [String(key), texts.result[index] as unknown]);
    });
  }

  change(texts: ReadonlyMap<string, string | null>): Promise<void> {
    return this.values('readwrite', (values) => {
      try {
        for (const [key, text] of texts) {
          values.delete(addedTo(key));
          if (text === null) values.delete(key);
          else values.put(text, key);
        }
      } catch (error) {
        // The database would keep what came before it, such as a text that is too long.
        values.transaction.abort();
        throw error;
      }
      // A page that is just being closed cannot wait for the database to commit by itself.
      values.transaction.commit();
      return promisifyRequest(values.transaction);
    });
  }

  append(key: string, item: string): Promise<void> {
    return this.values('readwrite', (values) => {
      const added = values.count(addedTo(key));
      added.onsuccess = () => values.put(item, [key, added.result]);
      return promisifyRequest(values.transaction);
    });
  }
}

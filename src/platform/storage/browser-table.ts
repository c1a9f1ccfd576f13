import { createStore, promisifyRequest } from 'idb-keyval';
import { withItem } from './list-text';
import type { TextTable } from './text-table';

/** Where the items lie that were added to a list since it was last written: under its key and their number. */
const addedTo = (key: string): IDBKeyRange => IDBKeyRange.bound([key], [key, []]);

/** The browser's own database "zelvora", with one object store "values". */
export class BrowserTable implements TextTable {
  private readonly values = createStore('zelvora', 'values');

  async open(): Promise<void> {}

  read(key: string): Promise<unknown> {
    return this.values('readonly', async (values) => {
      const [text, items] = await Promise.all([
        promisifyRequest<unknown>(values.get(key)),
        promisifyRequest<string[]>(values.getAll(addedTo(key))),
      ]);
      return items.length ? withItem(text, items.join(',')) : text;
    });
  }

  write(key: string, text: string): Promise<void> {
    return this.values('readwrite', (values) => {
      values.delete(addedTo(key));
      values.put(text, key);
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

  remove(key: string): Promise<void> {
    return this.values('readwrite', (values) => {
      values.delete(addedTo(key));
      values.delete(key);
      return promisifyRequest(values.transaction);
    });
  }
}

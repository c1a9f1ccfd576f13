import { createStore, del, get, set } from 'idb-keyval';
import type { TextTable } from './text-table';

/** The browser's own database "zelvora", with one object store "values". */
export class BrowserTable implements TextTable {
  private readonly values = createStore('zelvora', 'values');

  async open(): Promise<void> {}

  read(key: string): Promise<unknown> {
    return get(key, this.values);
  }

  write(key: string, text: string): Promise<void> {
    return set(key, text, this.values);
  }

  remove(key: string): Promise<void> {
    return del(key, this.values);
  }
}

import { withItem } from './list-text';
import { QueuedStore } from './queued-store';
import type { TextTable } from './text-table';

/** Keeps its texts in a map, for tests and scripts; two stores over one map are two runs of the app. */
export class MemoryTable implements TextTable {
  constructor(readonly texts: Map<string, string>) {}

  async open(): Promise<void> {}

  async read(key: string): Promise<string | null> {
    return this.texts.get(key) ?? null;
  }

  async write(key: string, text: string): Promise<void> {
    this.texts.set(key, text);
  }

  async append(key: string, item: string): Promise<void> {
    await this.write(key, withItem(this.texts.get(key), item));
  }

  async remove(key: string): Promise<void> {
    this.texts.delete(key);
  }
}

export class MemoryStore extends QueuedStore {
  constructor(readonly texts = new Map<string, string>()) {
    super(async () => new MemoryTable(texts));
  }
}

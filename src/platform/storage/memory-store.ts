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

  async list(beginning: string, after: string, count: number): Promise<[string, unknown][]> {
    const keys = [...this.texts.keys()].filter((key) => key.startsWith(beginning) && key > after);
    return keys
      .sort()
      .slice(0, count)
      .map((key) => [key, this.texts.get(key)]);
  }

  async change(texts: ReadonlyMap<string, string | null>): Promise<void> {
    for (const [key, text] of texts)
      if (text === null) this.texts.delete(key);
      else this.texts.set(key, text);
  }

  async append(key: string, item: string): Promise<void> {
    await this.change(new Map([[key, withItem(this.texts.get(key), item)]]));
  }
}

export class MemoryStore extends QueuedStore {
  constructor(readonly texts = new Map<string, string>()) {
    super(async () => new MemoryTable(texts));
  }
}

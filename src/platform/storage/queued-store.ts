import type { KeyValueStore } from '../key-value-store';
import { JsonText } from './json-text';
import type { TextTable } from './text-table';

interface Waiting {
  /** Null removes the key. */
  text: string | null;
  done: Promise<void>;
}

/**
 * Puts an ordered queue per key in front of a table, and turns values into text at the call.
 * Of several writes that wait for the same key only the newest is carried out, and settles them all.
 */
export class QueuedStore implements KeyValueStore {
  private table?: Promise<TextTable>;
  private readonly last = new Map<string, Promise<unknown>>();
  private readonly waiting = new Map<string, Waiting>();

  /** The table is made when it is first needed. */
  constructor(private readonly makeTable: () => Promise<TextTable>) {}

  async ready(): Promise<void> {
    await this.opened();
  }

  async get<T>(key: string): Promise<T | null> {
    const stored = await this.queue(key, (table) => table.read(key));
    return fromText(stored) as T | null;
  }

  set(key: string, value: unknown): Promise<void> {
    return this.put(key, value instanceof JsonText ? value.text : (JSON.stringify(value) ?? null));
  }

  append(key: string, item: unknown): Promise<void> {
    const text = JSON.stringify(item) ?? 'null';
    // A later value must not slip into a write that waits before this one.
    this.waiting.delete(key);
    return this.queue(key, (table) => table.append(key, text));
  }

  remove(key: string): Promise<void> {
    return this.put(key, null);
  }

  private put(key: string, text: string | null): Promise<void> {
    const waiting = this.waiting.get(key);
    if (waiting) {
      waiting.text = text;
      return waiting.done;
    }
    const write: Waiting = { text, done: Promise.resolve() };
    this.waiting.set(key, write);
    write.done = this.queue(key, (table) => {
      this.waiting.delete(key);
      return write.text === null ? table.remove(key) : table.write(key, write.text);
    });
    return write.done;
  }

  private queue<T>(key: string, work: (table: TextTable) => Promise<T>): Promise<T> {
    const before = this.last.get(key) ?? Promise.resolve();
    const result = before.then(() => this.opened()).then(work);
    const settled = result.then(
      () => undefined,
      () => undefined,
    );
    this.last.set(key, settled);
    void settled.then(() => {
      if (this.last.get(key) === settled) this.last.delete(key);
    });
    return result;
  }

  private opened(): Promise<TextTable> {
    this.table ??= this.makeTable().then(async (table) => {
      await table.open();
      return table;
    });
    this.table.catch(() => (this.table = undefined));
    return this.table;
  }
}

/** Text that is no JSON is given as it stands: its reader knows best what to do with a damaged value. */
function fromText(stored: unknown): unknown {
  if (typeof stored !== 'string') return stored ?? null;
  try {
    return JSON.parse(stored);
  } catch {
    return stored;
  }
}

import type { KeyValueStore } from '../key-value-store';
import type { TextTable } from './text-table';

/** Characters. */
const SHORT = 100;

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
  /** Short texts as they stand in the table, so that a setting is not written again at each start. */
  private readonly stored = new Map<string, unknown>();
  private readonly answers = new Map<string, () => Promise<unknown>>();

  /** The table is made when it is first needed. */
  constructor(private readonly makeTable: () => Promise<TextTable>) {}

  async ready(): Promise<void> {
    await this.opened();
  }

  async get<T>(key: string): Promise<T | null> {
    const read = this.answers.get(key) ?? (() => this.read(key));
    return ((await read()) ?? null) as T | null;
  }

  async read(key: string): Promise<unknown> {
    const text = await this.queue([key], async (table) => this.note(key, await table.read(key)));
    return fromText(text);
  }

  async list(beginning: string, after = '', count = 2 ** 31): Promise<[string, unknown][]> {
    const keys = [...this.last.keys()].filter((key) => key.startsWith(beginning));
    const found = await this.queue(keys, (table) => table.list(beginning, after, count));
    return found.map(([key, text]) => [key, fromText(text)]);
  }

  set(key: string, value: unknown): Promise<void> {
    return this.put(key, toText(value));
  }

  change(values: ReadonlyMap<string, unknown>): Promise<void> {
    const texts = new Map([...values].map(([key, value]) => [key, toText(value)]));
    const keys = [...texts.keys()];
    // Nobody may slip a later value into a write that waits before this one.
    for (const key of keys) this.waiting.delete(key);
    return this.queue(keys, (table) => this.write(table, texts));
  }

  append(key: string, item: unknown): Promise<void> {
    const text = JSON.stringify(item) ?? 'null';
    this.waiting.delete(key);
    return this.queue([key], (table) => {
      this.stored.delete(key);
      return table.append(key, text);
    });
  }

  remove(key: string): Promise<void> {
    return this.put(key, null);
  }

  answer(key: string, read: () => Promise<unknown>): void {
    this.answers.set(key, read);
  }

  private put(key: string, text: string | null): Promise<void> {
    // Once a value is written under this key, it is given back as it is.
    this.answers.delete(key);
    // Nothing is under way that could still change it.
    if (text !== null && !this.last.has(key) && this.stored.get(key) === text) return Promise.resolve();
    const waiting = this.waiting.get(key);
    if (waiting) {
      waiting.text = text;
      return waiting.done;
    }
    const write: Waiting = { text, done: Promise.resolve() };
    this.waiting.set(key, write);
    write.done = this.queue([key], (table) => {
      if (this.waiting.get(key) === write) this.waiting.delete(key);
      return this.write(table, new Map([[key, write.text]]));
    });
    return write.done;
  }

  private async write(table: TextTable, texts: ReadonlyMap<string, string | null>): Promise<void> {
    for (const key of texts.keys()) this.stored.delete(key);
    await table.change(texts);
    for (const [key, text] of texts) this.note(key, text);
  }

  private note(key: string, text: unknown): unknown {
    if (typeof text === 'string' && text.length < SHORT) this.stored.set(key, text);
    return text;
  }

  /** Starts when everything before it that concerns one of these keys has ended. */
  private queue<T>(keys: string[], work: (table: TextTable) => Promise<T>): Promise<T> {
    const before = Promise.all(keys.map((key) => this.last.get(key)));
    const result = before.then(() => this.opened()).then(work);
    const settled = result.then(
      () => undefined,
      () => undefined,
    );
    for (const key of keys) this.last.set(key, settled);
    void settled.then(() => {
      for (const key of keys) if (this.last.get(key) === settled) this.last.delete(key);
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

/** Null for a value that is unset: its key goes. */
const toText = (value: unknown): string | null => (value === null ? null : (JSON.stringify(value) ?? null));

/** Text that is no JSON is given as it stands: its reader knows best what to do with a damaged value. */
function fromText(stored: unknown): unknown {
  if (typeof stored !== 'string') return stored ?? undefined;
  try {
    return JSON.parse(stored);
  } catch {
    return stored;
  }
}

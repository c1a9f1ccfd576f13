/**
 * Small values and whole record maps under text keys.
 * A value is turned into text when it is handed over; writes to one key land in the order they were started.
 */
export interface KeyValueStore {
  ready(): Promise<void>;
  get<T>(key: string): Promise<T | null>;
  /** What lies under the key itself, though another answers for it; undefined when nothing does. */
  read(key: string): Promise<unknown>;
  /** Keys and values of those keys that begin so: at most `count`, by key, from behind `after`. */
  list(beginning: string, after?: string, count?: number): Promise<[key: string, value: unknown][]>;
  set(key: string, value: unknown): Promise<void>;
  /** Sets several values, and removes those that are null: all of them, or none when something fails. */
  change(values: ReadonlyMap<string, unknown>): Promise<void>;
  /** Adds an item to a stored list, however long that is. */
  append(key: string, item: unknown): Promise<void>;
  remove(key: string): Promise<void>;
  /** From now on, `get` of this key gives what `read` puts together: the value lies in the store in another form. */
  answer(key: string, read: () => Promise<unknown>): void;
}

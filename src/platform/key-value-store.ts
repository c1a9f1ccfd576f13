/**
 * Small values and whole record maps under text keys.
 * A value is turned into text when `set` is called; writes to one key land in the order they were started.
 */
export interface KeyValueStore {
  ready(): Promise<void>;
  get<T>(key: string): Promise<T | null>;
  set(key: string, value: unknown): Promise<void>;
  /** Adds an item to a stored list, however long that is. */
  append(key: string, item: unknown): Promise<void>;
  remove(key: string): Promise<void>;
}

/** Texts under keys: what a store of the device does, with no order among its calls. */
export interface TextTable {
  open(): Promise<void>;
  read(key: string): Promise<unknown>;
  /** Keys and texts of those keys that begin so: at most `count`, by key, from behind `after`. */
  list(beginning: string, after: string, count: number): Promise<[key: string, text: unknown][]>;
  /** Writes every text, and removes the keys without one: all of them, or none when something fails. */
  change(texts: ReadonlyMap<string, string | null>): Promise<void>;
  /** Adds the text of one more item to the list under that key. */
  append(key: string, item: string): Promise<void>;
}

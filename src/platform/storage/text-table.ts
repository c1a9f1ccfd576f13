/** Texts under keys: what a store of the device does, with no order among its calls. */
export interface TextTable {
  open(): Promise<void>;
  read(key: string): Promise<unknown>;
  write(key: string, text: string): Promise<void>;
  /** Adds the text of one more item to the list under that key. */
  append(key: string, item: string): Promise<void>;
  remove(key: string): Promise<void>;
}

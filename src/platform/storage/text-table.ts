/** Texts under keys: what a store of the device does, with no order among its calls. */
export interface TextTable {
  open(): Promise<void>;
  read(key: string): Promise<unknown>;
  write(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

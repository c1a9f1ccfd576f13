export interface SerialDevice {
  id: string;
  name?: string;
  address?: string;
  uuid?: string;
}

/** Classic Bluetooth with one paired device at a time. The wireless manifold hub alone uses it. */
export interface SerialLink {
  /** The paired devices; rejects where there is no serial link. */
  list(): Promise<SerialDevice[]>;
  /** `onDown` is also called after `disconnect`. */
  connect(target: string, onUp: () => void, onDown: (error?: Error) => void): void;
  /** Each chunk ends with the delimiter, and arrives where the screen does not notice it. */
  subscribe(delimiter: string, onText: (chunk: string) => void): void;
  /** Android takes the text in Base64. */
  write(text: string): Promise<void>;
  disconnect(): Promise<void>;
}

export interface SerialDevice {
  id: string;
  name?: string;
  address?: string;
  uuid?: string;
}
export interface SerialLink {
  // the wireless manifold hub alone uses it
  list(): Promise<SerialDevice[]>; // paired devices; rejects where there is no serial link
  connect(target: string, onUp: () => void, onDown: (e?: Error) => void): void; // onDown also after disconnect()
  subscribe(delimiter: string, onText: (chunk: string) => void): void; // chunk ends with it; unnoticed by the screen
  write(text: string): Promise<void>; // Android: Base64, decoded before sending
  disconnect(): Promise<void>;
}

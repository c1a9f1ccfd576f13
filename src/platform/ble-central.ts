export type Uuid = string; // "fff0" or 128-bit, any case; compared expanded, lower-case
export interface Advertisement {
  id: string; // stable; becomes SavedDevice.id
  name?: string; // advertised name
  rssi?: number; // absent when reported as 0 or 127
  raw?: Uint8Array; // Android: whole record from its first length byte
  manufacturerData?: Uint8Array; // iOS: with the two company bytes in front
  serviceUuids?: Uuid[]; // iOS: advertised services, in order
}
export interface ScanOptions {
  services: Uuid[]; // [] = unfiltered; else any one must be advertised
  duplicates: boolean; // false: each device once per scan; true: every packet
}
export interface ScanHandle {
  stop(): Promise<void>;
} // ends its own scan only
export interface Peripheral {
  id: string;
  name?: string;
  services: Uuid[];
}

/** Advertisements and notified values arrive where the screen does not notice them; all else where it does. */
export interface BleCentral {
  isEnabled(): Promise<boolean>;
  requestEnable(): Promise<void>; // Android only; rejects when refused
  /** Replaces any running scan. onError reports a failed start; callers' timers go on. */
  startScan(o: ScanOptions, onResult: (a: Advertisement) => void, onError?: (e: Error) => void): ScanHandle;
  /** Rejects if never connected. onLost: once, for a later loss not asked for by disconnect(). */
  connect(id: string, onLost: (e?: Error) => void): Promise<Peripheral>;
  disconnect(id: string): Promise<void>; // always settles, also when not connected
  read(id: string, service: Uuid, characteristic: Uuid): Promise<Uint8Array>;
  /** Acknowledged; up to 500 bytes on Android. The layer queues all calls of one device. */
  write(id: string, service: Uuid, characteristic: Uuid, value: Uint8Array): Promise<void>;
  notify(
    id: string,
    service: Uuid,
    characteristic: Uuid,
    onValue: (v: Uint8Array) => void,
    onError: (e: Error) => void,
  ): void; // ends with the link
}

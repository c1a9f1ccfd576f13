import type { Refusal } from './refusal';

/** "fff0" or 128 bits, in any case. */
export type Uuid = string;

export interface Advertisement {
  /** Stays the same, so that a saved tool is found again by it. */
  id: string;
  name?: string;
  /** dBm; absent when the phone does not know it. */
  rssi?: number;
  /** Android: the whole record from its first length byte on. */
  raw?: Uint8Array;
  /** iOS: with the two bytes of the maker's number in front. */
  manufacturerData?: Uint8Array;
  /** The advertised services, in their order. */
  serviceUuids?: Uuid[];
}

export interface ScanOptions {
  /** Any one of them must be advertised; none finds every device. */
  services: Uuid[];
  /** Reports every packet, not each device once. */
  duplicates: boolean;
}

export interface ScanHandle {
  /** Ends its own scan only. */
  stop(): Promise<void>;
}

export interface Peripheral {
  id: string;
  name?: string;
  services: Uuid[];
}

/**
 * Bluetooth Low Energy. Advertisements and notified values arrive where the screen does not notice them; all else where
 * it does. The calls of one device wait for each other.
 */
export interface BleCentral {
  /** What the phone's settings kept from the app at its last try. */
  readonly refusal?: Refusal;
  isEnabled(): Promise<boolean>;
  /** Android only; rejects when the user refuses. */
  requestEnable(): Promise<void>;
  /** Runs beside other scans, until it is stopped. `onError` reports that the scan could not start. */
  startScan(
    options: ScanOptions,
    onResult: (advertisement: Advertisement) => void,
    onError?: (error: Error) => void,
  ): ScanHandle;
  /**
   * Rejects when no link comes about. `onLost` is called once, for a later loss that `disconnect` did not ask for, such as
   * by Bluetooth being switched off.
   */
  connect(id: string, onLost: (error?: Error) => void): Promise<Peripheral>;
  /** Never rejects, also when there is no link. An attempt to connect that is under way rejects at once. */
  disconnect(id: string): Promise<void>;
  read(id: string, service: Uuid, characteristic: Uuid): Promise<Uint8Array>;
  /** Resolves when the device has confirmed it. Android takes up to 500 bytes. */
  write(id: string, service: Uuid, characteristic: Uuid, value: Uint8Array): Promise<void>;
  /** Ends with the link. */
  notify(
    id: string,
    service: Uuid,
    characteristic: Uuid,
    onValue: (value: Uint8Array) => void,
    onError: (error: Error) => void,
  ): void;
}

import type { Observable } from 'rxjs';
import type { SavedDevice } from './saved-device';

/** One probe as its family driver holds it. Every missing value is null. */
export interface ProbeStatus {
  serial: string;
  /** Bluetooth identifier; only the families that connect know it. */
  id?: string;
  /** Only the SMART Pro/R probes bear one. */
  name?: string;
  /** "Pressure", "Line Temperature", "Hygrometer" ... */
  type: string | null;
  model: string | null;
  firmware?: string;
  switch_position?: number;
  /** The slot this probe feeds. */
  mapping: string | null;
  rssi?: number | null;
  battery?: number | null;
  value: number | string | null;
  unit: string | null;
  value2?: number | string | null;
  unit2?: string | null;
  /** Digits to show: `decimals` in the advertising families, `dec` in the connecting ones. */
  decimals?: string | null;
  dec?: string | null;
  /** Milliseconds since the epoch. */
  last_measured: number;
  /** 3 (lively) to 0 (silent). */
  activity: number;
  zero?: number;
  offset?: number;
  label?: string | null;
  /** The user has disconnected it: it is not connected again before he asks for it. */
  isLetGo?: boolean;
}

export type Timer = ReturnType<typeof setTimeout>;

/** What the connection manager needs of every probe family. */
export interface ProbeFamily {
  /** "streaming" while the user has the family switched on, else null. */
  status: string | null;
  /** Settles once the stored mapping and settings are in place; the toolbox is folded only after that. */
  readonly ready: Promise<void>;
  /** The driver asks for the continuous scan, by which its probes are heard. */
  readonly scan_wanted: Observable<void>;
}

/**
 * A family read from its advertisements. A handler gets the packet with the maker's marker at byte 0, whatever the
 * phone, and finds the probe's entry by its serial. It must cope with a packet cut anywhere. Handlers, `checkActivity`
 * and decoding run where the screen does not notice; `runCalcs` and `disconnect` run where it does.
 */
export interface AdvertisingFamily extends ProbeFamily {
  probes_active: ProbeStatus[];
  /** The 15 s silence timer while it runs; set by the connection manager. `disconnect` clears it as well. */
  connectionTimeout?: Timer;
  /** Emits true after each throttled calculation pass. */
  readonly data_observer: { next(value: boolean): void };
  readonly data_observable: Observable<boolean>;
  /** Recomputes activity levels and clears what long-silent probes fed. */
  checkActivity(): void;
  runCalcs(tag?: string): void;
  /** Not silent: says "Check Probes". */
  disconnect(silent?: boolean): Promise<void>;
}

export type PacketHandler = (bytes: Uint8Array, rssi: number | null) => void;

/** A family with one connection per probe. Its entries are made from the saved tools when the toolbox is folded. */
export interface ConnectingFamily extends ProbeFamily {
  /** By serial, without a prototype, in the order the probes were added. */
  probes_active: Record<string, ProbeStatus>;
  /** By serial, without a prototype. */
  connected: Record<string, boolean>;
  /** True while one automatic connection is being started. */
  autoConnecting: boolean;
  autoConnectingTimeout?: Timer;
  /** True when the driver begins to look for a probe itself, in place of every other scan; false when it is done. */
  readonly scanning_observable: Observable<boolean>;
  connect(probe: ProbeStatus): Promise<unknown>;
  disconnectAll(): Promise<void> | void;
  getMapping(serial: string): string | null;
  getZeroing(serial: string): number;
  getOffset(serial: string): number;
  getLabel(serial: string): string | null;
}

/** Meters, analyzer, manometer and manifold hub. A failed connection rejects with the text to show. */
export interface DezoradDriver {
  connect(device: SavedDevice): Promise<unknown>;
  connect550(device: SavedDevice): Promise<unknown>;
  disconnect(device: SavedDevice): Promise<unknown>;
  disconnect550(device: SavedDevice): Promise<unknown>;
  /** 510 or 550: that meter dropped. */
  readonly disconnect_observable: Observable<number>;
  readonly disconnect_observable550: Observable<number>;
}

/** The drivers that look for a saved device before they connect it: manometer and analyzer. */
export interface SearchingDriver {
  scan(device: SavedDevice): Promise<unknown>;
  disconnect(device: SavedDevice): Promise<unknown>;
  readonly disconnect_observable: Observable<unknown>;
}

export interface HubInformation {
  model?: string;
  [field: string]: string | undefined;
}

export interface VelnorDriver {
  connect(device: SavedDevice): Promise<unknown>;
  disconnect(device: SavedDevice): Promise<unknown>;
  deviceInfo: HubInformation;
  readonly disconnect_observable: Observable<unknown>;
  readonly device_info_observable: Observable<unknown>;
}

/** Those of all tools that are no probes. */
export interface ToolDrivers {
  dezorad: DezoradDriver;
  velnor: VelnorDriver;
  tec: SearchingDriver;
  caldrix: SearchingDriver;
}

import type { Advertisement } from '../../../platform/ble-central';
import type { ProbeSource } from '../../engine/state/probe-sources';
import type { AdvertisingFamily, ConnectingFamily, ProbeStatus } from '../connection/driver';
import type { SavedDevice } from '../connection/saved-device';
import type { Tool } from '../connection/tool';
import type { ConnectingNeeds } from './connected-probe-driver';
import type { ProbeMapping } from './probe-driver';

/** Quarters of a battery; null when the level is none of the family's. */
export type BatteryQuarters = 0 | 1 | 2 | 3 | 4 | null;

/** How the probes of a family are listed. */
export interface ProbePanel {
  heading(probe: ProbeStatus): string;
  serialName: 'S/N' | 'ID';
  /** The part in usual type, and the part in bold. */
  serial(serial: string): [string, string];
  /** Slots whose names are blue, and those whose names are red. */
  blue: readonly string[];
  red: readonly string[];
  battery?(level: number): BatteryQuarters;
  zeroed: readonly string[];
  offset: readonly string[];
  label?: 'while heard' | 'always';
  /** A partner's workflow can choose a probe of this family. */
  canBeChosen: boolean;
}

/** A place that a probe can be mapped to. */
export interface MappingChoice {
  slot: string;
  /** A second key under which a Testo hygrometer stands. */
  companion?: string;
  /** The probe does not bear the heat of a furnace's supply air. */
  isTooHotInFurnace?: boolean;
}

/** All that others must know of a maker's probes. */
interface ProbeMaker extends Tool {
  /** The label under which their readings stand in the engine. */
  scanType: ProbeSource;
  /** Begins the type of the family's row in the toolbox. */
  row: string;
  panel: ProbePanel;
  /** Where a probe can be mapped to; nothing for one that cannot be mapped. */
  places(probe: Pick<ProbeStatus, 'type' | 'switch_position'>, mapped: ProbeMapping): MappingChoice[] | undefined;
}

/** Probes that broadcast their readings. All of them are one entry of the toolbox. */
export interface AdvertisingMaker<F extends AdvertisingFamily> extends ProbeMaker {
  create(needs: ConnectingNeeds): F;
  /** What their packets begin with. */
  marker: readonly [first: number, second: number];
  /**
   * Where other entries of Android's record can push the marker to: 3 behind the usual flags, 21 behind these and a
   * long service identifier. Without it, a probe that sends them is found on iPhones alone.
   */
  pushedTo?: number;
  /** Hands a packet to its handler. False when it is cut too short to tell which. */
  hear(family: F, bytes: Uint8Array, advertisement: Advertisement): boolean;
  /** Says that the family is in the toolbox already. */
  already: { title: string; text: string };
}

/** What is known of a saved probe before it has connected. */
export interface SavedProbe extends Pick<ProbeStatus, 'serial' | 'type' | 'model' | 'unit' | 'dec'> {
  corrected?: 'zero' | 'offset';
  others: Partial<ProbeStatus>;
}

/** Probes with a connection each. Each is an entry of the toolbox, which shows them as one row. */
export interface ConnectingMaker<F extends ConnectingFamily> extends ProbeMaker {
  create(needs: ConnectingNeeds): F;
  folded: SavedDevice;
  /** Whether a saved tool is one of theirs. */
  holds(type: string): boolean;
  /** Nothing for an entry that does not tell which probe it is. */
  saved(device: SavedDevice, family: ConnectingFamily): SavedProbe | undefined;
  /** The known probes that an advertisement can come from. */
  heard(family: ConnectingFamily, advertisement: Advertisement): ProbeStatus[];
}

export const modelAndType = ({ model, type }: ProbeStatus): string => `${model ?? ''} ${type ?? ''}`;

export const places = (...slots: readonly string[]): MappingChoice[] => slots.map((slot) => ({ slot }));

export const letters = (bytes: Uint8Array, at: number, count: number): string =>
  String.fromCharCode(...bytes.subarray(at, at + count));

import type { ToolDrivers } from './driver';
import type { SavedDevice } from './saved-device';
import type { Tool } from './tool';

export type ActiveDevice =
  | 'active_velnor_device'
  | 'active_dezorad_device'
  | 'active_dezorad550_device'
  | 'active_dg1000_device'
  | 'active_caldrix_device';

/** A kind of tool of which one at a time can be connected. */
export interface ToolKind extends Tool {
  types: readonly string[];
  /** The names under which it announces itself to other apps as well. */
  announced?: RegExp;
  /** How messages call it. */
  shortName?: string;
  active?: ActiveDevice;
  /** The hub alone is reached without Bluetooth Low Energy, so that scanning goes on. */
  keepsScanning?: boolean;
  /** The tool counts as disconnected even when its driver says that it failed. */
  alwaysLeaves?: boolean;
  connect?(drivers: ToolDrivers, device: SavedDevice): Promise<unknown>;
  disconnect?(drivers: ToolDrivers, device: SavedDevice): Promise<unknown>;
}

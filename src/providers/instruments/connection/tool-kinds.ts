import type { Drivers } from './needs';
import type { SavedDevice } from './saved-device';

export type ActiveDevice =
  | 'active_velnor_device'
  | 'active_dezorad_device'
  | 'active_dezorad550_device'
  | 'active_dg1000_device'
  | 'active_caldrix_device';

/** A kind of tool of which one at a time can be connected. */
export interface ToolKind {
  types: readonly string[];
  active?: ActiveDevice;
  /** The hub alone is reached without Bluetooth Low Energy, so that scanning goes on. */
  keepsScanning?: boolean;
  /** The tool counts as disconnected even when its driver says that it failed. */
  alwaysLeaves?: boolean;
  connect?(drivers: Drivers, device: SavedDevice): Promise<unknown>;
  disconnect?(drivers: Drivers, device: SavedDevice): Promise<unknown>;
}

const HUB: ToolKind = {
  types: ['Velnor', 'Tarnic', 'Velnor Model 410M', 'Tarnic Model 410C'],
  active: 'active_velnor_device',
  keepsScanning: true,
  connect: ({ velnor }, device) => velnor.connect(device),
  disconnect: ({ velnor }, device) => velnor.disconnect(device),
};

const TOOL_KINDS: readonly ToolKind[] = [
  HUB,
  {
    types: ['Dezorad iDVM510', 'Dezorad iDVM-510'],
    active: 'active_dezorad_device',
    connect: ({ dezorad }, device) => dezorad.connect(device),
    disconnect: ({ dezorad }, device) => dezorad.disconnect(device),
  },
  {
    types: ['Dezorad iDVM550'],
    active: 'active_dezorad550_device',
    connect: ({ dezorad }, device) => dezorad.connect550(device),
    disconnect: ({ dezorad }, device) => dezorad.disconnect550(device),
  },
  {
    types: ['Caldrix Combustion Analyzer'],
    active: 'active_caldrix_device',
    alwaysLeaves: true,
    connect: ({ caldrix }, device) => caldrix.scan(device),
    disconnect: ({ caldrix }, device) => caldrix.disconnect(device),
  },
  {
    types: ['DG-1000'],
    active: 'active_dg1000_device',
    connect: ({ tec }, device) => tec.scan(device),
    disconnect: ({ tec }, device) => tec.disconnect(device),
  },
  // The app does not read the vacuum gauges over Bluetooth.
  { types: ['Zephlon+ Professional', 'Zephlon+ Pro', 'Zephlon+ LTE', 'Zephlon+ Micro'] },
];

/** A hub's type becomes the model that it reports, whatever that is; only hubs report such information. */
export const toolKind = ({ type, device_info }: SavedDevice): ToolKind | undefined =>
  device_info ? HUB : TOOL_KINDS.find(({ types }) => types.includes(type ?? ''));

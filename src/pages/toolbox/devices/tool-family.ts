import type { BluetoothConnect } from '../../../providers/instruments/connection/bluetooth-connect';
import { SPORLAN_LEGACY_NAMES } from '../../../providers/instruments/connection/recognition';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolKind } from '../../../providers/instruments/connection/tool-kinds';

export type FamilyDriver = 'fp' | 'uei' | 'sporlan_pro' | 'sporlan_legacy' | 'testo';

/** A probe family as one row of the toolbox, which is switched on and off as a whole. */
export interface ToolFamily {
  /** Begins the type of its row. */
  type: string;
  driver: FamilyDriver;
  active: `active_${'fieldpiece' | 'uei' | 'sporlan_pro' | 'sporlan_legacy' | 'testo'}`;
  /** The saved tools that a folded row stands for. */
  holds?: (type: string) => boolean;
}

const FAMILIES: readonly ToolFamily[] = [
  { type: 'Fieldpiece', driver: 'fp', active: 'active_fieldpiece' },
  { type: 'UEi HUB', driver: 'uei', active: 'active_uei' },
  { type: 'SMART Pro/R Service Tools', driver: 'sporlan_pro', active: 'active_sporlan_pro' },
  {
    type: 'SMART Service Tool Kit',
    driver: 'sporlan_legacy',
    active: 'active_sporlan_legacy',
    holds: (type) => SPORLAN_LEGACY_NAMES.includes(type),
  },
  { type: 'Testo', driver: 'testo', active: 'active_testo', holds: (type) => type.startsWith('Testo') },
];

export const toolFamily = ({ type = '' }: SavedDevice): ToolFamily | undefined =>
  FAMILIES.find((family) => type.startsWith(family.type));

/** A connected tool, or a family that is switched on. */
export function isEngaged(bluetooth: BluetoothConnect, row: SavedDevice): boolean {
  const family = toolFamily(row);
  if (family) return bluetooth[family.driver].status === 'streaming';
  const active = toolKind(row)?.active;
  return !!active && !!row.id && bluetooth[active].id === row.id;
}

import type { Drivers } from './needs';
import { SPORLAN_LEGACY_NAMES } from './recognition';
import type { SavedDevice } from './saved-device';

export type FamilyDriver = keyof Pick<Drivers, 'fp' | 'uei' | 'sporlan_pro' | 'sporlan_legacy' | 'testo'>;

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

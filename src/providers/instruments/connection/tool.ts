import type { Advertisement } from '../../../platform/ble-central';
import type { SavedDevice } from './saved-device';

/** What a find tells of itself. */
export interface Find {
  id: string;
  name?: string;
  rssi?: number;
  address?: string;
}

/** How scans find a kind of instrument, and how the toolbox shows it. Stands in the folder of its maker. */
export interface Tool {
  /** What a scan step looks for: a service, or a name of our own for what tells itself in another way. */
  kind: string;
  hasNoService?: boolean;
  /** Whether a result of its scan step comes from such an instrument; each one does when left out. */
  isFind?(advertisement: Advertisement): boolean;
  /** Its entry in the toolbox. */
  look: Pick<SavedDevice, 'type' | 'model' | 'src'> & { name: string };
  /** The names of its own that an instrument keeps in the toolbox. */
  ownName?: RegExp;
  /** What a find tells of itself beyond that. */
  recognise?(find: Find): Partial<SavedDevice>;
  /** What looks for it alone, and how the list of tools that can be added calls it. */
  scanType?: string;
  title: string;
  pictogram: 'zv-probe' | 'zv-manifold' | 'zv-clamp-meter' | 'zv-instrument';
  /** The head of the text that says how its readings arrive. */
  help: string;
}

import type { SavedProbe } from '../probes/probe-maker';
import type { ConnectingFamily } from '../connection/driver';
import type { SavedDevice } from '../connection/saved-device';
import { TOOL_FAMILIES, type FamilyDriver } from './tool-families';

/** Gives a driver an entry for a saved probe that it lacks. */
function seed(driver: ConnectingFamily, id: string | undefined, { corrected, others, ...known }: SavedProbe): void {
  const { serial } = known;
  if (Object.hasOwn(driver.probes_active, serial)) return;
  driver.probes_active[serial] = {
    id,
    ...known,
    mapping: driver.getMapping(serial),
    value: null,
    last_measured: Date.now(),
    activity: 3,
    ...(corrected === 'zero' && { zero: driver.getZeroing(serial) }),
    ...(corrected === 'offset' && { offset: driver.getOffset(serial) }),
    ...others,
  };
}

/**
 * The toolbox as shown: all probes of a family that connects in one row, where the first of them stands. Gives each
 * driver an entry for each of its saved probes that it lacks.
 */
export function foldToolbox(saved: readonly SavedDevice[], drivers: { [D in FamilyDriver]?: unknown }): SavedDevice[] {
  const rows: SavedDevice[] = [];
  for (const device of saved) {
    const family = TOOL_FAMILIES.find((one) => 'holds' in one && one.holds(device.type ?? ''));
    const row = family && 'folded' in family ? family.folded : device;
    if (!rows.includes(row)) rows.push(row);
    if (!family || !('saved' in family)) continue;
    const driver = drivers[family.driver] as ConnectingFamily | undefined;
    const probe = driver && family.saved(device, driver);
    if (probe) seed(driver, device.id, probe);
  }
  return rows;
}

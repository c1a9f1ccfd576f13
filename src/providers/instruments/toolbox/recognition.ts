/*
 * Joins probe families and single instruments into one list, which scans search by `kind` or
 * `scanType`, and turns a find into a saved entry by the kind it was scanned under.
 */
import type { SavedDevice } from '../connection/saved-device';
import type { Find, Tool } from '../connection/tool';
import { TOOL_FAMILIES } from './tool-families';
import { TOOL_KINDS } from './tool-kinds';

/** All that scans can find. */
export const TOOLS: readonly Tool[] = [...TOOL_FAMILIES, ...TOOL_KINDS];

const UNKNOWN = {
  look: { name: 'Bluetooth Device', type: 'Unknown', model: 'X', src: 'assets/img/velnor_logo.png' },
  ownName: /./,
};

/** The toolbox entry that a find becomes when the user saves it. */
export function recognise(find: Find, kind: string): SavedDevice {
  const { id, name = '', rssi, address } = find;
  const tool: Pick<Tool, 'look' | 'ownName' | 'recognise'> = TOOLS.find((one) => one.kind === kind) ?? UNKNOWN;
  // Later spreads win: for an unknown kind, an empty name fails `/./` and leaves 'Bluetooth
  // Device', while 'X1' replaces it.
  return {
    id,
    ...(rssi !== undefined && { rssi }),
    ...(address !== undefined && { address }),
    ...tool.look,
    ...(tool.ownName?.test(name) && { name }),
    ...tool.recognise?.(find),
  };
}

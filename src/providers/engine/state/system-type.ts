import { readingOrNaN } from '../formulas/loose-numbers';
import type { Loose } from '../formulas/presence';
import type { EngineState } from './engine-state';
import { isHeatPumpHeating } from './mode-and-device';

/** Whether the indoor unit has a supply of its own. One program calls a split system "Split System". */
export const isSplit = (systemType: Loose): boolean => systemType === 'Split' || systemType === 'Split System';

/** Whether the indoor unit has a nameplate of its own; that of a mini-split is fed by the outdoor one. */
export const hasIndoorUnit = (systemType: Loose): boolean => isSplit(systemType) || systemType === 'Mini-split';

/**
 * Whether the refrigerant boils behind its valve in the thin line already, as in a mini-split that cools: its valve is
 * outdoors. Otherwise that line is warmer than the air outdoors, or than that in the house.
 */
export function isMeteredOutdoors({
  mode,
  data,
  system_type,
  globalVars,
}: Pick<EngineState, 'mode' | 'data'> & Partial<Pick<EngineState, 'system_type' | 'globalVars'>>): boolean {
  // Viewers of a live stream get the type only in the system's record.
  const type = globalVars?.lumetra ? globalVars.equipmentOf()?.system_type : system_type;
  return (
    type === 'Mini-split' &&
    !isHeatPumpHeating(mode) &&
    readingOrNaN(data.temperature_liquid_line) < readingOrNaN(data.temperature_outdoor_dry_bulb) &&
    readingOrNaN(data.temperature_liquid_line) < readingOrNaN(data.temperature_entering_dry_bulb)
  );
}

import { hasReading } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';

/**
 * Keeps the user's own condenser difference, °F, in the engine and in the record, from which the engine takes it when
 * "Custom" becomes active. An entry that is no number leaves both as they are.
 */
export function keepCustomDifference(engine: RAVAzedavo, vars: GlobalVars, entry: string): number | undefined {
  const converted = engine.convertData(entry, 'temperature_differential');
  const ctoa = Number(converted);
  if (!hasReading(converted) || !Number.isFinite(ctoa)) return undefined;
  engine.efficiency_seasonal_custom = ctoa;
  const equipment = vars.equipmentOf();
  if (equipment) equipment.efficiency_seasonal_custom = ctoa;
  return ctoa;
}

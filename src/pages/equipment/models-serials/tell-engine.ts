import { isSet } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { makeMiniSplit } from '../../../providers/engine/system/mini-split';
import { NAMEPLATES, type EquipmentRecord } from '../../../providers/global-vars/records';

/**
 * Takes what was entered for the system under test into the engine, which writes its nameplates into saved tests and
 * its system type back into the record.
 */
export function tellEngine(engine: RAVAzedavo, record: EquipmentRecord): void {
  for (const field of NAMEPLATES) Object.assign(engine, { [field]: record[field] ?? null });
  if (!isSet(record.system_type) || record.system_type === engine.system_type) return;
  engine.system_type = record.system_type;
  if (engine.system_type === 'Mini-split') makeMiniSplit(engine);
}

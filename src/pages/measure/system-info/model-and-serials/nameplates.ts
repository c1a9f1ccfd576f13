import { isSet } from '../../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { ownEquipment } from '../../../../providers/engine/system/chosen-record';
import type { GlobalVars } from '../../../../providers/global-vars/global-vars';
import {
  allFields,
  type EquipmentRecord,
  INDOOR_NAMEPLATES,
  OUTDOOR_NAMEPLATE,
} from '../../../../providers/global-vars/records';

/**
 * The records of the system under test: the active project's, and the one that pages last chose, unless it is another
 * project's.
 */
export const ownRecords = (vars: GlobalVars): EquipmentRecord[] =>
  [...new Set([vars.equipmentOf(), ownEquipment(vars)])].filter((record) => record !== undefined);

/** A field of the system's own records, wherever it has been entered. */
export const recorded = (vars: GlobalVars, field: string): unknown =>
  ownRecords(vars)
    .map((record) => allFields(record)[field])
    .find(isSet);

/** A package unit is one machine: it has no indoor units of its own. */
export function recordNameplates(engine: RAVAzedavo, vars: GlobalVars): void {
  const isPackage = engine.system_type === 'Package';
  for (const record of ownRecords(vars)) {
    record.system_type = engine.system_type ?? undefined;
    for (const field of OUTDOOR_NAMEPLATE) record[field] = engine[field];
    for (const field of INDOOR_NAMEPLATES) record[field] = isPackage ? '' : engine[field];
  }
  void vars.storeProjectStructure();
}

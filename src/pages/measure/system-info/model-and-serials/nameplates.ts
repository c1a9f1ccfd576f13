import { isSet } from '../../../../providers/engine/calculations/presence';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { ownEquipment } from '../../../../providers/engine/state/system-inputs';
import type { GlobalVars } from '../../../../providers/global-vars/global-vars';
import type { Equipment } from '../../../../providers/global-vars/records';

const OUTDOOR = ['condenser_make', 'condenser_model', 'condenser_serial'] as const;
const INDOOR = [
  'ah_make',
  'ah_model',
  'ah_serial',
  'evaporator_make',
  'evaporator_model',
  'evaporator_serial',
] as const;

export type Nameplate = (typeof OUTDOOR | typeof INDOOR)[number];

/**
 * The records of the system under test: the active project's, and the one that pages last chose, unless it is another
 * project's.
 */
export const ownRecords = (vars: GlobalVars): Equipment[] =>
  [...new Set([vars.equipmentOf(), ownEquipment(vars)])].filter((record) => record !== undefined);

/** A field of the system's own records, wherever it has been entered. */
export const recorded = (vars: GlobalVars, field: string): unknown =>
  ownRecords(vars)
    .map((record) => record[field])
    .find(isSet);

/** A package unit is one machine: it has no indoor units of its own. */
export function recordNameplates(engine: RAVAzedavo, vars: GlobalVars): void {
  const isPackage = engine.system_type === 'Package';
  for (const record of ownRecords(vars)) {
    record.system_type = engine.system_type ?? undefined;
    for (const field of OUTDOOR) record[field] = engine[field];
    for (const field of INDOOR) record[field] = isPackage ? '' : engine[field];
  }
  void vars.storeProjectStructure();
}

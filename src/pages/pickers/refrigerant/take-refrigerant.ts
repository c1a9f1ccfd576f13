import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { changeControlledRefrigerant } from './head-pressure';

/**
 * Writes the refrigerant of a project's system. The engine follows for the active project only, and is not copied back:
 * that would overwrite what the user has entered in the record and not yet submitted.
 */
export function takeRefrigerant(
  engine: RAVAzedavo,
  vars: GlobalVars,
  project: string,
  refrigerant: RefrigerantRecord,
): void {
  const equipment = vars.equipmentOf(project);
  if (equipment) {
    equipment.refrigerant = refrigerant;
    changeControlledRefrigerant(engine, equipment);
  }
  if (project !== vars.activeProject) return;
  engine.makeRefrigerantActive(refrigerant.name);
  recalculate(engine);
  engine.setMeteringDeviceType(refrigerant.name, engine.tonnage_nominal);
}

import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { UNBENCHMARKED } from '../../../providers/global-vars/record-defaults';
import type { SEER_TYPES } from './bands';

/**
 * Ends the benchmark of the system under test, which is measured by the usual targets from then on. They stand in the
 * engine and in the record: whatever stays in one of them comes back into the other.
 */
export function clearBenchmark(engine: RAVAzedavo, vars: GlobalVars, seerType: (typeof SEER_TYPES)[number]): void {
  Object.assign(engine.targets, UNBENCHMARKED.targets);
  Object.assign(engine, UNBENCHMARKED.system, { seerType });
  vars.clearBenchmark();
  engine.makeAirflowActive(UNBENCHMARKED.system.airflow_nominal, false);
  engine.makeSEERActive(UNBENCHMARKED.system.efficiency_seasonal, false);

  const equipment = vars.equipmentOf();
  if (equipment) {
    const { temperature_difference_evaporator, temperature_difference_condenser } = engine.targets;
    const coils = { temperature_difference_evaporator, temperature_difference_condenser };
    Object.assign(equipment, { seerType, targets: { ...equipment.targets, ...coils } });
  }
  void vars.storeProjectStructure();
  setTimeout(() => recalculate(engine));
}

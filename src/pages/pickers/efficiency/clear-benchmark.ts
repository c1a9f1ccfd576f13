import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';

/**
 * Puts the usual targets in place of those that the benchmark of the active project's system has set, in its record and
 * in the engine: whatever stays in the engine comes back into the record with the next copy.
 */
export function clearBenchmark(engine: RAVAzedavo, vars: GlobalVars): void {
  Object.assign(engine.targets, {
    superheat_non_fixed: 10,
    subcooling_non_fixed: 10,
    subcooling_fixed: 10,
    pressure_static_total_external: 0.5,
  });
  engine.efficiency_seasonal = '13-16';
  engine.efficiency_seasonal_benchmark = null;
  engine.efficiency_seasonal_ctoa = null;
  engine.airflow_nominal = '400';
  engine.airflow_rated = null;
  vars.clearBenchmark();
}

/** Clears the benchmark of the system under test, and measures it by the usual targets from then on. */
export function returnToStandard(engine: RAVAzedavo, vars: GlobalVars): void {
  clearBenchmark(engine, vars);
  engine.seerType = 'Standard';
  engine.makeAirflowActive('400', false);
  engine.makeSEERActive('13-16', false);
  setTimeout(() => {
    engine.runCalculations();
    engine.updatePoints();
  });
}

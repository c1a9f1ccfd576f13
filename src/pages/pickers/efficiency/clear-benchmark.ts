import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate } from '../../../providers/engine/state/recalculate';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { UNBENCHMARKED } from '../../../providers/global-vars/record-defaults';

/**
 * Puts the usual targets in place of those that the benchmark of the active project's system has set, in its record and
 * in the engine: whatever stays in the engine comes back into the record with the next copy.
 */
export function clearBenchmark(engine: RAVAzedavo, vars: GlobalVars): void {
  Object.assign(engine.targets, UNBENCHMARKED.targets);
  Object.assign(engine, UNBENCHMARKED.system);
  vars.clearBenchmark();
}

/** Clears the benchmark of the system under test, and measures it by the usual targets from then on. */
export function returnToStandard(engine: RAVAzedavo, vars: GlobalVars): void {
  clearBenchmark(engine, vars);
  engine.seerType = 'Standard';
  engine.makeAirflowActive('400', false);
  engine.makeSEERActive('13-16', false);
  setTimeout(() => recalculate(engine));
}

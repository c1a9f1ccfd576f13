import { hasReadings } from '../state/capture';
import type { EngineState } from '../state/engine-state';
import type { FaultCounters } from '../state/families';
import { setEstimatedAirflow } from '../targets/airflow-targets';
import { compareTargets } from './compare-targets';
import { isListed } from './fault-list';

/** Too much air, or warm air from a leaking duct, makes the split too small to tell the airflow. */
export const hasChangedSplit = (faults: FaultCounters): boolean =>
  isListed(faults, 'high_airflow') || isListed(faults, 'return_duct_leakage_suspected');

/**
 * Where the split can't tell the airflow, the design airflow takes the place of the estimate, for the findings and for
 * all that is worked out next.
 */
export function replaceDoubtfulEstimate(
  engine: EngineState,
  isDoubtful = hasChangedSplit(engine.diagnostics.system_wide),
): void {
  if (!isDoubtful || !hasReadings(engine)) return;
  setEstimatedAirflow(engine, engine.targets.temperature_split, true);
  // The finding must agree with the airflow that its card shows.
  engine.diagnostics.airflow_estimated = compareTargets(engine, engine.data.airflow_estimated, 'airflow_estimated');
}

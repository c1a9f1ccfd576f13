import type { EngineState } from '../state/engine-state';
import { isEntered } from '../formulas/presence';
import { makeAirflowActive } from './system-choices';

/** CFM per ton */
export const MINI_SPLIT_AIRFLOW = 350;

/**
 * Mini-splits move less air, which makes their coil colder. Its target follows, unless an airflow has been designed.
 */
export function makeMiniSplit(engine: EngineState): void {
  if (isEntered(engine.airflow_rated)) engine.airflow_nominal = MINI_SPLIT_AIRFLOW;
  else makeAirflowActive(engine, MINI_SPLIT_AIRFLOW, false);
}

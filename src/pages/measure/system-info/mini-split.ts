import { isEntered } from '../../../providers/engine/calculations/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';

/** CFM per ton */
export const MINI_SPLIT_AIRFLOW = 350;

/** Mini-splits move less air, which makes their coil colder: its target follows, unless an airflow has been designed. */
export function makeMiniSplit(
  engine: Pick<RAVAzedavo, 'airflow_nominal' | 'airflow_rated' | 'makeAirflowActive'>,
): void {
  if (isEntered(engine.airflow_rated)) engine.airflow_nominal = MINI_SPLIT_AIRFLOW;
  else engine.makeAirflowActive(MINI_SPLIT_AIRFLOW, false);
}

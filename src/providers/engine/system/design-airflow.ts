import { AIRFLOW_PER_TON } from '../formulas/target-tables';
import { isSet } from '../formulas/presence';
import type { Reading } from '../state/keys';
import { MINI_SPLIT_AIRFLOW } from './mini-split';

interface DesignAirflow {
  system_type?: string | null;
  airflow_nominal?: Reading;
  airflow_rated?: unknown;
}

/** An airflow per ton that was worked out from a design airflow becomes the usual one when that is gone. */
export function followDesignAirflow(system: DesignAirflow): void {
  if (system.airflow_nominal !== 'rated' || isSet(system.airflow_rated)) return;
  system.airflow_nominal = system.system_type === 'Mini-split' ? MINI_SPLIT_AIRFLOW : String(AIRFLOW_PER_TON);
}

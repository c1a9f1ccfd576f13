import { newChargeProcedure } from './charge-procedure';
import type { EngineState } from './engine-state';

/** Stops the watch of the check whether the charge stays in range, and forgets its outcome. */
export function stopTimer(engine: EngineState): void {
  clearInterval(engine.charge_airflow_ticks);
  engine.time = 0;
  engine.time_display = 0;
  engine.charge_airflow_timer_in_range_on = false;
  engine.charge_airflow_timer_in_range_complete = false;
}

/** Starts the guided charge over, without the answers and amounts of an earlier run. */
export function initChargeAirflow(engine: EngineState): void {
  engine.charge_airflow_current_step = 0;
  engine.showChargeAirflowApproach = false;
  engine.charge_airflow_precheck = false;
  engine.data.refrigerant_charge_log_total = 0;
  engine.data.refrigerant_charge_log = [];
  stopTimer(engine);
  engine.charge_airflow_procedure = newChargeProcedure();
}

import { newChargeProcedure, STEP } from './charge-procedure';
import type { EngineState } from './engine-state';

/** Stops the timer of the check whether the charge stays in range, and forgets its outcome. */
export function stopTimer(engine: EngineState): void {
  clearInterval(engine.charge_airflow_ticks);
  engine.time = 0;
  engine.time_display = 0;
  engine.charge_airflow_timer_in_range_on = false;
  engine.charge_airflow_timer_in_range_complete = false;
  engine.charge_airflow_end = undefined;
}

function stopStemWatch(engine: EngineState): void {
  clearTimeout(engine.charge_airflow_stem_watch);
  engine.charge_airflow_stem_watch = undefined;
}

/** Cancels what was about to be shown: the next step of the charge, or another task. */
export function dropWaiting(engine: EngineState): void {
  clearTimeout(engine.charge_airflow_is_held_start);
  engine.charge_airflow_is_held_start = undefined;
  engine.charge_airflow_is_held = null;
  clearTimeout(engine.charge_airflow_second_thought?.start);
  engine.charge_airflow_second_thought = undefined;
}

/** Starts the guided charge over, without the answers and amounts of an earlier run. */
export function initChargeAirflow(engine: EngineState): void {
  engine.charge_airflow_current_step = 0;
  engine.showChargeAirflowApproach = false;
  engine.charge_airflow_precheck = false;
  engine.data.refrigerant_charge_log_total = 0;
  engine.data.refrigerant_charge_log = [];
  stopTimer(engine);
  stopStemWatch(engine);
  dropWaiting(engine);
  engine.charge_airflow_procedure = newChargeProcedure();
}

/** Goes on with a running charge at another circuit, whose readings decide what comes next. */
export function chargeOtherCircuit(engine: EngineState): void {
  if (!engine.charge_airflow_precheck) return;
  stopTimer(engine);
  stopStemWatch(engine);
  dropWaiting(engine);
  // The answers at the start hold for both circuits. A fault that was looked after on the other circuit, or a valve
  // that was turned there, may still need it here.
  const answered = engine.charge_airflow_procedure.slice(0, STEP.awaitReadings);
  if (answered[STEP.valveAdjusts].result === 'turned') answered[STEP.valveAdjusts].result = 'yes';
  engine.charge_airflow_procedure = [...answered, ...newChargeProcedure().slice(STEP.awaitReadings)];
  engine.charge_airflow_current_step = STEP.awaitReadings;
}

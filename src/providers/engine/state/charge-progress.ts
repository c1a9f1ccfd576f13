import type { GuidedCharge } from '../../global-vars/fields/system-profile';
import { STAGING } from '../../global-vars/records';
import { chargeAmount, nameplateCharge } from '../formulas/charge-amount';
import { makeCircuitActive } from './active-circuit';
import { isFixedDevice } from './mode-and-device';
import { newChargeProcedure, STEP, type ProcedureStep } from './charge-procedure';
import type { EngineState } from './engine-state';
import { VISIT_LENGTH } from './visit-length';

/** The steps that a run has written into, under their numbers. */
function writtenSteps(procedure: readonly ProcedureStep[]): Record<number, ProcedureStep> {
  const unwritten = newChargeProcedure().map((step) => JSON.stringify(step));
  return Object.fromEntries(
    procedure.flatMap((step, number) => (JSON.stringify(step) === unwritten[number] ? [] : [[number, step]])),
  );
}

/** Whether a kept charge may be that of another system than the one that is measured. */
const isLeft = ({ charge_left }: EngineState, kept?: GuidedCharge): boolean => !!kept && kept.time === charge_left;

/**
 * Keeps a running charge with its project: a phone may end the app during an hour of weighing. A demo charges nothing.
 */
export function keepCharge(engine: EngineState): void {
  const project = engine.globalVars.projectOf();
  if (!project || engine.demo || isLeft(engine, project.guided_charge)) return;
  const { data, charge_airflow_current_step: step } = engine;
  const log = data.refrigerant_charge_log ?? [];
  if (step === STEP.begin && !log.length) delete project.guided_charge;
  else
    project.guided_charge = {
      time: engine.collaborators.clock.now(),
      step,
      live: engine.charge_airflow_precheck,
      by_approach: engine.showChargeAirflowApproach,
      steps: structuredClone(writtenSteps(engine.charge_airflow_procedure)),
      log: log.map(({ value }) => Number(value)),
      circuit: engine.circuit_number,
      end: engine.charge_airflow_end,
    };
  void engine.globalVars.storeProjectStructure();
}

/** The measuring screen leads through the charge. */
export function showGuidedCharge(engine: EngineState): void {
  engine.showTrend = engine.showTrendPressed = false;
  engine.showChargeAirflow = true;
  engine.custom_title = 'System Pulsaro™ (BETA)';
  engine.activeBottomView = 'charge_airflow';
}

/** The charge with which the active project goes on. In the quick tests, one of a previous customer is none. */
export function keptCharge(engine: EngineState): GuidedCharge | undefined {
  const { globalVars, collaborators } = engine;
  const kept = globalVars.projectOf()?.guided_charge;
  const isOver = globalVars.activeProject === STAGING && collaborators.clock.now() - (kept?.time ?? 0) > VISIT_LENGTH;
  return isOver || isLeft(engine, kept) ? undefined : kept;
}

/** Writes how much refrigerant an empty system gets before it is started. */
export function writeFirstCharge({ globalVars, charge_airflow_procedure: procedure }: EngineState): void {
  const unit = globalVars.equipmentOf();
  const isKnown = nameplateCharge(unit) !== undefined;
  const amount = isKnown ? chargeAmount(unit, 80, globalVars.units.weight_units) : '80% nameplate charge';
  procedure[STEP.firstCharge].description = `Add ${amount} refrigerant to liquid line`;
}

/** Which questions are about a valve only. */
const OF_VALVES: readonly number[] = [STEP.valveAdjusts, STEP.subcoolingTarget, STEP.approachTarget];

/**
 * Fits the step on the screen to the system, whose record may have changed since, or which may be another one by now.
 */
export function followSystem(engine: EngineState): void {
  const step = engine.charge_airflow_current_step;
  if (step === STEP.firstCharge) writeFirstCharge(engine);
  if (OF_VALVES.includes(step) && isFixedDevice(engine.metering_device))
    engine.charge_airflow_current_step = STEP.nominalAirflow;
}

/** Goes on with the charge that the active project has, unless one is running. */
export function resumeCharge(engine: EngineState): void {
  const { data } = engine;
  const kept = keptCharge(engine);
  if (!kept) return;
  if (!data.refrigerant_charge_log?.length) {
    data.refrigerant_charge_log = kept.log.map((value) => ({ type: 'charge_adjustment', value, tank: null }));
    data.refrigerant_charge_log_total = kept.log.reduce((total, value) => total + value, 0);
  }
  if (engine.charge_airflow_current_step !== STEP.begin) return;
  if (kept.step !== STEP.begin) makeCircuitActive(engine, kept.circuit);
  // The readings decide what comes next, unless the check of the charge has ended.
  engine.charge_airflow_current_step = kept.live && !kept.end ? STEP.awaitReadings : kept.step;
  engine.charge_airflow_end = kept.end;
  engine.charge_airflow_timer_in_range_on = engine.charge_airflow_timer_in_range_complete = !!kept.end;
  engine.charge_airflow_precheck = kept.live;
  engine.showChargeAirflowApproach = kept.by_approach;
  for (const [number, step] of Object.entries(kept.steps))
    Object.assign(engine.charge_airflow_procedure[Number(number)], step);
  if (!kept.live || engine.mode !== 'efficiency') return;
  showGuidedCharge(engine);
  engine.screen.resetUI();
}

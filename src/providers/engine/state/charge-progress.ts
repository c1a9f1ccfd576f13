import { STAGING } from '../../global-vars/records';
import { newChargeProcedure, type ProcedureStep } from './charge-procedure';
import type { EngineState } from './engine-state';

/** The steps that a run has written into, under their numbers. */
function writtenSteps(procedure: readonly ProcedureStep[]): Record<number, ProcedureStep> {
  const unwritten = newChargeProcedure().map((step) => JSON.stringify(step));
  return Object.fromEntries(
    procedure.flatMap((step, number) => (JSON.stringify(step) === unwritten[number] ? [] : [[number, step]])),
  );
}

/** Keeps a running charge with its project: a phone may end the app during an hour of weighing. */
export function keepCharge(engine: EngineState): void {
  const project = engine.globalVars.projectOf();
  if (!project) return;
  const { data, charge_airflow_current_step: step } = engine;
  const log = data.refrigerant_charge_log ?? [];
  const unit = engine.globalVars.equipmentOf();
  if (step === 0 && !log.length) delete project.guided_charge;
  else
    project.guided_charge = {
      time: engine.collaborators.clock.now(),
      step,
      live: engine.charge_airflow_precheck,
      by_approach: engine.showChargeAirflowApproach,
      steps: structuredClone(writtenSteps(engine.charge_airflow_procedure)),
      log: log.map(({ value }) => Number(value)),
      system: {
        tonnage_nominal: engine.tonnage_nominal ?? undefined,
        lbsFactoryCharge: unit?.lbsFactoryCharge,
        ouncesFactoryCharge: unit?.ouncesFactoryCharge,
        metering_device: engine.metering_device ?? undefined,
      },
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

/** ms: as long as a technician stays with a customer. In the quick tests, what is older was another one's. */
export const VISIT = 4 * 60 * 60 * 1000;

/** Goes on with the charge that the active project has, unless one is running. */
export function resumeCharge(engine: EngineState): void {
  const { data, globalVars, collaborators } = engine;
  const kept = globalVars.projectOf()?.guided_charge;
  if (!kept || (globalVars.activeProject === STAGING && collaborators.clock.now() - kept.time > VISIT)) return;
  if (!data.refrigerant_charge_log?.length) {
    data.refrigerant_charge_log = kept.log.map((value) => ({ type: 'charge_adjustment', value, tank: null }));
    data.refrigerant_charge_log_total = kept.log.reduce((total, value) => total + value, 0);
  }
  if (engine.charge_airflow_current_step !== 0) return;
  // The readings decide what comes next.
  engine.charge_airflow_current_step = kept.live ? 12 : kept.step;
  engine.charge_airflow_precheck = kept.live;
  engine.showChargeAirflowApproach = kept.by_approach;
  engine.metering_device = kept.system.metering_device;
  engine.tonnage_nominal = kept.system.tonnage_nominal;
  Object.assign(globalVars.equipmentOf() ?? {}, kept.system);
  for (const [number, step] of Object.entries(kept.steps))
    Object.assign(engine.charge_airflow_procedure[Number(number)], step);
  if (!kept.live || engine.mode !== 'efficiency') return;
  showGuidedCharge(engine);
  engine.screen.resetUI();
}

import { runDiagnostics } from '../diagnostics/run-diagnostics';
import { followAtmosphere } from './airflow-hood';
import type { EngineState, LogTag } from '../state/engine-state';
import { calculateTargets } from '../targets/calculate-targets';
import { fromNonZero, type Amount } from '../formulas/amounts';
import { setSaturationTemperatures } from '../targets/saturation-targets';
import { thinAirFactor } from '../formulas/airflow';
import { CAPACITY_PER_TON } from '../formulas/target-tables';
import { setAirSide, setTemperatureSplit } from './air-side';
import { readAirStream } from './air-streams';
import { setEfficiency } from './efficiency';
import { limitVacuum, readGauges, setGhostPressures } from './gauges';
import { logData } from './log-point';
import { setPower } from './power';
import { setCoilDifferences, setRefrigerantDifferences } from './refrigerant-cycle';
import { sampleStability } from './stability-sample';
import { followStaticPressures } from './static-pressures';
import { GAUGE_CONNECTED, GAUGE_SEEN, leaveNonInvasiveMode } from './test-mode';
import { validateTuneUpData } from '../completion/completion-marks';
import { isFurnaceTested } from '../../global-vars/project-types';
import { checkHeatingTargets } from './heating-pass';

/** The engine, with the guided charge that follows each pass. */
export type PassEngine = EngineState & { chargeAirflowAnalysis(): void };

/**
 * Works out results and targets. Each step reads what the steps before it wrote. The first ones read the airflow and
 * the targets of the previous pass, so that results settle only in the second pass after a change. Gives the density of
 * the return air.
 */
function calculate(engine: EngineState): Amount {
  engine.capacity_nominal = fromNonZero([engine.tonnage_nominal], (tons) => CAPACITY_PER_TON * tons);
  leaveNonInvasiveMode(engine, GAUGE_SEEN);
  followStaticPressures(engine.data, engine.source);
  followAtmosphere(engine);

  setGhostPressures(engine);
  readGauges(engine);
  setSaturationTemperatures(engine);
  setRefrigerantDifferences(engine);

  const entering = readAirStream(engine.data, 'entering');
  const leaving = readAirStream(engine.data, 'leaving');
  setCoilDifferences(engine);
  setTemperatureSplit(engine);
  setAirSide(engine, { entering, leaving });

  leaveNonInvasiveMode(engine, GAUGE_CONNECTED);
  readGauges(engine);

  const density = entering && entering.density * thinAirFactor(entering.pressureAtmospheric);
  calculateTargets(engine, density);
  setPower(engine);
  setEfficiency(engine);
  return density;
}

/**
 * The first of the two passes after an entry. It needs the verdicts, which may replace the estimated airflow. The
 * stability test takes its one sample in the second.
 */
export function settle(engine: EngineState): void {
  calculateTargets(engine, calculate(engine));
  runDiagnostics(engine);
}

/**
 * Calculates a program's furnace while the measuring screen is in another mode. In its own mode, the furnace has its
 * own pass.
 */
export function followFurnace(engine: EngineState): void {
  const { mode } = engine.globalVars;
  if (mode !== 'Gas Furnace' && isFurnaceTested(engine.globalVars.projectOf())) checkHeatingTargets(engine);
}

/**
 * Turns the current readings into results, targets and faults, and updates the trend, the guided charge and the
 * completion marks.
 */
export function runCalculations(engine: PassEngine, tag?: LogTag): void {
  const density = calculate(engine);
  sampleStability(engine);
  calculateTargets(engine, density);
  runDiagnostics(engine);
  if (tag) logData(engine);
  if (engine.charge_airflow_precheck) engine.chargeAirflowAnalysis();
  limitVacuum(engine);
  followFurnace(engine);
  validateTuneUpData(engine);
}

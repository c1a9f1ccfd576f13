import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import { checkHeatingTargets } from '../pass/heating-pass';
import { STAGING } from '../../global-vars/records';
import { forgetDemo, readSince } from './running-demo';
import { loadSystem, setActiveDisplay } from './active-system';
import { emptyStabilityWindows, emptyTrendLog, initialData, initialDiagnostics } from '../state/cooling-defaults';
import { initChargeAirflow } from '../state/charge-reset';
import type { EngineState } from '../state/engine-state';
import { emptyHeatingTrendLog, initialHeatingData, initialHeatingDiagnostics } from '../state/heating-defaults';
import { engineUnits, INITIAL_REFRIGERANT, initialSystem } from '../state/system-defaults';
import { reapplySystem } from '../system/system-choices';
import { initialHeatingTargets, initialTargets } from '../state/target-defaults';
import { initialTitle24 } from '../state/title24';
import { getWeatherData, setOutdoorAirTemp } from '../system/weather';

/** Without a project, or in the quick-tests one, the system under test is the default one after each reset. */
export const isQuickTest = ({ globalVars }: EngineState): boolean =>
  !globalVars.projectOf() || globalVars.activeProject === STAGING;

/** New records for all that a cooling test fills: what snapshots hold of the old ones stays as it was. */
export function initializeValues(engine: EngineState): void {
  forgetDemo(engine);
  engine.refrigerant = { ...INITIAL_REFRIGERANT };
  if (isQuickTest(engine)) {
    Object.assign(engine, initialSystem());
    engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  }
  engine.weather = { currently: {} };
  engine.status = { ghost_needle_condenser_shown: false, ghost_needle_evaporator_shown: false };
  engine.units = engineUnits(engine.globalVars.units);
  engine.datalog = emptyTrendLog();
  engine.datalog_stability = emptyStabilityWindows();
  engine.data = initialData();
  engine.targets = initialTargets();
  engine.diagnostics = initialDiagnostics();
  engine.title24 = initialTitle24();
  engine.energystar = { project_information: {} };
  engine.grills = [{ airflow: undefined, grillToFill: false }];
  engine.user_supplied_targets = {};
  engine.source = {};
  engine.timestampStart = null;
}

export function initializeHeatingValues(engine: EngineState): void {
  engine.data_heating = initialHeatingData();
  engine.targets_heating = initialHeatingTargets();
  engine.datalog_heating = emptyHeatingTrendLog();
  engine.diagnostics_heating = initialHeatingDiagnostics();
}

/** Returns the cooling side to its start; the pass waits until the screen has been reset. */
export function resetData(engine: EngineState): void {
  initializeValues(engine);
  engine.screen.resetUI();
  engine.screen.changeChart(engine.activeBottomView);
  reapplySystem(engine);
  void getWeatherData(engine, false);
}

export function resetDataHeating(engine: EngineState): void {
  initializeHeatingValues(engine);
  engine.source_heating = {};
  engine.gas_clock_time = 0;
  engine.gas_clock_started = undefined;
  engine.active_heating_stage_or_cell = '';
}

/** Forgets all readings. The system goes on, with its own refrigerant and targets. */
export function startOver(engine: EngineState): void {
  const { user_supplied_targets } = engine;
  resetDataHeating(engine);
  resetData(engine);
  if (isQuickTest(engine)) {
    loadSystem(engine, engine.globalVars.equipmentOf() ?? {});
    reapplySystem(engine);
    return;
  }
  engine.user_supplied_targets = user_supplied_targets;
  setActiveDisplay(engine);
}

/** The same, and the quick tests' system begins anew as well. */
export function resetSettings(engine: EngineState): void {
  const { globalVars } = engine;
  if (globalVars.activeProject === STAGING) globalVars.setDefaultProject();
  startOver(engine);
}

/** What a demo has shown is not measured, but what was read since then is. The caller loads the system. */
export function endDemo(engine: EngineState): void {
  if (!engine.demo) return;
  const own = readSince(engine);
  inSameAir(engine, () => {
    resetDataHeating(engine);
    resetData(engine);
  });
  for (const family of ['data', 'source', 'data_heating', 'source_heating'] as const)
    Object.assign(engine[family], own[family]);
  checkHeatingTargets(engine);
}

const OF_PLACE = ['pressure_atmospheric', 'pressure_atmospheric_actual', 'elevation'] as const;

function inSameAir(engine: EngineState, reset: () => void): void {
  const { data, data_heating, source_heating, weather } = engine;
  reset();
  engine.weather = weather;
  for (const key of OF_PLACE) {
    if (data[key] !== undefined) engine.data[key] = data[key];
    if (data_heating[key] !== undefined) engine.data_heating[key] = data_heating[key];
  }
  if (source_heating.temperature_outdoor_air === 'Weather') setOutdoorAirTemp(engine, 'Weather');
}

/**
 * Nothing that was read of one system, or dismissed, counts for the next one; the caller loads that one. The air around
 * them is the same, and instruments that are connected fill in their readings at once.
 */
export function beginSystem(engine: EngineState): void {
  inSameAir(engine, () => {
    resetDataHeating(engine);
    initializeValues(engine);
    initChargeAirflow(engine);
  });
  engine.circuit_number = '';
}

function redrawTrend({ screen, activeBottomView }: EngineState): void {
  screen.clearChart();
  screen.changeChart(activeBottomView);
}

export function restartTrend(engine: EngineState): void {
  engine.datalog = emptyTrendLog();
  redrawTrend(engine);
}

export function restartTrendHeating(engine: EngineState): void {
  engine.datalog_heating = emptyHeatingTrendLog();
  redrawTrend(engine);
}

const WEIGHT_UNITS = ['kg', 'lbs_oz', 'oz', 'lbs'] as const;

/** The button on the refrigerant scale goes through the units of weight; nothing else changes here. */
export function changeUnits({ globalVars, units }: EngineState, kind: string): void {
  if (kind !== 'weight') return;
  const next = (WEIGHT_UNITS.indexOf(globalVars.units.weight_units) + 1) % WEIGHT_UNITS.length;
  globalVars.units.weight_units = WEIGHT_UNITS[next];
  units.weight = WEIGHT_UNITS[next];
  globalVars.storeUnitSettings();
}

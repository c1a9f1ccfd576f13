import { NAMEPLATES, type EquipmentRecord } from '../../global-vars/records';
import type { CalculationSide } from '../calculations/pass/calculation-side';
import { checkHeatingTargets } from '../calculations/pass/heating-pass';
import { isSet } from '../calculations/presence';
import type { EngineState } from '../state/engine-state';
import type { DataKey } from '../state/keys';
import { makeHeatingActive } from '../state/heating-stage';
import { makeRefrigerantActive } from '../state/refrigerant-choice';
import { recalculate } from '../state/recalculate';
import { extend } from './copies';
import { copyTitle24 } from './program-copies';
import type { RecordsState } from './records-state';
import { initialTitle24 } from '../state/title24';
import { letGoOfStoredTest } from './test-half';

/** Readings of the heat strip, which belong to the system and not to a test. */
const STRIP_READINGS = [
  'voltage_l1_strip',
  'voltage_l2_strip',
  'voltage_l3_strip',
  'amperage_l1_strip',
  'amperage_l2_strip',
  'amperage_l3_strip',
  'voltage_l1_ph_to_gnd_strip',
  'voltage_l2_ph_to_gnd_strip',
  'amperage_l1_ph_to_gnd_strip',
  'amperage_l2_ph_to_gnd_strip',
] as const satisfies readonly DataKey[];

/** The engine keeps its own value where the record has none. */
const KEPT = ['refrigerant', 'airflow_nominal', 'efficiency_seasonal', 'seerType', 'metering_device'] as const;

/** What the record lacks is cleared in the engine. */
const CLEARED = [
  'efficiency_seasonal_benchmark',
  'efficiency_seasonal_ctoa',
  'efficiency_seasonal_custom',
  'phase',
  'voltage_nominal',
  'phase_ahu',
  'voltage_nominal_ahu',
  'phase_strip',
  'voltage_nominal_strip',
  'blower_motor_type',
  'extended_performance_conditions',
  'outdoor_dry_bulb_rated',
  'temperature_entering_dry_bulb_rated',
  'temperature_entering_wet_bulb_rated',
  'capacity_rated',
  'capacity_sensible_rated',
  'capacity_latent_rated',
  'sensible_heat_ratio_rated',
  'line_set_length',
  'line_set_location',
  'line_set_lift',
  'line_set_liquid_line_diameter',
  'line_set_suction_line_diameter',
] as const;

const CAPTURE_TYPES = [
  'electrical_capture_type',
  'electrical_capture_type_ahu',
  'electrical_capture_type_strip',
] as const;

/** Pages write nameplates and capture types into the record themselves; the engine only reads them. */
const SAVED = [
  'system_type',
  'tonnage_nominal',
  'airflow_rated',
  'evaporator_high_efficiency',
  ...KEPT,
  ...CLEARED,
] as const;

type SystemField = (typeof SAVED | typeof NAMEPLATES | typeof CAPTURE_TYPES)[number];

function loadSystem(engine: EngineState, record: EquipmentRecord): void {
  const load = (field: SystemField, missing: unknown) =>
    Object.assign(engine, { [field]: isSet(record[field]) ? record[field] : missing });

  for (const key of STRIP_READINGS) Object.assign(engine.data, { [key]: record[key] });
  load('system_type', 'Split');
  load('tonnage_nominal', 1);
  for (const field of KEPT) load(field, engine[field]);
  for (const field of [...CLEARED, ...NAMEPLATES]) load(field, null);
  for (const field of CAPTURE_TYPES) load(field, 'Phase to Phase');
  engine.airflow_rated = isSet(record.airflow_rated) ? Number(record.airflow_rated) : null;
  engine.evaporator_high_efficiency = record.evaporator_high_efficiency ?? engine.evaporator_high_efficiency;
  engine.multi_circuit_mode = isSet(record.multi_circuit) || isSet(engine.globalVars.projectOf()?.multi_circuit_mode);
  if (record.targets) extend(engine.targets, record.targets);
}

/** ms until the gauges show the loaded system. */
const REDRAW_DELAY = 50;

function showSystem(engine: CalculationSide): void {
  if (engine.globalVars.mode === 'Gas Furnace') {
    engine.activeBottomView = 'info_heating';
    engine.active_heating_stage_or_cell = '';
    makeHeatingActive(engine);
    checkHeatingTargets(engine);
    setTimeout(() => engine.screen.updatePoints());
    return;
  }
  if (!engine.showChargeAirflow) engine.activeBottomView = 'info';
  makeRefrigerantActive(engine, engine.refrigerant.name);
  recalculate(engine);
}

/** Takes the active project's system into the engine. */
export function setActiveDisplay(engine: CalculationSide): void {
  const record = engine.globalVars.equipmentOf();
  if (!record) return;
  loadSystem(engine, record);
  // Which tests the project asks for.
  if (engine.globalVars.projectIsT24()) copyTitle24(engine, engine.globalVars.activeProject ?? '');
  setTimeout(() => showSystem(engine), REDRAW_DELAY);
}

/** Writes the engine's system into the active project's record. */
export function setProjectFromActive(engine: EngineState): void {
  const record = engine.globalVars.equipmentOf();
  if (!record) return;
  for (const key of STRIP_READINGS) record[key] = engine.data[key];
  for (const field of SAVED) Object.assign(record, { [field]: engine[field] });
  record.targets = extend(record.targets ?? {}, engine.targets);
  void engine.globalVars.storeProjectStructure();
}

/**
 * Turns to another project. Its system must be in the engine before anything is saved, or the previous system would be
 * written over it.
 */
export function activateProject(engine: RecordsState, projectKey: string): void {
  engine.globalVars.activeProject = projectKey;
  leaveTest(engine);
  takeActiveProject(engine);
}

/** The same for a project that is active already. Readings no longer change a test of the one before it. */
export function takeActiveProject(engine: RecordsState): void {
  const { activeProject } = engine.globalVars;
  if (engine.enteredHalf?.projectKey !== activeProject) leaveTest(engine);
  // The ducts are those of the project that was left, which keeps its copy.
  if (engine.ductsOf !== activeProject) engine.title24.duct_test = initialTitle24().duct_test;
  engine.ductsOf = activeProject;
  setActiveDisplay(engine);
}

function leaveTest(engine: RecordsState): void {
  letGoOfStoredTest(engine);
  engine.enteredHalf = undefined;
}

import { completeSystem } from '../../global-vars/complete-system';
import { allFields, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { checkHeatingTargets } from '../pass/heating-pass';
import { ONE_LEG } from '../formulas/electrical';
import { blowerPowerFactor } from '../formulas/electrical-rules';
import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import { isEntered, isSet } from '../formulas/presence';
import { initialData } from '../state/cooling-defaults';
import type { EngineState } from '../state/engine-state';
import type { Targets } from '../state/families';
import type { DataKey } from '../state/keys';
import { makeCircuitActive } from '../state/active-circuit';
import { followSystem, resumeCharge } from '../state/charge-progress';
import { initChargeAirflow } from '../state/charge-reset';
import { makeHeatingActive } from '../state/heating-stage';
import { leaveAnalyzer, returnToAnalyzer } from '../state/left-analyzer';
import { chooseOwnEquipment } from '../system/chosen-record';
import { followDesignAirflow } from '../system/design-airflow';
import { makeRefrigerantActive } from '../system/refrigerant-choice';
import { recalculate, recalculateHeating } from '../pass/recalculate';
import { setCoilTargets, takesRecordedTargets } from '../system/system-choices';
import { renewWeather } from '../system/weather';
import { KEPT, SYSTEM_FIELDS } from '../state/system-fields';
import { initialHeatingTargets, initialTargets } from '../state/target-defaults';
import { PLAIN_TARGET_KEYS } from '../state/target-keys';
import { extend } from '../../global-vars/copies';
import { followCorrectedSystem } from '../saved-tests/corrected-system';
import type { EnteredTarget } from '../saved-tests/entered-targets';
import { copyTitle24 } from '../saved-tests/program-copies';
import type { RecordsState } from '../saved-tests/records-state';
import { ASSUMED_TONNAGE } from '../state/assumed-tonnage';
import { initialTitle24 } from '../state/title24';
import { returnToFurnace } from '../saved-tests/test-in-hand';
import { noteReadings } from '../saved-tests/test-half';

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

const RECORDED = Object.entries(SYSTEM_FIELDS).flatMap(([field, fate]) =>
  'missing' in fate ? [{ field, ...fate }] : [],
);

/** The usual value of these is no answer: it stays out of the record, which waits for one. */
const WIRING = ['phase', 'voltage_nominal', 'phase_ahu', 'voltage_nominal_ahu'] as const;

/** Takes a system into the engine. The caller calculates anew. */
export function loadSystem(engine: EngineState, record: EquipmentRecord): void {
  const { blower_motor_type: motor } = engine;
  for (const key of STRIP_READINGS) Object.assign(engine.data, { [key]: record[key] });
  for (const { field, missing } of RECORDED) {
    const value = isSet(allFields(record)[field]) ? allFields(record)[field] : missing;
    if (value !== KEPT) Object.assign(engine, { [field]: value });
  }
  // The power factor of a blower follows from its motor, unless an instrument has measured it.
  const { data, source } = engine;
  if (engine.blower_motor_type !== motor && !source.power_factor_ahu) {
    const isOfMotor = data.power_factor_ahu === blowerPowerFactor(motor);
    const otherwise = isOfMotor ? initialData().power_factor_ahu : data.power_factor_ahu;
    data.power_factor_ahu = blowerPowerFactor(engine.blower_motor_type) ?? otherwise;
  }
  for (const side of ['', '_ahu', '_strip'] as const) {
    const captureType = `electrical_capture_type${side}` as const;
    const hasOneLeg = ONE_LEG.includes(Number(engine[`voltage_nominal${side}`]));
    if (hasOneLeg && engine[captureType] === 'Phase to Phase') engine[captureType] = 'Phase to Ground';
  }
  if (isSet(record.airflow_rated)) engine.airflow_rated = Number(record.airflow_rated);
  followDesignAirflow(engine);
  engine.evaporator_high_efficiency = record.evaporator_high_efficiency ?? engine.evaporator_high_efficiency;
  engine.multi_circuit_mode = isSet(record.multi_circuit) || isSet(engine.globalVars.projectOf()?.multi_circuit_mode);
  makeCircuitActive(engine, undefined, record);
  loadTargets(engine.targets, record.targets ?? {});
}

const USUAL_TARGETS = initialTargets();
const ENTERED_TARGETS = ['pressure_static_total_external', ...PLAIN_TARGET_KEYS] as const;

/** A target that nobody has entered for this system is the usual one, and not that of the system before. */
function loadTargets(targets: Targets, recorded: Targets): void {
  extend(targets, recorded);
  for (const key of ENTERED_TARGETS) {
    if ((recorded[key] ?? '') !== '') continue;
    if (key in USUAL_TARGETS) Object.assign(targets, { [key]: USUAL_TARGETS[key] });
    else delete targets[key];
  }
}

/** ms until the gauges show the loaded system. */
const REDRAW_DELAY = 50;

/**
 * Shows the gauges with the loaded system. Right after the app's start the technician may have chosen another view
 * already.
 */
function showSystem(engine: EngineState, atStart: boolean): void {
  const isChosen = atStart && engine.activeBottomView !== 'info';
  if (engine.globalVars.mode === 'Gas Furnace') {
    if (!isChosen) engine.activeBottomView = 'info_heating';
    makeHeatingActive(engine);
    checkHeatingTargets(engine);
    setTimeout(() => engine.screen.updatePoints());
    return;
  }
  if (!engine.showChargeAirflow && !isChosen) engine.activeBottomView = 'info';
  calculateWithSystem(engine);
}

/** The refrigerant's curves and the coils' targets, which nobody needs for a furnace, and what follows from them. */
export function calculateWithSystem(engine: EngineState): void {
  makeRefrigerantActive(engine, engine.refrigerant.name);
  // The record's copies are those of its last test.
  setCoilTargets(engine);
  engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  recalculate(engine);
}

/**
 * What has been entered about the active project's system counts from now on; the screen stays as it is. The `entered`
 * targets count for its saved tests, too.
 */
export function takeEntries(engine: EngineState, entered?: readonly EnteredTarget[]): void {
  const record = engine.globalVars.equipmentOf();
  if (!record) return;
  loadSystem(engine, record);
  followSystem(engine);
  if (engine.globalVars.mode === 'Gas Furnace') {
    makeHeatingActive(engine);
    recalculateHeating(engine);
  } else calculateWithSystem(engine);
  followCorrectedSystem(engine, entered);
}

/**
 * Takes what the company's office has corrected of the active project's system into the engine. A demo shows another
 * one.
 */
export function takeCorrections(engine: EngineState, fields: readonly string[]): void {
  if (!engine.demo && RECORDED.some(({ field }) => fields.includes(field))) takeEntries(engine);
}

/**
 * Takes the active project's system into the engine, corrects its saved tests by it, goes on with its charge, and
 * redraws the gauges.
 */
export function setActiveDisplay(engine: EngineState, atStart = false): void {
  const record = engine.globalVars.equipmentOf();
  if (!record) return;
  chooseOwnEquipment(engine.globalVars);
  loadSystem(engine, record);
  // Which tests the project asks for.
  if (engine.globalVars.projectIsT24()) copyTitle24(engine, engine.globalVars.activeProject ?? '');
  followCorrectedSystem(engine);
  resumeCharge(engine);
  followSystem(engine);
  setTimeout(() => showSystem(engine, atStart), REDRAW_DELAY);
}

/** The engine's system, as records keep it. */
export const systemOf = (engine: EngineState): Partial<Record<string, unknown>> =>
  Object.fromEntries(RECORDED.filter(({ saved }) => saved).map(({ field }) => [field, allFields(engine)[field]]));

/** How far a cold box's coil is from its air stands in the record; an air conditioner's follows from its airflow. */
function targetsToKeep(engine: EngineState): Targets {
  const { temperature_difference_evaporator: difference, ...others } = engine.targets;
  const isRecorded = takesRecordedTargets(engine) || engine.seerType === 'Benchmark';
  return isRecorded ? { ...others, temperature_difference_evaporator: difference } : others;
}

/**
 * To be called as soon as a reading of the heat strip has been typed: each load of the system takes them from its
 * record.
 */
export function storeStripReadings({ data, demo, globalVars }: EngineState): void {
  const record = globalVars.equipmentOf();
  if (record) for (const key of STRIP_READINGS) if (!demo || key in data) record[key] = data[key];
}

/** Writes the engine's system into the active project's record, but for what a demo has brought. */
export function setProjectFromActive(engine: EngineState): void {
  const record = engine.globalVars.equipmentOf();
  if (!record) return;
  const { demo } = engine;
  storeStripReadings(engine);
  const isAssumed = (field: string, value: unknown): boolean =>
    !isSet(allFields(record)[field]) &&
    (WIRING.some((wiring) => wiring === field && String(value) === String(SYSTEM_FIELDS[wiring].missing)) ||
      (field === 'tonnage_nominal' && value === ASSUMED_TONNAGE));
  for (const [field, value] of Object.entries(systemOf(engine)))
    if (!isAssumed(field, value) && demo?.system[field] !== value) Object.assign(record, { [field]: value });
  if (!demo) record.targets = extend(record.targets ?? {}, targetsToKeep(engine));
  void engine.globalVars.storeProjectStructure();
}

/**
 * Writes the wiring into the system's record, with what was only assumed: the technician has submitted a page that
 * shows it.
 */
export function confirmWiring(engine: EngineState): void {
  const record = engine.globalVars.equipmentOf();
  if (record) for (const field of WIRING) Object.assign(record, { [field]: engine[field] });
}

/**
 * Turns to another project. Its system must be in the engine before anything is saved, or the previous system would be
 * written over it.
 */
export function activateProject(engine: RecordsState, projectKey: string): void {
  engine.globalVars.activeProject = projectKey;
  engine.enteredHalf = engine.inHand = undefined;
  takeActiveProject(engine);
}

/** The same for a project that is active already. Readings no longer change a test of the previous project. */
export function takeActiveProject(engine: RecordsState): void {
  const { activeProject } = engine.globalVars;
  if (engine.enteredHalf?.projectKey !== activeProject) engine.enteredHalf = undefined;
  if (engine.inHand?.projectKey !== activeProject) engine.inHand = undefined;
  const { loadedProject } = engine;
  const atStart = loadedProject === undefined;
  // The ducts are those of the project that was left, which keeps its copy.
  if (loadedProject !== activeProject) {
    engine.title24.duct_test = initialTitle24().duct_test;
    engine.circuit_number = '';
    // The charge is kept with the project that was left.
    if (!atStart) initChargeAirflow(engine);
    // Notes which readings come along: if a colleague's unfinished test arrives later, it goes on without them.
    if (!atStart) noteReadings(engine);
    // At the start the engine holds the usual values anyway, and the quick tests' system always has them.
    if (!atStart && activeProject !== STAGING) completeSystem(engine.globalVars, activeProject);
    // Targets of a clocked gas meter belong to its reading, which stays. Others are the previous furnace's.
    if (!isEntered(engine.data_heating.gas_input)) engine.targets_heating = initialHeatingTargets();
    engine.submitted = undefined;
    // The quick tests' readings come along.
    if (loadedProject !== STAGING) leaveAnalyzer(engine, engine.globalVars.projectOf(loadedProject)?.equipmentKey);
    returnToAnalyzer(engine, engine.globalVars.projectOf()?.equipmentKey);
    returnToFurnace(engine);
    if (!atStart) void renewWeather(engine);
  }
  engine.loadedProject = activeProject;
  setActiveDisplay(engine, atStart);
}

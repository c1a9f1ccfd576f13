import { clearCapturedMeasurements, clearMeasurement, endCapture } from './capture';
import type { EngineState } from './engine-state';
import {
  CAPTURED_COMBUSTION,
  FIRING_STAGES,
  isFlueGas,
  SCANNED_COMBUSTION,
  STAGE_SUFFIXES,
  stageKey,
  type HeatingKey,
} from './heating-keys';
import { captureMark, legs, type DataKey } from './keys';

const CONDENSER = ['power_condenser', 'voltage_l1', 'amperage_l1', 'power_factor'] as const;
const AIR_HANDLER = ['power_ahu', 'voltage_l1_ahu', 'amperage_l1_ahu', 'power_factor_ahu'] as const;

function clearElectrical({ data, source }: EngineState, keys: readonly DataKey[]): void {
  for (const key of keys) data[key] = source[key] = null;
}

export function clearCondenserMeasurements(engine: EngineState): void {
  clearElectrical(engine, CONDENSER);
  engine.data.power_condenser_captured = false;
}

/**
 * A clamp meter measures the air handler first. Until the condenser is captured, what its fields show may still be the
 * air handler's.
 */
export function clearAHUMeasurements(engine: EngineState): void {
  clearElectrical(engine, AIR_HANDLER);
  engine.data.power_ahu_captured = false;
  if (!engine.data.power_condenser_captured) clearCondenserMeasurements(engine);
}

/** Empties the electrical readings of both units for the next test, whether taken between the phases or to ground. */
export function clearElectricalReadings(engine: EngineState): void {
  clearElectrical(engine, [...legs(''), ...legs('_ph_to_gnd'), ...legs('_ahu'), ...legs('_ahu_ph_to_gnd')]);
  clearCondenserMeasurements(engine);
  clearAHUMeasurements(engine);
}

export function unsetSourceAndValue({ data_heating, source_heating }: EngineState, key: HeatingKey): void {
  data_heating[key] = undefined;
  source_heating[key] = undefined;
}

export function unsetSourceAndValueAndCaptured(engine: EngineState, key: HeatingKey): void {
  unsetSourceAndValue(engine, key);
  engine.data_heating[captureMark(key)] = undefined;
}

/** The combustion readings of the stage or cell on the screen. */
export function clearAllCombustion(engine: EngineState): void {
  for (const quantity of SCANNED_COMBUSTION)
    unsetSourceAndValue(engine, stageKey(quantity, engine.active_heating_stage_or_cell));
}

/** The same readings with their capture marks, but not CO, which has none. */
export function clearAllCombustionTesto(engine: EngineState): void {
  for (const quantity of CAPTURED_COMBUSTION)
    unsetSourceAndValueAndCaptured(engine, stageKey(quantity, engine.active_heating_stage_or_cell));
}

const FURNACE = [
  'temperature_supply',
  'temperature_return',
  'temperature_rise',
  'draft',
  'draft_induced',
  'pressure_caz',
  'pressure_static_return_external',
  'pressure_static_supply_external',
  'pressure_static_total_external',
] as const;

/** Called after the test before the work, so that the one after the work begins with fresh readings. */
export function clearAllCapturedValues(engine: EngineState): void {
  for (const circuit of ['', 2, 3, 4] as const) clearCapturedMeasurements(engine, 'pressures-temperatures', circuit);
  for (const group of ['airside', 'static-pressures'] as const) clearCapturedMeasurements(engine, group);
  clearElectricalReadings(engine);
  clearAllCombustion(engine);
  clearAllCombustionTesto(engine);
  clearMeasurement(engine, 'pressure_fuel', true);
  for (const quantity of FURNACE)
    for (const stage of FIRING_STAGES) clearMeasurement(engine, stageKey(quantity, stage), true);
}

/** What is captured for a single test of a furnace. The adjustment of its gas valve goes on. */
const OF_FURNACE_TEST: readonly HeatingKey[] = [
  'pressure_fuel',
  ...FURNACE.flatMap((quantity) => FIRING_STAGES.map((stage) => stageKey(quantity, stage))),
  ...CAPTURED_COMBUSTION.flatMap((quantity) => STAGE_SUFFIXES.map((stage) => stageKey(quantity, stage))),
];
export const endsWithTest = (name: string): boolean => OF_FURNACE_TEST.some((key) => captureMark(key) === name);

/** Ends the captures of a furnace's test that has been saved. */
export function endFurnaceCaptures(engine: EngineState): void {
  for (const key of OF_FURNACE_TEST)
    // Flue gas keeps its label: an import has brought it, and the next one takes its place.
    if (isFlueGas(key)) delete engine.data_heating[captureMark(key)];
    else endCapture(engine, 'heating', key);
}

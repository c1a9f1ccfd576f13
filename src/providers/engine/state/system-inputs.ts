/*
 * Takes what a page or modal hands back about the system under test, puts it on the engine and
 * works the results out anew. One way in carries system facts with the name of a refrigerant, the
 * other carries facts together with readings and targets. Both write to the engine first and
 * recalculate last, since the pass is given nothing but the engine. Fields are assigned one by
 * one, so whatever a form lacks is not overwritten from it.
 */
import { sensibleHeatRatioTarget } from '../calculations/estimated-airflow';
import type { CalculationSide } from '../calculations/pass/calculation-side';
import { nonZero, readingOf } from '../targets/amounts';
import { isFixedDevice } from '../targets/system-under-test';
import type { EngineState } from './engine-state';
import type { Data, Targets } from './families';
import { legs, type DataKey } from './keys';
import { recalculate } from './recalculate';
import { makeRefrigerantActive } from './refrigerant-choice';
import { allowForLargeCoil, makeAirflowActive, takesRecordedTargets } from './system-choices';

/** What the system information page hands over. */
export type SystemInfo = Pick<
  EngineState,
  | 'airflow_nominal'
  | 'efficiency_seasonal'
  | 'metering_device'
  | 'tonnage_nominal'
  | 'line_set_length'
  | 'sensible_heat_ratio_rated'
  | 'voltage_nominal'
  | 'phase'
  | 'voltage_nominal_ahu'
  | 'phase_ahu'
> & { refrigerant: { name: string } };

/**
 * Values go over as they are: one that is undefined in `info` replaces what the engine had.
 */
export function makeSystemInfoActive(engine: CalculationSide, info: SystemInfo): void {
  makeRefrigerantActive(engine, info.refrigerant.name);
  engine.airflow_nominal = info.airflow_nominal;
  engine.efficiency_seasonal = info.efficiency_seasonal;
  engine.metering_device = info.metering_device;
  engine.tonnage_nominal = info.tonnage_nominal;
  engine.line_set_length = info.line_set_length;
  engine.sensible_heat_ratio_rated = info.sensible_heat_ratio_rated;
  engine.voltage_nominal = info.voltage_nominal;
  engine.phase = info.phase;
  engine.voltage_nominal_ahu = info.voltage_nominal_ahu;
  engine.phase_ahu = info.phase_ahu;
  // Worked out from the engine, not from `info`, so it follows the assignments above.
  engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  recalculate(engine);
}

/**
 * Each key listed here is overwritten on the engine when the modal closes, even if its input is
 * empty.
 */
export const ENTERED_READINGS = [
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_discharge_line',
  'temperature_vapor_line',
  'temperature_entering_dry_bulb',
  'temperature_leaving_dry_bulb',
  'pressure_static_total_external',
  'temperature_outdoor_dry_bulb',
  'airflow',
  ...legs(''),
  ...legs('_ph_to_gnd'),
  'power_factor',
  'power_condenser',
  ...legs('_ahu'),
  ...legs('_ahu_ph_to_gnd'),
  'power_factor_ahu',
  'power_ahu',
] as const satisfies readonly DataKey[];
/** Dry air has a humidity of 0. */
const HUMIDITIES = ['relative_humidity_entering', 'relative_humidity_leaving'] as const;
/**
 * Both groups in one list; `makeInputDataActive` loops over them separately, because each has its
 * own conversion.
 */
export const ENTERED: readonly DataKey[] = [...ENTERED_READINGS, ...HUMIDITIES];

/** What the measurement modal closes with; the engine itself has this form too. */
export type InputData = Pick<
  EngineState,
  | 'system_type'
  | 'airflow_nominal'
  | 'airflow_rated'
  | 'capacity_rated'
  | 'efficiency_seasonal'
  | 'metering_device'
  | 'tonnage_nominal'
  | 'evaporator_high_efficiency'
  | 'line_set_location'
  | 'line_set_length'
  | 'line_set_lift'
  | 'line_set_liquid_line_diameter'
  | 'line_set_suction_line_diameter'
  | 'sensible_heat_ratio_rated'
  | 'phase'
  | 'voltage_nominal'
  | 'phase_ahu'
  | 'voltage_nominal_ahu'
  | 'blower_motor_type'
> & { data: Data; targets: Targets };

/**
 * An empty text, null or 0 becomes undefined only where `||` stands: a `voltage_nominal` of 0 is
 * dropped, while a `tonnage_nominal` of 0 is kept.
 */
function takeSystem(engine: CalculationSide, input: InputData): void {
  engine.system_type = input.system_type || undefined;
  engine.airflow_nominal = input.airflow_nominal;
  engine.capacity_rated = input.capacity_rated;
  engine.airflow_rated = input.airflow_rated;
  engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  engine.efficiency_seasonal = input.efficiency_seasonal;
  engine.metering_device = input.metering_device;
  engine.tonnage_nominal = input.tonnage_nominal;
  engine.evaporator_high_efficiency = input.evaporator_high_efficiency;
  engine.line_set_location = input.line_set_location;
  engine.line_set_length = input.line_set_length;
  engine.line_set_lift = input.line_set_lift;
  engine.line_set_liquid_line_diameter = input.line_set_liquid_line_diameter;
  engine.line_set_suction_line_diameter = input.line_set_suction_line_diameter;
  engine.sensible_heat_ratio_rated = input.sensible_heat_ratio_rated;
  engine.phase = input.phase || undefined;
  engine.voltage_nominal = input.voltage_nominal || undefined;
  engine.phase_ahu = input.phase_ahu || undefined;
  engine.voltage_nominal_ahu = input.voltage_nominal_ahu || undefined;
  engine.blower_motor_type = input.blower_motor_type || undefined;
}

export function makeInputDataActive(engine: CalculationSide, input: InputData): void {
  takeSystem(engine, input);
  // Asks the engine, so the new system must already be on it.
  if (!takesRecordedTargets(engine)) allowForLargeCoil(engine);

  for (const key of ENTERED_READINGS) engine.data[key] = nonZero(input.data[key]);
  // Not part of the loop above, so that a humidity of 0 does not go through `nonZero`.
  for (const key of HUMIDITIES) engine.data[key] = readingOf(input.data[key]);

  const { superheat_fixed, superheat_non_fixed, subcooling } = input.targets;
  // With a fixed device, a `superheat_fixed` of 0 or none gives way to the other value: 0 and 12
  // make 12. With any other device the superheat target is cleared, whatever was entered.
  engine.targets.superheat = isFixedDevice(input.metering_device) ? superheat_fixed || superheat_non_fixed : undefined;
  engine.targets.subcooling = subcooling;

  // Passes the engine's airflow rather than the input's, so that a change made to it since
  // `takeSystem` counts.
  makeAirflowActive(engine, engine.airflow_nominal, false);
  recalculate(engine);
}

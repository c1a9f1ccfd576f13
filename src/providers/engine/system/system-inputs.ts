import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import { nonZero, readingOf } from '../formulas/amounts';
import { isFixedDevice } from '../state/mode-and-device';
import type { EngineState } from '../state/engine-state';
import type { Data, Targets } from '../state/families';
import { CIRCUIT_QUANTITIES, ELECTRICAL_READINGS, type DataKey } from '../state/keys';
import { recalculate } from '../pass/recalculate';
import { makeRefrigerantActive } from './refrigerant-choice';
import { allowForLargeCoil, makeAirflowActive, takesRecordedTargets } from './system-choices';
import type { SystemField } from '../state/system-fields';

/** What the system information page hands over, besides the refrigerant. */
const INFORMATION = [
  'airflow_nominal',
  'efficiency_seasonal',
  'metering_device',
  'tonnage_nominal',
  'line_set_length',
  'sensible_heat_ratio_rated',
  'voltage_nominal',
  'phase',
  'voltage_nominal_ahu',
  'phase_ahu',
] as const satisfies readonly SystemField[];
export type SystemInfo = Pick<EngineState, (typeof INFORMATION)[number]> & { refrigerant: { name: string } };

export function makeSystemInfoActive(engine: EngineState, info: SystemInfo): void {
  makeRefrigerantActive(engine, info.refrigerant.name);
  for (const field of INFORMATION) Object.assign(engine, { [field]: info[field] });
  engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  recalculate(engine);
}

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
  ...ELECTRICAL_READINGS,
] as const satisfies readonly DataKey[];
/** Dry air has a humidity of 0. */
export const HUMIDITIES = ['relative_humidity_entering', 'relative_humidity_leaving'] as const;
const ENTERED: readonly DataKey[] = [...ENTERED_READINGS, ...HUMIDITIES];

/**
 * What the pages of the cooling side offer entries for, beside the humidity and the wet bulb of its air: it outlasts a
 * restart and a demo.
 */
export const TYPED: readonly DataKey[] = [
  ...ENTERED_READINGS,
  ...([2, 3, 4] as const).flatMap((circuit) => CIRCUIT_QUANTITIES.map((quantity): DataKey => `${quantity}${circuit}`)),
  'pressure_static_supply_external',
  'pressure_static_return_external',
  'pressure_static_return_external_location',
  'pressure_static_return_external_location_other',
  'pressure_static_supply_external_location',
  'pressure_static_supply_external_location_other',
  'temperature_mixed_dry_bulb',
  'temperature_mixed2_dry_bulb',
  'temperature_attic_dry_bulb',
  // The heat strip's voltages and currents are in the system's record.
  'power_strip',
  'power_factor_strip',
];
/** What a checklist asks beside them. */
export const TICKED = [
  'balancing_report_attached',
  'room_by_room_airflows_verified',
  'oem_test_procedure_used',
] as const;

const COPIED = [
  'airflow_nominal',
  'airflow_rated',
  'capacity_rated',
  'efficiency_seasonal',
  'metering_device',
  'tonnage_nominal',
  'evaporator_high_efficiency',
  'line_set_location',
  'line_set_length',
  'line_set_lift',
  'line_set_liquid_line_diameter',
  'line_set_suction_line_diameter',
  'sensible_heat_ratio_rated',
] as const satisfies readonly SystemField[];
/** How the system is wired. An empty choice is none. */
export const WIRING = [
  'system_type',
  'phase',
  'voltage_nominal',
  'phase_ahu',
  'voltage_nominal_ahu',
  'blower_motor_type',
] as const satisfies readonly SystemField[];

/** What the measurement modal closes with: the engine itself, or what has this much of its form. */
export type InputData = Pick<EngineState, (typeof COPIED | typeof WIRING)[number]> & { data: Data; targets: Targets };

export function makeInputDataActive(engine: EngineState, input: InputData): void {
  for (const field of COPIED) Object.assign(engine, { [field]: input[field] });
  for (const field of WIRING) Object.assign(engine, { [field]: input[field] || undefined });
  if (!takesRecordedTargets(engine)) allowForLargeCoil(engine);

  for (const key of ENTERED) engine.data[key] = readingOf(input.data[key]);
  // 0 is the sum of grills that nobody has measured.
  engine.data.airflow = nonZero(input.data.airflow);

  const { superheat_fixed, superheat_non_fixed, subcooling } = input.targets;
  engine.targets.superheat = isFixedDevice(input.metering_device) ? superheat_fixed || superheat_non_fixed : undefined;
  engine.targets.subcooling = subcooling;

  makeAirflowActive(engine, engine.airflow_nominal, false);
  recalculate(engine);
}

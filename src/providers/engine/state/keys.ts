/** A value of a family: numbers may also arrive as text; a missing one is empty. */
export type Reading = number | string | null | undefined;

/** A record with a value under each key. */
export const filled = <K extends string, V>(keys: readonly K[], value: (key: K) => V): Record<K, V> =>
  Object.fromEntries(keys.map((key) => [key, value(key)])) as Record<K, V>;

/**
 * The readings of the three legs that feed a unit: the outdoor one, the air handler ("_ahu") or the heat strip
 * ("_strip"), taken between the phases or against ground ("_ph_to_gnd").
 */
export const legs = <Suffix extends string>(suffix: Suffix) =>
  [
    `voltage_l1${suffix}`,
    `voltage_l2${suffix}`,
    `voltage_l3${suffix}`,
    `amperage_l1${suffix}`,
    `amperage_l2${suffix}`,
    `amperage_l3${suffix}`,
  ] as const;

/** What is measured of the outdoor unit and of the indoor fan. */
export const ELECTRICAL_READINGS = [
  ...legs(''),
  ...legs('_ph_to_gnd'),
  'power_factor',
  'power_condenser',
  ...legs('_ahu'),
  ...legs('_ahu_ph_to_gnd'),
  'power_factor_ahu',
  'power_ahu',
] as const;

/** Live and derived cooling values that every reset creates, in the order in which snapshots keep them. */
export const INITIAL_DATA_KEYS = [
  'temperature_entering_dry_bulb',
  'relative_humidity_entering',
  'temperature_leaving_dry_bulb',
  'relative_humidity_leaving',
  'temperature_outdoor_dry_bulb',
  'temperature_suction_line_evaporator',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_discharge_line',
  'temperature_vapor_line',
  'pressure_atmospheric',
  'pressure_atmospheric_actual',
  'pressure_condenser',
  'pressure_evaporator',
  'compression_ratio',
  'pressure_static_total_external',
  ...legs(''),
  'power_factor',
  ...legs('_ahu'),
  'power_factor_ahu',
  ...legs('_ph_to_gnd'),
  ...legs('_ahu_ph_to_gnd'),
  'airflow',
  'pressure_condenser_ghost',
  'pressure_evaporator_ghost',
  'airflow_estimated',
  'airflow_estimated_actual',
  'power_fan_draw_ahu',
  'temperature_saturation_condenser',
  'temperature_saturation_evaporator',
  'temperature_split',
  'temperature_entering_wet_bulb',
  'temperature_leaving_wet_bulb',
  'superheat',
  'subcooling',
  'approach',
  'capacity_total',
  'capacity_latent',
  'capacity_sensible',
  'sensible_heat_ratio',
  'bypass_factor',
  'enthalpy_entering',
  'enthalpy_leaving',
  'enthalpy_delta',
  'dew_point_entering',
  'dew_point_leaving',
  'density_entering',
  'density_leaving',
  'tonnage',
  'dehumidification',
  'dehumidification_alt',
  'power_condenser',
  'power_ahu',
  'power_total',
  'efficiency',
  'cop',
  'hspf',
  'efficiency_seasonal',
] as const;

/** Values that appear only once a page, an instrument or the weather writes them. */
export const ADDED_DATA_KEYS = [
  'elevation',
  'temperature_difference_evaporator',
  'temperature_difference_condenser',
  ...legs('_strip'),
  ...legs('_ph_to_gnd_strip'),
  'power_strip',
  'power_factor_strip',
  'pressure_static_supply_external',
  'pressure_static_return_external',
  'pressure_static_return_external_location',
  'pressure_static_return_external_location_other',
  'pressure_static_supply_external_location',
  'pressure_static_supply_external_location_other',
  'temperature_mixed_dry_bulb',
  'temperature_mixed2_dry_bulb',
  'temperature_attic_dry_bulb',
  'duct_test_capacity_loss',
  'duct_test_duct_leakage',
  'weight_refrigerant',
  'weight_refrigerant_gross',
  'weight_refrigerant_gross_final',
  'refrigerant_charge_log_total',
  'velocity_face_filter1',
  'velocity_face_filter2',
  'velocity_face_filter3',
  'velocity_face_filter4',
] as const;

/** What a system with several refrigerant circuits has once per circuit. */
export const CIRCUIT_QUANTITIES = [
  'pressure_condenser',
  'pressure_evaporator',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_discharge_line',
  'temperature_vapor_line',
] as const;

export type InitialDataKey = (typeof INITIAL_DATA_KEYS)[number];
export type CircuitQuantity = (typeof CIRCUIT_QUANTITIES)[number];
/** The first circuit has no number. */
export const CIRCUITS = ['', 2, 3, 4] as const;
export type CircuitNumber = (typeof CIRCUITS)[number];
export type DataKey =
  InitialDataKey | (typeof ADDED_DATA_KEYS)[number] | `${CircuitQuantity}${Exclude<CircuitNumber, ''>}`;

export const isOfCircuit = (key: string): key is CircuitQuantity =>
  (CIRCUIT_QUANTITIES as readonly string[]).includes(key);

/** The key that says when a value was captured; instruments leave a captured value alone. */
export type CaptureMark<K extends string = DataKey> = `${K}_captured`;
export const captureMark = <K extends string>(key: K): CaptureMark<K> => `${key}_captured`;
export const circuitKey = <K extends CircuitQuantity>(key: K, circuit: CircuitNumber): `${K}${CircuitNumber}` =>
  `${key}${circuit}`;

/** Counters of faults that several readings point to; their order decides ties in the ranking. */
export const SYSTEM_FAULTS = [
  'stability',
  'key_factors',
  'check_liquid_line_probe_placement',
  'liquid_line_below_ambient',
  'inadequate_compressor_cooling',
  'discharge_line_high',
  'dirty_condenser',
  'refrigerant_overcharge',
  'refrigerant_overcharge_severe',
  'refrigerant_undercharge',
  'check_humidity_probe_placement',
  'low_airflow',
  'low_airflow_evaporator_frozen',
  'high_airflow',
  'return_duct_leakage_suspected',
  'low_evaporator_load',
  'liquid_line_restriction',
  'liquid_line_dryer_plugged',
  'condenser_liquid_severe_restriction',
  'txv_bulb_loose',
  'txv_bulb_charge_lost',
  'oversized_or_missing_piston',
  'compressor_bad_valves_open_bypass',
  'reversing_valve_bypassing',
  'discharge_line_restriction',
  'voltage_imbalance_ahu',
  'voltage_imbalance_condenser',
  'airflow_measured_vs_estimated_low',
  'airflow_measured_vs_estimated_high',
  'pressure_condenser_low',
  'pressure_condenser_slightly_low',
  'superheat_excessive',
  'amps_excessive_compressor',
  'power_factor_compressor_low',
  'power_factor_blower_low',
  'nist_suction_line',
  'nist_liquid_line',
  'supply_air_probe_in_los',
  'suction_line_temp_high',
  'temperature_discharge_line_temp',
  'sensible_capacity_low',
  'sensible_capacity_low_85',
] as const;
export type SystemFault = (typeof SYSTEM_FAULTS)[number];

/** What the stability test watches. */
export const STABILITY_QUANTITIES = [
  'temperature_split',
  'temperature_liquid_line',
  'superheat',
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_leaving_dry_bulb',
] as const;
export type StabilityQuantity = (typeof STABILITY_QUANTITIES)[number];

export const TREND_SERIES = [
  'pressure_condenser',
  'pressure_evaporator',
  'superheat',
  'subcooling',
  'approach',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_entering_dry_bulb',
  'temperature_leaving_dry_bulb',
  'temperature_split',
  'enthalpy_delta',
  'capacity_total',
  'capacity_sensible',
  'efficiency_seasonal',
  'efficiency',
  'temperature_outdoor_dry_bulb',
  'pressure_atmospheric',
] as const;
export type TrendSeries = (typeof TREND_SERIES)[number];

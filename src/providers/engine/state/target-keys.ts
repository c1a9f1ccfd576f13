import type { DataKey } from './keys';

/** The ends of a target band: distances from the target, then the ends of the gauge scale. */
export const BAND_PARTS = ['_ideal_low', '_ideal_high', '_lower_bounds', '_upper_bounds'] as const;
export type BandPart = (typeof BAND_PARTS)[number];

/** A pass asks for a thousand of these keys; a text that is joined anew each time is slow to look up. */
const bandKeys: Record<BandPart, Map<string, string>> = {
  _ideal_low: new Map(),
  _ideal_high: new Map(),
  _lower_bounds: new Map(),
  _upper_bounds: new Map(),
};
export function bandKey<K extends string, P extends BandPart>(quantity: K, part: P): `${K}${P}` {
  let key = bandKeys[part].get(quantity);
  if (key === undefined) bandKeys[part].set(quantity, (key = quantity + part));
  return key as `${K}${P}`;
}

/** Quantities with a target of their own from the start. */
export const INITIAL_TARGET_QUANTITIES = [
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_saturation_evaporator',
  'temperature_saturation_condenser',
  'temperature_split',
  'superheat',
  'subcooling',
  'approach',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_outdoor_dry_bulb',
  'temperature_entering_dry_bulb',
  'temperature_entering_wet_bulb',
  'relative_humidity_entering',
  'dew_point_entering',
  'temperature_leaving_dry_bulb',
  'temperature_leaving_wet_bulb',
  'relative_humidity_leaving',
  'dew_point_leaving',
  'compression_ratio',
  'pressure_static_total_external',
  'power_fan_draw_ahu',
  'airflow',
  'temperature_discharge_line',
  'temperature_vapor_line',
  'enthalpy_delta',
  'capacity_total',
  'capacity_sensible',
  'capacity_latent',
  'sensible_heat_ratio',
  'efficiency',
  'efficiency_seasonal',
  'cop',
  'temperature_difference_condenser',
  'temperature_difference_evaporator',
] as const;

/** Single targets and the settings of a refrigeration system, which have no band. */
export const PLAIN_TARGET_KEYS = [
  'superheat_fixed',
  'superheat_non_fixed',
  'subcooling_fixed',
  'subcooling_non_fixed',
  'temperature_difference_evaporator_initial',
  'temperature_difference_condenser_initial',
  'approach_user_defined',
  'application',
  'box_temperature',
  'head_pressure_controls',
  'head_pressure_controls_min_pressure',
  'head_pressure_controls_pressure_differential',
  'head_pressure_controls_temperature_differential',
  'head_pressure_controls_min_temp',
  'head_pressure_controls_pressure_cutoff',
  'head_pressure_controls_pressure_cutin',
] as const;

export type InitialTargetQuantity = (typeof INITIAL_TARGET_QUANTITIES)[number];
/** Any value may be judged against a band; most have none, and then there is no verdict. */
export type TargetQuantity = InitialTargetQuantity | DataKey;
export type TargetKey = TargetQuantity | `${TargetQuantity}${BandPart}` | (typeof PLAIN_TARGET_KEYS)[number];

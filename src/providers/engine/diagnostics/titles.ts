/*
 * Turns the keys and verdicts of the diagnostics into the titles of findings. System-wide faults
 * are looked up in one table by key alone, while findings on one quantity join a name from a
 * second table with the side on which the value lies. One finding that has no name in that table
 * gets its whole title from a separate function. Nothing here keeps state or throws for an unknown
 * key: undefined means that there is no title, so a caller has to allow for it.
 */
import type { DataKey, SystemFault } from '../state/keys';

/**
 * Partial lets a fault go without a title, so the type check rejects a key that is not a
 * SystemFault but does not report one that is left out. Such a fault gets undefined from the
 * lookup.
 */
const FAULT_TITLES: Partial<Record<SystemFault, string>> = {
  stability: 'System Not Stable',
  key_factors: 'Key Measurements Missing',
  check_liquid_line_probe_placement: 'Check Line Probes and Gauges',
  liquid_line_below_ambient: 'Liquid Line Below Outdoor Air Temperature',
  dirty_condenser: 'Dirty Condenser',
  refrigerant_overcharge: 'Refrigerant Overcharge',
  refrigerant_undercharge: 'Refrigerant Undercharge',
  low_airflow: 'Low Airflow',
  low_airflow_evaporator_frozen: 'Evaporator Frozen',
  high_airflow: 'High Airflow',
  return_duct_leakage_suspected: 'Return Duct Leakage Suspected',
  low_evaporator_load: 'Low Evaporator Load',
  liquid_line_restriction: 'Liquid Line Restriction',
  txv_bulb_loose: 'Expansion Valve Bulb Loose',
  txv_bulb_charge_lost: 'Expansion Valve Bulb Charge Lost',
  oversized_or_missing_piston: 'Metering Device Oversized or Missing',
  compressor_bad_valves_open_bypass: 'Compressor Builds No Pressure',
  reversing_valve_bypassing: 'Air Is Not Cooled',
  voltage_imbalance_ahu: 'Voltage Imbalance at Air Handler',
  voltage_imbalance_condenser: 'Voltage Imbalance at Condenser',
  airflow_measured_vs_estimated_low: 'Measured Airflow Below Estimate',
  airflow_measured_vs_estimated_high: 'Measured Airflow Above Estimate',
  power_factor_compressor_low: 'Compressor Power Factor Low',
  nist_suction_line: 'Suction Line Temperature Out of Range',
  nist_liquid_line: 'Liquid Line Temperature Out of Range',
  supply_air_probe_in_los: 'Supply Air Probe in Line of Sight of Coil',
  suction_line_temp_high: 'Suction Line Temperature High',
  temperature_discharge_line_temp: 'Discharge Line Temperature High',
  sensible_capacity_low: 'Sensible Capacity Low',
  sensible_capacity_low_85: 'Sensible Capacity Below 85% of Target',
};

/** Quantities that make a finding of their own; the others only take part in the system-wide faults. */
const QUANTITY_NAMES: Partial<Record<DataKey, string>> = {
  pressure_evaporator: 'Suction Pressure',
  pressure_condenser: 'Head Pressure',
  temperature_suction_line_condenser: 'Suction Line Temperature',
  superheat: 'Superheat',
  subcooling: 'Subcooling',
  temperature_liquid_line: 'Liquid Line Temperature',
  temperature_discharge_line: 'Discharge Line Temperature',
  temperature_vapor_line: 'Vapor Line Temperature',
  approach: 'Approach',
  compression_ratio: 'Compression Ratio',
  temperature_outdoor_dry_bulb: 'Outdoor Air Temperature',
  temperature_entering_dry_bulb: 'Return Air Dry Bulb',
  temperature_entering_wet_bulb: 'Return Air Wet Bulb',
  temperature_leaving_dry_bulb: 'Supply Air Dry Bulb',
  temperature_leaving_wet_bulb: 'Supply Air Wet Bulb',
  temperature_split: 'Temperature Split',
  enthalpy_delta: 'Enthalpy Change',
  airflow: 'Airflow',
  airflow_estimated: 'Estimated Airflow',
  capacity_total: 'Total Capacity',
  capacity_sensible: 'Sensible Capacity',
  capacity_latent: 'Latent Capacity',
  sensible_heat_ratio: 'Sensible Heat Ratio',
  efficiency: 'Efficiency',
  efficiency_seasonal: 'Seasonal Efficiency',
  cop: 'COP',
  pressure_static_total_external: 'Total External Static Pressure',
  power_fan_draw_ahu: 'Fan Efficacy',
};

/** The title of a system-wide fault, or undefined for a counter that no rule raises. */
export const getDiagnosticsTitle = (fault: SystemFault): string | undefined => FAULT_TITLES[fault];

/** The title of a finding on one quantity; only a value outside its band makes one. */
export function getSingleDiagnosticsTitle(quantity: string, verdict: number | undefined): string | undefined {
  // The quantity is any string, so a plain lookup of "constructor" would find what objects inherit
  // and put a function into the title. The cast to DataKey holds only because the own-key check
  // comes first.
  const name = Object.hasOwn(QUANTITY_NAMES, quantity) ? QUANTITY_NAMES[quantity as DataKey] : undefined;
  // A verdict of 0, undefined, NaN or even 2 gives no title, since only exactly 1 and -1 name a
  // side.
  if (!name || (verdict !== 1 && verdict !== -1)) return undefined;
  // With "pressure_condenser" and 1 this gives "Head Pressure High", with "superheat" and -1
  // "Superheat Low". The turning-points spec takes the last word of a finding's title as its side,
  // so that word has to stay at the end.
  return `${name} ${verdict === 1 ? 'High' : 'Low'}`;
}

/**
 * This key is not among the quantity names, so the function above returns undefined for it. Only
 * -1 gives a title here; a verdict of 1 gives none.
 */
export const getSingleAdditionalDiagnosticsTitle = (
  finding: string,
  verdict: number | undefined,
): string | undefined =>
  finding === 'superheat_target_fixed_md' && verdict === -1 ? 'Superheat Target at Its Minimum' : undefined;

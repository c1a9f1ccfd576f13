/*
 * Holds the starting target bands of the cooling and heating gauges and turns them into flat
 * records of targets. Each band is one compact tuple, which spread unfolds into five keys named
 * through bandKey, so that a target and its limits can be looked up by text. The two exported
 * functions build a new record at each call, so changing one set of targets leaves the tables and
 * other sets as they were.
 */
import { bandKey, type InitialTargetQuantity } from './target-keys';
import type { HeatingKey } from './heating-keys';
import type { HeatingTargets, Targets } from './families';

/** The target, how far the ideal zone reaches below and above it, and the ends of the gauge. */
export type Band = readonly [
  target: number | undefined,
  low: number | undefined,
  high: number | undefined,
  bottom: number | undefined,
  top: number | undefined,
];

/** Above this temperature, °F, oil breaks down. */
export const HOT_DISCHARGE_LINE = 225;

/**
 * The second and third numbers are distances from the target, the last two are readings on the
 * scale. Superheat, [12, 5, 5, 0, 30], is thus ideal from 7 to 17 on a gauge from 0 to 30, and the
 * discharge line from 100 up to its target of 225, since its upper distance is 0. The record type
 * demands a band for each initial quantity, even one whose target is still undefined.
 */
const COOLING: Record<InitialTargetQuantity, Band> = {
  pressure_evaporator: [undefined, undefined, undefined, 0, undefined],
  pressure_condenser: [undefined, undefined, undefined, 0, undefined],
  temperature_saturation_evaporator: [undefined, 3, 3, 0, 140],
  temperature_saturation_condenser: [undefined, 3, 3, 0, 140],
  temperature_split: [17, 3, 3, 0, 30],
  superheat: [12, 5, 5, 0, 30],
  subcooling: [10, 3, 3, 0, 30],
  approach: [7, 4, 5, 0, 20],
  temperature_suction_line_condenser: [55, 5, 5, 0, 80],
  temperature_liquid_line: [90, 3, 3, 62, 112],
  temperature_outdoor_dry_bulb: [82.5, 12.5, 32.5, 55, 125],
  temperature_entering_dry_bulb: [75, 5, 10, 50, 100],
  temperature_entering_wet_bulb: [63, 4, 8, 50, 76],
  relative_humidity_entering: [47.5, 27.5, 27.5, 0, 100],
  dew_point_entering: [51.5, 24.5, 24.5, 0, 100],
  temperature_leaving_dry_bulb: [55, 3, 3, 30, 80],
  temperature_leaving_wet_bulb: [56.4, 7.8, 7.8, 32, 70],
  relative_humidity_leaving: [70.5, 28.5, 28.5, 0, 100],
  dew_point_leaving: [53.9, 8.1, 8.1, 27.6, 71.6],
  compression_ratio: [2.9, 0.6, 0.6, 0, 7],
  pressure_static_total_external: [0.5, 0.3, 0.6, 0, 1.5],
  power_fan_draw_ahu: [0.5, 0.135, 0.08, 0, 1],
  airflow: [400, 40, 40, 320, 480],
  temperature_discharge_line: [HOT_DISCHARGE_LINE, 125, 0, 35, 300],
  temperature_vapor_line: [undefined, 4, 4, 70, 240],
  enthalpy_delta: [6.66, 0.66, 0.66, 0, 13],
  capacity_total: [12000, 1200, 1200, 6000, 18000],
  capacity_sensible: [9000, 900, 900, 6000, 12000],
  capacity_latent: [3000, 300, 300, 1000, 5000],
  sensible_heat_ratio: [0.72, 0.22, 0.25, 0, 1],
  efficiency: [13, 2, 2, 0, 35],
  efficiency_seasonal: [12.5, 2.5, 2.5, 0, 40],
  cop: [3, 1, 1, 0, 20],
  temperature_difference_condenser: [20, 3, 3, 0, 50],
  temperature_difference_evaporator: [35, 3, 3, 0, 50],
};

/**
 * Kept apart from the cooling bands because some names occur in both with other scales: airflow
 * ends at 480 there and at 8000 here. Targets may be negative while the distances stay positive:
 * draft_induced is ideal from -0.3 to -0.125.
 */
const HEATING: Partial<Record<HeatingKey, Band>> = {
  efficiency_gcv: [undefined, undefined, undefined, 50, 100],
  efficiency_ncv: [90, 5, 5, 50, 100],
  excess_air: [50, 25, 50, 0, 140],
  temperature_air: [15, 55, 60, -40, 100],
  temperature_stack: [100, 30, 20, 0, 200],
  o2: [6.6, 2.4, 2.4, 0, 20.9],
  coaf: [0, 0, 400, 0, 600],
  co: [0, 0, 400, 0, 1000],
  co2: [7.8, 1.1, 1.6, 0, 11.8],
  temperature_rise: [undefined, undefined, undefined, 0, 250],
  temperature_supply: [undefined, undefined, undefined, 0, 250],
  temperature_return: [65, 15, 15, 0, 100],
  pressure_manifold: [3.5, 0.3, 0.3, 0, 7],
  pressure_manifold_before: [3.5, 0.3, 0.3, 0, 7],
  pressure_manifold_after: [undefined, undefined, undefined, 0, 7],
  pressure_manifold_low_fire: [undefined, undefined, undefined, 0, 7],
  draft: [-0.03, 0.01, 0.01, -0.3, 0.3],
  draft_low_fire: [-0.03, 0.01, 0.01, -0.3, 0.3],
  draft_over_fire: [0.09, 0.07, 0.07, 0, 0.5],
  draft_induced: [-0.15, 0.15, 0.025, -0.5, 0.5],
  draft_induced_low_fire: [-0.15, 0.15, 0.025, -0.5, 0.5],
  pressure_fuel: [8.5, 1.5, 1.5, 0, 20],
  pressure_caz: [0, 10, 5, -15, 10],
  pressure_static_total_external: [undefined, undefined, undefined, 0, 10],
  gas_input: [undefined, undefined, undefined, 0, 500000],
  gas_output: [undefined, undefined, undefined, 0, 500000],
  gas_input_low_fire: [undefined, undefined, undefined, 0, 500000],
  gas_output_low_fire: [undefined, undefined, 0, 0, 500000],
  airflow: [undefined, undefined, undefined, 0, 8000],
};

/** The five keys of each quantity's band. */
function spread(bands: Partial<Record<string, Band>>): Record<string, number | undefined> {
  const targets: Record<string, number | undefined> = {};
  // A partial table may hold undefined for a quantity; the empty default keeps the destructuring
  // from throwing then. Undefined parts still get their keys.
  for (const [quantity, [target, low, high, bottom, top] = []] of Object.entries(bands)) {
    targets[quantity] = target;
    targets[bandKey(quantity, '_ideal_low')] = low;
    targets[bandKey(quantity, '_ideal_high')] = high;
    targets[bandKey(quantity, '_lower_bounds')] = bottom;
    targets[bandKey(quantity, '_upper_bounds')] = top;
  }
  return targets;
}

/**
 * The single targets have no band, so they are added after the spread. The non-fixed ones repeat
 * the band targets of superheat, 12, and subcooling, 10; a change to one place doesn't reach the
 * other.
 */
export const initialTargets = (): Targets => ({
  ...spread(COOLING),
  superheat_fixed: undefined,
  superheat_non_fixed: 12,
  subcooling_fixed: 20,
  subcooling_non_fixed: 10,
  temperature_difference_evaporator_initial: 35,
  temperature_difference_condenser_initial: 35,
});

export const initialHeatingTargets = (): HeatingTargets => spread(HEATING);

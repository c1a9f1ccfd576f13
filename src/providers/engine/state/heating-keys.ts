import { hasReading, type Loose } from '../formulas/presence';
import type { CaptureMark } from './keys';
import type { BandPart } from './target-keys';

/**
 * The first firing stage or cell has no suffix; a two-stage appliance has a low fire, a "70+" appliance up to six
 * cells.
 */
export const STAGE_SUFFIXES = ['', '_low_fire', '_cell_2', '_cell_3', '_cell_4', '_cell_5', '_cell_6'] as const;
export type StageSuffix = (typeof STAGE_SUFFIXES)[number];
export const FIRING_STAGES = ['', '_low_fire'] as const satisfies readonly StageSuffix[];
export type FiringStage = (typeof FIRING_STAGES)[number];

/** Read at the flue of every stage and cell. */
export const COMBUSTION_QUANTITIES = [
  'efficiency_gcv',
  'efficiency_ncv',
  'losses_ncv',
  'co',
  'excess_air',
  'temperature_air',
  'temperature_stack',
  'o2',
  'co2',
  'dew_point',
  'lambda',
  'poison_index',
  'coaf',
  'co_0_per_o2_alt',
  'co_x_per_o2',
  'co_x_per_o2_alt',
  'co_energy_reference',
] as const;

/** An analyzer's readings that are captured together. */
export const CAPTURED_COMBUSTION = [
  'o2',
  'co2',
  'coaf',
  'temperature_stack',
  'temperature_air',
  'excess_air',
  'efficiency_gcv',
] as const satisfies readonly CombustionQuantity[];
/** The same with CO, which has no capture mark: what an analyzer's code holds. */
export const SCANNED_COMBUSTION = ['co', ...CAPTURED_COMBUSTION] as const;

/** Read at the furnace in both firing stages. */
export const FURNACE_QUANTITIES = [
  'temperature_supply',
  'temperature_return',
  'temperature_rise',
  'pressure_manifold',
  'draft',
  'draft_induced',
  'pressure_caz',
  'pressure_static_total_external',
  'pressure_differential',
  'airflow',
  'gas_input',
  'gas_output',
] as const;

/** Read once, whatever the stage. */
export const SINGLE_HEATING_KEYS = [
  'pressure',
  'pressure_manifold_before',
  'pressure_manifold_after',
  'temperature_outdoor_air',
  'draft_over_fire',
  'pressure_fuel',
] as const;

/** What a meter measures at a furnace's wires. */
export const FURNACE_WIRES = [
  'voltage_incoming',
  'voltage_low',
  'polarity',
  'current_flame_rod',
  'thermocouple',
  'mfd_combustion_blower',
  'current_combustion_blower',
  'mfd_indoor_fan',
  'current_indoor_fan',
  'pf_indoor_fan',
  'watts_indoor_fan',
] as const;
/** Copied from the weather look-up, or measured in the room and at the furnace's wires. */
export const ADDED_HEATING_KEYS = [
  'elevation',
  'pressure_atmospheric_actual',
  'pressure_atmospheric',
  'co_ambient',
  'gas_input_before',
  ...FURNACE_WIRES,
] as const;

export type CombustionQuantity = (typeof COMBUSTION_QUANTITIES)[number];
export type FurnaceQuantity = (typeof FURNACE_QUANTITIES)[number];
export type InitialHeatingKey =
  `${CombustionQuantity}${StageSuffix}` | `${FurnaceQuantity}${FiringStage}` | (typeof SINGLE_HEATING_KEYS)[number];
/** An analyzer's combustion test writes all that it reads under the cell on the screen, the draft included. */
export type HeatingKey =
  | InitialHeatingKey
  | `${FurnaceQuantity | 'pressure_static_supply_external' | 'pressure_static_return_external'}${StageSuffix}`
  | (typeof ADDED_HEATING_KEYS)[number];
export type HeatingCaptureMark = CaptureMark<HeatingKey>;

/** The key of a quantity in one stage or cell. */
export const stageKey = <Q extends string, S extends StageSuffix>(quantity: Q, stage: S): `${Q}${S}` =>
  `${quantity}${stage}`;

const COMBUSTION_KEYS = new Map<HeatingKey, CombustionQuantity>(
  COMBUSTION_QUANTITIES.flatMap((quantity) => STAGE_SUFFIXES.map((stage) => [stageKey(quantity, stage), quantity])),
);
/** These tell how much air the low fire takes. */
export const LOW_FIRE_AIR = ['o2_low_fire', 'co2_low_fire', 'excess_air_low_fire'] as const satisfies HeatingKey[];
/** The carbon monoxide of each stage and cell: how much of it is allowed goes by the oxygen beside it. */
export const MONOXIDE = STAGE_SUFFIXES.map((stage) => stageKey('co', stage));

/**
 * The key of a reading's targets and verdict. Flue gas has one for all stages and cells. Only the air of the low fire has
 * its own, since a sound one takes more, and so has carbon monoxide; tests from before that have one limit for all of it.
 */
export function judgedKey(key: HeatingKey, targets: Partial<Record<HeatingKey, Loose>>): HeatingKey {
  const hasOwn =
    LOW_FIRE_AIR.some((one) => one === key) || (MONOXIDE.some((one) => one === key) && hasReading(targets[key]));
  return hasOwn ? key : (COMBUSTION_KEYS.get(key) ?? key);
}

/** Read at the flue. */
export const isFlueGas = (key: string): key is HeatingKey => COMBUSTION_KEYS.has(key as HeatingKey);

/** Whether a reading differs between stages. The gas supply, the room and the wires read the same in all of them. */
export const changesWithStage = (key: string): boolean =>
  key.startsWith('pressure_manifold') || ![...SINGLE_HEATING_KEYS, ...ADDED_HEATING_KEYS].some((one) => one === key);

/** The stage or cell that a reading belongs to. */
export const stageOf = (key: string): StageSuffix =>
  STAGE_SUFFIXES.find((stage) => stage !== '' && key.endsWith(stage)) ?? '';

export const INITIAL_HEATING_KEYS: readonly InitialHeatingKey[] = [
  ...STAGE_SUFFIXES.flatMap((stage) => COMBUSTION_QUANTITIES.map((quantity) => stageKey(quantity, stage))),
  ...FIRING_STAGES.flatMap((stage) => FURNACE_QUANTITIES.map((quantity) => stageKey(quantity, stage))),
  ...SINGLE_HEATING_KEYS,
];

export type HeatingTargetKey = HeatingKey | `${HeatingKey}${BandPart}`;

/** The quantities that the heating pass judges. */
export const HEATING_DIAGNOSTIC_KEYS = [
  'efficiency_gcv',
  'efficiency_ncv',
  'losses_ncv',
  'co',
  'excess_air',
  'temperature_air',
  'temperature_stack',
  'o2',
  'co2',
  'temperature_rise',
  'pressure_manifold',
  'pressure_manifold_before',
  'pressure_manifold_after',
  'temperature_outdoor_air',
  'draft',
  'draft_over_fire',
  'draft_low_fire',
  'draft_induced',
  'draft_induced_low_fire',
  'pressure_caz',
  'pressure_static_total_external',
  'dew_point',
  'lambda',
  'poison_index',
  'coaf',
  'co_0_per_o2_alt',
  'co_x_per_o2',
  'co_x_per_o2_alt',
  'co_energy_reference',
  'pressure_differential',
  'pressure',
  'airflow',
  'temperature_supply',
  'temperature_return',
  'gas_input',
  'gas_output',
] as const satisfies readonly HeatingKey[];

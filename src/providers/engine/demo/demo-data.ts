/*
 * Holds the constant readings, targets and nameplates that the demos load. The sets are layers of
 * object spreads: a base of nulls, the air conditioner's readings over it, the heat pump's over
 * those, and last the values that set one demo apart. A later layer wins, so their order matters.
 * Spreads copy only the top level, so several sets share the same refrigerant and targets objects,
 * and a loader has to copy what the engine may change.
 */
import type { Data, HeatingData, Targets } from '../state/families';
import { INITIAL_HEATING_KEYS } from '../state/heating-keys';
import { INITIAL_DATA_KEYS, type InitialDataKey } from '../state/keys';

/** A system with a fixed set of readings, for practice without instruments. */
export interface DemoSet {
  refrigerant: { name: string; hex: string };
  metering_device: string;
  /**
   * Replaces the engine's readings instead of being merged into them, so a key left out here is
   * not carried over, save for the air pressure and elevation.
   */
  data: Data;
  /** What the set fixes of the targets of the quick-tests system. */
  targets: Targets;
  /** What it fixes in that system's record. */
  recorded?: Record<string, number | string>;
}

/** The system that all sets were measured on. */
export const DEMO_SYSTEM = {
  system_type: 'Split',
  efficiency_seasonal: '13-16',
  efficiency_seasonal_benchmark: null,
  efficiency_seasonal_ctoa: null,
  seerType: 'Standard',
  tonnage_nominal: 2,
  capacity_nominal: null,
  airflow_nominal: '400',
  electrical_capture_type: 'Phase to Phase',
  electrical_capture_type_ahu: 'Phase to Ground',
  voltage_nominal: 240,
  phase: 'Single',
  voltage_nominal_ahu: 120,
  phase_ahu: 'Single',
  line_set_length: 25,
  blower_motor_type: 'PSC',
  capacity_rated: null,
  sensible_heat_ratio_rated: null,
  capacity_sensible_rated: null,
  capacity_latent_rated: null,
  airflow_rated: null,
};

/**
 * Kept out of the base of nulls, so that these two keys are absent from the sets instead of being
 * null.
 */
const HEATING_RESULTS: readonly InitialDataKey[] = ['cop', 'hspf'];

/**
 * Gives the remaining initial keys a null, so that a set holds the key even where nothing was
 * measured. It has to be spread first, or it would wipe the readings.
 */
const NOT_READ: Data = Object.fromEntries(
  INITIAL_DATA_KEYS.filter((key) => !HEATING_RESULTS.includes(key)).map((key) => [key, null]),
);

/**
 * The air cools by 20 degrees, from 75 entering to 55 leaving. The other sets build on this one,
 * so a change here reaches those that do not override the value.
 */
const AIR_CONDITIONER: Data = {
  ...NOT_READ,
  relative_humidity_entering: 50,
  voltage_l1: 220,
  voltage_l2: 110,
  voltage_l3: 128.4,
  amperage_l3: 4,
  power_factor: 0.95,
  voltage_l1_ahu: 110,
  voltage_l2_ahu: 110,
  voltage_l3_ahu: 128.4,
  amperage_l2_ahu: 4,
  amperage_l3_ahu: 4,
  power_factor_ahu: 0.95,
  temperature_entering_dry_bulb: 75,
  temperature_leaving_dry_bulb: 55,
  relative_humidity_leaving: 81,
  temperature_outdoor_dry_bulb: 85,
  temperature_suction_line_evaporator: 40,
  temperature_suction_line_condenser: 50,
  temperature_liquid_line: 95,
  temperature_discharge_line: 170,
  pressure_condenser: 350,
  pressure_evaporator: 118,
  pressure_static_total_external: 0.5,
  amperage_l1: 7,
  amperage_l2: 8,
  amperage_l1_ahu: 3,
};

/**
 * Here the air is warmed by 25 degrees, from 72 to 97. The electrical readings and suction line
 * temperatures are not named, so those of the air conditioner stay in force.
 */
const HEAT_PUMP: Data = {
  ...AIR_CONDITIONER,
  temperature_entering_dry_bulb: 72,
  temperature_leaving_dry_bulb: 97,
  relative_humidity_leaving: 20,
  temperature_outdoor_dry_bulb: 45,
  temperature_liquid_line: 90,
  temperature_discharge_line: 155,
  temperature_vapor_line: 155,
  pressure_condenser: 330,
  pressure_evaporator: 103,
};

const NO_GAUGES: Data = { pressure_condenser: null, pressure_evaporator: null };

/**
 * Takes the airflow key out altogether, since null would leave it present; a test expects it to be
 * missing from the overcharged set.
 */
const { airflow: _, ...WITHOUT_AIRFLOW } = AIR_CONDITIONER;
const LOADED_COMPRESSOR: Data = { ...WITHOUT_AIRFLOW, amperage_l1: 9.7, amperage_l2: 9.7, amperage_l1_ahu: 4 };

const R410A = { name: 'R410A', hex: '#d68ca1' };
const ADJUSTABLE: Targets = { superheat: 10, superheat_non_fixed: 10, subcooling: 10, subcooling_non_fixed: 10 };
/**
 * Comes first in a set, so that normalR22 can name another refrigerant and still keep the TXV and
 * the targets of 10.
 */
const USUAL = { refrigerant: R410A, metering_device: 'TXV', targets: ADJUSTABLE };

/**
 * The refrigeration figures hang together: the cut-in pressure of 278 is the cut-out of 203 plus
 * the differential of 75. The emulator's empty targets change nothing when assigned. With
 * satisfies, the compiler checks each set yet keeps the literal keys, from which DemoName is made.
 */
export const DEMO_SETS = {
  normal: { ...USUAL, data: AIR_CONDITIONER },
  normalR22: {
    ...USUAL,
    refrigerant: { name: 'R22', hex: '#777' },
    data: { ...AIR_CONDITIONER, pressure_condenser: 211, pressure_evaporator: 69 },
  },
  heatPump: { ...USUAL, data: HEAT_PUMP },
  nonInvasiveHeatPump: { ...USUAL, data: { ...HEAT_PUMP, ...NO_GAUGES } },
  nonInvasive: { ...USUAL, data: { ...AIR_CONDITIONER, ...NO_GAUGES, temperature_liquid_line: 93 } },
  lowAirflow: {
    refrigerant: R410A,
    metering_device: 'Piston',
    data: {
      ...AIR_CONDITIONER,
      temperature_leaving_dry_bulb: 50,
      relative_humidity_leaving: 100,
      temperature_suction_line_condenser: 42,
      temperature_liquid_line: 99,
      pressure_condenser: 320,
      pressure_evaporator: 100,
      pressure_static_total_external: 1.05,
    },
    targets: { subcooling: 10 },
  },
  overcharged: {
    ...USUAL,
    data: {
      ...LOADED_COMPRESSOR,
      temperature_leaving_dry_bulb: 58,
      temperature_liquid_line: 91,
      pressure_condenser: 390,
    },
  },
  refrigeration: {
    refrigerant: { name: 'R404A', hex: '#fe5000' },
    metering_device: 'TXV',
    data: {
      ...LOADED_COMPRESSOR,
      temperature_entering_dry_bulb: 33,
      temperature_leaving_dry_bulb: 21,
      temperature_suction_line_evaporator: 32,
      temperature_suction_line_condenser: 36,
      pressure_condenser: 253,
      pressure_evaporator: 61,
    },
    targets: { ...ADJUSTABLE, temperature_difference_evaporator: 9, temperature_difference_evaporator_initial: 9 },
    recorded: {
      temperature_difference_evaporator: 9,
      application: 'Beverage Cooler',
      box_temperature: 33,
      head_pressure_controls: 'Fan Cycling',
      head_pressure_controls_min_pressure: 203,
      head_pressure_controls_pressure_differential: 75,
      head_pressure_controls_min_temp: 90,
      head_pressure_controls_pressure_cutoff: 203,
      head_pressure_controls_pressure_cutin: 278,
    },
  },
  emulator: {
    refrigerant: R410A,
    metering_device: 'TXV',
    data: { ...AIR_CONDITIONER, amperage_l1: 8, amperage_l1_ahu: 4, airflow: 805 },
    targets: {},
  },
} satisfies Record<string, DemoSet>;
export type DemoName = keyof typeof DEMO_SETS;

/** The nameplate of the furnace under test; records keep typed numbers as text. */
export const DEMO_FURNACE = {
  heat_type: '90+ Furnace',
  fuel_type: 'Natural Gas',
  gas_input_rated: '90000',
  gas_output_rated: '84600',
  gas_supply_pressure_min: '7',
  gas_supply_pressure_max: '10',
  gas_manifold_pressure: '3.5',
  gas_efficiency_rated: '94',
  gas_pressure_switch: '0.24',
  gas_temperature_rise_rated_min: '40',
  gas_temperature_rise_rated_max: '60',
  pressure_static_total_external_rated: '0.5',
};

/**
 * The figures agree with one another: supply 114.9 less return 66.3 is the rise of 48.6, within
 * the rated 40 to 60, and output 82554 over input 89732 is about 0.92, as in efficiency_gcv. Keys
 * without a reading here stay null from the first spread.
 */
export const DEMO_FURNACE_DATA: HeatingData = {
  ...Object.fromEntries(INITIAL_HEATING_KEYS.map((key) => [key, null])),
  pressure_manifold_low_fire_captured: null,
  efficiency_gcv: 92,
  efficiency_ncv: 89,
  co: 23,
  excess_air: 56,
  temperature_air: 31,
  temperature_stack: 102,
  o2: 7.3,
  co2: 5.3,
  temperature_supply: 114.9,
  temperature_return: 66.3,
  temperature_rise: 48.6,
  pressure_manifold: 3.54,
  pressure_manifold_before: 3.4,
  pressure_manifold_before_captured: true,
  pressure_manifold_after: 3.54,
  pressure_manifold_after_captured: true,
  temperature_outdoor_air: 31,
  draft: 0.037,
  draft_induced: -1.5,
  pressure_caz: -2.3,
  pressure_static_total_external: 0.65,
  dew_point: 102,
  coaf: 47,
  pressure_fuel: 10.2,
  gas_input: 89732,
  gas_output: 82554,
  co_ambient: 0,
  voltage_incoming: 121,
  voltage_low: 24.7,
  current_flame_rod: 1.9,
  polarity: 96,
  thermocouple: 12.2,
  mfd_combustion_blower: 5.2,
  current_combustion_blower: 1.3,
  current_indoor_fan: 5.3,
  mfd_indoor_fan: 3.4,
  pf_indoor_fan: 0.7,
  watts_indoor_fan: 1242,
};

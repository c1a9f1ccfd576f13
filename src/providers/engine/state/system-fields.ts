import { type EquipmentRecord, NAMEPLATES } from '../../global-vars/records';
import type { RefrigerantRecord } from '../formulas/refrigerant-table';
import { ASSUMED_TONNAGE } from './assumed-tonnage';
import { filled, type Reading } from './keys';
import { INITIAL_REFRIGERANT } from './system-defaults';

/** What the engine knows of the system under test; the start values are those of `initialSystem`. */
export class SystemUnderTest {
  refrigerant: RefrigerantRecord = { ...INITIAL_REFRIGERANT };
  system_type: string | null | undefined;
  tonnage_nominal: Reading;
  capacity_nominal: Reading;
  metering_device: string | null | undefined;
  /** CFM per ton. */
  airflow_nominal: Reading;
  /** CFM of the whole system. */
  airflow_rated: Reading;
  /** A band such as "13-16", "Custom", or a benchmarked temperature difference. */
  efficiency_seasonal: Reading;
  efficiency_seasonal_benchmark: Reading;
  efficiency_seasonal_ctoa: Reading;
  /** The user's own condenser temperature difference, °F. */
  efficiency_seasonal_custom: Reading;
  seerType: string | undefined;
  evaporator_high_efficiency: boolean | null | undefined;
  /** The target of the sensible heat ratio. */
  sensible_heat_ratio: Reading;
  blower_motor_type: string | null | undefined;
  extended_performance_conditions: string | null | undefined;
  electrical_capture_type: string | null | undefined;
  electrical_capture_type_ahu: string | null | undefined;
  electrical_capture_type_strip: string | null | undefined;
  voltage_nominal: Reading;
  voltage_nominal_ahu: Reading;
  voltage_nominal_strip: Reading;
  phase: string | null | undefined;
  phase_ahu: string | null | undefined;
  phase_strip: string | null | undefined;
  line_set_length: Reading;
  line_set_location: Reading;
  line_set_lift: Reading;
  line_set_liquid_line_diameter: Reading;
  line_set_suction_line_diameter: Reading;
  condenser_make: Reading;
  condenser_model: Reading;
  condenser_serial: Reading;
  ah_make: Reading;
  ah_model: Reading;
  ah_serial: Reading;
  evaporator_make: Reading;
  evaporator_model: Reading;
  evaporator_serial: Reading;
  outdoor_dry_bulb_rated: Reading;
  temperature_entering_dry_bulb_rated: Reading;
  temperature_entering_wet_bulb_rated: Reading;
  capacity_rated: Reading;
  capacity_sensible_rated: Reading;
  capacity_latent_rated: Reading;
  sensible_heat_ratio_rated: Reading;
}

/** The engine keeps its own value. */
export const KEPT = Symbol('kept');

/** A field that the system's record has too. */
interface Recorded<Value> {
  /** What the engine takes if the record has no value. With `null`, it forgets the previous system's. */
  missing: Value | typeof KEPT;
  /** The engine writes it into the record. The others are written by their pages. */
  saved: boolean;
  /** Its place among what viewers of a live stream get. */
  streamed: number | false;
}

/** A field that the record lacks, since every pass works it out. */
type Calculated = Pick<Recorded<unknown>, 'streamed'> & { calculated: true };

/** What becomes of each field: loading, saving and streaming read it here. New records get them in this order. */
export const SYSTEM_FIELDS = {
  system_type: { missing: 'Split', saved: true, streamed: false },
  tonnage_nominal: { missing: ASSUMED_TONNAGE, saved: true, streamed: 4 },
  airflow_rated: { missing: null, saved: true, streamed: 2 },
  evaporator_high_efficiency: { missing: KEPT, saved: true, streamed: 21 },
  // Viewers get it among the readings.
  refrigerant: { missing: KEPT, saved: true, streamed: false },
  airflow_nominal: { missing: KEPT, saved: true, streamed: 3 },
  efficiency_seasonal: { missing: KEPT, saved: true, streamed: 5 },
  seerType: { missing: 'Standard', saved: true, streamed: false },
  metering_device: { missing: KEPT, saved: true, streamed: 1 },
  efficiency_seasonal_benchmark: { missing: null, saved: true, streamed: 6 },
  efficiency_seasonal_ctoa: { missing: null, saved: true, streamed: 7 },
  efficiency_seasonal_custom: { missing: null, saved: true, streamed: false },
  phase_strip: { missing: null, saved: true, streamed: false },
  voltage_nominal_strip: { missing: null, saved: true, streamed: false },
  blower_motor_type: { missing: null, saved: true, streamed: 29 },
  extended_performance_conditions: { missing: null, saved: true, streamed: 30 },
  outdoor_dry_bulb_rated: { missing: null, saved: true, streamed: 14 },
  temperature_entering_dry_bulb_rated: { missing: null, saved: true, streamed: 12 },
  temperature_entering_wet_bulb_rated: { missing: null, saved: true, streamed: 13 },
  capacity_rated: { missing: null, saved: true, streamed: 9 },
  capacity_sensible_rated: { missing: null, saved: true, streamed: 10 },
  capacity_latent_rated: { missing: null, saved: true, streamed: 11 },
  sensible_heat_ratio_rated: { missing: null, saved: true, streamed: 28 },
  line_set_length: { missing: null, saved: true, streamed: 22 },
  line_set_location: { missing: null, saved: true, streamed: 23 },
  line_set_lift: { missing: null, saved: true, streamed: 24 },
  line_set_liquid_line_diameter: { missing: null, saved: true, streamed: 25 },
  line_set_suction_line_diameter: { missing: null, saved: true, streamed: 26 },
  // No power can be calculated without a phase and a voltage: these are those of a usual split system.
  phase: { missing: 'Single', saved: true, streamed: 18 },
  voltage_nominal: { missing: 240, saved: true, streamed: 17 },
  phase_ahu: { missing: 'Single', saved: true, streamed: 20 },
  voltage_nominal_ahu: { missing: 120, saved: true, streamed: 19 },
  electrical_capture_type: { missing: 'Phase to Phase', saved: false, streamed: 15 },
  electrical_capture_type_ahu: { missing: 'Phase to Phase', saved: false, streamed: 16 },
  electrical_capture_type_strip: { missing: 'Phase to Phase', saved: false, streamed: false },
  ...filled(NAMEPLATES, () => ({ missing: null, saved: false, streamed: false as const })),
  capacity_nominal: { calculated: true, streamed: 8 },
  sensible_heat_ratio: { calculated: true, streamed: 27 },
} satisfies {
  [Field in keyof SystemUnderTest]: Field extends keyof EquipmentRecord ? Recorded<SystemUnderTest[Field]> : Calculated;
};

export type SystemField = keyof typeof SYSTEM_FIELDS;

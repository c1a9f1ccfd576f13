/** A number that was typed stands as text, as it was typed. */
type Typed = number | string;

/**
 * The partner firm's retrofit of a project. Fields are absent until written; temperatures in °F, pressures in psig,
 * weights in lb. A `.._submitted` flag says that its step was finished.
 */
export type SarnellRecord = {
  // Profile, copied when the system's profile is submitted
  system_type?: string;
  nominal_tonnage?: Typed | null;
  metering_device?: string;
  seer?: Typed | null;
  heating_type?: string;
  refrigerant?: string;
  nominal_airflow?: Typed;
  high_eff_evap?: boolean;
  target_superheat?: Typed;
  target_subcool?: Typed;
  target_tesp?: Typed;
  bldg_leak_rate?: Typed;
  system_profile_toggle?: 'basic' | 'advanced';
  /** From 6 tons on, the controls, driers and seals are part of the work. */
  require_retrofit?: boolean;
  profile_submitted?: boolean;

  // Readings before and after the work
  baselined?: boolean;
  baseline_low_pressure?: number;
  baseline_high_pressure?: number;
  baseline_suction_line_temperature?: number;
  baseline_liquid_line_temperature?: number;
  baseline_return_temperature?: number;
  baseline_supply_temperature?: number;
  baseline_temperature_split?: number;
  low_pressure?: number;
  high_pressure?: number;
  suction_line_temperature?: number;
  liquid_line_temperature?: number;
  return_temperature?: number;
  supply_temperature?: number;
  temperature_split?: number;

  // Airflow
  replace_air_filters?: boolean;
  clean_coils_blowers?: boolean;
  check_belts_pulleys?: boolean;
  confirm_vfd_settings?: boolean;
  verify_damper_operation?: boolean;
  baseline_airflow_submitted?: boolean;

  // Recovery
  use_scale?: boolean;
  nameplate_charge?: Typed;
  recovered_charge?: Typed;
  /** One decimal, or "--". */
  starting_charge?: string;
  recover_submitted?: boolean;

  // Controls, driers and seals
  low_pressure_control?: boolean;
  high_pressure_control?: boolean;
  low_ambient_control?: boolean;
  hot_gas_bypass?: boolean;
  crankcase_heater?: boolean;
  electronic_expansion_valve?: boolean;
  pump_down?: boolean;
  fractionation_concern?: boolean;
  controls_submitted?: boolean;
  replace_filter_drier?: boolean;
  /** Also that the equipment has its label: the partner's office reads one answer for both. */
  check_seals_gaskets?: boolean;
  dryer_photo?: string;
  driers_seals_submitted?: boolean;

  leak_check_submitted?: boolean;
  evacuation_photo?: string;
  evacuate_submitted?: boolean;
  charge_submitted?: boolean;
  label_photo?: string;
  label_submitted?: boolean;
};

/** A pressure test. Readings are texts with one decimal; the number 0 stands for none. */
export type PressureTestFields = {
  /** The device's own date text. */
  time_start?: string;
  temperature_start?: Typed;
  pressure_start?: Typed;
  time_end?: string;
  temperature_end?: Typed;
  pressure_end?: Typed;
  /** What the start pressure becomes at the end temperature. */
  pressure_test?: string;
};

/** An evacuation, typed in or handed over by the vacuum gauge's own app. */
export type EvacuationFields = {
  /** "HH:mm:ss" */
  evacuation_time?: string;
  decay_time?: string;
  /** Microns. */
  ultimate_vacuum?: string;
  final_decay_vacuum?: string;
  /** Base64. */
  evacuation_pdf?: string;
  zephlon_evacuation_completed?: boolean;
};

export type EvacuationResults = Omit<EvacuationFields, 'zephlon_evacuation_completed'>;

/** From where the vacuum gauge's app was opened. */
export interface Evacuating {
  /** The key of a project, or of an earlier customer of the quick tests. */
  project: string;
  /** Of a project: the key of its system. */
  system?: string;
  /** ms */
  time: number;
  /** The results have come. The gauge's app may send them once more. */
  isDone?: boolean;
}

export type PartnerRecord = SarnellRecord & PressureTestFields & EvacuationFields;

/** What a project keeps of the partner's work, of its pressure test and of its evacuation. */
export interface PartnerFields extends PressureTestFields, EvacuationFields {
  sarnell?: PartnerRecord;
  zephlon_evacuation_skipped?: boolean;
  /** The stopwatch's text; the number 0 before it ever ran. */
  elapsed_time?: Typed;
  leak_test_result?: 'Pass' | 'Fail' | null;
  leak_test_completed?: boolean;
  leak_test_skipped?: boolean;
}

type Typed = number | string | null;

/** What a system should do; °F, psi, inH2O. */
export interface SystemTargets {
  superheat?: Typed;
  subcooling?: Typed;
  approach?: Typed;
  approach_user_defined?: Typed;
  superheat_non_fixed?: Typed;
  subcooling_non_fixed?: Typed;
  subcooling_fixed?: Typed;
  pressure_static_total_external?: Typed;
  application?: string;
  box_temperature?: Typed;
  temperature_difference_evaporator?: Typed;
  temperature_difference_condenser?: Typed;
  head_pressure_controls?: string;
  head_pressure_controls_min_temp?: Typed;
  head_pressure_controls_min_pressure?: Typed;
  head_pressure_controls_pressure_differential?: Typed;
  head_pressure_controls_pressure_cutoff?: Typed;
  head_pressure_controls_pressure_cutin?: Typed;
  head_pressure_controls_temperature_differential?: Typed;
}

/** What a program asks about the home and its equipment. */
interface HomeFields {
  all_electric?: string;
  zuz_system_type?: string;
  zuz_cooling_system?: string;
  zuz_heating_system?: string;
  primary_heating_system?: string;
  primary_heating_fuel_type?: string;
  supplemental_heating?: string;
  dhw_fuel_type?: string;
  central_ac?: string;
  house_heating_fuel_type?: string;
  pri_heat_equip_type?: string;
  outdoor_equipment_type?: string | null;
  indoor_equipment_type?: string | null;
}

/** The maker's figures of a furnace or boiler: Btu/h, percent, inH2O, °F. "_low_fire" is the first of two stages. */
interface HeatingFields {
  strip_capacity?: Typed;
  num_of_cells?: Typed;
  fuel_type?: string;
  gas_input_rated_selection?: string;
  gas_input_rated?: Typed;
  gas_input_rated_low_fire?: Typed;
  gas_efficiency_rated?: Typed;
  gas_output_rated?: Typed;
  /** The output is the maker's own figure: nothing is worked out from it. */
  gas_output_rated_custom?: boolean;
  /** Which of the three figures was worked out last. */
  gas_calculated?: 'input' | 'efficiency' | 'output' | null;
  gas_supply_pressure_min?: Typed;
  gas_supply_pressure_max?: Typed;
  gas_manifold_pressure?: Typed;
  gas_manifold_pressure_low_fire?: Typed;
  gas_pressure_switch?: Typed;
  gas_pressure_switch_low_fire?: Typed;
  gas_temperature_rise_rated_min?: Typed;
  gas_temperature_rise_rated_max?: Typed;
}

export interface SystemProfileFields extends HomeFields, HeatingFields {
  num_of_circuits?: Typed;
  epr?: Typed;
  /** "AHRI" or "Custom": under which conditions the maker rated the system. */
  extended_performance_conditions?: string;
  outdoor_dry_bulb_rated?: Typed;
  temperature_entering_dry_bulb_rated?: Typed;
  temperature_entering_wet_bulb_rated?: Typed;
  capacity_rated?: Typed;
  capacity_sensible_rated?: Typed;
  capacity_latent_rated?: Typed;
  sensible_heat_ratio_rated?: Typed;
  power_rated?: Typed;
  seer_rated?: Typed;
  pressure_static_total_external_rated?: Typed;

  lbsFactoryCharge?: Typed;
  ouncesFactoryCharge?: Typed;
  lbsAdditional?: Typed;
  ozAdditional?: Typed;
  lbsTotal?: number;
  ozTotal?: number;
  retrofitRefrigerant?: boolean;
}

/** What a guided charge had found when the check of the charge ended. */
export interface EndOfCheck {
  /** In the words of its last step. */
  says: string;
  /** What instruments read, and their labels. */
  data: Partial<Record<string, unknown>>;
  source: Partial<Record<string, string | null>>;
  /** Which readings had settled; none where that wasn't tested. */
  stable?: Partial<Record<string, boolean>>;
}

/** A guided charge that is not finished. */
export interface GuidedCharge {
  /** ms */
  time: number;
  step: number;
  /** The readings lead, no longer the questions. */
  live: boolean;
  by_approach: boolean;
  /** The steps that hold answers, under their numbers. */
  steps: Record<number, object>;
  /** What the scale showed each time, lb. */
  log: number[];
  /** The circuit that is charged; older records name none. */
  circuit?: '' | 2 | 3 | 4;
  /** Only "Finish" is left to tap. */
  end?: EndOfCheck;
}

/** What was added to a system or taken out during a job. */
export interface ChargeAdjustment {
  lbsAdjustment?: Typed;
  ozAdjustment?: Typed;
  guided_charge?: GuidedCharge;
}

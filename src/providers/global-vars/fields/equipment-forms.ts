type Typed = number | string | null;

/** How a system is wired, and its capacitors. */
interface WiringFields {
  phase?: string | null;
  voltage_nominal?: Typed;
  phase_ahu?: string | null;
  voltage_nominal_ahu?: Typed;
  phase_strip?: string | null;
  voltage_nominal_strip?: Typed;
  blower_motor_type?: string | null;
  capacitor_run_dual?: boolean | null;
  capacitor_run_odf_capacitance?: Typed;
  capacitor_run_herm_capacitance?: Typed;
  capacitor_run_voltage_outdoor?: string;
  capacitor_run_idf_capacitance?: Typed;
  capacitor_run_voltage_indoor?: string;
  capacitor_start?: boolean;
  capacitor_start_capacitance?: Typed;
  capacitor_start_voltage?: string;
  capacitor_start_assist?: boolean;
  capacitor_start_assist_description?: string;
}

/** In which state the technician found it. */
interface ConditionFields {
  condenser_current_condition?: string;
  evaporator_current_condition?: string;
  filter_current_condition?: string;
  blower_current_condition?: string;
  thermostat_type?: string;
}

export interface FilterFields {
  label?: string;
  filterChangeDate?: string | null;
  filterType?: string | null;
  filterManufacturer?: string | null;
  /** Inches: length, width, thickness. */
  filterSize1?: Typed;
  filterSize2?: Typed;
  filterSize3?: Typed;
  filterQuantity?: Typed;
}

/** Feet and inches. */
interface InstallationFields {
  outdoor_equipment_install_date?: string | null;
  indoor_equipment_install_date?: string | null;
  line_set_length?: Typed;
  line_set_location?: string | null;
  line_set_lift?: Typed;
  equipment_location?: string;
  line_set_liquid_line_diameter?: string | null;
  line_set_suction_line_diameter?: string | null;
  /** As the templates spell it. */
  zoned_sytem?: boolean;
  belt_count?: string;
  belt_size?: Typed;
}

export interface EquipmentFormFields extends WiringFields, ConditionFields, InstallationFields {
  photo_meter?: string;
}

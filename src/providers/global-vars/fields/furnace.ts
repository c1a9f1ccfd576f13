type Typed = number | string | null;

/** How the gas input of a furnace is clocked. */
export interface GasMeterFields {
  /** The test dial and its turns, such as "0.5x2"; one in m³ ends in "m". */
  dial?: string;
  /** Btu/ft³ */
  gas_heat_content?: Typed;
}

/** What a return duct in a hot attic costs: percent, then the duct in feet and inches, then °F and inH2O. */
export interface ReturnLeakageFields {
  capacity_loss?: Typed;
  airflow_loss?: Typed;
  /** The leakage holds for 25 Pa, since a return static pressure was known. */
  leakage_at_25_pa?: boolean | null;
  duct_attic_run_length?: Typed;
  duct_attic_outside_perimeter?: Typed;
  duct_attic_r_value?: Typed;
  duct_attic_rectangular?: boolean;
  duct_attic_outside_diameter?: Typed;
  duct_attic_outside_height?: Typed;
  duct_attic_outside_width?: Typed;
  temperature_entering_dry_bulb?: Typed;
  temperature_mixed_dry_bulb?: Typed;
  temperature_mixed2_dry_bulb?: Typed;
  temperature_attic_dry_bulb?: Typed;
  pressure_static_return_external?: Typed;
}

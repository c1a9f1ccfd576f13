type Typed = number | string | null;

/** How the gas input of a furnace is clocked. */
export interface GasMeterFields {
  /** The test dial and its turns, such as "0.5x2"; one in m³ ends in "m". */
  dial?: string;
  /** Btu/ft³ */
  gas_heat_content?: Typed;
}

/** Readings by which a return duct in a hot attic is judged: °F, then inH2O. */
export const RETURN_DUCT_READINGS = [
  'temperature_entering_dry_bulb',
  'temperature_mixed_dry_bulb',
  'temperature_mixed2_dry_bulb',
  'temperature_attic_dry_bulb',
  'pressure_static_return_external',
] as const;

/** What such a duct costs: percent, then the duct in feet and inches. */
export interface ReturnLeakageFields extends Partial<Record<(typeof RETURN_DUCT_READINGS)[number], Typed>> {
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
}

/** What stands in place of a value beyond the meter's range. */
export const OVERLOAD = 'OL';
/** The overload codes as the meters send them. */
export type OverloadCode = 'eeee' | 'ffff';

/** 0 non-contact voltage, 1 V, 2 A, 3 Hz, 5 F, 6 Ω, 7 °C, 8 °F, 9 W; null when the meter told none. */
export type MeterMode = number | null;
export type Bit = 0 | 1;

/** Voltage or current beside a power. */
export interface SubReading {
  /** Volts or amperes, whatever unit the meter shows. */
  value: number | OverloadCode | null;
  mode: 1 | 2 | null;
  /** The unit that the meter shows. */
  units: string | null;
}

export interface Annunciators {
  /** iDVM510: its flags as eight binary digits. */
  flag: string | null;
  /** 1 is AC. */
  ac_dc: Bit;
  hold: Bit;
  continuity: Bit;
  rel_or_ncv: Bit;
  diode: Bit;
  low_battery: Bit;
}

export interface MeterReading extends Annunciators {
  /** In the base unit, with its sign. */
  base_value: number | typeof OVERLOAD;
  base_units: string;
  /** As the meter shows it. */
  true_value: string;
  true_units: string;
  sign: 1 | -1;
  /** Power of ten from the base unit to the one shown. */
  unit_base_adjustment: number;
  /** Power of ten of the digits shown. */
  exponent: number;
  rounding: number;
  mode: MeterMode;
  min_range: number;
  max_range: number;
  trend_min_range: number;
  sub1: SubReading | null;
  sub2: SubReading | null;
}

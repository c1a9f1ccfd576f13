import { fixedDecimals } from '../../../engine/units/number-text';
import type { UnitChoice, UnitSettings } from '../../../global-vars/unit-settings';
import type { ClampMeter } from './clamp-meter';
import { shifted } from './decode-dezorad';

/** The setting for what the meter measures, by its mode. */
const SETTINGS = { 1: 'voltage', 2: 'amperage', 3: 'frequency', 5: 'capacitance', 6: 'resistance' } as const;
/** From the base unit to each that can be chosen, as a power of ten. */
const ADJUSTMENTS: Record<UnitChoice<(typeof SETTINGS)[keyof typeof SETTINGS]>, number> = {
  mV: 3,
  V: 0,
  '\u03bcA': 6,
  mA: 3,
  A: 0,
  Hz: 0,
  kHz: -3,
  MHz: -6,
  nF: 9,
  '\u03bcF': 6,
  mF: 3,
  '\u2126': 0,
  'k\u2126': -3,
  'M\u2126': -6,
};

/** The meter's display has no more digits than these, and nobody reads more. */
const MOST_DIGITS = 6;
const MOST_DECIMALS = 3;

type Reading = Pick<ClampMeter, 'base_value' | 'base_adjustment' | 'rounding' | 'mode' | 'value' | 'units'>;

/**
 * A reading in the unit that the user has chosen, with every digit of the meter; as the meter shows it where that would
 * be hard to read, such as a flame's microamperes in amperes.
 */
export function inUserUnit(reading: Reading, units: UnitSettings): { value: string | number; unit: string } {
  const { base_value, base_adjustment, rounding, mode, value, units: ownUnit } = reading;
  const own = { value: value ?? '', unit: ownUnit };
  const setting = SETTINGS[mode as keyof typeof SETTINGS];
  if (!setting || typeof base_value !== 'number' || !ownUnit) return own;
  const unit = units[setting];
  const adjustment = ADJUSTMENTS[unit];
  const decimals = Math.max(0, rounding + base_adjustment - adjustment);
  const text = fixedDecimals(shifted(base_value, adjustment), decimals);
  const isReadable = decimals <= MOST_DECIMALS && text.replace(/\D/g, '').length <= MOST_DIGITS;
  return isReadable ? { value: text, unit } : own;
}

import { fixedDecimals } from '../../../engine/display/number-text';
import type { UnitSettings } from '../../../global-vars/unit-settings';
import type { ClampMeter } from './clamp-meter';
import { shifted } from './decode-dezorad';

/** The setting for what the meter measures, by its mode. */
const SETTINGS = { 1: 'voltage', 2: 'amperage', 3: 'frequency', 5: 'capacitance', 6: 'resistance' } as const;
/** From the base unit to the one with the prefix, as a power of ten. */
const PREFIXES: Partial<Record<string, number>> = { n: 9, '\u03bc': 6, m: 3, k: -3, M: -6 };

/** The display of the meter is no longer, and nobody reads more. */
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
  const adjustment = unit.length > 1 && unit !== 'Hz' ? (PREFIXES[unit[0]] ?? 0) : 0;
  const decimals = Math.max(0, rounding + base_adjustment - adjustment);
  const text = fixedDecimals(shifted(base_value, adjustment), decimals);
  const isReadable = decimals <= MOST_DECIMALS && text.replace(/\D/g, '').length <= MOST_DIGITS;
  return isReadable ? { value: text, unit } : own;
}

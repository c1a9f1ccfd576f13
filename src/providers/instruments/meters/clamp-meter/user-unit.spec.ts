/*
 * Checks `inUserUnit` with a table of readings, chosen units and expected texts. The cases cover
 * conversion, and the return to the meter's own text where the result would be hard to read, the
 * value is no number or the mode has no setting.
 */
import { expect, it } from 'vitest';
import { initialUnitSettings, type UnitSettings } from '../../../global-vars/unit-settings';
import { inUserUnit } from './user-unit';

/**
 * The fixed `value` is a marker: 'as shown' in a result proves that the reading was not converted.
 */
const meter = (
  mode: number,
  base_value: number | string,
  base_adjustment: number,
  rounding: number,
  units: string,
) => ({
  mode,
  base_value,
  base_adjustment,
  rounding,
  units,
  value: 'as shown',
});

// 1.250 A in mA needs 3 + 0 - 3 = 0 decimals and gives 1250. 20 MΩ in Ω would take eight digits,
// more than the six allowed, so it stays as shown.
it.each<[string, ReturnType<typeof meter>, Partial<UnitSettings>, string]>([
  ['239.8 V', meter(1, 239.8, 0, 1, 'V'), {}, '239.8 V'],
  ['239.8 V', meter(1, 239.8, 0, 1, 'V'), { voltage: 'mV' }, '239800 mV'],
  ['1.250 A', meter(2, 1.25, 0, 3, 'A'), { amperage: 'mA' }, '1250 mA'],
  ['45.00 μF', meter(5, 0.000045, 6, 2, 'μF'), { capacitance: 'nF' }, '45000 nF'],
  ['4.700 kΩ', meter(6, 4700, -3, 3, 'k\u2126'), {}, '4700 \u2126'],
  ['59.98 Hz', meter(3, 59.98, 0, 2, 'Hz'), {}, '59.98 Hz'],
  // Too small, or too long, for the chosen unit.
  ['2.5 μA', meter(2, 0.0000025, 6, 1, 'μA'), {}, 'as shown μA'],
  ['45.00 μF', meter(5, 0.000045, 6, 2, 'μF'), {}, 'as shown μF'],
  ['20.00 MΩ', meter(6, 20_000_000, -6, 2, 'M\u2126'), {}, 'as shown M\u2126'],
  ['an overload', meter(1, 'OL', 0, 1, 'V'), { voltage: 'mV' }, 'as shown V'],
  ['watts', meter(9, 2400, 0, 0, 'W'), { voltage: 'mV' }, 'as shown W'],
])('%s of the meter', (_display, reading, chosen, shown) => {
  // An empty choice leaves the initial unit settings in force.
  const { value, unit } = inUserUnit(reading, { ...initialUnitSettings(), ...chosen });
  expect(`${value} ${unit}`).toBe(shown);
});

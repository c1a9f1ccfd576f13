/**
 * Tells how a value is displayed: its unit, the shift from the base unit, the decimals and the
 * largest value, which counts in the unit shown. `rangeOf` looks up the mode's table by the
 * exponent of the digits and falls back to the modes with a single range. For example, the digits
 * 2398 with exponent -1 in mode 1 find the row with one decimal and a maximum of 600, and read
 * 239.8 V.
 */
export interface Range {
  units: string;
  /** Power of ten from the base unit to the one shown. */
  adjustment: number;
  decimals: number;
  max: number;
}

/**
 * Keyed by meter mode. There is no entry for 4, so a lookup can give undefined although the type
 * does not say so.
 */
export const BASE_UNITS: Readonly<Record<number, string>> = {
  0: 'NCV',
  1: 'V',
  2: 'A',
  3: 'Hz',
  5: 'F',
  6: '\u2126',
  7: '\u00b0C',
  8: '\u00b0F',
  9: 'W',
};

const OHM = '\u2126';
const MICRO = '\u03bc';

type Row = [exponent: number, units: string, adjustment: number, decimals: number, max: number];

/**
 * An exponent occurs once per mode, so the order of the rows does not matter. In modes 1 to 6 the
 * decimals are the negated sum of exponent and adjustment: -4 and 3 give the one decimal of the mV
 * row.
 */
const ROWS: Readonly<Record<number, readonly Row[]>> = {
  1: [
    [-4, 'mV', 3, 1, 600],
    [-3, 'V', 0, 3, 6],
    [-2, 'V', 0, 2, 60],
    [-1, 'V', 0, 1, 600],
    [0, 'V', 0, 0, 1000],
  ],
  2: [
    [-7, `${MICRO}A`, 6, 1, 600],
    [-6, `${MICRO}A`, 6, 0, 6000],
    [-5, 'mA', 3, 2, 60],
    [-4, 'mA', 3, 1, 600],
    [-3, 'A', 0, 3, 10],
    [-2, 'A', 0, 2, 10],
  ],
  3: [
    [-3, 'Hz', 0, 3, 6],
    [-2, 'Hz', 0, 2, 60],
    [-1, 'Hz', 0, 1, 1000],
    [0, 'kHz', -3, 3, 6],
    [1, 'kHz', -3, 2, 66],
    [2, 'kHz', -3, 1, 600],
    [3, 'MHz', -6, 3, 6],
    [4, 'MHz', -6, 2, 60],
    [5, 'MHz', -6, 1, 600],
  ],
  5: [
    [-12, 'nF', 9, 3, 10],
    [-11, 'nF', 9, 2, 100],
    [-10, 'nF', 9, 1, 1000],
    [-9, `${MICRO}F`, 6, 3, 10],
    [-8, `${MICRO}F`, 6, 2, 100],
    [-7, `${MICRO}F`, 6, 1, 1000],
    [-6, 'mF', 3, 3, 10],
    [-5, 'mF', 3, 2, 100],
    [-4, 'mF', 3, 1, 1000],
  ],
  6: [
    [-3, OHM, 0, 3, 10],
    [-2, OHM, 0, 2, 100],
    [-1, OHM, 0, 1, 1000],
    [0, `k${OHM}`, -3, 3, 10],
    [1, `k${OHM}`, -3, 2, 100],
    [2, `k${OHM}`, -3, 1, 1000],
    [3, `M${OHM}`, -6, 3, 10],
    [4, `M${OHM}`, -6, 2, 100],
  ],
  9: [
    [-3, 'W', 0, 3, 10],
    [-2, 'W', 0, 2, 100],
    [-1, 'W', 0, 1, 1000],
    [0, 'W', 0, 3, 10],
    [1, 'W', 0, 2, 100],
    [2, 'W', 0, 1, 1000],
    [3, 'W', 0, 0, 1000],
  ],
};

/** Modes that have one range, whatever the exponent. */
const SINGLE: Readonly<Record<number, Range>> = {
  0: { units: BASE_UNITS[0], adjustment: 0, decimals: 0, max: 1 },
  7: { units: BASE_UNITS[7], adjustment: 0, decimals: 0, max: 60 },
  8: { units: BASE_UNITS[8], adjustment: 0, decimals: 0, max: 140 },
};

/** How the meter shows a value, by mode and the exponent of its digits. */
export function rangeOf(mode: number | null, exponent: number): Range | undefined {
  if (mode === null) return undefined;
  const row = ROWS[mode]?.find(([its]) => its === exponent);
  // Modes 0, 7 and 8 end here. For a mode or exponent that neither table knows the result is
  // undefined, and the caller has to cope with it.
  if (!row) return SINGLE[mode];
  const [, units, adjustment, decimals, max] = row;
  return { units, adjustment, decimals, max };
}

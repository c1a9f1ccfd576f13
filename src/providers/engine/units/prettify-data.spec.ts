/*
 * Checks how values kept in the engine's own units, such as °F, psig, inH2O and CFM, turn into
 * screen text and how entries turn back. Most cases build their settings with one helper, pass a
 * value through `prettifyData` and compare the exact text, unit and markup included. Round trips
 * join `convertData` to it, so that a change to one direction of a scale shows up against the
 * other. Stars and thousands grouping are also checked directly, without settings. The cases share
 * no changing state, so their order doesn't matter.
 */
import { describe, expect, it } from 'vitest';
import { initialUnitSettings, UNIT_CHOICES, type UnitField, type UnitSettings } from '../../global-vars/unit-settings';
import { convertData, type EntryKind } from './convert-data';
import { getEnergyStars } from './energy-ratings';
import { delimitNumbers } from './number-text';
import { isDisplayKind, prettifyData, type DisplayKind } from './prettify-data';

/**
 * The temperature choice also switches lengths, densities and water flows, while the capacity
 * choice switches enthalpy, so these four fields are enough for the metric column below.
 */
const METRIC: Partial<UnitSettings> = {
  temperature: 'C',
  airflow_units: 'm3/h',
  capacity_units: 'kWh',
  efficiency_units: 'COP',
};
/**
 * The fixed atmosphere makes absolute pressures predictable: 100 psia is 100 - 14.696 = 85.304
 * psig.
 */
const inUnits = (units: Partial<UnitSettings> = {}) => ({
  units: { ...initialUnitSettings(), ...units },
  atmosphere: 14.696,
});

describe('a value on the screen', () => {
  // Each row holds one engine value and its text under the initial and the metric units. The two
  // enthalpies differ in their zero: a difference gives 28.5 * 2.326 = 66.29, while air gives
  // (28.11 - 7.68) * 2.326 = 47.52.
  it.each<[unknown, DisplayKind, string, string]>([
    [0, 'temperature', '0.0&deg;F', '-17.8&deg;C'],
    [20, 'temperature_differential', '20.0°F', '11.1 K'],
    [20, 'temperature_differential_printer', '20.0 F', '11.1 K'],
    [12000, 'capacity', '12,000 Btu/h', '3.52 kW'],
    [1200, 'airflow', '1,200 SCFM', '2,040 m³/h (S)'],
    [1200, 'airflow_actual', '1,200 ACFM', '2,040 m³/h (A)'],
    [400, 'airflow_per_ton', '400 SCFM/ton', '400 m³/h (S)/ton'],
    [0.5, 'ratioEfficacy', '0.50 W/SCFM', '0.29 W/m³/h'],
    [0.5, 'ratioEfficacy_report', '0.50 W/SCFM', '0.29 W/m3/h'],
    ['28.5', 'enthalpy', '28.50 Btu/lb', '66.29 kJ/kg'],
    // Air of 75 °F at 50 %; the metric scale begins at 0 °C.
    [28.11, 'enthalpy_of_air', '28.11 Btu/lb', '47.52 kJ/kg'],
    [11, 'efficiency', '11.0 EER', '3.22 COP'],
    [1000, 'elevation', '1,000', '304.8'],
    [0.075, 'density', '0.075 lbs/ft³', '1.201 kg/m³'],
    // The same water as 10 lb in an hour, or 75.6 g in a minute.
    [1.2, 'gal_per_hour', '1.2 gal/hr', '4.5 kg/hr'],
    [-2, 'lbs_per_hour_h', '2.0 lb/hr', '15.1 g/min'],
    [1030, 'heat_content0', '1,030', '36,374'],
    [0.123, 'percentage', '12.3%', '12.3%'],
    ['13-16', 'energy_ratings_ctoa', '20.0&deg;F<br><small>CTOA</small>', '11.1 K<br><small>CTOA</small>'],
    ['20.0', 'energy_ratings_ctoa2', '20.0', '11.1'], // a benchmark stores the difference itself
    ['Custom', 'energy_ratings_ctoa', '--', '--'],
  ])('%s as %s: %s, metric %s', (value, kind, imperial, metric) => {
    expect(prettifyData(value, kind, inUnits())).toBe(imperial);
    expect(prettifyData(value, kind, inUnits(METRIC))).toBe(metric);
  });

  it.each<[UnitSettings['static_pressure_units'], number]>([
    ['inH2O', 10],
    ['mmH2O', 254],
    ['Pa', 2491],
    ['hPa', 24.91],
    ['kPa', 2.491],
    ['PSIG', 0.3613],
    ['mBar', 24.91],
    ['inHg', 0.7355],
    ['mmHg', 18.68],
  ])('a column of 10 in of water in %s', (static_pressure_units, amount) => {
    // The raw form is needed because `Number` would make NaN of a text with a comma or a unit,
    // such as "2,488 Pa".
    const shown = Number(prettifyData(10, 'pressurestatic', inUnits({ static_pressure_units }), true));
    // Comparing the quotient with 1 allows the same relative error, half a percent, for 0.3613 as
    // for 2491. In Pa, 2488 / 2491 = 0.9988 passes.
    expect(shown / amount).toBeCloseTo(1, 2);
  });

  // The atmosphere is added to gauge values only: 118.4 becomes 133.1 psia, but 14.696 is absolute
  // already and stays. `pressurece1` sets a minimum of one decimal, so Bar keeps its two.
  it.each<[UnitSettings['pressurece_units'], string, string, string, string]>([
    ['PSIG', '118', '118.4', '14.696 PSIA', '14.696'],
    ['PSIA', '133', '133.1', '14.696 PSIA', '14.696'],
    ['Bar', '8.16', '8.16', '1.013 Bar', '1.013'],
    ['MPa', '0.816', '0.816', '0.101 MPa', '0.101'],
    ['kPa', '816.3', '816.3', '101.325 kPa', '101.325'],
  ])('gauge and absolute pressure in %s', (pressurece_units, gauge, gauge1, absolute, absolute3) => {
    const settings = inUnits({ pressurece_units });
    expect(prettifyData(118.4, 'pressure', settings)).toBe(gauge);
    expect(prettifyData(118.4, 'pressurece1', settings)).toBe(gauge1);
    expect(prettifyData(118.4, 'pressurecegauges', settings)).toBe(gauge1);
    expect(prettifyData(14.696, 'pressure_atmospheric', settings)).toBe(absolute);
    expect(prettifyData(14.696, 'pressure_atmospheric3', settings)).toBe(absolute3);
  });

  // Below zero the vacuum unit decides, together with the pressure unit. With PSIA and inHg the
  // count starts at absolute zero: (-5 + 14.696) * 2.036 = 19.7. With PSIG and inHg it starts at
  // the atmosphere: -5 * 2.036 = -10.2.
  it.each<[UnitSettings['pressurece_units'], UnitSettings['negative_pressure_units'], string]>([
    ['PSIG', 'inHg', '-10.2'],
    ['kPa', 'inHg', '-10.2'],
    ['PSIA', 'inHg', '19.7'],
    ['PSIA', 'mmHg', '501.4'],
    ['PSIG', 'PSIA', '9.7'],
    ['PSIA', 'PSIA', '9.7'],
    ['PSIA', 'PSIG', '-5.0'],
  ])('a vacuum of -5 psig with %s and %s', (pressurece_units, negative_pressure_units, shown) => {
    const settings = inUnits({ pressurece_units, negative_pressure_units });
    expect(prettifyData(-5, 'pressurecegauges', settings)).toBe(shown);
  });

  it.each<[unknown, DisplayKind, string, string, string]>([
    ['13-16', 'energy_ratings', '13-16 SEER', '3.3-3.8 SCOP', '2-3 ★'],
    ['17+', 'energy_ratings1', '17+', '3.9+', '3.5+'],
    [14, 'energy_ratings', '14.0 SEER', '4.1 SCOP', '2.5 ★'],
    ['14', 'energy_ratings1', '14.0', '4.1', '2.5'],
    ['Custom', 'energy_ratings', 'Custom SEER', 'Custom SEER', 'Custom SEER'],
    ['Custom', 'energy_ratings1', 'Custom', 'Custom', 'Custom'],
    ['13-16', 'energy_ratings_guage1', '--', '--', '--'],
    [Infinity, 'energy_ratings', '--', '--', '--'],
  ])('%s as %s in the three rating units', (value, kind, ...shown) => {
    // The expected columns must stand in the order of this choice list. For 14 SEER, 14 / 3.412 =
    // 4.10 SCOP, and (floor(8.2) - 3) / 2 = 2.5 stars.
    const inEach = UNIT_CHOICES.energy_ratings_units.map((energy_ratings_units) =>
      prettifyData(value, kind, inUnits({ energy_ratings_units })),
    );
    expect(inEach).toEqual(shown);
  });

  it('rounds the exact value, halves away from zero, and groups the thousands', () => {
    const shown = (value: number, kind: DisplayKind) => prettifyData(value, kind, inUnits());
    expect(shown(2.5, '0')).toBe('3');
    expect(shown(-2.5, '0')).toBe('-3');
    // In binary 1.005 is stored slightly below the half, so it goes down, whereas 2.5 is exact and
    // goes up.
    expect(shown(1.005, '2')).toBe('1.00');
    expect(shown(-0.04, '1')).toBe('0.0');
    expect(shown(-0, '1')).toBe('0.0');
    expect(shown(-1234567.25, '1')).toBe('-1,234,567.3');
    expect(shown(1e21, '1')).toBe('1,000,000,000,000,000,000,000.0');
  });

  it('gives the bare rounded number for an entry field', () => {
    expect(prettifyData(12000, 'capacity', inUnits(), true)).toBe('12000');
    expect(prettifyData(12000, 'capacity', inUnits(METRIC), true)).toBe('3.52');
    // A missing value gives the dashes even in raw form, so a caller has to expect a text that is
    // no number.
    expect(prettifyData(undefined, 'capacity', inUnits(), true)).toBe('--');
  });

  it('lets a text through with its unit when asked, harmless among markup', () => {
    expect(prettifyData('OL', 'power', inUnits())).toBe('--');
    expect(prettifyData('OL', 'power', inUnits(), false, true)).toBe('OL W');
    // Ratings let a text through without `passText`, because stored ranges are texts; the format
    // itself escapes it.
    expect(prettifyData('<b>', 'energy_ratings', inUnits())).toBe('&lt;b&gt; SEER');
    expect(prettifyData(null, 'power', inUnits(), false, true)).toBe('--');
  });

  it('shows a value of an unknown kind unconverted', () => {
    // 'toString' would be found on the prototype by a plain lookup, and the number 3 is not the
    // kind '3'. Both fall back to one decimal.
    for (const kind of ['', null, 'temprature1', 'toString', 3])
      expect(prettifyData(1234.56, kind as DisplayKind, inUnits(METRIC))).toBe('1,234.6');
  });

  it('carries ounces into pounds', () => {
    expect(prettifyData(5.25, 'lbs_oz', inUnits())).toBe('5 lbs 4.0 oz');
    // 5.9999 * 16 = 95.998 rounds to 96.0 ounces before the pounds are split off; splitting first
    // would show 5 lbs 16.0 oz.
    expect(prettifyData(5.9999, 'lbs_oz', inUnits())).toBe('6 lbs 0.0 oz');
    expect(prettifyData(-0.5, 'lbs_oz', inUnits())).toBe('-0 lbs 8.0 oz');
  });
});

describe('whatever the units', () => {
  // One field at a time departs from the initial settings, so combinations of two changed units
  // are not covered here.
  const everyChoice = (Object.keys(UNIT_CHOICES) as UnitField[]).flatMap((field) =>
    UNIT_CHOICES[field].map((choice) => inUnits({ [field]: choice })),
  );

  it('nothing absurd throws or reads as a number', () => {
    const kinds = ['temperature', 'pressurecegauges', 'airflow', 'energy_ratings', 'lbs_oz', 'density'].filter(
      isDisplayKind,
    );
    // `Number` alone would turn false, ' ' and [] into 0 and [5] into 5. Letting texts pass makes
    // the check stricter, since 'NaN' and 'Infinity' must still give dashes.
    const absurd = [undefined, null, '', ' ', false, true, NaN, 'NaN', Infinity, -Infinity, 'Infinity', {}, [], [5]];
    for (const settings of everyChoice)
      for (const kind of kinds)
        for (const value of absurd) expect(prettifyData(value, kind, settings, false, true)).toBe('--');
  });

  it.each<[EntryKind, DisplayKind]>([
    ['temperature', 'temperature1'],
    ['temperature_differential', 'temperature_differential1'],
    ['pressurece', 'pressurece3'],
    ['pressurestatic', 'pressurestatic3'],
    ['airflow', 'airflow1'],
    ['capacity', 'capacity2'],
    ['efficiency', 'efficiency1'],
    ['heat_content', 'heat_content0'],
  ])('an entry of %s shows again as it was typed', (entry, shown) => {
    for (const settings of everyChoice) {
      // The trip starts from the rounded text, since rounding loses digits: 68.25 °F shows as 20.1
      // °C, which reads back as 68.18 °F and shows as 20.1 again.
      const typed = prettifyData(68.25, shown, settings, true);
      expect(prettifyData(convertData(typed, entry, settings), shown, settings, true)).toBe(typed);
    }
  });
});

describe('an entry', () => {
  it('becomes a number in the unit of the engine', () => {
    expect(convertData('20', 'temperature', inUnits(METRIC))).toBe(68);
    expect(convertData('100', 'pressurece', inUnits({ pressurece_units: 'PSIA' }))).toBeCloseTo(85.304, 9);
    expect(convertData(2, 'volume', inUnits({ gas_meter_dial_units: 'm' }))).toBeCloseTo(70.63, 9);
    expect(convertData(1, 'weight', inUnits({ weight_units: 'kg' }))).toBe(2.2046226218);
  });

  // An entry already in the engine's unit keeps its type, here a string. Empty and null entries
  // also come back unchanged, while a text that can't be converted gives undefined.
  it('comes back as it was given when there is nothing to convert', () => {
    expect(convertData('75', 'temperature', inUnits())).toBe('75');
    expect(convertData('', 'temperature', inUnits(METRIC))).toBe('');
    expect(convertData(null, 'temperature', inUnits(METRIC))).toBeNull();
    expect(convertData('warm', 'temperature', inUnits(METRIC))).toBeUndefined();
  });
});

// The steps change exactly at the half: 11.49 gives (22 - 3) / 2 = 9.5 and 11.5 gives (23 - 3) / 2
// = 10, where the cap begins.
it.each([
  [1.99, 0],
  [2, 0.5],
  [11.49, 9.5],
  [11.5, 10],
  [40, 10],
  [NaN, undefined],
])('a seasonal COP of %s has %s stars', (cop, stars) => {
  expect(getEnergyStars(cop)).toBe(stars);
});

// A minus may stand before a number, but a letter, digit or point may not, which protects R1234yf
// and the decimals of 0.12345. In 1234.5.6 the second point rules out the match.
it.each([
  ['1234567.891', '1,234,567.891'],
  ['-1234.5 of 12000', '-1,234.5 of 12,000'],
  ['0123456', '0123456'],
  ['12.345.678', '12.345.678'],
  ['1234.5.6', '1234.5.6'],
  ['0.12345', '0.12345'],
  ['R1234yf', 'R1234yf'],
])('%s with its thousands grouped: %s', (text, grouped) => {
  expect(delimitNumbers(text)).toBe(grouped);
});

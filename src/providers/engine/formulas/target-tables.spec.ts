/*
 * Checks the targets for a cooling system: the split and superheat to expect, the sensible heat
 * ratio, and the airflow that a split points to. Picked cases cover rounding, readings given as
 * text, missing values and the ends of the tables. The chart tests then walk the rows degree by
 * degree, so that a shifted row shows at its own temperature.
 */
import { describe, expect, it } from 'vitest';
import {
  getEstimatedAirflow,
  getSensibleHeatRatioTarget,
  getSHROffset,
  getSuperheatTargetForFixedMeteringDevices,
  getTemperatureDifferentialTarget,
} from './target-tables';

describe('temperature difference across the evaporator', () => {
  // Only 65 to 90 °F after rounding reaches the curves, so 60, 95 and 90.5, which becomes 91, give
  // the usual 20.9. That range is checked before the wet bulb: without a dry bulb the answer is
  // still 20.9, without a wet bulb it is undefined.
  it.each([
    [75, 63, 18.6],
    [80, 67, 18.3],
    ['75', '63', 18.6],
    [67, 63, 15.3], // below the table: its first row, less a little
    [88, 67, 21], // above it: its last row, and a little more
    [95, 67, 20.9],
    [60, 40, 20.9],
    [90.5, 70, 20.9],
    [undefined, 67, 20.9],
    [75, null, undefined],
  ])('entering %s °F, wet bulb %s °F: %s °F', (dryBulb, wetBulb, expected) => {
    expect(getTemperatureDifferentialTarget(dryBulb, wetBulb)).toBe(expected);
  });

  it('rounds the dry bulb, halves up, before it picks the row', () => {
    // Unrounded, 69.5 would count as below the table and lose 0.5446.
    expect(getTemperatureDifferentialTarget(69.5, 60)).toBe(getTemperatureDifferentialTarget(70, 60));
    expect(getTemperatureDifferentialTarget(84.5, 67)).toBe(getTemperatureDifferentialTarget(85, 67));
  });

  it('follows the liquid line, more for colder than for warmer liquid, once all four values are there', () => {
    // Liquid is expected at 95 + 20 - 10 = 105 °F. At 100 it is 5 colder, which adds 5 × 0.12 =
    // 0.6; at 110 it is 5 warmer, which takes off 5 × 0.07 = 0.35.
    expect(getTemperatureDifferentialTarget(75, 63, 100, 95, 20, 10)).toBe(19.2);
    expect(getTemperatureDifferentialTarget(75, 63, '110', 95, '20.0', 10)).toBe(18.3);
    expect(getTemperatureDifferentialTarget(75, 63, 100, 95, 20, null)).toBe(18.6);
  });
});

// At 95 °F the line holds above a wet bulb of 64: 63 falls to the floor of 5, and 67 gives 1.952 ×
// 67 - 118.9 = 11.884. Outdoors at 120, 50 and 0 there is no row, and (3 × wet bulb - 80 -
// outdoor) / 2 takes over.
it.each([
  [95, 63, 5],
  [95, 67, 11.884],
  ['85', '67', 17.284],
  [115, 76, 22.86],
  [120, 67, 5],
  [50, 70, 40],
  [0, 67, 60.5],
  [95, undefined, undefined],
  ['warm', 67, undefined],
])('superheat of a fixed metering device: outdoor %s °F, wet bulb %s °F: %s °F', (outdoor, wetBulb, expected) => {
  const superheat = getSuperheatTargetForFixedMeteringDevices(outdoor, wetBulb);
  if (expected === undefined) expect(superheat).toBeUndefined();
  else expect(superheat).toBeCloseTo(expected, 9);
});

describe('the charts, degree by degree', () => {
  /** °F, with return air of 70 to 84 °F and a wet bulb of 64 °F. */
  const SPLITS = [15.2, 15.7, 16.3, 16.8, 17.4, 17.9, 18.5, 19.0, 19.5, 20.1, 20.6, 21.2, 21.7, 22.3, 22.8];
  /** From 55 to 115 °F outdoors: the first wet bulb that asks for more than the least superheat, °F. */
  const MOIST_ENOUGH = [
    51, 51, 51, 51, 51, 51, 51, 51, 51, 52, 52, 53, 53, 54, 54, 55, 55, 56, 56, 57, 57, 58, 58, 59, 59, 60, 60, 60, 61,
    61, 62, 62, 62, 63, 63, 64, 64, 64, 65, 65, 65, 66, 66, 66, 66, 66, 67, 67, 67, 67, 68, 68, 68, 68, 69, 69, 69, 69,
    70, 70, 70,
  ];
  /** The superheat at a wet bulb of 74 °F, °F. */
  const SUPERHEATS = [
    43.2, 42.6, 42.1, 41.5, 41.0, 40.5, 40.0, 39.5, 39.0, 38.5, 38.0, 37.6, 37.2, 36.6, 36.2, 35.7, 35.4, 34.9, 34.4,
    34.0, 33.6, 33.1, 32.7, 32.4, 31.9, 31.5, 31.1, 30.7, 30.3, 29.9, 29.5, 29.1, 28.7, 28.3, 28.0, 27.5, 27.1, 26.7,
    26.4, 26.0, 25.5, 25.1, 24.7, 24.3, 24.0, 23.6, 23.2, 22.9, 22.4, 22.1, 21.7, 21.4, 21.0, 20.6, 20.3, 19.9, 19.5,
    19.2, 18.8, 18.5, 18.1,
  ];

  it('give the split for each dry bulb', () => {
    expect(SPLITS.map((_, row) => getTemperatureDifferentialTarget(70 + row, 64))).toEqual(SPLITS);
  });

  it('give the superheat for each outdoor temperature', () => {
    const superheat = (row: number, wetBulb: number) =>
      Number(getSuperheatTargetForFixedMeteringDevices(55 + row, wetBulb));
    // Searches wet bulbs 50 to 76, the span in which the lines apply. The listed value is ignored,
    // so it cannot sway the result.
    const isEnough = (_: number, row: number) =>
      [...Array(27).keys()].map((more) => 50 + more).find((wetBulb) => superheat(row, wetBulb) > 5);
    expect(MOIST_ENOUGH.map(isEnough)).toEqual(MOIST_ENOUGH);
    expect(SUPERHEATS.map((_, row) => Number(superheat(row, 74).toFixed(1)))).toEqual(SUPERHEATS);
  });
});

it('expects more sensible heat from more air and from a smaller system', () => {
  expect(getSensibleHeatRatioTarget(350)).toBeCloseTo(0.64198, 5);
  // A capacity of 0 counts as not entered, and 12000 is used.
  expect(getSensibleHeatRatioTarget('450', 0)).toBeCloseTo(0.68468, 5);
  expect(getSensibleHeatRatioTarget(400, 10000)).toBeCloseTo(0.8, 9);
  expect(getSensibleHeatRatioTarget(undefined)).toBeNaN();
  expect(getSHROffset(0.6666666666, 20.9)).toBeCloseTo(20.691, 3);
  expect(getSHROffset(0, 20.9)).toBeUndefined();
});

it('reads more air from a smaller split', () => {
  expect(getEstimatedAirflow(3, 18, 20)).toBe(1320);
  // A split 2 above its target: 1200 × (20 - 2) / 20 = 1080.
  expect(getEstimatedAirflow('3', '22', 20)).toBe(1080);
  expect(getEstimatedAirflow(3, 18, 0)).toBeUndefined();
});

/*
 * Checks the lookups and formulas behind the targets for split, superheat, sensible heat and
 * airflow. The expected numbers pin down ordinary values, the edges of the tables and what comes
 * back for missing input, which differs from function to function: a default, undefined or NaN.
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
  // A missing dry bulb still gives 20.9, as do values far off the table, but a missing wet bulb
  // gives nothing.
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
    expect(getTemperatureDifferentialTarget(69.5, 60)).toBe(getTemperatureDifferentialTarget(70, 60));
    // Rounding halves to the even number would turn 84.5 into 84, which the pair above can't show,
    // as 69.5 becomes 70 either way.
    expect(getTemperatureDifferentialTarget(84.5, 67)).toBe(getTemperatureDifferentialTarget(85, 67));
  });

  // Against the plain 18.6 of the third call, the first adds 0.6 and the second takes off 0.3.
  it('follows the liquid line, more for colder than for warmer liquid, once all four values are there', () => {
    expect(getTemperatureDifferentialTarget(75, 63, 100, 95, 20, 10)).toBe(19.2);
    expect(getTemperatureDifferentialTarget(75, 63, '110', 95, '20.0', 10)).toBe(18.3);
    expect(getTemperatureDifferentialTarget(75, 63, 100, 95, 20, null)).toBe(18.6);
  });
});

// At a wet bulb of 67, ten degrees more outdoors take off 5.4, from 17.284 to 11.884. At that rate
// 120 °F would end below zero, but the result is held at 5. An outdoor temperature of 0 counts as
// missing.
it.each([
  [95, 63, 5],
  [95, 67, 11.884],
  ['85', '67', 17.284],
  [115, 76, 22.86],
  [120, 67, 5],
  [50, 70, 40],
  [0, 67, undefined],
  [95, undefined, undefined],
  ['warm', 67, undefined],
])('superheat of a fixed metering device: outdoor %s °F, wet bulb %s °F: %s °F', (outdoor, wetBulb, expected) => {
  const superheat = getSuperheatTargetForFixedMeteringDevices(outdoor, wetBulb);
  if (expected === undefined) expect(superheat).toBeUndefined();
  else expect(superheat).toBeCloseTo(expected, 9);
});

it('expects more sensible heat from more air and from a smaller system', () => {
  expect(getSensibleHeatRatioTarget(350)).toBeCloseTo(0.64198, 5);
  expect(getSensibleHeatRatioTarget('450', 0)).toBeCloseTo(0.68468, 5);
  expect(getSensibleHeatRatioTarget(400, 10000)).toBeCloseTo(0.8, 9);
  // A missing airflow gives NaN and not undefined, so a caller that tests for undefined alone
  // would let it through.
  expect(getSensibleHeatRatioTarget(undefined)).toBeNaN();
  expect(getSHROffset(0.6666666666, 20.9)).toBeCloseTo(20.691, 3);
  expect(getSHROffset(0, 20.9)).toBeUndefined();
});

it('reads more air from a smaller split', () => {
  expect(getEstimatedAirflow(3, 18, 20)).toBe(1320);
  expect(getEstimatedAirflow('3', '22', 20)).toBe(1080);
  expect(getEstimatedAirflow(3, 18, 0)).toBeUndefined();
});

/*
 * Runs the formulas through the Calculations class, as its callers do, and compares the results
 * with figures for known conditions. Texts, null and undefined are mixed in with the numbers, so
 * the conversion before the arithmetic is covered too. The class changes none of its fields after
 * construction, which is why one instance can serve nearly the whole suite. In toBeCloseTo, n
 * digits allow a difference below half of 10 to the power of -n: 2 digits mean 0.005, and -2
 * digits mean 50.
 */
import { describe, expect, it } from 'vitest';
import { Calculations } from './calculations';

/**
 * The airflow unit matters to calculationFanWattDraw alone, so that test makes instances of its
 * own.
 */
const formulas = new Calculations({ units: { airflow_units: 'SCFM' } });

describe('moist air', () => {
  it('gives the state of air at 80 °F and 50 %', () => {
    const air = formulas.getAirsideConditions(14.696, 80, 50);
    expect(air.pressureVapor).toBeCloseTo(0.25368, 5);
    expect(air.humidityRatio).toBeCloseTo(0.010925, 6);
    expect(air.enthalpy).toBeCloseTo(31.172, 3);
    expect(air.density).toBeCloseTo(0.073007, 6);
    expect(air.dewPoint).toBeCloseTo(59.754, 3);
    // The wet bulb is in °C here, unlike the dew point and the dry bulb: 19.259 × 1.8 + 32 gives
    // the 66.67 °F that getWetBulb returns below.
    expect(air.temperatureWetBulb).toBeCloseTo(19.259, 3);
    expect(air.temperatureDryBulb).toBeCloseTo(80, 9);
  });

  it('finds wet bulb and relative humidity from each other', () => {
    expect(formulas.getWetBulb('14.696', '80', '50')).toBeCloseTo(66.667, 3);
    expect(formulas.getRelativeHumidity(14.696, 80, 66.7)).toBeCloseTo(50.11, 2);
    expect(formulas.getRelativeHumidity(14.696, 80, 80)).toBeCloseTo(100, 6);
    // A wet bulb of 30 °F is too far below 80 °F for any moisture to be left: the humidity comes
    // out at or below 0 and is given as undefined, not as 0 %.
    expect(formulas.getRelativeHumidity(14.696, 80, 30)).toBeUndefined();
    expect(formulas.getRelativeHumidity(null, 80, 66.7)).toBeUndefined();
    expect(formulas.getWetBulb(undefined, 80, 50)).toBeUndefined();
  });

  it('changes from ice to water above 0 °C', () => {
    // The triple point's vapour pressure is 611.2 Pa; the two equations differ in the second decimal there.
    expect(formulas.calculationSaturationPressure(0)).toBeCloseTo(611.15, 1);
    expect(formulas.calculationSaturationPressure(-20)).toBeCloseTo(103.24, 1);
    // Water at 100 °C lies slightly above one atmosphere; the margin of 50 Pa still tells 101419
    // from 101325.
    expect(formulas.calculationSaturationPressure(100)).toBeCloseTo(101419, -2);
  });

  // Elevations are in m, pressures in psia. An elevation of 0 is a real one and must not count as
  // missing.
  it('knows the pressure at an elevation', () => {
    expect(formulas.getAtmosphericPressure(1000)).toBeCloseTo(13.035, 3);
    expect(formulas.getAtmosphericPressure(0)).toBeCloseTo(14.6959, 4);
  });
});

// Both states are made once, and the tests of this block only read them.
describe('the air on its way through a coil', () => {
  const entering = formulas.getAirsideConditions(14.696, 80, 50);
  const leaving = formulas.getAirsideConditions(14.696, 60, 90);

  // The figures depend on one another: 17225 + 3774 makes 20999, and 17225 / 20999 makes the ratio
  // of 0.8203. The airflow is a text, and the entering wet bulb comes back in °F although the air
  // state holds it in °C. Two tons stand for 24000 Btu/h and 800 CFM.
  it('gives its performance', () => {
    const coil = formulas.getPsychrometrics(14.696, 80, 50, 60, 90, '800', 2, entering, leaving);
    expect(coil.capacityTotal).toBeCloseTo(20999, 0);
    expect(coil.capacitySensible).toBeCloseTo(17225, 0);
    expect(coil.capacityLatent).toBeCloseTo(3774, 0);
    expect(coil.sensibleHeatRatio).toBeCloseTo(0.8203, 4);
    expect(coil.bypassFactor).toBeCloseTo(0.1261, 4);
    expect(coil.dehumidificationLbPH).toBeCloseTo(3.484, 3);
    expect(coil.dehumidificationGPH).toBeCloseTo(0.4183, 4);
    expect(coil.temperatureWetBulbEntering).toBeCloseTo(66.667, 3);
    expect(coil).toMatchObject({ capacityNominal: 24000, airflowNominal: 800 });
  });

  it('carries the same heat with the same standard airflow in the mountains', () => {
    // The pressure takes effect through the two air states, so both have to be made anew for each
    // pressure; getPsychrometrics ignores its own first argument.
    const sensible = (pressure: number) => {
      const [before, after] = [
        formulas.getAirsideConditions(pressure, 75, 50),
        formulas.getAirsideConditions(pressure, 55.8, 85),
      ];
      return formulas.getPsychrometrics(pressure, 75, 50, 55.8, 85, 1200, 3, before, after).capacitySensible;
    };
    // Taken as a volume, the same airflow would carry about 17 % less at 12.23 psia, since 12.23 /
    // 14.696 is 0.832. The margin here is 0.5 %.
    expect(sensible(12.23) / sensible(14.696)).toBeCloseTo(1, 2);
  });

  // A text without a number and a tonnage of 0 both count as not given. 400 CFM is half of the 800
  // above, hence half the capacity.
  it('takes 400 CFM and one ton when none are given', () => {
    const coil = formulas.getPsychrometrics(14.696, 80, 50, 60, 90, 'rated', 0, entering, leaving);
    expect(coil.capacityTotal).toBeCloseTo(20999 / 2, 0);
    expect(coil.capacityNominal).toBe(12000);
  });

  // The missing state is replaced by one made from NaN, so the result has its usual shape and the
  // capacity is NaN.
  it('has no performance without one of the air states', () => {
    expect(formulas.getPsychrometrics(14.696, 80, 50, 60, 90, 800, 2, entering, undefined).capacityTotal).toBeNaN();
  });
});

describe('capacity', () => {
  // Values stand in the order of the parameters. The first row is 36000 × 0.965 for 5 °F above 95
  // × 1.0045 for the wet bulb × 0.99 for 25 ft of extra line = 34547.37. The row with 208 V
  // multiplies that by 0.98, which needs the text to be a number before the comparison. Air
  // outside the range takes the factor of a corner: 70/59 °F gives 0.9045, 85/71 °F gives 1.0545.
  it.each([
    ['all conditions', [3, 100, 80, 67, 50, 400, 230], 34547.37],
    ['208 V as text', ['3', '100', '80', '67', '50', '400', '208'], 33856.42],
    ['a line set of 25 ft', [3, 95, 80, 66.7, 25, 400, 230], 36000],
    ['a line set of 100 ft', [3, null, null, null, 100, null, 230], 36000 * 0.94],
    ['350 CFM per ton', [3, 0, 0, 0, 0, 350, 230], 36000 * 0.964286],
    ['dry and humid air', [3, 0, 69, 72, 0, 0, 230], 36000 * 0.9045],
    ['hot air', [3, 0, 86, 65, 0, 0, 230], 36000 * 1.0545],
    ['a rated capacity', [3, 105, 0, 0, 0, 0, 230, 30000], 30000 * 0.93],
  ] as const)('corrects the total for %s', (_, values, expected) => {
    // Rows without an eighth value leave the rated capacity undefined, and 12000 Btu/h per ton
    // applies.
    const [tonnage, outdoor, dryBulb, wetBulb, line, airflow, voltage, rated] = values;
    expect(
      formulas.getAdjustedTotalCapacity(tonnage, outdoor, dryBulb, wetBulb, line, airflow, voltage, rated),
    ).toBeCloseTo(expected, 0);
  });

  // The offset and the multiplier may each be up to 0.05 away from the table's share; the
  // capacity, from 2 × 1000, may be up to 50 away from its share of 2000.
  it.each([
    [70, 59, 0.86],
    [75, 63, 1],
    [80, 67, 1],
    [80, 71, 0.73],
    [85, 71, 0.81],
  ])('has both corrections of the sensible capacity meet the table at %d °F and %d °F wet bulb', (dry, wet, share) => {
    expect(formulas.getSensibleCapacityOffset(dry, wet)).toBeCloseTo(share, 1);
    expect(formulas.getSensibleCapacityMultiplier(dry, wet)).toBeCloseTo(share, 1);
    expect(formulas.getAdjustedSensibleCapacity(dry, wet, 1200, 1200, 2, 1000)).toBeCloseTo(2000 * share, -2);
  });

  it('leaves the sensible capacity alone outside the table, and has none between table and range', () => {
    expect(formulas.getAdjustedSensibleCapacity(65, 67, 1200, 1000, 2, 1000)).toBeCloseTo(2000 * 0.9, 6);
    expect(formulas.getAdjustedSensibleCapacity(87, 67, 1200, 1200, 2, 1000)).toBeUndefined();
  });
});

describe('efficiency and electricity', () => {
  // The figures fit EER = 1.12 × SEER - 0.02 × SEER²: 14 gives 15.68 - 3.92 = 11.76. That curve
  // peaks at an EER of 15.68, so 16 has no SEER and gives NaN.
  it('turns EER and SEER into each other up to where the relation ends', () => {
    expect(formulas.calculationEERToSEER(11)).toBeCloseTo(12.703, 3);
    expect(formulas.calculationSEERToEER(14)).toBeCloseTo(11.76, 6);
    expect(formulas.calculationEERToSEER(16)).toBeNaN();
  });

  // The seasonal value starts from 22500 / 0.75 / 3000 = 10 and not from the plain 33000 / 3000 =
  // 11. Without the sensible heat it falls back on 11.
  it('adjusts the seasonal efficiency by the sensible heat, when it is known', () => {
    const adjusted = formulas.getEfficiency(33000, 3000, 22500, 0.75);
    expect(adjusted.efficiency).toBe(11);
    expect(adjusted.efficiencySeasonal).toBeCloseTo(formulas.calculationEERToSEER(10), 9);
    expect(formulas.getEfficiency(33000, 3000, null, 0.75).efficiencySeasonal).toBeCloseTo(12.703, 3);
  });

  // Against ground the legs add up: (120 × 10 + 120 × 8) × 0.95 = 2052. Three phases take the
  // means, √3 × 460 × 10 × 0.95 = 7569.06. A missing third leg gives undefined, never a power from
  // the other two.
  it.each([
    ['one phase', ['240', 'Single', '', 240, null, null, 10, null, null, 0.95, 'Phase to Phase'], 2280],
    ['legs against ground', [240, 'Single', '', 120, 120, null, 10, 8, null, 0.95, 'Phase to Ground'], 2052],
    ['one leg only at 120 V', [120, 'Single', '', 120, 120, null, 10, 8, null, 0.95, 'Phase to Ground'], 1140],
    ['three phases', [460, 'Three', '', 460, 462, 458, 10, 10.5, 9.5, 0.95, ''], 7569.06],
    ['another voltage', [100, 'Single', '', 100, 0, 0, 10, 0, 0, 1, ''], undefined],
    ['no power factor', [240, 'Single', '', 240, 0, 0, 10, 0, 0, null, ''], undefined],
    ['a third leg not measured yet', [460, 'Three', '', 460, 462, null, 10, 10.5, null, 0.95, ''], undefined],
  ] as const)('gives the power of %s', (_, [voltage, phase, type, v1, v2, v3, a1, a2, a3, factor, capture], watts) => {
    const power = formulas.getElectrical(voltage, phase, type, v1, v2, v3, a1, a2, a3, factor, capture);
    if (watts === undefined) expect(power).toBeUndefined();
    else expect(power).toBeCloseTo(watts, 2);
  });

  // The difference is the one between the highest and the lowest voltage, 470 - 455 = 15, over the
  // mean of 461.67; the largest distance from the mean would give only 0.018.
  it('sets the widest difference of the voltages against their mean', () => {
    expect(formulas.calculationVoltageImbalance(460, 470, 455)).toBeCloseTo(0.03249, 5);
  });

  it("draws the blower's power over the user's airflow unit", () => {
    const draw = (airflow_units: 'SCFM' | 'm3/h' | 'L/s') =>
      new Calculations({ units: { airflow_units } }).calculationFanWattDraw('600', 1200);
    expect(draw('SCFM')).toBe(0.5);
    expect(draw('m3/h')).toBeCloseTo(0.5 / 1.7, 9);
    expect(draw('L/s')).toBeCloseTo(0.5 / 0.47, 9);
  });
});

// The quotient is compared with 1, so every row has the same relative margin of 0.5 %, whether it
// yields 1 or 101325. No expected value may therefore be 0.
it.each([
  // The atmosphere at sea level in each unit of pressure.
  ['conversionPaToPsi', 101_325, 14.696],
  ['conversionPaToPSI', 101_325, 14.696],
  ['conversionHPaToPSI', 1013.25, 14.696],
  ['conversionMbarToPSI', 1013.25, 14.696],
  ['conversionBarToPSI', 1.01325, 14.696],
  ['conversionTorrToPSI', 760, 14.696],
  ['conversionPsiToPa', 14.696, 101_325],
  ['conversionPaToInH2O', 101_325, 407.2],
  ['conversionHPaToInH2O', 1013.25, 407.2],
  ['conversionInH2OToPa', 407.2, 101_325],
  ['conversionDegFToDegC', 212, 100],
  ['conversionDegCToDegF', 100, 212],
  ['conversionKJkgToBtuLb', 2.326, 1],
  ['conversionKgM3ToLbsFt3', 16.0185, 1],
  ['conversionKmToMi', 1.609344, 1],
  ['conversionKgToLbs', 0.45359, 1],
] as const)('%s makes %d to %d', (name, from, to) => {
  expect(formulas[name](from) / to).toBeCloseTo(1, 2);
});

describe('statistics and checksum', () => {
  // The squares around the mean of 5 add up to 32; divided by all 8 values that is 4, whose root
  // is 2. Dividing by 7 would give 2.14.
  it('takes the deviation of the whole population, of texts too', () => {
    expect(formulas.mathsStandardDeviation([2, '4', 4, 4, 5, 5, 7, 9])).toBe(2);
    expect(formulas.mathsAverage([])).toBeNaN();
  });

  // 0x4b37 is the published check value of this CRC for the digits 1 to 9. Without bytes the start
  // value 0xffff remains.
  it('seals frames with CRC-16/MODBUS', () => {
    expect(formulas.crc16modbus([...'123456789'].map((digit) => digit.charCodeAt(0)))).toBe(0x4b37);
    expect(formulas.crc16modbus([])).toBe(0xffff);
  });
});

// Object.entries finds the formulas held in fields; getPsychrometrics and calculationFanWattDraw
// are methods on the prototype and take no part. The count guards against a loop over nothing.
// Eleven arguments fill the longest list, that of getElectrical, and the maths functions get an
// array because they expect one.
it('never throws, whatever it is given', () => {
  const operations = Object.entries(formulas).filter(([, operation]) => typeof operation === 'function');
  expect(operations.length).toBeGreaterThan(60);
  for (const value of [undefined, null, '', 'rated', 0, -1e9, 1e300, Infinity])
    for (const [name, operation] of operations)
      expect(() => operation(...Array(11).fill(name.startsWith('maths') ? [value] : value)), name).not.toThrow();
});

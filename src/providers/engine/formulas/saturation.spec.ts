/*
 * Tests the conversions between pressure and saturation temperature in both directions, and what
 * happens at the ends of the curves. Most cases use records of the shipped table; two hand-made
 * records cover overlapping pieces and missing curves. Pressures are gauge values unless 0 is
 * passed as the atmosphere, which makes them absolute.
 */
import { describe, expect, it } from 'vitest';
import shipped from '../../../assets/json/refrigerants.json';
import { findRefrigerant, readRefrigerantTable, type RefrigerantRecord, type Side } from './refrigerant-table';
import { gaugeBounds, saturationForSHSC, saturationPressure, saturationTemperature } from './saturation';

const table = readRefrigerantTable(shipped) ?? [];
/**
 * An unknown name yields the table's first record, not undefined, so a misspelt one would test
 * another refrigerant.
 */
const refrigerant = (name: string) => findRefrigerant(table, name)!;

describe('pressure to saturation temperature', () => {
  // R22 has no glide, so both temperatures agree. For R407C at 60 psig the dew point is 37.804 °F,
  // and the value shown is lower because the bubble point has a weight of 0.4.
  it.each<[string, number, Side, number, number]>([
    ['R22', 68.5, 'evaporator', 39.958, 39.958],
    ['R22', 250, 'condenser', 117.135, 117.135],
    ['R407C', 60, 'evaporator', 33.345, 37.804],
    ['R407C', 250, 'condenser', 111.495, 107.153],
  ])('%s at %d psig on the %s side', (name, pressure, side, shown, measuredFrom) => {
    expect(saturationTemperature(refrigerant(name), pressure, side)).toBeCloseTo(shown, 2);
    expect(saturationForSHSC(refrigerant(name), pressure, side)).toBeCloseTo(measuredFrom, 2);
  });

  it('ends where the curves end, the top included', () => {
    const at = (psia: number) => saturationTemperature(refrigerant('R22'), psia, 'evaporator', 0);
    expect([5.99, 6, 35, 720, 720.01, NaN].map((psia) => at(psia) !== undefined)).toEqual([
      false,
      true,
      true,
      true,
      false,
      false,
    ]);
  });

  it('lets the bubble curve pick the piece for both curves', () => {
    // With every higher power at zero, the result is the constant of the piece that was used.
    const constant = (value: string[]) => ({
      a: value,
      ...Object.fromEntries([...'bcdefghi'].map((power) => [power, ['0', '0', '0']])),
    });
    const blend = {
      name: 'test',
      hex: '#777',
      p_to_t_bubble: {
        ...constant(['1', '2', '3']),
        lower_bounds: ['6', '35', '200'],
        upper_bounds: ['35', '200', '700'],
      },
      p_to_t_dew: {
        ...constant(['10', '20', '30']),
        lower_bounds: ['6', '50', '200'],
        upper_bounds: ['50', '200', '700'],
      },
    } as RefrigerantRecord;
    // 40 psia lies in the second bubble piece, from 35 to 200, but in the first dew piece, up to
    // 50. The result is 20 and not 10 because the bubble range decides.
    expect(saturationForSHSC(blend, 40, 'evaporator', 0)).toBe(20);
    // A shared bound belongs to the upper piece: 0.4 × 2 + 0.6 × 20 = 12.8.
    expect(saturationTemperature(blend, 35, 'evaporator', 0)).toBeCloseTo(0.4 * 2 + 0.6 * 20);
  });

  it('excludes both ends of a curve of one piece', () => {
    const water = refrigerant('R718');
    expect(saturationTemperature(water, 6, 'evaporator', 0)).toBeUndefined();
    expect(saturationTemperature(water, 10, 'evaporator', 0)).toBeCloseTo(193.2, 1);
  });
});

describe('saturation temperature to pressure', () => {
  it('gives the gauge pressure', () => {
    expect(saturationPressure(refrigerant('R22'), 40, 'evaporator')).toBeCloseTo(68.564, 3);
    // An atmosphere lower by 2.696 psi raises the gauge pressure by as much: 68.564 + 2.696 =
    // 71.26.
    expect(saturationPressure(refrigerant('R22'), 40, 'evaporator', 12)).toBeCloseTo(71.26, 3);
  });

  it('leads back to the temperature on both sides of a blend', () => {
    const blend = refrigerant('R404A');
    // The two directions use separate curves, so they agree to about 0.05 °F rather than exactly.
    for (const side of ['evaporator', 'condenser'] as const)
      expect(saturationTemperature(blend, saturationPressure(blend, 45, side), side)).toBeCloseTo(45, 1);
  });
});

it('has no value for a blend without a side, nor for a record without curves', () => {
  const bare = { name: 'R410A', hex: '#d68ca1' };
  // Without a side the plain curve is looked up, which a blend lacks. The temperature is then
  // undefined, but the pressure is 0.
  expect(saturationTemperature(refrigerant('R407C'), 60)).toBeUndefined();
  expect(saturationPressure(refrigerant('R407C'), 40)).toBe(0);
  expect(saturationForSHSC(bare, 60, 'evaporator')).toBeUndefined();
  expect(saturationPressure(bare, 40, 'condenser')).toBe(0);
  expect(gaugeBounds(bare)).not.toHaveProperty('evaporator_upper_bounds');
});

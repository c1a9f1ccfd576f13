/*
 * Tests how the humidity and the wet bulb of an air stream are derived from each other. Many cases
 * replay an order of typing through deriveMoisture, starting from empty air, and check both the
 * values and the marks that tell which of the two was derived. The cases with updateMoisture
 * change a data object in place, and two of them then run the engine's readAirStream over it to
 * see that the two agree.
 */
import { describe, expect, it } from 'vitest';
import { readAirStream } from '../../../providers/engine/pass/air-streams';
import type { Data } from '../../../providers/engine/state/families';
import { deriveMoisture, updateMoisture, type AirQuantity, type MoistAir } from './air-moisture';

/**
 * Shared as the starting point; it stays unchanged because each step spreads the air into a new
 * object.
 */
const NO_AIR: MoistAir = {
  dryBulb: null,
  humidity: null,
  wetBulb: null,
  humidityDerived: false,
  wetBulbDerived: false,
};

/** Types one value after the other; a quantity that is derived by then offers no entry. */
function type(...entries: [AirQuantity, number | null][]): MoistAir {
  // Each step passes the name of the quantity it sets, since that name selects the derivation. The
  // pressure of 14.696 psia is the standard atmosphere at sea level.
  return entries.reduce(
    (air, [quantity, value]) => deriveMoisture({ ...air, [quantity]: value }, quantity, 14.696),
    NO_AIR,
  );
}

describe('humidity and wet bulb', () => {
  it.each<[string, [AirQuantity, number | null][]]>([
    [
      'dry bulb first',
      [
        ['dryBulb', 80],
        ['humidity', 50],
      ],
    ],
    [
      'humidity first',
      [
        ['humidity', 50],
        ['dryBulb', 80],
      ],
    ],
    [
      'a corrected dry bulb',
      [
        ['dryBulb', 60],
        ['humidity', 50],
        ['dryBulb', 80],
      ],
    ],
    [
      'a humidity after a wet bulb without a dry bulb',
      [
        ['wetBulb', 60],
        ['humidity', 50],
        ['dryBulb', 80],
      ],
    ],
  ])('derive the wet bulb: %s', (_order, entries) => {
    // In the last case the wet bulb of 60 is dropped when a humidity arrives without a dry bulb,
    // so the later 80 °F meets only the 50 %.
    const air = type(...entries);
    expect(air).toMatchObject({ humidity: 50, wetBulbDerived: true, humidityDerived: false });
    expect(air.wetBulb).toBeCloseTo(66.7, 1);
  });

  it.each<[string, [AirQuantity, number | null][]]>([
    [
      'dry bulb first',
      [
        ['dryBulb', 80],
        ['wetBulb', 66.7],
      ],
    ],
    [
      'wet bulb first',
      [
        ['wetBulb', 66.7],
        ['dryBulb', 80],
      ],
    ],
    [
      'a wet bulb after a humidity without a dry bulb',
      [
        ['humidity', 20],
        ['wetBulb', 66.7],
        ['dryBulb', 80],
      ],
    ],
  ])('derive the humidity: %s', (_order, entries) => {
    // In the last case the 20 % is emptied when the wet bulb arrives without a dry bulb, and the
    // humidity is derived anew from 66.7 and 80 °F.
    const air = type(...entries);
    expect(air).toMatchObject({ wetBulb: 66.7, humidityDerived: true, wetBulbDerived: false });
    expect(air.humidity).toBeCloseTo(50, 0);
  });

  it('keep what was typed while the dry bulb is typed anew', () => {
    // The humidity is emptied but keeps its mark, and so the wet bulb still counts as the typed
    // one when 75 °F follows.
    const cleared = type(['dryBulb', 80], ['wetBulb', 66.7], ['dryBulb', null]);
    expect(cleared).toMatchObject({ wetBulb: 66.7, wetBulbDerived: false, humidity: null, humidityDerived: true });
    const again = type(['dryBulb', 80], ['wetBulb', 66.7], ['dryBulb', null], ['dryBulb', 75]);
    expect(again).toMatchObject({ wetBulb: 66.7, wetBulbDerived: false, humidityDerived: true });
    expect(again.humidity).toBeCloseTo(65.6, 0);
    expect(type(['dryBulb', 80], ['wetBulb', 66.7], ['dryBulb', null], ['wetBulb', null])).toEqual(NO_AIR);
  });

  it('keep a wet bulb that waits for its dry bulb while the engine calculates', () => {
    const data: Data = { pressure_atmospheric: 14.696, temperature_entering_wet_bulb: 61.3 };
    // Without a dry bulb this leaves the humidity empty but marked as derived; the engine's pass
    // must then keep the 61.3.
    updateMoisture(data, 'entering', 'wetBulb');
    readAirStream(data, 'entering');
    expect(data.temperature_entering_wet_bulb).toBe(61.3);
  });

  it('give no humidity above 100 %, also when the engine calculates', () => {
    const data: Data = { pressure_atmospheric: 14.696, temperature_entering_dry_bulb: 80 };
    // A wet bulb of 85 °F over a dry bulb of 80 °F would need more than 100 % humidity.
    data.temperature_entering_wet_bulb = 85;
    updateMoisture(data, 'entering', 'wetBulb');
    expect(readAirStream(data, 'entering')).toBeUndefined();
    // updateMoisture has stored null as the humidity, so the undefined expected here comes from
    // the engine's pass. The typed 85 stays.
    expect([data.relative_humidity_entering, data.temperature_entering_wet_bulb]).toEqual([undefined, 85]);
  });

  it('offers the wet bulb again when the humidity goes', () => {
    expect(type(['dryBulb', 80], ['humidity', 50], ['humidity', null])).toMatchObject({
      wetBulb: null,
      wetBulbDerived: false,
    });
  });

  it('shows nothing for air that cannot be', () => {
    // The mark stays although there is no value: the impossible entry is still the measured one,
    // and correcting it derives the other again.
    expect(type(['dryBulb', 80], ['humidity', 150])).toMatchObject({ wetBulb: null, wetBulbDerived: true });
    expect(type(['dryBulb', 80], ['wetBulb', 85])).toMatchObject({ humidity: null, humidityDerived: true });
  });

  it.each([35, 55, 80, 95])('takes saturated air at %s °F', (dryBulb) => {
    // In saturated air both temperatures are equal. A calculated wet bulb up to 0.01 °F above the
    // dry bulb is accepted and cut back to it.
    expect(type(['dryBulb', dryBulb], ['humidity', 100]).wetBulb).toBeCloseTo(dryBulb, 1);
    expect(type(['dryBulb', dryBulb], ['wetBulb', dryBulb]).humidity).toBeCloseTo(100, 1);
  });
});

it('marks what is derived in a test that has no marks yet', () => {
  // There is no calculated object here, so updateMoisture has to add one to this same data.
  const data = { pressure_atmospheric: 14.696, temperature_leaving_dry_bulb: 55, relative_humidity_leaving: 90 };
  updateMoisture(data, 'leaving', 'humidity');
  expect(data).toMatchObject({ calculated: { temperature_leaving_wet_bulb: true } });
});

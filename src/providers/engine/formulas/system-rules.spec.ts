/*
 * Pins the results of several independent rules for a system: airflow, sensible heat ratio, filter
 * velocity, electrical selection, the superheat check and the air that refrigerated goods need.
 * Each rule is called with literal inputs and shares no state with the others. Numbers appear both
 * as numbers and as text, since the rules have to accept either.
 */
import { describe, expect, it } from 'vitest';
import { fittingSelection } from './electrical-rules';
import { estimateAirflow, sensibleHeatRatioTarget } from './estimated-airflow';
import { filterFaceVelocities } from './filter-velocity';
import { refrigerationAirTargets } from './refrigeration-air-targets';
import { superheatCheck } from './title24-superheat';

describe('estimated airflow', () => {
  // The design airflow of this system is 3 × 400 = 1200, the base of the results below.
  const system = { tonnage_nominal: 3, airflow_nominal: '400' };

  it('comes from the split of a steady system, or from a large split', () => {
    // A split of 18 is 10 % short of the target of 20, and the airflow comes out 10 % above the
    // design: 1320.
    expect(estimateAirflow(system, 18, 20, 0)).toBe(1320);
    // The stability of 20 counts as unsteady, yet a split above the target is still used: 10 %
    // over gives 1080.
    expect(estimateAirflow(system, 22, 20, 20)).toBe(1080);
    // However clogged the filter is, some air passes.
    expect(estimateAirflow(system, 30, 20, 0)).toBe(600);
    // Three times the target split would take the same proportion below zero; the result stays at
    // a quarter of the design airflow.
    expect(estimateAirflow(system, 60, 20, 0)).toBe(300);
  });

  // The rated airflow is taken as it stands, whereas the nominal one is multiplied by the tonnage:
  // 3 × 350 = 1050. A word in its place counts as 400 per ton, so 2 tons give 800. Without a
  // tonnage the nominal figure itself is the result.
  it.each([
    ['unsteady with a small split', { ...system, airflow_nominal: '350' }, 15, 20, 1050],
    ['steady, but hardly cooling', system, 9, 0, 1200],
    ['a rated airflow', { ...system, airflow_rated: '1250' }, 15, 20, 1250],
    ['a nominal airflow that is only a word', { tonnage_nominal: 2, airflow_nominal: 'rated' }, 15, 20, 800],
    ['no tonnage', { airflow_nominal: 350 }, 15, 20, 350],
    ['nothing known', {}, undefined, 20, 400],
  ])('falls back on the design: %s', (_, known, split, stability, expected) => {
    expect(estimateAirflow(known, split, 20, stability)).toBe(expected);
  });

  it('can be told to take the design airflow', () => {
    // With the last argument true, the split of 22 no longer lowers the airflow: 3 × 400 = 1200.
    expect(estimateAirflow(system, 22, 20, 0, true)).toBe(1200);
  });
});

it('takes the usual sensible heat ratio unless the nominal airflow says more', () => {
  const system = { tonnage_nominal: 3, airflow_nominal: '400' };
  expect(sensibleHeatRatioTarget({ ...system, capacity_rated: 30000 })).toBeCloseTo(0.8, 9);
  // The usual ratio is a constant of ten digits. As toBe compares exactly, a computed 2/3 would
  // not pass here.
  expect(sensibleHeatRatioTarget({ ...system, capacity_rated: 30000, airflow_rated: 1000 })).toBe(0.6666666666);
  expect(sensibleHeatRatioTarget({ tonnage_nominal: 3, airflow_nominal: 'rated' })).toBe(0.6666666666);
});

describe('face velocity of the return filters', () => {
  const filter = { hasFilter: true, filterSize1: '20', filterSize2: '25', filterSize3: '1' };

  it('is worked out per grill, with the filter of the same place', () => {
    // The first place alone has all it needs: the second filter lacks a size, the third is not
    // marked as present, and the fourth grill has no airflow. The two totals at the end must not
    // stand in for a grill; 1500 would give 432.
    const velocities = filterFaceVelocities(
      [{ airflow: 800 }, { airflow: '400' }, { airflow: 300 }, { airflow: null }],
      [filter, { ...filter, filterSize3: null }, { ...filter, hasFilter: undefined }, filter],
      1500,
      1400,
    );
    // 20 × 25 in is 500 in², or 500 / 144 ft², and 800 / (500 / 144) = 230.4.
    expect(velocities.velocity_face_filter1).toBeCloseTo(230.4, 9);
    expect(velocities).toEqual({
      velocity_face_filter1: expect.any(Number),
      velocity_face_filter2: undefined,
      velocity_face_filter3: undefined,
      velocity_face_filter4: undefined,
    });
  });

  it('takes the whole airflow without grills, and leaves the values alone without any airflow', () => {
    const unmarked = { ...filter, hasFilter: undefined };
    // Without grills the filter counts although it is not marked as present: 1000 × 144 / 500 =
    // 288.
    expect(filterFaceVelocities([], [unmarked], null, 1000).velocity_face_filter1).toBeCloseTo(288, 9);
    expect(filterFaceVelocities([], [filter], null, undefined)).toEqual({});
  });
});

// A voltage that suits the phase comes back in the form it was given, number or text, while a
// replaced one is the text "240". The capture type is fitted as well: three phases at 240 V turn
// "Phase to Ground" into "Phase to Phase", but "Power" stays.
it.each([
  ['Three', 240, 'Phase to Ground', 240, 'Phase to Phase'],
  ['Single', '240', 'Phase to Ground', '240', 'Phase to Ground'],
  ['Three', 120, 'Phase to Phase', '240', 'Phase to Phase'],
  ['Three', 120, 'Phase to Ground', '240', 'Phase to Phase'],
  ['Single', '115', 'Phase to Phase', '115', 'Phase to Ground'],
  ['Single', 575, 'Phase to Phase', '240', 'Phase to Phase'],
  ['Three', undefined, 'Power', '240', 'Power'],
])('%s phase at %s V, %s: becomes %s V, %s', (phase, volts, capture, fittedVolts, fittedCapture) => {
  const fitted = fittingSelection({ phase, voltage_nominal: volts, electrical_capture_type: capture });
  expect(fitted).toEqual({ phase, voltage_nominal: fittedVolts, electrical_capture_type: fittedCapture });
});

// With the targets below, a TXV passes at 3, far from the target of 12 but within the bounds of 0
// to 30. An EXV fails at 18.1, inside those bounds but more than 6 above the target, and a piston
// fails at 5.9, more than 6 below it. A superheat of 0 is treated like a missing one.
it.each([
  ['TXV', 35, 'Fail'],
  ['TXV', 3, 'Pass'],
  ['TXV', 0, '--'],
  ['Piston', 5.9, 'Fail'],
  ['Piston', 6, 'Pass'],
  ['EXV', '18', 'Pass'],
  ['EXV', 18.1, 'Fail'],
  ['EXV', undefined, '--'],
])('energy code, %s with a superheat of %s °F: %s', (device, superheat, result) => {
  const targets = { superheat: 12, superheat_lower_bounds: 0, superheat_upper_bounds: 30 };
  expect(superheatCheck(device, superheat, targets)).toBe(result);
});

it('does not judge a superheat that has no target', () => {
  expect(superheatCheck('Piston', 3, {})).toBe('--');
});

// The numbers come in pairs of middle and half width: 65 and 10 mean 55 to 75 %. Several
// applications share one row in the source, so changing that row breaks more than one case here.
it.each([
  ['Beverage Cooler', 67.5, 7.5, 27.25, 2.45, 32.55, 1.05],
  ['Domestic Beer Cooler', 67.5, 7.5, 27.65, 2.35, 32.95, 1.05],
  ['Premium Lager', 67.5, 7.5, 33.75, 1.85, 40.4, 1.1],
  ['Quality Ale', 67.5, 7.5, 37.5, 3, 43.1, 1.2],
  ['Stout', 67.5, 7.5, 44.25, 2.95, 49.35, 1.35],
  ['Product Cooler', 67.5, 7.5, 27.25, 2.45, 32.55, 1.05],
  ['Wine Cooler', 65, 10, 42.2, 4, 48, 1.8],
  ['Floral Cooler', 95, 5, 35.5, 1.2, 36.3, 0.4],
  ['Smoked Meat Cooler', 90, 5, 31, 1.2, 32.35, 0.55],
  ['Meat Reach Thru', 90, 5, 31, 1.2, 32.35, 0.55],
  ['Service Deli', 90, 5, 31, 1.2, 32.35, 0.55],
  ['Seafood', 90, 5, 31, 1.2, 32.35, 0.55],
  ['Multi-deck Fresh Meat', 90, 5, 24.7, 1.2, 26.1, 0.5],
])('the air that a %s needs: %d ± %d %, dew point %d ± %d °F, wet bulb %d ± %d °F', (application, ...numbers) => {
  // The rest parameter collects the six numbers in the order in which the next line flattens the
  // targets.
  const { relativeHumidity, dewPoint, wetBulb } = refrigerationAirTargets(application)!;
  expect([relativeHumidity, dewPoint, wetBulb].flatMap(({ target, limit }) => [target, limit])).toEqual(numbers);
});

it('knows an application by its exact name', () => {
  // "constructor" is a property that plain objects inherit; the lookup in a Map does not find it.
  for (const unknown of ['Walk-in Freezer', 'wine cooler', 'constructor', undefined, null])
    expect(refrigerationAirTargets(unknown)).toBeUndefined();
});

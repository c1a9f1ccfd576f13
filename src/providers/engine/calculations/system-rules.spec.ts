/*
 * Checks the separate rules for design airflow, sensible heat, filters, electrical selection,
 * superheat and refrigeration air. The functions are called directly with plain values, so no
 * engine is needed and no case depends on another. Many inputs come both as numbers and as text,
 * and missing ones must lead to a fallback or to no result.
 */
import { describe, expect, it } from 'vitest';
import { fittingSelection } from './electrical-rules';
import { estimateAirflow, sensibleHeatRatioTarget } from './estimated-airflow';
import { filterFaceVelocities } from './filter-velocity';
import { refrigerationAirTargets } from './refrigeration-air-targets';
import { superheatCheck } from './title24-superheat';

describe('estimated airflow', () => {
  const system = { tonnage_nominal: 3, airflow_nominal: '400' };

  // The design airflow is 3 × 400 = 1200. A split 2 °F under its target of 20 adds a tenth, 1320,
  // and one 2 °F over it takes a tenth off, 1080. The second call is unsteady, with 20 as its last
  // argument, and counts through its large split.
  it('comes from the split of a steady system, or from a large split', () => {
    expect(estimateAirflow(system, 18, 20, 0)).toBe(1320);
    expect(estimateAirflow(system, 22, 20, 20)).toBe(1080);
  });

  // The design is the rated airflow where there is one, else tonnage times nominal airflow: 3 ×
  // 350 = 1050. A word in place of the nominal airflow counts as 400, so 2 tons give 800, and a
  // missing tonnage counts as 1.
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

  // Without the last argument this split would give 1080.
  it('can be told to take the design airflow', () => {
    expect(estimateAirflow(system, 22, 20, 0, true)).toBe(1200);
  });
});

// 30000 over 3 tons is 10000 per ton, which gives 0.8 at 400. A rated airflow or a nominal one
// that is no number brings back the usual ratio. That is the literal with ten digits: toBe would
// reject 2 / 3.
it('takes the usual sensible heat ratio unless the nominal airflow says more', () => {
  const system = { tonnage_nominal: 3, airflow_nominal: '400' };
  expect(sensibleHeatRatioTarget({ ...system, capacity_rated: 30000 })).toBeCloseTo(0.8, 9);
  expect(sensibleHeatRatioTarget({ ...system, capacity_rated: 30000, airflow_rated: 1000 })).toBe(0.6666666666);
  expect(sensibleHeatRatioTarget({ tonnage_nominal: 3, airflow_nominal: 'rated' })).toBe(0.6666666666);
});

describe('face velocity of the return filters', () => {
  const filter = { hasFilter: true, filterSize1: '20', filterSize2: '25', filterSize3: '1' };

  // 20 × 25 is 500 square inches, or 500 / 144 square feet, so 800 gives 230.4. The other places
  // each lack one thing: a filter size, the filter itself or the airflow. The totals of 1500 and
  // 1400 don't stand in for a grill without airflow.
  it('is worked out per grill, with the filter of the same place', () => {
    const velocities = filterFaceVelocities(
      [{ airflow: 800 }, { airflow: '400' }, { airflow: 300 }, { airflow: null }],
      [filter, { ...filter, filterSize3: null }, { ...filter, hasFilter: undefined }, filter],
      1500,
      1400,
    );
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
    expect(filterFaceVelocities([], [unmarked], null, 1000).velocity_face_filter1).toBeCloseTo(288, 9);
    expect(filterFaceVelocities([], [filter], null, undefined)).toEqual({});
  });
});

// A voltage that fits comes back as it was given, number or text, while a replacement is the text
// '240'. toEqual tells 240 from '240', so the expected types matter. 'Power' stays whatever the
// voltage becomes.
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
  // A TXV is held to the scale from 0 to 30, so 3 passes although it is 9 below the target. The
  // other devices get 12 ± 6, that is 6 to 18 with both ends included.
  const targets = { superheat: 12, superheat_lower_bounds: 0, superheat_upper_bounds: 30 };
  expect(superheatCheck(device, superheat, targets)).toBe(result);
});

it('does not judge a superheat that has no target', () => {
  expect(superheatCheck('Piston', 3, {})).toBe('--');
});

it('knows the air that an application needs, by its exact name', () => {
  expect(refrigerationAirTargets('Wine Cooler')).toEqual({
    relativeHumidity: { target: 65, limit: 10 },
    dewPoint: { target: 42.2, limit: 4 },
    wetBulb: { target: 48, limit: 1.8 },
  });
  // The word 'constructor' is a property that plain objects inherit, so a bare lookup in an object
  // would find something under it.
  for (const unknown of ['Walk-in Freezer', 'wine cooler', 'constructor', undefined, null])
    expect(refrigerationAirTargets(unknown)).toBeUndefined();
});

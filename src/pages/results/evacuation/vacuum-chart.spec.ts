/*
 * Checks the chart's calculations as plain functions, with no component or canvas. A short list of
 * readings becomes a test record, which then goes through the thinning of samples, the axis
 * options, the drawing in px or the figures below the chart.
 */
import { describe, expect, it } from 'vitest';
import { chartOptions } from './chart-options';
import { statistics } from './statistics';
import { drawVacuum } from './vacuum-drawing';
import { describe as describePoint, sampleStep, stageOf, vacuumPoints } from './vacuum-points';

/**
 * The first reading is at 0 ms, so two readings with `every` at 100,000 make a test of 100 s, not
 * 200 s.
 */
const evacuation = (readings: number[], every = 1000) => ({
  test_id: 'one',
  type: 'Evacuation',
  timestamps: readings.map((_, at) => at * every),
  vacuum_readings: readings,
});

describe('the samples on the chart', () => {
  // The step grows at 150 s times a power of two: 599 s holds three whole spans and gives 3, 600 s
  // holds four and gives 4.
  it.each([
    [149, 1],
    [150, 2],
    [300, 3],
    [599, 3],
    [600, 4],
    [1200, 5],
    [3600, 6],
  ])('of a test of %i s are every %i.', (seconds, step) => expect(sampleStep(seconds * 1000)).toBe(step));

  it('show a coarse reading once, and atmospheric pressure as long as it lasts', () => {
    const readings = [760_000, 760_000, 30_000, 30_000, 30_000, 25_000, 25_000, 900];
    // The repeats of 30,000 at 3 s and 4 s go, as they lie above 25,000; the repeat of 25,000 at 6
    // s stays.
    expect(vacuumPoints(evacuation(readings)).map(({ x }) => x / 1000)).toEqual([0, 1, 2, 5, 6, 7]);
  });

  it('say what happened then', () => {
    const test = {
      ...evacuation([12_345.5, 499, 500]),
      vacuum_rate_readings: [0, -3.21, 0.021],
      temperature_ambient_readings: [71],
      temperature_units: 'C',
    };
    const [first, second, leaking] = vacuumPoints(test);
    expect(describePoint(first).map(([, value]) => value)).toEqual(['12,345.5 Microns', '', '', '71°F', '0:00:00']);
    expect([second.vacRate, leaking.vacRate]).toEqual(['-3.2 Microns/s', '0.021 Microns/s']);
    expect([800_000, 760_000, 76_000, 75_999, 2000, 1999, 500, 499].map(stageOf)).toEqual([
      undefined,
      '1st Stage Roughing Vacuum',
      '1st Stage Roughing Vacuum',
      '2nd Stage Roughing Vacuum',
      '3rd Stage Roughing Vacuum',
      'Dehydrating',
      '1st Stage Finishing Vacuum',
      'Final Finishing Vacuum',
    ]);
  });
});

it('fits its axes to the test', () => {
  expect(chartOptions(evacuation([900, 101], 100_000))).toMatchObject({
    tickInterval: 30_000,
    end: 155_000,
    lowest: 100,
  });
  expect(chartOptions(evacuation([900, 100], 1_200_000))).toMatchObject({ tickInterval: 240_000, lowest: 1 });
  expect(chartOptions({ test_id: 'none', type: 'Evacuation' })).toMatchObject({
    points: [],
    end: 155_000,
    targets: [],
  });
});

it('labels what it shows', () => {
  const size = { width: 390, height: 400 };
  // The last sample comes a second before the full minute.
  const options = { ...chartOptions(evacuation([760_000, 200], 1_199_000)) };
  const columns = (times?: [number, number]) => drawVacuum(options, size, { times }).columns.map(({ text }) => text);
  expect(columns()).toEqual(['00', '04:00', '08:00', '12:00', '16:00', '20:00']);
  // A fifth of the 60 s shown is 12 s, which rounds to two units of 5 s: a tick every 10 s.
  expect(columns([60_000, 120_000])).toEqual(['01:00', '01:10', '01:20', '01:30', '01:40', '01:50', '02:00']);
  const targets = [600, 500].map((value) => ({ value, colour: '', label: '' }));
  const [upper, lower] = drawVacuum({ ...options, targets }, size).targets;
  // The two lines are less than 25 px apart, so the lower label has to move beneath its own line.
  expect(lower.textY - upper.textY).toBeGreaterThan(15);
});

it('says below the chart what came of it', () => {
  const test = {
    ...evacuation([500, 300, 300, 450]),
    temperature_ambient_readings: [70.9, 71.9],
    device_name: 'Gauge',
  };
  const said = (others = {}) => statistics({ ...test, ...others }).map(({ value, unit = '' }) => value + unit);
  // The lowest reading, 300, comes twice and the earlier time counts. 70.5 is the mean of 70 and
  // 71: the fractions of the readings don't enter it.
  expect(said()).toEqual(['0:00:03', '300.0Microns', '450.0Microns', '0:00:01', '70.5°F', 'Gauge']);
  expect(['PASS', 'FAIL', 'Pass'].map((decay_test_result) => said({ decay_test_result })[1])).toEqual([
    'PASS',
    'FAIL',
    '',
  ]);
  // The set folds equal values together, so a single '--' proves that all figures lack a value.
  expect(new Set(statistics({ test_id: 'none', type: 'Evacuation' }).map(({ value }) => value))).toEqual(
    new Set(['--']),
  );
});

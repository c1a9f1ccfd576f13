/*
 * Checks the geometry that drawTrend, splinePath and widened work out, without rendering a
 * component. Apart from the spline case, the tests go through trendOf, which builds a real chart
 * from two rows of readings; the assertions then read px, labels and path data.
 */
import { expect, it } from 'vitest';
import { Chart } from '../../providers/engine/display/chart';
import { TrendChart } from '../../providers/engine/display/trend-chart';
import { initialUnitSettings } from '../../providers/global-vars/unit-settings';
import { splinePath } from './spline';
import { drawTrend, widened, type TrendDrawing } from './trend-drawing';

const SIZE = { width: 390, height: 400 };

function trendOf(first: (number | null)[], second: (number | null)[], size = SIZE) {
  const trend = new TrendChart();
  const chart = new Chart(trend.options);
  trend.load(chart);
  // Readings stand one second apart, in ms.
  const times = first.map((_, index) => index * 1000);
  trend.setSeriesSource('Superheat', first, 'Subcooling', second, times, initialUnitSettings());
  return drawTrend(trend, chart, size);
}

it('leaves a gap where a reading is missing', () => {
  const [first, second] = trendOf([1, 2, null, 4, 5], [null, null, null, null, null]).lines;
  // The null splits the first line into two stretches, each of which opens with its own M.
  expect(first.path.match(/M/g)).toHaveLength(2);
  expect(first.end?.y).toBeLessThan(400);
  expect(second).toMatchObject({ path: '', end: undefined });
});

it('begins at 0 as long as no reading is negative, and keeps every reading inside', () => {
  expect(trendOf([40, 10], [0, 12]).rows.map(({ text }) => text)).toEqual([
    '0.0',
    '10.0',
    '20.0',
    '30.0',
    '40.0',
    '50.0',
  ]);
  const { values } = trendOf([-4, 10], [0, 12]);
  expect(values[0]).toBeLessThanOrEqual(-4);
  expect(values[1]).toBeGreaterThanOrEqual(12);
});

it('never swings beyond the readings', () => {
  const path = splinePath([0, 0, 100, 100, 0].map((y, index) => ({ x: index * 10, y })));
  // The pattern also picks up some x values; they end at 40 and cannot raise the maximum.
  const heights = [...path.matchAll(/ (-?[\d.]+)(?=[C ]|$)/g)].map(([, y]) => Number(y));
  expect(Math.max(...heights)).toBeLessThanOrEqual(100);
  expect(path).not.toContain('-');
});

it('keeps its labels apart on a phone held sideways, and stays upright while its place is opening', () => {
  // Of 98 px, 50 are left between the margins: room for three parts, so the range from 0 to 50 is
  // stepped by 20 and the rows lie 20 px apart.
  const low = trendOf([40, 10], [0, 12], { width: 568, height: 98 }).rows.map(({ at }) => at);
  expect(low.length).toBeGreaterThan(1);
  for (const [index, at] of low.slice(1).entries()) expect(low[index] - at).toBeGreaterThanOrEqual(16);
  const opening = trendOf([40, 10], [0, 12], { width: 1, height: 1 });
  expect(opening.bottom).toBeGreaterThan(opening.top);
  expect(opening.right).toBeGreaterThan(opening.left);
});

it.each([0.5, 2])('ends zooming where the axis would run out of digits: times %d', (factor) => {
  let drawn: TrendDrawing = trendOf([40, 10], [0, 12]);
  // Far more turns than needed: halving a span of 50 stops at about 0.012 and doubling at 819200,
  // where the next step would pass a limit.
  for (let turn = 0; turn < 200; turn++) drawn = { ...drawn, values: widened(drawn, factor, 100) };
  const [from, to] = drawn.values;
  expect(to - from).toBeGreaterThan(0.005);
  expect(to - from).toBeLessThan(2e6);
  expect([from, to]).toEqual(widened(drawn, factor, 100));
});

it('tells when one line would hide the other', () => {
  const rising = Array.from({ length: 20 }, (_, second) => second);
  expect(trendOf(rising, rising).covers).toBe(true);
  // These lines come no closer than 19 and 21, at the last reading.
  expect(
    trendOf(
      rising,
      rising.map((value) => 40 - value),
    ).covers,
  ).toBe(false);
  expect(trendOf([null, null], [null, null]).covers).toBe(false);
});

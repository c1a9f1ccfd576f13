import { expect, it } from 'vitest';
import { Chart } from '../../providers/engine/display/chart';
import { TrendChart } from '../../providers/engine/display/trend-chart';
import { initialUnitSettings } from '../../providers/global-vars/unit-settings';
import { splinePath } from './spline';
import { drawTrend } from './trend-drawing';

const SIZE = { width: 390, height: 400 };

function trendOf(first: (number | null)[], second: (number | null)[]) {
  const trend = new TrendChart();
  const chart = new Chart(trend.options);
  trend.load(chart);
  const times = first.map((_, index) => index * 1000);
  trend.setSeriesSource('Superheat', first, 'Subcooling', second, times, initialUnitSettings());
  return drawTrend(trend, chart, SIZE);
}

it('leaves a gap where a reading is missing', () => {
  const [first, second] = trendOf([1, 2, null, 4, 5], [null, null, null, null, null]).lines;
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
  const heights = [...path.matchAll(/ (-?[\d.]+)(?=[C ]|$)/g)].map(([, y]) => Number(y));
  expect(Math.max(...heights)).toBeLessThanOrEqual(100);
  expect(path).not.toContain('-');
});

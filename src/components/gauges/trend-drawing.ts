import type { Chart, ChartPoint } from '../../providers/engine/display/chart';
import type { TrendChart } from '../../providers/engine/display/trend-chart';
import { splinePath, type Point } from './spline';
import { textWidth } from './view-model/text-size';

export type Range = readonly [from: number, to: number];
export interface Size {
  width: number;
  height: number;
}

interface Label {
  at: number;
  text: string;
}
interface TrendLine {
  name: string;
  color: string;
  path: string;
  /** Where the newest reading stands. */
  end?: Point;
}
export interface TrendDrawing {
  left: number;
  right: number;
  top: number;
  bottom: number;
  values: Range;
  times: Range;
  rows: Label[];
  columns: (Label & { textAt: number })[];
  bands: { id: string; color: string; y: number; height: number }[];
  marks: { id: string; color: string; y: number; width: number }[];
  lines: TrendLine[];
  /** The first line lies on the second for a while, and would hide it. */
  covers: boolean;
}

export const LABEL_SIZE = 16;
const MARGIN = { top: 14, right: 14, bottom: 34 };
/** Lines that come closer than half their width cannot be told apart, px. */
const SAME = 2.5;

const MAX_PARTS = 5;
/** The least room for a time, px. */
const COLUMN = 60;

/** The first round step that divides a span into at most so many parts. */
function roundStep(span: number, parts = MAX_PARTS): number {
  const rough = span / parts;
  const power = 10 ** Math.floor(Math.log10(rough));
  return power * ([1, 2, 5].find((factor) => factor * power >= rough * 0.999) ?? 10);
}

const TIME_STEPS = [1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 1200, 1800, 3600].map((seconds) => seconds * 1000);
const timeStep = (span: number, parts: number): number =>
  TIME_STEPS.find((step) => span / step <= parts) ?? roundStep(span, parts);

function ticksIn([from, to]: Range, step: number): number[] {
  const ticks: number[] = [];
  // Counted in whole steps, so that no rounding error adds up.
  for (let at = Math.ceil(from / step - 1e-6); at * step <= to + step * 1e-6; at++)
    ticks.push(Number((at * step).toPrecision(12)));
  return ticks;
}

/** The ends of the value axis at round numbers. Readings that are never negative begin at 0 at the lowest. */
function roundRange(chart: Chart): Range {
  const [low, high] = chart.valueRange;
  const negative = chart.series.some(({ data }) => data.some(({ value }) => value !== null && value < 0));
  const shift = chart.valueAxis.min === undefined && low < 0 && !negative ? -low : 0;
  const step = roundStep(high - low);
  return [Math.floor((low + shift) / step + 1e-6) * step, Math.ceil((high + shift) / step - 1e-6) * step];
}

/** A missing reading ends a stretch of the line. */
function stretches(data: readonly ChartPoint[], place: (time: number, value: number) => Point): Point[][] {
  const parts: Point[][] = [[]];
  for (const { time, value } of data) {
    if (value !== null) parts[parts.length - 1].push(place(time, value));
    else if (parts[parts.length - 1].length) parts.push([]);
  }
  return parts.filter((part) => part.length);
}

/** Whether the first two lines lie on each other at more than a tenth of their readings. */
function coversSecond({ series: [first, second] }: Chart, yOf: (value: number) => number): boolean {
  if (!second) return false;
  const values = new Map(second.data.map(({ time, value }) => [time, value]));
  const same = first.data.filter(({ time, value }) => {
    const other = values.get(time) ?? null;
    return value !== null && other !== null && Math.abs(yOf(value) - yOf(other)) < SAME;
  });
  return same.length * 10 > first.data.length;
}

/** Everything that the trend shows, in px of a drawing of that size. `zoom` replaces the range of the values. */
export function drawTrend(trend: TrendChart, chart: Chart, { width, height }: Size, zoom?: Range): TrendDrawing {
  const values = zoom ?? roundRange(chart);
  const times = chart.timeRange;
  const logarithmic = chart.valueAxis.type === 'logarithmic' && values[0] > 0;
  const scale = (value: number): number => (logarithmic ? Math.log10(Math.max(value, Number.MIN_VALUE)) : value);
  const [low, high] = values.map(scale);

  const { top } = MARGIN;
  // Never upside down, also while the place is only just opening.
  const bottom = Math.max(top + 1, height - MARGIN.bottom);
  const rowsThatFit = Math.min(MAX_PARTS, Math.max(1, Math.floor((bottom - top) / LABEL_SIZE)));
  const ticks = ticksIn(values, roundStep(values[1] - values[0], rowsThatFit));
  const texts = ticks.map((tick) => trend.valueLabel(tick));
  const left = Math.ceil(Math.max(2, ...texts.map(textWidth)) * LABEL_SIZE) + 12;
  const right = Math.max(left + 1, width - MARGIN.right);
  const columnsThatFit = Math.min(MAX_PARTS, Math.max(1, Math.floor((right - left) / COLUMN)));
  const xOf = (time: number): number => left + ((time - times[0]) / (times[1] - times[0])) * (right - left);
  const yOf = (value: number): number => bottom - ((scale(value) - low) / (high - low)) * (bottom - top);

  return {
    left,
    right,
    top,
    bottom,
    values,
    times,
    rows: ticks.map((tick, index) => ({ at: yOf(tick), text: texts[index] })),
    columns: ticksIn(times, timeStep(times[1] - times[0], columnsThatFit)).map((tick) => {
      const text = trend.timeLabel(tick);
      const half = (textWidth(text) * LABEL_SIZE) / 2;
      return { at: xOf(tick), textAt: Math.min(xOf(tick), width - half - 6), text };
    }),
    bands: [...chart.bands]
      .sort((one, other) => one.order - other.order)
      .map(({ id, color, from, to }) => {
        const [one, other] = [yOf(from), yOf(to)];
        return { id, color, y: Math.min(one, other), height: Math.abs(one - other) };
      }),
    marks: chart.lines.map(({ id, color, value, width: thickness }) => ({
      id,
      color,
      y: yOf(value),
      width: thickness,
    })),
    lines: chart.series.map(({ name, color, data }) => {
      const parts = stretches(data, (time, value) => ({ x: xOf(time), y: yOf(value) }));
      return {
        name,
        color,
        path: parts.map(splinePath).join(''),
        end: parts.at(-1)?.at(-1),
        newest: data.at(-1)?.value,
      };
    }),
    covers: coversSecond(chart, yOf),
  };
}

/**
 * The shortest and the longest span of values to zoom to. No instrument needs more, and the axis would run out of
 * digits.
 */
const SPANS: Range = [0.01, 1e6];

/**
 * The range of values after zooming by a factor, or the same one at the limits. The value at the height `y` stays where
 * it is.
 */
export function widened({ values: [from, to], top, bottom }: TrendDrawing, factor: number, y: number): Range {
  const span = (to - from) * factor;
  if (factor < 1 ? span < SPANS[0] : span > SPANS[1]) return [from, to];
  const fixed = from + ((bottom - y) / (bottom - top)) * (to - from);
  return [fixed - (fixed - from) * factor, fixed + (to - fixed) * factor];
}

/** The reading of a line that lies nearest to a time. */
export function pointNear(data: readonly ChartPoint[], time: number): ChartPoint | undefined {
  let nearest: ChartPoint | undefined;
  for (const point of data)
    if (!nearest || Math.abs(point.time - time) <= Math.abs(nearest.time - time)) nearest = point;
  return nearest;
}

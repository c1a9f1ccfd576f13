import { splinePath } from '../../../components/gauges/spline';
import { msToHMS } from '../../../providers/reports/evacuation/evacuation-test';
import type { ChartOptions } from './chart-options';

export type Range = readonly [from: number, to: number];
type Colour = readonly [red: number, green: number, blue: number];

interface Label {
  at: number;
  text: string;
}

/** Everything that the chart shows, in px of a drawing of its size. */
export interface VacuumDrawing {
  left: number;
  right: number;
  top: number;
  bottom: number;
  times: Range;
  rows: Label[];
  columns: Label[];
  /** From the top down, with their colours at the lower and at the upper end. */
  bands: { top: number; height: number; colours: readonly [Colour, Colour] }[];
  targets: { y: number; textY: number; colour: string; label: string }[];
  path: string;
}

export const LABEL_SIZE = 15;
const MARGIN = { left: 46, right: 10, top: 10, bottom: 30 };
const PARTS = 5;
const HIGHEST = 1_000_000;
const ROWS = {
  '760k': 760_000,
  '20k': 20_000,
  '10k': 10_000,
  '4k': 4000,
  '2k': 2000,
  '1k': 1000,
  '500': 500,
  '250': 250,
};

/** Where the stages of an evacuation begin, and their colours from deep vacuum to the atmosphere. */
const COLOURS: readonly [from: number, colour: Colour][] = [
  [0, [204, 229, 183]],
  [500, [207, 244, 168]],
  [1000, [225, 244, 168]],
  [2000, [237, 227, 156]],
  [25_000, [237, 188, 156]],
  [76_000, [237, 156, 156]],
  [HIGHEST, [237, 156, 156]],
];

/** Minutes and seconds, with hours where there are any; the first one is "00". */
function timeLabel(time: number): string {
  if (time === 0) return '00';
  const text = msToHMS(time);
  return text.startsWith('0:') ? text.slice(2) : text;
}

/** Round times, also where a test ends a second before the minute. */
function ticksIn([from, to]: Range, interval: number): number[] {
  const unit = interval >= 60_000 ? 60_000 : interval >= 10_000 ? 5000 : 1000;
  const step = Math.max(1, Math.round(interval / unit)) * unit;
  const first = Math.ceil(from / step);
  return Array.from({ length: Math.floor(to / step) - first + 1 }, (_, at) => (first + at) * step);
}

/** Leaves out what would touch the label before it. */
function apart(labels: readonly Label[], distance: number): Label[] {
  let last = -Infinity;
  return labels.filter(({ at }) => {
    if (at - last < distance) return false;
    last = at;
    return true;
  });
}

/** `times` is the part of the time axis that is shown, when it is not all. */
export function drawVacuum(
  options: ChartOptions,
  { width, height }: { width: number; height: number },
  { times, margin = MARGIN }: { times?: Range; margin?: typeof MARGIN } = {},
): VacuumDrawing {
  const [from, to] = times ?? [0, options.end];
  const { left, top } = margin;
  const right = Math.max(left + 1, width - margin.right);
  const bottom = Math.max(top + 1, height - margin.bottom);
  const decades = Math.log10(HIGHEST / options.lowest);
  const xOf = (time: number): number => left + ((time - from) / (to - from)) * (right - left);
  const yOf = (vacuum: number): number =>
    bottom - (Math.log10(Math.max(options.lowest, vacuum) / options.lowest) / decades) * (bottom - top);

  const ticks = ticksIn([from, to], times ? (to - from) / PARTS : options.tickInterval);
  const bands = COLOURS.slice(1).map(([highest, upper], at) => {
    const [lowest, lower] = COLOURS[at];
    // Whole pixels, so that no seam shows.
    const [above, below] = [Math.round(yOf(highest)), Math.round(yOf(lowest))];
    return { top: above, height: below - above, colours: [lower, upper] as const };
  });
  const targets = options.targets.map(({ value, colour, label }) => ({
    y: yOf(value),
    textY: yOf(value) - 7,
    colour,
    label,
  }));
  const [lower, upper] = [...targets].sort((one, other) => other.y - one.y);
  // The label of the lower one has no room between the two lines.
  if (upper && lower.y - upper.y < LABEL_SIZE + 10) lower.textY = lower.y + LABEL_SIZE + 2;

  return {
    left,
    right,
    top,
    bottom,
    times: [from, to],
    rows: apart(
      Object.entries(ROWS)
        .map(([text, value]) => ({ at: yOf(value), text }))
        .sort((one, other) => one.at - other.at),
      LABEL_SIZE,
    ),
    columns: ticks.map((tick) => ({ at: xOf(tick), text: timeLabel(tick) })),
    bands,
    targets,
    path: splinePath(options.points.map(({ x, y }) => ({ x: xOf(x), y: yOf(y) }))),
  };
}

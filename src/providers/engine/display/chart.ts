/** A point of a line: ms since the trend began, and a value in the engine's unit; a missing one leaves a gap. */
export interface ChartPoint {
  time: number;
  value: number | null;
}

export interface ChartSeries {
  name: string;
  color: string;
  data: ChartPoint[];
}

/** Ends that are not given follow the data, but the axis never shows less than its least span. */
export interface ChartAxis {
  min?: number;
  max?: number;
  minSpan: number;
  type: 'linear' | 'logarithmic';
}

/** A coloured range of values; a band with a higher order lies above. */
export interface ChartBand {
  id: string;
  from: number;
  to: number;
  color: string;
  order: number;
}

export interface ChartLine {
  id: string;
  value: number;
  color: string;
  width: number;
}

/** Plain data from which a chart begins; recordings keep a copy. */
export interface ChartOptions {
  type: 'spline';
  panning: boolean;
  zoom: 'y' | 'xy';
  legend: boolean;
  lineWidth: number;
  tooltipBackground: string;
  timeAxis: ChartAxis;
  valueAxis: ChartAxis;
  series: ChartSeries[];
}

/** What a chart shows at the moment. A component draws it anew whenever `changes` has grown. */
export class Chart {
  series: ChartSeries[];
  timeAxis: ChartAxis;
  valueAxis: ChartAxis;
  bands: ChartBand[] = [];
  lines: ChartLine[] = [];
  /** In px; 0 until a size has been set. */
  width = 0;
  height = 0;

  changes = 0;
  /** Called after each change; several may come in one turn. */
  onChange?: () => void;

  constructor(readonly options: ChartOptions) {
    const { series, timeAxis, valueAxis } = structuredClone(options);
    this.series = series;
    this.timeAxis = timeAxis;
    this.valueAxis = valueAxis;
  }

  changed(): void {
    this.changes++;
    this.onChange?.();
  }

  resize(width: number, height: number): void {
    if (this.width === width && this.height === height) return;
    this.width = width;
    this.height = height;
    this.changed();
  }

  /** Adds a point to a series, and with `shift` lets go of the oldest; without a time it follows the one before. */
  addPoint(index: number, value: number | null, time?: number, shift = false): void {
    const data = this.series[index]?.data;
    if (!data) return;
    const before = data.at(-1)?.time;
    data.push({ time: time || (before === undefined ? 0 : before + 1), value: Number.isFinite(value) ? value : null });
    if (shift) data.shift();
    this.changed();
  }

  setPoints(index: number, points: readonly ChartPoint[]): void {
    const series = this.series[index];
    if (!series) return;
    series.data = [...points];
    this.changed();
  }

  /** Without a least span the present one stays. */
  setValueAxis(min?: number | null, max?: number | null, minSpan?: number, type: ChartAxis['type'] = 'linear'): void {
    this.valueAxis = { min: min ?? undefined, max: max ?? undefined, minSpan: minSpan ?? this.valueAxis.minSpan, type };
    this.changed();
  }

  /** A band takes the place of the one with its number; low numbers lie above. */
  addBand(from: number, to: number, color: string, number: number): void {
    const id = `plotband${number}`;
    this.bands = [...this.bands.filter((band) => band.id !== id), { id, from, to, color, order: -number }];
    this.changed();
  }

  removeBands(): void {
    this.bands = this.bands.filter(({ id }) => !/^plotband[1-6]$/.test(id));
    this.changed();
  }

  addLine(color: string, value: number, id: string): void {
    this.lines = [...this.lines.filter((other) => other.id !== id), { id, value, color, width: 3 }];
    this.changed();
  }

  removeLines(ids: readonly string[]): void {
    this.lines = this.lines.filter(({ id }) => !ids.includes(id));
    this.changed();
  }

  /** The ends of the time axis, ms: it grows to the right from the oldest point, never from before the start. */
  get timeRange(): [from: number, to: number] {
    const { min, max, minSpan } = this.timeAxis;
    const lines = this.series.filter(({ data }) => data.length);
    const from = Math.max(0, min ?? (lines.length ? Math.min(...lines.map(({ data }) => data[0].time)) : 0));
    const newest = Math.max(from, ...lines.map(({ data }) => data[data.length - 1].time));
    return [from, max ?? Math.max(newest, from + minSpan)];
  }

  /** The ends of the value axis; the data stand in the middle of a span that is wider than they are. */
  get valueRange(): [from: number, to: number] {
    const { min, max, minSpan } = this.valueAxis;
    let [low, high] = [Infinity, -Infinity];
    for (const { data } of this.series)
      for (const { value } of data) {
        if (value === null) continue;
        low = Math.min(low, value);
        high = Math.max(high, value);
      }
    if (low > high) [low, high] = [0, minSpan];
    const margin = Math.max(0, minSpan - (high - low)) / 2;
    const from = min ?? (max === undefined ? low - margin : Math.min(low, max - minSpan));
    return [from, max ?? Math.max(high + margin, from + minSpan)];
  }
}

import { initialUnitSettings, type UnitSettings } from '../../global-vars/unit-settings';
import { hasReading, type Loose } from '../calculations/presence';
import { Chart, type ChartAxis, type ChartOptions, type ChartPoint, type ChartSeries } from './chart';
import { delimitNumbers, fixedDecimals } from './number-text';
import { NO_VALUE } from './prettify-data';
import { absolutePressureScale, SCALES, type DisplaySettings } from './unit-scales';

/** The newest points of a history that are shown: four minutes at one a second. */
export const TREND_WINDOW = 240;
/** Single points that `add` keeps. */
const RECENT_POINTS = 20;

const FOUR_MINUTES = 240_000;

const axis = (minSpan: number): ChartAxis => ({ minSpan, type: 'linear' });
const line = (name: string, color: string): ChartSeries => ({ name, color, data: [] });
const shared = { type: 'spline', panning: true, lineWidth: 5, tooltipBackground: 'rgba(247,247,247,1)' } as const;

const TREND_OPTIONS: ChartOptions = {
  ...shared,
  zoom: 'y',
  legend: true,
  timeAxis: axis(FOUR_MINUTES),
  valueAxis: axis(50),
  series: [line('High Pressure', '#990000'), line('Low Pressure', '#2d5391')],
};
const VACUUM_OPTIONS: ChartOptions = {
  ...shared,
  zoom: 'xy',
  legend: false,
  timeAxis: axis(0),
  valueAxis: axis(10),
  series: [line('', '#2d5391')],
};

/** What a series holds, by its name; others show bare numbers. */
const KINDS = {
  'High Pressure': 'pressure',
  Superheat: 'temperature_differential',
  'Temperature Split': 'temperature_differential',
  'Suction Line Temp': 'temperature',
  'Return Air': 'temperature',
  'Outdoor Air': 'temperature',
  'Total Capacity': 'capacity',
  EER: 'ratio',
} as const;
const KINDS_OF_SECOND = {
  'Low Pressure': 'pressure',
  Subcooling: 'temperature_differential',
  'Liquid Line Temp': 'temperature',
  'Supply Air': 'temperature',
  '\u0394Enthalpy': 'enthalpy',
  'Sensible Capacity': 'capacity',
  SEER: 'ratio',
  'Atmospheric Pressure': 'pressure_atmospheric',
} as const;
export type TrendKind = (typeof KINDS)[keyof typeof KINDS] | (typeof KINDS_OF_SECOND)[keyof typeof KINDS_OF_SECOND];

const kindIn = (kinds: Partial<Record<string, TrendKind>>, name: string): TrendKind | undefined =>
  Object.hasOwn(kinds, name) ? kinds[name] : undefined;

type Shown = [value: number, decimals: number, unit?: string];
const PRESSURE_DECIMALS: Partial<Record<string, number>> = { Bar: 1, MPa: 3, kPa: 1 };

/** Gauge pressures stay gauge pressures when the user reads absolute ones elsewhere: the chart knows no atmosphere. */
const FORMATS: Record<TrendKind, (value: number, settings: DisplaySettings) => Shown> = {
  pressure: (value, settings) => [
    absolutePressureScale(settings)?.show(value) ?? value,
    PRESSURE_DECIMALS[settings.units.pressurece_units] ?? 0,
  ],
  pressure_atmospheric: (value, settings) => {
    const scale = absolutePressureScale(settings);
    return [scale?.show(value) ?? value, 3, scale ? ` ${settings.units.pressurece_units}` : ' PSIA'];
  },
  temperature: (value, settings) => [SCALES.temperature(settings)?.show(value) ?? value, 1],
  temperature_differential: (value, settings) => [SCALES.temperature_differential(settings)?.show(value) ?? value, 1],
  capacity: (value, settings) => [
    SCALES.capacity(settings)?.show(value) ?? value,
    settings.units.capacity_units === 'kWh' ? 2 : 0,
  ],
  enthalpy: (value, { units }) => (units.capacity_units === 'kWh' ? [value * 2.326, 2, ' kJ/kg'] : [value, 2]),
  ratio: (value) => [value, 2],
};

/** Microns in another unit of vacuum. */
const VACUUM_UNITS: Partial<Record<string, [factor: number, decimals: number]>> = {
  Pa: [0.1333224, 1],
  mBar: [0.001333224, 3],
  Torr: [0.001, 3],
};

/** How much room the screen leaves for a chart, px. */
export interface Viewport {
  size(): { width: number; height: number };
  /** The heights of header, footer and tab bar together. */
  occupied(): number;
}

/** The live trend of the measuring screen, and a second chart for vacuum readings. One lives as long as the app. */
export class TrendChart {
  readonly options = TREND_OPTIONS;
  readonly options2 = VACUUM_OPTIONS;
  chart?: Chart;
  chart2?: Chart;
  /** `add` keeps every point. */
  showAll = false;
  /** The kinds of the first and the second series. */
  units?: TrendKind;
  units2?: TrendKind;
  /** The unit of the vacuum chart; microns unless it is one of the others. */
  unitsFromResults?: string;
  /** Set by a screen whose chart cannot size itself. */
  viewport?: Viewport;
  private unitSettings: UnitSettings = initialUnitSettings();

  get series(): ChartSeries | undefined {
    return this.chart?.series[0];
  }

  get series2(): ChartSeries | undefined {
    return this.chart2?.series[0];
  }

  // Loading and sizing

  load(chart: Chart): void {
    this.chart = chart;
    this.resize();
  }

  load2(chart: Chart): void {
    this.chart2 = chart;
    this.resize2();
  }

  resize(): void {
    const { viewport } = this;
    if (!viewport) return;
    const { width, height } = viewport.size();
    setTimeout(() => setSize(this.chart, width, Math.max(0, height - viewport.occupied())), 100);
  }

  resize2(): void {
    const width = this.viewport?.size().width;
    if (width !== undefined) setTimeout(() => setSize(this.chart2, width, 400));
  }

  /** Whether the trend chart is taller than the room that is left for it. */
  get overflows(): boolean {
    if (!this.chart || !this.viewport) return false;
    return this.chart.height > this.viewport.size().height - this.viewport.occupied();
  }

  // Points

  add(time: number, value: number | string): void {
    const points = this.series?.data.length ?? 0;
    append(this.chart, 0, time, parseFloat(String(value)), !this.showAll && points > RECENT_POINTS);
  }

  showAllPoints(): void {
    this.showAll = true;
  }

  shiftAllPoints(): void {
    this.showAll = false;
  }

  addPoint1(value: number | null, time?: number, shift = false): void {
    append(this.chart, 0, time, value, shift);
  }

  addPoint2(value: number | null, time?: number, shift = false): void {
    append(this.chart, 1, time, value, shift);
  }

  /** Loads the newest points of two parallel histories, oldest first. */
  setSeriesSource(
    name1: string,
    values1: readonly (number | null)[],
    name2: string,
    values2: readonly (number | null)[],
    times: readonly number[],
    units: UnitSettings,
    min?: number | null,
    max?: number | null,
    minSpan = 50,
  ): void {
    this.unitSettings = units;
    if (!this.chart) return;
    this.setUnits(name1, name2);
    const first = Math.max(0, times.length - TREND_WINDOW);
    const points = (values: readonly (number | null)[]): ChartPoint[] =>
      times.slice(first).map((time, index) => ({ time, value: values[first + index] ?? null }));
    const [series1, series2] = this.chart.series;
    Object.assign(series1, { name: name1, data: points(values1) });
    if (series2) Object.assign(series2, { name: name2, data: points(values2) });
    this.setRange(min, max, minSpan);
  }

  setUnits(name1: string, name2: string): void {
    this.units = kindIn(KINDS, name1);
    this.units2 = kindIn(KINDS_OF_SECOND, name2);
  }

  resetData(points1: ChartPoint[], points2: ChartPoint[]): void {
    setPoints(this.chart, 0, points1);
    setPoints(this.chart, 1, points2);
  }

  setData(points: ChartPoint[]): void {
    setPoints(this.chart, 0, points);
  }

  setData2(points: ChartPoint[]): void {
    setPoints(this.chart2, 0, points);
  }

  // Axes

  setRange(min?: number | null, max?: number | null, minSpan?: number, type?: ChartAxis['type']): void {
    setValueAxis(this.chart, min, max, minSpan, type);
  }

  setRange2(min?: number | null, max?: number | null, minSpan?: number, type?: ChartAxis['type']): void {
    setValueAxis(this.chart2, min, max, minSpan, type);
  }

  setMinAxisX(min: number): void {
    if (!this.chart) return;
    this.chart.timeAxis.min = min;
    this.chart.changed();
  }

  // Bands and lines

  addPlotBand(from: number, to: number, color: string, number: number): void {
    addBand(this.chart, from, to, color, number);
  }

  addPlotBand2(from: number, to: number, color: string, number: number): void {
    addBand(this.chart2, from, to, color, number);
  }

  removePlotBands(): void {
    removeBands(this.chart);
  }

  removePlotBands2(): void {
    removeBands(this.chart2);
  }

  /** One band in place of all others. */
  setPlotBand(color: string, to: number, from: number): void {
    if (this.chart) this.chart.bands = [];
    addBand(this.chart, from, to, color, 1);
  }

  addPlotLine(color: string, value: number, id: string): void {
    addLine(this.chart, color, value, id);
  }

  addPlotLine2(color: string, value: number, id: string): void {
    addLine(this.chart2, color, value, id);
  }

  removePlotLines(): void {
    if (!this.chart) return;
    this.chart.lines = this.chart.lines.filter(({ id }) => id !== 'quickValue1' && id !== 'quickValue2');
    this.chart.changed();
  }

  /** One line in place of all others. */
  setPlotLine(color: string, value: number): void {
    if (this.chart) this.chart.lines = [];
    addLine(this.chart, color, value, 'quickValue1');
  }

  // Texts

  /** A value of the trend in the user's unit; `raw` leaves the bare number. */
  prettifyData(value: Loose, kind?: TrendKind, raw = false): string {
    const number = hasReading(value) ? Number(value) : NaN;
    if (!Number.isFinite(number)) return NO_VALUE;
    const settings: DisplaySettings = { units: this.unitSettings, atmosphere: 0 };
    const [shown, decimals, unit = '']: Shown = kind ? FORMATS[kind](number, settings) : [number, 1];
    const digits = fixedDecimals(shown, decimals);
    return raw ? digits : this.delimitNumbers(digits) + unit;
  }

  /** A vacuum, given in microns. */
  prettifyVacuum(microns: Loose, unit?: string): string {
    const value = hasReading(microns) ? Number(microns) : NaN;
    if (!Number.isFinite(value)) return NO_VALUE;
    const [factor, decimals] = VACUUM_UNITS[unit ?? ''] ?? [1, value > 1000 ? 0 : 1];
    return this.delimitNumbers(fixedDecimals(value * factor, decimals));
  }

  delimitNumbers(value: string | number): string {
    return delimitNumbers(value);
  }

  /** The label of a tick on the value axis, which both series share. */
  valueLabel(tick: number): string {
    return this.units ? this.prettifyData(tick, this.units) : String(tick);
  }

  /** Elapsed time as minutes and seconds; the start of the trend is "00". */
  timeLabel(elapsed: number): string {
    const seconds = Math.floor(elapsed / 1000);
    const two = (number: number): string => String(number).padStart(2, '0');
    return seconds === 0 ? '00' : `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`;
  }
}

function setSize(chart: Chart | undefined, width: number, height: number): void {
  if (!chart || (chart.width === width && chart.height === height)) return;
  Object.assign(chart, { width, height });
  chart.changed();
}

/** Adds a point, and with `shift` lets go of the oldest; without a time it follows the one before. */
function append(
  chart: Chart | undefined,
  index: number,
  time: number | undefined,
  value: number | null,
  shift: boolean,
): void {
  const data = chart?.series[index]?.data;
  if (!chart || !data) return;
  const before = data.at(-1)?.time;
  data.push({ time: time || (before === undefined ? 0 : before + 1), value: Number.isFinite(value) ? value : null });
  if (shift) data.shift();
  chart.changed();
}

function setPoints(chart: Chart | undefined, index: number, points: ChartPoint[]): void {
  const series = chart?.series[index];
  if (!chart || !series) return;
  series.data = [...points];
  chart.changed();
}

function setValueAxis(
  chart: Chart | undefined,
  min?: number | null,
  max?: number | null,
  minSpan?: number,
  type: ChartAxis['type'] = 'linear',
): void {
  if (!chart) return;
  const span = minSpan ?? chart.valueAxis.minSpan;
  chart.valueAxis = { min: min ?? undefined, max: max ?? undefined, minSpan: span, type };
  chart.changed();
}

function addBand(chart: Chart | undefined, from: number, to: number, color: string, number: number): void {
  if (!chart) return;
  const id = `plotband${number}`;
  chart.bands = [...chart.bands.filter((band) => band.id !== id), { id, from, to, color, order: -number }];
  chart.changed();
}

function removeBands(chart: Chart | undefined): void {
  if (!chart) return;
  chart.bands = chart.bands.filter(({ id }) => !/^plotband[1-6]$/.test(id));
  chart.changed();
}

function addLine(chart: Chart | undefined, color: string, value: number, id: string): void {
  if (!chart) return;
  chart.lines = [...chart.lines.filter((other) => other.id !== id), { id, value, color, width: 3 }];
  chart.changed();
}

import { initialUnitSettings, type UnitSettings } from '../../global-vars/unit-settings';
import { readingOrNaN } from '../formulas/loose-numbers';
import type { Loose } from '../formulas/presence';
import { Chart, type ChartAxis, type ChartOptions, type ChartPoint, type ChartSeries } from './chart';
import { delimitNumbers, fixedDecimals } from '../units/number-text';
import { NO_VALUE, prettifyData, type DisplayKind } from '../units/prettify-data';

/* Probes report for hours. `tools/measure-long-run.mjs` shows whether memory grows meanwhile. */

/** The newest points of a history that are shown: four minutes at one a second. */
export const TREND_WINDOW = 240;
/** Single points that `add` keeps. */
const RECENT_POINTS = 20;

const FOUR_MINUTES = 240_000;
/** px */
const VACUUM_HEIGHT = 400;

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
  'Supply Temp': 'temperature',
  'Inlet Pressure': 'pressurestatic',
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
  'Stack Temperature': 'temperature',
  'Return Temp': 'temperature',
  'Manifold Pressure': 'pressurestatic',
} as const;
export type TrendKind = (typeof KINDS)[keyof typeof KINDS] | (typeof KINDS_OF_SECOND)[keyof typeof KINDS_OF_SECOND];

/** The units of a furnace's quantities that are the same for every user. */
const FURNACE_UNITS: Partial<Record<string, string>> = {
  COaf: 'ppm',
  CO: 'ppm',
  'Excess Air': '%',
  O2: '%',
  CO2: '%',
  'Net Efficiency': '%',
  'Gross Efficiency': '%',
};

const kindIn = (kinds: Partial<Record<string, TrendKind>>, name: string): TrendKind | undefined =>
  Object.hasOwn(kinds, name) ? kinds[name] : undefined;

/** How a value of each kind is written. */
const TEXTS: Record<TrendKind, DisplayKind> = {
  pressure: 'pressure',
  pressure_atmospheric: 'pressure_atmospheric',
  pressurestatic: 'pressurestatic2',
  temperature: 'temperature1',
  temperature_differential: 'temperature_differential1',
  capacity: 'capacity0',
  enthalpy: 'enthalpy2',
  ratio: 'ratio',
};
/** Only a metric enthalpy is written with its unit. */
const textOf = (kind: TrendKind, { capacity_units }: UnitSettings): DisplayKind =>
  kind === 'enthalpy' && capacity_units === 'kWh' ? 'enthalpy' : TEXTS[kind];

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

  resize(): void {
    const { viewport } = this;
    if (!viewport) return;
    const { width, height } = viewport.size();
    setTimeout(() => this.chart?.resize(width, Math.max(0, height - viewport.occupied())), 100);
  }

  /** Whether the trend chart is taller than the room that is left for it. */
  get overflows(): boolean {
    if (!this.chart || !this.viewport) return false;
    return this.chart.height > this.viewport.size().height - this.viewport.occupied();
  }

  // Points

  add(time: number, value: number | string): void {
    const points = this.series?.data.length ?? 0;
    this.chart?.addPoint(0, parseFloat(String(value)), time, !this.showAll && points > RECENT_POINTS);
  }

  addPoint1(value: number | null, time?: number, shift = false): void {
    this.chart?.addPoint(0, value, time, shift);
  }

  addPoint2(value: number | null, time?: number, shift = false): void {
    this.chart?.addPoint(1, value, time, shift);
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
    this.chart?.setPoints(0, points1);
    this.chart?.setPoints(1, points2);
  }

  // Axes

  setRange(min?: number | null, max?: number | null, minSpan?: number, type?: ChartAxis['type']): void {
    this.chart?.setValueAxis(min, max, minSpan, type);
  }

  // Texts

  /** A value of the trend in the user's unit; `raw` leaves the bare number. */
  prettifyData(value: Loose, kind?: TrendKind, raw = false): string {
    const { unitSettings: units } = this;
    // Without an atmosphere gauge pressures stay so, also where the user reads absolute ones elsewhere.
    return prettifyData(readingOrNaN(value), kind && textOf(kind, units), { units, atmosphere: 0 }, raw);
  }

  /** A value with its unit, as it stands beside the name of its series. */
  withUnit(value: Loose, name: string, kind?: TrendKind): string {
    const text = prettifyData(readingOrNaN(value), kind ?? '1', { units: this.unitSettings, atmosphere: 0 });
    const unit = Object.hasOwn(FURNACE_UNITS, name) && text !== NO_VALUE ? FURNACE_UNITS[name] : undefined;
    return unit ? `${text} ${unit}` : text;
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

  // The app itself calls none of the following.

  load2(chart: Chart): void {
    this.chart2 = chart;
    this.resize2();
  }

  resize2(): void {
    const width = this.viewport?.size().width;
    if (width !== undefined) setTimeout(() => this.chart2?.resize(width, VACUUM_HEIGHT));
  }

  showAllPoints(): void {
    this.showAll = true;
  }

  shiftAllPoints(): void {
    this.showAll = false;
  }

  setData(points: ChartPoint[]): void {
    this.chart?.setPoints(0, points);
  }

  setData2(points: ChartPoint[]): void {
    this.chart2?.setPoints(0, points);
  }

  setRange2(min?: number | null, max?: number | null, minSpan?: number, type?: ChartAxis['type']): void {
    this.chart2?.setValueAxis(min, max, minSpan, type);
  }

  setMinAxisX(min: number): void {
    if (!this.chart) return;
    this.chart.timeAxis.min = min;
    this.chart.changed();
  }

  addPlotBand(from: number, to: number, color: string, number: number): void {
    this.chart?.addBand(from, to, color, number);
  }

  addPlotBand2(from: number, to: number, color: string, number: number): void {
    this.chart2?.addBand(from, to, color, number);
  }

  removePlotBands(): void {
    this.chart?.removeBands();
  }

  removePlotBands2(): void {
    this.chart2?.removeBands();
  }

  /** One band in place of all others. */
  setPlotBand(color: string, to: number, from: number): void {
    if (this.chart) this.chart.bands = [];
    this.chart?.addBand(from, to, color, 1);
  }

  addPlotLine(color: string, value: number, id: string): void {
    this.chart?.addLine(color, value, id);
  }

  addPlotLine2(color: string, value: number, id: string): void {
    this.chart2?.addLine(color, value, id);
  }

  removePlotLines(): void {
    this.chart?.removeLines(['quickValue1', 'quickValue2']);
  }

  /** One line in place of all others. */
  setPlotLine(color: string, value: number): void {
    if (this.chart) this.chart.lines = [];
    this.chart?.addLine(color, value, 'quickValue1');
  }

  /** A vacuum, given in microns. */
  prettifyVacuum(microns: Loose, unit?: string): string {
    const value = readingOrNaN(microns);
    if (!Number.isFinite(value)) return NO_VALUE;
    const [factor, decimals] = VACUUM_UNITS[unit ?? ''] ?? [1, value > 1000 ? 0 : 1];
    return this.delimitNumbers(fixedDecimals(value * factor, decimals));
  }
}

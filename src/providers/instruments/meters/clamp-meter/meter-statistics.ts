/*
 * Thins the stream of readings to every third one and keeps a record, a trend and running figures
 * of those. `sample` counts the readings and hands the chosen ones to `take`, which appends to
 * both lists and then updates extremes, mean and deviation. Calculation runs on base units, while
 * the public figures are texts in the unit of the reading that last set them.
 */
import { fixedDecimals } from '../../../engine/units/number-text';
import { shifted } from './decode-dezorad';
import type { Bit, MeterMode, MeterReading } from './meter-reading';

/** One sampled reading, as recordings keep it. */
export interface RecordedSample {
  value: string | number | null;
  /** ms since the epoch. */
  time: number;
  mode: MeterMode;
  units: string;
  exponent: number;
  ac_dc: Bit;
  hold: Bit;
  rel_or_ncv: Bit;
  min_range: number;
  max_range: number;
  trend_min_range: number;
}

/** Milliseconds since the trend began, and the value as shown. */
export type TrendPoint = [number, string | number | null];

const NONE = '--';
const SAMPLED_OF = 3;

const calculateSD = (sum: number, count: number): number => Math.sqrt(sum / count);

/** Extremes, mean and trend over every third reading. They run on when the meter is switched to another quantity. */
export class MeterStatistics {
  /** 0 when the next reading is sampled. */
  i = 0;
  timeStart: number | null = null;
  base_min = 0;
  base_max = 0;
  base_sum = 0;
  base_average = 0;
  base_sd_sum = 0;
  min: string | number = NONE;
  max: string | number = NONE;
  average: string | number = NONE;
  sd: string | number = NONE;
  recorded_data_objects: RecordedSample[] = [];
  trending_data_series: TrendPoint[] = [];

  protected sample(reading: MeterReading, value: string | number | null): void {
    // Readings 1, 4, 7 and so on are taken. Clearing does not touch the counter, so up to two
    // readings may pass before the first new sample.
    if (this.i === 0) this.take(reading, value);
    this.i = (this.i + 1) % SAMPLED_OF;
  }

  clearData(): void {
    this.recorded_data_objects = [];
    this.clearTrend();
  }

  /**
   * `base_min` and `base_max` can stay: with '--' in `min` and `max`, the next number overwrites
   * them whatever they hold. Recorded samples stay as well; `clearData` drops those.
   */
  clearTrend(): void {
    this.trending_data_series = [];
    this.min = this.max = this.average = this.sd = NONE;
    this.base_average = this.base_sum = this.base_sd_sum = 0;
    this.timeStart = Date.now();
  }

  private take(reading: MeterReading, value: string | number | null): void {
    const time = Date.now();
    const { mode, exponent, ac_dc, hold, rel_or_ncv, min_range, max_range, trend_min_range, base_value } = reading;
    this.recorded_data_objects.push({
      value,
      time,
      mode,
      units: reading.true_units,
      exponent,
      ac_dc,
      hold,
      rel_or_ncv,
      min_range,
      max_range,
      trend_min_range,
    });
    // As long as `timeStart` is null, a point gets time 0.
    this.trending_data_series.push([time - (this.timeStart ?? time), value]);
    // An overload is kept as a sample and a trend point, but it has no number to compare or add.
    if (typeof base_value !== 'number') return;
    // For example, 0.0125 A with an adjustment of 3 and a rounding of 2 becomes "12.50", in mA.
    const shown = (base: number): string =>
      fixedDecimals(shifted(base, reading.unit_base_adjustment), reading.rounding);
    // Comparing in base units keeps the extremes right when the meter changes range, say from mV
    // to V.
    if (this.min === NONE || base_value < this.base_min) this.min = shown((this.base_min = base_value));
    if (this.max === NONE || base_value > this.base_max) this.max = shown((this.base_max = base_value));
    this.base_sum += base_value;
    this.base_average = this.base_sum / this.trending_data_series.length;
    this.average = shown(this.base_average);
    this.base_sd_sum += (base_value - this.base_average) ** 2;
    this.sd = calculateSD(this.base_sd_sum, this.recorded_data_objects.length);
  }
}

import { fixedDecimals } from '../../engine/units/number-text';
import { NO_VALUE } from '../../engine/units/prettify-data';

/** A reading of a series; recordings of other apps may lack one or hold it as text. */
export type Sample = number | string | null;
type Series = readonly Sample[];

/** Whose system was evacuated; the recording may know more than these. */
export interface EvacuationInfo {
  customer_name?: string;
  customer_email?: string;
  customer_address_line_1?: string;
  customer_address_line_2?: string;
  customer_city?: string;
  customer_state?: string;
  customer_zip?: string;
  customer_phone?: string;
  equipment_make?: string;
  equipment_model?: string;
  equipment_serial?: string;
}

/** A saved evacuation. Each series has one entry per sample. */
export interface EvacuationTest {
  test_id: string;
  type: string;
  test_name?: string;
  /** ms, as the other times. */
  timestamp_created?: number | string;
  timestamp_start?: number;
  timestamp_end?: number;
  /** Since the start of the test. */
  timestamps?: Series;
  /** Microns. */
  vacuum_readings?: Series;
  vacuum_rate_readings?: Series;
  /** °F. */
  temperature_saturation_readings?: Series;
  temperature_ambient_readings?: Series;
  vacuum_units?: string;
  vacuum_rate_units?: string;
  temperature_units?: string;
  target_pull_down?: number;
  target_decay?: number;
  /** "PASS" or "FAIL" when the decay was judged. */
  decay_test_result?: string;
  device_name?: string;
  notes?: string;
  record_name?: string;
  record_id?: string;
  info?: EvacuationInfo;
}

/** NaN for a reading that is not there. */
export const numberOf = (sample: Sample | undefined): number =>
  typeof sample === 'number' ? sample : parseFloat(String(sample));

/** What one decimal shows. */
const SLOWEST = 0.05;

/** Without the sign of what rounds to nothing. */
export const oneDecimal = (value: number): string =>
  Number.isFinite(value) ? fixedDecimals(Math.abs(value) < SLOWEST ? 0 : value, 1) : NO_VALUE;

/** 3,723,000 is "1:02:03"; hours go on beyond 24. */
export function msToHMS(ms: Sample | undefined): string {
  const time = numberOf(ms);
  if (!Number.isFinite(time)) return NO_VALUE;
  const seconds = Math.floor(time / 1000);
  const two = (count: number): string => String(count % 60).padStart(2, '0');
  return `${Math.floor(seconds / 3600)}:${two(Math.floor(seconds / 60))}:${two(seconds)}`;
}

/** Where the lowest reading stands, the first of equal ones; -1 without readings. */
export function minimumIndex(list: Series = []): number {
  let [index, lowest] = [-1, Infinity];
  list.forEach((sample, at) => {
    if (numberOf(sample) < lowest) [index, lowest] = [at, numberOf(sample)];
  });
  return index;
}

/** A gauge that shows 0, or nothing at some moment, has not measured how deep the vacuum was. */
export function minimum(list: Series = []): string {
  const lowest = numberOf(list[minimumIndex(list)]);
  return lowest && list.every((sample) => !Number.isNaN(numberOf(sample))) ? oneDecimal(lowest) : NO_VALUE;
}

export const last = (list: Series = []): string => oneDecimal(numberOf(list.at(-1)));

/** Of the readings without their decimals; NaN without readings. */
export const average = (list: Series = []): number =>
  list.reduce((sum: number, sample) => sum + Math.trunc(numberOf(sample)), 0) / list.length;

/** By the readings themselves: gauges round what a small leak does in a second. */
function riseRate({ timestamps = [], vacuum_readings = [] }: EvacuationTest): number {
  const from = minimumIndex(vacuum_readings);
  const over = (series: Series): number => numberOf(series.at(-1)) - numberOf(series[from]);
  const rate = over(vacuum_readings) / (over(timestamps) / 1000);
  return Number.isFinite(rate) ? rate : 0;
}

/** Microns per second: a small leak needs more decimals. */
export const rateText = (rate: number): string =>
  Math.abs(rate) < SLOWEST && Math.abs(rate) >= 0.001 ? fixedDecimals(rate, 3) : oneDecimal(rate);

/** How fast the vacuum changed from the deepest reading on. */
export function decayRate(test: EvacuationTest): string {
  const from = Math.max(0, minimumIndex(test.vacuum_readings) - 1);
  const rates = (test.vacuum_rate_readings ?? []).slice(from).map(numberOf).filter(Number.isFinite);
  if (!rates.length) return NO_VALUE;
  const mean = rates.reduce((sum, rate) => sum + rate, 0) / rates.length;
  return rateText(Math.abs(mean) < SLOWEST ? riseRate(test) : mean);
}

/** The moment of the deepest vacuum, since the start of the test. */
export const timeOfMinimum = ({ timestamps = [], vacuum_readings }: EvacuationTest): Sample | undefined =>
  timestamps[minimumIndex(vacuum_readings)];

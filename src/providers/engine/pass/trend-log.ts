import { conversionInH2OToPa } from '../formulas/conversions';
import { readingOrNaN } from '../formulas/loose-numbers';
import type { Data, HeatingData, HeatingTrendLog, Series, TrendLog } from '../state/families';
import { TREND_SERIES, type Reading } from '../state/keys';

/** At one point a second, ten minutes of history. */
const TREND_LIMIT = 600;

/** The series of the heating trend log that grow with each point; the log holds further ones, which stay empty. */
const HEATING_TREND_SERIES = [
  'coaf',
  'co',
  'excess_air',
  'temperature_stack',
  'o2',
  'co2',
  'pressure_fuel',
  'pressure_manifold',
  'temperature_supply',
  'temperature_return',
  'draft',
  'draft_induced',
  'pressure_caz',
  'efficiency_ncv',
  'efficiency_gcv',
  'gas_input',
  'gas_output',
] as const;

/** Drafts are so small that their trend is drawn in Pa; the readings are in inH2O. */
const IN_PASCAL: readonly string[] = ['draft', 'draft_induced'];

/** A reading as a point of the trend. A missing one leaves a gap, which is not a 0. */
export function testPoint(reading: Reading): number | null {
  const value = readingOrNaN(reading);
  return Number.isFinite(value) ? value : null;
}

/** A heating reading as a point of its series. */
export function heatingTrendPoint(key: string, reading: Reading): number | null {
  const point = testPoint(reading);
  return point !== null && IN_PASCAL.includes(key) ? conversionInH2OToPa(point) : point;
}

/** Adds one point to each series and lets go of the oldest when the log is full. `now` is in ms. */
function append<Key extends string>(
  log: { time_start: number | null; time_elapsed: number[] } & Record<Key, Series>,
  keys: readonly Key[],
  point: (key: Key) => number | null,
  now: number,
): void {
  log.time_start ??= now;
  log.time_elapsed.push(now - log.time_start);
  for (const key of keys) log[key].push(point(key));
  if (log.time_elapsed.length <= TREND_LIMIT) return;
  log.time_elapsed.shift();
  for (const key of keys) log[key].shift();
}

export const appendTrendPoint = (log: TrendLog, data: Data, now: number): void =>
  append(log, TREND_SERIES, (key) => testPoint(data[key]), now);

/** The heating trend follows the first stage, whichever is on the screen. */
export const appendHeatingTrendPoint = (log: HeatingTrendLog, data: HeatingData, now: number): void =>
  append(log, HEATING_TREND_SERIES, (key) => heatingTrendPoint(key, data[key]), now);

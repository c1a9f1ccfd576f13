/*
 * Keeps the start of an air conditioner as a few bends per reading and works out the readings of a
 * given second from them. recordedSample goes through the series and has valueAt find the two
 * bends around that second. For this each series must list its seconds in ascending order, begin
 * at 0 and end at 179, the last second that SAMPLES allows. A sample is a new object on each call,
 * so a caller may change it without touching the recording.
 */
import type { DataKey } from '../state/keys';

/** Where a series bends: the second of the recording, and the value. */
type Bends = readonly (readonly [second: number, value: number])[];

/**
 * The start of a split air conditioner, recorded once a second for three minutes in psig, °F and %. After nine seconds
 * at rest the compressor starts. Between two bends a series runs straight.
 */
const RECORDED = {
  pressure_evaporator: [
    [0, 180.7],
    [8, 181.1],
    [9, 177],
    [10, 157.1],
    [11, 147.9],
    [12, 144.2],
    [15, 136.6],
    [17, 115.4],
    [20, 101.2],
    [23, 99.1],
    [25, 99.5],
    [30, 101.9],
    [40, 106.9],
    [60, 108.9],
    [90, 109.8],
    [120, 111.1],
    [150, 111.5],
    [179, 111.5],
  ],
  pressure_condenser: [
    [0, 180.8],
    [8, 181.3],
    [9, 186],
    [10, 200.9],
    [11, 226.2],
    [12, 234.6],
    [15, 268.9],
    [17, 279.3],
    [19, 281.3],
    [20, 281.1],
    [23, 278.4],
    [25, 277],
    [30, 273.5],
    [34, 272.9],
    [35, 272.9],
    [40, 274.6],
    [60, 278.1],
    [90, 280.4],
    [120, 281.6],
    [150, 283.9],
    [179, 285.1],
  ],
  temperature_suction_line_condenser: [
    [0, 62],
    [8, 62.1],
    [10, 62.1],
    [11, 62],
    [12, 61.4],
    [15, 58.7],
    [17, 56.8],
    [20, 54.9],
    [23, 54.1],
    [25, 54.1],
    [30, 54.6],
    [40, 56.3],
    [60, 56.7],
    [90, 54.3],
    [120, 51.7],
    [150, 49.2],
    [179, 47.5],
  ],
  temperature_liquid_line: [
    [0, 70.7],
    [8, 70.8],
    [11, 70.8],
    [12, 70.9],
    [15, 72],
    [17, 73.1],
    [20, 74.5],
    [23, 75.1],
    [25, 75.3],
    [34, 75.3],
    [40, 75.1],
    [60, 74.7],
    [90, 74.3],
    [120, 74],
    [150, 73.8],
    [179, 73.7],
  ],
  temperature_entering_dry_bulb: [
    [0, 72.4],
    [12, 72.4],
    [15, 72.3],
    [23, 72.3],
    [25, 72.2],
    [90, 72.2],
    [120, 72.3],
    [150, 72.4],
    [179, 72.5],
  ],
  relative_humidity_entering: [
    [0, 47.1],
    [8, 47.2],
    [9, 47.2],
    [10, 47.3],
    [12, 47.3],
    [15, 47.5],
    [17, 47.5],
    [20, 47.6],
    [23, 47.7],
    [25, 47.8],
    [26, 48],
    [50, 48],
    [60, 47.6],
    [90, 46.7],
    [120, 45.5],
    [150, 44.8],
    [179, 44.2],
  ],
  temperature_leaving_dry_bulb: [
    [0, 65.4],
    [8, 65.5],
    [12, 65.5],
    [15, 65.2],
    [17, 65],
    [20, 64.5],
    [23, 64],
    [25, 63.5],
    [30, 62.4],
    [40, 60.7],
    [60, 58.9],
    [90, 57.2],
    [120, 56.5],
    [150, 55.9],
    [179, 55.7],
  ],
  relative_humidity_leaving: [
    [0, 78.4],
    [8, 78.5],
    [10, 78.5],
    [11, 78.4],
    [12, 78.3],
    [15, 76.8],
    [17, 74.8],
    [20, 72.3],
    [23, 70.2],
    [25, 68.9],
    [30, 66.5],
    [34, 65.6],
    [40, 66.2],
    [60, 69.1],
    [90, 71.8],
    [120, 73.4],
    [150, 74],
    [179, 74],
  ],
} satisfies { [K in DataKey]?: Bends };

/**
 * These are just the keys listed above, since satisfies checks them against DataKey without
 * widening the type. A type annotation there would let in keys that have no series.
 */
export type RecordedKey = keyof typeof RECORDED;

/** Length of the recording. */
export const SAMPLES = 180;

/**
 * For the evaporator pressure at second 13 the bends are 12 (144.2) and 15 (136.6): 144.2 - 7.6 *
 * 1 / 3 = 141.67, which gives 141.7.
 */
function valueAt(bends: Bends, second: number): number {
  // Finds the first bend at or after the second. Past the last bend the index is -1, and the next
  // line throws.
  const next = bends.findIndex(([bend]) => bend >= second);
  const [end, to] = bends[next];
  // Second 0 has to end here, because there is no bend before it to draw a line from.
  if (end === second) return to;
  const [start, from] = bends[next - 1];
  // Rounds to a tenth, the precision of the recorded values.
  return Math.round((from + ((to - from) * (second - start)) / (end - start)) * 10) / 10;
}

/** The readings of one second, from 0 to 179. */
export const recordedSample = (second: number): Record<RecordedKey, number> =>
  Object.fromEntries(Object.entries(RECORDED).map(([key, bends]) => [key, valueAt(bends, second)])) as Record<
    RecordedKey,
    number
  >;

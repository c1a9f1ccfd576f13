import { STANDARD_ATMOSPHERE } from './saturation';

/** As a test records it: a text with one decimal; the number 0 where there was no reading. */
export type Recorded = string | number | null | undefined;

export interface PressureTest {
  /** What the start pressure becomes at the end temperature, psig; empty when it cannot be told. */
  text: string;
  passed: boolean;
}

/** °F to °R */
const ABSOLUTE_ZERO = 459.67;
/** How far the end pressure may be from the expected one. */
const TOLERANCE = 0.01;

const read = (recorded: Recorded): number =>
  recorded === 0 || recorded === null || recorded === undefined ? NaN : parseFloat(String(recorded));

/** Whether the end pressure is the expected one, as far as can be told from the texts. */
const heldPressure = (expected: Recorded, end: Recorded): boolean =>
  Math.abs(read(end) - read(expected)) < TOLERANCE * read(expected);

/** What a pressure test has recorded: 0 no result, 1 passed, 2 failed. There is none as long as a reading is missing. */
export function leakCheck(test: { time_end?: string; pressure_test?: string; pressure_end?: Recorded }): 0 | 1 | 2 {
  if (!test.time_end || !test.pressure_test) return 0;
  return heldPressure(test.pressure_test, test.pressure_end) ? 1 : 2;
}

/**
 * Whether a system held its pressure while its temperature changed: °F and psig at the start and at the end, and the
 * atmosphere in psia. Judged against the rounded pressure that is also shown.
 */
export function pressureTest(
  startTemperature: Recorded,
  startPressure: Recorded,
  endTemperature: Recorded,
  endPressure: Recorded,
  atmosphere = STANDARD_ATMOSPHERE,
): PressureTest {
  const [t1, p1, t2] = [startTemperature, startPressure, endTemperature].map(read);
  const expected = ((p1 + atmosphere) * (t2 + ABSOLUTE_ZERO)) / (t1 + ABSOLUTE_ZERO) - atmosphere;
  console.log(`${expected} = ${t2} x (${p1} / ${t1})`);
  if (!Number.isFinite(expected)) return { text: '', passed: false };
  const text = expected.toFixed(1);
  return { text, passed: heldPressure(text, endPressure) };
}

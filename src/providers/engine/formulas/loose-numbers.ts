import { hasReading, type Loose } from './presence';

/** The value as a number; not a number when there is none. */
export const readingOrNaN = (value: Loose): number => (hasReading(value) ? Number(value) : NaN);

/** The formula for values as the engine keeps them: texts ("400") are read first, a missing one makes no number. */
export const ofLoose =
  <Amounts extends (number | undefined)[], Result>(formula: (...amounts: Amounts) => Result) =>
  (...values: { [Index in keyof Amounts]: Loose }): Result =>
    formula(...(values.map(readingOrNaN) as Amounts));

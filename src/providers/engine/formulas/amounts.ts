import { hasReading, isEntered, type Loose } from './presence';

/** A number to calculate with, or undefined when there is none. */
export type Amount = number | undefined;

/** The value as a number, 0 included. */
export const readingOf = (value: Loose): Amount => (hasReading(value) ? Number(value) : undefined);

/** The value as a number; 0 counts as missing. */
export const nonZero = (value: Loose): Amount => (isEntered(value) ? Number(value) : undefined);

/** The first value that is entered. */
export const firstNonZero = (...values: Loose[]): Amount => nonZero(values.find(isEntered));

/** The formula's result when all of its values are there, 0 included, as temperatures in °F may be. */
export function fromReadings<Values extends Loose[]>(
  values: [...Values],
  formula: (...amounts: { [Index in keyof Values]: number }) => number,
): Amount {
  if (!values.every(hasReading)) return undefined;
  return readingOf(formula(...(values.map(Number) as { [Index in keyof Values]: number })));
}

/** The formula's result when all of its values are entered, else undefined. */
export function fromNonZero<Values extends Loose[]>(
  values: [...Values],
  formula: (...amounts: { [Index in keyof Values]: number }) => number,
): Amount {
  return values.every(isEntered) ? fromReadings(values, formula) : undefined;
}

import type { Loose } from './presence';

type Values = readonly Loose[] | null | undefined;

/** The mean; not a number for an empty list. */
export const mathsAverage = (values: Values): number =>
  (values ?? []).reduce<number>((sum, value) => sum + Number(value), 0) / (values?.length ?? 0);

/** The standard deviation of a whole population. */
export function mathsStandardDeviation(values: Values): number {
  const mean = mathsAverage(values);
  return Math.sqrt(mathsAverage(values?.map((value) => (Number(value) - mean) ** 2)));
}

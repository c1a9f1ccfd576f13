import type { EntryKind } from '../../providers/engine/units/convert-data';
import type { NumberKind } from './unit-text';

/** The least and the most that can be measured anywhere on a system, in the engine's units; far beyond any usual reading. */
const LIMITS: Partial<Record<EntryKind, readonly [number, number]>> = {
  temperature: [-200, 3000],
  temperature_differential: [-500, 500],
  pressurece: [-15, 5000],
  pressurestatic: [-500, 500],
  airflow: [0, 1_000_000],
  weight: [0, 100_000],
};

/**
 * False for what no system reads, such as 9285 °F: a second number was typed right behind the first. A share lies between
 * 0 and its `whole`, such as 100 for percent.
 */
export function isPossible(kind: NumberKind | undefined, value: number | null, whole?: number): boolean {
  const ofKind = LIMITS[(kind ?? '').replace(/\d$/, '') as EntryKind] ?? [-Infinity, Infinity];
  const [least, most] = whole === undefined ? ofKind : [0, whole];
  return value === null || (value >= least && value <= most);
}

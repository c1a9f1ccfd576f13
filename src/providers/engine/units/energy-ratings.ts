import type { DisplaySettings } from './unit-scales';

/**
 * A range of seasonal efficiency in each of the rating units, and the condenser temperature difference it means, °F.
 */
interface EfficiencyRange {
  SEER: string;
  SCOP: string;
  'Energy Stars': string;
  ctoa: number;
}

const range = (SEER: string, SCOP: string, stars: string, ctoa: number): [string, EfficiencyRange] => [
  SEER,
  { SEER, SCOP, 'Energy Stars': stars, ctoa },
];

/** By the text that equipment records keep. */
const RANGES = new Map<string, EfficiencyRange>([
  range('6-9', '1.8-2.5', '0-0.5', 30),
  range('10-12', '2.7-3.1', '1-1.5', 25),
  range('13-16', '3.3-3.8', '2-3', 20),
  range('17+', '3.9+', '3.5+', 15),
  range('6-7', '1.8-2', '0-0.5', 30),
  range('8-9', '2.3-2.5', '0.5-1', 25),
  range('10-11', '2.7-2.9', '1-1.5', 20),
  range('12-13', '3.1-3.3', '1.5-2', 15),
  range('14-16', '3.5-3.8', '2-3', 10),
]);

/** Stars of a seasonal COP: half a star from 2, then half a star more for each further 0.5, up to 10. */
export function getEnergyStars(cop: number): number | undefined {
  if (typeof cop !== 'number' || Number.isNaN(cop)) return undefined;
  return cop < 2 ? 0 : Math.min((Math.floor(2 * cop) - 3) / 2, 10);
}

export const ratingUnit = ({ units }: DisplaySettings): string =>
  units.energy_ratings_units === 'Energy Stars' ? '\u2605' : units.energy_ratings_units;

/** Converts a seasonal efficiency from SEER to the user's rating unit. For stored ranges there is `ratingRange`. */
export function seasonalRating(seer: number, { units }: DisplaySettings): number {
  if (units.energy_ratings_units === 'SCOP') return seer / 3.412;
  return units.energy_ratings_units === 'Energy Stars' ? (getEnergyStars(seer / 3.412) ?? NaN) : seer;
}

export const ratingRange = (stored: string, { units }: DisplaySettings): string | undefined =>
  RANGES.get(stored)?.[units.energy_ratings_units];

/** The condenser temperature difference, °F, that a stored range stands for. */
export const condenserDifference = (stored: string): number | undefined => RANGES.get(stored)?.ctoa;

/** What a refrigeration system shows: the chosen range, or the user's own condenser temperature difference, °F. */
export const rangeOrOwn = <T>(chosen: T, own: T): T => (chosen === 'Custom' ? own : chosen);

/**
 * The seasonal rating of a system with a benchmark: the measured one, or the range that was chosen since. Without a
 * measured power there is none: `chosen` is then the condenser's temperature difference.
 */
export const benchmarkedRating = <T>(measured: T, chosen: T): T | undefined =>
  measured || (RANGES.has(String(chosen)) ? chosen : undefined);

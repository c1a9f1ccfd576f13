/** Degrees. */
export interface Position {
  latitude: number;
  longitude: number;
}

/** A record that may know where it is; typed and imported positions stand as text. */
export interface Placed {
  latitude?: unknown;
  longitude?: unknown;
}

/** The record's position when both its numbers are set; 0 and the empty text are not. */
export function positionOf(record: Placed | null | undefined): Position | undefined {
  if (!record?.latitude || !record.longitude) return undefined;
  return { latitude: Number(record.latitude), longitude: Number(record.longitude) };
}

export const isOnEarth = ({ latitude, longitude }: Placed): boolean =>
  Number.isFinite(latitude) &&
  Number.isFinite(longitude) &&
  Math.abs(Number(latitude)) <= 90 &&
  Math.abs(Number(longitude)) <= 180;

/** km */
const EARTH_RADIUS = 6371;
const KM_PER_MILE = 1.60934;
const radians = (degrees: number): number => (degrees * Math.PI) / 180;

/** The great-circle distance in miles. */
export const milesBetween = (from: Position, to: Position): number => kmBetween(from, to) / KM_PER_MILE;

function kmBetween(from: Position, to: Position): number {
  const half = (a: number, b: number) => Math.sin(radians(a - b) / 2) ** 2;
  const a =
    half(to.latitude, from.latitude) +
    Math.cos(radians(from.latitude)) * Math.cos(radians(to.latitude)) * half(to.longitude, from.longitude);
  return EARTH_RADIUS * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a));
}

/** km from one house to the next. */
const NEARBY = 0.5;

/** Whether a record is farther from here than that. A record without a position never is. */
export function isFar(record: Placed, here: Position, km = NEARBY): boolean {
  const place = positionOf(record);
  return !!place && kmBetween(place, here) > km;
}

/**
 * The keys by their records' distance in miles. A record without a position stands as if it were as many miles away as
 * its place in the list; equal ones keep their order.
 */
export function nearestFirst(
  keys: readonly string[],
  recordOf: (key: string) => Placed | undefined,
  here: Position,
): string[] {
  const distance = (key: string, index: number): number => {
    const position = positionOf(recordOf(key));
    return position && isOnEarth(position) ? milesBetween(here, position) : index;
  };
  return keys
    .map((key, index) => ({ key, miles: distance(key, index) }))
    .sort((a, b) => a.miles - b.miles)
    .map(({ key }) => key);
}

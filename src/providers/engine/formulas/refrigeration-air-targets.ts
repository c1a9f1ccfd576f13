/** The middle and the half width of a range. */
export interface AirTarget {
  target: number;
  limit: number;
}

/** The air that goods need where they are kept: relative humidity in %, dew point and wet bulb in °F. */
export interface RefrigerationAirTargets {
  relativeHumidity: AirTarget;
  dewPoint: AirTarget;
  wetBulb: AirTarget;
}

type Row = readonly [rh: number, rhLimit: number, dew: number, dewLimit: number, wet: number, wetLimit: number];

const BEVERAGES: Row = [67.5, 7.5, 27.25, 2.45, 32.55, 1.05];
const MEAT: Row = [90, 5, 31, 1.2, 32.35, 0.55];

/** By application; freezers have none. */
const ROWS = new Map<unknown, Row>([
  ['Beverage Cooler', BEVERAGES],
  ['Domestic Beer Cooler', [67.5, 7.5, 27.65, 2.35, 32.95, 1.05]],
  ['Premium Lager', [67.5, 7.5, 33.75, 1.85, 40.4, 1.1]],
  ['Quality Ale', [67.5, 7.5, 37.5, 3, 43.1, 1.2]],
  ['Stout', [67.5, 7.5, 44.25, 2.95, 49.35, 1.35]],
  ['Product Cooler', BEVERAGES],
  ['Wine Cooler', [65, 10, 42.2, 4, 48, 1.8]],
  ['Floral Cooler', [95, 5, 35.5, 1.2, 36.3, 0.4]],
  ['Smoked Meat Cooler', MEAT],
  ['Meat Reach Thru', MEAT],
  ['Service Deli', MEAT],
  ['Seafood', MEAT],
  ['Multi-deck Fresh Meat', [90, 5, 24.7, 1.2, 26.1, 0.5]],
]);

/** The targets of an application by its exact name; none for a freezer, an unknown name or no application. */
export function refrigerationAirTargets(application: unknown): RefrigerationAirTargets | undefined {
  const row = ROWS.get(application);
  if (!row) return undefined;
  const [rh, rhLimit, dew, dewLimit, wet, wetLimit] = row;
  return {
    relativeHumidity: { target: rh, limit: rhLimit },
    dewPoint: { target: dew, limit: dewLimit },
    wetBulb: { target: wet, limit: wetLimit },
  };
}

/*
 * Holds a fixed table of refrigerated uses and derives from it what the pickers need: plain
 * records, list rows with icons, and the targets that a choice sets. The table is expanded once,
 * when the module loads, into the list of records and a map from name to icon key. The name ties
 * everything together: it goes into the targets as the application, and later lookups find the row
 * again by exact match, so a renamed row no longer matches names stored before.
 */
import { apps, beer, boat, iceCream, restaurant, rose, snow, wine } from 'ionicons/icons';
import type { ListedChoice } from '../../../components/rows/choice-list';
import type { DisplayKind } from '../../../providers/engine/units/prettify-data';
import type { EquipmentRecord } from '../../../providers/global-vars/records';

/** What a refrigerated space is for. Records and favourites keep it in this form. */
export interface RefrigerationApplication {
  name: string;
  /** Of the air inside, °F; some classes leave it to the user. */
  box_temp?: number;
  /** How far the evaporator should be below that air, °F. */
  dtd?: number;
  /** The humidity that the goods need, as text. */
  rh?: string;
}

export const isApplication = (value: unknown): value is RefrigerationApplication =>
  typeof value === 'object' && value !== null && 'name' in value && typeof value.name === 'string';

const BEVERAGES = '60%-75% RH';
const MEAT = '85%-95% RH';

type Row = readonly [icon: string, name: string, dtd: number, box_temp?: number, rh?: string];
/**
 * Temperatures are in °F. Names must be unique, because the lookup by name takes the first match
 * while the icon map keeps the last.
 */
const ROWS: readonly Row[] = [
  ['snow', 'Beverage Cooler', 15, 36.5, BEVERAGES],
  ['beer', 'Domestic Beer Cooler', 15, 37, BEVERAGES],
  ['beer', 'Premium Lager', 15, 45, BEVERAGES],
  ['beer', 'Quality Ale', 15, 48, BEVERAGES],
  ['beer', 'Stout', 15, 55, BEVERAGES],
  ['wine', 'Wine Cooler', 15, 54, '55%-75% RH'],
  ['rose', 'Floral Cooler', 15, 37, '90%+ RH'],
  ['snow', 'Product Cooler', 15, 36.5, BEVERAGES],
  ['restaurant', 'Smoked Meat Cooler', 15, 33.5, MEAT],
  ['restaurant', 'Meat Reach Thru', 15, 33.5, MEAT],
  ['snow', 'Service Deli', 15, 33.5, MEAT],
  ['boat', 'Seafood', 15, 33.5, MEAT],
  ['apps', 'Multi-deck Fresh Meat', 15, 27, MEAT],
  ['snow', 'Glass Door Freezer', 10, -5],
  ['snow', 'Walk-in Freezer', 10, -5],
  ['ice-cream', 'Ice Cream Freezer', 10, -25],
  ['snow', 'Frozen Food Open Type', 10, -25],
  ['snow', 'Refrigeration Class 1', 8],
  ['snow', 'Refrigeration Class 2', 12.5],
  ['snow', 'Refrigeration Class 3', 14],
  ['snow', 'Refrigeration Class 4', 19.5],
  ['snow', 'Refrigeration Class 5', 10],
];

/**
 * Absent values leave their key out altogether, since spreading undefined's false adds nothing:
 * "Refrigeration Class 1" becomes just its name and a dtd of 8.
 */
export const APPLICATIONS: readonly RefrigerationApplication[] = ROWS.map(([, name, dtd, box_temp, rh]) => ({
  name,
  ...(box_temp !== undefined && { box_temp }),
  dtd,
  ...(rh !== undefined && { rh }),
}));
/**
 * These keys must equal the icon texts of the table, hence the quoted "ice-cream" for the iceCream
 * import.
 */
export const APPLICATION_ICONS = { apps, beer, boat, 'ice-cream': iceCream, restaurant, rose, snow, wine };
const ICONS = new Map(ROWS.map(([icon, name]) => [name, icon]));
export const applicationIcon = (name = ''): string => ICONS.get(name) ?? '';

/**
 * An unknown name yields a record with an empty name and no dtd, so callers need no null check.
 */
export const getApplication = (name: string): RefrigerationApplication =>
  APPLICATIONS.find((application) => application.name === name) ?? { name: '' };

/** What the engine needs to know of an application, under the names that it has among the targets. */
export const applicationTargets = (name: string): NonNullable<EquipmentRecord['targets']> => {
  const application = getApplication(name);
  // The null matters when these targets are spread over older ones: going from "Stout" to
  // "Refrigeration Class 1" replaces 55 with null instead of keeping it.
  return {
    application: application.name,
    temperature_difference_evaporator: application.dtd,
    box_temperature: application.box_temp || null,
  };
};

interface Units {
  temperature: string;
  prettifyData(value: unknown, kind: DisplayKind): string;
}

export function applicationRow({ name, box_temp, dtd, rh }: RefrigerationApplication, units: Units): ListedChoice {
  const box = box_temp ? `${units.prettifyData(box_temp, 'temperature1')}°${units.temperature}` : 'Custom';
  // A difference on the Celsius scale is written in kelvins, without a degree sign.
  const difference = units.prettifyData(dtd, 'temperature_differential1') + (units.temperature === 'C' ? ' K' : '°F');
  return {
    value: name,
    text: rh ? `${name} (${rh})` : name,
    line: `Case Temp: ${box} - DTD: ${difference}`,
    icon: ICONS.get(name),
  };
}

/*
 * Lays out the foot of the report page: the customer at the left, the equipment beside it and the
 * disclaimer below. The functions return marks for the caller and draw nothing themselves. Both
 * blocks start at the same height and carry a running y downwards past what they have placed, so
 * absent details leave no gaps. Long values are fitted to the width of their column.
 */
import { isSet, type Loose } from '../../engine/formulas/presence';
import { hasIndoorUnit } from '../../engine/state/system-type';
import { fixedDecimals } from '../../engine/units/number-text';
import { lineHeight, lines, text, type Mark, type TextType } from '../paper/drawing';
import { fitLines, fitText, wrap, type Typeface } from '../paper/typeface';
import {
  customerName,
  customerOf,
  type ReportedEquipment,
  type ReportedSite,
  type TestRecords,
  type Unit,
} from '../report-records';

/**
 * A larger y lies further down the page, in inches like the x positions below.
 */
const TOP = 8.025;
const HEADING: TextType = { size: 12, style: 'bold' };
const CUSTOMER_AT = 0.25;
const EQUIPMENT_AT = 3;

/** City, state and zip in one line, which needs the city and the zip: many countries have no states. */
export const cityLine = ({ city, state, zip }: NonNullable<ReportedSite['location']>): string =>
  city && zip ? `${String(city)}, ${state ? `${String(state)} ` : ''}${String(zip)}` : '';

export function customerBlock(face: Typeface, records: Pick<TestRecords, 'project' | 'site'>): Mark[] {
  const customer = customerOf(records);
  const { location = {} } = records.site ?? {};
  const { first_name: first, last_name: last } = customer;
  // First and last name count only together; with either missing, customerName decides.
  const name = first && last ? `${String(first)} ${String(last)}` : customerName(customer);
  const others = [location.address, location.address2, cityLine(location), customer.email, customer.phone];
  const marks: Mark[] = [text(CUSTOMER_AT, TOP, 'Customer', HEADING)];
  let y = TOP;
  // Empty words are skipped before y moves, so the next line closes up. y ends on the last printed
  // line: a name on one line stands at 8.275 and the next detail at 8.475, while a wrapped name
  // pushes it down by its extra lines.
  const add = (words: Loose, below: number): void => {
    if (!words) return;
    y += below;
    const [shown, type] = fitLines(face, String(words), { size: 10 }, 2.4);
    marks.push(...lines(CUSTOMER_AT, y, shown, type));
    y += (shown.length - 1) * lineHeight(type.size);
  };
  add(name, 0.25);
  for (const line of others) add(line, 0.2);
  return marks;
}

/**
 * Only pairs with a value are kept, so a unit without any gives an empty list and its whole group
 * is left out.
 */
const nameplate = (equipment: ReportedEquipment, unit: Unit): [string, string][] =>
  [
    ['Make:', equipment[`${unit}_make`]],
    ['Model:', equipment[`${unit}_model`]],
    ['Serial:', equipment[`${unit}_serial`]],
  ].flatMap(([label, value]) => (value ? [[String(label), String(value)]] : []));

const SMALL: TextType = { size: 8 };
const SMALL_HEADING: TextType = { size: 8, style: 'bold' };
const LARGE: TextType = { size: 10 };

export function equipmentBlock(face: Typeface, equipment: ReportedEquipment = {}): Mark[] {
  const x = EQUIPMENT_AT;
  const marks: Mark[] = [fitText(face, x, TOP, String(equipment.name || 'Equipment'), HEADING, 2.85)];
  let y = TOP + 0.2;
  /** A heading with labelled lines below it. */
  const group = (heading: string, entries: readonly [string, string][], valueAt: number, limit: number): void => {
    marks.push(text(x, y, heading, SMALL_HEADING));
    for (const [label, value] of entries) {
      y += 0.15;
      marks.push(text(x, y, label, SMALL), fitText(face, valueAt, y, value, SMALL, limit));
    }
    // Leaves y at the next heading: two entries under a heading at 8.225 stand at 8.375 and 8.525,
    // and the next heading at 8.725.
    y += 0.2;
  };

  const { system_barcode: barcode, latitude, longitude, system_type: type } = equipment;
  const identity: [string, string][] = [];
  if (barcode) identity.push(['Barcode:', String(barcode)]);
  if (isSet(latitude) && isSet(longitude))
    identity.push(['Coords:', [latitude, longitude].map((degrees) => fixedDecimals(Number(degrees), 4)).join(', ')]);
  if (identity.length) group('ID', identity, 3.52, 1.81);

  // A system with an indoor unit lists up to three nameplates in small type and ends here; others
  // go on to a single one in large type.
  if (hasIndoorUnit(type)) {
    for (const [name, unit] of [
      ['Condenser', 'condenser'],
      ['Air Handler', 'ah'],
      ['Evaporator', 'evaporator'],
    ] as const) {
      const entries = nameplate(equipment, unit);
      if (entries.length) group(name, entries, 3.38, 1.95);
    }
    return marks;
  }
  y += 0.05;
  for (const [label, value] of nameplate(equipment, type === 'Heat Only' ? 'ah' : 'condenser')) {
    marks.push(text(x, y, label, LARGE));
    if (label === 'Make:') marks.push(fitText(face, 3.45, y, value, LARGE, 1.95));
    else {
      const [shown, small] = fitLines(face, value, LARGE, 2.4);
      // Unlike the make, these values start 0.2 below their label, where they have more width.
      // Further wrapped lines push y down by the height of the type that fitLines gave back.
      marks.push(...lines(x, (y += 0.2), shown, small));
      y += (shown.length - 1) * lineHeight(small.size);
    }
    y += 0.25;
  }
  return marks;
}

const DISCLAIMER =
  'Disclaimer: This report was prepared by your service technician who is solely responsible for its content.  This report is provided “as-is” excluding all warranties expressed or implied including without limitation the warranty of merchantability.'.toUpperCase();
const FINE_PRINT: TextType = { size: 6.5, style: 'bolditalic' };

/** High enough for printers that leave the last quarter inch white. */
export const disclaimer = (face: Typeface): Mark[] =>
  lines(CUSTOMER_AT, 10.6, wrap(face, DISCLAIMER, FINE_PRINT, 8), FINE_PRINT);

/*
 * Builds the receipt lines that say what was tested: the title with circuit, time, place and
 * notes, then the customer, then the system with its machines. Each exported function takes the
 * same test records and returns its block with a blank line at the end, so that blocks can be put
 * one after another. Single values pass through `given` together with their label.
 */
import { writeDate } from '../../global-vars/dates';
import { isSet, type Loose } from '../../engine/formulas/presence';
import { hasIndoorUnit } from '../../engine/state/system-type';
import { fixedDecimals } from '../../engine/units/number-text';
import {
  customerName,
  customerOf,
  notesOf,
  type ReportedEquipment,
  type TestRecords,
  type Unit,
} from '../report-records';
import { GAS_FURNACE_TEST } from '../report-template';
import { cityLine } from '../system-test/blocks';
import { given, header, NEW_LINE, type ReceiptLine } from './receipt-line';

/**
 * Half a pair of coordinates is no place, so both must be set or the text is empty. The caller
 * chooses how degrees are written.
 */
const place = (latitude: Loose, longitude: Loose, show: (degrees: Loose) => string): string =>
  isSet(latitude) && isSet(longitude) ? `${show(latitude)}, ${show(longitude)}` : '';

/** The tested circuit. The first one has no number in the test, and may be the system's only one. */
function circuitOf({ test, equipment, project }: TestRecords): Loose {
  // Where a project tests one circuit after the other, its system's own record may not say that there are several.
  const hasSeveral = isSet(equipment?.multi_circuit) || isSet(project.multi_circuit_mode);
  // A circuit named by the test wins. Otherwise the answer is 1 if the system or the project is
  // marked as having several, and false for a single circuit or a gas furnace test.
  return test.data?.tested_circuit || (hasSeveral && test.specialTestType !== GAS_FURNACE_TEST && 1);
}

/** What was tested, when and where. */
export function headingLines(records: TestRecords): ReceiptLine[] {
  // `site` may be absent; the empty default lets the coordinates come out as an empty text instead
  // of failing.
  const { test, site = {}, project } = records;
  const { specialTestType: type, timestamp_created: created } = test;
  const notes = notesOf({ test, project });
  return [
    header(`Title: ${type === GAS_FURNACE_TEST ? 'Gas Furnace Report' : 'A/C System Overview Report'}`),
    ...given('Circuit:', circuitOf(records)),
    ...given('Timestamp:', created && writeDate(new Date(created))),
    ...given('Coordinates:', place(site.latitude, site.longitude, String)),
    NEW_LINE,
    ...(notes ? [...given('Notes:', notes), NEW_LINE] : []),
  ];
}

/**
 * A test without a site or location still gets its customer block, and the header stands even if
 * no text is known.
 */
export function customerLines(records: TestRecords): ReceiptLine[] {
  const customer = customerOf(records);
  const { location = {} } = records.site ?? {};
  const texts = [
    customerName(customer),
    location.address,
    location.address2,
    cityLine(location),
    customer.email,
    customer.phone,
  ];
  return [header('Customer:'), ...texts.flatMap((text) => given('', text)), NEW_LINE];
}

/**
 * `name` is the start of the field names: "ah" reads `ah_make`, `ah_model` and `ah_serial`. The
 * heading is a line of its own that does not depend on these values.
 */
const unit = (equipment: ReportedEquipment, heading: string, name: Unit): ReceiptLine[] => [
  { label: heading, value: '' },
  ...given('Make:', equipment[`${name}_make`]),
  ...given('Model:', equipment[`${name}_model`]),
  ...given('S/N:', equipment[`${name}_serial`]),
  NEW_LINE,
];

/**
 * Without equipment not even the header is returned.
 */
export function systemLines({ equipment }: TestRecords): ReceiptLine[] {
  if (!equipment) return [];
  const { system_type: type, latitude, longitude } = equipment;
  // Pairs each printed heading with the start of the field names to read. Without an indoor unit
  // there is one machine: "Heat Only" reads the "ah" fields, any other type the "condenser"
  // fields.
  const machines: [string, Unit][] = hasIndoorUnit(type)
    ? [
        ['Condenser:', 'condenser'],
        ['Air Handler:', 'ah'],
        ['Evaporator:', 'evaporator'],
      ]
    : [type === 'Heat Only' ? ['Evaporator:', 'ah'] : ['Package System:', 'condenser']];
  return [
    header('System ID:'),
    ...given('Barcode:', equipment.system_barcode),
    ...given(
      'Coords:',
      place(latitude, longitude, (degrees) => fixedDecimals(Number(degrees), 4)),
    ),
    ...machines.flatMap(([heading, name]) => unit(equipment, heading, name)),
  ];
}

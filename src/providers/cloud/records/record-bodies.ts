import type { ProjectSubmission } from '../../engine/programs/submission';
import { withoutPictures } from '../../global-vars/copies';
import { readDate } from '../../global-vars/dates';
import { NAMELESS, type CloudId } from '../../global-vars/fields/cloud';
import {
  isRecord,
  NAMEPLATES,
  type CustomerRecord,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteLocation,
  type SiteRecord,
} from '../../global-vars/records';
import { cloudCodeOf } from '../../global-vars/project-types';
import { areSame, marksOf } from '../../global-vars/storing/marks';
import { noteColumns } from './columns';

/** Each record goes up whole, as JSON text, beside the few columns that the cloud searches. */

const READY = 3;
const SYSTEM_TEST = 1;

/** In the cloud's columns 0, false and the empty text are nothing. */
const orNull = <T>(value: T): T | null => value || null;

const isKnown = (value: unknown): boolean => value !== undefined && value !== null;

/**
 * The columns of a record. `isNew`: the cloud has no such record yet. If it has one, fields that this phone never knew
 * are left out, and only what was emptied here is sent as empty.
 */
const columnOf =
  (isNew: boolean) =>
  (value: unknown, empty: unknown = null): unknown =>
    value || (isNew || isKnown(value) ? empty : undefined);
type Column = ReturnType<typeof columnOf>;

/** An address goes whole, or not at all. */
const addressOf = (isNew: boolean, [line1, line2, city, state, postal_code]: unknown[]) =>
  isNew || [line1, line2, city, state, postal_code].some(isKnown)
    ? {
        line1: orNull(line1),
        line2: orNull(line2),
        city: orNull(city),
        state: orNull(state),
        postal_code: orNull(postal_code),
      }
    : undefined;

const shippingAddress = (isNew: boolean, { address, address2, city, state, zip }: SiteLocation = {}) =>
  addressOf(isNew, [address, address2, city, state, zip]);

const position = (column: Column, { latitude, longitude }: { latitude?: number; longitude?: number }) => ({
  location_source: 'Device GPS',
  lat: column(latitude, '0'),
  lng: column(longitude, '0'),
});

const digits = (phone: string | undefined) => phone && String(phone).replace(/\D/g, '');

export const customerBody = (customer: CustomerRecord, location?: SiteLocation) => (isNew: boolean) => {
  const column = columnOf(isNew);
  return {
    s_first_name: column(customer.first_name, NAMELESS.s_first_name),
    s_last_name: column(customer.last_name, NAMELESS.s_last_name),
    s_phone_number: column(digits(customer.phone), NAMELESS.s_phone_number),
    s_contact: column(undefined),
    email: column(customer.email),
    billing_address: addressOf(
      isNew,
      (['address', 'address2', 'city', 'state', 'zip'] as const).map((part) => customer[`billing_${part}`]),
    ),
    shipping_address: shippingAddress(isNew, location),
    o_json: JSON.stringify(noteColumns('customers', customer)),
  };
};

/** Whether this is the customer's own address, as far as the cloud says: he may have other sites, too. */
export function livesAt(customer: unknown, site: unknown): boolean {
  if (!isRecord(customer) || !isRecord(site)) return false;
  const { shipping_address: own } = customer;
  return own === undefined || areSame(marksOf(own), marksOf(site['address']));
}

export const siteBody = (site: SiteRecord, customer: CloudId) => (isNew: boolean) => {
  const column = columnOf(isNew);
  return {
    zv_customer_id: customer,
    s_site_name: column(site.site_name),
    s_contact: column(undefined),
    ...position(column, site),
    address: shippingAddress(isNew, site.location),
    o_json: JSON.stringify(noteColumns('sites', site)),
  };
};

/** Make, model and serial number of each machine. */
const nameplates = (column: Column, equipment: EquipmentRecord) =>
  Object.fromEntries(NAMEPLATES.map((field) => [`s_${field}`, column(equipment[field])]));

export const equipmentBody = (equipment: EquipmentRecord) => (isNew: boolean) => {
  const column = columnOf(isNew);
  return {
    s_equipment_name: column(equipment.name),
    ...nameplates(column, equipment),
    ...position(column, equipment),
    o_json: JSON.stringify(noteColumns('equipment', equipment), withoutPictures),
    ...(equipment.dozidaduzede_id && { s_zevar_predict_serial: equipment.dozidaduzede_id }),
  };
};

/** A system of which only the place is known. */
export const emptyEquipmentBody = (latitude?: number | null, longitude?: number | null) => ({
  s_equipment_name: null,
  ...nameplates(columnOf(true), {}),
  location_source: 'Device GPS',
  lat: orNull(latitude),
  lng: orNull(longitude),
});

/** When the job was made, which no later sync changes. */
const dayOf = ({ created_timestamp_iso, created_timestamp }: ProjectRecord): string =>
  created_timestamp_iso || (readDate(created_timestamp) ?? new Date()).toISOString();

export const projectBody = (
  project: ProjectRecord,
  owners: { site: CloudId; equipment: CloudId },
  mode: string,
  report?: ProjectSubmission,
  column = columnOf(!project.cloud_id),
) => ({
  n_project_type: cloudCodeOf(project.specialProjectType),
  zv_site_id: owners.site,
  zv_equipment_id: owners.equipment,
  dt_job: dayOf(project),
  s_mode: mode,
  s_project_type: project.specialProjectType,
  s_project_name: column(project.name),
  s_job_number: column(project.job_number),
  s_notes: column(project.notes),
  n_status: READY,
  o_json: JSON.stringify(noteColumns('projects', project)),
  ...(report && { n_report_type: SYSTEM_TEST, o_report_data: report }),
});

/**
 * Names each test in its own state, as opening it does. Done before it is sent, or a test that was only opened would
 * count as changed.
 */
export function nameTests({ tests = [] }: ProjectRecord): void {
  for (const { testInfo, test_id, test_name, timestamp_created, type } of tests)
    if (isRecord(testInfo)) Object.assign(testInfo, { test_id, test_name, timestamp_created, type });
}

export const testsBody = (project: ProjectRecord) => ({
  s_type: 'Standard Tests',
  o_json: JSON.stringify(project.tests ?? []),
});

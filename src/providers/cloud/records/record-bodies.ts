import type { ProjectSubmission } from '../../engine/programs/submission';
import type { CloudId } from '../../global-vars/fields/cloud';
import {
  NAMEPLATES,
  type CustomerRecord,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteLocation,
  type SiteRecord,
} from '../../global-vars/records';
import { cloudCodeOf } from '../../global-vars/project-types';

/** Each record goes up whole, as JSON text, beside the few columns that the cloud searches. */

const READY = 3;
const SYSTEM_TEST = 1;

/** In the cloud's columns 0, false and the empty text are nothing. */
const orNull = <T>(value: T): T | null => value || null;

const shippingAddress = ({ address, address2, city, state, zip }: SiteLocation = {}) => ({
  line1: orNull(address),
  line2: orNull(address2),
  city: orNull(city),
  state: orNull(state),
  postal_code: orNull(zip),
});

const position = ({ latitude, longitude }: { latitude?: number; longitude?: number }) => ({
  location_source: 'Device GPS',
  lat: latitude || '0',
  lng: longitude || '0',
});

export const customerBody = (customer: CustomerRecord, location?: SiteLocation) => ({
  s_first_name: customer.first_name || 'First Name',
  s_last_name: customer.last_name || 'Last Name',
  s_phone_number: String(customer.phone ?? '').replace(/\D/g, '') || '0',
  s_contact: null,
  email: orNull(customer.email),
  billing_address: {
    line1: orNull(customer.billing_address),
    line2: orNull(customer.billing_address2),
    city: orNull(customer.billing_city),
    state: orNull(customer.billing_state),
    postal_code: orNull(customer.billing_zip),
  },
  shipping_address: shippingAddress(location),
  o_json: JSON.stringify(customer),
});

export const siteBody = (site: SiteRecord, customer: CloudId) => ({
  zv_customer_id: customer,
  s_site_name: orNull(site.site_name),
  s_contact: null,
  ...position(site),
  address: shippingAddress(site.location),
  o_json: JSON.stringify(site),
});

/** Make, model and serial number of each machine. */
const nameplates = (equipment: EquipmentRecord) =>
  Object.fromEntries(NAMEPLATES.map((field) => [`s_${field}`, orNull(equipment[field])]));

export const equipmentBody = (equipment: EquipmentRecord) => ({
  s_equipment_name: orNull(equipment.name),
  ...nameplates(equipment),
  ...position(equipment),
  // The copies that a report has left in its photos stay here: each photo goes up once, as a file.
  o_json: JSON.stringify(equipment, (key, value: unknown) => (key === 'base64' ? undefined : value)),
  ...(equipment.dozidaduzede_id && { s_zevar_predict_serial: equipment.dozidaduzede_id }),
});

/** A system of which only the place is known. */
export const emptyEquipmentBody = (latitude?: number | null, longitude?: number | null) => ({
  s_equipment_name: null,
  ...nameplates({}),
  location_source: 'Device GPS',
  lat: orNull(latitude),
  lng: orNull(longitude),
});

export const projectBody = (
  project: ProjectRecord,
  owners: { site: CloudId; equipment: CloudId },
  mode: string,
  report?: ProjectSubmission,
) => ({
  n_project_type: cloudCodeOf(project.specialProjectType),
  zv_site_id: owners.site,
  zv_equipment_id: owners.equipment,
  dt_job: project.created_timestamp_iso || new Date().toISOString(),
  s_mode: mode,
  s_project_type: project.specialProjectType,
  s_project_name: orNull(project.name),
  s_job_number: orNull(project.job_number),
  s_notes: orNull(project.notes),
  n_status: READY,
  o_json: JSON.stringify(project),
  ...(report && { n_report_type: SYSTEM_TEST, o_report_data: report }),
});

export const testsBody = (project: ProjectRecord) => ({
  s_type: 'Standard Tests',
  o_json: JSON.stringify(project.tests ?? []),
});

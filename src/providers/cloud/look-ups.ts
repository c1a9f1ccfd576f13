import type { CloudId } from '../global-vars/fields/cloud';
import type { NAMEPLATES } from '../global-vars/records';

export interface CloudAddress {
  line1?: string | null;
  line2?: string | null;
  city?: string | null;
  state?: string | null;
  postal_code?: string | null;
  country_code?: string | null;
  lat?: number | string | null;
  lng?: number | string | null;
}

interface CloudRow {
  id: CloudId;
  /** The app's own record as JSON text. */
  o_json?: string | null;
  lat?: number | string | null;
  lng?: number | string | null;
  /** km from the searched position; only in the answer to a search. */
  d_km_dist?: number | null;
}

export interface CloudSiteRow extends CloudRow {
  s_site_name?: string | null;
  address?: CloudAddress | null;
  zv_customer_id?: CloudId | null;
  zv_customer?: CloudCustomerRow | null;
}

export interface CloudCustomerRow {
  id?: CloudId;
  o_json?: string | null;
  s_first_name?: string | null;
  s_last_name?: string | null;
  s_phone_number?: string | null;
  email?: string | null;
  billing_address?: CloudAddress | null;
}

/** Make, model and serial number of each machine. */
type NameplateColumns = { [K in (typeof NAMEPLATES)[number] as `s_${K}`]?: string | null };

export interface CloudEquipmentRow extends CloudRow, NameplateColumns {
  s_equipment_name?: string | null;
  s_zevar_predict_serial?: string | null;
  zv_site_id?: CloudId | null;
  zv_company_id?: CloudId | null;
  images?: CloudImage[];
  zv_site?: CloudSiteRow | null;
}

export interface CloudImage {
  id: number;
  /** The photo's tag. */
  s_label?: string | null;
  s_expiring_signed_uri?: string | null;
}

/** A job of the job-management service. */
export interface JobRow {
  id: CloudId;
  s_desc?: string | null;
  d_km_dist?: number | null;
}

/** The cloud project made from such a job. */
export interface ThirdPartyJob {
  id: CloudId;
  /** As a phone has last written it. */
  o_json?: string | null;
  s_desc?: string | null;
  s_notes?: string | null;
  s_job_number?: string | null;
  service_titan_job_id?: CloudId | null;
  zv_site_id?: CloudId | null;
  zv_site?: (CloudSiteRow & { service_titan_location_id?: CloudId | null }) | null;
  zv_equipment_id?: CloudId | null;
  zv_equipment?: (Partial<CloudEquipmentRow> & { id?: CloudId }) | null;
}

/** What a list is asked for: a place, else a page, else its beginning. A coordinate of 0 counts as none. */
export function listQuery(latitude?: number | null, longitude?: number | null, page?: number | null): string {
  if (latitude && longitude) return `/search?lat=${latitude}&&lng=${longitude}`;
  return page ? `?page=${page}` : '';
}

import { NAMELESS } from '../../global-vars/fields/cloud';
import { NAMEPLATES, type CustomerRecord, type EquipmentRecord, type SiteRecord } from '../../global-vars/records';
import { mended } from '../../global-vars/storing/kinds';
import { marksOf, type Marks } from '../../global-vars/storing/marks';
import type { MapName } from '../../global-vars/storing/stored-records';
import { parseRecord } from './job-document';
import { withColumns, type CloudKind } from './columns';
import type { CloudAddress, CloudCustomerRow, CloudEquipmentRow, CloudSiteRow } from '../look-ups';

const isNothing = (value: unknown): boolean => value === undefined || value === null || value === '';

/** The record, with what it lacks taken from the columns. */
function fillFrom<T extends object>(columns: Partial<T>, record: T): T {
  const missing = Object.entries(columns).filter(
    ([field, value]) => !isNothing(value) && isNothing(record[field as keyof T]),
  );
  return { ...record, ...Object.fromEntries(missing) };
}

/** Undefined when nothing is in it. */
const filled = <T extends object>(record: T): T | undefined => (Object.keys(record).length ? record : undefined);

/** A place at 0° is one that nobody has set. */
const degrees = (value: number | string | null | undefined): number | undefined => Number(value) || undefined;

const unless = (placeholder: string, text: string | null | undefined): string | undefined =>
  text && text !== placeholder ? text : undefined;

const placeOf = ({ lat, lng }: { lat?: number | string | null; lng?: number | string | null }) => ({
  latitude: degrees(lat),
  longitude: degrees(lng),
});

const locationOf = (address: CloudAddress | null | undefined) => ({
  address: address?.line1 ?? undefined,
  address2: address?.line2 ?? undefined,
  city: address?.city ?? undefined,
  state: address?.state ?? undefined,
  zip: address?.postal_code ?? undefined,
  country: address?.country_code ?? undefined,
});

/** The row's record, with what the office has corrected in the columns alone, where that can be told. */
function corrected(kind: CloudKind, row: { o_json?: string | null }, known?: Marks): Record<string, unknown> {
  const written = parseRecord(row.o_json) ?? {};
  return written['columns_written'] || known ? withColumns(kind, { ...row }, written, known).record : written;
}

/** The record as an app or the office has written it. A field of a kind that nobody expects would stop pages and dials. */
const ownRecord = (map: MapName, row: { o_json?: string | null }): Record<string, unknown> =>
  mended(map, corrected(map, row));

/** A customer as the company has him. `known`: as a site's record repeats him. */
export function customerOfRow(row: CloudCustomerRow, known?: Marks): CustomerRecord {
  const { id, billing_address: billing } = row;
  const columns = {
    first_name: unless(NAMELESS.s_first_name, row.s_first_name),
    last_name: unless(NAMELESS.s_last_name, row.s_last_name),
    phone: unless(NAMELESS.s_phone_number, row.s_phone_number),
    email: row.email ?? undefined,
    ...Object.fromEntries(Object.entries(locationOf(billing)).map(([field, value]) => [`billing_${field}`, value])),
  };
  return fillFrom<CustomerRecord>(columns, { ...corrected('customers', row, known), ...(id && { cloud_id: id }) });
}

export type ChosenSite = SiteRecord & Pick<CloudSiteRow, 'lat' | 'lng'>;

/** A site as the company has it, with its customer. What neither its own record nor the columns say stays unset. */
export function siteOfRow(row: CloudSiteRow): ChosenSite {
  const own: SiteRecord = ownRecord('sites', row);
  const owner = customerOfRow({ id: row.zv_customer_id ?? undefined, ...row.zv_customer }, marksOf(own.customer));
  // The company may have given the site to another customer since.
  const isSame = !own.customer?.cloud_id || !owner.cloud_id || String(own.customer.cloud_id) === String(owner.cloud_id);
  return fillFrom<ChosenSite>(
    { site_name: row.s_site_name ?? undefined, ...placeOf(row) },
    {
      ...own,
      cloud_id: row.id,
      // The site belongs to the company whose cloud it comes from, whatever its record says.
      company_id: undefined,
      lat: row.lat,
      lng: row.lng,
      location: filled(fillFrom(locationOf(row.address), own.location ?? {})),
      // The customer's own row counts more than the site's copy.
      customer: filled(isSame ? { ...own.customer, ...owner } : owner),
    },
  );
}

/** A system as the company has it. */
export function systemOfRow(row: CloudEquipmentRow): EquipmentRecord {
  const nameplates = NAMEPLATES.map((field) => [field, row[`s_${field}`]]);
  return fillFrom<EquipmentRecord>(
    {
      name: row.s_equipment_name ?? undefined,
      ...Object.fromEntries(nameplates),
      dozidaduzede_id: row.s_zevar_predict_serial,
      company_id: row.zv_company_id,
      ...placeOf(row),
    },
    { ...ownRecord('equipment', row), cloud_id: row.id },
  );
}

import { copyOfSystem, jsonCopy } from '../../engine/records/copies';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { NewRecords } from '../../global-vars/new-records';
import { mended } from '../../global-vars/storing/kinds';
import { areSame, marksOf, type Marks } from '../../global-vars/storing/marks';
import {
  benchmarkOf,
  isRecord,
  STAGING,
  TEMP,
  type CustomerRecord,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteRecord,
} from '../../global-vars/records';

/** What was chosen from the cloud for a new project: its records are copied. */
export interface CloudSelection {
  project?: ProjectRecord;
  site?: SiteRecord;
  customer?: CustomerRecord;
  equipment?: EquipmentRecord;
  /** The cloud has just made the system, and knows nothing of it but its number. */
  isNewSystem?: boolean;
  /** The cloud project that a job of the job-management service has become. */
  third_party?: object;
}

type Vars = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'checkForValue' | 'recordKeeper'>;

/** A copy that nobody touches is not sent. */
const noteCloudHas = (vars: Vars, map: 'sites' | 'equipment', key: string): void =>
  vars.recordKeeper.records.noteInCloud(vars, map, key, marksOf(vars[map][key]));

/**
 * The site has a place of its own, unless the phone knows it from an earlier visit: the older of two copies would undo in
 * the cloud what is changed in the other. What the phone has not sent yet is newer than the cloud's: true then.
 */
function takeSite(vars: Vars, records: NewRecords, site: SiteRecord, customer: CustomerRecord): boolean {
  const { sites, recordKeeper } = vars;
  const { siteKey: own = '' } = records.project;
  const known =
    site.cloud_id &&
    recordKeeper.records
      .find(vars, 'sites', 'cloud_id', site.cloud_id)
      .find((key) => ![own, STAGING, TEMP].includes(key));
  const key = known || own;
  if (known) {
    delete sites[own];
    records.project.siteKey = known;
  }
  const take = () => (sites[key] = { ...jsonCopy(site), customer });
  const isNewer = !!known && !areSame(marksOf(sites[known]) ?? {}, recordKeeper.records.inCloud(vars, 'sites', known));
  if (!known) take();
  else if (!isNewer) recordKeeper.records.changeQuietly(vars, 'sites', known, take);
  if (!known && site.cloud_id) noteCloudHas(vars, 'sites', key);
  records.site = sites[key];
  return isNewer;
}

/** Puts the chosen records in the place of the new ones. */
export function takeSelection(
  vars: Vars,
  records: NewRecords,
  selection: CloudSelection | undefined,
  customer: CustomerRecord,
): void {
  const { equipmentKey = '' } = records.project;
  if (selection?.equipment) {
    const equipment = copyOfSystem(selection.equipment);
    // The system ran well then: it is measured by that.
    const benchmark = benchmarkOf(equipment)?.benchmark;
    if (benchmark) equipment.targets = jsonCopy(benchmark.targets);
    records.equipment = vars.equipment[equipmentKey] = equipment;
    if (equipment.cloud_id && !selection.isNewSystem) noteCloudHas(vars, 'equipment', equipmentKey);
  }
  const chosen = selection?.customer ? jsonCopy(selection.customer) : customer;
  const isNewer = !!selection?.site && takeSite(vars, records, selection.site, chosen);
  if (!selection?.site) records.site.customer = chosen;
  records.site.location ??= {};
  const { third_party } = selection ?? {};
  if (!third_party) return;
  const { records: stored } = vars.recordKeeper;
  const { siteKey = '' } = records.project;
  stored.noteInCloud(vars, 'projects', records.key, goOnWith(records, vars.checkForValue(third_party, 'o_json')));
  stored.changeQuietly(vars, 'sites', siteKey, () =>
    stored.changeQuietly(vars, 'equipment', equipmentKey, () => takeJob(vars, records, third_party, isNewer)),
  );
}

const number = (value: unknown): number | undefined =>
  value === null || value === '' || !Number.isFinite(Number(value)) ? undefined : Number(value);

const isSaid = (value: unknown): boolean => value !== undefined && value !== '';

const ADDRESS = {
  address: 'line1',
  address2: 'line2',
  city: 'city',
  state: 'state',
  zip: 'postal_code',
  country: 'country_code',
};

/** What each phone has for itself of a project. */
const OWN = ['siteKey', 'equipmentKey', 'cloud_id', 'record_key', 'synced', 'synced_at', 'completed', 'submitted'];

/**
 * A job that has been begun goes on: its project in the cloud has the tests of the day before, or of another phone. They
 * count as sent, and so do the answers to the same program's questions.
 */
function goOnWith({ project }: NewRecords, written: unknown): Marks | undefined {
  let begun: ProjectRecord;
  try {
    const record: unknown = jsonCopy(JSON.parse(String(written)) as unknown);
    if (!isRecord(record)) return undefined;
    begun = mended('projects', record);
  } catch {
    return undefined;
  }
  const isSame = begun.specialProjectType === project.specialProjectType;
  const taken = isSame
    ? Object.fromEntries(Object.entries(begun).filter(([field]) => !OWN.includes(field)))
    : { tests: begun.tests ?? [] };
  Object.assign(project, taken);
  return marksOf(taken);
}

const digits = (phone: unknown): string => String(phone ?? '').replace(/\D/g, '');

/**
 * Writes a job's details into the new records. What the job does not say stays as the company has it; `isNewer`: so does
 * what the phone has of site and customer, which is still to be sent.
 */
export function takeJob(
  vars: Pick<GlobalVars, 'checkForValue'>,
  records: NewRecords,
  job: object,
  isNewer = false,
): void {
  const { project, site, equipment } = records;
  const customer = (site.customer ??= {});
  const of = (path: string): unknown => vars.checkForValue(job, path) ?? undefined;
  const keep = (record: object, id: unknown): void => {
    if (!('cloud_id' in record && record.cloud_id)) Object.assign(record, { cloud_id: id });
  };
  keep(customer, of('zv_site.zv_customer.id'));
  keep(site, of('zv_site_id'));
  keep(equipment, of('zv_equipment.id'));
  keep(project, of('id'));

  const take = (record: object, values: object, keeps = false): void => {
    const own = new Map(Object.entries(record));
    const said = Object.entries(values).filter(([field, value]) => isSaid(value) && !(keeps && own.get(field)));
    Object.assign(record, Object.fromEntries(said));
  };
  const address = (path: string, prefix = ''): object =>
    Object.fromEntries(Object.entries(ADDRESS).map(([field, column]) => [prefix + field, of(`${path}.${column}`)]));
  const phone = of('zv_site.zv_customer.s_phone_number');
  const customerOfJob = {
    first_name: of('zv_site.zv_customer.s_first_name'),
    last_name: of('zv_site.zv_customer.s_last_name'),
    email: of('zv_site.zv_customer.email'),
    // The cloud knows its digits alone.
    phone: customer.phone && digits(phone) === digits(customer.phone) ? undefined : phone,
    ...address('zv_site.zv_customer.billing_address', 'billing_'),
  };
  take(customer, customerOfJob, isNewer);
  take((site.location ??= {}), address('zv_site.address'), isNewer);
  take(site, { service_titan_location_id: of('zv_site.service_titan_location_id') });
  const place = { latitude: number(of('zv_site.address.lat')), longitude: number(of('zv_site.address.lng')) };
  take(site, place, isNewer);
  for (const record of [equipment, project]) take(record, place);

  // A job that goes on may have been renamed.
  take(project, { name: of('s_project_name') ?? of('s_desc'), service_titan_job_id: of('service_titan_job_id') });
  // These begin empty, which would clear them in the cloud's project.
  Object.assign(project, { notes: of('s_notes'), job_number: of('s_job_number') });
}

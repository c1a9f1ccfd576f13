import { isIdentified } from '../../engine/equipment/earlier-unit';
import { copyOfSystem, jsonCopy } from '../../global-vars/copies';
import { NAMELESS, withLast, type CloudId } from '../../global-vars/fields/cloud';
import { OF_THIS_PHONE } from '../../global-vars/owners';
import { VISIT_PHOTOS } from '../../global-vars/fields/sign-off';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { NewRecords } from '../../global-vars/new-records';
import { isOfQuickTests } from '../../global-vars/quick-tests/quick-tests';
import { mended } from '../../global-vars/storing/kinds';
import { areSame, marksOf, settledSite, within, type Marks } from '../../global-vars/storing/marks';
import {
  benchmarkOf,
  isRecord,
  TEMP,
  type CustomerRecord,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteRecord,
} from '../../global-vars/records';
import { leaveUnitOfJob } from './unit-of-job';

/** What was chosen from the cloud for a new project: its records are copied. */
export interface CloudSelection {
  project?: ProjectRecord;
  site?: SiteRecord;
  customer?: CustomerRecord;
  equipment?: EquipmentRecord;
  /** The cloud has just made the system, and knows nothing of it but its number. */
  isNewSystem?: boolean;
  /** The systems among which he has chosen, as the cloud has them. */
  listed?: readonly EquipmentRecord[];
  /** The cloud project that a job of the job-management service has become. */
  third_party?: object;
}

type Vars = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'checkForValue' | 'newKey' | 'recordKeeper'>;

/** A copy that nobody touches is not sent. */
const noteCloudHas = (vars: Vars, map: 'sites' | 'equipment', key: string, record: object = vars[map][key]): void =>
  vars.recordKeeper.records.noteInCloud(vars, map, key, marksOf(record));

/** The cloud's record, but for what was changed here and not sent yet. */
function withUnsent(theirs: unknown, ours: unknown, now?: Marks, known?: Marks): unknown {
  if (areSame(now, known)) return now === undefined ? (theirs ?? ours) : theirs;
  if (!isRecord(theirs) || !isRecord(ours)) return ours;
  const fields = Object.keys({ ...theirs, ...ours });
  const laid = fields.map((field) => [
    field,
    withUnsent(theirs[field], ours[field], within(now, field), within(known, field)),
  ]);
  return Object.fromEntries(laid);
}

/**
 * The site has a place of its own, unless the phone knows it from an earlier visit: the older of two copies would undo in
 * the cloud what is changed in the other.
 */
function placeChosenSite(vars: Vars, records: NewRecords): void {
  const { sites, recordKeeper } = vars;
  const { project, site } = records;
  const { siteKey: own = '' } = project;
  const known =
    site.cloud_id &&
    recordKeeper.records
      .find(vars, 'sites', 'cloud_id', site.cloud_id)
      .find((key) => key !== own && key !== TEMP && !isOfQuickTests(key));
  if (known) {
    delete sites[own];
    project.siteKey = known;
    const ours = sites[known];
    const inCloud = settledSite(recordKeeper.records.inCloud(vars, 'sites', known), marksOf(site));
    recordKeeper.records.changeQuietly(vars, 'sites', known, () => {
      sites[known] = withUnsent(site, ours, marksOf(ours) ?? {}, inCloud) as SiteRecord;
    });
  } else {
    sites[own] = site;
    if (site.cloud_id) noteCloudHas(vars, 'sites', own);
  }
  records.site = sites[known || own];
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
  const { site, third_party: job } = selection ?? {};
  if (site) records.site = jsonCopy(site);
  records.site.customer = selection?.customer ? jsonCopy(selection.customer) : customer;
  records.site.location ??= {};
  if (job) {
    const { records: stored } = vars.recordKeeper;
    stored.changeQuietly(vars, 'equipment', equipmentKey, () => takeJob(vars, records, job));
  }
  if (site) placeChosenSite(vars, records);
  // He gets another site, but stays as he is.
  else if (records.site.customer.cloud_id)
    noteCloudHas(vars, 'sites', records.project.siteKey ?? '', { customer: records.site.customer });
  if (job) takeProjectOfJob(vars, records, job, selection);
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

const isSameId = (one: unknown, other: unknown): boolean => String(one) === String(other);

const digits = (phone: unknown): string => String(phone ?? '').replace(/\D/g, '');

/** Writes what a job says into a record. What it does not say stays as the company has it. */
const take = (record: object, values: object): void =>
  void Object.assign(record, Object.fromEntries(Object.entries(values).filter(([, value]) => isSaid(value))));

/** Writes a job's details into the new site, its customer and the system. */
function takeJob(vars: Pick<GlobalVars, 'checkForValue'>, { project, site, equipment }: NewRecords, job: object): void {
  const customer = (site.customer ??= {});
  const of = (path: string): unknown => vars.checkForValue(job, path) ?? undefined;
  const keep = (record: object, id: unknown): void => {
    if (!('cloud_id' in record && record.cloud_id)) Object.assign(record, { cloud_id: id });
  };
  keep(customer, of('zv_site.zv_customer.id'));
  keep(site, of('zv_site_id'));
  keep(equipment, of('zv_equipment.id'));

  const address = (path: string, prefix = ''): object =>
    Object.fromEntries(Object.entries(ADDRESS).map(([field, column]) => [prefix + field, of(`${path}.${column}`)]));
  const called = (column: keyof typeof NAMELESS): unknown => {
    const text = of(`zv_site.zv_customer.${column}`);
    return text === NAMELESS[column] ? undefined : text;
  };
  const phone = called('s_phone_number');
  take(customer, {
    first_name: called('s_first_name'),
    last_name: called('s_last_name'),
    email: of('zv_site.zv_customer.email'),
    // The cloud knows its digits alone.
    phone: customer.phone && digits(phone) === digits(customer.phone) ? undefined : phone,
    ...address('zv_site.zv_customer.billing_address', 'billing_'),
  });
  take((site.location ??= {}), address('zv_site.address'));
  take(site, { service_titan_location_id: of('zv_site.service_titan_location_id') });
  const place = { latitude: number(of('zv_site.address.lat')), longitude: number(of('zv_site.address.lng')) };
  for (const record of [site, equipment, project]) take(record, place);
}

/** What each phone has for itself of a project. */
const OWN: readonly string[] = [
  ...OF_THIS_PHONE,
  'siteKey',
  'equipmentKey',
  'cloud_id',
  'record_key',
  'synced',
  'synced_at',
  'completed',
  ...VISIT_PHOTOS.map((proof) => `photo_${proof}`),
];

function writtenRecord(map: 'projects' | 'equipment', written: unknown): Record<string, unknown> | undefined {
  try {
    const record: unknown = jsonCopy(JSON.parse(String(written)) as unknown);
    return isRecord(record) ? mended(map, record) : undefined;
  } catch {
    return undefined;
  }
}

/** A project of the cloud as a phone has written it; undefined when none has. */
export const begunProject = (written: unknown): ProjectRecord | undefined => writtenRecord('projects', written);

export const isSameKind = (one: ProjectRecord, other: ProjectRecord): boolean =>
  one.specialProjectType === other.specialProjectType && !one.multi_circuit_mode === !other.multi_circuit_mode;

/**
 * A job that has been begun goes on: its project in the cloud has the tests of the day before, or of another phone. But
 * each kind of project has one of its own, for one program's tests say nothing to another's.
 */
function takeProjectOfJob(vars: Vars, chosen: NewRecords, job: object, selection: CloudSelection = {}): void {
  const { key, project, equipment, site } = chosen;
  const { isNewSystem, listed = [] } = selection;
  const of = (path: string): unknown => vars.checkForValue(job, path) ?? undefined;
  const [id, service_titan_job_id] = [of('id') as CloudId | undefined, of('service_titan_job_id')];
  const { records } = vars.recordKeeper;
  const begun = begunProject(of('o_json'));
  const here = id ? records.find(vars, 'projects', 'cloud_id', id).filter((other) => other !== key) : [];
  const isOwn = [...(begun ? [begun] : []), ...here.map((other) => vars.projects[other])].every((other) =>
    isSameKind(other, project),
  );
  const said = { notes: of('s_notes'), job_number: of('s_job_number') };
  if (!isOwn) {
    take(project, { name: of('s_desc'), service_titan_job_id, job_project_id: id });
    Object.assign(project, said);
    return;
  }
  const taken = Object.fromEntries(Object.entries(begun ?? {}).filter(([field]) => !OWN.includes(field)));
  project.cloud_id ||= id;
  const system = of('zv_equipment.id') as CloudId | undefined;
  // These begin empty, which would clear them in the cloud's project.
  Object.assign(project, { notes: undefined, job_number: undefined }, taken);
  // Whoever takes up a job has chosen no other system.
  if (system) project.systems_seen = withLast(project.systems_seen, system);
  // A job that goes on may have been renamed.
  take(project, { name: of('s_project_name') ?? of('s_desc'), service_titan_job_id, ...said });
  const { notes, job_number } = project;
  const name = of('s_project_name') ?? begun?.name;
  // The technician has chosen another site only if he went back to the list of sites.
  const siteKey = isSameId(site.cloud_id, of('zv_site.id')) ? project.siteKey : undefined;
  records.noteInCloud(vars, 'projects', key, marksOf({ ...taken, name, notes, job_number, siteKey }));
  // He has seen that it is none of these.
  if (isNewSystem) project.systems_passed = listed.filter(isIdentified).map((one) => one.cloud_id!);
  // The office may have given it another one since.
  const had = begun?.systems_seen?.at(-1) ?? system;
  if (!begun || !had || isSameId(had, equipment.cloud_id)) return;
  const written = isSameId(had, system) ? writtenRecord('equipment', of('zv_equipment.o_json')) : undefined;
  const record = listed.find((one) => isSameId(one.cloud_id, had)) ?? (written as EquipmentRecord | undefined);
  leaveUnitOfJob(vars, chosen, { id: had, name: begun.equipmentKey, record }, isNewSystem);
}

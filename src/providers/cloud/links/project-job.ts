/*
 * Turns a parsed job document into the project, site and equipment records of one job. The link's
 * `type` is looked up first, because the caller needs the mode even when no document came; the
 * kind found then goes into the record builder together with the arrival's time, source, counts
 * and refrigerant lookup. Nothing is stored here: the caller files the records and adds the keys
 * that tie them together.
 */
import { writeDate } from '../../global-vars/dates';
import type { PartnerCallback } from '../../global-vars/fields/cloud';
import { defaultEquipment, givenTonnage } from '../../global-vars/record-defaults';
import { isRecord, NAMEPLATES, type TestMode } from '../../global-vars/records';
import { Section } from '../records/job-document';
import { jobName, type Arrival, type JobRecords } from './job-records';

/**
 * Without a `mode`, a new project goes on in the caller's present mode if that may be kept, and a
 * link without a document changes nothing.
 */
interface JobType {
  specialProjectType: 'efficiency' | 'DozidadUzede';
  newInstall: boolean;
  /** Becomes the test mode as soon as the link arrives. */
  mode?: TestMode;
}

const vendor = (newInstall: boolean, mode?: TestMode): JobType => ({
  specialProjectType: 'DozidadUzede',
  newInstall,
  mode,
});
/**
 * The `undefined` key serves links without a `type`. They name no mode, so a new project can stay
 * in 'Heat Pump', whereas a type that is missing from this table gets 'efficiency' from the
 * fallback in `jobType`.
 */
const TYPES = new Map<string | undefined, JobType>([
  [undefined, { specialProjectType: 'efficiency', newInstall: true }],
  ['system_test', { specialProjectType: 'efficiency', newInstall: true }],
  ['dozidaduzede_installation', vendor(true)],
  ['dozidaduzede_maintenance', vendor(false)],
  ['zevar_predict_ac_install', vendor(true, 'efficiency')],
  ['zevar_predict_ac_maintenance', vendor(false, 'efficiency')],
  ['zevar_predict_furnace_install', vendor(true, 'Gas Furnace')],
  ['zevar_predict_furnace_maintenance', vendor(false, 'Gas Furnace')],
  ['zevar_predict_hp_install', vendor(true, 'Heat Pump')],
  ['zevar_predict_hp_maintenance', vendor(false, 'Heat Pump')],
]);

/** The kind of job that a link's `type` argument names. */
export const jobType = (type: string | undefined): JobType =>
  TYPES.get(type) ?? { specialProjectType: 'efficiency', newInstall: true, mode: 'efficiency' };

/**
 * Used only for a job without a name, followed by the date and time of arrival. Each
 * `specialProjectType` needs an entry.
 */
const TITLES = { efficiency: 'System Test', DozidadUzede: 'Zevar Predict' };

/**
 * Gives `undefined` unless the document holds a `callback` object, so that the project then gets
 * no `callback` key at all.
 */
function partnerCallback(document: unknown): PartnerCallback | undefined {
  if (!isRecord(document) || !isRecord(document['callback'])) return undefined;
  return Section.of(document, 'callback').texts(['token', 'onShare', 'onCreate']);
}

/** A job of a system test, or of the thermostat vendor's program. */
export function projectJob(document: unknown, type: JobType, id: string | undefined, arrival: Arrival): JobRecords {
  // The names must stay in the order of the variables: all four are of one type, so a swap would
  // compile and mix up the records. `system` reads the 'equipment' section.
  const [project, customer, location, system] = ['project', 'customer', 'location', 'equipment'].map((name) =>
    Section.of(document, name),
  );
  const { specialProjectType, newInstall } = type;
  const callback = partnerCallback(document);
  // Notes also decide the lock: a job that brings some gets `lockLevel` 1.
  const notes = project.text('notes', '');
  // One value for both stamps, so they agree. It is later than `arrival.time`, since the caller
  // waits 500 ms in between.
  const now = writeDate(new Date());
  /** The address that the customer is billed at may be the site's. */
  const manageBillingSame = (field: string): string =>
    (customer.flag('billing_address_same') && customer.text(field)) || location.text(field, '');

  // The link's `id` wins over the document's number, because the caller finds an earlier project
  // by that `id`. Address fields are chosen one by one: with the billing flag set, a customer's
  // city 'Reno' beats the location's 'Sparks', but a customer without a city leaves 'Sparks'. The
  // counts include the new records, so with 4 sites stored an unnamed one becomes 'Site 5'.
  // `defaultEquipment()` must be spread first, or it would overwrite what the job says.
  return {
    project: {
      newInstall,
      timestamp_import: arrival.time.getTime(),
      ...(callback && { callback }),
      ...(arrival.source && { source: arrival.source }),
      specialProjectType,
      name: project.text('name', jobName(TITLES[specialProjectType], arrival)),
      created_timestamp: now,
      updated_timestamp: now,
      tests: [],
      notes,
      ...(notes && { lockLevel: 1 }),
      ...location.references(['site_id', 'site_reference_id']),
      ...customer.references(['customer_id', 'customer_reference_id']),
      ...system.references(['equipment_id', 'equipment_reference_id']),
      project_id: project.amount('project_id', null),
      project_reference_id: id || project.amount('project_reference_id', null),
    },
    site: {
      location: {
        ...location.references(['site_id', 'site_reference_id']),
        address: manageBillingSame('address'),
        address2: manageBillingSame('address2'),
        city: manageBillingSame('city'),
        state: manageBillingSame('state'),
        zip: manageBillingSame('zip'),
        country: manageBillingSame('country'),
        latitude: location.degrees('latitude') || null,
        longitude: location.degrees('longitude') || null,
      },
      customer: {
        ...customer.references(['customer_id', 'customer_reference_id']),
        ...customer.texts(['name', 'first_name', 'last_name', 'phone', 'email'], ''),
        billing_address_same: customer.flag('billing_address_same'),
        ...customer.texts(['address', 'address2', 'city', 'state', 'zip', 'country'], ''),
      },
      site_name: location.text('site_name', `Site ${arrival.sites}`),
      latitude: location.degrees('latitude'),
      longitude: location.degrees('longitude'),
    },
    equipment: {
      ...defaultEquipment(),
      name: system.text('name', `System ${arrival.systems}`),
      ...system.references(['equipment_id', 'equipment_reference_id']),
      ahri_certificate: system.text('ahri_certificate_number'),
      dozidaduzede_id: system.text('dozidaduzede_id', ''),
      refrigerant: arrival.refrigerant(system.text('refrigerant')),
      system_type: system.text('system_type', 'Split'),
      tonnage_nominal: givenTonnage(system.amount('nominal_tonnage', null)),
      capacity_rated: system.amount('capacity_total_design', null),
      power_rated: system.amount('power_total_design', null),
      seer_rated: system.amount('seer', null),
      ...system.texts(NAMEPLATES, null),
      phase: 'Single',
      voltage_nominal: '240',
      phase_ahu: 'Single',
      voltage_nominal_ahu: '120',
      blower_motor_type: system.text('ah_fan_type', null),
      ...system.texts(['outdoor_equipment_type', 'outdoor_equipment_install_date'], null),
      ...system.texts(['indoor_equipment_type', 'indoor_equipment_install_date'], null),
      filters: [
        {
          label: 'Filter 1',
          hasFilter: true,
          filterType: null,
          filterManufacturer: null,
          filterSize1: system.text('filter_height', null),
          filterSize2: system.text('filter_width', null),
          filterSize3: system.text('filter_depth', null),
          filterChangeDate: system.text('filter_change_date', null),
        },
      ],
    },
  };
}

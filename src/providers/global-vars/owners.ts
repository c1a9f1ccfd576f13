import { ownTests } from './fields/cloud';
import type { ProvenSection } from './fields/sign-off';
import type { CustomerRecord, ProjectRecord, SiteRecord } from './records';

/*
 * To whom or what each field of a record belongs. The next customer, unit or tenant begins without the previous one's
 * fields, and all places where that happens ask these tables: a row here settles it for a new field.
 */

/**
 * - `all`: shared by every customer whom the project serves
 * - `customer`: the present customer's
 * - `system`: what was done to one system; set aside when the project turns to another, and back with the system
 * - `form`: that a form about one system was submitted; set aside in the same way
 * - `note`: written by the phone or the cloud; it is nobody's work
 * - `phone`: such a note that never leaves the phone
 */
type ProjectOwner = 'all' | 'customer' | 'system' | 'form' | 'note' | 'phone';

/** Names joined from parts: `MARKS` in storing/content.ts tells which are notes. The others are the customer's. */
type JoinedName =
  | `photo_${string}`
  | `test_${'in' | 'out'}_${string}_${'completed' | 'taken'}`
  | `${string}_system_test_${'in' | 'out'}_completed`
  | `${'' | 'cooling_' | 'heating_'}measurements_completed`
  | `${string}_snapshot_index`;

export const PROJECT_FIELDS = {
  name: 'all',
  type: 'all',
  workflow: 'all',
  title24: 'all',
  tests: 'all',
  tests_deleted: 'all',
  siteKey: 'all',
  equipmentKey: 'all',
  projectName: 'all',
  timestamp: 'all',
  created_timestamp: 'all',
  updated_timestamp: 'all',
  created_timestamp_iso: 'all',
  updted_timestamp_iso: 'all',

  // What its kind, its office and its forms ask
  specialProjectType: 'customer',
  multi_circuit_mode: 'customer',
  notes: 'customer',
  latitude: 'customer',
  longitude: 'customer',
  ref_id: 'customer',
  job_number: 'customer',
  project_submitted: 'customer',
  customer_information_submitted: 'customer',
  building_information_submitted: 'customer',
  utility_information_submitted: 'customer',
  review_submitted: 'customer',
  energystar: 'customer',
  program_type: 'customer',
  test_type: 'customer',
  service_type: 'customer',
  install_date: 'customer',
  performTuneUp: 'customer',
  performDuctTest: 'customer',
  installationType: 'customer',
  installationSeer: 'customer',
  installation_detail: 'customer',
  description_of_use: 'customer',
  qualify_health_safety: 'customer',
  highest_util: 'customer',
  zuz_distributor: 'customer',
  agree_to_terms: 'customer',
  signature: 'customer',
  ta_signature: 'customer',
  pm_signature: 'customer',
  // Its site and its systems
  forms_of_systems: 'customer',
  work_on_systems: 'customer',
  records_left: 'customer',
  // How far its tests are
  time_elapsed: 'customer',
  efficiency: 'customer',
  quick_tests_completed: 'customer',
  sarnell_charge_completed: 'customer',
  sarnell_verification_completed: 'customer',
  sarnell_report_completed: 'customer',
  // The job of another app
  source: 'customer',
  timestamp_import: 'customer',
  newInstall: 'customer',
  lockLevel: 'customer',
  project_id: 'customer',
  project_reference_id: 'customer',
  site_id: 'customer',
  site_reference_id: 'customer',
  customer_id: 'customer',
  customer_reference_id: 'customer',
  equipment_id: 'customer',
  equipment_reference_id: 'customer',
  service_titan_job_id: 'customer',
  job_project_id: 'customer',

  // The pressure test
  time_start: 'system',
  temperature_start: 'system',
  pressure_start: 'system',
  time_end: 'system',
  temperature_end: 'system',
  pressure_end: 'system',
  pressure_test: 'system',
  elapsed_time: 'system',
  leak_test_result: 'system',
  leak_test_completed: 'system',
  leak_test_skipped: 'system',
  sarnell_leak_test_completed: 'system',
  // The evacuation
  evacuation_time: 'system',
  decay_time: 'system',
  ultimate_vacuum: 'system',
  final_decay_vacuum: 'system',
  evacuation_pdf: 'system',
  zephlon_evacuation_completed: 'system',
  zephlon_evacuation_skipped: 'system',
  sarnell_evacuation_completed: 'system',
  // What was read of a furnace, and is in no saved test yet
  gas_furnace_system_test_in_data: 'system',
  gas_furnace_system_test_out_data: 'system',
  // The refrigerant
  lbsAdjustment: 'system',
  ozAdjustment: 'system',
  guided_charge: 'system',
  // Its ducts
  duct_test_return_leakage_completed: 'system',
  return_duct_leakage_test: 'system',
  return_duct_entries: 'system',
  capacity_loss: 'system',
  airflow_loss: 'system',
  leakage_at_25_pa: 'system',
  duct_attic_run_length: 'system',
  duct_attic_outside_perimeter: 'system',
  duct_attic_r_value: 'system',
  duct_attic_rectangular: 'system',
  duct_attic_outside_diameter: 'system',
  duct_attic_outside_height: 'system',
  duct_attic_outside_width: 'system',
  temperature_entering_dry_bulb: 'system',
  temperature_mixed_dry_bulb: 'system',
  temperature_mixed2_dry_bulb: 'system',
  temperature_attic_dry_bulb: 'system',
  pressure_static_return_external: 'system',
  title24_duct_test: 'system',
  // What the energy code asks about it
  title24_system_information: 'system',
  title24_test_results: 'system',
  // What a program's form asks between its two tests
  corrective_actions_submitted: 'system',
  installationCompleted: 'system',
  ductSealed: 'system',
  replacedFilter: 'system',
  repairedLine: 'system',
  adjustedCharge: 'system',
  addRemoveCharge: 'system',
  lbsAdjusted: 'system',
  ouncesAdjusted: 'system',
  cleanedEvapCoils: 'system',
  cleanedCondCoils: 'system',
  combedCondCoils: 'system',
  cleanedBlower: 'system',
  adjustedFanSpeed: 'system',
  startFanSpeed: 'system',
  endFanSpeed: 'system',
  // The partner firm's retrofit
  sarnell: 'system',

  system_information_submitted: 'form',
  system_profile_submitted: 'form',
  electrical_information_submitted: 'form',
  current_condition_submitted: 'form',
  installation_information_submitted: 'form',
  title_24_information_submitted: 'form',
  equipment_information_submitted: 'form',
  photo_documentation_submitted: 'form',
  photo_bulbs_bypassed: 'form',
  photo_static_pressure_bypassed: 'form',
  photo_temperature_split_bypassed: 'form',
  photo_amp_draws_bypassed: 'form',
  photo_subcool_superheat_bypassed: 'form',
  // A contractor's unit, of which one of the tests is left out
  skip_cooling: 'form',
  skip_heating: 'form',

  cloud_id: 'note',
  cloud_id_tests: 'note',
  special_test_cloud_id: 'note',
  record_key: 'note',
  columns_written: 'note',
  company_id: 'note',
  made_by: 'note',
  quick_tests_unsent: 'note',
  synced: 'note',
  synced_at: 'note',
  completed: 'note',
  submitted: 'note',
  evacuation_upload: 'note',
  evacuation_uploads: 'note',
  zephlon_evacuation_s3_id: 'note',
  earlier_systems: 'note',
  systems_seen: 'note',
  notes_seen: 'note',
  notes_deleted: 'note',
  geolocation_log: 'note',
  mapImg: 'note',
  mapImgLatitude: 'note',
  mapImgLongitude: 'note',
  lastMapImgLatitude: 'note',
  lastMapImgLongitude: 'note',
  show_photo_documentation: 'note',
  maxTestLength: 'note',
  snapshot_being_taken: 'note',

  callback: 'phone', // the partner's token
  job_document: 'phone', // what the job's document said
  job_system: 'phone', // the system that the job is about
  quick_tests_left: 'phone', // other users' quick tests
  goes_on_in: 'phone', // the mode in which the project was left
  stage_left: 'phone', // the stage at which its furnace was left
  measured_since: 'phone', // what was measured since the last test
  systems_passed: 'phone', // systems that were offered, and not chosen
  projects_unsent: 'phone', // completed projects that are still to be sent
  report_unsent: 'phone', // whether its report is still to be sent
  submission_unanswered: 'phone', // what was submitted without an answer
  stays: 'phone', // where the customer was served
  previous_stay: 'phone', // where the previous one was
  customers_without_test: 'phone',
} as const satisfies Record<
  Exclude<keyof ProjectRecord, JoinedName> | 'photo_documentation_submitted' | `${ProvenSection}_bypassed`,
  ProjectOwner
>;

/**
 * - `tenant`: the tenant's or his flat's: a neighbour has others
 * - `landlord`: the owner's, who may also own the neighbours' flats; if nothing is rented, the tenant is the owner
 * - `payer`: who gets the bills: the owner of the building if he is named, else the tenant
 * - `building`: the same for all who live there
 * - `note`: as in a project
 */
export type SiteOwner = 'tenant' | 'landlord' | 'payer' | 'building' | 'note';

export const SITE_FIELDS = {
  site_name: 'tenant',
  service_titan_location_id: 'tenant',
  zuz: 'tenant',

  own_or_rent: 'tenant',
  owner_approval: 'tenant',
  liheap_eligible: 'tenant',
  eligibility: 'tenant',
  tenant_age_65: 'tenant',
  title24: 'tenant',
  title24_project_information: 'tenant',
  owner_name: 'landlord',
  owner_phone: 'landlord',
  owner_email: 'landlord',

  location: 'building',
  latitude: 'building',
  longitude: 'building',
  googleAddress: 'building',
  guessed_at: 'building',
  building_type: 'building',
  commercial_building_type: 'building',
  house_square_feet: 'building',
  house_year_built: 'building',
  house_age: 'building',
  new_construction: 'building',
  basement: 'building',
  basement_sqft: 'building',
  system_type: 'building',
  vintage: 'building',
  residence_type: 'building',
  age_of_property: 'building',
  approx_sq_footage: 'building',
  perc_affordable_rent: 'building',
  perc_public_housing: 'building',
  perc_housing_voucher: 'building',
  perc_rural_housing: 'building',
  perc_other: 'building',
  health_qualified_units: 'building',
  energystar: 'building',
  energystar_project_information: 'building',

  cloud_id: 'note',
  record_key: 'note',
  columns_written: 'note',
  company_id: 'note',
  made_by: 'note',
} as const satisfies Record<Exclude<keyof SiteRecord, 'customer'>, SiteOwner>;

export const CUSTOMER_FIELDS = {
  name: 'tenant',
  first_name: 'tenant',
  last_name: 'tenant',

  phone: 'tenant',
  email: 'tenant',
  first_name_primary: 'tenant',
  last_name_primary: 'tenant',
  email_primary: 'tenant',
  phone_primary: 'tenant',
  address_primary: 'tenant',
  address2_primary: 'tenant',
  city_primary: 'tenant',
  state_primary: 'tenant',
  zip_primary: 'tenant',

  account_number: 'tenant',

  billing_address: 'payer',
  billing_address2: 'payer',
  billing_city: 'payer',
  billing_state: 'payer',
  billing_zip: 'payer',
  billing_country: 'payer',

  property_owner_first_name: 'building',
  property_owner_last_name: 'building',
  property_owner_email: 'building',
  property_owner_phone: 'building',
  // Ticked in the form in which the next tenant is entered, and as true of him
  primary_contact_same: 'building',
  billing_address_same: 'building',

  cloud_id: 'note',
  record_key: 'note',
  columns_written: 'note',
  made_by: 'note',
} as const satisfies Record<keyof CustomerRecord, SiteOwner>;

type Owned<Table, Owner> = { [Field in keyof Table]: Table[Field] extends Owner ? Field : never }[keyof Table];

/** The fields of a table that belong to one of these owners. */
export const fieldsOf = <Table extends object, Owner extends ProjectOwner | SiteOwner>(
  table: Table,
  ...owners: Owner[]
): Owned<Table, Owner>[] =>
  Object.entries(table).flatMap(([field, owner]) =>
    owners.includes(owner as Owner) ? [field as Owned<Table, Owner>] : [],
  );

export const OF_THIS_PHONE = fieldsOf(PROJECT_FIELDS, 'phone');

/** A project as it may leave the phone. */
export function forOthers(project: ProjectRecord): ProjectRecord {
  const { quick_tests_left: left, tests } = project;
  return {
    ...project,
    ...(left && tests && { tests: ownTests(tests, left) }),
    ...Object.fromEntries(OF_THIS_PHONE.map((field) => [field, undefined])),
  };
}

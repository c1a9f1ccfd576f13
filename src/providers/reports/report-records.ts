import type { Loose } from '../engine/formulas/presence';
import type {
  AnalysisItem,
  Data,
  HeatingData,
  HeatingSource,
  HeatingTargets,
  SingleFinding,
  Source,
  Targets,
  Weather,
} from '../engine/state/families';
import type { HeatingKey } from '../engine/state/heating-keys';
import type { DataKey, Reading } from '../engine/state/keys';
import type { Title24 } from '../engine/state/title24';
import type { PressureTestFields } from '../global-vars/fields/partner';
import type { Title24System } from '../global-vars/fields/program-forms';
import { asks, isTitle24Type } from '../global-vars/project-types';
import type { EquipmentRecord, PhotoSection } from '../global-vars/records';
import { notesWithProjects } from '../global-vars/quick-tests/notes';
import type { ReportTemplate } from './report-template';

/** What the reports read of the records. Fields may be missing in every one of them. */

/** A value of a saved test, of either side of the engine. */
export type TestKey = DataKey | HeatingKey;

/** Answers of the checklists, beside the readings. */
interface Answers {
  gas_leak_test_completed?: Loose;
  visual_inspection_completed?: Loose;
  higher_design_airflow_mode?: Loose;
}

/** The state that a snapshot keeps; a furnace's has the same families. */
export interface SavedTest {
  test_id?: string;
  test_name?: string;
  specialTestType?: string;
  /** ms. */
  timestamp_created?: number;
  notes?: string | null;
  system_type?: string | null;
  tonnage_nominal?: Reading;
  capacity_nominal?: Reading;
  refrigerant?: { name?: string };
  airflow_nominal?: Reading;
  airflow_rated?: Reading;
  capacity_rated?: Reading;
  metering_device?: string | null;
  efficiency?: Reading;
  efficiency_seasonal?: Reading;
  voltage_nominal?: Reading;
  phase?: string | null;
  electrical_capture_type?: string | null;
  voltage_nominal_ahu?: Reading;
  phase_ahu?: string | null;
  blower_motor_type?: string | null;
  electrical_capture_type_ahu?: string | null;
  weather?: Partial<Weather>;
  data?: Data & HeatingData & Answers;
  source?: Source & HeatingSource;
  targets?: Targets & HeatingTargets;
  diagnostics?: {
    system_wide?: { stability?: Loose };
    multi_point_analysis?: AnalysisItem[];
    single_point_analysis?: SingleFinding[];
  };
  /** The kind of job only stands there when it was chosen by hand. */
  title24?: (Partial<Title24> & { project_information?: { project_type?: Loose } }) | false;
  /** Only of a quick test, or of a unit that was replaced: the record of its system has changed since. */
  equipment?: EquipmentRecord;
  /** Where the record of a replaced unit, or of an earlier quick test, still lies on the phone that took the test. */
  equipmentKey?: string;
  /** The choices of the last report. */
  template?: ReportTemplate;
}

/** Typed texts, numbers and ticks, any of which may be missing. */
type Fields<Name extends string> = { [Field in Name]?: Loose };

/** The leak test and the duct leakage test stand in the project itself. */
type QuickTestFields = Fields<
  | 'elapsed_time'
  | `${'temperature' | 'pressure'}_${'start' | 'end'}`
  | 'pressure_test'
  | 'leak_test_result'
  | `temperature_${'entering' | 'mixed' | 'mixed2' | 'attic'}_dry_bulb`
  | 'pressure_static_return_external'
  | `duct_attic_${'run_length' | 'rectangular' | 'r_value'}`
  | `duct_attic_outside_${'width' | 'height' | 'diameter'}`
  | 'capacity_loss'
  | 'airflow_loss'
>;

export interface ReportedProject extends QuickTestFields {
  name?: string;
  notes?: string;
  specialProjectType?: string;
  /** The site map as a JPEG data URL. */
  mapImg?: string | null;
  show_photo_documentation?: boolean;
  multi_circuit_mode?: boolean;
  /** The link scheme of the app that sent the job, and that app's name for it. */
  source?: Loose;
  project_reference_id?: Loose;
  title24?: {
    project_information?: Fields<
      | 'job_number'
      | 'job_date'
      | 'rater'
      | 'permit_number'
      | 'permit_date'
      | 'incentive_program'
      | 'duct_test'
      | 'fan_watt'
      | 'airflow'
      | 'refrigerant_charge'
    >;
  };
  energystar?: {
    project_information?: Fields<
      'contractor_name' | 'contractor_company' | 'job_date' | `credentialed_${'acca' | 'advanced_energy' | 'nyserda'}`
    >;
  };
  /** The partner firm's retrofit, with a pressure test of its own. */
  sarnell?: PressureTestFields;
  title24_duct_test?: Fields<
    'duct_test_type' | 'target_airflow' | 'leakage_rate' | 'manual_override' | 'tested_cfm' | 'pass_non_compliant'
  >;
  title24_system_information?: Fields<'furnace_output' | 'pspp_hspp' | 'airflow_type'>;
}

export interface ReportedSite extends Fields<'site_name' | 'latitude' | 'longitude' | 'building_type'> {
  location?: Fields<'address' | 'address2' | 'city' | 'state' | 'zip'>;
  customer?: Fields<
    | 'name'
    | 'first_name'
    | 'last_name'
    | 'email'
    | 'phone'
    | 'billing_address_same'
    | `property_owner_${'first_name' | 'last_name' | 'email' | 'phone'}`
  >;
  title24?: {
    project_information?: Fields<
      | 'project_type'
      | 'feet_served_by_system'
      | 'jurisdiction'
      | 'client_name'
      | 'client_phone'
      | 'owner'
      | 'owner_phone'
    >;
  };
  energystar?: {
    project_information?: Fields<
      | 'hvac_design_report_verified'
      | 'area_served'
      | 'area_served_other'
      | 'house_plan'
      | 'house_plan_design_type'
      | 'house_plan_group_design_number'
    >;
  };
}

type Customer = NonNullable<ReportedSite['customer']>;

/** The customer's company, or else the person. */
export function customerName({ name, first_name, last_name }: Customer = {}): string {
  return String(name || [first_name, last_name].filter(Boolean).join(' '));
}

/** Whoever was typed as the client, or else the customer of the site, whose phone is no other client's. */
export function clientOf({ customer = {}, title24 }: ReportedSite = {}): Customer {
  const { client_name, client_phone } = title24?.project_information ?? {};
  const name = customerName(customer);
  const isCustomer = !client_name || client_name === name;
  return {
    name: client_name || name,
    phone: client_phone || (isCustomer ? customer.phone : undefined),
    email: customer.email,
  };
}

/**
 * The customer. Two kinds of programs ask for him under names of their own: the energy code for a client, one utility
 * for an owner.
 */
export function customerOf({ project, site = {} }: Pick<TestRecords, 'project' | 'site'>): Customer {
  const { customer = {} } = site;
  if (isTitle24Type(project.specialProjectType)) return clientOf(site);
  if (customerName(customer) || !asks(project.specialProjectType, 'owner')) return customer;
  return {
    first_name: customer.property_owner_first_name,
    last_name: customer.property_owner_last_name,
    phone: customer.property_owner_phone,
    email: customer.property_owner_email,
  };
}

/** The machines that have a nameplate. */
export type Unit = 'condenser' | 'ah' | 'evaporator';

export interface ReportedEquipment extends Fields<
  | 'name'
  | 'system_type'
  | 'system_barcode'
  | 'latitude'
  | 'longitude'
  | 'tonnage_nominal'
  | `${Unit}_${'make' | 'model' | 'serial'}`
  | 'heat_type'
  | 'fuel_type'
  | 'num_of_cells'
  | 'multi_stage_heat_system'
  | 'multi_circuit'
  | `gas_supply_pressure_${'min' | 'max'}`
  | 'gas_manifold_pressure'
  | 'gas_efficiency_rated'
  | `gas_input_rated${'' | '_low_fire'}`
  | 'ahri_certificate'
  | 'line_set_length'
  | 'line_set_liquid_line_diameter'
> {
  refrigerant?: { name?: string };
  filters?: unknown[];
  title24?: { system_information?: Title24System };
  targets?: Targets;
  photos?: Record<string, PhotoSection>;
}

/** The records that belong to a saved test. */
export interface TestRecords {
  test: SavedTest;
  project: ReportedProject;
  site?: ReportedSite;
  equipment?: ReportedEquipment;
}

export const notesOf = ({ test, project }: Pick<TestRecords, 'test' | 'project'>): string =>
  notesWithProjects(test.notes, project.notes);

/** What the programs ask about a job, its customer and its building. Yes and no questions are kept as their words. */

type Contact<Suffix extends string> = {
  [K in `${'first_name' | 'last_name' | 'email' | 'phone'}${Suffix}`]?: string;
};
type Address<Prefix extends string, Suffix extends string = ''> = {
  [K in `${Prefix}${'address' | 'address2' | 'city' | 'state' | 'zip'}${Suffix}`]?: string;
};

export interface ProgramCustomer extends Address<'billing_'>, Contact<'_primary'>, Address<'', '_primary'> {
  account_number?: string;
  billing_address_same?: boolean;
  billing_country?: string;
  primary_contact_same?: boolean;
  property_owner_first_name?: string;
  property_owner_last_name?: string;
  property_owner_email?: string;
  property_owner_phone?: string;
}

export interface ProgramLocation {
  property_name?: string;
  county?: string;
}

interface UtilityMeter {
  customer_meter_id?: string;
  customer_meter_id_scanned?: string;
}

/** The energy code's questions about a job; the site keeps the customer's part. */
export interface Title24Job {
  project_type?: string;
  job_number?: string;
  job_date?: string;
  rater?: string;
  permit_number?: string;
  permit_date?: string;
  incentive_program?: string;
  refrigerant_charge?: boolean;
  airflow?: boolean;
  fan_watt?: boolean;
  duct_test?: boolean;
}
export interface Title24Client {
  project_type?: string;
  client_name?: string;
  client_phone?: string;
  owner?: string;
  owner_phone?: string;
  feet_served_by_system?: string | number;
  jurisdiction?: string;
}

interface EnergyStarJob {
  contractor_name?: string;
  contractor_company?: string;
  job_date?: string;
  credentialed?: object;
  credentialed_acca?: boolean;
  credentialed_advanced_energy?: boolean;
  credentialed_nyserda?: boolean;
}
interface EnergyStarHouse {
  hvac_design_report_verified?: boolean;
  area_served?: string;
  area_served_other?: string;
  house_plan?: string;
  house_plan_design_type?: string;
  house_plan_group_design_number?: string;
}

export interface ProgramSite {
  zuz?: UtilityMeter;
  energystar?: { project_information?: EnergyStarHouse };

  building_type?: string;
  house_square_feet?: string | number;
  house_year_built?: string | number;
  /** Years. Worked out from `house_year_built` once that has been entered. */
  house_age?: number;
  new_construction?: string;
  basement?: string;
  basement_sqft?: string | number;
  /** What heats and cools the house. The system's record has a `system_type` of its own. */
  system_type?: string;

  vintage?: string;
  own_or_rent?: string;
  owner_approval?: boolean;
  residence_type?: string;
  age_of_property?: string;
  approx_sq_footage?: string | number;
  owner_name?: string;
  owner_phone?: string;
  owner_email?: string;
  liheap_eligible?: string;
  eligibility?: string;
  tenant_age_65?: string;
  perc_affordable_rent?: string | number;
  perc_public_housing?: string | number;
  perc_housing_voucher?: string | number;
  perc_rural_housing?: string | number;
  perc_other?: string | number;
  health_qualified_units?: string | number;
  commercial_building_type?: string;
}

export interface ProgramJob {
  energystar?: { project_information?: EnergyStarJob };
  performTuneUp?: string;
  installationType?: string;
  installationSeer?: string;
  zuz_distributor?: string;
  program_type?: string;
  install_date?: string;
  service_type?: string;
  test_type?: string;
  description_of_use?: string;
  installation_detail?: string;
  qualify_health_safety?: string;
  highest_util?: boolean;
}

/** The energy code's questions about a system. */
export interface Title24System {
  furnace_or_heat_pump?: string;
  furnace_new_or_existing?: string;
  furnace_efficiency?: string | number | null;
  furnace_input?: string | number | null;
  furnace_output?: string | number | null;
  condenser_new_or_existing?: string;
  coil_new_or_existing?: string;
  ducts_new_or_existing?: string;
  pspp_hspp?: string;
  airflow_type?: string;
  no_cooling_system_present?: boolean;
  asbestos?: boolean;
  less_than_40_feet_unconditioned?: boolean;
  new_but_non_accessible?: boolean;
}

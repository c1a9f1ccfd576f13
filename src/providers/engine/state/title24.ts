import type { Loose } from '../calculations/presence';

export type PassFail = 'Pass' | 'Fail' | '--';

const projectInformation = () => ({
  new_or_existing: 'new' as Loose,
  project_name: undefined as Loose,
  job_number: undefined as Loose,
  job_date: undefined as Loose,
  rater: undefined as Loose,
  address: undefined as Loose,
  city: undefined as Loose,
  zip: undefined as Loose,
  feet_served_by_system: undefined as Loose,
  permit_number: undefined as Loose,
  permit_date: undefined as Loose,
  jurisdiction: undefined as Loose,
  incentive_program: undefined as Loose,
  client_name: undefined as Loose,
  client_phone: undefined as Loose,
  owner: undefined as Loose,
  owner_phone: undefined as Loose,
  notes: undefined as Loose,
  duct_test: true as Loose,
  airflow: true as Loose,
  refrigerant_charge: true as Loose,
  fan_watt: true as Loose,
});

const systemInformation = () => ({
  furnace_new_or_existing: undefined as Loose,
  condenser_new_or_existing: undefined as Loose,
  coil_new_or_existing: undefined as Loose,
  ducts_new_or_existing: undefined as Loose,
  furnace_efficiency: undefined as Loose,
  furnace_input: undefined as Loose,
  furnace_output: undefined as Loose,
  furnace_or_heat_pump: undefined as Loose,
  pspp_hspp: undefined as Loose,
  airflow_type: undefined as Loose,
  no_cooling_system_present: false as Loose,
  asbestos: false as Loose,
  less_than_40_feet_unconditioned: false as Loose,
  new_but_non_accessible: false as Loose,
});

const ductTest = () => ({
  location: undefined as Loose,
  r_value: undefined as Loose,
  duct_test_type: undefined as Loose,
  target_airflow: undefined as Loose,
  pass_non_compliant: undefined as Loose,
  btu_per_hour: undefined as Loose,
  tested_cfm: undefined as Loose,
  manual_override: false as Loose,
  pass_by_smoke: false as Loose,
  leakage_rate: 15 as Loose,
});

const testResults = () => ({
  duct_test_pass_non_compliant: undefined as PassFail | undefined,
  airflow_pass_non_compliant: undefined as PassFail | undefined,
  temp_split_pass_non_compliant: undefined as PassFail | undefined,
  subcool_pass_non_compliant: undefined as PassFail | undefined,
  superheat_pass_non_compliant: undefined as PassFail | undefined,
  fan_watt_pass_non_compliant: undefined as PassFail | undefined,
});

/** The data of a Title 24 project under test. */
export const initialTitle24 = () => ({
  project_information: projectInformation(),
  system_information: systemInformation(),
  duct_test: ductTest(),
  test_results: testResults(),
});
export type Title24 = ReturnType<typeof initialTitle24>;

/*
 * Builds the blank data of a Title 24 project: three forms and an empty set of test results. Each
 * form lists its preset values first and then the names of its empty fields, which form merges
 * into one object whose type knows every field. All of it is made anew at each call, so projects
 * share no form.
 */
import type { Loose } from '../formulas/presence';
import type { PassFail } from '../formulas/title24-superheat';
import { filled } from './keys';

/** The fields of a form: some with a value from the start, the others empty. */
const form = <Preset extends string, Empty extends string>(
  preset: Record<Preset, Loose>,
  ...empty: Empty[]
): Record<Preset | Empty, Loose> => ({ ...filled(empty, () => undefined), ...preset });

const projectInformation = () =>
  form(
    { new_or_existing: 'new', duct_test: true, airflow: true, refrigerant_charge: true, fan_watt: true },
    'project_name',
    'job_number',
    'job_date',
    'rater',
    'address',
    'city',
    'zip',
    'feet_served_by_system',
    'permit_number',
    'permit_date',
    'jurisdiction',
    'incentive_program',
    'client_name',
    'client_phone',
    'owner',
    'owner_phone',
    'notes',
  );

const systemInformation = () =>
  form(
    {
      no_cooling_system_present: false,
      asbestos: false,
      less_than_40_feet_unconditioned: false,
      new_but_non_accessible: false,
    },
    'furnace_new_or_existing',
    'condenser_new_or_existing',
    'coil_new_or_existing',
    'ducts_new_or_existing',
    'furnace_efficiency',
    'furnace_input',
    'furnace_output',
    'furnace_or_heat_pump',
    'pspp_hspp',
    'airflow_type',
  );

const ductTest = () =>
  form(
    { manual_override: false, pass_by_smoke: false, leakage_rate: 15 },
    'location',
    'r_value',
    'duct_test_type',
    'target_airflow',
    'pass_non_compliant',
    'btu_per_hour',
    'tested_cfm',
  );

/**
 * Joined with the suffix below, a check names its verdict, as in "superheat_pass_non_compliant".
 * Verdicts are optional, so a check without one has no key.
 */
type Check = 'duct_test' | 'airflow' | 'temp_split' | 'subcool' | 'superheat' | 'fan_watt';
type TestResults = Partial<Record<`${Check}_pass_non_compliant`, PassFail>>;

/** The data of a Title 24 project under test. */
export const initialTitle24 = () => ({
  project_information: projectInformation(),
  system_information: systemInformation(),
  duct_test: ductTest(),
  test_results: {} as TestResults,
});
/**
 * The intersection adds two optional fields to the duct test's form, which keeps its own; they are
 * missing from the initial data.
 */
export type Title24 = ReturnType<typeof initialTitle24> & {
  /** Set once a manometer has measured: its name, "dg-1000", and the pressure, Pa. */
  duct_test: { source?: Loose; tested_pressure_differential?: Loose };
};

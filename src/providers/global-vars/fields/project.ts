import type { ReturnLeakageFields } from './furnace';
import type { ImportedJob } from './imports';
import type { PartnerFields } from './partner';
import type { ProgramTasks, TestHalf } from './program-tasks';
import type { ChargeAdjustment } from './system-profile';

/** Pressure test, evacuation, refrigerant, ducts and whatever else was done to one system. */
export type WorkOnSystem = PartnerFields &
  ProgramTasks &
  ChargeAdjustment &
  ReturnLeakageFields &
  Pick<ImportedJob, 'title24_duct_test' | 'title24_system_information' | 'title24_test_results'>;

/** The groups of a program's test before and after the work. */
type TestGroup =
  | 'outdoor_measurements'
  | 'indoor_measurements'
  | 'electrical_measurements'
  | 'performance_calculations'
  | 'ambient_measurements'
  | 'pressure_measurements'
  | 'gas_measurements'
  | 'combustion_measurements'
  | 'temperature_measurements'
  | 'electrical_gas_measurements';
type TestMarks = { [Mark in `${TestHalf}_${TestGroup}_completed`]?: boolean };

/** Each form notes here that it has been submitted. */
type FormName =
  | 'project'
  | 'customer_information'
  | 'building_information'
  | 'utility_information'
  | 'system_information'
  | 'system_profile'
  | 'electrical_information'
  | 'current_condition'
  | 'installation_information'
  | 'title_24_information'
  | 'equipment_information'
  | 'corrective_actions'
  | 'photo_documentation'
  | 'review';
type FormMarks = { [Mark in `${FormName}_submitted`]?: boolean };

/** What a furnace's pages have submitted: the readings by their names, and what goes with them. */
export type UnsavedReadings = Record<string, unknown> & {
  /** ms: when something was last submitted. */
  time?: number;
  /** The id of the saved test whose readings were taken over when its pages were opened again. */
  goes_on_from?: string;
  /**
   * Names of readings that nobody has typed or submitted: a saved test or, despite the name, an instrument has left
   * them.
   */
  saved?: string[] | null;
  /** Which instruments have supplied them. */
  source?: Record<string, unknown>;
  /** What the gas meter's clocking took, ms, and the manifold pressures that it asks for. */
  clocked?: { time: number; targets: Record<string, unknown> };
};

/** How far a guided project is, and what its kind asks. */
export interface ProjectProgress extends TestMarks, FormMarks {
  /** Which forms had been submitted about the systems that the project had before, by the keys of their records. */
  forms_of_systems?: Record<string, string[]>;
  /** What was done to each of these systems. For the present one, that stands in the project itself. */
  work_on_systems?: Record<string, WorkOnSystem | null>;
  /** The keys of those systems that were tested or photographed for the project. */
  earlier_systems?: string[];
  /**
   * For each system record that the project no longer names: the key of the record that now holds its work, which is
   * itself or a better record of the same unit. Noted also by the cloud's numbers, since other phones have other keys.
   */
  records_left?: Record<string, string>;

  test_in_snapshot_taken?: boolean;
  test_out_snapshot_taken?: boolean;
  ac_system_test_in_completed?: boolean;
  ac_system_test_out_completed?: boolean;
  gas_furnace_system_test_in_completed?: boolean;
  gas_furnace_system_test_out_completed?: boolean;
  /** A furnace's readings that no test has saved yet: the phone may end the app before. */
  gas_furnace_system_test_in_data?: UnsavedReadings;
  gas_furnace_system_test_out_data?: UnsavedReadings;
  measurements_completed?: boolean;
  cooling_measurements_completed?: boolean;
  heating_measurements_completed?: boolean;
  skip_cooling?: boolean;
  skip_heating?: boolean;
  duct_test_return_leakage_completed?: boolean;
  /** Of a utility program, which keeps this test apart from the others. */
  return_duct_leakage_test?: unknown;
  /** The sizes of a return duct whose test is not saved yet. */
  return_duct_entries?: ReturnLeakageFields & { time?: number };
  /** Whether the hub's "Quick Tests" are done: evacuation, pressure test and duct test. No other quick tests count. */
  quick_tests_completed?: boolean;

  /** The partner firm's steps. */
  sarnell_leak_test_completed?: boolean;
  sarnell_evacuation_completed?: boolean;
  sarnell_charge_completed?: boolean;
  sarnell_verification_completed?: boolean;
  sarnell_report_completed?: boolean;

  /** Sections with a photo, or with readings in its place. */
  photo_count?: number;
  /** Percent of the sections that the unit asks for. */
  photo_score?: number;

  /** Where the phone was while this project was tested. */
  geolocation_log?: { coords: unknown; timestamp: number }[];
  /** The number by which the program's administrator knows the project. */
  ref_id?: string;
  /** Misspelt, as the cloud knows it. */
  updted_timestamp_iso?: string;

  /** The test that holds the heating readings. */
  heating_snapshot_index?: number;

  /** The system under test of an income-eligible project; "Gas Furnace" needs no cooling test. */
  test_type?: string;
  /** "ACIQ" and "HPIQ" are income-qualified. */
  program_type?: string;
}

import type {
  CloudCustomerFields,
  CloudEquipmentFields,
  CloudProjectFields,
  CloudSiteFields,
  FileSent,
} from './fields/cloud';
import type { ElectricalFields } from './fields/electrical';
import type { EquipmentFormFields, FilterFields } from './fields/equipment-forms';
import type { GasMeterFields, ReturnLeakageFields } from './fields/furnace';
import type { ImportedJob, ImportedSystem } from './fields/imports';
import type { IdentityFields, NameplateFields } from './fields/nameplate';
import type { PartnerFields } from './fields/partner';
import type {
  ProgramCustomer,
  ProgramJob,
  ProgramLocation,
  ProgramSite,
  Title24Client,
  Title24Job,
  Title24System,
} from './fields/program-forms';
import type { GainFields, ProgramTasks } from './fields/program-tasks';
import type { ProjectProgress } from './fields/project';
import type { ReportFields } from './fields/report';
import type { ProofFields, SignOffFields } from './fields/sign-off';
import type { SiteMapEquipment, SiteMapProject, SiteMapSite } from './fields/site-map';
import type { ChargeAdjustment, SystemProfileFields, SystemTargets } from './fields/system-profile';
import type { Position } from './positions';

export * from './fields/nameplate';

/** One saved test of a project. */
export interface StoredTest {
  test_id?: string;
  type?: string;
  /** ms */
  timestamp_created?: number;
  /** ms: when readings were added that the test lacked. */
  timestamp_completed?: number;
  test_name?: string;
  specialTestType?: string;
  /** The engine's state at that moment. */
  testInfo?: Record<string, unknown>;
}

/** The modes in which systems are tested. In any other, "Save Snapshot" would do nothing. */
export const TEST_MODES = [
  'efficiency',
  'nist-efficiency',
  'Heat Pump',
  'nist-efficiency-hp',
  'Refrigeration',
  'Gas Furnace',
] as const;

/** A project's workflow may name further ones. */
export type TestMode = (typeof TEST_MODES)[number] | 'evacuation' | (string & NonNullable<unknown>);

const COOLING_WORKFLOWS: readonly TestMode[] = ['title24', 'energystar', 'evacuation', 'electrical'];

/** What the instruments measure in a workflow that is no test mode of its own: a system that cools. */
export const measuredMode = (mode: TestMode): TestMode => (COOLING_WORKFLOWS.includes(mode) ? 'efficiency' : mode);

export interface Workflow {
  mode?: TestMode;
  modeList?: TestMode[];
}

/** One job. It names its site and its system. Only systems of the quick tests and of the older pages point back. */
export interface ProjectRecord
  extends
    ProgramJob,
    ProjectProgress,
    ProgramTasks,
    PartnerFields,
    CloudProjectFields,
    ChargeAdjustment,
    ReturnLeakageFields,
    ImportedJob,
    SignOffFields,
    ReportFields,
    SiteMapProject {
  name?: string;
  siteKey?: string;
  equipmentKey?: string;
  /** Unset or empty for an ordinary project. */
  specialProjectType?: string;
  workflow?: Workflow;
  /** The device's own date text; see dates.ts. */
  created_timestamp?: string;
  updated_timestamp?: string;
  notes?: string;
  tests?: StoredTest[];
  title24?: { project_information?: Title24Job; system_information?: Title24System };
  multi_circuit_mode?: boolean;
  /**
   * The mode in which this phone has left the project. `time`: when the mode was chosen or last tested in, ms.
   * `tested`: what the quick tests' system record still says of the machine that they tested last.
   */
  goes_on_in?: { mode?: TestMode; time: number; tested?: object };
  /** The stage at which this phone has left its furnace, as the ending of the stage's readings, and when (ms). */
  stage_left?: { stage: string; time: number };
  /** A furnace's readings that were measured since its last test, if only briefly: the next takes no older ones. */
  measured_since?: string[];
  /** Where the quick tests' present customer was served, in order. */
  stays?: Stay[];
  /** Where their previous customer was served last. Gone as soon as the phone knows where the present one is served. */
  previous_stay?: Stay;
  /**
   * Customers of the quick tests who have no test, or whose tests were all given to others: the keys of their sites, and
   * when they were served last, ms.
   */
  customers_without_test?: Record<string, number>;
  longitude?: number;
  latitude?: number;
}

/** From when to when the phone was there, ms. */
export interface Stay extends Position {
  from: number;
  to: number;
  /** ms: when something was written there before the work began. */
  arrived?: number;
}

export interface SiteLocation extends ProgramLocation {
  address?: string;
  address2?: string;
  city?: string;
  state?: string;
  zip?: string;
  country?: string;
  latitude?: number | null;
  longitude?: number | null;
}

export interface CustomerRecord extends ProgramCustomer, CloudCustomerFields {
  name?: string;
  first_name?: string;
  last_name?: string;
  phone?: string;
  email?: string;
}

/** A job site with its customer. */
export interface SiteRecord extends ProgramSite, CloudSiteFields, SiteMapSite {
  site_name?: string;
  location?: SiteLocation;
  customer?: CustomerRecord;
  latitude?: number;
  longitude?: number;
  title24?: { project_information?: Title24Client; system_information?: Title24System };
  title24_project_information?: object;
  energystar_project_information?: object;
}

export interface Photo extends FileSent {
  tag: string;
  /** The key of its section. */
  section: string;
  file_name?: string;
  /** Width by height. */
  aspect_ratio: number;
  /** A JPEG data URL, only while a report is being built. */
  base64?: string;
}

export interface PhotoSection {
  name: string;
  hasNotes: boolean;
  notes: string | null;
  photos: Photo[];
}

/** The readings of a system that ran well, taken as its targets. */
export interface BenchmarkEntry {
  /** ms. */
  timestamp: number;
  mode: TestMode;
  /** The system's record at that moment, without its benchmarks. */
  benchmark: EquipmentRecord;
  /** It has been cleared: the system is measured by the usual targets again. */
  cleared?: boolean;
}

/** The benchmark by which a system is measured. Those that were cleared or replaced are history. */
export function benchmarkOf(equipment: EquipmentRecord | undefined): BenchmarkEntry | undefined {
  const last = equipment?.benchmarks?.at(-1);
  return last?.cleared ? undefined : last;
}

/** Clearing a benchmark leaves it in the list. */
export const wasBenchmarked = (equipment: EquipmentRecord | undefined): boolean =>
  Boolean(equipment?.benchmarks?.length);

/** One return of a system, with its own filter and further ones. */
export interface ReturnFilter extends FilterFields {
  hasFilter?: boolean | null;
  extendedFilters?: FilterFields[];
  /** Its rows are folded away. */
  collapsed?: boolean;
}

/** The system's choices under the names of the older layout. */
interface OlderNames {
  [name: `active_${string}`]: unknown;
}

/** Readings of the heat strips, which the engine keeps with the system. */
interface StripReadings {
  [reading: `${'voltage' | 'amperage'}_${string}_strip`]: number | string | null | undefined;
}

/** A system under test. Numbers that were typed in stand as text. */
export interface EquipmentRecord
  extends
    NameplateFields,
    IdentityFields,
    CloudEquipmentFields,
    ElectricalFields,
    SystemProfileFields,
    OlderNames,
    GainFields,
    StripReadings,
    EquipmentFormFields,
    GasMeterFields,
    ImportedSystem,
    ProofFields,
    SiteMapEquipment {
  name?: string;
  targets?: SystemTargets;
  calculated?: Record<string, unknown>;
  refrigerant?: { name: string; hex?: string };
  filters?: ReturnFilter[];
  system_type?: string;
  efficiency_seasonal?: string;
  efficiency_seasonal_benchmark?: number | string | null;
  efficiency_seasonal_custom?: number | string | null;
  seerType?: string;
  efficiency_seasonal_ctoa?: number | string | null;
  tonnage_nominal?: number | string | null;
  metering_device?: string;
  airflow_nominal?: number | string;
  airflow_rated?: number | string | null;
  evaporator_high_efficiency?: boolean | null;
  multi_circuit?: boolean;
  heat_type?: string;
  title24?: { system_information?: Title24System };
  multi_stage_heat_system?: boolean;
  photos?: Record<string, PhotoSection>;
  /** The oldest first. */
  benchmarks?: BenchmarkEntry[];
  longitude?: number;
  latitude?: number;
  /** What the quick tests' project said of an earlier customer, such as his notes and his evacuation. */
  quick_tests?: ProjectRecord;
  /** 1: `quick_tests` has a report of the vacuum gauge. Such records are found by this field. */
  evacuated?: 1;
  /** 1: the technician has given its quick tests to this customer. They stay with him when the next one begins. */
  customer_given?: 1;
  /** Quick tests of one system may lie in several records, since one was given to another customer: all have this name. */
  parted?: string;
}

/**
 * The one way to fields that no type names: those of other versions and apps, and those whose names are put together.
 * Records hold plain values only, since they are stored as JSON.
 */
export const allFields = (record: object): Record<string, unknown> => record as Record<string, unknown>;

export type RecordMap<T> = Record<string, T>;

/** A record, also one of unknown fields: no list, since fields written into a list are lost when it is stored. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The quick-tests project, its site and its system all lie under this key. */
export const STAGING = 'staging';
/** Where the older, equipment-centred layout kept its current records. */
export const TEMP = 'temp';

const KEY_CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const KEY_LENGTH = 14;

/** A record key: each character is drawn evenly; bytes beyond the last full run of the alphabet are drawn again. */
export function newKey(): string {
  const fair = 256 - (256 % KEY_CHARACTERS.length);
  let key = '';
  while (key.length < KEY_LENGTH)
    for (const byte of crypto.getRandomValues(new Uint8Array(KEY_LENGTH)))
      if (byte < fair && key.length < KEY_LENGTH) key += KEY_CHARACTERS[byte % KEY_CHARACTERS.length];
  return key;
}

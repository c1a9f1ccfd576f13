import type { RefrigerantRecord, Side } from '../formulas/refrigerant-table';
import { gaugeBounds } from '../formulas/saturation';
import type { Loose } from '../formulas/presence';
import type { EndOfCheck } from '../../global-vars/fields/system-profile';
import type { EquipmentRecord, TestMode } from '../../global-vars/records';
import { newChargeProcedure, type ProcedureStep } from './charge-procedure';
import type { Collaborators, EngineGlobals } from './collaborators';
import {
  emptyStabilityWindows,
  emptyTrendLog,
  initialData,
  initialDiagnostics,
  nothingStable,
  STABILITY_SETTINGS,
} from './cooling-defaults';
import { initialDisplayFactors, type DisplayFactors } from './display-factors';
import { quietScreen, type EngineScreen } from './engine-screen';
import type {
  Data,
  Diagnostics,
  EngineUnits,
  Grill,
  HeatingData,
  HeatingDiagnostics,
  HeatingSource,
  HeatingTargets,
  HeatingTrendLog,
  Source,
  StabilitySettings,
  StabilityWindows,
  SuppliedTargets,
  Targets,
  TrendLog,
  Weather,
  WeatherLookUp,
} from './families';
import { emptyHeatingTrendLog, initialHeatingData, initialHeatingDiagnostics } from './heating-defaults';
import type { StageSuffix } from './heating-keys';
import type { HeldReadings, InstrumentsOff, SubmittedCooling } from './held-readings';
import type { CircuitNumber, DataKey, Reading, StabilityQuantity } from './keys';
import { noResults, type Analyzing, type Sender, type Senders } from './live-readings';
import type { SubmittedReadings } from './submitted-readings';
import { initialHeatingTargets, initialTargets } from './target-defaults';
import { initialTitle24, type Title24 } from './title24';
import { engineUnits, initialSystem } from './system-defaults';
import { SystemUnderTest } from './system-fields';

/** What the engine keeps while a demo shows. */
interface Demo {
  /** Where the demo was started, and what had been typed there. */
  project?: string;
  mode: TestMode;
  held?: HeldReadings;
  /** The demo's own system and readings. */
  system: Partial<Record<string, unknown>>;
  data: Data;
  data_heating: HeatingData;
  /** Each gives a record of the system one value back that the demo has replaced. */
  undo: ((record?: EquipmentRecord) => void)[];
}

/** Given by instruments, so that their passes add a point to the trend; edits give none. */
export type LogTag = string | boolean | undefined;

/**
 * What the engine knows of the system under test. Pages replace whole families, so nobody keeps a reference to one.
 * Values are in °F, psig (the atmosphere in psia), inH2O, CFM, Btu/h, W and percent, whatever the user's units.
 */
export abstract class EngineState extends SystemUnderTest {
  // Readings, targets and verdicts of the refrigerant cycle
  data: Data = initialData();
  source: Source = {};
  targets: Targets = initialTargets();
  user_supplied_targets: SuppliedTargets = {};
  diagnostics: Diagnostics = initialDiagnostics();
  datalog: TrendLog = emptyTrendLog();

  // The same of a furnace or boiler
  data_heating: HeatingData = initialHeatingData();
  source_heating: HeatingSource = {};
  targets_heating: HeatingTargets = initialHeatingTargets();
  diagnostics_heating: HeatingDiagnostics = initialHeatingDiagnostics();
  datalog_heating: HeatingTrendLog = emptyHeatingTrendLog();
  /** The firing stage or cell on the screen. */
  active_heating_stage_or_cell: StageSuffix = '';

  /** ms that the gas meter took for its turns; 0 until it has been clocked. */
  gas_clock_time = 0;
  /** While the gas meter is being timed: since when, ms since 1970. */
  gas_clock_started?: number;

  /** Which instrument sends what at the moment. */
  readonly senders: Senders = { cooling: new Map(), heating: new Map() };
  readonly results = noResults();
  submitted?: SubmittedReadings;
  readonly outlasting = new Map<string, unknown>();
  analyzing?: Analyzing;
  submittedCooling?: SubmittedCooling;
  furnaceOff?: InstrumentsOff;
  sentBefore = new Map<DataKey, Sender>();
  unlocked = 0;

  // Is the system steady?
  settings: StabilitySettings = STABILITY_SETTINGS;
  datalog_stability: StabilityWindows = emptyStabilityWindows();
  stability_data: Partial<Record<string, number>> = {};
  stable: Record<StabilityQuantity, boolean> = nothingStable();
  /** Whether its key readings come from instruments. */
  canRunStability = false;

  // How the system under test is measured
  mode: TestMode;
  refrigerants: RefrigerantRecord[] = [];
  multi_circuit_mode = false;
  circuit_number: CircuitNumber = '';
  ahri_certificate?: Reading;

  // Its surroundings, and the records of program projects
  weather: Weather = { currently: {} };
  readonly weatherLookUp: WeatherLookUp = {};
  grills: Grill[] = [{ airflow: undefined, grillToFill: false }];
  title24: Title24 = initialTitle24();
  energystar: { project_information: Partial<Record<string, Loose>> } = { project_information: {} };
  /** The date with which the forms of both programs begin. Any other date in them has been entered. */
  filledDate?: string;
  /** When the current recording run began, ms. */
  timestampStart: number | null = null;

  // The measuring screen
  screen: EngineScreen = quietScreen;
  units: EngineUnits;
  activeDisplayFactors: DisplayFactors;
  activeBottomView = 'info';
  topUI: 'double' | 'singleLeft' | 'singleRight' = 'double';
  pager = { showPager: true, active1: true, active2: false };
  status = { ghost_needle_condenser_shown: false, ghost_needle_evaporator_shown: false };
  tapLocked = false;
  custom_title = '';
  collapsibles: Partial<Record<string, boolean>> = {
    vital_information: true,
    extended_performance_ratings: false,
    electrical: false,
    electrical_configuration: false,
    installation_information: false,
    new_or_existing: false,
    exemptions: false,
  };
  showTrend = false;
  /** The user has asked for the trend. */
  showTrendPressed = false;
  /** The trend shows because the phone is held sideways. */
  showTrendForced = false;
  /** The screen has been entered. */
  activated = false;

  // Recording, demo playback and guided charge
  recording = false;
  testsComplete = false;
  demoRunning = false;
  /** The families that a demo has filled. */
  readonly demoReadings = new WeakSet<object>();
  demo?: Demo;
  interval: ReturnType<typeof setInterval> | undefined;
  showChargeAirflow = false;
  showChargeAirflowApproach = false;
  charge_airflow_procedure: ProcedureStep[] = newChargeProcedure();
  charge_airflow_current_step = 0;
  /** The guided charge has passed its pre-check and reads every pass. */
  charge_airflow_precheck = false;
  /** Which kept charge stays as it is, since another system may be charged by now: its `time`. */
  charge_left?: number;
  /** The step that shows next, unless the readings ask for another one before its timer ends. */
  charge_airflow_is_held: number | null = null;
  charge_airflow_is_held_start: ReturnType<typeof setTimeout> | undefined;
  /** The next task. It is shown only if the readings still call for it when its time is up. */
  charge_airflow_second_thought: { says: string; start: ReturnType<typeof setTimeout> } | undefined;
  /** Runs while the superheat may still follow a turn of the valve's stem. */
  charge_airflow_stem_watch: ReturnType<typeof setTimeout> | undefined;
  charge_airflow_timer_on = false;
  charge_airflow_timer_in_range_on = false;
  /** Counts `time` while the check whether the charge stays in range is on. */
  charge_airflow_ticks: ReturnType<typeof setInterval> | undefined;
  charge_airflow_timer_in_range_complete = false;
  /** What "Finish" saves, once that check has ended. */
  charge_airflow_end?: EndOfCheck;
  time = 0;
  delay = 1000;
  time_display = 0;

  // Instruments and what they fill next
  testoActive = false;
  testoActive420 = false;
  testoActive557 = false;
  testoActive770 = false;
  testoActiveCombustion = false;
  bacharachActive = false;
  activeElectricalCapture: 'condenser' | 'ahu' | 'strip' | undefined;
  active_heating_mode: string | undefined;
  active_heating_mode_temporary: string | undefined;
  /** True for a moment, so that the form of that side is built anew. */
  reloadElectricalCondenser = false;
  reloadElectricalEvaporator = false;
  reloadElectricalStrip = false;

  readonly globalVars: EngineGlobals;

  constructor(readonly collaborators: Collaborators) {
    super();
    this.globalVars = collaborators.globalVars;
    Object.assign(this, initialSystem());
    this.mode = this.globalVars.mode;
    this.units = engineUnits(this.globalVars.units);
    this.activeDisplayFactors = initialDisplayFactors(this.globalVars.units);
  }

  /**
   * `settles`: calculates twice, so that all results belong to the same readings. For entries: without a
   * probe, no further pass follows them.
   */
  abstract runCalculations(tag?: LogTag, settles?: boolean): void;

  /** What has been typed or captured, as far as the engine keeps records. */
  heldReadings(): HeldReadings | undefined {
    return undefined;
  }

  /** The top of a side's pressure gauge for the active refrigerant, psig. */
  getRefrigerantPressureUpperBounds(side: Side): number {
    const key = `${side}_upper_bounds` as const;
    return this.refrigerant[key] ?? gaugeBounds(this.refrigerant)[key] ?? FALLBACK_GAUGE_TOP[side];
  }
}

/** The gauge tops of R410A, psig: until the refrigerant table has been read. */
const FALLBACK_GAUGE_TOP: Record<Side, number> = { evaporator: 240, condenser: 550 };

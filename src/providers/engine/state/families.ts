import type { CaptureMark, CircuitNumber, DataKey, Reading, StabilityQuantity, SystemFault, TrendSeries } from './keys';
import type { TargetKey } from './target-keys';
import type { HeatingCaptureMark, HeatingKey, HeatingTargetKey, InitialHeatingKey } from './heating-keys';

/** When a value was captured, in ms; older records hold true. Only whether it is set counts. */
export type CaptureTime = number | boolean | null | undefined;

/** What the refrigerant scale weighed at one time, lb; negative if it left the bottle. */
export interface WeighedAmount {
  type: 'charge_adjustment';
  value: Reading;
  tank: Reading;
}

/** What stands in `data` beside the readings. */
export type DataExtras = {
  /** The values that were derived, not measured. */
  calculated?: Partial<Record<string, boolean>>;
  refrigerant_charge_log?: WeighedAmount[];
  /** Answers of the Energy Star checklist. */
  balancing_report_attached?: boolean | null;
  room_by_room_airflows_verified?: boolean | null;
  oem_test_procedure_used?: boolean | null;
  /** The normal system operating pressure, Pa, that goes with an airflow from the manometer. */
  nsop?: Reading;
  /** The leakage of the return duct holds for 25 Pa. */
  duct_test_duct_leakage_at_25_pa?: boolean;
  /** Whether the charges of a retrofit were taken from the scale. */
  nameplate_weight_refrigerant_captured?: boolean;
  recovered_weight_refrigerant_captured?: boolean;
  /** In a saved test: the circuit that was tested. Its readings have changed places with those of the first circuit. */
  tested_circuit?: CircuitNumber;
};
/** Cooling values in °F, psig (the atmosphere in psia), inH2O, CFM, Btu/h, W and percent. */
export type Data = { [K in DataKey]?: Reading } & { [K in CaptureMark]?: CaptureTime } & DataExtras;
/** With the airflow of the manometer stand the codes of its flow device. */
export type Source = { [K in DataKey | 'airflow_flow_device' | 'airflow_flow_device_config']?: string | null };
export type Targets = { [K in TargetKey]?: Reading };
export type HeatingData = { [K in HeatingKey]?: Reading } & { [K in HeatingCaptureMark]?: CaptureTime } & {
  gas_leak_test_completed?: boolean;
  visual_inspection_completed?: boolean;
} & {
  /** The technician has submitted the group without a reading, for lack of an instrument. */
  [Submitted in `${string}_measurements_submitted`]?: boolean;
};
export type HeatingSource = { [K in HeatingKey]?: string | null };
export type HeatingTargets = { [K in HeatingTargetKey]?: Reading };

/** An airflow target in CFM per nominal ton; its band in fractions of it. */
export interface SuppliedTargets {
  airflow?: number;
  airflow_minus?: number;
  airflow_plus?: number;
}

export interface DiagnosticEntry {
  type: string;
  /** 1 above the band, 0 inside, -1 below, -10 without a value; none when there is no complete band. */
  target_ref: 1 | 0 | -1 | -10 | null | undefined;
  /** 1 when a value above its band is critical. */
  score: 0 | 1;
}

/** A fault that several readings point to; format 1 is a caution. */
export interface AnalysisItem {
  title: string;
  score: number;
  type: SystemFault;
  format: 0 | 1;
}

/** A finding on one quantity. */
export interface SingleFinding {
  title: string;
  score: 0 | 1;
  type: string;
}

export type FaultCounters = Record<SystemFault, number | undefined>;
export type DiagnosticKey = DataKey | 'power_evaporator';
export type Diagnostics = { [K in DiagnosticKey]?: DiagnosticEntry } & {
  system_wide: FaultCounters;
  minor_additional: { superheat_target_fixed_md?: DiagnosticEntry };
  multi_point_analysis?: AnalysisItem[];
  single_point_analysis?: SingleFinding[];
  /** The faults that the user has dismissed. */
  multi_point_analysis_cleared?: SystemFault[];
  stability_override?: boolean;
};
export type HeatingDiagnostics = { [K in HeatingKey]?: DiagnosticEntry };

/** The newest points of a trend, oldest first; a gap is null. */
export type Series = (number | null)[];
export type TrendLog = { time_start: number | null; time_elapsed: number[] } & Record<TrendSeries, Series>;
export type HeatingTrendLog = { time_start: number | null; time_elapsed: number[] } & Record<InitialHeatingKey, Series>;

export interface StabilityLimits {
  /** Length of the window of past values. */
  stability_sample_size: number;
  /** How many of the newest values are compared with the whole window. */
  stability_test_size: number;
  stability_standard_deviation: number;
  stability_mean: number;
}
export type StabilitySettings = {
  [L in keyof StabilityLimits]: Record<StabilityQuantity, number>;
};
export type StabilityWindows = Record<StabilityQuantity, number[]>;

export interface Weather {
  currently: { temperature?: Reading; humidity?: Reading; dewPoint?: Reading };
}

/** How far the engine has come with asking for weather and elevation. */
export interface WeatherLookUp {
  /** When the present look-up began, ms; 0 once it is over, undefined before the first. */
  begun?: number;
  /** The place of the newest look-up. Answers for an earlier place are ignored. */
  place?: object;
  /** Since when the weather is known, ms. */
  known?: number;
  /** The newest elevation, ft, and the pressure of the air there, psia. */
  air?: Record<'elevation' | 'pressure_atmospheric_actual', number>;
}

export interface EngineUnits {
  temperature: string;
  temperature_differential: string;
  pressure: string;
  capacity: string;
  weight: string;
  enthalpy: string;
  power: string;
}

/** A supply grill; the hood's next reading goes to the marked one. */
export interface Grill {
  airflow: Reading;
  grillToFill: boolean;
  /**
   * What a hood has read there: actual CFM, °F, percent; and the atmosphere, psia, by which `airflow` was worked out.
   */
  hood?: { airflow: Reading; temperature: Reading; humidity: Reading; atmosphere: Reading };
}

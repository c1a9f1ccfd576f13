/*
 * Supplies the starting values of the engine's cooling side: readings, findings, fault counters,
 * trend series and the windows that judge steadiness. All but the constants are functions, so that
 * each caller gets an object of its own to write into. The key lists come from `keys`, which keeps
 * these records in step with each other.
 */
import type { Data, Diagnostics, FaultCounters, StabilitySettings, StabilityWindows, TrendLog } from './families';
import {
  filled,
  INITIAL_DATA_KEYS,
  STABILITY_QUANTITIES,
  SYSTEM_FAULTS,
  TREND_SERIES,
  type DataKey,
  type StabilityQuantity,
} from './keys';

/** The power factor of compressors and most fans, where none has been measured. */
export const USUAL_POWER_FACTOR = 0.95;

/**
 * The defaults follow the spread because later keys win; placed before it, they would be
 * overwritten with undefined.
 */
export const initialData = (): Data => ({
  ...filled(INITIAL_DATA_KEYS, () => undefined),
  pressure_atmospheric: 14.696,
  power_factor: USUAL_POWER_FACTOR,
  power_factor_ahu: USUAL_POWER_FACTOR,
  calculated: {},
});

/**
 * Readings that get no entry among the initial findings.
 */
const NOT_JUDGED: readonly DataKey[] = ['pressure_atmospheric_actual', 'power_ahu', 'cop', 'hspf'];

export const noFaults = (): FaultCounters => filled(SYSTEM_FAULTS, () => 0);

/** The order of the keys decides between findings of equal score. */
export function initialDiagnostics(): Diagnostics {
  const diagnostics: Diagnostics = {
    system_wide: noFaults(),
    minor_additional: { superheat_target_fixed_md: undefined },
  };
  // Keys are added in the order of the list, which the ranking of equal scores relies on.
  for (const key of INITIAL_DATA_KEYS) {
    if (!NOT_JUDGED.includes(key)) diagnostics[key] = undefined;
    // Put in here rather than after the loop, so that it ranks directly behind `power_condenser`.
    if (key === 'power_condenser') diagnostics.power_evaporator = undefined;
  }
  return diagnostics;
}

export const emptyTrendLog = (): TrendLog => ({
  time_start: null,
  time_elapsed: [],
  ...filled(TREND_SERIES, () => []),
});

/**
 * The empty list is passed as a function, since a single shared array would mix the samples of
 * different quantities.
 */
export const emptyStabilityWindows = (): StabilityWindows => filled(STABILITY_QUANTITIES, () => []);
export const nothingStable = (): Record<StabilityQuantity, boolean> => filled(STABILITY_QUANTITIES, () => false);

/** When a quantity counts as steady. */
export const STABILITY_SETTINGS: StabilitySettings = {
  stability_sample_size: {
    temperature_split: 90,
    temperature_liquid_line: 25,
    superheat: 90,
    pressure_evaporator: 90,
    pressure_condenser: 90,
    temperature_leaving_dry_bulb: 45,
  },
  stability_test_size: {
    temperature_split: 15,
    temperature_liquid_line: 6,
    superheat: 15,
    pressure_evaporator: 15,
    pressure_condenser: 15,
    temperature_leaving_dry_bulb: 10,
  },
  stability_standard_deviation: {
    temperature_split: 0.2,
    temperature_liquid_line: 0.5,
    superheat: 0.5,
    pressure_evaporator: 0.5,
    pressure_condenser: 0.5,
    temperature_leaving_dry_bulb: 0.2,
  },
  stability_mean: {
    temperature_split: 0.3,
    temperature_liquid_line: 2,
    superheat: 1,
    pressure_evaporator: 2,
    pressure_condenser: 2,
    temperature_leaving_dry_bulb: 0.3,
  },
};

/*
 * Builds the blank readings, verdicts and trend of a heating test, as a new object on each call.
 */
import type { HeatingData, HeatingDiagnostics, HeatingTrendLog } from './families';
import { HEATING_DIAGNOSTIC_KEYS, INITIAL_HEATING_KEYS } from './heating-keys';
import { filled } from './keys';

export const initialHeatingData = (): HeatingData => ({
  ...filled(INITIAL_HEATING_KEYS, () => undefined),
  pressure_manifold_before_captured: false,
  pressure_manifold_after_captured: false,
  pressure_manifold_low_fire_captured: undefined,
});

export const initialHeatingDiagnostics = (): HeatingDiagnostics => filled(HEATING_DIAGNOSTIC_KEYS, () => undefined);

/**
 * The callback runs once per key, since one shared array would mix the points of all series.
 */
export const emptyHeatingTrendLog = (): HeatingTrendLog => ({
  time_start: null,
  time_elapsed: [],
  ...filled(INITIAL_HEATING_KEYS, () => []),
});

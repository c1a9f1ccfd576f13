/*
 * Pins down the verdicts and scores that the two compare functions give. Table rows build a band
 * of targets, put it and the value into a fixture engine, and compare the whole entry. Two further
 * cases change the engine after it is built: one its airflow unit, the other its heating targets.
 */
import { describe, expect, it } from 'vitest';
import type { DataKey, Reading } from '../state/keys';
import { engineWith } from '../fixtures/engine.fixture';
import { compareTargets, compareTargetsHeating } from './compare-targets';

/**
 * The low and high are distances from the target, not ends: 10 with 5 and 5 accepts 5 to 15, both
 * included.
 */
const band = (key: string, target: Reading, low: Reading, high: Reading, bottom: Reading = 0, top: Reading = 500) => ({
  [key]: target,
  [`${key}_ideal_low`]: low,
  [`${key}_ideal_high`]: high,
  [`${key}_lower_bounds`]: bottom,
  [`${key}_upper_bounds`]: top,
});

describe('a value against its band', () => {
  // Missing values give -10, while a text that is no number, or a band with a null bound, gives
  // undefined. Capacity 40000 exceeds 36000 yet gives 0, since more is no fault.
  it.each<[value: unknown, targets: Record<string, Reading>, verdict: number | undefined, score: number]>([
    [0, band('superheat', 5, 5, 5), 0, 0],
    [5, band('superheat', 10, 5, 5), 0, 0],
    [15, band('superheat', 10, 5, 5), 0, 0],
    [4.99, band('superheat', 10, 5, 5), -1, 0],
    ['15.01', band('superheat', '10', '5', '5'), 1, 0],
    [0.01, band('superheat', 0, 0, 0), 1, 0],
    [-0.01, band('superheat', 0, 0, 0), -1, 0],
    ['', band('superheat', 10, 5, 5), -10, 0],
    [NaN, band('superheat', 10, 5, 5), -10, 0],
    [null, band('superheat', 10, 5, 5), -10, 0],
    ['wet', band('superheat', 10, 5, 5), undefined, 0],
    [10, band('superheat', 10, 5, 5, 0, null), undefined, 0],
    [225, band('temperature_discharge_line', 225, 125, 0), 0, 0],
    [225.1, band('temperature_discharge_line', 225, 125, 0), 1, 1],
    [99.9, band('temperature_discharge_line', 225, 125, 0), -1, 0],
    [64.9, band('temperature_suction_line_condenser', 52, 6, 12), 1, 0],
    [65, band('temperature_suction_line_condenser', 52, 6, 12), 1, 1],
    [40, band('temperature_suction_line_condenser', 52, 6, 12), -1, 0],
    [40000, band('capacity_total', 36000, 3600, 0), 0, 0],
    [30000, band('capacity_total', 36000, 3600, 0), -1, 0],
  ])('%s in %o gives %s', (value, targets, verdict, score) => {
    // Relies on `band` putting the plain key first.
    const key = Object.keys(targets)[0] as DataKey;
    // The value also goes into the data, because the suction line's score is read from there.
    const engine = engineWith({ targets, data: { [key]: value } });
    expect(compareTargets(engine, value, key)).toEqual({ type: key, target_ref: verdict, score });
  });

  it.each([
    // A blower at half a watt per CFM is good in every unit.
    ['SCFM', 0.5, 0],
    ['m3/h', 0.5, 0],
    ['L/s', 0.5, 0],
    ['m3/h', 0.6, 1],
  ] as const)('a fan draw in W per CFM, seen in %s: %s', (unit, draw, verdict) => {
    const engine = engineWith({});
    engine.globalVars.units.airflow_units = unit;
    expect(compareTargets(engine, draw, 'power_fan_draw_ahu').target_ref).toBe(verdict);
  });

  it('a furnace is judged by its own targets', () => {
    const engine = engineWith({});
    // -0.05 lies below -0.03 - 0.01 = -0.04, hence -1.
    engine.targets_heating = band('draft', -0.03, 0.01, 0.01, -0.3, 0.3);
    expect(compareTargetsHeating(engine, -0.05, 'draft')).toEqual({ type: 'draft', target_ref: -1, score: 0 });
  });
});

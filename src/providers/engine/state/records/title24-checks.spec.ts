/*
 * Checks that the fan draw verdict holds in each airflow unit: 0.5 per CFM passes, 0.6 fails.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../create-engine';

it.each([
  ['SCFM', 1],
  ['m3/h', 1.7],
  ['L/s', 0.47],
] as const)('judges the same blower alike in %s', (unit, perCfm) => {
  const { engine, globals } = createEngine();
  globals.units.airflow_units = unit;
  // In m3/h, 0.5 / 1.7 gives about 0.29.
  engine.data.power_fan_draw_ahu = 0.5 / perCfm;
  expect(engine.t24FanWattDrawTest()).toBe('Pass');
  engine.data.power_fan_draw_ahu = 0.6 / perCfm;
  expect(engine.t24FanWattDrawTest()).toBe('Fail');
});

/*
 * Checks the rules for adjusting a gas valve with plain objects, without an engine or an
 * instrument: which slot a live pressure fills, how the gas input follows the pressure, and which
 * pressure the low fire should aim at.
 */
import { expect, it } from 'vitest';
import type { HeatingData } from '../engine/state/families';
import { aimLowFire, manifoldSlot, rescaleGasInput } from './manifold-sequence';

/**
 * Any truthy value will do as a mark, since the sequence asks only whether one is set.
 */
const BEFORE = { pressure_manifold_before_captured: 1 };
const AFTER = { ...BEFORE, pressure_manifold_after_captured: 1 };
const LOW = { pressure_manifold_low_fire_captured: 1 };

// With two stages the order is before, low fire, after; with one stage the low fire is left out.
// Null means that the live pressure is not stored.
it.each([
  [{}, '', true, 'pressure_manifold_before'],
  [BEFORE, '', false, 'pressure_manifold_after'],
  // The high fire's gas input would fall with the pressure of a furnace that goes down to its low fire.
  [BEFORE, '', true, null],
  [AFTER, '', false, null],
  [{ ...BEFORE, ...LOW }, '', true, 'pressure_manifold_after'],
  [{}, '_low_fire', true, 'pressure_manifold_low_fire'],
  [{ ...BEFORE, ...LOW }, '_low_fire', true, null],
] as const)('with %o at the stage "%s" (two stages: %s) the reading fills %s', (marks, stage, hasStages, slot) =>
  expect(manifoldSlot(marks, stage, hasStages)).toBe(slot),
);

it('the gas input goes with the root of the pressure, and has no value without a clocked one', () => {
  const data: HeatingData = { gas_input_before: 100_000, pressure_manifold_before: 3.5, pressure_manifold_after: 3.2 };
  rescaleGasInput(data, 'pressure_manifold_after');
  // 100,000 × √(3.2 / 3.5).
  expect(data.gas_input).toBeCloseTo(95_618.29, 2);
  data.gas_input_before = null;
  rescaleGasInput(data, 'pressure_manifold_after');
  expect(data.gas_input).toBeNull();
});

it('behind a valve that follows the fan, the pressure says nothing about the gas input', () => {
  const data: HeatingData = { gas_input_before: 99_474, pressure_manifold_before: -0.02 };
  // Without the limit for small pressures, -0.03 against -0.02 would give a ratio of 1.5 and raise
  // the input to about 121,830, while 0.01 would put a negative number under the root.
  for (const pressure of [-0.03, 0.01]) {
    data.pressure_manifold_after = data.pressure_manifold_low_fire = pressure;
    rescaleGasInput(data, 'pressure_manifold_after');
    rescaleGasInput(data, 'pressure_manifold_low_fire');
    expect([data.gas_input, data.gas_input_low_fire]).toEqual([99_474, null]);
  }
});

// In the second row the burner reaches 97.5 percent of its rating, but near sea level that does
// not lower the aim: 3.5 × (52,000 / 78,000)² = 1.556.
it.each([
  // 3.5 × (52,000 / 80,000)²
  ['at sea level', 0, 80_000, 80_000, 1.479],
  ['of a burner that was set a little low', 0, 78_000, 80_000, 1.556],
  // As much less as the high fire burns.
  ['in thin air', 5_280, 64_000, 80_000, 1.479],
  // 3.5 × (52,000 × 0.7888 / 64,000)²
  ['in thin air, without the rating of the high fire', 5_280, 64_000, undefined, 1.438],
])('the low fire aims at its own share of the input %s', (_of, elevation, gas_input, gas_input_rated, pressure) => {
  const engine = {
    data: { elevation },
    data_heating: { gas_input, pressure_manifold_after: 3.5 },
    targets_heating: {},
  };
  // The low fire's rating is given as text, as a plate may hold it, and has to be turned into a
  // number.
  aimLowFire(engine, { gas_input_rated, gas_input_rated_low_fire: '52000' });
  expect(engine.targets_heating).toEqual({ pressure_manifold_low_fire: expect.closeTo(pressure, 3) });
});

it.each([
  ['none', undefined, null],
  ["its plate's", '1.7', 1.7],
])('after a slip at the meter, the low fire has %s target', (_, gas_manifold_pressure_low_fire, pressure) => {
  // The 12.7 is 3.5 × (80,000 / 42,000)², too high to be believed, so the measured input is not
  // used. The old target of 5.4 must be replaced even when the plate offers nothing.
  const engine = {
    data: {},
    data_heating: { gas_input: 42_000, pressure_manifold_after: 3.5 },
    targets_heating: { pressure_manifold_after: 12.7, pressure_manifold_low_fire: 5.4 },
  };
  aimLowFire(engine, { gas_input_rated: 80_000, gas_input_rated_low_fire: 52_000, gas_manifold_pressure_low_fire });
  expect(engine.targets_heating.pressure_manifold_low_fire).toBe(pressure);
});

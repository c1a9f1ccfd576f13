import { expect, it } from 'vitest';
import type { HeatingData } from '../engine/state/families';
import { manifoldSlot, rescaleGasInput } from './manifold-sequence';

const BEFORE = { pressure_manifold_before_captured: 1 };
const AFTER = { ...BEFORE, pressure_manifold_after_captured: 1 };
const LOW = { pressure_manifold_low_fire_captured: 1 };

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
  expect(data.gas_input).toBeCloseTo(95_618.29, 2);
  data.gas_input_before = null;
  rescaleGasInput(data, 'pressure_manifold_after');
  expect(data.gas_input).toBeNull();
});

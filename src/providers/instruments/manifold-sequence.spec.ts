import { expect, it } from 'vitest';
import type { HeatingData } from '../engine/state/families';
import { manifoldSlot, rescaleGasInput } from './manifold-sequence';

const BEFORE = { pressure_manifold_before_captured: 1 };
const AFTER = { ...BEFORE, pressure_manifold_after_captured: 1 };
const LOW = { pressure_manifold_low_fire_captured: 1 };

it.each([
  [{}, '', 'pressure_manifold_before'],
  [BEFORE, '', 'pressure_manifold_after'],
  [BEFORE, '_cell_2', 'pressure_manifold_after'],
  [AFTER, '', undefined],
  [{}, '_low_fire', 'pressure_manifold_low_fire'],
  [{ ...BEFORE, ...LOW }, '_low_fire', undefined],
] as const)('with %o at the stage "%s" the reading fills %s', (marks, stage, slot) =>
  expect(manifoldSlot(marks, stage)).toBe(slot),
);

it('the gas input goes with the root of the pressure, and has no value without a clocked one', () => {
  const data: HeatingData = { gas_input_before: 100_000, pressure_manifold_before: 3.5, pressure_manifold_after: 3.2 };
  rescaleGasInput(data, 'pressure_manifold_after');
  expect(data.gas_input).toBeCloseTo(95_618.29, 2);
  data.gas_input_before = null;
  rescaleGasInput(data, 'pressure_manifold_after');
  expect(data.gas_input).toBeNull();
});

import { nonZero } from '../engine/formulas/amounts';
import { hasReading, isEntered } from '../engine/formulas/presence';
import type { HeatingData, HeatingTargets } from '../engine/state/families';
import type { StageSuffix } from '../engine/state/heating-keys';
import { captureMark, type Reading } from '../engine/state/keys';
import { isOutOfReach, leastShare } from '../engine/targets/furnace-zones';
import type { EquipmentRecord } from '../global-vars/records';

/** The manifold pressures between which a gas valve is adjusted. */
export const MANIFOLD_SLOTS = [
  'pressure_manifold_before',
  'pressure_manifold_after',
  'pressure_manifold_low_fire',
] as const;
export type ManifoldSlot = (typeof MANIFOLD_SLOTS)[number];

/** The slot that a live manifold pressure fills, or null when the sequence takes none. */
export function manifoldSlot(data: HeatingData, stage: StageSuffix, hasStages: boolean): ManifoldSlot | null {
  const needsLowFire = !data.pressure_manifold_low_fire_captured;
  if (stage === '_low_fire') return needsLowFire ? 'pressure_manifold_low_fire' : null;
  if (!data.pressure_manifold_before_captured) return 'pressure_manifold_before';
  // The furnace is often turned to its low fire before the screen: the high fire's gas input must not fall with it.
  if (hasStages && needsLowFire) return null;
  return data.pressure_manifold_after_captured ? null : 'pressure_manifold_after';
}

/**
 * The slot that a manifold pressure fills which was typed for the high fire: that of the first step that is still open.
 */
export const typedSlot = (data: HeatingData, hasStages: boolean): ManifoldSlot | undefined =>
  MANIFOLD_SLOTS.slice(0, hasStages ? 2 : 3).find((slot) => !data[captureMark(slot)]);

/** Gas flows with the root of the pressure. */
export function inputAt(input: Reading, pressure: Reading, clockedPressure: Reading): number | null {
  if (![input, pressure, clockedPressure].every(hasReading)) return null;
  const rescaled = Number(input) * Math.sqrt(Number(pressure) / Number(clockedPressure));
  return Number.isFinite(rescaled) ? rescaled : null;
}

interface Adjustment {
  data: { elevation?: Reading };
  data_heating: HeatingData;
  targets_heating: HeatingTargets;
}

/**
 * The manifold pressure at which the low fire should have its rated input, once the valve has been adjusted. In thin air
 * it burns less than that, as the high fire does. A slip at the meter leaves the plate's pressure.
 */
export function aimLowFire(
  { data: { elevation }, data_heating: data, targets_heating: targets }: Adjustment,
  plate: EquipmentRecord = {},
): void {
  const input = Number(data.gas_input);
  const share = Math.max(input / (nonZero(plate.gas_input_rated) ?? Infinity), leastShare(nonZero(elevation)));
  const rated = Number(plate.gas_input_rated_low_fire || NaN) * Math.min(share, 1);
  const lowFire = Number(data.pressure_manifold_after) * (rated / input) ** 2;
  const isKnown = Number.isFinite(lowFire) && !isOutOfReach(nonZero(targets.pressure_manifold_after), plate);
  targets.pressure_manifold_low_fire = isKnown ? lowFire : (nonZero(plate.gas_manifold_pressure_low_fire) ?? null);
}

/** inH2O. Behind a valve that follows the fan there is less than this, whatever gas flows. */
const LEAST_MANIFOLD = 0.2;

/** Brings the gas input in line with the pressure in a slot that has just been filled. */
export function rescaleGasInput(data: HeatingData, slot: ManifoldSlot): void {
  const { pressure_manifold_before: before, pressure_manifold_after: after } = data;
  if (isEntered(before) && Number(before) < LEAST_MANIFOLD) {
    if (slot === 'pressure_manifold_after') data.gas_input = data.gas_input_before;
    if (slot === 'pressure_manifold_low_fire') data.gas_input_low_fire = null;
    return;
  }
  if (slot === 'pressure_manifold_after') data.gas_input = inputAt(data.gas_input_before, after, before);
  if (slot === 'pressure_manifold_low_fire')
    data.gas_input_low_fire = inputAt(
      data.gas_input,
      data.pressure_manifold_low_fire,
      // Without an adjustment the meter was clocked at the pressure before it.
      hasReading(after) ? after : before,
    );
}

import type { Reading } from '../state/keys';
import { BAND_PARTS, bandKey, type BandPart, type TargetQuantity } from '../state/target-keys';
import type { Targets } from '../state/families';
import { readingOf, type Amount } from '../formulas/amounts';

/** Writes a target and how far its ideal zone reaches below and above it. */
export function setIdeal(targets: Targets, quantity: TargetQuantity, target: Amount, low: Amount, high: Amount): void {
  targets[quantity] = readingOf(target);
  targets[bandKey(quantity, '_ideal_low')] = readingOf(low);
  targets[bandKey(quantity, '_ideal_high')] = readingOf(high);
}

/** A reach that never goes below 0 on the gauge. */
export const downToZero = (target: Amount, reach: number): Amount =>
  target !== undefined && target >= reach ? reach : target;

/** Writes the ends of a quantity's gauge scale. */
export function setGauge(targets: Targets, quantity: TargetQuantity, bottom: Amount, top: Amount): void {
  targets[bandKey(quantity, '_lower_bounds')] = readingOf(bottom);
  targets[bandKey(quantity, '_upper_bounds')] = readingOf(top);
}

/** A complete band, in the unit in which the engine holds the quantity. */
export interface TargetBand {
  target: number;
  /** The ends of the ideal zone. */
  idealFrom: number;
  idealTo: number;
  /** The ends of the gauge scale. */
  bottom: number;
  top: number;
}

/** The band of a quantity, or undefined while one of its five values is missing. */
export function readBand(targets: Partial<Record<string, Reading>>, quantity: string): TargetBand | undefined {
  const target = readingOf(targets[quantity]);
  if (target === undefined) return undefined;
  const [low, high, bottom, top] = BAND_PARTS.map((part: BandPart) => readingOf(targets[bandKey(quantity, part)]));
  if (low === undefined || high === undefined || bottom === undefined || top === undefined) return undefined;
  return { target, idealFrom: target - low, idealTo: target + high, bottom, top };
}

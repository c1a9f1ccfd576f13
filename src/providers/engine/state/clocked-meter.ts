/*
 * Copies the clocked time and the manifold pressure targets out of an engine, and writes such a
 * copy back into one.
 */
import type { HeatingTargets } from './families';
import type { ClockedMeter, Values } from './held-readings';

interface Clocked {
  gas_clock_time: number;
  targets_heating: HeatingTargets;
}

export const manifoldTargets = (targets: object = {}): Values =>
  Object.fromEntries(Object.entries(targets).filter(([key]) => key.startsWith('pressure_manifold')));

export const clockedMeter = ({ gas_clock_time: time, targets_heating }: Clocked): ClockedMeter => ({
  time,
  targets: manifoldTargets(targets_heating),
});

export function takeClocked(engine: Clocked, { time, targets }: ClockedMeter): void {
  engine.gas_clock_time = time;
  // Merges into the existing targets, so those for other quantities stay as they are.
  Object.assign(engine.targets_heating, targets);
}

/*
 * Feeds made-up samples through `runStability` and checks when a quantity counts as settled.
 * `system` builds one state whose windows persist between calls of `run`, so the passes within a
 * test add up and their order matters.
 */
import { expect, it } from 'vitest';
import { emptyStabilityWindows, nothingStable, STABILITY_SETTINGS } from '../state/cooling-defaults';
import { runStability, type StabilityState } from './stability';

const STEADY = {
  temperature_split: 20,
  temperature_liquid_line: 95,
  superheat: 12,
  pressure_evaporator: null,
  pressure_condenser: 350,
  temperature_leaving_dry_bulb: 55,
};

function system() {
  const state = {
    settings: STABILITY_SETTINGS,
    datalog_stability: emptyStabilityWindows(),
    stable: nothingStable(),
    stability_data: {} as StabilityState['stability_data'],
  };
  // Readings given here replace those in `STEADY` for these passes only. An explicit `undefined`
  // replaces too, which is how a test clears a reading.
  const run = (passes: number, readings: Partial<Record<keyof typeof STEADY, number | null | undefined>> = {}) => {
    for (let i = 0; i < passes; i++) runStability(Object.assign(state, { data: { ...STEADY, ...readings } }));
  };
  return { state, run };
}

it('calls a quantity stable once its window is full, also without a gauge', () => {
  const { state, run } = system();
  run(24);
  expect(Object.values(state.stable)).not.toContain(true);
  run(1);
  expect(state.stable).toMatchObject({ temperature_liquid_line: true, temperature_split: false });
  run(65);
  expect(Object.values(state.stable)).not.toContain(false);
  // Six quantities with four statistics each.
  expect(Object.keys(state.stability_data)).toHaveLength(24);
});

it('a quantity is not stable when its scatter has changed, though its mean has not', () => {
  const { state, run } = system();
  run(90);
  run(1, { temperature_split: 22 });
  const { mean_temperature_split, test_mean_temperature_split, sd_temperature_split, test_sd_temperature_split } =
    state.stability_data;
  // One 22 among 90 samples moves the whole mean by 2/90, but that of the newest 15 by 2/15. The
  // means differ by about 0.11, the deviations by about 0.29.
  expect(mean_temperature_split).toBeCloseTo(20 + 2 / 90, 9);
  expect(test_mean_temperature_split).toBeCloseTo(20 + 2 / 15, 9);
  expect(sd_temperature_split).toBeCloseTo(0.2096, 4);
  expect(test_sd_temperature_split).toBeCloseTo(0.4989, 4);
  expect(state.stable.temperature_split).toBe(false);
  expect(state.stable.superheat).toBe(true);
});

it('a quantity is not stable until a cleared reading has left its window', () => {
  const { state, run } = system();
  run(90);
  run(1, { superheat: undefined });
  // `undefined` enters the window as NaN, which spoils each mean. After 89 more samples it is the
  // oldest of the 90, and the next pass pushes it out.
  run(89);
  expect(state.stable.superheat).toBe(false);
  run(1);
  expect(state.stable.superheat).toBe(true);
});

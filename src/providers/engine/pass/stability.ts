import { mathsAverage, mathsStandardDeviation } from '../formulas/statistics';
import type { StabilitySettings, StabilityWindows } from '../state/families';
import { STABILITY_QUANTITIES, type Reading, type StabilityQuantity } from '../state/keys';

export interface StabilityState {
  readonly data: { readonly [Q in StabilityQuantity]?: Reading };
  readonly settings: StabilitySettings;
  readonly datalog_stability: StabilityWindows;
  readonly stable: Record<StabilityQuantity, boolean>;
  /** Per quantity the mean and the deviation of its window, and of the newest part of it. */
  stability_data: Partial<Record<string, number>>;
}

/**
 * Takes one sample of each watched quantity and judges which have settled: those whose newest samples have the same
 * level and the same scatter as the whole window, once that is full. An empty reading counts as 0, since a system may
 * be tested without that gauge; a cleared one keeps its quantity unsettled until it has left the window.
 */
export function runStability(state: StabilityState): void {
  const { data, settings, datalog_stability, stable } = state;
  const statistics: Partial<Record<string, number>> = {};

  for (const quantity of STABILITY_QUANTITIES) {
    const size = settings.stability_sample_size[quantity];
    const window = datalog_stability[quantity];
    while (window.length >= size) window.shift();
    window.push(Number(data[quantity]));

    const newest = window.slice(-settings.stability_test_size[quantity]);
    const mean = mathsAverage(window);
    const deviation = mathsStandardDeviation(window);
    const testMean = mathsAverage(newest);
    const testDeviation = mathsStandardDeviation(newest);

    statistics[`mean_${quantity}`] = mean;
    statistics[`sd_${quantity}`] = deviation;
    statistics[`test_mean_${quantity}`] = testMean;
    statistics[`test_sd_${quantity}`] = testDeviation;
    stable[quantity] =
      window.length === size &&
      Math.abs(mean - testMean) < settings.stability_mean[quantity] &&
      Math.abs(deviation - testDeviation) < settings.stability_standard_deviation[quantity];
  }
  state.stability_data = statistics;
}

import type { CalculationSide } from '../calculations/pass/calculation-side';

/** Runs a pass and moves the gauges. */
export function recalculate(engine: CalculationSide): void {
  engine.runCalculations();
  engine.screen.updatePoints();
}

/** The same for a furnace or boiler. */
export function recalculateHeating(engine: CalculationSide): void {
  engine.checkHeatingTargets();
  engine.screen.updatePoints();
}

import { checkHeatingTargets } from './heating-pass';
import type { EngineState } from '../state/engine-state';

/** Runs a pass after an entry and moves the gauges. The guided charge follows each pass, so the engine itself runs it. */
export function recalculate(engine: EngineState): void {
  engine.runCalculations(undefined, true);
  engine.screen.updatePoints();
}

/** The same for a furnace or boiler. */
export function recalculateHeating(engine: EngineState): void {
  checkHeatingTargets(engine);
  engine.screen.updatePoints();
}

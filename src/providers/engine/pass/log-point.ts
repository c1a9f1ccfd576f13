import type { EngineState } from '../state/engine-state';
import { knownData } from '../state/known-reading';
import { appendHeatingTrendPoint, appendTrendPoint } from './trend-log';

/** The chart catches up from the log when the app comes back to the front. */
function draw({ globalVars, screen, activeBottomView }: EngineState): void {
  if (!globalVars.isInBackground) screen.routeAddPoint(activeBottomView);
}

/** Adds the current readings to the trend. */
export function logData(engine: EngineState): void {
  appendTrendPoint(engine.datalog, knownData(engine), engine.collaborators.clock.now());
  draw(engine);
}

export function logDataHeating(engine: EngineState): void {
  appendHeatingTrendPoint(engine.datalog_heating, engine.data_heating, engine.collaborators.clock.now());
  draw(engine);
}

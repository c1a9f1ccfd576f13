import type { EngineState } from '../state/engine-state';
import { firingKey } from '../state/heating-stage';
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
  const { active_heating_stage_or_cell: stage, collaborators, data_heating: data, datalog_heating } = engine;
  const pressure_manifold = data[firingKey('pressure_manifold', stage)];
  appendHeatingTrendPoint(datalog_heating, { ...data, pressure_manifold }, collaborators.clock.now());
  draw(engine);
}

import { beginSystem } from './resets';
import type { RecordsState } from '../saved-tests/records-state';
import { leaveAnalyzer } from '../state/left-analyzer';
import { initialTitle24 } from '../state/title24';

/** Drops what was read on the previous unit, when the active project turns to another one. */
export function beginUnit(engine: RecordsState): void {
  const { energystar, title24, user_supplied_targets } = engine;
  engine.enteredHalf = engine.inHand = undefined;
  const project = engine.globalVars.projectOf();
  delete project?.stage_left;
  delete project?.measured_since;
  leaveAnalyzer(engine);
  beginSystem(engine);
  // These come from the project's forms, and stay.
  Object.assign(engine, { energystar, title24, user_supplied_targets });
  title24.duct_test = initialTitle24().duct_test;
}

import { beginSystem } from '../state/resets';
import type { RecordsState } from './records-state';
import { letGoOfStoredTest } from './test-half';
import { dropFurnaceReadings } from './unsaved-readings';

/** The active project has another unit: what was read on the one before, and its charge, say nothing about it. */
export function beginUnit(engine: RecordsState): void {
  const { energystar, globalVars, title24, user_supplied_targets } = engine;
  const project = globalVars.projectOf();
  letGoOfStoredTest(engine);
  engine.enteredHalf = engine.inHand = undefined;
  delete project?.guided_charge;
  dropFurnaceReadings(project);
  beginSystem(engine);
  // What the project's forms say, and its ducts.
  Object.assign(engine, { energystar, title24, user_supplied_targets });
}

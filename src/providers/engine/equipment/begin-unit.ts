import { beginSystem } from './resets';
import type { RecordsState } from '../saved-tests/records-state';
import { letGoOfStoredTest } from '../saved-tests/test-half';
import { dropFurnaceReadings } from '../saved-tests/test-in-hand';
import { initChargeAirflow } from '../state/charge-reset';
import { initialTitle24 } from '../state/title24';

/** The active project has another unit: what was read on the one before says nothing about it. */
export function beginUnit(engine: RecordsState): void {
  const { energystar, globalVars, title24, user_supplied_targets } = engine;
  const project = globalVars.projectOf();
  letGoOfStoredTest(engine);
  engine.enteredHalf = engine.inHand = undefined;
  dropFurnaceReadings(project);
  beginSystem(engine);
  // What the project's forms say.
  Object.assign(engine, { energystar, title24, user_supplied_targets });
  title24.duct_test = initialTitle24().duct_test;
}

/** The same where nothing was read: its charge and the test of its ducts are the next one's own. */
export function beginWork(engine: RecordsState): void {
  initChargeAirflow(engine);
  engine.title24.duct_test = initialTitle24().duct_test;
}

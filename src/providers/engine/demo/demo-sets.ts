/*
 * Loads a fixed set into the engine as copies, so that a running demo cannot alter the shared
 * constants. Both loaders call beginDemo before they overwrite anything, register the new readings
 * object in demoReadings and pass the set's values to markDemo.
 */
import type { EngineState } from '../state/engine-state';
import { STAGING } from '../../global-vars/records';
import { recalculateHeating } from '../pass/recalculate';
import { isQuickTest } from '../equipment/resets';
import { reapplySystem } from '../system/system-choices';
import { beginDemo, lendToRecord, markDemo } from '../equipment/running-demo';
import { DEMO_FURNACE, DEMO_FURNACE_DATA, DEMO_SETS, DEMO_SYSTEM, type DemoName, type DemoSet } from './demo-data';

/** The demo's system takes the place of the quick-tests one; a customer's system is never touched. */
function takeDemoSystem(engine: EngineState, { metering_device, targets, recorded, refrigerant }: DemoSet): void {
  Object.assign(engine, DEMO_SYSTEM, { metering_device });
  Object.assign(engine.targets, targets);
  const { efficiency_seasonal } = DEMO_SYSTEM;
  // Only a set with a record of its own, such as refrigeration, lends its refrigerant too; the
  // others lend just the seasonal efficiency.
  lendToRecord(engine, { efficiency_seasonal, ...(recorded && { refrigerant: { ...refrigerant } }) }, recorded);
}

/** Replaces all readings by a fixed set; the pass follows once the caller has set the mode. */
export function loadDemoSet(engine: EngineState, name: DemoName): void {
  const set: DemoSet = DEMO_SETS[name];
  beginDemo(engine);
  engine.refrigerant = { ...set.refrigerant };
  if (isQuickTest(engine)) takeDemoSystem(engine, set);
  engine.source = {};
  // These describe the place, not the demo, and must be taken out before the readings are
  // replaced.
  const { pressure_atmospheric, pressure_atmospheric_actual, elevation } = engine.data;
  engine.data = { ...set.data, pressure_atmospheric, pressure_atmospheric_actual, elevation, calculated: {} };
  engine.demoReadings.add(engine.data);
  reapplySystem(engine);
  markDemo(engine, { data: set.data });
}

export function gasFurnaceDemoData(engine: EngineState): void {
  beginDemo(engine);
  if (engine.globalVars.activeProject === STAGING) lendToRecord(engine, DEMO_FURNACE);
  markDemo(engine, { data_heating: DEMO_FURNACE_DATA });
  engine.targets_heating.pressure_manifold_after = 3.5;
  engine.data_heating = { ...DEMO_FURNACE_DATA };
  engine.demoReadings.add(engine.data_heating);
  // Runs after the present call has finished, so a caller can still set the mode.
  setTimeout(() => recalculateHeating(engine));
}

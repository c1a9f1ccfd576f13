import { calculateWithSystem } from '../../../providers/engine/equipment/active-system';
import { recalculateHeating } from '../../../providers/engine/pass/recalculate';
import { keepMode } from '../../../providers/engine/pass/test-mode';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { unitOf } from '../../../providers/global-vars/project-types';

/**
 * Turns to one of the two tests of a contractor's unit, each of which has a mode of its own. False for any other
 * project.
 */
export function turnToUnitTest(engine: RAVAzedavo, vars: GlobalVars, test: 'cooling' | 'heating'): boolean {
  const heats = unitOf(vars.projectOf()?.specialProjectType)?.heats;
  if (!heats) return false;
  engine.turnToTest(test);
  vars.mode = engine.mode = test === 'cooling' ? 'efficiency' : heats === 'gas' ? 'Gas Furnace' : 'Heat Pump';
  // After a restart, the mode tells which of the two tests the readings belong to.
  keepMode(engine);
  if (vars.mode === 'Gas Furnace') {
    // After a restart, submitted readings are only in the project.
    engine.takeFurnaceReadings();
    recalculateHeating(engine);
  }
  calculateWithSystem(engine);
  return true;
}

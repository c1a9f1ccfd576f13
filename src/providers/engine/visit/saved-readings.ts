import { takeEntries } from '../equipment/active-system';
import { halfInHand, unsavedOf } from '../saved-tests/test-in-hand';
import type { RecordsState } from '../saved-tests/records-state';
import { keptCharge } from '../state/charge-progress';
import { makeHeatingActive } from '../state/heating-stage';
import { submittedOf } from '../state/submitted-readings';
import { dropHeld } from './fresh-readings';
import { areSaved, heldReadings, NOTHING, withOther } from './gather-held';

/**
 * Takes those readings off a project's gauges that a saved test holds: the technician comes back on another day, and
 * the app may have stayed open. Unsaved ones stay. `since`: see `areSaved`.
 */
export function dropSaved(engine: RecordsState, since: number): void {
  const { globalVars, inHand } = engine;
  const project = globalVars.projectOf();
  if (!project) return;
  // A utility program's test goes on for days, until it is complete.
  const isOfProgram = globalVars.projectIsZUZ();
  if (isOfProgram && !project[`ac_system_${halfInHand(engine)}_completed`]) return;
  engine.enteredHalf = undefined;
  let isChanged = false;
  const dropFrom = (gauges: RecordsState): void => {
    const held = heldReadings(gauges) ?? NOTHING;
    dropHeld(gauges, held, (family, key) => {
      // What was submitted for a furnace expires by itself.
      if (family === 'data_heating' && submittedOf(gauges, key)) return false;
      const isSaved = areSaved(engine, { ...NOTHING, [family]: { [key]: held[family][key] } }, since);
      isChanged ||= isSaved;
      return isSaved;
    });
  };
  dropFrom(engine);
  for (const [test, readings] of (!isOfProgram && inHand?.aside) || []) {
    const gauges = withOther(engine, readings);
    dropFrom(gauges);
    inHand!.aside.set(test, unsavedOf(gauges));
  }
  // The next reading is typed at the first circuit or stage, unless the charge goes on at another one.
  if (!heldReadings(engine) && !keptCharge(engine)) {
    engine.circuit_number = '';
    makeHeatingActive(engine, '');
  }
  if (isChanged) takeEntries(engine);
}

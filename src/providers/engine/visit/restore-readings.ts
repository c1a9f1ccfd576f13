import type { RecordsState } from '../saved-tests/records-state';
import { resumeTestHalf } from '../saved-tests/test-half';
import { beginTest, unsavedOf } from '../saved-tests/test-in-hand';
import { takeClocked } from '../state/clocked-meter';
import type { HeldReadings, Values } from '../state/held-readings';
import { bringBack } from '../state/live-readings';
import { submittedOf, withLastingLabels } from '../state/submitted-readings';
import { returnSubmitted } from '../state/taken-off';
import { withOther, type WaitingReadings } from './gather-held';

/** Puts readings back on the gauges, as `heldReadings` has gathered them. */
export function restoreReadings(engine: RecordsState, held: HeldReadings): void {
  const { calculated, clocked, clocking, data_heating, grills, half, source_heating } = held;
  engine.gas_clock_started = clocking;
  if (half) resumeTestHalf(engine, half);
  const gauges: Values = engine.data_heating;
  const isSubmitted = (key: string): boolean => gauges[key] === submittedOf(engine, key)?.value;
  // A reading that an instrument sends by now is newer. One that the project has brought back isn't.
  const [cooling, heating]: Values[] = [{ ...engine.source }, { ...engine.source_heating }];
  bringBack(engine, 'cooling', held, (key) => !!cooling[key]);
  const furnace = withLastingLabels(data_heating, source_heating);
  bringBack(engine, 'heating', furnace, (key) => !!heating[key] && !isSubmitted(key));
  Object.assign((engine.data.calculated ??= {}), calculated);
  if (held.submitted) returnSubmitted(engine, held.submitted);
  if (grills.length) engine.grills = grills;
  if (clocked) takeClocked(engine, clocked);
}

/** Lets readings of the project's other tests wait again after a restart, until the technician turns to those tests. */
export function putAside(engine: RecordsState, { inHand, others }: WaitingReadings): void {
  const aside = Object.entries(others).map(([test, held]) => {
    const other = withOther(engine);
    beginTest(other, test);
    restoreReadings(other, held);
    return [test, unsavedOf(other)] as const;
  });
  engine.inHand = { projectKey: engine.globalVars.activeProject, test: inHand, aside: new Map(aside) };
}

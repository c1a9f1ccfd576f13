/*
 * Fills a separate object from `withOther` with the held readings of each waiting test, then keeps
 * what `unsavedOf` takes from it under that test's key, beside the test in hand.
 */
import type { RecordsState } from '../saved-tests/records-state';
import { resumeTestHalf } from '../saved-tests/test-half';
import { beginTest, unsavedOf } from '../saved-tests/test-in-hand';
import { takeClocked } from '../state/clocked-meter';
import { withLastingLabels } from '../state/submitted-readings';
import { withOther, type WaitingReadings } from './gather-held';

/** After a restart, what was read for other tests waits again until the technician turns to them. */
export function putAside(engine: RecordsState, { inHand, others }: WaitingReadings): void {
  const aside = Object.entries(others).map(([test, held]) => {
    const other = withOther(engine);
    beginTest(other, test);
    if (held.half) resumeTestHalf(other, held.half);
    Object.assign(other.data, held.data);
    Object.assign(other.source, held.source);
    const furnace = withLastingLabels(held.data_heating, held.source_heating);
    Object.assign(other.data_heating, furnace.data);
    Object.assign(other.source_heating, furnace.source);
    // Merged into what is there, so calculated values that the held ones don't name stay.
    Object.assign((other.data.calculated ??= {}), held.calculated);
    if (held.grills.length) other.grills = held.grills;
    if (held.clocked) takeClocked(other, held.clocked);
    // Set even when nothing is held, and after `takeClocked`, so the held value has the last word.
    other.gas_clock_started = held.clocking;
    return [test, unsavedOf(other)] as const;
  });
  // Replaces `inHand` as a whole: tests set aside in it earlier are not carried over.
  engine.inHand = { projectKey: engine.globalVars.activeProject, test: inHand, aside: new Map(aside) };
}

import type { RecordsState } from '../saved-tests/records-state';
import { resumeTestHalf } from '../saved-tests/test-half';
import { beginTest, unsavedOf } from '../saved-tests/test-in-hand';
import { takeClocked } from '../state/clocked-meter';
import { withOther, type WaitingReadings } from './gather-held';

/** After a restart, what was read for other tests waits again until the technician turns to them. */
export function putAside(engine: RecordsState, { inHand, others }: WaitingReadings): void {
  const aside = Object.entries(others).map(([test, held]) => {
    const other = withOther(engine);
    beginTest(other, test);
    if (held.half) resumeTestHalf(other, held.half);
    for (const family of ['data', 'source', 'data_heating', 'source_heating'] as const)
      Object.assign(other[family], held[family]);
    Object.assign((other.data.calculated ??= {}), held.calculated);
    if (held.grills.length) other.grills = held.grills;
    if (held.clocked) takeClocked(other, held.clocked);
    other.gas_clock_started = held.clocking;
    return [test, unsavedOf(other)] as const;
  });
  engine.inHand = { projectKey: engine.globalVars.activeProject, test: inHand, aside: new Map(aside) };
}

import type { EngineState } from '../state/engine-state';
import type { FaultCounters } from '../state/families';
import type { SystemFault } from '../state/keys';

/** From so many votes on a fault is listed. */
export const SHOWS = 2;

export const isListed = (counters: FaultCounters, fault: SystemFault): boolean => (counters[fault] ?? 0) >= SHOWS;

/** Raises a fault to what is listed, unless the user has cleared it. */
export function show({ diagnostics }: EngineState, fault: SystemFault): void {
  const { system_wide: faults, multi_point_analysis_cleared: cleared } = diagnostics;
  if (!cleared?.includes(fault)) faults[fault] = Math.max(faults[fault] ?? 0, SHOWS);
}

/** Lists faults in the order in which they are given, whatever the votes say, unless the user has cleared them. */
export function listInOrder(engine: EngineState, found: readonly SystemFault[]): void {
  const { system_wide: faults, multi_point_analysis_cleared: cleared } = engine.diagnostics;
  const listed = found.filter((fault) => !cleared?.includes(fault));
  let most = Infinity;
  listed.forEach((fault, place) => {
    const least = SHOWS + listed.length - 1 - place;
    most = Math.min(Math.max(faults[fault] ?? 0, least), most - 1);
    faults[fault] = most;
  });
}

/** Takes a fault off the list. One with too few votes to be listed keeps them. */
export function withdraw(counters: FaultCounters, fault: SystemFault): void {
  if (isListed(counters, fault)) counters[fault] = 0;
}

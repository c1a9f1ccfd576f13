import { readDate } from '../../global-vars/dates';
import type { EngineGlobals } from '../state/collaborators';
import { VISIT_LENGTH } from '../state/visit-length';

type Records = Pick<EngineGlobals, 'projects' | 'sites' | 'equipment' | 'recordKeeper'>;

/**
 * When another project last began with this one's system, ms; 0 if none did. A project with a copy of the system that
 * came from the cloud counts, too.
 */
function lastBeginning(globals: Records, projectKey: string): number {
  const { equipment, projects, recordKeeper } = globals;
  const { equipmentKey } = projects[projectKey] ?? {};
  if (!equipmentKey) return 0;
  const { records } = recordKeeper;
  const { cloud_id } = equipment[equipmentKey] ?? {};
  const begun = (cloud_id ? records.find(globals, 'equipment', 'cloud_id', cloud_id) : [equipmentKey])
    .flatMap((system) => records.find(globals, 'projects', 'equipmentKey', system))
    .filter((key) => key !== projectKey)
    .map((key) => Number(readDate(projects[key].created_timestamp)));
  return Math.max(0, ...begun);
}

/** Whether the system of a test has been visited since. `tested`: when the test was saved, ms. */
export type VisitedSince = (tested: number | undefined) => boolean;

/**
 * A system has been visited since its test if another project has begun with it, more than four hours later. What its
 * record says by now was found at that visit, and corrects no older test. The projects are searched only once, and only
 * if somebody asks.
 */
export function visitedSince(globals: Records, projectKey: string): VisitedSince {
  let begun: number | undefined;
  return (tested) => !!tested && (begun ??= lastBeginning(globals, projectKey)) - tested > VISIT_LENGTH;
}

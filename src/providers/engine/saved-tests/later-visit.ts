import { readDate } from '../../global-vars/dates';
import type { EngineGlobals } from '../state/collaborators';
import { VISIT } from '../state/charge-progress';

type Records = Pick<EngineGlobals, 'projects' | 'sites' | 'equipment' | 'recordKeeper'>;

/** ms; 0 when no other project has this one's system. One that began with a copy from the cloud has it, too. */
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

/** Says of a test of the project, by when it was saved (ms), whether its system has been visited since. */
export type VisitedSince = (tested: number | undefined) => boolean;

/**
 * Another project has begun with the same system, longer after the test than a visit takes: what the system's record says
 * is what was found then, and no correction. All projects are looked through, but only once, and if somebody asks.
 */
export function visitedSince(globals: Records, projectKey: string): VisitedSince {
  let begun: number | undefined;
  return (tested) => !!tested && (begun ??= lastBeginning(globals, projectKey)) - tested > VISIT;
}

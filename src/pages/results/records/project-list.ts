import { readDate } from '../../../providers/global-vars/dates';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord, RecordMap } from '../../../providers/global-vars/records';

/** Compared to the second; what cannot be read is the oldest. */
function secondOf({ updated_timestamp }: ProjectRecord): number {
  const date = readDate(updated_timestamp);
  return date ? Math.floor(date.getTime() / 1000) : -Infinity;
}

/** The keys of all projects by their last change. Those of the same second stay in the order of the records. */
export function newestFirst(projects: RecordMap<ProjectRecord>): string[] {
  const dated = Object.entries(projects).map(([key, project]) => ({ key, second: secondOf(project) }));
  return dated
    .sort((one, other) => (one.second === other.second ? 0 : other.second - one.second))
    .map(({ key }) => key);
}

/** Takes a project away; its site and its system stay. The app always has a project to measure in. */
export function removeProject(vars: GlobalVars, key: string): void {
  delete vars.projects[key];
  const last = Object.keys(vars.projects).at(-1);
  if (key === vars.activeProject || !last) vars.activeProject = last;
  if (!last) vars.setDefaultProject();
  void vars.storeProjectStructure();
}

import {
  chosenWorkflow,
  saveLiveState,
  settleScratchRecords,
  takeWorkflow,
  type ScratchNeeds,
} from '../../../components/map/scratch-records';
import { writeDate } from '../../../providers/global-vars/dates';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { nameOf } from '../../../providers/global-vars/new-records';
import type { EquipmentRecord } from '../../../providers/global-vars/records';

/* In the older layout a system lists its projects. */

export const activeSystem = ({ activeEquipment = '', equipment }: GlobalVars): EquipmentRecord | undefined =>
  equipment[activeEquipment];

/** The projects to choose from: all but the active one. A list of one has no choice. */
export function otherProjects(vars: GlobalVars): string[] {
  const list = activeSystem(vars)?.projectList ?? [];
  return list.length > 1 ? list.filter((key) => key !== vars.activeProject && vars.projects[key]) : [];
}

export function chooseProject(vars: GlobalVars, key: string): void {
  vars.activeProject = key;
  const system = activeSystem(vars);
  if (system) Object.assign(system, { projectKey: key, projectName: nameOf(vars.projects[key]) });
  void vars.storeProjectStructure();
}

export function deleteProject(vars: GlobalVars, key: string): void {
  delete vars.projects[key];
  const system = activeSystem(vars);
  if (system) system.projectList = system.projectList?.filter((other) => other !== key);
  void vars.storeProjectStructure();
}

/** Adds a project to the active system; the one that is left keeps what the engine holds. */
export function addProject(needs: Pick<ScratchNeeds, 'engine' | 'vars'>, typed: string, now: Date): void {
  const { vars } = needs;
  const workflow = chosenWorkflow(vars);
  settleScratchRecords(vars);
  saveLiveState(needs);

  const timestamp = writeDate(now);
  const projectName = typed.trim() ? typed : `Project @ ${timestamp}`;
  const system = activeSystem(vars);
  const key = vars.newKey();
  vars.projects[key] = {
    projectName,
    timestamp,
    type: 'open',
    tests: [],
    title24_system_information: {},
    title24_duct_test: {},
    title24_test_results: {},
    // By these the other pages find it and its system.
    name: projectName,
    created_timestamp: timestamp,
    updated_timestamp: timestamp,
    siteKey: system?.siteKey ?? vars.projectOf()?.siteKey,
    equipmentKey: vars.activeEquipment,
  };
  if (system) system.projectList = [...(system.projectList ?? []), key];
  chooseProject(vars, key);
  takeWorkflow(vars, workflow);
  void vars.storeProjectStructure();
}

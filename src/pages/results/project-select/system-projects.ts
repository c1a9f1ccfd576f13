import {
  chosenWorkflow,
  saveLiveState,
  settleScratchRecords,
  takeWorkflow,
} from '../../../components/map/scratch-records';
import { writeDate } from '../../../providers/global-vars/dates';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { nameOf, newProjectRecords, newSystem, type NewRecords } from '../../../providers/global-vars/new-records';
import type { ProjectType } from '../../../providers/global-vars/project-types';
import { STAGING, type EquipmentRecord, type TestMode } from '../../../providers/global-vars/records';
import { setUpAsQuickTests } from '../../../providers/project-template/start/open-test';
import type { StartServices } from '../../../providers/project-template/start/start-services';

/* In the older layout a system lists its projects. */

export const activeSystem = ({ activeEquipment = '', equipment }: GlobalVars): EquipmentRecord | undefined =>
  equipment[activeEquipment];

/** The projects to choose from: all but the active one. A single project leaves no choice. */
export function otherProjects(vars: GlobalVars): string[] {
  const list = activeSystem(vars)?.projectList ?? [];
  return list.length > 1 ? list.filter((key) => key !== vars.activeProject && vars.projects[key]) : [];
}

export function chooseProject(vars: GlobalVars, key: string): void {
  vars.activeProject = key;
  vars.activeEquipment = vars.projects[key]?.equipmentKey || vars.activeEquipment;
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

/** The kinds under which the Project tab opens what is measured in a mode; all others are tests of a whole system. */
const TYPES: Partial<Record<TestMode, ProjectType>> = {
  'nist-efficiency': 'nist-efficiency',
  'nist-efficiency-hp': 'nist-efficiency-hp',
  Refrigeration: 'Refrigeration',
  'Gas Furnace': 'Gas Furnace Test',
};

/**
 * Adds a project to the active system; the one that is left keeps what the engine holds. The quick tests go on with the
 * next customer, so a project that begins with them gets a site and a system of its own.
 */
export function addProject(needs: Pick<StartServices, 'engine' | 'vars'>, typed: string, now: Date): NewRecords {
  const { vars } = needs;
  const workflow = chosenWorkflow(vars);
  settleScratchRecords(vars);
  saveLiveState(needs);

  const timestamp = writeDate(now);
  const projectName = typed.trim() ? typed : `Project @ ${timestamp}`;
  const system = activeSystem(vars);
  const specialProjectType = TYPES[workflow.mode] ?? 'efficiency';
  const isQuick = vars.activeProject === STAGING || vars.activeEquipment === STAGING;
  const links = isQuick
    ? {
        equipmentKey: newSystem(vars, {
          ...setUpAsQuickTests(needs.engine, system ?? {}, specialProjectType),
          projectList: [STAGING],
        }),
      }
    : { siteKey: system?.siteKey ?? vars.projectOf()?.siteKey, equipmentKey: vars.activeEquipment };
  const records = newProjectRecords(
    vars,
    {
      projectName,
      timestamp,
      type: 'open',
      title24_system_information: {},
      title24_duct_test: {},
      title24_test_results: {},
      // The other pages look for these fields.
      name: projectName,
      specialProjectType,
      ...links,
    },
    now,
  );
  const { key, equipment } = records;
  for (const one of new Set([system, equipment])) if (one) one.projectList = [...(one.projectList ?? []), key];
  if (isQuick) needs.engine.visit.begunProject = key;
  chooseProject(vars, key);
  takeWorkflow(vars, workflow);
  void vars.storeProjectStructure();
  return records;
}

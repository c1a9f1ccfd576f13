/*
 * Sets up the records for new work, either on a copy of a system or from nothing. Both ways first
 * store what the engine holds, then settle what still lies under TEMP, then write fresh records
 * there, make that system the active one and give it the phone's position. The order matters:
 * settling moves the earlier scratch records to new keys, and the steps after it overwrite TEMP.
 * The steps share one GlobalVars object and change it in place.
 */
import { copyOfSystem } from '../../providers/global-vars/copies';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { writeDate } from '../../providers/global-vars/dates';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { newKey, TEMP, type RecordMap } from '../../providers/global-vars/records';
import type { LocationProvider } from '../../providers/location/location-provider';
import type { MapGlobalVars } from '../../providers/map-state/map-global-vars';

/* In the older layout, work on a system begins in scratch records under the key "temp". */

export interface ScratchNeeds {
  vars: GlobalVars;
  engine: Pick<RAVAzedavo, 'data' | 'targets' | 'title24'>;
  location: Pick<LocationProvider, 'getCurrentLocation'>;
  map: Pick<MapGlobalVars, 'placePhone' | 'clearPins'>;
}

/** "Copy": work begins on a copy of the pinned system. */
export async function copySystem(needs: ScratchNeeds, key: string): Promise<void> {
  const { vars } = needs;
  const workflow = chosenWorkflow(vars);
  saveLiveState(needs);
  // Copied before settling, because key may be TEMP itself and its record would then have moved.
  // Without cloud_id, withoutCopies does not take the copy and its source for the same record.
  const { cloud_id: _id, record_key: _key, ...copy } = copyOfSystem(vars.equipment[key] ?? {});
  settleScratchRecords(vars);
  vars.equipment[TEMP] = { ...copy, projectKey: TEMP, projectList: [TEMP] };
  vars.activeEquipment = TEMP;
  makeProject(vars);
  setDefaultNames(vars);
  takeWorkflow(vars, workflow);
  await placeSystem(needs);
}

/** "Start New": work begins on a new system at a new site. */
export async function startNewSystem(needs: ScratchNeeds): Promise<void> {
  const { vars } = needs;
  const workflow = chosenWorkflow(vars);
  saveLiveState(needs);
  settleScratchRecords(vars);
  vars.equipment[TEMP] = { projectKey: TEMP, siteKey: TEMP };
  vars.activeEquipment = TEMP;
  makeProject(vars);
  vars.sites[TEMP] = { location: {}, customer: {}, title24_project_information: {} };
  takeWorkflow(vars, workflow);
  setDefaultNames(vars);
  await placeSystem(needs);
}

const activeProject = ({ projects, activeProject }: GlobalVars) => projects[activeProject ?? ''];

/**
 * With no active project both defaults apply. An empty mode is replaced too, because of ||,
 * whereas ?? keeps an empty modeList as it is.
 */
export function chosenWorkflow(vars: GlobalVars) {
  const { mode, modeList } = activeProject(vars)?.workflow ?? {};
  return { mode: mode || 'efficiency', modeList: modeList ?? ['efficiency', 'evacuation'] };
}

/**
 * vars takes the mode and the list even when there is no active project to hold them.
 */
export function takeWorkflow(vars: GlobalVars, workflow: ReturnType<typeof chosenWorkflow>): void {
  const project = activeProject(vars);
  if (project) project.workflow = { ...workflow };
  vars.mode = workflow.mode;
  vars.modeList = workflow.modeList;
}

/**
 * Writes to the project and the system that are active now, so it must run before activeEquipment
 * changes. The clones cut the tie to the engine, whose later changes would otherwise show in the
 * stored records. A part whose record does not exist is skipped.
 */
export function saveLiveState({ engine, vars }: Pick<ScratchNeeds, 'engine' | 'vars'>): void {
  const { system_information, duct_test, test_results } = engine.title24;
  const project = activeProject(vars);
  if (project)
    Object.assign(
      project,
      structuredClone({
        data: engine.data,
        title24_system_information: system_information,
        title24_duct_test: duct_test,
        title24_test_results: test_results,
      }),
    );
  const system = vars.equipment[vars.activeEquipment ?? ''];
  if (system) system.targets = structuredClone(engine.targets) as typeof system.targets;
}

/** Earlier scratch records that are still in use become records of their own, and whatever names them follows. */
export function settleScratchRecords(vars: GlobalVars): void {
  // The active system decides for all three maps. If it is another one, nothing moves, and the
  // caller's new project and system replace those under TEMP.
  if (vars.activeEquipment !== TEMP) return;
  const { equipment, projects, sites } = vars;
  // All three moves come first, so that the loops know each new key. A map with nothing under TEMP
  // gives undefined, and references of that kind stay as they are.
  const keys = { project: move(projects), site: move(sites), system: move(equipment) };
  for (const project of Object.values(projects)) {
    if (project.siteKey === TEMP && keys.site) project.siteKey = keys.site;
    if (project.equipmentKey === TEMP && keys.system) project.equipmentKey = keys.system;
  }
  for (const system of Object.values(equipment)) {
    if (system.siteKey === TEMP && keys.site) system.siteKey = keys.site;
    if (system.projectKey === TEMP && keys.project) system.projectKey = keys.project;
    system.projectList = system.projectList?.map((key) => (key === TEMP && keys.project ? keys.project : key));
  }
  if (vars.activeProject === TEMP && keys.project) vars.activeProject = keys.project;
  if (vars.activeSite === TEMP && keys.site) vars.activeSite = keys.site;
  if (keys.system) vars.activeEquipment = keys.system;
}

/**
 * The record itself is filed under the new key, not a copy, so references to the object stay good.
 */
function move<T>(map: RecordMap<T>): string | undefined {
  if (!map[TEMP]) return undefined;
  const key = newKey();
  map[key] = map[TEMP];
  delete map[TEMP];
  return key;
}

function makeProject(vars: GlobalVars): void {
  vars.projects[TEMP] = {
    type: 'open',
    tests: [],
    title24_system_information: {},
    title24_duct_test: {},
    title24_test_results: {},
    workflow: {},
  };
}

function setDefaultNames(vars: GlobalVars): void {
  const name = `Project @ ${writeDate(new Date())}`;
  const system = vars.equipment[TEMP];
  // A copied system arrives with its projectList and keeps the name it brought. A new one has none
  // and gets [TEMP] along with the dated name.
  if (!system.projectList) {
    system.projectList = [system.projectKey ?? TEMP];
    system.projectName = name;
  }
  const project = activeProject(vars);
  if (project) project.projectName ||= name;
  void vars.storeProjectStructure();
}

async function placeSystem({ location, map, vars }: ScratchNeeds): Promise<void> {
  // Looked up before the wait, so the position reaches this very record even if another has taken
  // its place under TEMP by then.
  const system = vars.equipment[TEMP];
  const { latitude, longitude, found } = await location.getCurrentLocation();
  Object.assign(system, { latitude, longitude });
  map.placePhone({ latitude, longitude }, found);
  map.clearPins();
  // Stored again, since setDefaultNames did so before the position was known.
  void vars.storeProjectStructure();
}

import type { Dialogs } from '../../dialogs/dialogs';
import { recalculate, recalculateHeating } from '../../engine/pass/recalculate';
import { keepMode, noteMode } from '../../engine/pass/test-mode';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { goesOnAlone } from '../../engine/saved-tests/test-in-hand';
import { resumeCharge } from '../../engine/state/charge-progress';
import { mayChangeMode } from '../../engine/visit/gather-held';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isFurnaceTested, projectKind, unitOf } from '../../global-vars/project-types';
import { measuredMode, type TestMode } from '../../global-vars/records';
import { modeOf, OF_ANY_MODE } from './open-test';

type KeepMode = (key: 'active_mode', mode: TestMode) => Promise<void>;

/** Turns to the mode of the project that has just become active: the one before it may have been a furnace's. */
export function followProject(engine: RAVAzedavo, vars: GlobalVars, keep: KeepMode): void {
  const { demo } = engine;
  if (demo) vars.mode = engine.mode = demo.mode;
  const mode = modeOf(vars.projectOf() ?? {}) ?? vars.mode;
  engine.endDemo();
  // Its system was in the engine already, and went with the demo.
  if (demo && engine.loadedProject === vars.activeProject) engine.setActiveDisplay();
  if (mode !== vars.mode) turnToMode(engine, vars, mode, keep);
}

/** Whether the quick tests' readings, which go along into a project, are lost there, since it has others or another mode. */
export function goesOnOtherwise(engine: RAVAzedavo, vars: GlobalVars, projectKey: string): boolean {
  const { mode: present } = engine.demo ?? vars;
  const mode = modeOf(vars.projects[projectKey] ?? {}) ?? present;
  return goesOnAlone(engine, projectKey) || (mode !== present && mode !== measuredMode(present));
}

/**
 * Whether the measuring screen shows a furnace, while a program's test is about another machine. Where the pages offer
 * the mode, it has been chosen.
 */
function isOfOtherMachine(vars: GlobalVars): boolean {
  const project = vars.projectOf() ?? {};
  const { specialProjectType: type } = project;
  if (vars.mode !== 'Gas Furnace' || !projectKind(type) || OF_ANY_MODE.includes(type ?? '')) return false;
  return !unitOf(type) && !isFurnaceTested(project);
}

export function leaveFurnace(engine: RAVAzedavo, vars: GlobalVars): void {
  if (isOfOtherMachine(vars)) followProject(engine, vars, async () => keepMode(engine));
}

/**
 * Asks, if need be, before a program's test is opened while the measuring screen shows a furnace. False if the
 * technician stays there.
 */
export const mayLeaveFurnace = async (engine: RAVAzedavo, vars: GlobalVars, dialogs: Dialogs): Promise<boolean> =>
  !isOfOtherMachine(vars) || mayChangeMode(engine, modeOf(vars.projectOf() ?? {}) ?? 'efficiency', dialogs);

/** Turns to a mode that somebody has chosen, and notes it for the active project. */
export function changeMode(engine: RAVAzedavo, vars: GlobalVars, mode: TestMode, keep: KeepMode): void {
  turnToMode(engine, vars, mode, keep);
  noteMode(engine);
  if (vars.activeProject) void vars.storeProjectStructure();
}

/** Brings engine, settings and screen into a test mode. Readings of another mode go; those of the same one stay. */
function turnToMode(engine: RAVAzedavo, vars: GlobalVars, mode: TestMode, keep: KeepMode): void {
  const { demo } = engine;
  // It has been chosen, and stays when the demo ends.
  if (demo && engine.mode === mode) demo.mode = mode;
  const isOther = measuredMode(engine.mode) !== mode;
  if (isOther) engine.startOver();
  vars.mode = engine.mode = mode;
  if (isOther) {
    // Whether the charge stays in range shows only while the system cools. If that is known, it can still be saved.
    if (!engine.charge_airflow_end) engine.stopTimer();
    // What has been weighed is none of the readings that go.
    resumeCharge(engine);
  }
  // Back from a demo, to the readings that it has taken the place of.
  if (isOther && demo?.mode === mode && demo.held) engine.typedReadings.take(demo.held);
  keep('active_mode', mode).catch(() => undefined);
  vars.homePage = 'VOZPage';
  engine.activeBottomView = 'info';
  engine.showChargeAirflow = false;
  engine.custom_title = '';
  if (mode === 'Refrigeration') {
    const { head_pressure_controls = 'None', application } = vars.equipmentOf()?.targets ?? {};
    Object.assign(engine.targets, { head_pressure_controls, application });
  }
  if (mode === 'Gas Furnace') {
    engine.takeFurnaceReadings();
    engine.makeHeatingActive();
    setTimeout(() => recalculateHeating(engine));
    return;
  }
  engine.makeRefrigerantActive(engine.refrigerant.name);
  engine.makeAirflowActive(engine.airflow_nominal, false);
  engine.makeSEERActive(engine.efficiency_seasonal, false);
  setTimeout(() => recalculate(engine));
}

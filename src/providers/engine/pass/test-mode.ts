import { copyOfSystem } from '../../global-vars/copies';
import { visitOf } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, TEST_MODES } from '../../global-vars/records';
import { systemTests } from '../completion/required-readings';
import type { EngineState } from '../state/engine-state';
import { isHeatPumpHeating, isNonInvasive } from '../state/mode-and-device';

/*
 * A project goes on in the mode in which this phone has left it. So call `noteMode` wherever a mode is chosen, but not
 * where a project is only opened.
 */

/** Above this a gauge counts as connected, psig: at the start of a pass, and once the air side has been read. */
export const GAUGE_SEEN = 10;
export const GAUGE_CONNECTED = 3;

/** Stores the mode for the next start of the app. If that fails, the technician chooses it anew then. */
export const keepMode = ({ collaborators, mode }: EngineState): void =>
  void collaborators.store.set('active_mode', mode).catch(() => undefined);

/** Whether one of the two is a refrigeration system, and the other one isn't. */
export const isOtherKind = (testedAs: string | undefined, kind: string | undefined): boolean =>
  !!testedAs && !!kind && (testedAs === 'Refrigeration') !== (kind === 'Refrigeration');

/**
 * The record of the system that the last quick test was taken of. The present record still is that, unless the
 * technician has turned to another kind of system or to a project since: then the copy from that moment is.
 */
function testedSystem({ demo, globalVars }: EngineState): object | undefined {
  const project = globalVars.projects[STAGING];
  const { mode, tested, time = 0 } = project.goes_on_in ?? {};
  const last = systemTests(project).at(-1);
  if (!last || visitOf(last.testInfo ?? {}) !== STAGING) return undefined;
  if (tested && time >= Number(last.timestamp_created) && (!mode || isOtherKind(last.type, mode))) return tested;
  const system = copyOfSystem(globalVars.equipmentOf(STAGING) ?? {});
  demo?.undo.forEach((undo) => undo(system));
  return system;
}

/**
 * Notes the present mode as the one in which the active project goes on. During a demo that is the mode from before it.
 */
export function noteMode(engine: EngineState): void {
  const { collaborators, demo, globalVars } = engine;
  const project = globalVars.projectOf();
  const mode = TEST_MODES.find((one) => one === (demo?.mode ?? globalVars.mode));
  if (!project || !mode) return;
  const tested = project === globalVars.projects[STAGING] ? testedSystem(engine) : undefined;
  project.goes_on_in = { mode, time: collaborators.clock.now(), ...(tested && { tested }) };
}

/** Forgets the quick tests' mode after a project: they show the project's, which nobody has chosen for them. */
export function forgetMode(engine: EngineState): void {
  const project = engine.globalVars.projects[STAGING];
  const tested = testedSystem(engine);
  if (tested) project.goes_on_in = { time: engine.collaborators.clock.now(), tested };
  else delete project.goes_on_in;
}

/** Where gauges turn out to be connected, the non-invasive test gives way to the ordinary one, for good. */
export function leaveNonInvasiveMode(engine: EngineState, limit: number): void {
  const { data, globalVars } = engine;
  if (!isNonInvasive(engine.mode)) return;
  if (!(Number(data.pressure_evaporator) > limit || Number(data.pressure_condenser) > limit)) return;
  engine.mode = globalVars.mode = isHeatPumpHeating(engine.mode) ? 'Heat Pump' : 'efficiency';
  keepMode(engine);
  noteMode(engine);
}

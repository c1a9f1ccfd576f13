import { copyOfSystem } from '../../global-vars/copies';
import { visitOf } from '../../global-vars/quick-tests';
import { STAGING, TEST_MODES } from '../../global-vars/records';
import { systemTests } from '../completion/required-readings';
import type { EngineState } from '../state/engine-state';
import { isHeatPump, isNonInvasive } from '../state/mode-and-device';

/*
 * A project goes on in the mode in which this phone has left it. So whoever changes the mode notes it (`noteMode`); who
 * only turns to a project does not.
 */

/** Above this a gauge counts as connected, psig: at the start of a pass, and once the air side has been read. */
export const GAUGE_SEEN = 10;
export const GAUGE_CONNECTED = 3;

/** The next start of the app finds the same mode; one that could not be stored is chosen anew then. */
export const keepMode = ({ collaborators, mode }: EngineState): void =>
  void collaborators.store.set('active_mode', mode).catch(() => undefined);

/** A freezer is no air conditioner. */
export const isOtherMachine = (testedAs: string | undefined, kind: string | undefined): boolean =>
  !!testedAs && !!kind && (testedAs === 'Refrigeration') !== (kind === 'Refrigeration');

/** All that the record says now is of the machine that was tested last, unless the technician has turned away from it since. */
function testedMachine({ demo, globalVars }: EngineState): object | undefined {
  const project = globalVars.projects[STAGING];
  const { mode, tested, time = 0 } = project.goes_on_in ?? {};
  const last = systemTests(project).at(-1);
  if (!last || visitOf(last.testInfo ?? {}) !== STAGING) return undefined;
  if (tested && time >= Number(last.timestamp_created) && (!mode || isOtherMachine(last.type, mode))) return tested;
  const machine = copyOfSystem(globalVars.equipmentOf(STAGING) ?? {});
  demo?.undo.forEach((undo) => undo(machine));
  return machine;
}

/** Whoever returns to the project finds it in this mode. That of a demo is not its own. */
export function noteMode(engine: EngineState): void {
  const { collaborators, demo, globalVars } = engine;
  const project = globalVars.projectOf();
  const mode = TEST_MODES.find((one) => one === (demo?.mode ?? globalVars.mode));
  if (!project || !mode) return;
  const tested = project === globalVars.projects[STAGING] ? testedMachine(engine) : undefined;
  project.goes_on_in = { mode, time: collaborators.clock.now(), ...(tested && { tested }) };
}

/** Back from a project, the quick tests show its mode, which nobody has chosen for them. */
export function forgetMode(engine: EngineState): void {
  const project = engine.globalVars.projects[STAGING];
  const tested = testedMachine(engine);
  if (tested) project.goes_on_in = { time: engine.collaborators.clock.now(), tested };
  else delete project.goes_on_in;
}

/** Where gauges turn out to be connected, the non-invasive test gives way to the ordinary one, for good. */
export function leaveNonInvasiveMode(engine: EngineState, limit: number): void {
  const { data, globalVars } = engine;
  if (!isNonInvasive(engine.mode)) return;
  if (!(Number(data.pressure_evaporator) > limit || Number(data.pressure_condenser) > limit)) return;
  engine.mode = globalVars.mode = isHeatPump(engine.mode) ? 'Heat Pump' : 'efficiency';
  keepMode(engine);
  noteMode(engine);
}

import { TEST_MODES } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';
import { isHeatPump, isNonInvasive } from '../state/mode-and-device';

/** Above this a gauge counts as connected, psig: at the start of a pass, and once the air side has been read. */
export const GAUGE_SEEN = 10;
export const GAUGE_CONNECTED = 3;

/** The next start of the app finds the same mode; one that could not be stored is chosen anew then. */
export const keepMode = ({ collaborators, mode }: EngineState): void =>
  void collaborators.store.set('active_mode', mode).catch(() => undefined);

/** Whoever returns to the project finds it in this mode. That of a demo is not its own. */
export function noteMode({ collaborators, demo, globalVars }: EngineState): void {
  const project = globalVars.projectOf();
  const mode = TEST_MODES.find((one) => one === (demo?.mode ?? globalVars.mode));
  if (project && mode) project.goes_on_in = { mode, time: collaborators.clock.now() };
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

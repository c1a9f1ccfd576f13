import type { Dialogs } from '../../dialogs/dialogs';
import { STAGING } from '../../global-vars/records';
import { settle } from '../pass/run-calculations';
import { followCorrectedSystem } from '../saved-tests/corrected-system';
import type { EnteredTarget } from '../saved-tests/entered-targets';
import { initialData, initialDiagnostics } from '../state/cooling-defaults';
import type { EngineGlobals } from '../state/collaborators';
import { quietScreen } from '../state/engine-screen';
import type { EngineState } from '../state/engine-state';
import { initialTargets } from '../state/target-defaults';
import { initialTitle24 } from '../state/title24';
import { calculateWithSystem, loadSystem } from './active-system';

/** An engine with another project's system and without readings. Nothing here changes the one on the screen. */
function engineOf(engine: EngineState, projectKey: string): EngineState {
  const globalVars = Object.assign(Object.create(engine.globalVars) as EngineGlobals, { activeProject: projectKey });
  const { collaborators } = engine;
  // Nobody is told here that a refrigerant is unknown: the gauges show another system.
  const dialogs = Object.assign(Object.create(collaborators.dialogs) as Dialogs, { tell: async () => undefined });
  const beside = Object.assign(Object.create(engine) as EngineState, {
    globalVars,
    collaborators: { ...collaborators, dialogs },
    screen: quietScreen,
    // Not the mode on the screen: a pass could leave that for good. Each saved test is judged in its own.
    mode: 'efficiency',
    data: initialData(),
    source: {},
    targets: initialTargets(),
    user_supplied_targets: {},
    diagnostics: initialDiagnostics(),
    title24: initialTitle24(),
    // A pass without the marks of its project, and without the guided charge.
    runCalculations: () => settle(beside),
  });
  loadSystem(beside, globalVars.equipmentOf() ?? {});
  calculateWithSystem(beside);
  return beside;
}

/** Corrects the saved tests of the other projects that have a system, once that has been corrected. */
export async function followInOtherProjects(
  engine: EngineState,
  system: string,
  entered?: readonly EnteredTarget[],
): Promise<void> {
  const { globalVars } = engine;
  const { records } = globalVars.recordKeeper;
  await records.complete;
  for (const key of records.find(globalVars, 'projects', 'equipmentKey', system))
    if (key !== STAGING && key !== globalVars.activeProject) followCorrectedSystem(engineOf(engine, key), entered);
}

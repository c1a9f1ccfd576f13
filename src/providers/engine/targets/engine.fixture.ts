import { createEngine } from '../create-engine';
import type { RAVAzedavo } from '../ravazedavo';
import type { Data, Targets } from '../state/families';

export interface Setup {
  refrigerant?: string;
  /** Fields of the engine: the test mode and the system under test. */
  system?: Partial<RAVAzedavo>;
  data?: Data;
  targets?: Targets;
}

/** The engine of a new installation with a system, its readings and what is already known of its targets. */
export function engineWith({ refrigerant = 'R22', system, data, targets }: Setup): RAVAzedavo {
  const { engine } = createEngine();
  engine.makeRefrigerantActive(refrigerant);
  Object.assign(engine, system);
  Object.assign(engine.data, data);
  Object.assign(engine.targets, targets);
  return engine;
}

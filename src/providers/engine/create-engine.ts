import refrigerants from '../../assets/json/refrigerants.json' with { type: 'json' };
import type { GlobalVars } from '../global-vars/global-vars';
import { RAVAzedavo } from './ravazedavo';
import type { Collaborators } from './state/collaborators';
import { takeRefrigerantTable } from './system/refrigerant-choice';
import { MemoryStore } from '../../platform/storage/memory-store';
import { plainCollaborators, plainGlobals } from './stand-ins';

/**
 * An engine ready for use in a script, with its quick-tests system, the refrigerant table, and plain stand-ins for
 * storage, clock, screen and network. Others may take the place of each.
 */
export function createEngine(others: Partial<Omit<Collaborators, 'globalVars'>> = {}): {
  engine: RAVAzedavo;
  globals: GlobalVars;
} {
  const store = others.store ?? new MemoryStore();
  const globals = plainGlobals(store);
  const engine = new RAVAzedavo(plainCollaborators({ ...others, store, globalVars: globals }));
  takeRefrigerantTable(engine, refrigerants);
  return { engine, globals };
}

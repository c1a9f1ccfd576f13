/*
 * Builds the engine and records that the specs of this folder share: one active project tied to a
 * site and a system, all held in memory. The records are handed out as the objects that the
 * globals hold, so a spec can change them directly.
 */
import type { Dialogs } from '../../dialogs/dialogs';
import type { ProjectRecord } from '../../global-vars/records';
import type { Collaborators } from '../state/collaborators';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { plainCollaborators, plainGlobals, SilentDialogs } from '../state/stand-ins';
import { RecordsSide } from './records-side';

class RecordsEngine extends RecordsSide {
  chargeAirflowAnalysis(): void {}
}

/** An engine whose active project "job" has its own site and system, and what was told to the user. */
export function engineInProject(project: ProjectRecord = {}, others: Partial<Collaborators> = {}) {
  const store = others.store ?? new MemoryStore();
  const globals = plainGlobals(store);
  const told: string[] = [];
  const dialogs: Dialogs = new SilentDialogs();
  dialogs.tell = async (title) => void told.push(title);
  // The store and the globals come last, so they cannot be replaced apart from each other. Dialogs
  // from the caller do win, and then nothing is added to told.
  const engine = new RecordsEngine(plainCollaborators({ dialogs, ...others, store, globalVars: globals }));

  const job: ProjectRecord = (globals.projects['job'] = { siteKey: 'house', equipmentKey: 'unit', ...project });
  globals.sites['house'] = {};
  globals.equipment['unit'] = {};
  globals.activeProject = 'job';
  /** Settles with the next saved test. */
  const nextSave = () => new Promise<void>((resolve) => void engine.save.subscribe(() => resolve()));
  return {
    engine,
    globals,
    store,
    told,
    job,
    unit: globals.equipment['unit'],
    house: globals.sites['house'],
    nextSave,
  };
}

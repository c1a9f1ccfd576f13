import type { Dialogs } from '../../../providers/dialogs/dialogs';
import {
  doneWith,
  hasName,
  hasSameSerial,
  isIdentified,
  keepForms,
  keepTestedUnit,
  namesSame,
  type Done,
} from '../../../providers/engine/equipment/earlier-unit';
import { ownSystem } from '../../../providers/engine/equipment/running-demo';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { losesWithUnit } from '../../../providers/engine/visit/gather-held';
import { renewed } from '../../../providers/global-vars/copies';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { countRecords } from '../../../providers/global-vars/quick-tests';
import { STAGING, type EquipmentRecord } from '../../../providers/global-vars/records';

interface Services {
  dialogs: Dialogs;
  engine: RAVAzedavo;
  vars: GlobalVars;
}

/** The record that a project is about to have. An added one is replaced by what the one before says, if it is the same unit's. */
interface Next {
  key: string;
  record: EquipmentRecord;
  isAdded?: boolean;
}

const UNSAVED =
  'The readings that you have typed or captured are in no saved test yet. They are lost when you change the equipment.';

const nameplate = (system: EquipmentRecord, unit: 'condenser' | 'ah' | 'evaporator'): string =>
  [system[`${unit}_make`], system[`${unit}_model`], system[`${unit}_serial`] && `S/N: ${system[`${unit}_serial`]}`]
    .filter(Boolean)
    .join(' ');

export const plateOf = (system: EquipmentRecord): string =>
  nameplate(system, 'condenser') || nameplate(system, 'ah') || nameplate(system, 'evaporator');

/** One that nobody has named is called by its nameplate; empty while nothing is known of it. */
export const calledBy = (system: EquipmentRecord): string => system.name?.trim() || plateOf(system);

/** What the question calls both; two of the same name are told apart by their nameplates. */
function toldApart(before: EquipmentRecord, { isAdded, record }: Next): [string, string] {
  const [name, next] = [before, record].map(calledBy);
  if (isAdded) return [name || 'the present unit', 'the new one'];
  if (!name || name !== next) return [name || 'the present unit', next || 'the chosen one'];
  const [present, chosen] = [before, record].map((system) => [name, plateOf(system)].filter(Boolean).join(', '));
  return [present, chosen === present ? 'the chosen one' : chosen];
}

const counted = (count: number, thing: string): string[] =>
  count ? [`${count} ${thing}${count === 1 ? '' : 's'}`] : [];

/** "1 test and 2 photos were taken for Upstairs." */
function told({ isWorkedOn, photos, tests }: Partial<Done>, isUnsaved: boolean, name: string): string {
  const taken = [
    ...counted(tests ?? 0, 'test'),
    ...counted(photos ?? 0, 'photo'),
    ...(isUnsaved ? ['unsaved readings'] : []),
  ];
  if (!taken.length) return `Work was done on ${name}.`;
  const last = taken.pop()!;
  const list = taken.length ? `${taken.join(', ')} and ${last}` : last;
  const verb = taken.length || !last.startsWith('1 ') ? 'were' : 'was';
  const text = `${list} ${verb} taken for ${name}${isWorkedOn ? ', and other work was done' : ''}.`;
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/**
 * The quick tests only copy saved systems, and ask nothing. Until one is known, what was read is that of the chosen one; one
 * that is added after a test is the next.
 */
function isOtherInQuickTests(vars: GlobalVars, present: string, { isAdded, record }: Next): boolean {
  const system = vars.equipment[present];
  if (isAdded) return isIdentified(system) || !!doneWith(vars, STAGING, present)?.tests;
  return isIdentified(system) && !namesSame(system, record);
}

/** `begun`: of the unit before nothing was known, and nothing done. */
type Unit = 'another' | 'same' | 'begun';

/** Whose the next record is, which the technician is asked where anything depends on it; null: he stays. */
async function unitOfNext(
  { dialogs, engine, vars }: Services,
  projectKey: string,
  present: string,
  next: Next,
): Promise<Unit | null> {
  const isUnsaved = projectKey === vars.activeProject && losesWithUnit(engine);
  const isQuick = projectKey === STAGING;
  const system = vars.equipment[present];
  const heir = vars.projects[projectKey].records_left?.[next.key];
  const isSame = hasSameSerial(system, next.record);
  // What was done with a record that was left for a better one is no longer its own.
  const isKnown = !next.isAdded && !isSame && (!heir || heir === next.key);
  if (isQuick || (isKnown && doneWith(vars, projectKey, next.key))) {
    const isOther = !isQuick || isOtherInQuickTests(vars, present, next);
    if (!isOther) return 'same';
    if (!isUnsaved) return 'another';
    return (await dialogs.ask('Change Equipment?', UNSAVED, ['Cancel', 'Continue'])) === 'Continue' ? 'another' : null;
  }
  const done = doneWith(vars, projectKey, present);
  if (next.isAdded && !done && !isUnsaved) return isIdentified(system) ? 'another' : 'begun';
  // Its saved record has just been found, unless that was left for another unit.
  const isFound = isSame || (!next.isAdded && !isIdentified(system) && (!heir || heir === present));
  if (!isUnsaved && (!done || (isFound && !done.tests && !done.isWorkedOn)))
    return isFound || heir === present ? 'same' : 'another';
  const [name, nextName] = toldApart(system, next);
  const text = [told(done ?? {}, isUnsaved, name), `Is ${nextName} another unit?`];
  if (isUnsaved) text.push('If so, the unsaved readings are lost.');
  // The last button is the likelier one.
  const likely = isFound ? (['Another Unit', 'Same Unit'] as const) : (['Same Unit', 'Another Unit'] as const);
  const answer = await dialogs.ask('Another Unit?', text.join(' '), ['Cancel', ...likely]);
  return answer === 'Another Unit' ? 'another' : answer === 'Same Unit' ? 'same' : null;
}

/**
 * To be called before a project turns to another record: what has been read, tested and done stays with the unit before, or
 * goes along to its better record. False when the technician thinks better of it.
 */
export async function leaveUnit(services: Services, projectKey: string, next: Next): Promise<boolean> {
  const { engine, vars } = services;
  // After a start, tests and reports are read back last.
  await vars.recordKeeper.records.complete;
  const { equipmentKey: present = '' } = vars.projects[projectKey] ?? {};
  if (!vars.equipment[present] || present === next.key) return true;
  const unit = await unitOfNext(services, projectKey, present, next);
  if (!unit) return false;
  // A colleague's came while the question stood.
  if (vars.projects[projectKey]?.equipmentKey !== present) return leaveUnit(services, projectKey, next);
  // What was read goes on with it, and what was chosen: it must not be judged otherwise from now on.
  if (next.isAdded && unit !== 'another') {
    const system = vars.equipment[present];
    next.record = renewed(projectKey === vars.activeProject ? ownSystem(engine, system) : system);
    // Two that are called "System 2" could not be told apart.
    if (next.record.name && !hasName(next.record)) next.record.name = `System ${countRecords(vars.equipment) + 1}`;
  }
  keepTestedUnit(vars, projectKey, next.key, unit === 'another', next.record);
  if (unit === 'begun') keepForms(vars.projects[projectKey], next.key);
  if (unit === 'another' && projectKey === vars.activeProject) engine.beginUnit();
  return true;
}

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
import { losesWithUnit, UNSAVED } from '../../../providers/engine/visit/gather-held';
import { renewed } from '../../../providers/global-vars/copies';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { countRecords } from '../../../providers/global-vars/quick-tests/quick-tests';
import { STAGING, type EquipmentRecord } from '../../../providers/global-vars/records';

interface Services {
  dialogs: Dialogs;
  engine: RAVAzedavo;
  vars: GlobalVars;
}

/**
 * The record that a project is about to have. If it was just added, but is about the present unit, it takes over what
 * the present record says.
 */
interface Next {
  key: string;
  record: EquipmentRecord;
  isAdded?: boolean;
}

const LOSING = `${UNSAVED} They are lost when you change the equipment.`;

const nameplate = (system: EquipmentRecord, unit: 'condenser' | 'ah' | 'evaporator'): string =>
  [system[`${unit}_make`], system[`${unit}_model`], system[`${unit}_serial`] && `S/N: ${system[`${unit}_serial`]}`]
    .filter(Boolean)
    .join(' ');

export const plateOf = (system: EquipmentRecord): string =>
  nameplate(system, 'condenser') || nameplate(system, 'ah') || nameplate(system, 'evaporator');

/** A system's name, or else its nameplate; empty while nothing is known of it. */
export const calledBy = (system: EquipmentRecord): string => system.name?.trim() || plateOf(system);

/** What the question calls the present and the next unit. If both have the same name, their nameplates are added. */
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
 * Whether the quick tests turn to another unit. They only copy saved systems, and don't ask which unit it is. As long
 * as nothing is known of the present one, its readings belong to the system that is chosen. A system that is added
 * after a test is another one.
 */
function isOtherInQuickTests(vars: GlobalVars, present: string, { isAdded, record }: Next): boolean {
  const system = vars.equipment[present];
  if (isAdded) return isIdentified(system) || !!doneWith(vars, STAGING, present)?.tests;
  return isIdentified(system) && !namesSame(system, record);
}

/** `begun`: of the present unit nothing was known, and nothing had been done. */
type Unit = 'another' | 'same' | 'begun';

/** Which unit the next record is about. The technician is asked where anything depends on it; null if he cancels. */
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
  // If the project has left this record for a better one, what was done belongs to that one by now.
  const isKnown = !next.isAdded && !isSame && (!heir || heir === next.key);
  if (isQuick || (isKnown && doneWith(vars, projectKey, next.key))) {
    const isOther = !isQuick || isOtherInQuickTests(vars, present, next);
    if (!isOther) return 'same';
    if (!isUnsaved) return 'another';
    return (await dialogs.ask('Change Equipment?', LOSING, ['Cancel', 'Continue'])) === 'Continue' ? 'another' : null;
  }
  const done = doneWith(vars, projectKey, present);
  if (next.isAdded && !done && !isUnsaved) return isIdentified(system) ? 'another' : 'begun';
  // Whether the next record is a saved one of the present unit. One that the project had left for another unit is not.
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
 * Call it before a project gets another system record. What was read, tested and done stays with the previous unit, or
 * goes along to a better record of the same unit. False if the technician cancels.
 */
export async function leaveUnit(services: Services, projectKey: string, next: Next): Promise<boolean> {
  const { engine, vars } = services;
  // When the app starts, tests and reports are read last.
  await vars.recordKeeper.records.complete;
  const { equipmentKey: present = '' } = vars.projects[projectKey] ?? {};
  if (!vars.equipment[present] || present === next.key) return true;
  const unit = await unitOfNext(services, projectKey, present, next);
  if (!unit) return false;
  // A colleague may have given the project another system meanwhile: then the question is about that one.
  if (vars.projects[projectKey]?.equipmentKey !== present) return leaveUnit(services, projectKey, next);
  // Readings and settings of the unit go on with the added record, so that they are judged as before.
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

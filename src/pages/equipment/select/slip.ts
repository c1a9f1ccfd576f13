import { isTakenBack } from '../../../providers/engine/equipment/earlier-unit';
import { hasOtherName, namesOf } from '../../../providers/engine/visit/names';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { NAMEPLATES } from '../../../providers/global-vars/records';
import { filesOf } from '../../../providers/global-vars/system-photos';

/** ms in which a wrong one of a customer's own systems is noticed. Later he may be at the next one. */
const NOTICING = 2 * 60_000;

/** Whether a project's system is known, and only to projects of other customers. */
function isOthers(vars: GlobalVars, key: string): boolean {
  const { equipmentKey = '', siteKey } = vars.projects[key];
  const here = vars.siteOf(key) ?? {};
  const users = vars.recordKeeper.records.find(vars, 'projects', 'equipmentKey', equipmentKey);
  const others = users.filter((other) => other !== key);
  const isOther = (other: string): boolean =>
    vars.projects[other].siteKey !== siteKey && hasOtherName(vars.siteOf(other) ?? {}, here);
  return others.length > 0 && namesOf(here).length > 0 && others.every(isOther);
}

/**
 * A wrong system was chosen for one that nobody had identified, and is put right before anything else was done: the key of
 * the record before, from which the project turns to the right one. Photos show no other customer's system either way.
 */
export function recordBeforeSlip(vars: GlobalVars, key: string, next: string): string | undefined {
  const project = vars.projects[key];
  const { equipmentKey = '', record_before: before } = project ?? {};
  const record = vars.equipment[before?.system ?? ''];
  // Without a time the wrong one is the one before: it was put right by hand.
  if (!before?.time || !record || [before.system, equipmentKey].includes(next)) return undefined;
  if (NAMEPLATES.some((field) => record[field]) || !isTakenBack(vars, key, record)) return undefined;
  const taken = filesOf(vars.equipment[equipmentKey]).filter((file) => String(file).startsWith(`${key}_`));
  const since = taken.filter((file) => !before.photos?.includes(file));
  if (isOthers(vars, key)) before.photos = [...(before.photos ?? []), ...since];
  else if (since.length || Date.now() - before.time >= NOTICING) return undefined;
  return before.system;
}

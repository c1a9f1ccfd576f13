import { givenBy, isUntouched } from '../../../providers/engine/equipment/earlier-unit';
import { hasOtherName } from '../../../providers/engine/visit/names';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { NAMEPLATES } from '../../../providers/global-vars/records';
import { filesOf } from '../../../providers/global-vars/system-photos';

/** Whether two projects are different customers', who both have a name. */
function areOthers(vars: GlobalVars, one: string, other: string): boolean {
  const [site, there] = [one, other].map((project) => vars.siteOf(project) ?? {});
  return site !== there && hasOtherName(site, there) && hasOtherName(there, site);
}

/**
 * Whether a project's system is certainly no unit of its customer's: only others have it, and none of these has the next one
 * as well. The house of a new tenant is known under the name of the last one.
 */
function isOthers(vars: GlobalVars, key: string, next: string): boolean {
  const { projects, recordKeeper } = vars;
  const { equipmentKey = '' } = projects[key];
  const projectsWith = (system: string): string[] =>
    recordKeeper.records.find(vars, 'projects', ['equipmentKey', 'earlier_systems', 'other_units'], system);
  const users = projectsWith(equipmentKey).filter((user) => user !== key);
  const others = users.filter((user) => areOthers(vars, user, key));
  // It may have been chosen by mistake before, and left.
  const isUnused = (user: string): boolean =>
    projects[user].equipmentKey !== equipmentKey && !projects[user].earlier_systems?.includes(equipmentKey);
  return (
    others.length > 0 &&
    users.every((user) => others.includes(user) || isUnused(user)) &&
    projectsWith(next).every((owner) => others.every((other) => areOthers(vars, other, owner)))
  );
}

/**
 * Another customer's system was chosen for one that nobody had identified, and is put right before anything was tested: the
 * key of the record before, from which the project turns to the right one.
 */
export function recordBeforeSlip(vars: GlobalVars, key: string, next: string): string | undefined {
  const project = vars.projects[key];
  const { equipmentKey = '', record_before: before } = project ?? {};
  const record = vars.equipment[before?.system ?? ''];
  if (!before || !record || [before.system, equipmentKey].includes(next)) return undefined;
  // An added one tells nothing: it may stand beside that of the last tenant.
  if (!(next in vars.equipment)) return undefined;
  if (NAMEPLATES.some((field) => record[field]) || !isUntouched(project)) return undefined;
  if (!isOthers(vars, key, next)) return undefined;
  // Photos show his own system.
  const taken = filesOf(vars.equipment[equipmentKey]).filter((file) => String(file).startsWith(`${key}_`));
  before.photos = [...new Set([...(before.photos ?? []), ...taken])];
  // Where nothing has gone along, nothing returns: all that lies there is the other customer's.
  return givenBy(project);
}

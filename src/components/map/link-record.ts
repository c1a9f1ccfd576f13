import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { completeSystem } from '../../providers/global-vars/complete-system';
import { sendFilesAnew } from '../../providers/global-vars/earlier-systems';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { isTitle24Type } from '../../providers/global-vars/project-types';
import { STAGING } from '../../providers/global-vars/records';

interface Services {
  vars: GlobalVars;
  /** Left out for a new site, which changes nothing of what is being measured. */
  engine?: Pick<RAVAzedavo, 'setActiveDisplay' | 'copyTitle24'>;
}

/**
 * Drops the photo of the meter that a duplicated project has taken over from the first one: another site has another
 * meter.
 */
function dropOtherMeter(vars: GlobalVars, key: string): void {
  const { equipmentKey = '', siteKey } = vars.projects[key];
  const system = vars.equipmentOf(key);
  // Photos are named after the project that took them.
  const taker = system?.photo_meter?.split('_', 1)[0] ?? '';
  if (taker === key || vars.projects[taker]?.siteKey !== siteKey) return;
  const { records } = vars.recordKeeper;
  const users = records.find(vars, 'projects', ['equipmentKey', 'earlier_systems'], equipmentKey);
  if (users.length === 1) delete system?.photo_meter;
}

/** Gives the project this site, or this system. If it is the active one, the engine loads the system, too. */
export function linkRecord(
  { engine, vars }: Services,
  key: string,
  link: { siteKey: string } | { equipmentKey: string },
): void {
  const project = vars.projects[key];
  if (!project) return;
  if ('siteKey' in link && key !== STAGING && link.siteKey !== project.siteKey) {
    sendFilesAnew(vars, key, link.siteKey);
    dropOtherMeter(vars, key);
  }
  Object.assign(project, link);
  if ('equipmentKey' in link) completeSystem(vars, key);
  if (engine && key === vars.activeProject) {
    engine.setActiveDisplay();
    if (isTitle24Type(project.specialProjectType)) engine.copyTitle24(key);
  }
  void vars.storeProjectStructure();
}

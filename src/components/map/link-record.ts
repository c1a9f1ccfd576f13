import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { leaveSite } from '../../providers/engine/visit/next-flat';
import { completeSystem } from '../../providers/global-vars/complete-system';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { isTitle24Type } from '../../providers/global-vars/project-types';
import { STAGING } from '../../providers/global-vars/records';

interface Services {
  vars: GlobalVars;
  /** Not for a new site, which says nothing of what is being measured. */
  engine?: Pick<RAVAzedavo, 'setActiveDisplay' | 'copyTitle24'>;
}

/** From now on the project uses this site, or this system. What is measured follows the active project. */
export function linkRecord(
  { engine, vars }: Services,
  key: string,
  link: { siteKey: string } | { equipmentKey: string },
): void {
  const project = vars.projects[key];
  if (!project) return;
  if ('siteKey' in link && key !== STAGING && link.siteKey !== project.siteKey) leaveSite(vars, key, link.siteKey);
  Object.assign(project, link);
  if ('equipmentKey' in link) completeSystem(vars, key);
  if (engine && key === vars.activeProject) {
    engine.setActiveDisplay();
    if (isTitle24Type(project.specialProjectType)) engine.copyTitle24(key);
  }
  void vars.storeProjectStructure();
}

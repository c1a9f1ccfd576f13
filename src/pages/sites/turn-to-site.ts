import { linkRecord } from '../../components/map/link-record';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { STAGING } from '../../providers/global-vars/records';
import type { ProjectTemplate } from '../../providers/project-template/project-template';

interface Services {
  vars: GlobalVars;
  engine: RAVAzedavo;
  template: Pick<ProjectTemplate, 'validateProject'>;
}

/** From now on the project belongs to this site, and to the customer who lives there. */
export async function turnToSite(
  { engine, template, vars }: Services,
  project: string,
  siteKey: string,
  isNew = false,
): Promise<void> {
  // After a start, photos are read back last.
  await vars.recordKeeper.records.complete;
  // The quick tests' earlier ones stay with whom they were taken for.
  if (project === STAGING) engine.visit.chooseSite(siteKey, isNew);
  linkRecord(isNew ? { vars } : { engine, vars }, project, { siteKey });
  // This site may lack what the last one's forms have.
  if (project === vars.activeProject) template.validateProject();
}

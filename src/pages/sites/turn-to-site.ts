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

/** Gives the project this site, and with it the customer who lives there. */
export async function turnToSite(
  { engine, template, vars }: Services,
  project: string,
  siteKey: string,
  isNew = false,
): Promise<void> {
  // When the app starts, photos are read last.
  await vars.recordKeeper.records.complete;
  // Earlier quick tests stay with the customers for whom they were taken.
  if (project === STAGING) engine.visit.chooseSite(siteKey, isNew);
  linkRecord(isNew ? { vars } : { engine, vars }, project, { siteKey });
  // Judged anew, since this site's forms may lack answers that the previous site's had.
  if (project === vars.activeProject) template.validateProject();
}

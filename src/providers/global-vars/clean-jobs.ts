import { unhurried } from '../../platform/breathe';
import type { KeyValueStore } from '../../platform/key-value-store';
import { OF_THIS_PHONE } from './fields/cloud';
import type { GlobalVars } from './global-vars';
import type { ProjectRecord } from './records';
import { sumsOf, withoutNotes, type Marks } from './storing/marks';
import { lookAt } from './storing/read-later';

/** The projects whose records in the cloud are still to be cleaned; unset until this phone's own have been. */
export const TO_CLEAN = 'jobs_to_clean';

const isOfPartner = (project: ProjectRecord | undefined): boolean => OF_THIS_PHONE.some((field) => project?.[field]);

/** What a job's document said, as an earlier version has noted it: with short texts, and with the partner's token. */
export function asSums(document: Marks): Marks {
  const { project, ...others } = document as Record<string, Marks>;
  const { callback: _callback, ...said } = (project ?? {}) as Record<string, Marks>;
  return sumsOf({ project: said, ...others });
}

/**
 * Earlier versions kept what a job's document said as readable texts, with the partner's token, and sent both to the
 * cloud. Runs once, behind the open app.
 */
export async function cleanJobs(vars: GlobalVars, store: KeyValueStore): Promise<void> {
  const { records, writer } = vars.recordKeeper;
  await records.complete;
  // A store that cannot be read is asked again at the next start.
  if (await store.get(TO_CLEAN).catch(() => true)) return;
  const sent: string[] = [];
  await unhurried(Object.keys(vars.projects), (key) => {
    if (!isOfPartner(lookAt(vars.projects, key))) return;
    const project = vars.projects[key];
    if (project.job_document) project.job_document = asSums(project.job_document as Marks);
    // What the cloud has, as this phone has noted it, repeats them.
    const marks = records.inCloud(vars, 'projects', key);
    if (marks && !records.isHeld('projects', key, 'cloud'))
      records.noteInCloud(vars, 'projects', key, withoutNotes(marks));
    if (project.cloud_id) sent.push(key);
  });
  writer.note(TO_CLEAN, () => sent);
  await vars.storeProjectStructure();
}

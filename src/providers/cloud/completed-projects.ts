import { hasOffice, isBrandvikType } from '../global-vars/project-types';
import { STAGING } from '../global-vars/records';
import { areSame, marksOf, type Marks } from '../global-vars/storing/marks';
import type { RecordMaps } from '../global-vars/storing/stored-records';
import { nameTests } from './records/record-bodies';

/*
 * What the cloud or an office still lacks of a completed project goes on by itself, also after a restart. The quick
 * tests' project, which each start reads, lists these projects: looking for them would unpack thousands.
 */

type Projects = Pick<RecordMaps, 'projects'>;

export function noteUnsentProject({ projects }: Projects, key: string): void {
  const list = projects[STAGING];
  if (list) list.projects_unsent = [...new Set([...(list.projects_unsent ?? []), key])];
}

/** To be called when the cloud has all of a project, or when the project is gone. */
export function forgetUnsentProject({ projects }: Projects, key: string): void {
  const list = projects[STAGING];
  const left = list?.projects_unsent?.filter((one) => one !== key);
  if (left?.length) list.projects_unsent = left;
  else delete list?.projects_unsent;
}

/** The marks of what the technician has entered for a project. The phone finds positions and numbers by itself. */
function enteredFor({ equipment, projects, sites }: RecordMaps, key: string): Marks {
  const project = projects[key];
  nameTests(project);
  const { equipmentKey = '', siteKey = '' } = project;
  const found = { latitude: undefined, longitude: undefined, guessed_at: undefined, ref_id: undefined };
  const withoutFound = (record: object = {}): Marks => marksOf({ ...record, ...found }) ?? {};
  return {
    project: withoutFound(project),
    site: withoutFound(sites[siteKey]),
    system: withoutFound(equipment[equipmentKey]),
  };
}

/** Called when the technician sends a project off. One that he only leaves isn't sent. */
export function completeProject(vars: RecordMaps, key: string): void {
  const project = vars.projects[key];
  const { service_titan_job_id: job, specialProjectType: type } = project;
  project.completed = true;
  if (job || hasOffice(type) || isBrandvikType(type)) project.report_unsent = true;
  if (hasOffice(type)) project.submission_unanswered = enteredFor(vars, key) as object;
  noteUnsentProject(vars, key);
}

/** Whether a submission without an answer may be repeated: what was changed since, only the technician submits. */
export function isAsSubmitted(vars: RecordMaps, key: string): boolean {
  const submitted = vars.projects[key]?.submission_unanswered as Marks | undefined;
  return !!submitted && areSame(submitted, enteredFor(vars, key));
}

/** To be called with a change that the technician hasn't made: his submission may still be repeated after it. */
export function keepSubmission(vars: RecordMaps, key: string, change: () => void): void {
  const isSame = isAsSubmitted(vars, key);
  change();
  // Into the same object: that submission may be under way.
  if (isSame) Object.assign(vars.projects[key].submission_unanswered!, enteredFor(vars, key));
}

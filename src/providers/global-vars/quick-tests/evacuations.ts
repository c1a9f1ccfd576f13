import type { Evacuating, EvacuationResults, PartnerRecord } from '../fields/partner';
import { isPartnerType } from '../project-types';
import { dropUnused, noteUnsent, type Records as QuickTests } from './quick-tests';
import { isRecord, STAGING, type ProjectRecord } from '../records';
import type { RecordMaps } from '../storing/stored-records';

/*
 * An evacuation runs in the vacuum gauge's own app, while the technician goes on with another unit or drives to the next
 * customer. Its results name nobody: all that tells whose they may be is from where that app was opened.
 */

type Records = Pick<RecordMaps, 'equipment' | 'projects'>;

export function evacuatingFrom({ projects }: Records, project: string): Evacuating {
  // In the quick tests, an evacuation belongs to the customer, whichever of his systems was evacuated.
  const system = project === STAGING ? undefined : projects[project]?.equipmentKey;
  return { project, ...(system && { system }), time: Date.now() };
}

/** Only so many evacuations are remembered, the newest: when results come, the technician must choose among them. */
const MOST = 3;

/** An earlier customer of the quick tests, whose records were kept only for his evacuation, is deleted with it. */
export function setEvacuating(vars: QuickTests, next: readonly Evacuating[]): void {
  const { evacuating = [] } = vars;
  vars.evacuating = next.slice(-MOST);
  for (const { project } of evacuating) dropUnused(vars, project);
}

export const isSamePlace = (one: Evacuating, other: Evacuating): boolean =>
  one.project === other.project && one.system === other.system;

export const readEvacuating = (stored: unknown): Evacuating[] =>
  Array.isArray(stored) ? stored.filter((one): one is Evacuating => isRecord(one) && !!one['project']) : [];

/** The evacuated system's key, if its project has turned to another system since. */
const earlierSystemAt = ({ system }: Evacuating, project?: ProjectRecord): string | undefined =>
  project && system !== project.equipmentKey ? system : undefined;

/** What was done to the evacuated system. Undefined when that or its project has been deleted. */
function workAt({ equipment, projects }: Records, place: Evacuating): ProjectRecord | undefined {
  const project = projects[place.project] as ProjectRecord | undefined;
  const system = earlierSystemAt(place, project);
  if (system) return equipment[system] && { ...project?.work_on_systems?.[system] };
  const ofPastVisit = equipment[place.project];
  return project ?? (ofPastVisit && { ...ofPastVisit.quick_tests });
}

const isPartners = ({ projects }: Records, { project }: Evacuating): boolean =>
  isPartnerType(projects[project]?.specialProjectType);

/** What holds the results of an evacuation: the project's own fields, or the partner firm's part. */
export const evacuationIn = (work: ProjectRecord, type: ProjectRecord['specialProjectType']): PartnerRecord =>
  isPartnerType(type) ? (work.sarnell ?? {}) : work;

export function evacuationAt(records: Records, place: Evacuating): PartnerRecord | undefined {
  const work = workAt(records, place);
  return work && evacuationIn(work, records.projects[place.project]?.specialProjectType);
}

export function keepEvacuation(records: Records, place: Evacuating, results: EvacuationResults): void {
  const { equipment, projects } = records;
  const work = workAt(records, place);
  if (!work) return;
  const record = isPartners(records, place) ? (work.sarnell ??= {}) : work;
  Object.assign(record, results, { zephlon_evacuation_completed: true });
  const project = projects[place.project] as ProjectRecord | undefined;
  const system = earlierSystemAt(place, project);
  // The cloud may have the report of an earlier evacuation: this one must still be sent.
  if (project && system) {
    const { earlier_systems = [], evacuation_uploads, work_on_systems } = project;
    project.work_on_systems = { ...work_on_systems, [system]: work };
    project.earlier_systems = [...new Set([...earlier_systems, system])];
    project.evacuation_uploads = { ...evacuation_uploads, [system]: {} };
    return;
  }
  work.zephlon_evacuation_s3_id = work.evacuation_upload = undefined;
  if (project) return;
  Object.assign(equipment[place.project], { quick_tests: work, evacuated: 1 });
  noteUnsent(projects[STAGING], place.project);
}

import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { ThirdPartyJob } from '../../../providers/cloud/look-ups';
import type { CloudList } from '../../../providers/cloud/transport';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { begunProject, isSameKind } from '../../../providers/project-template/start/cloud-selection';

type Job = Partial<ThirdPartyJob>;
type Cloud = Pick<CloudDataCallsProvider, 'apiCallGET' | 'saveCustomerSiteEquipment'>;

/** ms; without an answer the project opens as it is. */
const PATIENCE = 20_000;

/** The key of the project of this kind that this phone has made of a job. */
export function projectHere(vars: GlobalVars, { id }: Job, kind: ProjectRecord): string | undefined {
  if (!id) return undefined;
  const { records } = vars.recordKeeper;
  const found = (['cloud_id', 'job_project_id'] as const).flatMap((field) => records.find(vars, 'projects', field, id));
  return found.findLast((key) => isSameKind(vars.projects[key], kind));
}

/**
 * The job, or the project of this kind that a colleague has begun for it. The job itself has only one project in the
 * cloud, which may be of another kind.
 */
export async function projectThere<J extends Job>(cloud: Cloud, job: J, kind: ProjectRecord): Promise<J> {
  const begun = begunProject(job.o_json);
  if (!begun || isSameKind(begun, kind)) return job;
  const reply = await cloud.apiCallGET<CloudList<ThirdPartyJob>>('/api/dt/projects').catch(() => undefined);
  const rows = Array.isArray(reply?.data) ? reply.data : (reply?.data?.data ?? []);
  const own = rows.findLast(({ o_json }) => {
    const other = begunProject(o_json);
    return other && String(other.job_project_id) === String(job.id) && isSameKind(other, kind);
  });
  if (!own) return job;
  const zv_equipment = own.zv_equipment ?? { id: own.zv_equipment_id ?? undefined };
  return { ...job, ...own, zv_equipment, s_desc: job.s_desc };
}

/**
 * Brings a job that this phone has begun up to date: colleagues may have tested, or the office corrected something.
 * What was changed here and not sent yet stays.
 */
export async function bringUpToDate(cloud: Cloud, key: string): Promise<void> {
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE));
  // A sync also takes over what others have changed.
  await Promise.race([cloud.saveCustomerSiteEquipment(undefined, false, key).catch(() => undefined), patience]);
}

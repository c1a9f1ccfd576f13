import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { ThirdPartyJob } from '../../../providers/cloud/look-ups';
import { systemOfRow } from '../../../providers/cloud/records/row-records';
import type { CloudList } from '../../../providers/cloud/transport';
import { copyOfSystem } from '../../../providers/global-vars/copies';
import { isAnotherUnit, keepTests, takePhotosAlong } from '../../../providers/engine/equipment/earlier-unit';
import { noteSystem } from '../../../providers/global-vars/earlier-systems';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { areSame, marksOf, within } from '../../../providers/global-vars/storing/marks';
import type { MapName } from '../../../providers/global-vars/storing/stored-records';
import { begunProject, isSameKind } from '../../../providers/project-template/start/cloud-selection';

type Job = Partial<ThirdPartyJob>;
type Cloud = Pick<CloudDataCallsProvider, 'apiCallGET' | 'equipmentShow' | 'saveCustomerSiteEquipment'>;

/** ms; without an answer the project opens as it is. */
const PATIENCE = 20_000;

/** The project of that kind which this phone has made of a job. */
export function projectHere(vars: GlobalVars, { id }: Job, kind: ProjectRecord): string | undefined {
  if (!id) return undefined;
  const { records } = vars.recordKeeper;
  const found = (['cloud_id', 'job_project_id'] as const).flatMap((field) => records.find(vars, 'projects', field, id));
  return found.findLast((key) => isSameKind(vars.projects[key], kind));
}

/** The cloud has one project for each job. Where that is of another kind, a colleague may have begun one of this kind. */
export async function projectThere<J extends Job>(cloud: Cloud, job: J, kind: ProjectRecord): Promise<J> {
  const begun = begunProject(job.o_json);
  if (!begun || isSameKind(begun, kind)) return job;
  const reply = await cloud.apiCallGET<CloudList<ThirdPartyJob>>('/api/dt/projects').catch(() => undefined);
  const rows = Array.isArray(reply?.data) ? reply.data : (reply?.data?.data ?? []);
  const own = rows.findLast(({ o_json }) => {
    const other = begunProject(o_json);
    return other && String(other.job_project_id) === String(job.id) && isSameKind(other, kind);
  });
  return own ? { ...job, ...own, s_desc: job.s_desc } : job;
}

/** Whether a field of a record, or the whole record, was changed here since the cloud has had it. */
function isUnsent(vars: GlobalVars, map: MapName, key: string, field?: string): boolean {
  const marks = [marksOf(vars[map][key]) ?? {}, vars.recordKeeper.records.inCloud(vars, map, key)] as const;
  const [now, cloud] = field ? marks.map((all) => within(all, field)) : marks;
  return !areSame(now, cloud);
}

/** Of which unit a test was taken stands in the cloud under the name that the unit has on a colleague's phone. */
function takeUnitsOfTests(vars: GlobalVars, key: string, { o_json }: Job): void {
  const { records } = vars.recordKeeper;
  const written = new Map(begunProject(o_json)?.tests?.map(({ test_id, testInfo }) => [test_id, testInfo]));
  const marks = [marksOf(vars.projects[key]), records.inCloud(vars, 'projects', key)] as const;
  records.changeQuietly(vars, 'projects', key, () => {
    for (const { test_id = '', testInfo } of vars.projects[key].tests ?? []) {
      const { equipment, equipmentKey } = written.get(test_id) ?? {};
      const [now, cloud] = marks.map((all) => within(within(all, 'tests'), test_id));
      if (testInfo && equipmentKey && areSame(now, cloud)) Object.assign(testInfo, { equipmentKey, equipment });
    }
  });
}

/** The unit may have been replaced: the job then goes on with the new one. */
async function followSystem(vars: GlobalVars, cloud: Cloud, key: string, job: Job): Promise<void> {
  const project = vars.projects[key];
  const { cloud_id, equipmentKey = '' } = project;
  const id = job.zv_equipment?.id;
  const isOther = !!id && String(vars.equipmentOf(key)?.cloud_id) !== String(id);
  if (!isOther || String(cloud_id) !== String(job.id)) return;
  if (isUnsent(vars, 'projects', key, 'equipmentKey') || isUnsent(vars, 'equipment', equipmentKey)) return;
  const { records } = vars.recordKeeper;
  let system = records.find(vars, 'equipment', 'cloud_id', id).at(-1);
  if (!system) {
    const { data } = await cloud.equipmentShow(job.zv_site?.id ?? job.zv_site_id ?? '', id);
    if (!data) return;
    vars.equipment[(system = vars.newKey())] = copyOfSystem(systemOfRow(data));
    records.noteInCloud(vars, 'equipment', system, marksOf(vars.equipment[system]));
  }
  takeUnitsOfTests(vars, key, job);
  const isNextUnit = isAnotherUnit(vars, key, vars.equipment[system]);
  if (!isNextUnit) takePhotosAlong(vars, key, vars.equipment[system], true);
  keepTests(vars, key, system, isNextUnit);
  noteSystem(vars, key);
  records.changeQuietly(vars, 'projects', key, () => void (project.equipmentKey = system));
}

/**
 * A job that this phone has begun goes on as the cloud has it now: colleagues have tested, and the office has corrected
 * something. What was changed here and not sent yet stays.
 */
export async function bringUpToDate(vars: GlobalVars, cloud: Cloud, key: string, job: Job): Promise<void> {
  await vars.recordKeeper.records.complete;
  await followSystem(vars, cloud, key, job).catch((error: unknown) =>
    console.warn('The system of a job:', String(error)),
  );
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE));
  // A sync takes over what others have changed.
  await Promise.race([cloud.saveCustomerSiteEquipment(undefined, false, key).catch(() => undefined), patience]);
}

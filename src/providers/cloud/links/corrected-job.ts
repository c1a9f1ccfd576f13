import { heirOf } from '../../engine/equipment/earlier-unit';
import type { PartnerCallback } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isRecord } from '../../global-vars/records';
import { areSame, marksOf, sumsOf, within, type Marks } from '../../global-vars/storing/marks';
import { isRefrigerantField } from '../records/lay-over';
import type { Arrival, JobRecords } from './job-records';

/** Fixed values, so that two results differ only if the document does. */
const ANY_TIME: Arrival = { time: new Date(0), sites: 0, systems: 0, refrigerant: (name = '') => ({ name }) };

/** What a job's document says, and where its sender wants the results. */
export interface Said {
  says: Marks;
  callback?: PartnerCallback;
}

/**
 * What a document says, as checksums: they stay in the project, where neither a token nor a customer's name belongs.
 */
export function saidBy(make: (arrival: Arrival) => JobRecords): Said {
  const { project, site, equipment } = make(ANY_TIME);
  const { callback, created_timestamp: _created, updated_timestamp: _updated, ...said } = project;
  return { says: sumsOf(marksOf({ project: said, site, equipment }) ?? {}), callback };
}

/** Writes what the document says otherwise than before; all else stays as the technician has left it. */
function take(record: object, made: object, before: Marks | undefined, after: Marks | undefined): void {
  const now = new Map(Object.entries(record));
  for (const [field, value] of Object.entries(made)) {
    const [said, says] = [within(before, field), within(after, field)];
    const own: unknown = now.get(field);
    if (areSame(said, says)) continue;
    if (isRecord(own) && isRecord(value) && !isRefrigerantField(field)) take(own, value, said, says);
    else Object.assign(record, { [field]: value });
  }
}

/** Takes over what has changed in the document of a job that comes again. */
export function correctJob(vars: GlobalVars, key: string, { says, callback }: Said, make: () => JobRecords): void {
  const project = vars.projects[key];
  // The technician can't have changed the callback, and its older token may have expired.
  if (callback) project.callback = callback;
  const said = project.job_document as Marks | undefined;
  project.job_document = says;
  // A job that came back from the cloud has no note of what its document said.
  if (!said || areSame(said, says)) return;
  const system = project.job_system ?? project.equipmentKey ?? '';
  const equipment = vars.equipment[heirOf(project, [system, vars.equipment[system] ?? {}])] ?? {};
  take({ project, site: vars.siteOf(key) ?? {}, equipment }, make(), said, says);
}

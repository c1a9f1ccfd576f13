import { isSet } from '../../engine/formulas/presence';
import { copyOfSystem, jsonCopy } from '../../global-vars/copies';
import type { GlobalVars } from '../../global-vars/global-vars';
import { benchmarkOf, type EquipmentRecord, type SiteRecord } from '../../global-vars/records';
import { marksOf } from '../../global-vars/storing/marks';
import type { CloudEquipmentRow } from '../look-ups';
import { customerOfRow, siteOfRow, systemOfRow } from '../records/row-records';
import { parseRecord } from '../records/job-document';

/** A project's site and system as they were built, before anybody could work on them. */
export interface BuiltRecords {
  site: SiteRecord;
  equipment: EquipmentRecord;
}

export const builtRecords = (vars: GlobalVars, project: string): BuiltRecords =>
  jsonCopy({ site: vars.siteOf(project) ?? {}, equipment: vars.equipmentOf(project) ?? {} });

/** The cloud's record, with what has been entered here since `built`. */
function takeOver<T extends object>(stored: T | undefined, now: T, built: T): T {
  if (!stored) return now;
  const before = new Map(Object.entries(built).map(([field, value]) => [field, JSON.stringify(value)]));
  const entered = Object.entries(now).filter(
    ([field, value]) => isSet(value) && JSON.stringify(value) !== before.get(field),
  );
  return { ...stored, ...Object.fromEntries(entered) };
}

/**
 * Takes what the cloud knows of a system, its site and its customer over into the project that was made for them. Its
 * answer may come when the technician is at work already.
 */
export function mergeCloudSystem(
  vars: GlobalVars,
  projectKey: string,
  system: CloudEquipmentRow,
  built: BuiltRecords,
): void {
  const { siteKey, equipmentKey } = vars.projects[projectKey] ?? {};
  if (!siteKey || !equipmentKey) return;
  const { zv_site, zv_site_id, zv_company_id } = system;
  const { records } = vars.recordKeeper;

  // Without a whole record the cloud's columns still say more than the link did.
  const known = { ...(!parseRecord(system.o_json) && built.equipment), ...copyOfSystem(systemOfRow(system)) };
  const equipment = takeOver(known, vars.equipment[equipmentKey] ?? {}, built.equipment);
  equipment.cloud_id = system.id || equipment.cloud_id;
  equipment.company_id = zv_company_id || equipment.company_id;
  vars.equipment[equipmentKey] = equipment;
  // What was entered here is still to be sent.
  if (parseRecord(system.o_json)) records.noteInCloud(vars, 'equipment', equipmentKey, marksOf(known));
  const targets = benchmarkOf(equipment)?.benchmark.targets;
  if (targets) records.changeQuietly(vars, 'equipment', equipmentKey, () => (equipment.targets = jsonCopy(targets)));

  const { customer: entered = {}, ...place } = vars.sites[siteKey] ?? {};
  const theirs = zv_site && { ...(!parseRecord(zv_site.o_json) && built.site), ...jsonCopy(siteOfRow(zv_site)) };
  const site = takeOver<SiteRecord>(theirs ?? undefined, place, built.site);
  const { zv_customer } = zv_site ?? {};
  const { id, o_json } = zv_customer ?? {};
  const customer = zv_customer && parseRecord(o_json) ? customerOfRow(zv_customer) : site.customer;
  site.customer = takeOver(customer, entered, built.site.customer ?? {});
  // The record may have been written before the cloud gave it a number.
  site.customer.cloud_id = id || site.customer.cloud_id;
  site.cloud_id = zv_site_id || site.cloud_id;
  vars.sites[siteKey] = site;
  if (parseRecord(zv_site?.o_json)) records.noteInCloud(vars, 'sites', siteKey, marksOf({ ...theirs, customer }));
}

import { copyOfSystem, jsonCopy } from '../../engine/records/copies';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { CustomerRecord, EquipmentRecord, SiteRecord } from '../../global-vars/records';
import type { CloudEquipmentRow } from '../look-ups';
import { parseRecord } from './job-document';

/** Takes what the cloud knows of a system, its site and its customer over into the project that was made for them. */
export function mergeCloudSystem(vars: GlobalVars, projectKey: string, system: CloudEquipmentRow): void {
  const { siteKey, equipmentKey } = vars.projects[projectKey] ?? {};
  if (!siteKey || !equipmentKey) return;
  const { zv_site, zv_site_id, zv_company_id } = system;

  const known = parseRecord(system.o_json) as EquipmentRecord | undefined;
  const equipment = known ? copyOfSystem(known) : (vars.equipment[equipmentKey] ?? {});
  const targets = equipment.benchmarks?.at(-1)?.benchmark.targets;
  if (targets) equipment.targets = jsonCopy(targets);
  equipment.cloud_id = system.id || equipment.cloud_id;
  equipment.company_id = zv_company_id || equipment.company_id;
  vars.equipment[equipmentKey] = equipment;

  const site: SiteRecord = parseRecord(zv_site?.o_json) ?? vars.sites[siteKey] ?? {};
  const customer: CustomerRecord | undefined = parseRecord(zv_site?.zv_customer?.o_json);
  if (customer) site.customer = customer;
  site.cloud_id = zv_site_id || site.cloud_id;
  vars.sites[siteKey] = site;
}

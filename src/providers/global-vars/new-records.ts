import { writeDate } from './dates';
import type { GlobalVars } from './global-vars';
import { countRecords } from './quick-tests/quick-tests';
import { defaultEquipment, defaultSite } from './record-defaults';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from './records';

type Records = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'newKey' | 'profile'>;

/** "Title 24 - AOR 3/7/2026 9:41:00 AM" */
export const datedName = (title: string, time: Date): string =>
  `${title} ${time.toLocaleDateString()} ${time.toLocaleTimeString()}`;

/** Adds a site to the records and gives its key. */
export function newSite(vars: Records): string {
  const key = vars.newKey();
  const site: SiteRecord = { ...defaultSite(), company_id: vars.profile.zv_company?.id };
  vars.sites[key] = site;
  site.site_name = `Site ${countRecords(vars.sites)}`;
  return key;
}

/** Adds a system to the records and gives its key. One that is given keeps its name. */
export function newSystem(vars: Records, system?: EquipmentRecord): string {
  const key = vars.newKey();
  const equipment = (vars.equipment[key] = system ?? { ...defaultEquipment(), tonnage_nominal: '' });
  equipment.name ||= `System ${countRecords(vars.equipment)}`;
  return key;
}

export interface NewRecords {
  key: string;
  project: ProjectRecord;
  site: SiteRecord;
  equipment: EquipmentRecord;
}

/** Adds a project with a site and a system of its own, or with those that it names already. */
export function newProjectRecords(vars: Records, start: ProjectRecord, time: Date, key = vars.newKey()): NewRecords {
  const created = writeDate(time);
  const { siteKey = newSite(vars), equipmentKey = newSystem(vars) } = start;
  const project: ProjectRecord = {
    ...start,
    company_id: vars.profile.zv_company?.id,
    created_timestamp: created,
    updated_timestamp: created,
    tests: [],
    notes: start.notes || '',
    siteKey,
    equipmentKey,
  };
  vars.projects[key] = project;
  return { key, project, site: vars.sites[siteKey], equipment: vars.equipment[equipmentKey] };
}

/** Newer projects have their name in another field. */
export const nameOf = ({ projectName, name }: ProjectRecord = {}): string => projectName || name || '';

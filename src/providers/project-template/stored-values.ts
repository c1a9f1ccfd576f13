import { isRecord, type EquipmentRecord, type ProjectRecord, type SiteRecord } from '../global-vars/records';
import { childOf, type TemplateEntry } from './template-tree';

/** Copies what a project's records hold into the fields below an entry, and takes back all marks. */
export function takeStoredValues(
  entry: TemplateEntry,
  project: ProjectRecord = {},
  site: SiteRecord = {},
  equipment: EquipmentRecord = {},
): void {
  const sources = [project, equipment, site.customer, site, site.location].filter(isRecord);
  const take = (parent: TemplateEntry): void => {
    for (const key of Object.keys(parent)) {
      const child = childOf(parent, key);
      if (key === 'complete') parent.complete = false;
      else if (child && 'value' in child)
        child.value = sources.map((record) => record[key]).find(Boolean) ?? child.value;
      else if (child && 'complete' in child) take(child);
    }
  };
  take(entry);
}

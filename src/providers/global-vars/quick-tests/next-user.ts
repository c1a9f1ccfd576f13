import { isNamed } from '../names';
import { nextCustomer } from './next-customer';
import type { Records } from './quick-tests';
import { defaultEquipment } from '../record-defaults';
import { STAGING, type EquipmentRecord } from '../records';

/**
 * Begins the quick tests anew for another user of the phone, who has signed in at the time `since`, ms. The present
 * customer is the previous user's, and stays among the sites of his company.
 */
export function nextUser(vars: Records, since: number): void {
  const { equipment, projects, sites } = vars;
  const site = sites[STAGING] ?? {};
  nextCustomer(vars, { since, system: defaultEquipment(), isListed: isNamed(site) });
  // Photos that are still to be sent go to the company for which they were taken.
  for (const systemKey of projects[STAGING].quick_tests_unsent ?? []) {
    const system = equipment[systemKey] as EquipmentRecord | undefined;
    if (!system || system.company_id || systemKey === STAGING || system.siteKey === STAGING) continue;
    const at = sites[system.siteKey ?? ''] ?? {};
    const { company_id, made_by } = at.company_id || at.made_by ? at : site;
    Object.assign(system, made_by ? { made_by } : { company_id });
  }
}

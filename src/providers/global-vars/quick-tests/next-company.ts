import { isNamed } from '../names';
import { nextCustomer, type NextCustomer } from './next-customer';
import type { Records } from './quick-tests';
import { defaultEquipment, defaultSite } from '../record-defaults';
import { STAGING, type EquipmentRecord } from '../records';

/** What a user has entered before it was known that he is of another company than the previous one. */
export type Entered = Pick<NextCustomer, 'site' | 'system' | 'previousSystem' | 'held'>;

/**
 * Begins the quick tests anew for another company, whose user has worked `since` then, and has `entered` this. The
 * present customer belongs to the previous company, and stays among its sites, unless the new user has named him.
 */
export function leaveCompany(vars: Records, since: number, entered: Entered = { system: defaultEquipment() }): void {
  const { equipment, projects, sites } = vars;
  const site = sites[STAGING];
  if (entered.site) site.customer = defaultSite().customer;
  nextCustomer(vars, { ...entered, since, isListed: isNamed(site) });
  // Photos that are still to be sent go to the company for which they were taken.
  for (const visit of projects[STAGING].quick_tests_unsent ?? []) {
    const system = equipment[visit] as EquipmentRecord | undefined;
    if (!system || system.company_id || visit === STAGING || system.siteKey === STAGING) continue;
    const at = sites[system.siteKey ?? ''] ?? {};
    const { company_id, made_by } = at.company_id || at.made_by ? at : site;
    Object.assign(system, made_by ? { made_by } : { company_id });
  }
}

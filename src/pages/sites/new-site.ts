import type { SiteRecord } from '../../providers/global-vars/records';

/** A site of which nothing is known yet. */
export const newSite = (): SiteRecord => ({
  location: {},
  customer: { name: '', phone: '', email: '' },
  title24_project_information: {},
});

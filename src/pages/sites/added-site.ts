import type { GlobalVars } from '../../providers/global-vars/global-vars';
import type { SiteRecord } from '../../providers/global-vars/records';

/** A new site, of which is only known that its customer lives there. */
export const addedSite = ({ profile }: Pick<GlobalVars, 'profile'>): SiteRecord => ({
  company_id: profile.zv_company?.id,
  location: {},
  customer: { name: '', phone: '', email: '' },
  title24_project_information: {},
});

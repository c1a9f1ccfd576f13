import type { SiteRecord } from '../../providers/global-vars/records';
import { customerName } from '../../providers/reports/report-records';

/** With the flat. */
export const streetOf = ({ location }: SiteRecord = {}): string =>
  [location?.address, location?.address2].filter(Boolean).join(' ').trim();

/** Stands below the names in a list: a landlord's sites may all be called the same, and many are only "Site 5". */
export const customerAndStreet = (site: SiteRecord = {}): string =>
  [customerName(site.customer).trim(), streetOf(site)].filter(Boolean).join(', ');

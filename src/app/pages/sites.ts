import type { PageLoaders } from './page-loader';

export const sitesPages: PageLoaders = {
  SiteCustomerModal: () => import('../../pages/sites/customer/site-customer.page').then((m) => m.SiteCustomerModal),
  SiteBuildModal: () => import('../../pages/sites/building/site-building.page').then((m) => m.SiteBuildModal),
  SiteUtilityModal: () => import('../../pages/sites/utility/site-utility.page').then((m) => m.SiteUtilityModal),
};

/*
 * Maps names to loaders for the site pages and their modals; a loader imports its module only when
 * called and resolves to the class taken from it.
 */
import type { PageLoaders } from './page-loader';

export const sitesPages = {
  // CustomerPage lives in the site folder; the customer folder holds SiteCustomerModal.
  CustomerPage: () => import('../../pages/sites/site/site.page').then((m) => m.CustomerPage),
  SiteSelectPage: () => import('../../pages/sites/select/site-select.page').then((m) => m.SiteSelectPage),
  SitesListPage: () => import('../../pages/sites/cloud-picker/sites-list.page').then((m) => m.SitesListPage),
  InfoPage: () => import('../../pages/sites/pin-info/info.page').then((m) => m.InfoPage),
  SitesPage: () => import('../../pages/sites/older-sites/sites.page').then((m) => m.SitesPage),
  SiteCustomerModal: () => import('../../pages/sites/customer/site-customer.page').then((m) => m.SiteCustomerModal),
  SiteBuildModal: () => import('../../pages/sites/building/site-building.page').then((m) => m.SiteBuildModal),
  SiteUtilityModal: () => import('../../pages/sites/utility/site-utility.page').then((m) => m.SiteUtilityModal),
} satisfies PageLoaders;

import { PAGE_NAMES, type PageName } from '../../providers/navigation/page-names';
import { educationPages } from './education';
import { equipmentPages } from './equipment';
import { homePages } from './home';
import { measurePages } from './measure';
import { olderRecordsPages } from './older-records';
import { pickersPages } from './pickers';
import { projectPages } from './project';
import { resultsPages } from './results';
import { sitesPages } from './sites';
import { startPages } from './start';
import { toolboxPages } from './toolbox';
import type { PageLoader, PageLoaders } from './page-loader';

/** Stands in for every page that has no class yet. */
export const notBuiltYet: PageLoader = () =>
  import('../not-built-yet/not-built-yet.page').then((m) => m.NotBuiltYetPage);

const built: PageLoaders = {
  ...startPages,
  ...homePages,
  ...measurePages,
  ...pickersPages,
  ...equipmentPages,
  ...sitesPages,
  ...projectPages,
  ...resultsPages,
  ...toolboxPages,
  ...educationPages,
  ...olderRecordsPages,
};

export const PAGES = Object.fromEntries(PAGE_NAMES.map((name) => [name, built[name] ?? notBuiltYet])) as Record<
  PageName,
  PageLoader
>;

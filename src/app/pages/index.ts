/*
 * Joins the loaders of all areas into one table by page name.
 */
import type { PageName } from '../../providers/navigation/page-names';
import { educationPages } from './education';
import { equipmentPages } from './equipment';
import { homePages } from './home';
import { measurePages } from './measure';
import { pickersPages } from './pickers';
import { projectPages } from './project';
import { resultsPages } from './results';
import { sitesPages } from './sites';
import { startPages } from './start';
import { toolboxPages } from './toolbox';
import type { PageLoader } from './page-loader';

/**
 * The annotation turns a page name without a loader into a compile error. If two areas share a
 * name, the later spread wins without a word.
 */
export const PAGES: Record<PageName, PageLoader> = {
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
};

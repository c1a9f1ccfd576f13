import type { Type } from '@angular/core';
import { PAGE_NAMES, type PageName } from '../providers/navigation/page-names';

type PageLoader = () => Promise<Type<unknown>>;

/** Stands in for every page that has no class yet. */
export const notBuiltYet: PageLoader = () =>
  import('./not-built-yet/not-built-yet.page').then((m) => m.NotBuiltYetPage);

/** The class of each page, loaded when the page is first opened. */
const built: Partial<Record<PageName, PageLoader>> = {
  ZVPage: () => import('../pages/start/zv/zv.page').then((m) => m.ZVPage),
  TabsPage: () => import('../pages/start/tabs/tabs.page').then((m) => m.TabsPage),
  LoginPage: () => import('../pages/start/login/login.page').then((m) => m.LoginPage),
  RegisterPage: () => import('../pages/start/register/register.page').then((m) => m.RegisterPage),
  ZVDisclaimerPage: () => import('../pages/start/disclaimer/disclaimer.page').then((m) => m.ZVDisclaimerPage),
  VOZWelcomePage: () => import('../pages/start/welcome/welcome.page').then((m) => m.VOZWelcomePage),
  AboutPage: () => import('../pages/start/about/about.page').then((m) => m.AboutPage),
  VOZUpdatePage: () => import('../pages/start/update/update.page').then((m) => m.VOZUpdatePage),
  VOZSettingsPage: () => import('../pages/home/settings/settings.page').then((m) => m.VOZSettingsPage),
  ActiveModePage: () => import('../pages/home/active-mode/active-mode.page').then((m) => m.ActiveModePage),
};

export const PAGES = Object.fromEntries(PAGE_NAMES.map((name) => [name, built[name] ?? notBuiltYet])) as Record<
  PageName,
  PageLoader
>;

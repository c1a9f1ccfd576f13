/*
 * Maps names to loaders for the start pages, two of which are imported statically and so are
 * loaded together with this module, while the others are imported when first called.
 */
import { TabsPage } from '../../pages/start/tabs/tabs.page';
import { ZVPage } from '../../pages/start/zv/zv.page';
import type { PageLoaders } from './page-loader';

export const startPages = {
  // Wrapped in a promise so that a caller can await it like the lazy loaders.
  ZVPage: () => Promise.resolve(ZVPage),
  TabsPage: () => Promise.resolve(TabsPage),
  LoginPage: () => import('../../pages/start/login/login.page').then((m) => m.LoginPage),
  RegisterPage: () => import('../../pages/start/register/register.page').then((m) => m.RegisterPage),
  ZVDisclaimerPage: () => import('../../pages/start/disclaimer/disclaimer.page').then((m) => m.ZVDisclaimerPage),
  VOZWelcomePage: () => import('../../pages/start/welcome/welcome.page').then((m) => m.VOZWelcomePage),
  AboutPage: () => import('../../pages/start/about/about.page').then((m) => m.AboutPage),
  VOZUpdatePage: () => import('../../pages/start/update/update.page').then((m) => m.VOZUpdatePage),
} satisfies PageLoaders;

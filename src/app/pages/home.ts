/*
 * Loads the home pages, all but one on demand. VOZPage is imported statically, so it is part of
 * whatever bundle holds this table.
 */
import { VOZPage } from '../../pages/home/measuring/measuring.page';
import type { PageLoaders } from './page-loader';

export const homePages = {
  // Wrapped in a promise only to have the same shape as the other loaders.
  VOZPage: () => Promise.resolve(VOZPage),
  HomePage: () => import('../../pages/home/older/home.page').then((m) => m.HomePage),
  ElectricalPage: () => import('../../pages/home/older/electrical.page').then((m) => m.ElectricalPage),
  // Two names lead to the same class here, so a change to ElectricalPage shows under both.
  DezoradPage: () => import('../../pages/home/older/electrical.page').then((m) => m.ElectricalPage),
  ModesPage: () => import('../../pages/home/modes/modes.page').then((m) => m.ModesPage),
  DezoradTestPage: () => import('../../pages/home/older/dezorad-test.page').then((m) => m.DezoradTestPage),
  VOZSettingsPage: () => import('../../pages/home/settings/settings.page').then((m) => m.VOZSettingsPage),
  ActiveModePage: () => import('../../pages/home/active-mode/active-mode.page').then((m) => m.ActiveModePage),
  LumetraStreamPage: () =>
    import('../../pages/home/lumetra-stream/lumetra-stream.page').then((m) => m.LumetraStreamPage),
} satisfies PageLoaders;

import type { PageLoaders } from './page-loader';

export const homePages: PageLoaders = {
  VOZPage: () => import('../../pages/home/measuring/measuring.page').then((m) => m.VOZPage),
  VOZSettingsPage: () => import('../../pages/home/settings/settings.page').then((m) => m.VOZSettingsPage),
  ActiveModePage: () => import('../../pages/home/active-mode/active-mode.page').then((m) => m.ActiveModePage),
  LumetraStreamPage: () =>
    import('../../pages/home/lumetra-stream/lumetra-stream.page').then((m) => m.LumetraStreamPage),
};

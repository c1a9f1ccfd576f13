import type { PageLoaders } from './page-loader';

export const projectPages: PageLoaders = {
  SpecialTestsProjectInfoPage: () =>
    import('../../pages/project/information/project-information.page').then((m) => m.SpecialTestsProjectInfoPage),
  EvacuatePage: () => import('../../pages/project/evacuate/evacuate.page').then((m) => m.EvacuatePage),
  SarnellPage: () => import('../../pages/project/partner/sarnell.page').then((m) => m.SarnellPage),
  TestModesPage: () => import('../../pages/project/test-modes/test-modes.page').then((m) => m.TestModesPage),
  SpecialTests: () => import('../../pages/project/hub/special-tests.page').then((m) => m.SpecialTests),
};

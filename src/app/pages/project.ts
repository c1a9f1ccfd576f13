import type { PageLoaders } from './page-loader';

export const projectPages: PageLoaders = {
  SpecialTestsProjectInfoPage: () =>
    import('../../pages/project/information/project-information.page').then((m) => m.SpecialTestsProjectInfoPage),
  EvacuatePage: () => import('../../pages/project/evacuate/evacuate.page').then((m) => m.EvacuatePage),
};

import type { PageLoaders } from './page-loader';

export const projectPages: PageLoaders = {
  SpecialTestsProjectInfoPage: () =>
    import('../../pages/project/information/project-information.page').then((m) => m.SpecialTestsProjectInfoPage),
};

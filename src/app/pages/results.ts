import type { PageLoaders } from './page-loader';

export const resultsPages: PageLoaders = {
  PDFOptionsPage: () => import('../../pages/results/pdf-options/pdf-options.page').then((m) => m.PDFOptionsPage),
};

import type { PageLoaders } from './page-loader';

export const sitesPages: PageLoaders = {};

import type { PageLoaders } from './page-loader';

export const resultsPages: PageLoaders = {};

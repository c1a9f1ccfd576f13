import type { PageLoaders } from './page-loader';

export const projectPages: PageLoaders = {};

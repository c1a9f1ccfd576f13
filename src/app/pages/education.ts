import type { PageLoaders } from './page-loader';

export const educationPages: PageLoaders = {};

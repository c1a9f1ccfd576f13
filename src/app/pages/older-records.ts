/*
 * Contributes no page loaders; the empty map is valid because PageLoaders is partial.
 */
import type { PageLoaders } from './page-loader';

export const olderRecordsPages: PageLoaders = {};

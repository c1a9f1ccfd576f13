/*
 * Exports the engine as type and value under one name; the type-only import loads nothing.
 */
import { laterService } from '../later-services';

export type RAVAzedavo = import('./ravazedavo').RAVAzedavo;
export const RAVAzedavo = laterService<RAVAzedavo>('RAVAzedavo');

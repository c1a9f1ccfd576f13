/*
 * Pairs a type and a token of the same name for two services; its type-only imports load neither
 * module.
 */
import { laterService } from '../later-services';

export type AuthProvider = import('./auth').AuthProvider;
export const AuthProvider = laterService<AuthProvider>('AuthProvider');

export type CloudDataCallsProvider = import('./cloud-data-calls').CloudDataCallsProvider;
export const CloudDataCallsProvider = laterService<CloudDataCallsProvider>('CloudDataCallsProvider');

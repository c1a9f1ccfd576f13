/*
 * Builds an AuthProvider on the services of a test cloud, with navigation and restoring that do
 * nothing.
 */
import { NEVER } from 'rxjs';
import { AuthProvider, type AuthServices } from '../../src/providers/cloud/auth';
import { SilentDialogs } from '../../src/providers/engine/stand-ins';
import type { CloudForTests } from './cloud.fixture';

/** Signing in and out on a phone without pages. */
export function accountOn({ cloud, services }: CloudForTests): AuthProvider {
  // The later spread wins: the fixture's own mocks stay, and SilentDialogs fills in just what they
  // lack.
  Object.assign(services.dialogs, { ...new SilentDialogs(), ...services.dialogs });
  const navigation = { appRootChanged: NEVER, setAppRoot: async () => undefined };
  const restoring = { restoreSettings: async () => undefined, displayMainPage: async () => undefined };
  return new AuthProvider({ ...services, cloud, navigation, restoring } as unknown as AuthServices);
}

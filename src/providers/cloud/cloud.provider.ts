/*
 * Wires the cloud client, the photo upload and the sign-in service into Angular's injector. The
 * upload is no service of its own but the `files` of the one client, so both share its state.
 * Sign-in takes that same client, which means that asking for either of them also creates the
 * client, whose constructor at once requests the open projects.
 */
import { inject, Injector, type Provider } from '@angular/core';
import { DEVICE_KIND, FILE_STORE, KEY_VALUE_STORE, NETWORK_STATUS, WEB_CLIENT } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { RAVAzedavo } from '../engine/ravazedavo';
import { GlobalVars } from '../global-vars/global-vars';
import { Restoring } from '../global-vars/restoring';
import { Navigation } from '../navigation/navigation';
import { PHOTO_MANAGER } from '../photos/photo-manager.provider';
import { PHOTO_UPLOAD } from '../photos/photo-upload';
import { AuthProvider } from './auth';
import { CloudDataCallsProvider } from './cloud-data-calls';

export const provideCloud = (): Provider[] => [
  {
    provide: CloudDataCallsProvider,
    useFactory: () => {
      // `inject` works only while the factory runs, but the two callbacks below run later, so they
      // need the injector itself. Fetching those services on demand also keeps a service that
      // injects this client from closing a circle.
      const injector = inject(Injector);
      return new CloudDataCallsProvider(
        {
          web: inject(WEB_CLIENT),
          store: inject(KEY_VALUE_STORE),
          network: inject(NETWORK_STATUS),
          dialogs: inject(Dialogs),
          files: inject(FILE_STORE),
          device: inject(DEVICE_KIND),
          vars: inject(GlobalVars),
        },
        { photos: () => injector.get(PHOTO_MANAGER), engine: () => injector.get(RAVAzedavo) },
      );
    },
  },
  { provide: PHOTO_UPLOAD, useFactory: () => inject(CloudDataCallsProvider).files },
  {
    provide: AuthProvider,
    useFactory: () =>
      new AuthProvider({
        web: inject(WEB_CLIENT),
        network: inject(NETWORK_STATUS),
        device: inject(DEVICE_KIND),
        store: inject(KEY_VALUE_STORE),
        dialogs: inject(Dialogs),
        navigation: inject(Navigation),
        vars: inject(GlobalVars),
        cloud: inject(CloudDataCallsProvider),
        restoring: inject(Restoring),
      }),
  },
];

import { inject, type Provider } from '@angular/core';
import { DEVICE_KIND, FILE_STORE, KEY_VALUE_STORE, NETWORK_STATUS, WEB_CLIENT } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { GlobalVars } from '../global-vars/global-vars';
import { Restoring } from '../global-vars/restoring';
import { Navigation } from '../navigation/navigation';
import { AuthProvider } from './auth';
import { CloudDataCallsProvider } from './cloud-data-calls';

export const provideCloud = (): Provider[] => [
  {
    provide: CloudDataCallsProvider,
    useFactory: () =>
      new CloudDataCallsProvider({
        web: inject(WEB_CLIENT),
        store: inject(KEY_VALUE_STORE),
        network: inject(NETWORK_STATUS),
        dialogs: inject(Dialogs),
        files: inject(FILE_STORE),
        vars: inject(GlobalVars),
      }),
  },
  {
    provide: AuthProvider,
    useFactory: () =>
      new AuthProvider({
        web: inject(WEB_CLIENT),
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

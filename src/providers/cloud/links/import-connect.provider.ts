/*
 * Builds the one ImportConnect of the app from Angular's injector when the token is first
 * injected. It hands over the platform's links and file store, the navigation, dialogs, records,
 * engine, cloud and thermostat as one plain object, so the class can also be made without an
 * injector, as its spec does.
 */
import { inject, InjectionToken } from '@angular/core';
import { APP_LINKS, DEVICE_KIND, FILE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../dialogs/dialogs';
import { RAVAzedavo } from '../../engine/ravazedavo';
import { GlobalVars } from '../../global-vars/global-vars';
import { Navigation } from '../../navigation/navigation';
import { CloudDataCallsProvider } from '../cloud-data-calls';
import { THERMOSTAT_LIVE } from '../thermostat/thermostat-live.provider';
import { ImportConnect } from './import-connect';

/** Made with the first page that needs it; a link that started the app waits for it. */
export const IMPORT_CONNECT = new InjectionToken<ImportConnect>('ImportConnect', {
  providedIn: 'root',
  factory: () =>
    new ImportConnect({
      links: inject(APP_LINKS),
      files: inject(FILE_STORE),
      navigation: inject(Navigation),
      dialogs: inject(Dialogs),
      vars: inject(GlobalVars),
      engine: inject(RAVAzedavo),
      cloud: inject(CloudDataCallsProvider),
      thermostat: inject(THERMOSTAT_LIVE),
      pageQuery: inject(DEVICE_KIND).onDevice ? '' : location.search,
    }),
});

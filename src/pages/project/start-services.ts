/*
 * Gathers the services that starting a project needs into one plain object, so that the code
 * behind it can work without Angular's injector. It calls `inject`, so it must run where Angular
 * allows that, such as in a field initialiser or a constructor.
 */
import { inject } from '@angular/core';
import { KEY_VALUE_STORE } from '../../platform/tokens';
import { CloudDataCallsProvider } from '../../providers/cloud/cloud-data-calls';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { SettingsProvider } from '../../providers/global-vars/settings-provider';
import { LOCATION_PROVIDER } from '../../providers/location/location.provider';
import { PROJECT_TEMPLATE } from '../../providers/project-template/project-template.provider';
import type { StartServices } from '../../providers/project-template/start/start-services';

/** For a field of a page. */
export function injectStartServices(): StartServices {
  const vars = inject(GlobalVars);
  const location = inject(LOCATION_PROVIDER);
  return {
    vars,
    engine: inject(RAVAzedavo),
    template: inject(PROJECT_TEMPLATE),
    theme: inject(SettingsProvider),
    store: inject(KEY_VALUE_STORE),
    dialogs: inject(Dialogs),
    cloud: inject(CloudDataCallsProvider),
    // A function, not a value: the phone is located when the position is asked for, not when the
    // page is made.
    position: () => location.findPhone(),
  };
}

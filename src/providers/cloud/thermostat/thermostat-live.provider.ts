/*
 * Builds the one app-wide ThermostatLive when it is first injected, gathering its needs from
 * platform tokens and app services, so that the class itself takes plain objects and can be
 * constructed in a test without Angular.
 */
import { inject, InjectionToken } from '@angular/core';
import { DEVICE_KIND, KEY_VALUE_STORE, LIVE_CHANNELS, WEB_CLIENT } from '../../../platform/tokens';
import { Dialogs } from '../../dialogs/dialogs';
import { RAVAzedavo } from '../../engine/ravazedavo';
import { GlobalVars } from '../../global-vars/global-vars';
import { APP_SETTINGS } from '../../settings/app-settings.provider';
import { ThermostatLive } from './thermostat-live';

export const THERMOSTAT_LIVE = new InjectionToken<ThermostatLive>('ThermostatLive', {
  providedIn: 'root',
  factory: () =>
    new ThermostatLive({
      vars: inject(GlobalVars),
      engine: inject(RAVAzedavo),
      store: inject(KEY_VALUE_STORE),
      web: inject(WEB_CLIENT),
      channels: inject(LIVE_CHANNELS),
      dialogs: inject(Dialogs),
      onDevice: inject(DEVICE_KIND).onDevice,
      socketURL: inject(APP_SETTINGS).zevarSocketURL,
    }),
});

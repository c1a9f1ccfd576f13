/*
 * Registers four services with Angular's injector. The factories gather what each class needs from
 * injection tokens and hand it to the constructor, so the classes themselves can be built without
 * Angular, as the tests do with `GlobalVars`.
 */
import { inject, InjectionToken, type Provider } from '@angular/core';
import {
  APP_LIFECYCLE,
  BROWSER,
  DEVICE_KIND,
  KEY_VALUE_STORE,
  NETWORK_STATUS,
  POWER,
  TEXT_CIPHER,
  TOUCH_INDICATORS,
  WEB_CLIENT,
} from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { Navigation } from '../navigation/navigation';
import { APP_SETTINGS } from '../settings/app-settings.provider';
import { GlobalVars } from './global-vars';
import { JSONConnect } from './json-connect';
import { Restoring, type RestoredEngine } from './restoring';
import { SettingsProvider } from './settings-provider';

/** The measuring engine lies above this layer; the app's frame says which it is. */
export const RESTORED_ENGINE = new InjectionToken<() => RestoredEngine>('RestoredEngine');

export const provideGlobalVars = (): Provider[] => [
  { provide: SettingsProvider, useFactory: () => new SettingsProvider() },
  { provide: JSONConnect, useFactory: () => new JSONConnect(inject(WEB_CLIENT)) },
  {
    provide: GlobalVars,
    // `inject` works only while the factory runs, so all the parts are fetched here at once and
    // not when they are first used.
    useFactory: () =>
      new GlobalVars({
        settings: inject(APP_SETTINGS),
        store: inject(KEY_VALUE_STORE),
        cipher: inject(TEXT_CIPHER),
        device: inject(DEVICE_KIND),
        network: inject(NETWORK_STATUS),
        power: inject(POWER),
        touches: inject(TOUCH_INDICATORS),
        browser: inject(BROWSER),
        lifecycle: inject(APP_LIFECYCLE),
        navigation: inject(Navigation),
      }),
  },
  {
    provide: Restoring,
    // Asking for this service also creates `GlobalVars` if nothing has done so yet. The engine is
    // optional: without a provider `inject` gives null, which is turned into undefined.
    useFactory: () =>
      new Restoring({
        globals: inject(GlobalVars),
        store: inject(KEY_VALUE_STORE),
        theme: inject(SettingsProvider),
        navigation: inject(Navigation),
        dialogs: inject(Dialogs),
        engine: inject(RESTORED_ENGINE, { optional: true }) ?? undefined,
      }),
  },
];

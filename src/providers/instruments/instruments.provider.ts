import { inject, InjectionToken, NgZone, type Provider } from '@angular/core';
import type { Enter } from '../../platform/capacitor/events';
import { APP_LIFECYCLE, BLE_CENTRAL, DEVICE_KIND, KEY_VALUE_STORE, SERIAL_LINK } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { RAVAzedavo } from '../engine/engine.token';
import { GlobalVars } from '../global-vars/global-vars';
import { BluetoothConnect } from './connection/bluetooth-connect';
import { createDrivers, type InstrumentDrivers } from './create-drivers';
import { GlobalFuncs } from './probes/mapping-options';
import * as tokens from './instruments.tokens';

const DRIVERS = new InjectionToken<InstrumentDrivers>('InstrumentDrivers');

function enterZone(): Enter {
  const zone = inject(NgZone);
  return (work) => zone.run(work);
}

function createManager(): BluetoothConnect {
  return new BluetoothConnect({
    ble: inject(BLE_CENTRAL),
    serial: inject(SERIAL_LINK),
    store: inject(KEY_VALUE_STORE),
    dialogs: inject(Dialogs),
    device: inject(DEVICE_KIND),
    lifecycle: inject(APP_LIFECYCLE),
    globalVars: inject(GlobalVars),
    drivers: inject(DRIVERS),
    enter: enterZone(),
  });
}

export const provideInstruments = (): Provider[] => [
  {
    provide: DRIVERS,
    useFactory: () =>
      createDrivers({
        ble: inject(BLE_CENTRAL),
        engine: inject(RAVAzedavo),
        globalVars: inject(GlobalVars),
        store: inject(KEY_VALUE_STORE),
        dialogs: inject(Dialogs),
        serial: inject(SERIAL_LINK),
        device: inject(DEVICE_KIND),
        enter: enterZone(),
      }),
  },
  { provide: tokens.FPConnect, useFactory: () => inject(DRIVERS).fp },
  { provide: tokens.UEIConnect, useFactory: () => inject(DRIVERS).uei },
  { provide: tokens.SporlanProConnect, useFactory: () => inject(DRIVERS).sporlan_pro },
  { provide: tokens.TestoConnect, useFactory: () => inject(DRIVERS).testo },
  { provide: tokens.SporlanLegacyConnect, useFactory: () => inject(DRIVERS).sporlan_legacy },
  { provide: tokens.VelnorConnect, useFactory: () => inject(DRIVERS).velnor },
  { provide: tokens.TECConnect, useFactory: () => inject(DRIVERS).tec },
  { provide: tokens.DezoradConnect, useFactory: () => inject(DRIVERS).dezorad },
  { provide: tokens.CaldrixConnect, useFactory: () => inject(DRIVERS).caldrix },
  { provide: tokens.BluetoothConnect, useFactory: createManager },
  { provide: tokens.GlobalFuncs, useFactory: () => new GlobalFuncs(inject(DRIVERS)) },
];

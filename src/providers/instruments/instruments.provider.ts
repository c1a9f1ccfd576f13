/*
 * Wires the instruments into Angular's injector. One factory builds the drivers as a single object
 * under `DRIVERS`, and the entries for single drivers hand out members of that object. Whoever
 * injects one of them therefore works with the same instance as the connection manager, which gets
 * the whole object.
 */
import { inject, InjectionToken, NgZone, type Provider } from '@angular/core';
import type { Enter } from '../../platform/capacitor/events';
import { APP_LIFECYCLE, BLE_CENTRAL, DEVICE_KIND, KEY_VALUE_STORE, POWER, SERIAL_LINK } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { RAVAzedavo } from '../engine/ravazedavo';
import { GlobalVars } from '../global-vars/global-vars';
import { BluetoothConnect } from './toolbox/bluetooth-connect';
import { createDrivers, type InstrumentDrivers } from './create-drivers';
import { CaldrixConnect } from './meters/analyzer/caldrix-connect';
import { DezoradConnect } from './meters/clamp-meter/dezorad-connect';
import { TECConnect } from './meters/manometer/dg1000-connect';
import { FPConnect } from './probes/fieldpiece/fp-connect';
import { GlobalFuncs } from './probes/mapping-options';

/** Every instrument's driver, under the name by which the connection manager knows it. */
export const DRIVERS = new InjectionToken<InstrumentDrivers>('InstrumentDrivers');

/**
 * `inject` works only in an injection context, so the zone is fetched while a factory runs; the
 * function that is returned can be called at any later time. Work that it runs is inside Angular's
 * zone, so changes made from a native callback reach the screen.
 */
function enterZone(): Enter {
  const zone = inject(NgZone);
  return (work) => zone.run(work);
}

/**
 * Has to run as a factory of the injector, because its `inject` calls need that context. Asking
 * for `DRIVERS` here builds the drivers first if nobody has needed them yet.
 */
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
        power: inject(POWER),
        enter: enterZone(),
      }),
  },
  { provide: FPConnect, useFactory: () => inject(DRIVERS).fp },
  { provide: TECConnect, useFactory: () => inject(DRIVERS).tec },
  { provide: DezoradConnect, useFactory: () => inject(DRIVERS).dezorad },
  { provide: CaldrixConnect, useFactory: () => inject(DRIVERS).caldrix },
  { provide: BluetoothConnect, useFactory: createManager },
  { provide: GlobalFuncs, useFactory: () => new GlobalFuncs(inject(DRIVERS)) },
];

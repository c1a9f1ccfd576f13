import { inject, NgZone } from '@angular/core';
import { showBench } from '../local/instruments/panel';
import { Simulation } from '../local/instruments/simulation';
import { bleWithin, serialWithin, type Zones } from '../local/instruments/within-zone';
import { startApp } from './app/start-app';
import { BLE_CENTRAL, SERIAL_LINK } from './platform/tokens';
import { RAVAzedavo } from './providers/engine/ravazedavo';
import { GlobalVars } from './providers/global-vars/global-vars';
import sample from './settings.sample.json';

declare global {
  interface Window {
    /** The simulated instruments, for the panel beside the app and for tests in a browser. */
    instruments?: Simulation;
    /** The app's records and its engine, for a developer's console and for tests in a browser. */
    zelvora?: { vars: GlobalVars; engine: RAVAzedavo };
  }
}

const query = new URLSearchParams(location.search);
/** Tests run several local clouds side by side and name theirs in the address: `?cloud=http://localhost:4381`. */
const cloudURL = query.get('cloud') ?? sample.cloudURL;

const zones = (): Zones => {
  const zone = inject(NgZone);
  return { enter: (work) => zone.run(work), leave: (work) => zone.runOutsideAngular(work) };
};

if (query.has('instruments')) {
  // The app runs in a frame, and finds its instruments in this window.
  window.instruments = new Simulation();
  query.delete('instruments');
  showBench(window.instruments, `${location.pathname}?${query}`);
} else {
  const { world } = (window.instruments = window.parent.instruments ?? new Simulation());
  startApp(
    { ...sample, cloudURL, weatherURL: cloudURL, mapsURL: cloudURL },
    { provide: BLE_CENTRAL, useFactory: () => bleWithin(world.ble, zones()) },
    { provide: SERIAL_LINK, useFactory: () => serialWithin(world.serial, zones()) },
  )
    .then((services) => (window.zelvora = { vars: services.get(GlobalVars), engine: services.get(RAVAzedavo) }))
    .catch((error: unknown) => console.error(error));
}

import { inject, NgZone } from '@angular/core';
import { Subject } from 'rxjs';
import { showBench } from '../local/instruments/panel';
import { Simulation } from '../local/instruments/simulation';
import { bleWithin, serialWithin, type Zones } from '../local/instruments/within-zone';
import { startApp } from './app/start-app';
import type { AppLinks } from './platform/links/app-links';
import { APP_LINKS, BLE_CENTRAL, SERIAL_LINK } from './platform/tokens';
import { RAVAzedavo } from './providers/engine/ravazedavo';
import { GlobalVars } from './providers/global-vars/global-vars';
import { Navigation } from './providers/navigation/navigation';
import sample from './settings.sample.json';

declare global {
  interface Window {
    /** The simulated instruments, for the panel beside the app and for tests in a browser. */
    instruments?: Simulation;
    /** The app's records and its engine, for a developer's console and for tests in a browser. */
    zelvora?: {
      vars: GlobalVars;
      engine: RAVAzedavo;
      navigation: Navigation;
      /** Opens the app with a link or a file, as another app would. */
      open(address: string): void;
    };
  }
}

const query = new URLSearchParams(location.search);
/** Tests run several local clouds side by side and name theirs in the address: `?cloud=http://localhost:4381`. */
const host = new URL(query.get('cloud') ?? sample.cloudURL).host;
const settings = JSON.parse(JSON.stringify(sample).replaceAll(new URL(sample.cloudURL).host, host)) as typeof sample;
// The thermostat's vendor leads back to this page, since no link opens one in a browser.
settings.zevar_live.redirect_uri = encodeURIComponent(location.href);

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
  const links = new Subject<string>();
  const { world } = (window.instruments = window.parent.instruments ?? new Simulation());
  startApp(
    settings,
    { provide: APP_LINKS, useValue: { opened: links } satisfies AppLinks },
    { provide: BLE_CENTRAL, useFactory: () => bleWithin(world.ble, zones()) },
    { provide: SERIAL_LINK, useFactory: () => serialWithin(world.serial, zones()) },
  )
    .then((services) => {
      const zone = services.get(NgZone);
      const open = (address: string) => zone.run(() => links.next(address));
      window.zelvora = {
        vars: services.get(GlobalVars),
        // Made when it is first needed, as in the app on a phone.
        get engine() {
          return services.get(RAVAzedavo);
        },
        navigation: services.get(Navigation),
        open,
      };
    })
    .catch((error: unknown) => console.error(error));
}

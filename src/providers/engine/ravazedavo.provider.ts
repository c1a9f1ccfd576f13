import { inject, NgZone, type Provider } from '@angular/core';
import { filter, merge } from 'rxjs';
import {
  APP_LIFECYCLE,
  DEVICE_KIND,
  KEY_VALUE_STORE,
  NETWORK_STATUS,
  POSITION,
  WEB_CLIENT,
} from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { GlobalVars } from '../global-vars/global-vars';
import { JSONConnect } from '../global-vars/json-connect';
import { APP_SETTINGS } from '../settings/app-settings.provider';
import { RAVAzedavo } from './ravazedavo';
import type { PhotoSource } from './saved-tests/photos';
import { listenAnew } from './state/live-readings';

/** ms that the phone may take to find its place. */
const BACKGROUND_LIMIT = 10_000;
const TYPED_PACE = 1000;

function engineOfApp(photo: PhotoSource): RAVAzedavo {
  const files = inject(JSONConnect);
  const position = inject(POSITION);
  const engine = new RAVAzedavo({
    globalVars: inject(GlobalVars),
    store: inject(KEY_VALUE_STORE),
    web: inject(WEB_CLIENT),
    dialogs: inject(Dialogs),
    clock: { now: () => Date.now() },
    settings: inject(APP_SETTINGS),
    onDevice: inject(DEVICE_KIND).onDevice,
    position: (quietly) => position.once(BACKGROUND_LIMIT, quietly),
    developmentPosition: { latitude: 39.7392, longitude: -104.9903 },
    refrigerantData: () => files.getLocalJSON('refrigerants'),
  });
  engine.deviceSystem = inject(DEVICE_KIND).system;
  engine.photo = photo;
  const keep = () => engine.typedReadings.keep();
  inject(NgZone).runOutsideAngular(() => setInterval(keep, TYPED_PACE));
  const { paused, resumed } = inject(APP_LIFECYCLE);
  paused.subscribe(keep);
  resumed.subscribe(() => {
    listenAnew(engine);
    // Readings of an earlier day leave before the technician sees them.
    keep();
  });
  const online = inject(NETWORK_STATUS).changes.pipe(filter((change) => change === 'back'));
  merge(resumed, online).subscribe(() => void engine.renewWeather());
  // Behind the sign-in page nobody needs the table; the measuring screen fetches it later.
  if (inject(GlobalVars).username) void engine.getRefrigerants();
  return engine;
}

/** `photo` gives the service that keeps the photos. */
export const provideEngine = (photo: () => PhotoSource): Provider[] => [
  { provide: RAVAzedavo, useFactory: () => engineOfApp(photo()) },
];

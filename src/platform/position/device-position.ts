import type { Position } from '@capacitor/geolocation';
import { Observable } from 'rxjs';
import type { Enter } from '../capacitor/events';
import type { Fix, PositionSource } from './position';

/* The plugin loads with the first call, not with the app. In a browser it asks the browser. */
const plugin = () => import('@capacitor/geolocation');

const EXACT = { enableHighAccuracy: true };
/** ms */
const BETWEEN_FIXES = 2000;
const NO_LIMIT = 0x7fffffff;

export class DevicePosition implements PositionSource {
  constructor(private readonly enter: Enter) {}

  async once(limitMs?: number): Promise<Fix> {
    const { Geolocation } = await plugin();
    return toFix(await Geolocation.getCurrentPosition({ ...EXACT, timeout: limitMs || NO_LIMIT }));
  }

  watch(): Observable<Fix> {
    return new Observable<Fix>((listener) => {
      const started = plugin().then(({ Geolocation }) =>
        Geolocation.watchPosition({ ...EXACT, interval: BETWEEN_FIXES }, (position) =>
          this.enter(() => {
            if (position) listener.next(toFix(position));
          }),
        ),
      );
      started.catch((error: unknown) => console.warn('The position cannot be followed', error));
      return () =>
        void Promise.all([plugin(), started])
          .then(([{ Geolocation }, id]) => Geolocation.clearWatch({ id }))
          .catch(() => undefined);
    });
  }

  async servicesOn(): Promise<boolean> {
    const { Geolocation } = await plugin();
    // Asking for the permission fails while the services are off.
    return Geolocation.checkPermissions().then(
      ({ location, coarseLocation }) => location !== 'denied' || coarseLocation === 'granted',
      () => false,
    );
  }
}

const toFix = ({ coords, timestamp }: Position): Fix => ({
  latitude: coords.latitude,
  longitude: coords.longitude,
  accuracy: coords.accuracy,
  altitude: coords.altitude,
  altitudeAccuracy: coords.altitudeAccuracy ?? null,
  heading: coords.heading,
  speed: coords.speed,
  time: timestamp,
});

import type { Position } from '@capacitor/geolocation';
import { Observable } from 'rxjs';
import type { Enter } from '../capacitor/events';
import { noPosition, positionRefused } from '../capacitor/refusals';
import type { Refusal } from '../refusal';
import type { Fix, PositionSource } from './position';

/* The plugin loads with the first call, not with the app. In a browser it asks the browser. */
const plugin = () => import('@capacitor/geolocation');

const EXACT = { enableHighAccuracy: true };
/** ms */
const BETWEEN_FIXES = 2000;
const NO_LIMIT = 0x7fffffff;
/** Forbidden to the app; switched off for all apps. */
const REFUSED = /GLOC-000[38]/;
const OFF = /GLOC-(0007|0009|0017)/;

export class DevicePosition implements PositionSource {
  refusal?: Refusal;

  constructor(private readonly enter: Enter) {}

  async once(limitMs?: number, quietly?: boolean): Promise<Fix> {
    const { Geolocation } = await plugin();
    const accuracy = quietly ? await this.allowedAccuracy() : EXACT;
    const position = Geolocation.getCurrentPosition({ ...accuracy, timeout: limitMs || NO_LIMIT });
    // While the user is still asked for leave, no limit of the phone's own runs.
    const patience = new Promise<never>((_, reject) => {
      if (limitMs) setTimeout(reject, limitMs, new Error('No position in time'));
    });
    return toFix(
      await Promise.race([position, patience]).catch((error: { code?: string | number }) => {
        const code = String(error.code);
        this.refusal = REFUSED.test(code) ? positionRefused() : OFF.test(code) ? noPosition() : undefined;
        throw this.refusal ?? error;
      }),
    );
  }

  /** A user who has allowed only a rough position would be asked again for an exact one. Fails without permission. */
  private async allowedAccuracy(): Promise<typeof EXACT> {
    const { Geolocation } = await plugin();
    const { location, coarseLocation } = await Geolocation.checkPermissions();
    if (location !== 'granted' && coarseLocation !== 'granted') throw new Error('No leave for the position');
    return { enableHighAccuracy: location === 'granted' };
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
      ({ location, coarseLocation }) => {
        const isAllowed = location !== 'denied' || coarseLocation === 'granted';
        this.refusal = isAllowed ? undefined : positionRefused();
        return isAllowed;
      },
      () => {
        this.refusal = undefined;
        return false;
      },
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

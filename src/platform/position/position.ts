import type { Observable } from 'rxjs';
import type { Refusal } from '../refusal';

/** Where the phone is: degrees, metres, m/s; `time` in milliseconds since 1970. */
export interface Fix {
  latitude: number;
  longitude: number;
  accuracy: number;
  altitude: number | null;
  altitudeAccuracy: number | null;
  heading: number | null;
  speed: number | null;
  time: number;
}

/** ms for which a page waits for the phone's position at most. */
export const POSITION_LIMIT = 5000;

export interface PositionSource {
  /** What the phone's settings kept from the app at its last try. */
  readonly refusal?: Refusal;
  /** One exact position. Rejects when there is none, or none within the limit; quietly, also instead of asking for leave. */
  once(limitMs?: number, quietly?: boolean): Promise<Fix>;
  /** Runs while someone listens; a moment without a position is passed over. */
  watch(): Observable<Fix>;
  /** Whether the phone's location services are switched on, and not closed to the app. */
  servicesOn(): Promise<boolean>;
}

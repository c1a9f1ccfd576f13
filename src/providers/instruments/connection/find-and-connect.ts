import type { BleCentral, ScanHandle, Uuid } from '../../../platform/ble-central';
import type { Timer } from './driver';

export interface Search {
  /** Any of them finds the instrument; none finds every device. */
  services: Uuid[];
  accepts(id: string): boolean;
  /** ms; how long to listen for it. */
  listenFor: number;
  /** ms; how long the whole may take, connecting included. Without it only the listening has an end. */
  limit?: number;
}

export const NOT_FOUND =
  'The connection to the device could not be established. Please make sure the device is turned on and in range.';
/** The same for instruments that the user makes ready for it. */
export const NOT_READY = `${NOT_FOUND.slice(0, -1)}, ready to pair.`;
export const NOT_CONNECTED =
  'There was an error while trying to connect to the device. Try restarting the device and try again.';

/**
 * Looks for an instrument and connects it. Resolves with what `connect` gives, rejects with its reason, or with null
 * when time is up; the signal tells an attempt still under way that nobody waits for it any more. Scan and timers end
 * with every outcome.
 */
export function findAndConnect<T>(
  ble: BleCentral,
  { services, accepts, listenFor, limit }: Search,
  connect: (id: string, givenUp: AbortSignal) => Promise<T>,
): Promise<T> {
  const givenUp = new AbortController();
  let scan: ScanHandle | undefined;
  let listening: Timer | undefined;
  let whole: Timer | undefined;
  let isFound = false;
  const stopListening = (): void => {
    clearTimeout(listening);
    scan?.stop().catch((error: unknown) => console.info('The scan did not stop', error));
    scan = undefined;
  };
  return new Promise<T>((resolve, reject) => {
    const giveUp = (): void => {
      givenUp.abort();
      reject(null);
    };
    listening = setTimeout(limit === undefined ? giveUp : stopListening, listenFor);
    if (limit !== undefined) whole = setTimeout(giveUp, limit);
    scan = ble.startScan(
      { services, duplicates: true },
      ({ id }) => {
        if (isFound || givenUp.signal.aborted || !accepts(id)) return;
        isFound = true;
        stopListening();
        connect(id, givenUp.signal).then(resolve, reject);
      },
      (error) => console.warn('The instrument cannot be looked for', error),
    );
  }).finally(() => {
    clearTimeout(whole);
    stopListening();
  });
}

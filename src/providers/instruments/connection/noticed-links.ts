import type { BleCentral } from '../../../platform/ble-central';
import type { Enter } from '../../../platform/capacitor/events';
import type { SerialLink } from '../../../platform/serial-link';

/** A copy of the links, in which the caller can replace some of the calls. */
export const forwarded = (ble: BleCentral): BleCentral => ({
  isEnabled: () => ble.isEnabled(),
  requestEnable: () => ble.requestEnable(),
  startScan: (options, onResult, onError) => ble.startScan(options, onResult, onError),
  connect: (id, onLost) => ble.connect(id, onLost),
  disconnect: (id) => ble.disconnect(id),
  read: (id, service, characteristic) => ble.read(id, service, characteristic),
  write: (id, service, characteristic, value) => ble.write(id, service, characteristic, value),
  notify: (id, service, characteristic, onValue, onError) => ble.notify(id, service, characteristic, onValue, onError),
});

/** ms; nobody can read numbers that change faster. */
const REFRESH_EVERY = 250;

/**
 * The links of those instruments whose readings start no throttled pass. The screen notices a reading a moment after
 * it has arrived, together with all that came meanwhile.
 */
export function noticedLinks(
  ble: BleCentral,
  serial: SerialLink,
  enter: Enter,
): { ble: BleCentral; serial: SerialLink } {
  let isDue = false;
  const afterwards =
    <T>(take: (value: T) => void) =>
    (value: T): void => {
      take(value);
      if (isDue) return;
      isDue = true;
      setTimeout(() => {
        isDue = false;
        enter(() => undefined);
      }, REFRESH_EVERY);
    };
  return {
    ble: {
      ...forwarded(ble),
      notify: (id, service, characteristic, onValue, onError) =>
        ble.notify(id, service, characteristic, afterwards(onValue), onError),
    },
    serial: {
      list: () => serial.list(),
      connect: (target, onUp, onDown) => serial.connect(target, onUp, onDown),
      subscribe: (delimiter, onText) => serial.subscribe(delimiter, afterwards(onText)),
      write: (text) => serial.write(text),
      disconnect: () => serial.disconnect(),
    },
  };
}

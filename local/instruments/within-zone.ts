import type { BleCentral } from '../../src/platform/ble-central';
import type { SerialLink } from '../../src/platform/serial-link';

type Enter = <T>(work: () => T) => T;

/** Brings what instruments send over a link to the screen's notice, as a phone's Bluetooth does. */
export const bleWithin = (ble: BleCentral, enter: Enter): BleCentral => ({
  ...ble,
  connect: (id, onLost) => ble.connect(id, (error) => enter(() => onLost(error))),
  notify: (id, service, characteristic, onValue, onError) =>
    ble.notify(
      id,
      service,
      characteristic,
      (value) => enter(() => onValue(value)),
      (error) => enter(() => onError(error)),
    ),
});

export const serialWithin = (serial: SerialLink, enter: Enter): SerialLink => ({
  list: () => serial.list(),
  connect: (target, onUp, onDown) =>
    serial.connect(
      target,
      () => enter(onUp),
      (error) => enter(() => onDown(error)),
    ),
  subscribe: (delimiter, onText) => serial.subscribe(delimiter, (chunk) => enter(() => onText(chunk))),
  write: (text) => serial.write(text),
  disconnect: () => serial.disconnect(),
});

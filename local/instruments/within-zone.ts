/*
 * Wraps a Bluetooth central and a serial link so that their work runs outside the zone that the
 * screen watches. Calls go through leave, and callbacks about errors or a link coming up or going
 * down come back through enter. Scan results, notified values and received text are passed on
 * unwrapped, so frequent data does not itself wake the screen.
 */
import type { BleCentral } from '../../src/platform/ble-central';
import type { SerialLink } from '../../src/platform/serial-link';

/**
 * It has to hand back what the work returns, since the wrapped calls pass their results and
 * promises through it.
 */
type Run = <T>(work: () => T) => T;

/** Where the screen notices what happens, and where it does not. */
export interface Zones {
  enter: Run;
  leave: Run;
}

/** As a phone's Bluetooth does it: only the news of a link itself comes to the screen's notice. */
export const bleWithin = (ble: BleCentral, { enter, leave }: Zones): BleCentral => ({
  isEnabled: () => leave(() => ble.isEnabled()),
  requestEnable: () => leave(() => ble.requestEnable()),
  // A missing onError stays undefined; wrapping it regardless would give the scan a handler that
  // fails when called.
  startScan: (options, onResult, onError) =>
    leave(() => ble.startScan(options, onResult, onError && ((error) => enter(() => onError(error))))),
  connect: (id, onLost) => leave(() => ble.connect(id, (error) => enter(() => onLost(error)))),
  disconnect: (id) => leave(() => ble.disconnect(id)),
  read: (id, service, characteristic) => leave(() => ble.read(id, service, characteristic)),
  write: (id, service, characteristic, value) => leave(() => ble.write(id, service, characteristic, value)),
  notify: (id, service, characteristic, onValue, onError) =>
    leave(() => ble.notify(id, service, characteristic, onValue, (error) => enter(() => onError(error)))),
});

export const serialWithin = (serial: SerialLink, { enter, leave }: Zones): SerialLink => ({
  list: () => leave(() => serial.list()),
  connect: (target, onUp, onDown) =>
    leave(() =>
      serial.connect(
        target,
        () => enter(onUp),
        (error) => enter(() => onDown(error)),
      ),
    ),
  subscribe: (delimiter, onText) => leave(() => serial.subscribe(delimiter, onText)),
  write: (text) => leave(() => serial.write(text)),
  disconnect: () => leave(() => serial.disconnect()),
});

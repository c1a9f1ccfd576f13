/*
 * Answers for Bluetooth where there is none. Failures arrive the way the real calls would bring
 * them, as a rejection or through the error callback, so callers need no case of their own.
 */
import type { BleCentral } from '../ble-central';
import type { SerialLink } from '../serial-link';

const absent = (): Error => new Error('There is no Bluetooth here');
const refuse = (): Promise<never> => Promise.reject(absent());

/** A browser cannot listen to advertisements: to the app, Bluetooth is off. */
export const absentBleCentral: BleCentral = {
  isEnabled: async () => false,
  requestEnable: refuse,
  startScan: (_options, _onResult, onError) => {
    // Put off to a microtask, so that the caller holds the handle before `onError` runs.
    queueMicrotask(() => onError?.(absent()));
    return { stop: async () => undefined };
  },
  connect: refuse,
  // Resolves, since the interface promises that a disconnection does not reject.
  disconnect: async () => undefined,
  read: refuse,
  write: refuse,
  notify: (_id, _service, _characteristic, _onValue, onError) => queueMicrotask(() => onError(absent())),
};

export const absentSerialLink: SerialLink = {
  list: refuse,
  connect: (_target, _onUp, onDown) => queueMicrotask(() => onDown(absent())),
  subscribe: () => undefined,
  write: refuse,
  disconnect: async () => undefined,
};

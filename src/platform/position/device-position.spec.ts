import { beforeEach, expect, it, vi } from 'vitest';
import { DevicePosition } from './device-position';

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted too.
 */
const phone = vi.hoisted(() => ({
  leave: {} as { location: string; coarseLocation: string },
  getCurrentPosition: vi.fn(async (_options: object) => ({ coords: { latitude: 41 }, timestamp: 1 })),
}));
vi.mock('@capacitor/geolocation', () => ({
  Geolocation: { checkPermissions: async () => phone.leave, getCurrentPosition: phone.getCurrentPosition },
}));

beforeEach(() => void phone.getCurrentPosition.mockClear());

it('gives up in time, also while the user is still being asked for permission', async () => {
  // A promise that never settles plays the unanswered question; only the class's own timer of 1 ms
  // can end the wait.
  phone.getCurrentPosition.mockReturnValueOnce(new Promise(() => undefined));
  await expect(new DevicePosition((work) => work()).once(1)).rejects.toThrow('No position in time');
});

it.each<[location: string, coarseLocation: string, accuracy: boolean[]]>([
  ['granted', 'granted', [true]],
  // An exact one would bring up the phone's question.
  ['prompt', 'granted', [false]],
  ['prompt', 'prompt', []],
  ['denied', 'denied', []],
])('never asks the user for permission when called quietly: %s, %s', async (location, coarseLocation, accuracy) => {
  phone.leave = { location, coarseLocation };
  // Without any permission the call fails, which is expected: what counts is whether the phone was
  // asked, and how.
  await new DevicePosition((work) => work()).once(100, true).catch(() => undefined);
  const asked = phone.getCurrentPosition.mock.calls.map(([options]) => options);
  expect(asked).toEqual(accuracy.map((enableHighAccuracy) => ({ enableHighAccuracy, timeout: 100 })));
});

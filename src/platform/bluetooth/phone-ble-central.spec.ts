import { beforeEach, expect, it, vi } from 'vitest';
import { PhoneBleCentral } from './phone-ble-central';

const PHONE = { onDevice: true, system: 'ios' } as const;

const phone = vi.hoisted(() => ({
  drop: () => undefined as void,
  order: [] as string[],
  permission: async () => undefined as void,
  hasPosition: true,
}));

vi.mock('@capacitor-community/bluetooth-le', () => ({
  BleClient: {
    initialize: () => phone.permission(),
    isEnabled: async () => true,
    isLocationEnabled: async () => phone.hasPosition,
    connect: async (_id: string, onDisconnect: () => void) => void (phone.drop = onDisconnect),
    getServices: async () => [{ uuid: 'fff0' }],
    // The phone reports every end of a link, also the one that the app asked for.
    disconnect: async () => phone.drop(),
    write: async (_id: string, _service: string, _characteristic: string, { byteLength }: DataView) => {
      phone.order.push(`begins ${byteLength}`);
      await new Promise((resolve) => setTimeout(resolve, 5));
      phone.order.push(`ends ${byteLength}`);
    },
  },
}));

beforeEach(() => void (phone.order.length = 0));

it('reports a lost link once, and never one that the app ended', async () => {
  const ble = new PhoneBleCentral((work) => work(), PHONE);
  const lost = vi.fn();
  expect(await ble.connect('meter', lost)).toEqual({ id: 'meter', services: ['fff0'] });
  await ble.disconnect('meter');
  expect(lost).not.toHaveBeenCalled();
  await ble.connect('meter', lost);
  phone.drop();
  phone.drop();
  expect(lost).toHaveBeenCalledTimes(1);
});

it('sends the calls of one device one after the other', async () => {
  const ble = new PhoneBleCentral((work) => work(), PHONE);
  await Promise.all([1, 2].map((length) => ble.write('meter', 'fff0', 'fff1', new Uint8Array(length))));
  expect(phone.order).toEqual(['begins 1', 'ends 1', 'begins 2', 'ends 2']);
});

it('says what to change when the phone forbids Bluetooth, until it is allowed', async () => {
  const ble = new PhoneBleCentral((work) => work(), PHONE);
  phone.permission = () => Promise.reject(new Error('BLE permission denied'));
  await expect(ble.isEnabled()).rejects.toThrow();
  expect(ble.refusal?.title).toBe('Bluetooth Not Allowed');
  phone.permission = async () => undefined;
  expect(await ble.isEnabled()).toBe(true);
  expect(ble.refusal).toBeUndefined();
});

it.each([
  { phone: 'Android 11', navigator: { userAgent: 'Linux; Android 11; Pixel 3' }, isEnabled: false },
  {
    phone: 'Android 14, whose web view does not say so at first',
    navigator: {
      userAgent: 'Linux; Android 10; K',
      userAgentData: { getHighEntropyValues: async () => ({ platformVersion: '14.0.0' }) },
    },
    isEnabled: true,
  },
])('scans without the position of the phone: $phone', async ({ navigator, isEnabled }) => {
  vi.stubGlobal('navigator', navigator);
  phone.hasPosition = false;
  const ble = new PhoneBleCentral((work) => work(), { onDevice: true, system: 'android' });
  expect(await ble.isEnabled()).toBe(isEnabled);
  expect(ble.refusal?.title).toBe(isEnabled ? undefined : 'Location Is Off');
  vi.unstubAllGlobals();
});

import { beforeEach, expect, it, vi } from 'vitest';
import { PhoneBleCentral } from './phone-ble-central';

const phone = vi.hoisted(() => ({
  drop: () => undefined as void,
  order: [] as string[],
}));

vi.mock('@capacitor-community/bluetooth-le', () => ({
  BleClient: {
    initialize: async () => undefined,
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
  const ble = new PhoneBleCentral((work) => work());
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
  const ble = new PhoneBleCentral((work) => work());
  await Promise.all([1, 2].map((length) => ble.write('meter', 'fff0', 'fff1', new Uint8Array(length))));
  expect(phone.order).toEqual(['begins 1', 'ends 1', 'begins 2', 'ends 2']);
});

import { beforeEach, expect, it, vi } from 'vitest';
import { PhoneSerialLink } from './phone-serial-link';

const plugin = vi.hoisted(() => ({
  connect: vi.fn(),
  disconnect: vi.fn(async () => undefined),
  isConnected: async () => ({ connected: true }),
}));
vi.mock('@e-is/capacitor-bluetooth-serial', () => ({ BluetoothSerial: plugin }));

const ADDRESS = 'hub';
let finish: (() => void)[] = [];
beforeEach(() => {
  finish = [];
  plugin.connect.mockReset().mockImplementation(() => new Promise<void>((done) => finish.push(done)));
  plugin.disconnect.mockClear();
});
const attempts = (count: number) => vi.waitFor(() => expect(finish).toHaveLength(count));
const settled = () => new Promise((resolve) => setTimeout(resolve));

it('a first attempt that ends late leaves the newer one to the same device its link', async () => {
  const link = new PhoneSerialLink((work) => work(), { onDevice: true, system: 'android' });
  const up = vi.fn();
  link.connect(
    ADDRESS,
    () => up('first'),
    () => undefined,
  );
  await attempts(1);
  link.connect(
    ADDRESS,
    () => up('second'),
    () => undefined,
  );
  await attempts(2);
  plugin.disconnect.mockClear();
  finish[1]();
  await settled();
  finish[0]();
  await settled();
  expect(up.mock.calls).toEqual([['second']]);
  expect(plugin.disconnect).not.toHaveBeenCalled();
  await link.disconnect();
});

it('an attempt that ends after it was given up leaves no link behind', async () => {
  const link = new PhoneSerialLink((work) => work(), { onDevice: true, system: 'android' });
  const up = vi.fn();
  link.connect(ADDRESS, up, () => undefined);
  await attempts(1);
  await link.disconnect();
  plugin.disconnect.mockClear();
  finish[0]();
  await settled();
  expect(up).not.toHaveBeenCalled();
  expect(plugin.disconnect).toHaveBeenCalledWith({ address: ADDRESS });
});

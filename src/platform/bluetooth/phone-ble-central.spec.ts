/*
 * Tests PhoneBleCentral on a simulated Bluetooth world with false timers. `phone` builds the
 * world, the plugin and the central together. Tests that need a link start the call without
 * awaiting it, move the clock with `after`, and only then look at the outcome, because time stands
 * still otherwise. The lengths of written values gather in `written`, which is shared and emptied
 * before each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BluetoothWorld } from '../../../local/instruments/bluetooth-world';
import { BluetoothPlugin } from '../../../local/instruments/bluetooth-plugin.fixture';
import type { Enter } from '../capacitor/events';
import { PhoneBleCentral } from './phone-ble-central';

const written: number[] = [];
/**
 * Moves the false clock and runs the timers that fall due, letting promises settle in between.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** A meter in reach, and another one that shows itself, but is too far away to be connected. */
function phone(system: 'android' | 'ios' = 'ios', enter: Enter = (work) => work()) {
  const world = new BluetoothWorld();
  const plugin = new BluetoothPlugin(world, system);
  world.add(
    {
      id: 'meter',
      uuids: ['fff0'],
      // Only the length is kept, so tests tell their writes apart by sending values of different
      // lengths.
      onWrite: (_, value) => void written.push(value.length),
      notify: (send) => send('fff1', Uint8Array.of(7)),
    },
    { id: 'far', uuids: [] },
  );
  for (const { id } of world.instruments) world.power(id, true);
  world.refuseConnections('far', true);
  return { world, plugin, ble: new PhoneBleCentral(enter, { onDevice: true, system }) };
}

beforeEach(async () => {
  written.length = 0;
  vi.spyOn(console, 'info').mockReturnValue();
  phone();
  // False timers don't wait for a file.
  await import('@capacitor-community/bluetooth-le');
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('reports a lost link once, and never one that the app ended', async () => {
  const { ble, world } = phone();
  const lost = vi.fn();
  const link = ble.connect('meter', lost);
  await after(200);
  expect(await link).toEqual({ id: 'meter', services: ['fff0'] });
  await ble.disconnect('meter');
  expect(lost).not.toHaveBeenCalled();
  void ble.connect('meter', lost);
  await after(200);
  world.dropLink('meter');
  // The link is already gone and reported, so this second drop must not add a call.
  world.dropLink('meter');
  expect(lost).toHaveBeenCalledTimes(1);
});

it('lets go of an instrument that does not say what it offers: nobody else could reach it', async () => {
  const { ble } = phone();
  // Loaded in `beforeEach` already, so this import does not wait for a file while the timers are
  // false.
  const { BleClient } = await import('@capacitor-community/bluetooth-le');
  vi.spyOn(BleClient, 'getServices').mockRejectedValueOnce(new Error('No services'));
  const disconnect = vi.spyOn(BleClient, 'disconnect');
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it.
  const failed = expect(ble.connect('meter', vi.fn())).rejects.toThrow('No services');
  await after(200);
  await failed;
  expect(disconnect).toHaveBeenCalledWith('meter');
});

it('tells of a lost link where the screen notices it', async () => {
  let isNoticed = false;
  // The flag is up only while the work runs, so `lost` returns true only if it is called inside
  // `enter`.
  const { ble, world } = phone('ios', (work) => {
    isNoticed = true;
    const result = work();
    isNoticed = false;
    return result;
  });
  const lost = vi.fn(() => isNoticed);
  void ble.connect('meter', lost);
  await after(200);
  world.dropLink('meter');
  expect(lost).toHaveReturnedWith(true);
});

it.each([
  { when: 'while the first attempt is still under way', ms: 7_000 },
  { when: 'right after it has failed', ms: 10_010 },
])('reports the loss of a link that was asked for again $when', async ({ ms }) => {
  const { ble, world } = phone();
  const lost = vi.fn();
  world.power('meter', false);
  const failed = expect(ble.connect('meter', lost)).rejects.toThrow();
  await after(ms);
  world.power('meter', true);
  const link = ble.connect('meter', lost);
  // Brings the clock to 11,000 ms in the first case and 14,010 ms in the second, both past the
  // 10,010 ms by which the first attempt has failed.
  await after(4_000);
  await failed;
  await link;
  world.power('meter', false);
  // Both attempts were given the same callback, so a report from the failed one as well would make
  // two calls.
  expect(lost).toHaveBeenCalledOnce();
});

it.each([
  { system: 'ios', reportsAll: false },
  { system: 'android', reportsAll: false },
  { system: 'android', reportsAll: true },
] as const)('every link ends with Bluetooth, once, and can be made again: %o', async ({ system, reportsAll }) => {
  const { ble, plugin } = phone(system);
  plugin.reportsAll = reportsAll;
  const lost = vi.fn();
  const read = vi.fn();
  // The second round shows that a link made after the switch back on is reported like the first
  // one.
  for (const times of [1, 2]) {
    void ble.connect('meter', lost);
    await after(200);
    ble.notify('meter', 'fff0', 'fff1', read, console.error);
    await after(1000);
    expect(read).toHaveBeenLastCalledWith(Uint8Array.of(7));
    const made = expect(ble.connect('far', lost)).rejects.toThrow();
    await after(200);
    void plugin.switchOff();
    await after(1000);
    await made;
    // Awaited without moving the clock, so the refusal must not depend on a timer.
    await expect(ble.connect('meter', lost)).rejects.toThrow('Bluetooth is off');
    // 'far' was given the same callback but had no link to lose, so a round adds one call: 1 after
    // the first, 2 after the second.
    expect(lost).toHaveBeenCalledTimes(times);
    // Forgets the value of this round, so that the next one passes only if the new link notifies
    // again.
    read.mockClear();
    plugin.switchOn();
  }
});

it('tells of links that ended while the app slept', async () => {
  const { ble, plugin } = phone('android');
  const lost = vi.fn();
  void ble.connect('meter', lost);
  await after(200);
  plugin.isAsleep = true;
  void plugin.switchOff();
  await after(1000);
  plugin.isAsleep = false;
  plugin.switchOn();
  expect(lost).toHaveBeenCalledTimes(1);
});

it('keeps a link that is made before the news that Bluetooth is on again', async () => {
  const { ble, plugin, world } = phone('android');
  const lost = vi.fn();
  // The first link has a callback of its own, so that `lost` counts for the second link alone.
  void ble.connect('meter', () => undefined);
  await after(200);
  void plugin.switchOff();
  await after(1000);
  // Bluetooth is on, but the app does not hear of it until the second `switchOn`. That late news
  // must not end the link made in between.
  plugin.switchOn({ isTold: false });
  void ble.connect('meter', lost);
  await after(1000);
  plugin.switchOn();
  await after(1000);
  expect(lost).not.toHaveBeenCalled();
  expect(world.isConnected('meter')).toBe(true);
});

it('hears again what is broadcast once Bluetooth is on again', async () => {
  const { ble, plugin } = phone();
  const heard = vi.fn();
  const options = { services: [], duplicates: true };
  ble.startScan(options, heard);
  await after(5000);
  void plugin.switchOff();
  // A second scan, begun while Bluetooth goes off, must not keep the first one from hearing again.
  ble.startScan(options, () => undefined);
  await after(1000);
  // Drops what was heard before the switch off, so that only later advertisements count.
  heard.mockClear();
  plugin.switchOn();
  await after(1500);
  expect(heard).toHaveBeenCalled();
});

it('sends the calls of one device one after the other, and does not wait for another one that is out of reach', async () => {
  const { ble } = phone();
  void ble.connect('far', () => undefined).catch(() => undefined);
  void ble.connect('meter', () => undefined);
  // Both writes are called before the link stands, so they have to wait for the connection.
  // Lengths 1 and 2 show their order.
  const calls = [1, 2].map((length) => ble.write('meter', 'fff0', 'fff1', new Uint8Array(length)));
  await after(500);
  expect(written).toEqual([1, 2]);
  await Promise.all(calls);
});

it.each(['android', 'ios'] as const)(
  'a link that is given up keeps nobody waiting, and does not stand: %s',
  async (system) => {
    const { ble, world } = phone(system);
    // One would have been connected and the other refused; given up after 100 ms, both attempts
    // must reject.
    for (const id of ['meter', 'far']) {
      const link = expect(ble.connect(id, () => undefined)).rejects.toThrow();
      await after(100);
      await ble.disconnect(id);
      await link;
    }
    // Leaves time for a link that comes about late, which would show as connected here.
    await after(20_000);
    expect(world.isConnected('meter')).toBe(false);
    void ble.connect('meter', () => undefined);
    await after(200);
    expect(world.isConnected('meter')).toBe(true);
  },
);

it('a disconnection waits for the call under way alone', async () => {
  const { ble } = phone();
  void ble.connect('meter', () => undefined);
  await after(200);
  // Settled results are gathered because two of the writes are meant to reject.
  const calls = Promise.allSettled(
    [1, 2, 3].map((length) => ble.write('meter', 'fff0', 'fff1', new Uint8Array(length))),
  );
  // After 5 ms the first write is under way and the other two still wait. The disconnection lets
  // the first finish and rejects the rest, so only length 1 is written.
  await after(5);
  void ble.disconnect('meter');
  await after(100);
  expect((await calls).map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected']);
  expect(written).toEqual([1]);
});

it('says what to change when the phone forbids Bluetooth, until it is allowed', async () => {
  const { ble, plugin } = phone();
  plugin.permission = () => Promise.reject(new Error('BLE permission denied'));
  // The rejection leaves its reason in `refusal`, and the next try that succeeds clears it.
  await expect(ble.isEnabled()).rejects.toThrow();
  expect(ble.refusal?.title).toBe('Bluetooth Not Allowed');
  plugin.permission = async () => undefined;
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
  const { ble, plugin } = phone('android');
  // The second phone's `userAgent` says 10 while its `platformVersion` says 14. If the first were
  // believed, that phone would be refused like the one with Android 11.
  plugin.hasPosition = false;
  expect(await ble.isEnabled()).toBe(isEnabled);
  expect(ble.refusal?.title).toBe(isEnabled ? undefined : 'Location Is Off');
});

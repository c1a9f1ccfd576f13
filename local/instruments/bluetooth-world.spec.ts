/*
 * Takes one simulated instrument through a failed connection, a link, three writes and a break,
 * all on false timers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BluetoothWorld, type Instrument } from './bluetooth-world';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('holds a link over which an instrument answers, and breaks it', async () => {
  const world = new BluetoothWorld();
  const meter: Instrument = {
    id: 'meter',
    uuids: ['fff0'],
    onWrite: (characteristic, value, send) =>
      send(
        characteristic,
        value.map((byte) => byte + 1),
      ),
  };
  world.add(meter);
  // Added instruments start switched off, so this first attempt fails. Time has to advance while
  // it is pending, hence the two together.
  await expect(Promise.all([world.ble.connect('meter', vi.fn()), vi.advanceTimersByTimeAsync(500)])).rejects.toThrow();

  world.power('meter', true);
  const lost = vi.fn();
  const heard: number[][] = [];
  const link = world.ble.connect('meter', lost);
  await vi.advanceTimersByTimeAsync(500);
  expect((await link).services).toEqual(['0000fff0-0000-1000-8000-00805f9b34fb']);
  world.ble.notify('meter', 'fff0', 'FFF1', (value) => heard.push([...value]), vi.fn());
  const write = async () => {
    const done = world.ble.write('meter', 'fff0', 'fff1', Uint8Array.of(1, 2, 3));
    await vi.advanceTimersByTimeAsync(100);
    await done;
  };
  await write();
  world.losePackets('meter', 1);
  await write();
  world.cutNextPacket('meter', 2);
  await write();
  // Three writes leave two values: the second answer is lost whole, the third is cut to two bytes.
  expect(heard).toEqual([
    [2, 3, 4],
    [2, 3],
  ]);
  world.dropLink('meter');
  // A second break finds no link left and must not report again.
  world.dropLink('meter');
  expect(lost).toHaveBeenCalledTimes(1);
});

/*
 * Runs the wrapped Bluetooth link against a simulated meter on fake timers, to show that many
 * readings share few screen passes and that the last one still gets its pass.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BluetoothWorld } from '../../../../local/instruments/bluetooth-world';
import { noticedLinks } from './noticed-links';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('brings readings to the screen a few times a second however many arrive, the last one included', async () => {
  const world = new BluetoothWorld();
  let sent = 0;
  // The count travels as one byte, so fewer than 256 packets may be sent, or `reading` could no
  // longer equal `sent`.
  world.add({ id: 'meter', uuids: [], everyMs: 10, notify: (send) => send('fff1', Uint8Array.of(++sent)) });
  world.power('meter', true);
  let reading = 0;
  const shown: number[] = [];
  const { ble } = noticedLinks(world.ble, world.serial, (work) => {
    shown.push(reading);
    return work();
  });
  const link = ble.connect('meter', () => undefined);
  await vi.advanceTimersByTimeAsync(200);
  await link;
  ble.notify('meter', 'fff0', 'fff1', ([value]) => (reading = value), console.error);
  await vi.advanceTimersByTimeAsync(1000);
  // The pause after this outlasts the 250 ms delay, so the pass still pending can run.
  world.power('meter', false);
  await vi.advanceTimersByTimeAsync(1000);
  expect(reading).toBe(sent);
  expect(shown.at(-1)).toBe(sent);
  expect(shown.length).toBeLessThanOrEqual(5);
});

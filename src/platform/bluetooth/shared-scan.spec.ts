/*
 * Checks how several scans share one native scan, and how a raw scan result is turned into an
 * advertisement. The fake scanner keeps the callback it was started with, and a test sends packets
 * through it. Time is faked, so lingering and silence pass at once.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Advertisement } from '../ble-central';
import { toAdvertisement } from './phone-ble-central';
import { SharedScan } from './shared-scan';

describe('SharedScan', () => {
  let send: (advertisement: Advertisement) => void;
  const native = {
    start: vi.fn(async (onResult: (advertisement: Advertisement) => void) => void (send = onResult)),
    stop: vi.fn(async () => undefined),
  };

  // The clock is faked along with the timers: the scan measures silence by Date.now().
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.clearAllMocks();
  });

  it('serves a chain of scans from one native scan, filtered in the app', async () => {
    const shared = new SharedScan(native);
    const names: (string | undefined)[] = [];
    // Each scan lasts 2 s and the next one clears the 5 s timer of the last. The sixth starts at
    // 10 s, still within the 12 s of silence that are allowed, so one native start is enough.
    for (const services of [['ffb0'], ['fff0'], [], ['1000EEE0-0A12-8B1D-4ACC-E552A12EDF15'], ['fff0'], ['FFF0']]) {
      const scan = shared.start({ services, duplicates: false }, (found) => names.push(found.name));
      await vi.advanceTimersByTimeAsync(2000);
      if (services[0] === 'FFF0') {
        send({ id: 'meter', name: 'meter', serviceUuids: ['0000ffb0-0000-1000-8000-00805f9b34fb'] });
        // Reported without a name, then once more when the name arrives; the third packet adds
        // nothing and is dropped. Short and long identifiers match, since both are lengthened
        // first.
        send({ id: 'probe', serviceUuids: ['0000fff0-0000-1000-8000-00805f9b34fb'] });
        send({ id: 'probe', name: 'probe', serviceUuids: ['fff0'] });
        send({ id: 'probe', name: 'probe', serviceUuids: ['fff0'] });
      }
      await scan.stop();
    }
    expect(names).toEqual([undefined, 'probe']);
    expect(native.start).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(native.stop).toHaveBeenCalledTimes(1);
  });

  it('starts the native scan anew when it no longer hears anything, as after Bluetooth was switched off and on', async () => {
    const shared = new SharedScan(native);
    const heard = vi.fn();
    const renew = () => shared.start({ services: [], duplicates: true }, heard);
    renew();
    for (let packets = 0; packets < 15; packets++) {
      await vi.advanceTimersByTimeAsync(1000);
      send({ id: 'probe' });
    }
    // The native scan is 15 s old, but the last packet has only just come, so it is kept.
    renew();
    await vi.advanceTimersByTimeAsync(15_000);
    expect(native.start).toHaveBeenCalledTimes(1);
    // A stop that fails is only logged; the new native start must follow all the same.
    native.stop.mockRejectedValueOnce(new Error('Nothing to stop'));
    renew();
    await vi.advanceTimersByTimeAsync(1000);
    expect(native.start).toHaveBeenCalledTimes(2);
  });

  it('lets scans run beside each other, each until its own end', async () => {
    const shared = new SharedScan(native);
    const [first, second] = [vi.fn(), vi.fn()];
    const scan = shared.start({ services: [], duplicates: true }, first);
    shared.start({ services: [], duplicates: true }, second);
    await vi.advanceTimersByTimeAsync(1000);
    send({ id: 'probe' });
    await scan.stop();
    // The second stop finds the scan already gone and must not start the timer while the other
    // scan still runs.
    await scan.stop();
    await vi.advanceTimersByTimeAsync(60_000);
    send({ id: 'probe' });
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 2]);
  });
});

it('puts the maker number back in front of its data', () => {
  const data = new DataView(Uint8Array.of(0x00, 0x54).buffer);
  // As an object key the number turns into the text "20550"; it is read back and split into 0x46
  // and 0x50. An rssi of 127 counts as no reading.
  const found = toAdvertisement({ device: { deviceId: 'a' }, rssi: 127, manufacturerData: { [0x5046]: data } });
  expect([...found.manufacturerData!]).toEqual([0x46, 0x50, 0x00, 0x54]);
  expect(found.rssi).toBeUndefined();
});

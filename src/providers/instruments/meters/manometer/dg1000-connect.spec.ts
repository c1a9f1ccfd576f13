/*
 * Tests the DG-1000's decoding on raw packets and its driver against a simulated manometer. Time
 * is faked, so each test starts an attempt, moves the clock and then looks at the outcome. Beside
 * the normal stream, the tests cover a lost link, an absent device, a refused connection and one
 * that succeeds too late.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../../local/instruments/bench';
import { packet } from '../../instruments.fixture';
import { decodeMeasurement, decodeNsop } from './decode-dg1000';

/**
 * The async variant also lets promises settle between the timers, which the driver's chained steps
 * need.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const DEVICE = { id: 'DG-1000', type: 'DG-1000' };

async function bench() {
  const made = createBench();
  await made.bluetooth.loaded;
  made.simulation.power('DG-1000 manometer');
  return made;
}

// The second packet has a NaN float in channel a, which becomes null. The third has 9 of the 10
// bytes needed, so neither channel is given.
it.each([
  ['000000c841000000ce43', { a: 25, b: 412 }],
  ['000000c07f000000803f', { a: null, b: 1 }],
  ['000000c841000000ce', null],
])('%s', (hex, channels) => expect(decodeMeasurement(packet(hex))).toEqual(channels));

it('reads the system pressure with its state', () => {
  expect(decodeNsop(packet('010000803f'))).toEqual({ nsop_state: '1', nsop_value: 1 });
});

it('streams, says when it is lost, and connects again', async () => {
  const { tec, bluetooth, simulation } = await bench();
  const lost = vi.fn();
  tec.disconnect_observable.subscribe(lost);
  // The second round proves that a lost link leaves the driver able to connect again, and the
  // count that each loss is told exactly once.
  for (let round = 1; round <= 2; round++) {
    // Not awaited here: the clock stands still until `after` moves it.
    const connecting = bluetooth.connect(DEVICE);
    await after(3000);
    await connecting;
    expect(tec).toMatchObject({ connected: true, channel_a_value: 25, channel_b_value: 412, channel_b_mode: '2' });
    expect(tec).toMatchObject({ flow_device: '3', flow_device_config: '1', nsop_state: '1', nsop_value: 42.5 });
    simulation.world.dropLink(DEVICE.id);
    // The last reading stays after the loss; only `connected` changes.
    expect(tec).toMatchObject({ connected: false, channel_a_value: 25 });
    expect(lost).toHaveBeenCalledTimes(round);
  }
});

it('says after 7 s that there is no manometer', async () => {
  const { tec, simulation } = await bench();
  simulation.power('DG-1000 manometer', false);
  // The expectation is attached before the clock moves, so that the rejection finds a handler when
  // it comes.
  const failed = expect(tec.scan(DEVICE)).rejects.toContain('turned on and in range.');
  await after(7000);
  await failed;
  expect(vi.getTimerCount()).toBe(0);
});

it('a refused connection leaves no timer and no scan', async () => {
  const { tec, simulation } = await bench();
  simulation.world.refuseConnections(DEVICE.id, true);
  const failed = expect(tec.scan(DEVICE)).rejects.toContain('Try restarting the device');
  // Far below the limit of 7 s: a refusal must end the search without waiting it out.
  await after(1500);
  await failed;
  simulation.power('DG-1000 manometer', false);
  expect(vi.getTimerCount()).toBe(0);
});

it('lets go of a manometer that connects when nobody waits any more', async () => {
  const { tec, simulation } = await bench();
  const { ble } = simulation.world;
  const { connect } = ble;
  // Connecting takes at least 8 s here, one more than the search allows, so the link comes up
  // after the user was told of the failure.
  ble.connect = async (...call) => {
    await new Promise((resolve) => setTimeout(resolve, 8000));
    return connect(...call);
  };
  const failed = expect(tec.scan(DEVICE)).rejects.toContain('turned on and in range.');
  await after(7000);
  await failed;
  // Now 11 s have passed, enough for the late link to come up and be dropped again.
  await after(4000);
  expect(tec.connected).toBe(false);
  expect(simulation.world.isConnected(DEVICE.id)).toBe(false);
});

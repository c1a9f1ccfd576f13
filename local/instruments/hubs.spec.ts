/*
 * Connects to each simulated hub, checks a reading that reaches the engine, and cuts the power,
 * twice over. The second round shows that a dropped hub leaves nothing behind that blocks a new
 * connection.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { loadXmlReader } from '../../src/platform/xml-reader/load-xml-reader';
import { createBench } from './bench';

// A module loads in real time, which the false timers do not wait for.
await loadXmlReader();

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['Velnor manifold', '00:41:0M'],
  ['Tarnic receiver', '00:41:0C'],
])('the %s streams, drops and streams again', async (kit, address) => {
  const bench = createBench();
  await bench.bluetooth.loaded;
  for (let round = 1; round <= 2; round++) {
    bench.simulation.power(kit);
    // Not awaited yet, since the false clock has to move before the connection can finish.
    const connecting = bench.bluetooth.connect({ id: address, address, type: 'Velnor' });
    await vi.advanceTimersByTimeAsync(4000);
    await connecting;
    expect(bench.bluetooth.active_velnor_device.id).toBe(address);
    // With 0 decimals, a superheat less than 0.5 away from 10 passes.
    expect(Number(bench.engine.data.superheat)).toBeCloseTo(10, 0);
    bench.simulation.power(kit, false);
    expect(bench.bluetooth.active_velnor_device.id).toBe('');
    expect(bench.engine.data.pressure_evaporator).toBeNull();
    expect(bench.told).toHaveLength(round);
  }
});

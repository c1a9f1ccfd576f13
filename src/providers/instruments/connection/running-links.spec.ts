/*
 * Checks which instruments ask the phone to keep the app running once they connect, and that a
 * refusal does not spoil the connection. The bench is built with a power service that rejects each
 * request, so every case also covers the failure path. Single tools connect directly; probe
 * families are scanned, saved and then streamed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { scanned } from '../../../../local/instruments/connection.fixture';
import { TOOL_FAMILIES } from '../toolbox/tool-families';

beforeEach(() => {
  vi.useFakeTimers();
  // Silences the message that `runningLinks` logs for each refusal.
  vi.spyOn(console, 'info').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function benchThatRefuses() {
  const keepRunning = vi.fn(() => Promise.reject(new Error('refused')));
  return { ...createBench({ power: { keepRunning } }), keepRunning };
}

// The last column is the number of requests: the clamp meter makes none, because its driver gets
// links without the `runningLinks` wrapper.
it.each([
  ['DG-1000 manometer', { id: 'DG-1000', type: 'DG-1000' }, 1],
  ['Caldrix analyzer', { id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' }, 1],
  ['iDVM510 clamp meter', { id: 'IDVM510', type: 'Dezorad iDVM510' }, 0],
])('asks the phone to let the app run behind others: %s', async (kit, device, times) => {
  const { bluetooth, simulation, keepRunning } = benchThatRefuses();
  await bluetooth.loaded;
  simulation.power(kit);
  // Not awaited yet, since the fake clock has to advance first.
  const connecting = bluetooth.connect(device);
  await vi.advanceTimersByTimeAsync(10_000);
  await expect(connecting).resolves.toBe(device);
  expect(keepRunning).toHaveBeenCalledTimes(times);
});

it.each([
  ['Testo probes', 'testo'],
  ['Sporlan sensors (Gen 1)', 'sporlan_legacy'],
] as const)('asks the phone to let the app run behind others: %s', async (kit, driver) => {
  const bench = benchThatRefuses();
  const { bluetooth, simulation, keepRunning } = bench;
  await bluetooth.loaded;
  simulation.power(kit);
  bluetooth.onScanPage = true;
  const type = TOOL_FAMILIES.find((family) => family.driver === driver)?.scanType ?? '';
  // Walks a copy, so that changes to the list of finds during saving cannot disturb the loop.
  for (const find of (await scanned(bluetooth.scanForType(type))).slice()) await bluetooth.saveDevice(find);
  bench.stream(driver);
  await vi.advanceTimersByTimeAsync(60_000);
  const links = Object.values(bench[driver].connected);
  expect(links.length).toBeGreaterThan(0);
  expect(links).not.toContain(false);
  // One request for each connected probe, not one for the family.
  expect(keepRunning).toHaveBeenCalledTimes(links.length);
});

/*
 * Runs the same three checks on each entry of `TOOL_FAMILIES`, so a newly added maker is covered
 * without a new test. The first two compare static descriptions; the last plays simulated kits
 * through scan, save, streaming and mapping up to the engine's senders.
 */
import { existsSync } from 'node:fs';
import { afterEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { scanned } from '../../../../local/instruments/connection.fixture';
import { KITS } from '../../../../local/instruments/kits';
import { PROBES } from '../../engine/state/probe-sources';
import type { ProbeDriver } from '../probes/probe-driver';
import { TOOL_FAMILIES, toolFamily } from './tool-families';

afterEach(() => void vi.useRealTimers());

it.each(TOOL_FAMILIES)('$title feed the engine under the label that rows and reports know', (family) => {
  expect(createBench()[family.driver].family.label).toBe(family.scanType);
  const { icon, picture } = PROBES[family.scanType];
  // Relative paths resolve from the working directory, so the tests have to start at the project
  // root.
  for (const file of [`reports/${icon}`, picture]) expect(existsSync(`src/assets/img/${file}`), file).toBe(true);
});

it.each(TOOL_FAMILIES)(
  "$title keep places and settings of their own, and are never taken for another maker's",
  (family) => {
    expect(createBench()[family.driver].family.prefix).toBe(family.driver);
    // `toolFamily` returns the first family whose row begins the type: with 'Ab' listed before
    // 'Abc', the type 'Abc' would yield 'Ab'.
    expect(toolFamily({ type: family.row })).toBe(family);
    const marker = 'marker' in family ? family.marker.join() : '';
    // The family matches itself by `kind`, so exactly one entry must remain. Markers are compared
    // as text, [1, 2] as '1,2'.
    const alike = TOOL_FAMILIES.filter(
      (other) => other.kind === family.kind || ('marker' in other && other.marker.join() === marker),
    );
    expect(alike.map(({ driver }) => driver)).toEqual([family.driver]);
  },
);

it.each(TOOL_FAMILIES)('$title feed a reading from every place that the user can give them', async (family) => {
  vi.useFakeTimers();
  const bench = createBench();
  const { bluetooth, engine, globals, simulation } = bench;
  const driver: ProbeDriver = bench[family.driver];
  // The spies call through, so packets are still handled while the calls are counted.
  const handlers = Object.getOwnPropertyNames(Object.getPrototypeOf(driver))
    .filter((name) => /^handler(?!Disconnect)/.test(name))
    .map((name) => [name, vi.spyOn(driver as never, name as never)] as const);
  globals.disableAutoMap = true;
  await bluetooth.loaded;
  for (const kit of Object.keys(KITS)) simulation.power(kit);
  // A scan for one type checks this before its first step and would otherwise find nothing.
  bluetooth.onScanPage = true;
  // The scan resolves with the manager's own list of finds, hence the copy to walk while saving.
  for (const find of (await scanned(bluetooth.scanForType(family.scanType))).slice()) await bluetooth.saveDevice(find);
  bench.stream(family.driver);
  await vi.advanceTimersByTimeAsync(60_000);
  for (const [name, handler] of handlers) expect(handler, `${name}: nothing plays such a probe`).toHaveBeenCalled();

  const isSent = (slot: string): boolean =>
    Object.values(engine.senders).some((side) => [...side.values()].some((sender) => sender.slot === slot));
  const taken = Object.fromEntries(driver.family.slots.map((slot) => [slot, 'taken']));
  for (const probe of Object.values(bluetooth.drivers[family.driver].probes_active)) {
    for (const { slot } of family.places({ ...probe, switch_position: 0 }, taken) ?? []) {
      driver.mapProbe(probe.serial, slot);
      await vi.advanceTimersByTimeAsync(2000);
      expect(isSent(slot), `${probe.type} in ${slot} feeds a reading`).toBe(true);
      expect(driver.family.slots).toContain(slot);
    }
    // A slot still fed by this probe could make the check pass for the next one.
    driver.clearMapping(probe.serial);
  }
});

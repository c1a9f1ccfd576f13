/*
 * Runs the app's instrument drivers and its engine against simulated instruments, in fake time. A
 * test builds its own bench, waits until the Bluetooth side has loaded, switches kits on and
 * starts a driver, then moves the clock and compares what the engine holds with what the simulated
 * system reads. Nothing that waits on a timer goes on by itself: a promise that needs time is
 * started first, the clock is moved, and only then is the promise awaited. Awaiting it earlier
 * would hang the test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { HUB } from '../../src/providers/instruments/hub/velnor';
import { createBench } from './bench';
import { scanned } from './connection.fixture';
import { KITS } from './kits';

/**
 * The async variant also lets promise callbacks run between timers, which drivers need when one
 * step awaits another.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);

// Has to come before createBench, so that the timers and dates of the bench are fake from its
// start.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The name by which the simulation switches a kit on, and the key of its driver on the bench. Both
 * Fieldpiece kits are read by the one driver fp.
 */
const PROBES = [
  ['Fieldpiece probes', 'fp'],
  ['Fieldpiece manifold', 'fp'],
  ['UEi HUB probes', 'uei'],
  ['Sporlan Pro/R probes', 'sporlan_pro'],
] as const;

describe.each(['android', 'ios'] as const)('on %s', (system) => {
  it.each(PROBES)('%s bring the running system into the engine', async (kit, family) => {
    const bench = createBench({ system });
    await bench.bluetooth.loaded;
    bench.simulation.power(kit);
    bench.stream(family);
    await after(5000);
    const { readings } = bench.simulation.system;
    const { data } = bench.engine;
    // With 0 digits, toBeCloseTo allows a difference below 0.5, so rounding on the way does not
    // matter.
    expect(Number(data.pressure_evaporator)).toBeCloseTo(readings.lowPressure, 0);
    expect(Number(data.pressure_condenser)).toBeCloseTo(readings.highPressure, 0);
    expect(Number(data.temperature_suction_line_condenser)).toBeCloseTo(readings.suctionLine, 0);
    expect(Number(data.temperature_liquid_line)).toBeCloseTo(readings.liquidLine, 0);
    // The system's readings have no superheat or subcooling. The expected 10 is what
    // AirConditioner gives a system that runs well, and the engine has to come within 1 of it.
    expect(Math.abs(Number(data.superheat) - 10)).toBeLessThan(1);
    expect(Math.abs(Number(data.subcooling) - 10)).toBeLessThan(1);
  });

  // The printer is looked for when something is printed.
  it.each(Object.keys(KITS).filter((kit) => kit !== 'Receipt printer'))('a scan finds: %s', async (kit) => {
    const { bluetooth, simulation } = createBench({ system });
    await bluetooth.loaded;
    simulation.power(kit);
    bluetooth.onScanPage = true;
    // Paired hubs are listed whether they are on or not.
    const finds = (await scanned(bluetooth.scan())).filter(({ type }) => type !== HUB.look.type);
    // The hubs are filtered out first because they would make this pass even if the powered kit
    // were not found.
    expect(finds).not.toHaveLength(0);
  });
});

describe.each([
  ['Fieldpiece probes', 'fp'],
  ['UEi HUB probes', 'uei'],
  ['Sporlan Pro/R probes', 'sporlan_pro'],
] as const)('%s that are switched off', (kit, family) => {
  // At any moment between two restarts of the scan, which comes every 15 s.
  it.each([3, 8, 14, 16, 29])('after %d s are marked, then told and cleared, once', async (seconds) => {
    const bench = createBench();
    const { engine, simulation, told } = bench;
    await bench.bluetooth.loaded;
    simulation.power(kit);
    bench.stream(family);
    await after(seconds * 1000);
    // The kit has to be heard without a gap up to here, or the times below would not count from
    // the moment it is switched off.
    expect(bench[family].silentReadings).toEqual([]);
    simulation.power(kit, false);
    await after(10_100);
    // About 10 s after the last sign of the probe it is marked as silent, but its last value is
    // still shown.
    expect(bench[family].silentReadings).toContain('pressure_condenser');
    expect(Number(engine.data.pressure_condenser)).toBeGreaterThan(100);
    await after(5000);
    // At 15.1 s the value is gone, and with it the subcooling that depends on the pressure. The
    // mark goes too, since there is no longer a reading to mark.
    expect(engine.data.pressure_condenser).toBeNull();
    expect(engine.data.subcooling ?? null).toBeNull();
    expect(bench[family].silentReadings).toEqual([]);
    await after(120_000);
    // Two more minutes of silence must not repeat the notice.
    expect(told).toEqual(['Check Probes']);

    // The stream was never stopped, so the probes come back within 3 s without another call of
    // stream.
    simulation.power(kit);
    await after(3000);
    expect(Number(engine.data.pressure_condenser)).toBeGreaterThan(100);
  });
});

it('probes lost while a tool connects are told afterwards', async () => {
  const bench = createBench();
  await bench.bluetooth.loaded;
  bench.simulation.power('Fieldpiece probes');
  bench.stream('fp');
  await after(3000);
  // This tool is never switched on, so connecting may fail. The catch is attached at once, as the
  // rejection comes while the clock is being moved and would otherwise count as unhandled.
  const connecting = bench.bluetooth.connect({ id: 'DG-1000', type: 'DG-1000' }).catch(() => undefined);
  bench.simulation.power('Fieldpiece probes', false);
  await after(7000);
  // Fake time stands still during this await, so the attempt has to be over within the 7 s before
  // it.
  await connecting;
  // The probes have been off for 7 s, too short for a notice. The 15 s that follow bring them past
  // the limit, and the notice must come exactly once.
  expect(bench.told).toEqual([]);
  await after(15_000);
  expect(bench.told).toEqual(['Check Probes']);
});

it('a search for probes and one for a meter leave each other alone', async () => {
  const { bluetooth, simulation, testo, dezorad, stream } = createBench();
  await bluetooth.loaded;
  await bluetooth.saveDevice({ id: 'away', type: 'Testo Smart Probes', model: '549i', serial: 'SN:1' });
  stream('testo');
  // Looks for a saved probe that is not there, so that the search is still running when the
  // meter's connection starts 3 s later.
  const searching = testo.scan(testo.probes_active['1']).catch(() => undefined);
  await after(3000);
  const connecting = bluetooth.connect({ id: 'IDVM510', type: 'Dezorad iDVM510' });
  // At 7.1 s the search must have ended without ending the meter's connection. The meter is
  // switched on only after that, so reaching streaming shows that its own search was still alive.
  await after(4100);
  await searching;
  simulation.power('iDVM510 clamp meter');
  await after(2000);
  await connecting;
  expect(dezorad.status).toBe('streaming');
});

it('a probe that nobody mapped is forgotten after an hour, another is kept', async () => {
  const { bluetooth, simulation, stream, fp, globals } = createBench();
  await bluetooth.loaded;
  stream('fp');
  simulation.power('Fieldpiece probes');
  await after(3000);
  const mapped = fp.probes_active.length;
  // From here on new probes are listed but not mapped, so the manifold's are the ones that nobody
  // mapped.
  globals.disableAutoMap = true;
  simulation.power('Fieldpiece manifold');
  await after(3000);
  const all = fp.probes_active.length;
  expect(all).toBeGreaterThan(mapped);

  const listedAfter = async (minutes: number) => {
    // Moves the date without firing the timers between; the 3 s after it give the driver the
    // chance to look through its list at the new time.
    vi.setSystemTime(Date.now() + minutes * 60_000);
    await after(3000);
    return fp.probes_active.length;
  };
  simulation.power('Fieldpiece probes', false);
  // The mapped probes are off for an hour and yet stay listed.
  expect(await listedAfter(60)).toBe(all);
  simulation.power('Fieldpiece probes');
  simulation.power('Fieldpiece manifold', false);
  // The manifold has now been away for 59 minutes and 3 seconds and is still listed. One minute
  // more takes it past the hour, and only the mapped probes remain.
  expect(await listedAfter(59)).toBe(all);
  expect(await listedAfter(1)).toBe(mapped);
});

it('no probe counts as lost after a long scan for other instruments', async () => {
  const { bluetooth, simulation, stream, fp, engine } = createBench();
  await bluetooth.loaded;
  simulation.power('Fieldpiece probes');
  stream('fp');
  await after(5000);
  const seen: unknown[] = [];
  // Notes at each report whether any probe counts as lost and whether the pressure is there, so
  // that a short dropout during the scans is caught even if it is over by the end.
  fp.data_observable.subscribe(() =>
    seen.push([Object.values(fp.probes_lost_connection).includes(true), engine.data.pressure_condenser !== null]),
  );
  bluetooth.onScanPage = true;
  for (let scans = 0; scans < 2; scans++) await scanned(bluetooth.scan());
  await after(1000);
  // Without this, an empty list would pass the comparison below.
  expect(seen.length).toBeGreaterThan(0);
  expect(seen).toEqual(seen.map(() => [false, true]));
});

it('the first of two kits on the same quantity keeps it while it streams', async () => {
  const bench = createBench();
  await bench.bluetooth.loaded;
  bench.simulation.power('UEi HUB probes');
  bench.stream('uei');
  await after(3000);
  bench.simulation.power('Fieldpiece probes');
  bench.stream('fp');
  await after(3000);
  // Both kits measure this pressure, and the later one must not take it over while the first still
  // streams.
  expect(bench.engine.source.pressure_condenser).toBe('UEi HUB');
  await bench.bluetooth.disconnect({ type: 'UEi HUB' });
  // The status is cleared here by hand, together with the disconnect, so that the UEi driver no
  // longer stands as streaming and the pressure is free for the other kit.
  bench.uei.status = null;
  await after(3000);
  expect(bench.engine.source.pressure_condenser).toBe('Fieldpiece');
});

describe('probes that connect', () => {
  it.each([
    ['Testo probes', 'testo', 'scanForTesto'],
    ['Sporlan sensors (Gen 1)', 'sporlan_legacy', 'scanForSporlanLegacy'],
  ] as const)('%s are found, saved, connected, mapped and read', async (kit, family, scan) => {
    const bench = createBench();
    const { bluetooth, engine, simulation } = bench;
    await bluetooth.loaded;
    simulation.power(kit);
    bluetooth.onScanPage = true;
    const finds = bluetooth[scan]();
    await after(8000);
    // Goes over a copy, so a change to the list during saving can't make the loop skip a find.
    for (const device of (await finds).slice()) await bluetooth.saveDevice(device);
    // However many probes were found and saved, they share one entry in the list.
    expect(bluetooth.devices_list).toHaveLength(1);

    const driver = bench[family];
    // Matches a type that begins with "Pressure" or "High Pressure", as the two families name
    // theirs differently.
    const high = Object.values(driver.probes_active).find(({ type }) => /^(High )?Pressure/.test(type ?? ''))!;
    // Mapped by serial before the stream starts, so the check of the pressure does not hang on
    // which probe would be chosen for it.
    driver.probes_mapped['pressure_condenser'] = high.serial;
    bench.stream(family);
    await after(60_000);
    expect(Object.values(driver.connected).filter(Boolean)).toHaveLength(Object.keys(driver.probes_active).length);
    expect(Number(engine.data.pressure_condenser)).toBeCloseTo(simulation.system.readings.highPressure, 0);

    simulation.power(kit, false);
    // No time passes after the switch: a lost connection clears the value at once, whereas the
    // probes above that merely fall silent keep theirs for more than 10 s.
    expect(engine.data.pressure_condenser).toBeNull();
    simulation.power(kit);
    await after(60_000);
    expect(Number(engine.data.pressure_condenser)).toBeGreaterThan(100);

    // What the user disconnects stays so until he asks for it.
    await driver.disconnect(high);
    // Long enough for a reconnection to show itself; the probe is on and in reach all the while.
    await after(30_000);
    expect(driver.connected[high.serial]).toBe(false);
    // Asking for this one probe lifts the user's disconnect.
    void driver.scan(high);
    await after(5000);
    expect(driver.connected[high.serial]).toBe(true);
  });
});

it('the Fieldpiece driver can switch its probes on itself', async () => {
  const { fp, simulation, bluetooth } = createBench();
  await bluetooth.loaded;
  // The expectation is attached before the clock moves, so the rejection finds a handler when it
  // comes.
  const silent = expect(fp.connect()).rejects.toContain('turned on and in range');
  await vi.advanceTimersByTimeAsync(5000);
  await silent;
  // A failed attempt leaves no status behind, and the same driver can try again below.
  expect(fp.status).toBeNull();
  simulation.power('Fieldpiece probes');
  const heard = fp.connect();
  await vi.advanceTimersByTimeAsync(3000);
  await heard;
  expect(fp.status).toBe('streaming');
  expect(fp.probes_active.length).toBeGreaterThan(0);
});

describe('instruments that are taken off', () => {
  const withProbes = async () => {
    const bench = createBench();
    await bench.bluetooth.loaded;
    bench.simulation.power('Fieldpiece probes');
    bench.stream('fp');
    await after(5000);
    return bench;
  };

  it('lose their pressure at once, and take on the temperature around them within a minute or two', async () => {
    const { engine, simulation } = await withProbes();
    const { data } = engine;
    const { put, system } = simulation;
    // Rounded to whole numbers, in the order that the checks below rely on: pressure, liquid line,
    // entering air, leaving air.
    const shown = () =>
      [
        data.pressure_condenser,
        data.temperature_liquid_line,
        data.temperature_entering_dry_bulb,
        data.temperature_leaving_dry_bulb,
      ].map((value) => Math.round(Number(value)));
    const before = shown();
    await after(60_000);
    // A minute with everything in place changes nothing, so later changes come from taking the
    // instruments off.
    expect(shown()).toEqual(before);

    for (const what of ['Gauges', 'Pipe clamps', 'Air probes'] as const) put(what, 'taken off');
    await after(5000);
    const [pressure, line, entering, leaving] = shown();
    // Gauges drop to 0 without delay, while temperatures are still on their way after 5 s: the
    // line from about 105 towards the 95 outdoors, the air probes from 75 and 55 towards the 110
    // in the van. The leaving probe started colder, so it is still behind.
    expect(pressure).toBe(0);
    expect(line).toBeLessThan(before[1]);
    expect(line).toBeGreaterThan(system.outdoorAir);
    expect(entering).toBeGreaterThan(before[2]);
    expect(leaving).toBeLessThan(entering);
    await after(100_000);
    expect(shown()).toEqual([0, system.outdoorAir, system.vanAir, system.vanAir]);

    for (const what of ['Gauges', 'Pipe clamps', 'Air probes'] as const) put(what, 'in place');
    await after(5000);
    // Back in place, the pressure is right at once, but the air probe still holds some of the
    // van's warmth.
    expect(shown()[0]).toBe(before[0]);
    expect(shown()[2]).toBeGreaterThan(before[2]);
    await after(100_000);
    expect(shown()).toEqual(before);
  });

  it('come to rest as fast as whoever watches wants them to', async () => {
    const { simulation } = await withProbes();
    const { put, system } = simulation;
    const { supplyAir } = system.readings;
    put('Air probes', 'taken off');
    // Taking a probe off does not make its reading jump; it starts from the value it had.
    expect(system.readings.supplyAir).toBe(supplyAir);
    // At this pace two seconds are enough to reach the van's temperature exactly; with Infinity
    // the reading is there without any time passing.
    system.places.pace = 60;
    await after(2000);
    expect(system.readings.supplyAir).toBe(system.vanAir);
    system.places.pace = Infinity;
    put('Air probes', 'in place');
    expect(system.readings.supplyAir).toBe(supplyAir);
  });

  it('show a mixture of flue gas and air for up to a minute, if it is an analyzer', async () => {
    const { bluetooth, caldrix, engine, simulation } = createBench();
    await bluetooth.loaded;
    simulation.power('Caldrix analyzer');
    void bluetooth.connect({ id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' });
    await after(12_000);
    caldrix.startCombustionTest();
    await after(6000);
    const { data_heating: data } = engine;
    expect(data).toMatchObject({ o2: 6.8, co: 24, temperature_stack: 347.4 });

    simulation.put('Analyzer probe', 'taken off');
    await after(12_000);
    // After 12 s the analyzer is between flue gas and air: oxygen on its way from 6.8 to 20.9,
    // carbon monoxide from 24 to 0.
    expect(Number(data.o2)).toBeGreaterThan(10);
    expect(Number(data.o2)).toBeLessThan(20);
    expect(Number(data.co)).toBeGreaterThan(2);
    expect(Number(data.co)).toBeLessThan(20);
    await after(60_000);
    // The gauges stay at the flue gas. The analyzer itself has oxygen, carbon monoxide and °C of the air.
    const sent = [20, 24, 54].map((id) =>
      caldrix.dataReceived.measureiddictionary.find(({ measurement_id }) => measurement_id === id)?.value?.toFixed(1),
    );
    expect(sent).toEqual(['20.9', '0.0', '21.4']);

    caldrix.startCOTest();
    await after(6000);
    // This test has its own value for the surrounding air, 9, and not the 0.0 that the combustion
    // test came to.
    expect(data.co_ambient).toBe(9);
    simulation.put('Analyzer probe', 'in the flue');
    // Longer than the minute of mixing, so the reading has settled at the 24 of the flue gas.
    await after(70_000);
    expect(data.co_ambient).toBe(24);

    caldrix.startManifoldPressureTest();
    await after(6000);
    expect(data.pressure_manifold).toBe(3.5);
    simulation.put('Analyzer hose', 'taken off');
    await after(6000);
    // The hose has its own place apart from the probe, which is back in the flue by now, and its
    // pressure is down to 0 within 6 s.
    expect(data.pressure_manifold).toBe(0);
  });

  it('read no power, if it is a clamp meter', async () => {
    const { bluetooth, dezorad, simulation } = createBench();
    await bluetooth.loaded;
    simulation.power('iDVM550 clamp meter');
    // Sets what the meter shows, so the 2400 below is known beforehand: it is the power, the first
    // figure of the text.
    simulation.world.play('IDVM550', [['2400 W 240.0 V 10.50 A', 0]]);
    void bluetooth.connect({ id: 'IDVM550', type: 'Dezorad iDVM550' });
    await after(3000);
    expect(Number(dezorad.idvm550.value)).toBe(2400);
    simulation.put('Clamp meter', 'taken off');
    await after(3000);
    // The meter goes on streaming when it is taken off, and reads 0 instead of keeping its last
    // power.
    expect(Number(dezorad.idvm550.value)).toBe(0);
  });
});

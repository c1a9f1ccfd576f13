/*
 * Runs the connection manager, the drivers and the engine together against simulated instruments,
 * and checks to whom a reading belongs and how long it stays. `running` powers a family of probes,
 * streams from them and waits; a test then captures, maps or switches off, and compares values in
 * `data` with their origin in `source`. Timers are faked, so time passes only where a test calls
 * `after`, and several tests depend on no time passing between two steps.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../local/instruments/bench';
import type { Data } from '../engine/state/families';
import { hasUnsavedReadings } from '../engine/visit/gather-held';
import type { DataKey } from '../engine/state/keys';
import type { ProjectRecord } from '../global-vars/records';

/**
 * The async form lets promises settle between the timers, so code that awaits one step before it
 * sets the next timer gets on as well.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);
// Comes before a bench is made, so that the timers set by the bench are already faked.
beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 5, 1) }));
afterEach(() => void vi.useRealTimers());

/**
 * The keys are also the names of the drivers on the bench and of the streams; the texts are what
 * the simulation calls the kits.
 */
const KITS = { fp: 'Fieldpiece probes', uei: 'UEi HUB probes', testo: 'Testo probes' } as const;
type Family = keyof typeof KITS;

/** The family's probes on a running system. Testo's are mapped, since nobody does that by itself. */
async function running(family: Family, mode?: 'Gas Furnace', slots: readonly string[] = []) {
  const bench = createBench();
  const { bluetooth, engine, globals, simulation, stream, testo } = bench;
  await bluetooth.loaded;
  // Both hold the mode, and both get it before the probes have power, so that the first readings
  // already meet a furnace.
  if (mode) engine.mode = globals.mode = mode;
  simulation.power(KITS[family]);
  if (family === 'testo') {
    bluetooth.onScanPage = true;
    // Not awaited at once: the clock stands still until the next line moves it on, and the scan
    // could wait forever.
    const finds = bluetooth.scanForTesto();
    await after(8000);
    // The loop goes over a copy, so it skips no device if saving takes one out of the list that
    // was found.
    for (const device of (await finds).slice()) await bluetooth.saveDevice(device);
    for (const slot of slots) {
      const type = slot.startsWith('pressure') ? 'Manometer' : 'Hygrometer';
      // The first probe of the right type that has no slot yet. With two temperature slots, the
      // first takes one hygrometer, whose serial is then among the mapped ones, so the second slot
      // gets another. If none is free, the slot stays empty without an error.
      const free = Object.values(testo.probes_active).find(
        (probe) => probe.type === type && !Object.values(testo.probes_mapped).includes(probe.serial),
      );
      if (free) testo.mapProbe(free.serial, slot);
    }
  }
  stream(family);
  await after(30_000);
  const off = async () => {
    // The manager knows a family by another name than the bench does, for example 'Fieldpiece' for
    // `fp`. The engine's `source` uses the same names.
    bench[family].status = null;
    await bluetooth.disconnect({ type: { fp: 'Fieldpiece', uei: 'UEi HUB', testo: 'Testo' }[family] });
  };
  return { ...bench, off };
}

it('a captured reading outlives its instrument, and is free once it is no longer captured', async () => {
  const { engine, off, simulation, stream, uei } = await running('fp');
  engine.captureMeasurements('pressures-temperatures');
  const captured = engine.data.pressure_condenser;
  await off();
  // Another family now sends the same pressure. Neither the captured value nor the name of its
  // source may change.
  simulation.power(KITS.uei);
  stream('uei');
  await after(3000);
  expect(engine.data.pressure_condenser).toBe(captured);
  expect(engine.source.pressure_condenser).toBe('Fieldpiece');

  uei.status = null;
  // The probes that gave the value are gone, so the end of the capture has to empty the value and
  // its source together. The stream that starts afterwards then fills the key under its own name.
  engine.clearCapturedMeasurements('pressures-temperatures');
  expect([engine.data.pressure_condenser, engine.source.pressure_condenser]).toEqual([null, null]);
  stream('uei');
  await after(3000);
  expect(engine.source.pressure_condenser).toBe('UEi HUB');
});

it('a reading that is still sent goes on when it is no longer captured', async () => {
  const { engine } = await running('fp');
  engine.captureMeasurements('airside');
  // No time passes between this and the checks. They show that the release itself leaves a live
  // value alone, not that a later packet brings it back.
  engine.clearCapturedMeasurements('airside');
  expect(engine.source.temperature_entering_dry_bulb).toBe('Fieldpiece');
  expect(engine.data.temperature_entering_dry_bulb).not.toBeNull();
});

// The rows differ only in when the probes go off. If that is before the first save, the captured
// values are all there is, and the second test gets them too. If it is after, live readings have
// taken their place and go with the probes.
it.each([
  ['stay', 'before'],
  ['are gone', 'after'],
])(
  'readings that were captured for an energy code %s if the probes are switched off %s the first test is saved',
  async (fate, when) => {
    const bench = await running('fp');
    const { engine, globals, off, simulation, stream } = bench;
    const job = { specialProjectType: 'Title 24 - AOR', siteKey: 'house', equipmentKey: 'unit' } as ProjectRecord;
    Object.assign(globals, { projects: { job }, sites: { house: {} }, equipment: { unit: {} }, activeProject: 'job' });
    const GROUPS = ['pressures-temperatures', 'airside', 'static-pressures'] as const;
    for (const group of GROUPS) engine.captureMeasurements(group);
    // A function, since the marks change during the test: it names those that are set at the
    // moment of the call.
    const captured = () =>
      Object.keys(engine.data).filter((name) => name.endsWith('_captured') && engine.data[name as 'airflow_captured']);
    // Has to be read before the snapshot, which clears the marks. 'pressure_condenser_captured'
    // becomes 'pressure_condenser'.
    const keys = captured().map((name) => name.replace('_captured', '') as DataKey);
    expect(keys).toContain('pressure_condenser');
    const isOff = when === 'before';
    if (isOff) await off();
    engine.startSnapshot('test in');
    expect(captured()).toEqual([]);
    if (!isOff) {
      // A planted value that no live pressure here comes near. More than 100 after the wait proves
      // that the stream writes to the key again.
      engine.data.pressure_condenser = 1;
      await after(3000);
      expect(engine.data.pressure_condenser).toBeGreaterThan(100);
    }
    // For the row that is already off this is a second time, which must not take the readings that
    // stay.
    await off();
    expect(hasUnsavedReadings(engine)).toBe(false);
    engine.startSnapshot('test in');
    const [first, second] = job.tests!.map(({ testInfo }) => testInfo!['data'] as Data);
    // Compares lists of keys that fail, so a failure names them. A reading of exactly 0 would
    // count as missing.
    expect(keys.filter((key) => !first[key])).toEqual([]);
    expect(keys.filter((key) => second[key])).toEqual(fate === 'stay' ? keys : []);
    // They can be typed anew.
    expect(keys.filter((key) => engine.source[key])).toEqual([]);
    simulation.power(KITS.fp);
    stream('fp');
    await after(3000);
    expect(engine.source.pressure_condenser).toBe('Fieldpiece');
  },
);

it('a capture holds the circuit on the screen', async () => {
  const { engine, fp } = await running('fp');
  const probe = fp.probes_active.find(({ mapping }) => mapping === 'pressure_red')!;
  // Gives the second circuit a live pressure; without one there would be nothing to capture for
  // it.
  fp.mapProbe(probe.serial, 'pressure_red2');
  await after(3000);
  engine.circuit_number = 2;
  engine.captureMeasurements('pressures-temperatures');
  expect(engine.data.pressure_condenser2_captured).toBeTruthy();
  // This key belongs to the first circuit, which is not on the screen, so the capture passes it
  // by.
  expect(engine.data.pressure_evaporator_captured).toBeFalsy();
  engine.clearAllCapturedValues();
  expect(engine.data.pressure_condenser2_captured).toBeFalsy();
});

it.each([['fp'], ['uei']] as const)('a furnace keeps nothing of %s probes that are switched off', async (family) => {
  const { engine, off } = await running(family, 'Gas Furnace');
  engine.active_heating_stage_or_cell = '_low_fire';
  await after(3000);
  // The test keeps these two objects and reads them again after the probes are off, so it relies
  // on the engine emptying them in place.
  const { data_heating, source_heating } = engine;
  // Four keys: the supply temperature and the temperature rise, each once for the furnace as a
  // whole and once for its low fire.
  const fed = ['', '_low_fire'].flatMap((stage) => [`temperature_supply${stage}`, `temperature_rise${stage}`]);
  const readings = (): unknown[] => fed.map((key) => data_heating[key as 'temperature_rise'] ?? null);
  expect(readings()).not.toContain(null);
  await off();
  expect(readings()).toEqual(fed.map(() => null));
  // Wider than the four keys: no heating value at all may still name a source.
  expect(Object.values(source_heating).filter(Boolean)).toEqual([]);
});

it.each([
  ['fp', undefined],
  ['uei', undefined],
  ['testo', ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb']],
] as const)('%s probes show the air of a furnace on each of its cells', async (family, slots) => {
  const { engine } = await running(family, 'Gas Furnace', slots && [...slots]);
  // Emptied first, so that only air that arrives while the third cell is chosen can pass the
  // check.
  engine.data_heating.temperature_supply = engine.data_heating.temperature_return = null;
  engine.active_heating_stage_or_cell = '_cell_3';
  await after(3000);
  const { temperature_supply, temperature_return } = engine.data_heating;
  expect([temperature_supply, temperature_return]).not.toContain(null);
});

it.each(['fp', 'testo'] as const)('the air in an attic goes with its %s probe', async (family) => {
  const bench = await running(family);
  const { engine, off } = bench;
  const hygrometer = Object.values(bench[family].probes_active).find(({ type }) => type === 'Hygrometer')!;
  bench[family].mapProbe(hygrometer.serial, 'temperature_attic_dry_bulb');
  await after(3000);
  // `Number(null)` is 0, so an empty reading fails here as well.
  expect(Number(engine.data.temperature_attic_dry_bulb)).toBeGreaterThan(0);
  await off();
  expect([engine.data.temperature_attic_dry_bulb, engine.source.temperature_attic_dry_bulb]).toEqual([null, null]);
});

it.each([
  ['fp', 'hygrometer_red'],
  ['testo', 'temperature_entering_dry_bulb'],
] as const)('a %s hygrometer takes its readings along when another probe gets its place', async (family, slot) => {
  const bench = await running(family, undefined, family === 'testo' ? [slot] : []);
  const { data, source } = bench.engine;
  const driver = bench[family];
  const before = driver.probes_mapped[slot]!;
  // Testo's hygrometers stand in a second place as well.
  if (family === 'testo') driver.probes_mapped['humidity_entering'] = before;
  expect(Number(data.relative_humidity_entering)).toBeGreaterThan(0);
  // No probe has this serial, so nothing sends humidity for the slot any more, and the old value
  // has to go by the mapping alone.
  driver.mapProbe('one that measures no humidity', slot);
  await after(3000);
  expect([data.relative_humidity_entering, source.relative_humidity_entering]).toEqual([null, null]);
  // The old probe must have lost both places. If it still held the second one, it would go on
  // filling the humidity.
  expect([slot, 'humidity_entering']).not.toContain(driver.getMapping(before));
});

it('a total of two manometers goes with either of them', async () => {
  const { engine, testo } = await running('testo', undefined, ['pressure_static_return_external']);
  // Only one slot was asked for, so the one serial that is left after the empty slots are dropped
  // is that of the manometer.
  const [serial] = Object.values(testo.probes_mapped).filter(Boolean);
  // A second one, as a frame of its own.
  engine.source.pressure_static_supply_external = 'Testo';
  engine.data.pressure_static_supply_external = 0.3;
  await after(2000);
  expect(Number(engine.data.pressure_static_total_external)).toBeGreaterThan(0);
  expect(engine.source.pressure_static_total_external).toBe('Testo');
  // The planted supply pressure is still there. The total has to go all the same, since one of its
  // two parts is missing.
  await testo.disconnect(testo.probes_active[serial!]);
  expect(engine.data.pressure_static_total_external).toBeNull();
  expect(engine.source.pressure_static_total_external).toBeNull();
});

it('a total that was derived from typed pressures follows the manometer that takes the place of one', async () => {
  const { engine, testo } = await running('testo', undefined, ['pressure_static_supply_external']);
  const { data, source } = engine;
  data.pressure_static_return_external = -0.2;
  // Starts the total as one that was worked out from typed values, before the manometer's readings
  // come in.
  source.pressure_static_total_external = 'Calculated';
  await after(3000);
  expect(data.pressure_static_total_external).toBeCloseTo(0.4, 9);
  await testo.disconnect(testo.probes_active[testo.probes_mapped['pressure_static_supply_external']!]);
  // The typed return pressure remains. Calculating once more shows that no total is made from that
  // half alone.
  engine.runCalculations();
  expect([data.pressure_static_total_external, source.pressure_static_total_external]).toEqual([null, null]);
});

it('a temperature rise of two probes in a cooling test goes with them, and not into the next furnace', async () => {
  const { engine, off } = await running('testo', undefined, [
    'temperature_entering_dry_bulb',
    'temperature_leaving_dry_bulb',
  ]);
  // No heating mode was chosen, yet the rise is noted among the heating sources, so switching off
  // has to clear it there too.
  expect(engine.source_heating.temperature_rise).toBe('Testo');
  await off();
  expect(engine.source_heating.temperature_rise).toBeNull();
});

it('an outdoor probe takes the place of the weather report, unless that was captured', async () => {
  const { engine, fp } = await running('fp', 'Gas Furnace');
  const outdoor = fp.probes_active.filter(({ type }) => type === 'Hygrometer').at(-1)!;
  engine.data_heating.temperature_outdoor_air = 48;
  engine.source_heating.temperature_outdoor_air = 'Weather';
  engine.data_heating.temperature_outdoor_air_captured = true;
  fp.mapProbe(outdoor.serial, 'hygrometer_outdoor');
  await after(3000);
  expect([engine.data_heating.temperature_outdoor_air, engine.source_heating.temperature_outdoor_air]).toEqual([
    48,
    'Weather',
  ]);
  // Only the mark is taken away; the 48 and its source stay until the probe's next readings
  // replace them.
  engine.data_heating.temperature_outdoor_air_captured = false;
  await after(3000);
  expect(engine.source_heating.temperature_outdoor_air).toBe('Fieldpiece');
  expect(engine.data_heating.temperature_outdoor_air).not.toBe(48);
});

// While its test runs, a reading belongs to the analyzer and is lost with it. Once `stopTest` has
// ended the test, the result, here 3.5 or 9, stays.
it.each([
  ['startManifoldPressureTest', 'pressure_manifold', false, null],
  ['startManifoldPressureTest', 'pressure_manifold', true, 3.5],
  ['startCOTest', 'co_ambient', false, null],
  ['startCOTest', 'co_ambient', true, 9],
] as const)('an analyzer that is lost during %s leaves %s; ended before: %s', async (start, key, isEnded, left) => {
  const { bluetooth, caldrix, engine, simulation } = createBench();
  await bluetooth.loaded;
  engine.mode = 'Gas Furnace';
  simulation.power('Caldrix analyzer');
  const connecting = bluetooth.connect({ id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' });
  await after(20_000);
  await connecting;
  caldrix[start]();
  await after(10_000);
  expect(engine.data_heating[key]).toBeGreaterThan(0);
  if (isEnded) {
    caldrix.stopTest();
    // The analyzer still has power during this wait, so the ended test is seen to be over before
    // the connection is lost.
    await after(10_000);
  }
  simulation.power('Caldrix analyzer', false);
  await after(1000);
  expect(caldrix.connected).toBe(false);
  expect(engine.data_heating[key] ?? null).toBe(left);
});

/**
 * An import with a single channel. With a `place`, the value carries it as a description; without
 * one, only the channel's name can tell where the value belongs. Spreading the undefined `place`
 * adds nothing.
 */
const imported = (name: string, unit: string, value: number, place?: string) => ({
  properties: [],
  device: { name: place ? 'testo 605i' : 'testo 557' },
  channels: [
    {
      type: { name },
      unit: { name: unit },
      values: [{ value, ...(place && { additionalData: [{ description: place }] }) }],
    },
  ],
});

it.each(['fp', 'uei'] as const)('%s probes take the place of an import, unless it was captured', async (family) => {
  const { engine } = await running(family);
  const { data } = engine;
  const live = Number(data.pressure_evaporator);
  engine.importData(imported('LP', 'psi', 12));
  expect(data.pressure_evaporator).toBe(12);
  await after(3000);
  // A live pressure moves a little between packets, hence a margin of 5 instead of an equal value.
  expect(Math.abs(Number(data.pressure_evaporator) - live)).toBeLessThan(5);

  engine.importData(imported('LP', 'psi', 12));
  // Follows the import with no time in between. A packet that came first would put the live
  // pressure back, and the capture would hold that one.
  engine.captureMeasurements('pressures-temperatures');
  await after(3000);
  expect(data.pressure_evaporator).toBe(12);
});

it('an import stays when the probe that it has replaced is switched off', async () => {
  const { engine, off } = await running('testo', undefined, ['temperature_entering_dry_bulb']);
  expect(engine.source.temperature_entering_dry_bulb).toBe('Testo');
  engine.importData(imported('a', '°F', 71, 'Return air'));
  // The key now belongs to the import, so the leaving probe must not empty it. There is no wait
  // before this, as a stream that still runs could write over the 71.
  await off();
  expect(engine.data.temperature_entering_dry_bulb).toBe(71);
});

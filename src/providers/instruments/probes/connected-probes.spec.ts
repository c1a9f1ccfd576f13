/*
 * Exercises the Testo and first-generation Sporlan drivers against a simulated Bluetooth world and
 * air conditioner, and checks what reaches the engine. Some tests hand bytes straight to a
 * handler, which bypasses the link and the throttled calculation pass; others connect a simulated
 * probe and advance false time until readings arrive. In both cases a probe must be mapped to a
 * slot before its readings can feed a value. The expectations then look at the probe's entry, at
 * `engine.data` and at `engine.data_heating`. The last test adds a Fieldpiece driver to see how a
 * page picks among families.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AirConditioner } from '../../../../local/instruments/air-conditioner';
import { BluetoothWorld } from '../../../../local/instruments/bluetooth-world';
import { sporlanLegacyKit } from '../../../../local/instruments/sporlan-legacy';
import { testoFrame, testoKit } from '../../../../local/instruments/testo';
import { keepLast, leaveToTest } from '../../engine/state/live-readings';
import { foldToolbox } from '../toolbox/folding';
import { recognise } from '../toolbox/recognition';
import { packet, probeBench } from '../instruments.fixture';
import type { ConnectedProbeDriver } from './connected-probe-driver';
import { FPConnect } from './fieldpiece/fp-connect';
import { GlobalFuncs } from './mapping-options';
import { SPORLAN_LEGACY_PROBES } from './sporlan-legacy/sporlan-legacy';
import { SporlanLegacyConnect } from './sporlan-legacy/sporlan-legacy-connect';
import { TESTO_PROBES } from './testo/testo';
import { TestoConnect } from './testo/testo-connect';

// The false clock also drives `Date.now()`, so the 900 ms between calculation passes elapse only
// when a test advances the time.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Both families with every probe of the simulated kits saved and switched on. */
async function bench() {
  // The drivers must be ready before the toolbox is folded into them, for folding makes the
  // entries in `probes_active` that the tests look up by serial. `enter` runs its work at once, so
  // the effects of a pass can be checked without waiting.
  const made = probeBench();
  const world = new BluetoothWorld();
  const system = new AirConditioner();
  const needs = { ...made.needs, globalVars: made.globals, ble: world.ble, enter: <T>(work: () => T): T => work() };
  const testo = new TestoConnect(needs);
  const legacy = new SporlanLegacyConnect(needs);
  await Promise.all([testo.ready, legacy.ready]);
  const kits = [
    [testoKit(system), TESTO_PROBES.kind],
    [sporlanLegacyKit(system), SPORLAN_LEGACY_PROBES.kind],
  ] as const;
  for (const [kit, kind] of kits) {
    world.add(...kit);
    for (const { id } of kit) world.power(id, true);
    foldToolbox(
      kit.map((instrument) => recognise(instrument, kind)),
      { testo, sporlan_legacy: legacy },
    );
  }
  // The slot is assigned before the connection is made, so that even the first reading has
  // somewhere to go.
  const connect = async (driver: ConnectedProbeDriver, serial: string, slot: string) => {
    driver.mapProbe(serial, slot);
    await driver.connect(driver.probes_active[serial]);
  };
  return { ...made, needs, world, system, testo, legacy, connect };
}

/**
 * Joins the parts of a simulated frame into one array, because the handlers take a whole frame
 * while the link delivers it in pieces.
 */
const frame = (kind: Parameters<typeof testoFrame>[0], value: number): Uint8Array =>
  Uint8Array.from(testoFrame(kind, value).flatMap((part) => [...part]));
/**
 * Turns inches of water into the unit that the frame carries: 0.01 / 0.00401865 gives 2.4884, the
 * very number expected below for `pressure_caz`.
 */
const inH2O = (value: number): Uint8Array => frame('pressure', value / 0.00401865);

/** A real connection needs time; false timers must give it. */
const during = async <T>(work: Promise<T>, ms = 1000): Promise<T> => {
  // The work has already started when the time is advanced; awaiting it first would hang, since no
  // timer would fire. Work that may reject needs its handler attached by the caller, as it can
  // settle before it is awaited here.
  await vi.advanceTimersByTimeAsync(ms);
  return work;
};

describe('Testo', () => {
  it('reads a frame when the next one starts', async () => {
    const { testo, engine, needs } = await bench();
    const probe = testo.probes_active['10000001'];
    let take: (bytes: Uint8Array) => void = () => undefined;
    // Captures the callback that `listen` registers, so the test alone decides when each packet
    // arrives.
    vi.spyOn(needs.ble, 'notify').mockImplementation(
      (_id, _service, _characteristic, onValue) => void (take = onValue),
    );
    testo.mapProbe('10000001', 'pressure_evaporator');
    await during(testo.connect(probe));
    const parts = ['1080200000000000000000000000000000000000', '00000000000000000000000000384749'].map(packet);
    parts.forEach(take);
    expect(probe.value).toBeNull();
    // Both parts of the frame have arrived and the value is still null. Only the first part of the
    // following frame completes the reading.
    take(parts[0]);
    expect([probe.value, engine.data.pressure_evaporator]).toEqual(['118.4', '118.4']);
  });

  it('brings every kind of probe into the engine', async () => {
    const { testo, engine, system, connect } = await bench();
    const places = {
      '10000001': 'pressure_condenser',
      '10000002': 'pressure_evaporator',
      '20000001': 'temperature_liquid_line',
      '30000001': 'temperature_entering_dry_bulb',
      '40000001': 'temperature_outdoor_dry_bulb',
      '50000001': 'pressure_static_return_external',
      '50000002': 'pressure_static_supply_external',
    };
    for (const [serial, slot] of Object.entries(places)) await during(connect(testo, serial, slot));
    // Leaves time for frames from the probe connected last and for further passes, which are at
    // least 900 ms apart.
    await vi.advanceTimersByTimeAsync(5000);
    const { readings } = system;
    const { data, data_heating } = engine;
    expect(Number(data.pressure_condenser)).toBeCloseTo(readings.highPressure, 0);
    expect(Number(data.pressure_evaporator)).toBeCloseTo(readings.lowPressure, 0);
    expect(Number(data.temperature_liquid_line)).toBeCloseTo(readings.liquidLine, 0);
    // A hygrometer mapped to the dry bulb alone also supplies the humidity that belongs to it.
    expect([data.temperature_entering_dry_bulb, data.relative_humidity_entering]).toEqual(['75.0', '50.0']);
    expect([data.temperature_outdoor_dry_bulb, data_heating.temperature_outdoor_air]).toEqual(['95.0', '95.0']);
    expect(data.pressure_static_total_external).toBeCloseTo(0.2 + 0.3, 9);
    // Superheat may be absent, which counts as 0 here; only a calculation that yields NaN fails.
    expect(Number(data.superheat ?? 0)).not.toBeNaN();
  });

  // The slot decides both form and sign: `draft_induced` receives a number without its sign,
  // `draft` a text of three decimals that keeps it.
  it.each([
    ['pressure_caz', 0.01, 2.4884],
    ['draft_induced', -0.045, 0.045],
    ['draft', -0.045, '-0.045'],
  ] as const)('a manometer in %s at %s gives %s', async (slot, measured, value) => {
    const { testo, engine } = await bench();
    testo.mapProbe('50000001', slot);
    testo.handlerManometerProbe('50000001', inH2O(measured));
    expect(engine.data_heating[slot]).toEqual(value);
    // About 4 million inches of water, far beyond the 10,000 that `inRange` admits, so the slot
    // must be emptied and not keep its last value.
    testo.handlerManometerProbe('50000001', frame('pressure', 1e9));
    expect(engine.data_heating[slot]).toBeNull();
  });

  it('adds static pressures as numbers, and makes no total of one', async () => {
    const { testo, engine } = await bench();
    testo.mapProbe('50000001', 'pressure_static_return_external');
    testo.mapProbe('50000002', 'pressure_static_supply_external');
    testo.handlerManometerProbe('50000001', inH2O(0.2));
    testo.handlerManometerProbe('50000002', inH2O(0.3));
    // Texts would be joined instead of added, so the strict comparison with the number 0.5 guards
    // the type as well as the sum.
    expect(engine.data.pressure_static_total_external).toBe(0.5);
    // NaN fails every comparison, so `inRange` turns it into null; a total with one end missing
    // must vanish for cooling and heating alike.
    testo.handlerManometerProbe('50000001', frame('pressure', NaN));
    expect(engine.data.pressure_static_total_external).toBeNull();
    expect(engine.data_heating.pressure_static_total_external).toBeNull();
  });

  it.each([
    [false, 'pressure_static_return_external', true],
    [false, 'pressure_static_return_external', false],
    [true, 'pressure_static_supply_external', true],
    [true, 'pressure_static_return_external', false],
    [true, 'pressure_static_return_external', 'out of reach'],
  ] as const)('keeps the total of what one manometer has measured twice, until either is cleared', async (...row) => {
    const [heats, end, isOff] = row;
    const { testo, engine, globals } = await bench();
    // `runCalcs` takes its mode from the global variables while the engine holds its own, so both
    // must be switched.
    if (heats) globals.mode = engine.mode = 'Gas Furnace';
    const total = () => {
      testo.runCalcs();
      return (heats ? engine.data_heating : engine.data).pressure_static_total_external ?? null;
    };
    // One manometer serves both ends in turn, and each value is captured before the probe moves
    // on. The first total is null for want of the supply side; the second adds magnitudes, 0.2 +
    // 0.3 = 0.5, where signed values would give 0.1.
    const totals = [-0.2, 0.3].map((pressure, place) => {
      const slot = (['pressure_static_return_external', 'pressure_static_supply_external'] as const)[place];
      testo.mapProbe('50000001', slot);
      testo.handlerManometerProbe('50000001', inH2O(pressure));
      engine.captureMeasurement(slot, heats);
      return total();
    });
    if (isOff === 'out of reach') keepLast(engine, 'Testo');
    if (isOff) testo.clearMappedValue('50000001');
    expect([...totals, total()]).toEqual([null, 0.5, 0.5]);
    engine.clearMeasurement(end, heats);
    if (!isOff) testo.handlerManometerProbe('50000001', inH2O(0.4));
    const { data, data_heating } = engine;
    // Looked at before another pass runs, then again after one: the old total must be gone at
    // once, and recalculating must not bring it back.
    expect((heats ? data_heating : data).pressure_static_total_external).toBeNull();
    expect(total()).toBeNull();
  });

  it('follows the gas pressure before and after the adjustment', async () => {
    const { testo, engine, globals } = await bench();
    const { data_heating } = engine;
    testo.mapProbe('50000001', 'pressure_manifold');
    const read = (value: number) => testo.handlerManometerProbe('50000001', inH2O(value));
    read(0);
    // Once the earlier pressure is marked as captured, readings go to the value after the
    // adjustment. An earlier pressure of 0 allows no ratio, so no gas input may come of it.
    data_heating.pressure_manifold_before_captured = 1;
    data_heating.gas_input_before = 80_000;
    read(3.5);
    expect([data_heating.pressure_manifold_before, data_heating.pressure_manifold_after]).toEqual(['0.000', '3.500']);
    expect(Number(data_heating.gas_input ?? 0)).toBe(0);
    data_heating.pressure_manifold_before = '4.000';
    // Gas input follows the square root of the pressure ratio: 80,000 × √(1 / 4) = 40,000.
    read(1);
    expect(data_heating.gas_input).toBe(40_000);
    globals.equipmentOf()!.multi_stage_heat_system = true;
    // The thermostat is turned down before the screen.
    read(0.5);
    // With several stages, a drop to 0.5 is not taken over: it would have given about 28,284. The
    // pressure after the adjustment also stays at 1.000, as the end of the test shows.
    expect(data_heating.gas_input).toBe(40_000);
    // From here readings belong to the low fire, so 2 lands there and leaves the high-fire result
    // untouched.
    engine.changeActiveStageOrCell();
    read(2);
    testo.clearMapping('50000001');
    const { pressure_manifold_after, pressure_manifold_low_fire } = data_heating;
    expect([pressure_manifold_after, pressure_manifold_low_fire]).toEqual(['1.000', '2.000']);
  });

  it.each([
    [false, '3.500'],
    [true, null],
  ])(
    'leaves the step of the adjustment without its manometer; held by a test without a project: %s',
    async (isSaved, left) => {
      const { testo, engine } = await bench();
      testo.mapProbe('50000001', 'pressure_manifold');
      testo.handlerManometerProbe('50000001', inH2O(3.5));
      if (isSaved) leaveToTest(engine);
      testo.clearMapping('50000001');
      expect(engine.data_heating.pressure_manifold_before).toBe(left);
      // The 3.500 that outlived its manometer goes as soon as the engine is left to the test, with
      // no further call to the driver.
      leaveToTest(engine);
      expect(engine.data_heating.pressure_manifold_before).toBeNull();
    },
  );
});

describe('first-generation Sporlan sensors', () => {
  // 1.4188948 survives because `withoutNoise` silences only magnitudes below 1.2. A packet of two
  // bytes instead of four gives null, not 0, and so does one with an unusable byte.
  it.each([
    ['31413242', 'low', 115.8230094],
    ['30363636', 'low', 0],
    ['30364134', 'low', 1.4188948],
    ['30303030', 'high', -87.52910166],
    ['3036', 'low', null],
    ['30367a36', 'low', null],
  ] as const)('%s on the %s side is %s psi', async (bytes, side, value) => {
    const { legacy, engine } = await bench();
    const [serial, slot] =
      side === 'low' ? ['SPORLAN-1-LOW', 'pressure_evaporator'] : ['SPORLAN-1-HIGH', 'pressure_condenser'];
    legacy.mapProbe(serial, slot);
    legacy.handlerPressureProbe(serial, packet(bytes), side);
    const found = legacy.probes_active[serial].value;
    if (value === null) expect(found).toBeNull();
    else expect(found).toBeCloseTo(value, 7);
    // These sensors pass on the unrounded number, whereas Testo pressures reach the engine as text
    // such as 118.4.
    expect(engine.data[slot as 'pressure_evaporator']).toBe(found);
  });

  it('feed only their own side', async () => {
    const { legacy, engine, connect } = await bench();
    // A low-side sensor is put in the high-side slot on purpose: it connects and shows its own
    // reading, but the slot stays empty.
    await during(connect(legacy, 'SPORLAN-1-LOW', 'pressure_condenser'));
    await during(connect(legacy, 'SPORLAN-1-SUCTION', 'temperature_suction_line_condenser'));
    await vi.advanceTimersByTimeAsync(3000);
    expect(Number(legacy.probes_active['SPORLAN-1-LOW'].value)).toBeGreaterThan(50);
    expect(engine.data.pressure_condenser ?? null).toBeNull();
    expect(engine.data.temperature_suction_line_condenser).toMatch(/^\d+\.\d$/);
  });
});

describe('a connection', () => {
  it('that is lost clears what the probe fed, and nothing else', async () => {
    const { testo, engine, world, connect } = await bench();
    await during(connect(testo, '10000001', 'pressure_condenser'));
    await during(connect(testo, '10000002', 'pressure_evaporator'));
    await vi.advanceTimersByTimeAsync(3000);
    // The simulated world knows a device by its prefixed id, the driver by the bare serial.
    world.dropLink('TESTO-10000001');
    expect(testo.connected).toMatchObject({ '10000001': false, '10000002': true });
    expect([engine.data.pressure_condenser, engine.source.pressure_condenser]).toEqual([null, null]);
    expect(Number(engine.data.pressure_evaporator)).toBeGreaterThan(50);
    const derived = engine.data.temperature_saturation_evaporator;
    expect(Number(derived)).toBeGreaterThan(20);
    await during(testo.disconnectAll());
    expect(engine.data.pressure_evaporator).toBeNull();
    // Disconnecting runs a calculation without the pressure, so what was derived from it may not
    // linger. The slot itself is kept for the next connection.
    expect(engine.data.temperature_saturation_evaporator).not.toBe(derived);
    expect(testo.getMapping('10000002')).toBe('pressure_evaporator');
  });

  it('is made to each of several probes that are looked for at once', async () => {
    const { testo } = await bench();
    testo.connectAll();
    await vi.advanceTimersByTimeAsync(5000);
    // `connected` gains a key only for a probe that was tried, so nine times true means that no
    // search displaced another.
    expect(Object.values(testo.connected)).toEqual(Array(9).fill(true));
  });

  it('does not outlast the switching off of its family while it is being made', async () => {
    const { testo } = await bench();
    // One probe is caught while connecting and another while being searched for; `disconnectAll`
    // has to end both. Advancing by 0 ms keeps the switching off ahead of slow connections, and
    // the ten seconds afterwards would reveal a late one.
    void testo.connect(testo.probes_active['10000001']);
    testo.scan(testo.probes_active['10000002']).catch(() => undefined);
    await during(testo.disconnectAll(), 0);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(Object.values(testo.connected)).not.toContain(true);
  });

  it('that cannot be made is told after 7 s', async () => {
    const { testo, world } = await bench();
    vi.spyOn(console, 'info').mockImplementation(() => undefined);
    world.refuseConnections('TESTO-10000001', true);
    // `connect` resolves even on failure; it is `scan` that rejects, with the text to show.
    // Catching it here turns that text into a value and handles the rejection before time moves.
    const told = testo.scan(testo.probes_active['10000001']).catch((text: string) => text);
    expect(await during(told, 7000)).toMatch(/^The connection to the device could not be established/);
  });
});

it('a page chooses a probe for a value of its own', async () => {
  const { testo, needs } = await bench();
  const fp = new FPConnect(needs);
  await fp.ready;
  // The packet alone creates the Fieldpiece entry, under a serial that Testo uses too, so each
  // option must remember its family as well as the serial.
  fp.handlerHygrometerProbe(packet('46500048300000010900000000ee020000e20100000104000000'), null);
  const functions = new GlobalFuncs({ testo, fp });
  // Without a matching probe the list is empty and does not even offer Cancel.
  expect(functions.mappingOptions('temperature_entering_dry_bulb', 'Scale')).toEqual([]);
  const options = functions.mappingOptions('temperature_leaving_dry_bulb', 'Hygrometer');
  expect(options.map(({ text }) => text)).toEqual([
    'Testo S/N:30000001',
    'Testo S/N:30000002',
    'Fieldpiece S/N:30000001',
    'Cancel',
  ]);
  options[2].handler();
  // Fieldpiece files the choice under a slot name of its own, while Testo uses the name of the
  // value.
  expect([fp.getMapping('30000001'), fp.probes_active[0].mapping]).toEqual(['hygrometer_blue', 'hygrometer_blue']);
  options[1].handler();
  expect(testo.getMapping('30000002')).toBe('temperature_leaving_dry_bulb');
  expect(functions.mapped_to_serial).toEqual({ temperature_leaving_dry_bulb: '30000002' });
});

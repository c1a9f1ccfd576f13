/*
 * Drives the analyzer driver against a simulated analyzer on a fake clock. `bench` records each
 * command with its time, `connect` moves the clock until the link stands, and `running` goes on
 * until start-up and the first polling cycle are over. The tests then start measurements, wait out
 * the steps of the driver and look at the engine. Faults come from the simulated world or from
 * wrappers around its `write` and `notify`.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createBench } from '../../../../../local/instruments/bench';
import { ua2hex } from '../../digit-text';
import { packet } from '../../instruments.fixture';
import { measureInfoFrame, readFrame } from './command-frames';
import { decodeReading } from './decode-caldrix';

/**
 * The async variant lets promises settle between timers, which the queued frames of the link need.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);
beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 5, 1) }));
afterEach(() => void vi.useRealTimers());

const DEVICE = { id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' };
/**
 * Falls between two cycles: the first one asks for its measure list at 4500 ms, the next one
 * starts at 6000.
 */
const STARTED = 5500;

/** With every command that the analyzer got, and the time of it. */
async function bench() {
  const made = createBench();
  await made.bluetooth.loaded;
  made.simulation.power('Caldrix analyzer');
  const { ble } = made.simulation.world;
  const sent: [number, string][] = [];
  const { write } = ble;
  // Records before it passes on. A test that wraps `write` again sits in front of this one, so
  // what it refuses is not recorded.
  ble.write = (...call) => {
    sent.push([Date.now(), ua2hex(call[3]).join('')]);
    return write(...call);
  };
  const connect = async () => {
    const connecting = made.bluetooth.connect(DEVICE);
    // Time stands still unless it is moved, so awaiting the connection at once could hang. The
    // loop ends only when the link stands.
    while (!made.caldrix.connected) await after(50);
    await connecting;
  };
  return { ...made, sent, connect, world: made.simulation.world };
}

const running = async () => {
  const made = await bench();
  await made.connect();
  await after(STARTED);
  return made;
};

it('frames carry their check sum', () => {
  // Numbers go low byte first: address 1800 is 0x0708 and appears as 0807, 42 registers as 2a. The
  // last two bytes are the check sum.
  expect(ua2hex(readFrame('deviceinfo')).join('')).toBe('00040000080700002a0000000e4c');
  expect(ua2hex(measureInfoFrame(3, 58)).join('')).toBe('0104000032070000020000003aff03ff2511');
});

it('starts up, then asks in cycles of 2.5 s', async () => {
  const { caldrix, sent } = await running();
  const [[start]] = sent;
  // A read is 12 bytes of header and 2 of check sum, so 28 hex digits; its address stands in
  // digits 8 to 11.
  const reads = sent.filter(([, hex]) => hex.startsWith('00040000') && hex.length === 28);
  const blocks = reads.map(([time, hex]) => [time - start, hex.slice(8, 12)]);
  // The measure list is written at 2500, in the gap. The stream, queued at 2000, begins 1500 ms
  // later; a cycle is 500 + 500 + 1500 ms.
  expect(blocks).toEqual([
    [0, '0807'],
    [1000, '3207'],
    [1500, '3407'],
    [2000, 'd007'],
    [3500, '3207'],
    [4000, '3407'],
    [4500, 'b80b'],
  ]);
  // The list frame has 12 + 80 + 2 = 94 bytes: four full pieces of 20 and a last one of 14.
  expect(sent.filter(([, hex]) => hex.length === 40)).toHaveLength(4);
  expect(caldrix.dataReceived.deviceinfo).toMatchObject({
    device_type: 'Caldrix',
    serial_number: 'A0012345',
    software_version: '1.02.03',
    country_code: 'US',
  });
  expect(caldrix.dataReceived.measureiddictionary).toHaveLength(20);
});

describe('each test feeds its own value', () => {
  it.each([
    ['startCombustionTest', 'combustion', { temperature_stack: 347.4, o2: 6.8, co: 24, draft: -0.02 }],
    ['startCOTest', 'co', { co_ambient: 9 }],
    ['startDifferentialTemperatureTest', 'delta_t', { temperature_supply: 126.1, temperature_return: 70 }],
    ['startDraftTest', 'draft', { draft: -0.02 }],
    ['startDifferentialPressureTest', 'pressure_differential', { pressure_static_total_external: 0.498 }],
    ['startPressureTest', 'pressure', { pressure_caz: 871 }],
    ['startManifoldPressureTest', 'pressure_manifold', { pressure_manifold: 3.5, pressure_manifold_before: 3.5 }],
    ['startFuelPressureTest', 'pressure_fuel', { pressure_fuel: 3.5 }],
    ['startInducedDraftPressureTest', 'draft_induced', { draft_induced: 3.5 }],
  ] as const)('%s', async (start, mode, values) => {
    const { caldrix, engine } = await running();
    caldrix[start]();
    // The command leaves after 500 ms and the restarted stream asks at 1500, 2000 and 2500, so one
    // whole cycle fits.
    await after(4000);
    expect(engine.active_heating_mode).toBe(mode);
    expect(engine.data_heating).toMatchObject(values);
    const [key] = Object.keys(values) as (keyof typeof engine.source_heating)[];
    expect(engine.source_heating[key]).toBe('Caldrix');
    caldrix.stopTest();
    await after(4000);
    expect(engine.active_heating_mode).toBeUndefined();
  });
});

it('a combustion test fills the flue of its own stage', async () => {
  const { caldrix, engine } = await running();
  engine.active_heating_stage_or_cell = '_cell_3';
  caldrix.startCombustionTest();
  await after(4000);
  const flue = {
    temperature_stack: 347.4,
    temperature_air: 70.5,
    dew_point: 131.2,
    o2: 6.8,
    co2: 7.9,
    losses_ncv: 7.6,
    efficiency_ncv: 92.4,
    efficiency_gcv: 83.3,
    lambda: 1.48,
    excess_air: 48,
    poison_index: 0.03,
    co: 24,
    coaf: 35,
    co_x_per_o2: 36,
    co_x_per_o2_alt: 37,
    co_0_per_o2_alt: 38,
    co_energy_reference: 39,
    draft: -0.02,
  };
  // Each quantity gets the stage as a suffix, such as `o2_cell_3`; the plain `o2` has to stay
  // empty.
  const ofStage = Object.entries(flue).map(([quantity, value]) => [`${quantity}_cell_3`, value] as const);
  expect(engine.data_heating).toMatchObject(Object.fromEntries(ofStage));
  expect(engine.source_heating).toMatchObject(Object.fromEntries(ofStage.map(([key]) => [key, 'Caldrix'])));
  expect(engine.data_heating.o2 ?? null).toBeNull();
});

it('leaves a captured pressure alone, but not a flue gas', async () => {
  const { caldrix, engine } = await running();
  // Without the captured mark, the fuel pressure would become 3.5.
  Object.assign(engine.data_heating, { pressure_fuel: 7, pressure_fuel_captured: 1, o2: 1, o2_captured: 1 });
  caldrix.startFuelPressureTest();
  await after(4000);
  expect(engine.data_heating.pressure_fuel).toBe(7);
  caldrix.startCombustionTest();
  await after(4000);
  expect(engine.data_heating.o2).toBe(6.8);
});

it('a test that ends on the analyzer itself, between two questions, keeps its values', async () => {
  const { caldrix, engine, world, sent } = await running();
  caldrix.startCombustionTest();
  await after(4000);
  // Stops between the status question and the list question of one cycle. The list is still read
  // after Stop while the engine shows the test; the mode clears with the next `measureinfo`, about
  // 2 s after Stop.
  while (!sent.at(-1)![1].startsWith('000400003407')) await after(10);
  world.instruments.find(({ id }) => id === DEVICE.id)?.keys?.['Stop']();
  await after(1500);
  expect(engine.active_heating_mode).toBe('combustion');
  await after(2500);
  expect(engine.active_heating_mode).toBeUndefined();
  expect(engine.data_heating).toMatchObject({ temperature_stack: 347.4, o2: 6.8, co: 24 });
});

it('a lost piece of the dictionary delays the readings by one cycle', async () => {
  const { caldrix, engine, world, sent, connect } = await bench();
  await connect();
  // Waits for the dictionary question, so that the lost packet belongs to its reply. The stream
  // later finds the dictionary too short, asks again and starts its cycle 500 ms later.
  while (!sent.at(-1)![1].startsWith('00040000d007')) await after(10);
  world.losePackets(DEVICE.id, 1);
  await after(1000);
  expect(caldrix.dataReceived.measureiddictionary).toEqual([]);
  caldrix.startCombustionTest();
  await after(6000);
  expect(engine.data_heating).toMatchObject({ o2: 6.8, co: 24 });
});

it('an analyzer that last had a shorter list gives every reading of the new one', async () => {
  const { caldrix, engine, world, connect } = await bench();
  // A list of two ids, 54 (36) and 56 (38), in four registers.
  const shortList = packet('01040000b80b0000040000003600000038000000ae1e');
  world.instruments.find(({ id }) => id === DEVICE.id)?.onWrite?.('', shortList, () => undefined);
  await after(1000);
  await connect();
  // The dictionary is read at 2000 ms, before the full list is written at 2500. Once a status poll
  // reports 20 values, two entries no longer suffice and the dictionary is read again.
  await after(2200);
  expect(caldrix.dataReceived.measureiddictionary).toHaveLength(2);
  await after(3300);
  caldrix.startCombustionTest();
  await after(6000);
  expect(engine.data_heating).toMatchObject({ temperature_stack: 347.4, o2: 6.8, draft: -0.02 });
});

it('a lost piece costs one measure list and shifts no number of the next', async () => {
  const { caldrix, engine, world, sent, connect } = await bench();
  const { notify } = world.ble;
  let pieces = 0;
  let lost = 0;
  // Has to be in place before connecting, since the link subscribes then. As `pieces` starts at 1,
  // a `lost` of 0 drops nothing.
  world.ble.notify = (id, service, characteristic, onValue, onError) =>
    notify(id, service, characteristic, (piece) => (++pieces === lost ? undefined : onValue(piece)), onError);
  await connect();
  await after(STARTED);
  caldrix.startCombustionTest();
  // Lets the test command go out first. Otherwise the last command would still be the list
  // question of the previous cycle, and the loop would end at once.
  await after(1000);
  while (!sent.at(-1)![1].startsWith('00040000b80b')) await after(10);
  lost = pieces + 3;
  await after(1000);
  expect(pieces).toBeGreaterThan(lost);
  expect(engine.data_heating.o2 ?? null).toBeNull();
  await after(2500);
  expect(engine.data_heating).toMatchObject({ temperature_stack: 347.4, o2: 6.8, co: 24 });
});

describe('a lost link', () => {
  // The moments fall between the start-up reads, around the list write at 2500 ms and within the
  // first cycle.
  it.each([100, 700, 1200, 1700, 2100, 2530, 2600, 3600, 4580, 4700])(
    'after %d ms leaves no timer behind, and the next link works',
    async (when) => {
      const { caldrix, engine, world, sent, connect, simulation, told } = await bench();
      await connect();
      await after(when);
      world.dropLink(DEVICE.id);
      expect(caldrix.connected).toBe(false);
      expect(told).toEqual(['Device Disconnected']);
      simulation.power('Caldrix analyzer', false);
      const count = sent.length;
      // A timer that outlived the link would send something in these 10 s.
      await after(10_000);
      expect(sent).toHaveLength(count);
      simulation.power('Caldrix analyzer');
      await connect();
      caldrix.startCombustionTest();
      await after(9000);
      expect(engine.data_heating).toMatchObject({ o2: 6.8, co: 24 });
    },
  );
});

it('a measure list that was not written is sent again before anything is read by position', async () => {
  const { sent, connect, world, caldrix } = await bench();
  const { write } = world.ble;
  let refused = 0;
  world.ble.write = async (...call) => {
    // The first piece holds the header and two ids, the second five more, so the third begins with
    // id 316, 0x013c.
    const isThirdPiece = ua2hex(call[3]).join('').startsWith('3c010000');
    if (isThirdPiece && refused++ === 0) throw new Error('The write failed');
    return write(...call);
  };
  await connect();
  await after(8000);
  const hexes = sent.map(([, hex]) => hex);
  expect(hexes.filter((hex) => hex.startsWith('01040000b80b'))).toHaveLength(2);
  // Until the list is written whole, cycles leave out the list question.
  expect(hexes.findIndex((hex) => hex.startsWith('00040000b80b'))).toBeGreaterThan(
    hexes.findLastIndex((hex) => hex.startsWith('01040000b80b')),
  );
  expect(caldrix.tempVals).toHaveProperty('co');
});

it('a test command waits until the measure list is through', async () => {
  const { sent, connect, caldrix, world, engine } = await bench();
  const { write } = world.ble;
  // At 80 ms a piece, the list takes 400 ms from 2500 on, and the test command, due at about 2650,
  // falls into it. Sent out of turn, its 36 digits would show among the five lengths.
  world.ble.write = async (...call) => {
    await new Promise((resolve) => setTimeout(resolve, 80));
    return write(...call);
  };
  await connect();
  await after(2150);
  caldrix.startCombustionTest();
  await after(8000);
  const pieces = sent.map(([, hex]) => hex);
  const first = pieces.findIndex((hex) => hex.startsWith('01040000b80b'));
  expect(pieces.slice(first, first + 5).map((hex) => hex.length)).toEqual([40, 40, 40, 40, 28]);
  expect(engine.active_heating_mode).toBe('combustion');
});

it('says after two searches that there is no analyzer', async () => {
  const { caldrix, simulation } = await bench();
  simulation.power('Caldrix analyzer', false);
  // The expectation is attached before time moves, so the rejection after two windows of 7 s does
  // not go unhandled.
  const failed = expect(caldrix.scan(DEVICE)).rejects.toContain('cycling Bluetooth OFF and ON');
  await after(14_100);
  await failed;
  expect(vi.getTimerCount()).toBe(0);
});

it('reads the sample of a running CO test', () => {
  // 997696fe is the mark for no value, low byte first, and decodes to null. Only position 11 holds
  // a number, 00001041, which is 9 as a float.
  const reply = packet(`00040000${'997696fe'.repeat(11)}00001041${'997696fe'.repeat(8)}fa3f`);
  expect(Array.from({ length: 20 }, (_, position) => decodeReading(reply, position)).filter(Number)).toEqual([9]);
});

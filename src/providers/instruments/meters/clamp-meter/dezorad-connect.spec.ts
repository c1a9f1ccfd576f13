/*
 * Runs the clamp meters against a simulated Bluetooth world on a fake clock, from connecting
 * through streaming to losing the link. The bench supplies the app's parts together with told, the
 * list of messages shown to the user. Tests start an operation, advance the clock and only then
 * await the result, since nothing timed happens while the clock stands still. The later groups
 * check what becomes of power readings and of recordings.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createBench } from '../../../../../local/instruments/bench';
import { packet } from '../../instruments.fixture';
import { decode } from './decode-dezorad';

/**
 * The async variant also lets promise callbacks run between timers, which a chain of searching,
 * connecting and streaming depends on.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);
// Must come before a bench is created, so that its waiting times run on the fake clock.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const MODELS = [
  ['iDVM510', 'dezorad', 'active_dezorad_device'],
  ['iDVM550', 'idvm550', 'active_dezorad550_device'],
] as const;

async function connected(model: 'iDVM510' | 'iDVM550') {
  const bench = createBench();
  await bench.bluetooth.loaded;
  const device = { id: model.toUpperCase(), type: `Dezorad ${model}` };
  bench.simulation.power(`${model} clamp meter`);
  // Not awaited yet: awaiting it before the clock advances would hang the test.
  const connecting = bench.bluetooth.connect(device);
  await after(3000);
  await connecting;
  return { ...bench, device, meter: model === 'iDVM510' ? bench.dezorad : bench.dezorad.idvm550 };
}

describe.each(MODELS)('%s', (model, _name, active) => {
  it('streams, says when it is lost, and connects again', async () => {
    const { meter, bluetooth, simulation, device, told } = await connected(model);
    expect(meter).toMatchObject({ status: 'streaming', value: '239.8', units: 'V', mode: 1, ac_dc: 1 });
    // The simulated readings are all alike, so the three statistics agree.
    expect(meter).toMatchObject({ min: '239.8', max: '239.8', average: '239.8' });
    simulation.world.dropLink(device.id);
    // No time passes after the drop: the status changes within the call itself.
    expect(meter.status).toBe('error');
    expect(bluetooth[active].id).toBe('');
    expect(told).toEqual(['Device Disconnected']);
    const again = bluetooth.connect(device);
    await after(3000);
    await again;
    expect(meter.status).toBe('streaming');
  });

  it('is told as lost before its first reading, too', async () => {
    const { bluetooth, simulation, told } = createBench();
    await bluetooth.loaded;
    const device = { id: model.toUpperCase(), type: `Dezorad ${model}` };
    simulation.power(`${model} clamp meter`);
    const connecting = bluetooth.connect(device);
    // Long enough for the link, but meant to end before a reading. The status 'connected' must
    // therefore count as a link too, or the loss would go unannounced.
    await after(700);
    await connecting;
    simulation.world.dropLink(device.id);
    expect([bluetooth[active].id, told]).toEqual(['', ['Device Disconnected']]);
  });

  it('a refused connection leaves no timer that would spoil the next one', async () => {
    const bench = createBench();
    await bench.bluetooth.loaded;
    const device = { id: model.toUpperCase(), type: `Dezorad ${model}` };
    bench.simulation.power(`${model} clamp meter`);
    bench.simulation.world.refuseConnections(device.id, true);
    // The expectation is attached before the clock moves, so the rejection already has a handler
    // when it occurs.
    const refused = expect(bench.bluetooth.connect(device)).rejects.toContain('Try restarting the device');
    await after(2000);
    await refused;
    bench.simulation.world.refuseConnections(device.id, false);
    const again = bench.bluetooth.connect(device);
    // Long enough for a timer left over from the refused attempt to fire and disturb the new link.
    await after(8000);
    await again;
    expect(model === 'iDVM510' ? bench.dezorad.status : bench.dezorad.status550).toBe('streaming');
  });

  it('a meter that connects when nobody waits any more can be connected again', async () => {
    const bench = createBench();
    await bench.bluetooth.loaded;
    const device = { id: model.toUpperCase(), type: `Dezorad ${model}` };
    bench.simulation.power(`${model} clamp meter`);
    const { ble } = bench.simulation.world;
    const { connect } = ble;
    // Delays each connection by 8 s, so the caller gives up first while the call underneath
    // carries on and may still succeed.
    ble.connect = async (...call) => {
      await new Promise((resolve) => setTimeout(resolve, 8000));
      return connect(...call);
    };
    const failed = expect(bench.bluetooth.connect(device)).rejects.toContain('ready to pair');
    await after(10_000);
    await failed;
    // Affects new calls only; the delayed one keeps running. If its link stands by then, connect
    // has to end it first, because a connected meter does not show itself to a search.
    ble.connect = connect;
    const again = bench.bluetooth.connect(device);
    await after(8000);
    await expect(again).resolves.toBe(device);
    expect(bench.bluetooth[active].id).toBe(device.id);
  });
});

// A disconnect on purpose sets the status to 'disconnecting' before the link goes, so its end is
// not announced as a loss and told stays empty.
it('a meter is let go for another app, and nobody is alarmed', async () => {
  const { bluetooth, simulation, device, told } = await connected('iDVM550');
  bluetooth.letGoClampMeters();
  await after(100);
  expect(simulation.world.isConnected(device.id)).toBe(false);
  expect([bluetooth.active_dezorad550_device.id, told]).toEqual(['', []]);
});

it('half a reading does not outlive the link', async () => {
  const { meter, simulation, device, bluetooth, dezorad } = await connected('iDVM550');
  simulation.world.dropLink(device.id);
  // A first part kept from the old link would be joined to a part from the new one and give a
  // false reading.
  expect(dezorad.idvm550.partial_value).toBeUndefined();
  const again = bluetooth.connect(device);
  await after(3000);
  await again;
  expect(meter.value).toBe('239.8');
});

describe('power', () => {
  const SUBS = {
    sub1: { value: 240, mode: 1, units: 'V' } as const,
    sub2: { value: 10, mode: 2, units: 'A' } as const,
  };
  // Feeds a reading straight into the iDVM550 without any link. A decoded voltage serves as the
  // template; mode, value and the two readings beside it are then replaced.
  const watts = (base_value: number | 'OL', subs: object = SUBS) => {
    const bench = createBench();
    // In this mode no pass follows that would compute the power anew.
    bench.engine.mode = 'Gas Furnace';
    Object.assign(bench.engine.data, { power_ahu_captured: 1 });
    const reading = decode(packet('00010281002398'))!;
    bench.dezorad.idvm550.saveData({ ...reading, mode: 9, base_value, ...subs });
    return bench;
  };

  // The factor is the power over volts times amperes: 1200 / (240 × 10) = 0.50. 2568 W would give
  // 1.07 and is held at 1.00, and a negative power counts by its size.
  it.each([
    [1200, '0.50'],
    [2568, '1.00'],
    [-1200, '0.50'],
  ])('%d W at 240 V and 10 A', (power, factor) => {
    const { engine, dezorad } = watts(power);
    expect(dezorad.power_factor).toBe(factor);
    expect(engine.data).toMatchObject({ power_condenser: Math.abs(power), voltage_l1: '240.0', power_factor: factor });
    expect(engine.source.power_condenser).toBe('iDVM550');
  });

  it('beyond the range reaches no calculation', () => {
    const { engine } = watts('OL');
    // Accepts a missing field as well as one set to null.
    expect(engine.data.power_condenser ?? null).toBeNull();
    // The power itself is a plain number here, but one overloaded reading beside it is enough to
    // turn the whole display to OL.
    const overloaded = watts(1200, { ...SUBS, sub2: { value: 'eeee', mode: 2, units: 'A' } });
    expect(overloaded.dezorad).toMatchObject({ value550: 'OL', units550: '' });
    expect(overloaded.engine.data.power_condenser ?? null).toBeNull();
  });
});

it('a recording becomes a test of the active project', async () => {
  const { dezorad, globals, told } = await connected('iDVM510');
  dezorad.startRecording();
  await after(3000);
  await dezorad.saveRecording();
  const test = globals.projects[globals.activeProject!].tests!.at(-1)!;
  // Identity, not equality: the project and the test list hold the same object.
  expect(globals.testList.at(-1)).toBe(test);
  expect(test).toMatchObject({ type: 'Electrical', testInfo: { min: '239.8', total_time: 3000 } });
  expect(told).toContain('Recording Saved');
});

it('a recording that no project can take is not told to be saved', async () => {
  const { dezorad, globals, told } = await connected('iDVM510');
  dezorad.startRecording();
  // The project disappears after the recording has started, so only saving can notice it.
  // Comparing the whole list of messages also rules out a 'Recording Saved' beside the failure.
  globals.activeProject = undefined;
  await dezorad.saveRecording();
  expect(told).toEqual(['Recording Not Saved']);
});

import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AirConditioner } from '../../../../local/instruments/air-conditioner';
import type { Instrument } from '../../../../local/instruments/bluetooth-world';
import { fieldpieceKit, fieldpieceManifoldOn } from '../../../../local/instruments/fieldpiece';
import { sporlanProKit } from '../../../../local/instruments/sporlan-pro';
import { ueiKit } from '../../../../local/instruments/uei';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { connectionForTests, scanned } from '../../../../local/instruments/connection.fixture';

const system = new AirConditioner();
/**
 * The asynchronous variant also lets promises settle between timers, which the scans need to get
 * from one step to the next.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Puts instruments within reach and switches them on. */
function place({ world }: ReturnType<typeof connectionForTests>, ...instruments: Instrument[]): void {
  world.add(...instruments);
  for (const { id } of instruments) world.power(id, true);
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a scan', () => {
  it.each(['android', 'ios'] as const)('finds every kind once, packets as %s hands them over', async (shape) => {
    const bench = connectionForTests();
    bench.world.shape = shape;
    place(
      bench,
      ...fieldpieceKit(system),
      ...ueiKit(system),
      ...sporlanProKit(system),
      { id: 'a', name: 'T549i SN:12345678', uuids: ['fff0'] },
      { id: 'b', name: 'my meter', uuids: ['ffb0'] },
      { id: 'c', name: 'VOLT-100', uuids: ['ffb0'] },
      { id: 'd', uuids: ['7c8208b2-94de-11e5-8994-feff819cdc9f'] },
      { id: 'e', name: 'MRU 4', uuids: [] },
      { id: 'f', uuids: ['3c24a00d-8bf2-4792-bbba-6871185f02a5'] },
      { id: 'g', name: 'Temp Sensor', uuids: [] },
    );
    // The hub is added to the serial side of the world, apart from the instruments above that
    // place() switches on.
    bench.world.serial.add({ id: 'h', address: 'h', name: 'hub Vn 12', onText: () => undefined });
    // Has to be set before the scan starts, because a scan ends at its next step once its page is
    // left.
    bench.bluetooth.onScanPage = true;
    // Sorting removes the order of discovery but no duplicates: a kit listed once per probe would
    // fail here, while two separate Caldrix devices rightly give two entries.
    const names = (await scanned(bench.bluetooth.scan())).map(({ name }) => name).sort();
    expect(names).toEqual(
      [
        'Fieldpiece Job LinkⓇ Probes',
        'UEi HUB',
        'Parker Sporlan Pro/R Probes',
        'Testo 549i',
        'my meter',
        'Caldrix',
        'Caldrix',
        'TEC DG-1000',
        'Temp Sensor',
        'hub Vn 12',
      ].sort(),
    );
  });

  // The second scan starts at 5 s, and the probe appears 6 s later. A timer left over from the
  // first scan that stopped the radio in between would leave the second one with nothing.
  it('is not cut off by an older one', async () => {
    const bench = connectionForTests();
    bench.bluetooth.onScanPage = true;
    const old = bench.bluetooth.scan();
    await after(5000);
    const recent = bench.bluetooth.scanForTesto();
    // No time is advanced here, so the older scan must end because the newer one began, not
    // because its own time is up.
    await old;
    await after(6000);
    place(bench, { id: 'a', name: 'T115i SN:1', uuids: ['fff0'] });
    await after(3000);
    expect((await recent).map(({ id }) => id)).toEqual(['a']);
  });

  // The page is left after 1 s and the scan must be over 3 s later. The manifold is put in place
  // after that, so a packet from it can only have come through the continuous scan.
  it('ends at its next step when its page is left, and the probes are heard again', async () => {
    const bench = connectionForTests();
    bench.drivers.fp.status = 'streaming';
    bench.bluetooth.universalScan();
    bench.bluetooth.onScanPage = true;
    const scan = bench.bluetooth.scan();
    await after(1000);
    bench.bluetooth.onScanPage = false;
    await after(3000);
    await scan;
    place(bench, fieldpieceManifoldOn(system));
    await after(1000);
    expect(bench.drivers.fp.calls).toContain('manifold,46 50,-55');
  });

  // After 1.9 s the manifold, though in reach, must not have been heard, as the step has the radio
  // to itself. At 3 s the step is over, has found the Testo probe, and the manifold is heard as
  // well.
  it('of one step ends in time, and the probes are heard again', async () => {
    const bench = connectionForTests();
    bench.drivers.fp.status = 'streaming';
    bench.bluetooth.universalScan();
    place(bench, { id: 'a', name: 'T115i SN:1', uuids: ['fff0'] }, fieldpieceManifoldOn(system));
    const step = bench.bluetooth.bluetooth_low_energy_scan('fff0');
    await after(1900);
    expect(bench.drivers.fp.calls).toEqual([]);
    await after(1100);
    await step;
    expect(bench.bluetooth.devices_found_in_scan.map(({ id }) => id)).toEqual(['a']);
    expect(bench.drivers.fp.calls).toContain('manifold,46 50,-55');
  });

  it('lets go, at its end, of the nameless devices that it still connects', async () => {
    const bench = connectionForTests();
    place(bench, { id: 'a', uuids: [] });
    // This connection never settles. The disconnect must therefore come from the end of the scan
    // and cannot wait for the attempt to finish.
    vi.spyOn(bench.world.ble, 'connect').mockReturnValue(new Promise(() => undefined));
    const leave = vi.spyOn(bench.world.ble, 'disconnect');
    bench.bluetooth.onScanPage = true;
    await scanned(bench.bluetooth.scanForCaldrix());
    expect(leave).toHaveBeenCalledWith('a');
  });

  // With Bluetooth off a scan resolves with an empty list and tells the user once; it does not
  // reject.
  it('says that Bluetooth is off', async () => {
    const bench = connectionForTests();
    bench.world.enabled = false;
    expect(await bench.bluetooth.scanForTesto()).toEqual([]);
    expect(bench.told).toEqual(['Bluetooth Not Enabled']);
  });
});

describe('the toolbox', () => {
  it('keeps both tools of two quick taps, and a tool once', async () => {
    const { bluetooth, store } = connectionForTests();
    // What is stored is no array. Saving has to cope with that and leave a proper list behind.
    await store.set('devices', 'no list');
    bluetooth.deviceFound({ id: 'a', name: 'T115i SN:1' }, 'fff0');
    bluetooth.deviceFound({ id: 'b' }, 'ffb0');
    const [a, b] = bluetooth.devices_found_in_scan;
    // All three saves start before any has finished. If each read the stored list and wrote it
    // back on its own, the last would erase the others' tools; saving the first tool again must
    // not add a second entry.
    await Promise.all([bluetooth.saveDevice(a), bluetooth.saveDevice(b), bluetooth.saveDevice(a)]);
    expect((await store.get<{ id: string }[]>('devices'))?.map(({ id }) => id)).toEqual(['a', 'b']);
    expect(bluetooth.devices_found_in_scan).toEqual([]);
  });

  it('folds the probes that connect, once their stored corrections are in place', async () => {
    const store = new MemoryStore();
    // The serial carries the prefix 'SN:', which is gone from the keys of probes_active:
    // 'SN:12345678' becomes '12345678'.
    const testo = (id: string, name: string) => ({ id, type: 'Testo Smart Probes', model: '549i', serial: name });
    await store.set('devices', [
      { id: 'm', type: 'DG-1000' },
      testo('a', 'SN:12345678'),
      { id: 's', type: 'Low Pressure Sensor', name: 'Low Pressure Sensor' },
      testo('b', 'SN:__proto__'),
      { id: 'c', type: 'Testo Smart Probes', name: 'Testo V' },
    ]);
    const { bluetooth, drivers } = connectionForTests({ store });
    // Called before the stored data has been loaded, this must not create probes yet, since they
    // would lack their corrections.
    bluetooth.consolidateTesto();
    expect(Object.keys(drivers.testo.probes_active)).toEqual([]);
    await bluetooth.loaded;
    // Five stored entries become three: the Testo probes share one entry at the place of the
    // first, and the low pressure sensor appears under its family's name.
    expect(bluetooth.devices_list.map(({ name, type }) => name ?? type)).toEqual([
      'DG-1000',
      'Testo Smart Probes',
      'Parker Sporlan (Gen 1)',
    ]);
    // '__proto__' must be a key like any other. Assigned on an ordinary object it would set the
    // prototype and be absent from the keys. The probe stored without a serial adds no key.
    expect(Object.keys(drivers.testo.probes_active)).toEqual(['12345678', '__proto__']);
    expect(drivers.testo.probes_active['12345678']).toMatchObject({ unit: 'psig', zero: 1.5, mapping: 'a slot' });
    // Folding again must keep the probe's present value instead of building the probe anew.
    drivers.testo.probes_active['12345678'].value = '118.4';
    bluetooth.consolidateTesto();
    expect(drivers.testo.probes_active['12345678'].value).toBe('118.4');
  });

  it('writes a new name to the meter byte by byte', async () => {
    const written: number[][] = [];
    const bench = connectionForTests();
    place(bench, { id: 'a', uuids: [], onWrite: (_, value) => void written.push([...value]) });
    const meter = { id: 'a', type: 'Dezorad iDVM510', name: 'old' };
    await bench.bluetooth.saveDevice(meter);
    // The meter has to be linked before a name can be written; the 200 ms give the simulated
    // connection time to come about.
    const link = bench.world.ble.connect('a', () => undefined);
    await after(200);
    await link;
    // Refused are an empty name, one of 21 characters and one whose character does not fit in a
    // byte (ж is 0x436).
    for (const name of ['', 'x'.repeat(21), 'ж']) await bench.bluetooth.RenameDevice(meter, name);
    expect(bench.told).toEqual(['Invalid Name', 'Invalid Name', 'Invalid Name']);
    await bench.bluetooth.RenameDevice(meter, 'Né');
    await after(100);
    // One byte per character: é goes out as 0xe9, where UTF-8 would have sent two bytes.
    expect(written).toEqual([[0x4e, 0xe9]]);
    expect(await bench.store.get('devices')).toMatchObject([{ name: 'Né' }]);
  });
});

describe('the continuous scan', () => {
  it.each(['android', 'ios'] as const)('hands packets to the right handler, as %s gives them', async (shape) => {
    const bench = connectionForTests();
    const { fp, uei, sporlan_pro } = bench.drivers;
    bench.world.shape = shape;
    place(bench, ...fieldpieceKit(system), ...ueiKit(system).slice(0, 1), ...sporlanProKit(system).slice(0, 3));
    fp.status = uei.status = sporlan_pro.status = 'streaming';
    bench.bluetooth.universalScan();
    await after(1000);
    // Packet records contain commas and 'runCalcs' does not, so this keeps the packets. They are
    // sorted because the order of arrival does not matter.
    const handled = (calls: string[]) => calls.filter((call) => call.includes(',')).sort();
    expect(handled(fp.calls)).toEqual(
      ['temperature', 'temperature', 'pressure', 'pressure', 'hygrometer', 'hygrometer']
        .map((kind) => `${kind},46 50,-55`)
        .sort(),
    );
    // A single UEi instrument was placed, and its packet goes to both the pressure and the
    // temperature handler.
    expect(handled(uei.calls)).toEqual(['pressure,ff 2,-55', 'temperature,ff 2,-55']);
    expect(handled(sporlan_pro.calls)).toEqual([
      'pressure,48 2,A00001,-55,high',
      'pressure,48 2,A00002,-55,low',
      'temperature,48 2,A00003,-55',
    ]);
    // Ten probes within the same second make one calculation pass, whichever family was first.
    const passes = [fp, uei, sporlan_pro].flatMap(({ calls }) => calls.filter((call) => call === 'runCalcs'));
    expect(passes).toHaveLength(1);
  });

  // The status is cleared at 45 s and set again at 60 s without a new universalScan. The manifold
  // stays unheard, which shows that the scan has stopped for good and does not merely skip its
  // work.
  it('ends when no family streams', async () => {
    const bench = connectionForTests();
    const { fp } = bench.drivers;
    fp.status = 'streaming';
    bench.bluetooth.universalScan();
    await after(45_000);
    fp.status = null;
    place(bench, fieldpieceManifoldOn(system));
    await after(15_000);
    fp.status = 'streaming';
    await after(5000);
    expect(fp.calls).toEqual([]);
  });

  it('raises no alert for the time that the app was in the background', async () => {
    const bench = connectionForTests();
    const { fp } = bench.drivers;
    place(bench, fieldpieceManifoldOn(system));
    fp.status = 'streaming';
    bench.bluetooth.universalScan();
    await after(2000);
    // The app is paused at 4 s at the latest heard packet's side of things, before the manifold
    // goes off; the five minutes of silence that follow must not count as lost probes on return.
    bench.paused.next();
    await after(2000);
    bench.world.power('FP-MANIFOLD', false);
    await after(300_000);
    expect(bench.globalVars.isInBackground).toBe(true);
    bench.resumed.next();
    expect(fp.calls).not.toContain('Check Probes');
  });

  it('is not held up by a sensor that is switched off', async () => {
    const bench = connectionForTests();
    const { sporlan_legacy, testo } = bench.drivers;
    await bench.bluetooth.loaded;
    for (const [id, type] of [
      ['off', 'Temp Sensor'],
      ['on', 'Temp Sensor'],
      ['t', 'Testo Smart Probes'],
    ])
      await bench.bluetooth.saveDevice({ id, type, serial: 'SN:12345678' });
    // Attempts of this driver do not settle from here on. The Testo probe must get its turns all
    // the same.
    sporlan_legacy.settles = false;
    sporlan_legacy.status = testo.status = 'streaming';
    place(bench, { id: 'on', name: 'Temp Sensor', uuids: [] }, { id: 't', name: 'T115i SN:12345678', uuids: ['fff0'] });
    bench.bluetooth.universalScan();
    await after(12_000);
    // The sensor 'off' is in the toolbox but not in reach, so no attempt is made for it, and 'on'
    // is tried once although its attempt stays open.
    expect(sporlan_legacy.tried).toEqual(['on']);
    // One attempt in 5 s, however often the probe advertises.
    expect(testo.tried).toEqual(['12345678', '12345678', '12345678']);
  });
});

describe('connecting a tool', () => {
  // Borrows the drivers of a throwaway bench and replaces the manometer's by mocks, so that a test
  // can decide how connecting and disconnecting end and can report a lost link through the
  // subject.
  const meterDriver = () => {
    const drivers = connectionForTests().drivers;
    const connect = vi.fn(async () => undefined as unknown);
    const lost = new Subject<unknown>();
    const tec = { scan: connect, disconnect: vi.fn(async () => undefined as unknown), disconnect_observable: lost };
    return { drivers: { ...drivers, tec }, tec };
  };

  it('interrupts the probes only for as long as it takes', async () => {
    const { drivers, tec } = meterDriver();
    const bench = connectionForTests({ drivers });
    place(bench, fieldpieceManifoldOn(system));
    drivers.fp.status = 'streaming';
    bench.bluetooth.universalScan();
    await after(2000);
    const heard = drivers.fp.calls.length;
    tec.scan.mockImplementation(() => new Promise((_, reject) => setTimeout(() => reject('Not found'), 19_500)));
    // The expectation is attached before time moves on. Otherwise the promise would reject with
    // nobody listening, which the test runner reports as an error.
    const failing = expect(bench.bluetooth.connect({ id: 'm', type: 'DG-1000' })).rejects.toBe('Not found');
    await after(19_500);
    await failing;
    expect(bench.bluetooth.active_dg1000_device).toEqual({ id: '' });
    // No packet is handled during the 19.5 s of the attempt. The probes must be heard again within
    // 2 s of its failure, and the gap must not raise 'Check Probes'.
    expect(drivers.fp.calls).toHaveLength(heard);
    await after(2000);
    expect(drivers.fp.calls.length).toBeGreaterThan(heard);
    expect(drivers.fp.calls).not.toContain('Check Probes');
  });

  it('bears two calls for one tool', async () => {
    const { drivers, tec } = meterDriver();
    const { bluetooth } = connectionForTests({ drivers });
    const device = { id: 'm', type: 'DG-1000' };
    // Both callers get the same device from one attempt, so the driver is asked once.
    expect(await Promise.all([bluetooth.connect(device), bluetooth.connect(device)])).toEqual([device, device]);
    expect(tec.scan).toHaveBeenCalledTimes(1);
  });

  it('lets go of a hub whatever model it reports', async () => {
    const { bluetooth, drivers, store } = connectionForTests();
    const hub = { id: 'h', address: 'h', type: 'Velnor' };
    await bluetooth.saveDevice(hub);
    await bluetooth.connect(hub);
    // The model is put in place before the event is sent, because the event itself carries nothing
    // and the manager has to read the driver's deviceInfo.
    Object.assign(drivers.velnor.deviceInfo, { model: 'Velnor Model 420M' });
    drivers.velnor.device_info_observable.next(undefined as never);
    const [saved] = bluetooth.devices_saved_to_storage;
    expect(saved.type).toBe('Velnor Model 420M');
    const kept = { type: 'Velnor Model 420M', device_info: { model: 'Velnor Model 420M' } };
    // The entry in memory changes at once, but the store is written asynchronously and has to be
    // waited for.
    await vi.waitFor(async () => expect(await store.get('devices')).toMatchObject([kept]));
    // The tool now has the reported model as its type, not 'Velnor' as when it was connected. Both
    // must lead to the same active slot, or the hub could not be released.
    await bluetooth.disconnect(saved);
    expect(bluetooth.active_velnor_device.id).toBe('');
    await bluetooth.connect(saved);
    expect(bluetooth.active_velnor_device.id).toBe('h');
  });

  it('no longer counts a lost manometer as connected', async () => {
    const { drivers, tec } = meterDriver();
    const { bluetooth } = connectionForTests({ drivers });
    await bluetooth.connect({ id: 'm', type: 'DG-1000' });
    tec.disconnect_observable.next(undefined);
    expect(bluetooth.active_dg1000_device).toEqual({ id: '' });
  });

  it('keeps a tool active whose disconnection failed', async () => {
    const { drivers, tec } = meterDriver();
    const { bluetooth } = connectionForTests({ drivers });
    const device = { id: 'm', type: 'DG-1000' };
    expect(await bluetooth.connect(device)).toBe(device);
    // Fails once. The tool must stay in its slot after that, so that the second call still has
    // something to disconnect.
    tec.disconnect.mockRejectedValueOnce('busy');
    await expect(bluetooth.disconnect(device)).rejects.toBe('busy');
    expect(bluetooth.active_dg1000_device).toBe(device);
    await bluetooth.disconnect(device);
    expect(bluetooth.active_dg1000_device.id).toBe('');
  });
});

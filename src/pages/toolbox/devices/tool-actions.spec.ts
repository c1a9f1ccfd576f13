/*
 * Drives ToolActions and toolInformation against a connection from the test fixture, with an
 * in-memory store in place of the device's. The toolbox helper wires them together and records
 * what the user would be told and how many overlays are open. Tests then read the results from
 * three places: the rows in devices_list, the state of the drivers and the list under 'devices' in
 * the store. Handing one store to several toolboxes in turn plays an app restart.
 */
import { expect, it, vi } from 'vitest';
import { connectionForTests } from '../../../../local/instruments/connection.fixture';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { ProbeStatus } from '../../../providers/instruments/connection/driver';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { ToolActions } from './tool-actions';
import { toolInformation } from './tool-information';

/**
 * The id doubles as the name, so that a test can find the row in devices_list by it.
 */
const meter = (id: string): SavedDevice => ({ id, name: id, type: 'Dezorad iDVM510', model: 'iDVM510' });
/**
 * Has no name of its own: such probes are found through the folded row 'Testo Smart Probes'.
 */
const testo = (id: string): SavedDevice => ({ id, type: 'Testo Smart Probes', model: '549i', serial: `SN:${id}` });
const sensor = (id: string): SavedDevice => ({ id, type: 'Temp Sensor' });
const FIELDPIECE: SavedDevice = { id: 'fp', type: 'Fieldpiece Job Link Probes' };

/**
 * Leaving out `saved` keeps what was loaded from the store, which the restart test relies on; an
 * empty array would replace it.
 */
async function toolbox(saved?: SavedDevice[], isOn = true, store = new MemoryStore()) {
  const connection = connectionForTests({ store });
  const { bluetooth } = connection;
  // Loading must be over before the saved tools are replaced, or the two could overwrite each
  // other.
  await bluetooth.loaded;
  if (saved) bluetooth.devices_saved_to_storage = saved;
  // The saved list was set directly, so the rows shown in devices_list have to be brought in line
  // with it.
  bluetooth.consolidateTesto();
  const told: string[] = [];
  let overlays = 0;
  const actions = new ToolActions({
    bluetooth,
    isBluetoothOn: async () => isOn,
    dialogs: {
      tell: async (title, text) => void told.push(`${title}: ${text}`),
      ask: async () => null,
      choose: async () => null,
      askText: async () => null,
      busy: () => {
        overlays++;
        // Closing counts down, so zero at the end means that as many overlays were closed as
        // opened.
        return { say: () => undefined, close: async () => void overlays-- };
      },
      brief: async () => undefined,
    },
  });
  // The count is handed out through a function, since a plain number would stay at its value from
  // this moment.
  return { ...connection, store, actions, told, overlays: () => overlays };
}

it('keeps the first success when a tool is tapped twice', async () => {
  const { bluetooth, actions } = await toolbox();
  // Fills the slot as a real connection would, for isEngaged to find the id there. The assignment
  // also yields the row, which is truthy and so makes connect answer true.
  const connect = vi
    .spyOn(bluetooth, 'connect')
    .mockImplementation(async (row) => (bluetooth.active_dezorad_device = row));
  // The two rows are different objects with the same id. The second call is still turned away,
  // because the guard holds the slot name 'active_dezorad_device' and not the row.
  expect(await Promise.all([actions.connect(meter('a')), actions.connect(meter('a'))])).toEqual([true, false]);
  expect(connect).toHaveBeenCalledOnce();
  expect(bluetooth.isEngaged(meter('a'))).toBe(true);
});

it('connects one tool of a kind at a time, and says so', async () => {
  const { bluetooth, actions, told } = await toolbox();
  // With the slot taken by 'a', the same id gets the first message and 'b' the second; neither
  // attempt goes on to open a connection.
  bluetooth.active_dezorad_device = meter('a');
  await actions.connect(meter('a'));
  await actions.connect(meter('b'));
  expect(told).toEqual([
    'Device Connected: You are already connected to this device.',
    'Device Connected: Another iDVM510 is already connected. You can only be connected to one at a time.',
  ]);
  expect(bluetooth.active_dezorad_device.id).toBe('a');
});

it.each([
  ['Out of range', ['Connection Failed: Out of range']],
  [undefined, []],
])('closes the overlay when a connection fails with %s', async (reason, says) => {
  // A rejection need not be an Error: the string is shown as it is, while undefined closes the
  // overlay without a message.
  const { bluetooth, actions, told, overlays } = await toolbox();
  vi.spyOn(bluetooth, 'connect').mockRejectedValue(reason);
  expect(await actions.connect(meter('a'))).toBe(false);
  expect(told).toEqual(says);
  expect(overlays()).toBe(0);
});

it('switches a family on and off, but not without Bluetooth', async () => {
  // With Bluetooth off, connect returns before it touches the family's driver, and the alert is
  // raised by bluetooth itself, so nothing lands in `told`.
  const off = await toolbox([FIELDPIECE], false);
  await off.actions.connect(FIELDPIECE);
  expect(off.told).toEqual([]);
  expect(off.bluetooth.isEngaged(FIELDPIECE)).toBe(false);

  const { bluetooth, actions, drivers } = await toolbox([FIELDPIECE]);
  await actions.connect(FIELDPIECE);
  expect([bluetooth.isEngaged(FIELDPIECE), bluetooth.active_fieldpiece]).toEqual([true, true]);
  await actions.deactivate(FIELDPIECE);
  expect([bluetooth.isEngaged(FIELDPIECE), bluetooth.active_fieldpiece]).toEqual([false, false]);
  expect(drivers.fp.calls).toContain('disconnect');
  // Switching the family on started the continuous scan; its timer must not outlive the test.
  clearTimeout(bluetooth.universalScanTimeout);
});

it.each([
  ['Testo Smart Probes', ['fp', 's1', 'm', 's2']],
  ['Parker Sporlan (Gen 1)', ['t1', 'fp', 't2', 'm', 't3']],
  ['m', ['t1', 'fp', 's1', 't2', 's2', 't3']],
])('deletes all that the row %s stands for and nothing else', async (name, left) => {
  // The kinds are interleaved, so that deleting a folded row has to pick its tools from between
  // the others: without t1, t2 and t3, what remains is fp, s1, m, s2 in their old order.
  const saved = [testo('t1'), FIELDPIECE, sensor('s1'), testo('t2'), meter('m'), sensor('s2'), testo('t3')];
  const { bluetooth, actions, store } = await toolbox(saved);
  const row = bluetooth.devices_list.find((entry) => entry.name === name);
  await actions.delete(row!);
  // Read back from the store and not from memory, which also proves that the deletion was written.
  expect((await store.get<SavedDevice[]>('devices'))?.map(({ id }) => id)).toEqual(left);
  expect(bluetooth.devices_list).not.toContain(row);
});

it('forgets the probes of a family that it takes out', async () => {
  const { bluetooth, actions, drivers } = await toolbox([FIELDPIECE, meter('m')]);
  // The array is emptied in place on deletion, so the driver and whoever else holds it see the
  // same empty list.
  drivers.fp.probes_active.push({ serial: '10000001' } as ProbeStatus);
  await actions.delete(bluetooth.devices_list.find(({ name }) => name === 'm')!);
  expect(drivers.fp.probes_active).toHaveLength(1);
  // The meter is gone by now, which leaves the Fieldpiece row as the first one.
  await actions.delete(bluetooth.devices_list[0]);
  expect(drivers.fp.probes_active).toEqual([]);
});

/** By what a scan looks for and the name that it finds: name, type, model and picture in the toolbox. */
const FINDS = [
  ['fieldpiece', '', 'Fieldpiece Job LinkⓇ Probes', 'Fieldpiece Job Link Probes', 'Bluetooth Tool Kit', 'fp.png'],
  ['uei', '', 'UEi HUB', 'UEi HUB', 'Bluetooth Tool Kit', 'uei-hub.png'],
  [
    'sporlan_pro',
    'SMART_A1',
    'Parker Sporlan Pro/R Probes',
    'SMART Pro/R Service Tools',
    'SMART Pro/R Service Tools',
    'sporlan_pro_logo.png',
  ],
  ['sporlan_legacy', 'Temp Sensor', 'Temp Sensor', 'Temp Sensor', 'SMART Service Tool Kit', 'sporlan_legacy_logo.png'],
  ['fff0', 'T115i SN:12345678', 'Testo 115i', 'Testo Smart Probes', '115i', 'testo_logo.png'],
  ['1000eee0-0a12-8b1d-4acc-e552a12edf15', '', 'Dezorad iDVM510', 'Dezorad iDVM510', 'iDVM510', 'idvm-510.png'],
  ['ffb0', 'Van 2', 'Van 2', 'Dezorad iDVM550', 'iDVM550', 'idvm-550.png'],
  ['7c8208b2-94de-11e5-8994-feff819cdc9f', 'MRU 4', 'Caldrix', 'Caldrix Combustion Analyzer', 'Caldrix', 'caldrix.png'],
  ['3c24a00d-8bf2-4792-bbba-6871185f02a5', '', 'TEC DG-1000', 'DG-1000', 'DG-1000', 'dg-1000.png'],
  ['velnor', 'Vn 12', 'Vn 12', 'Velnor', 'Velnor', 'velnor_logo.png'],
] as const;

it('is after a restart as the user has left it, with a tool of each kind', async () => {
  const first = await toolbox();
  // The first column serves both as the id of the find and as what the scan looked for.
  for (const [kind, name] of FINDS) first.bluetooth.deviceFound({ id: kind, name }, kind);
  // Loops over a copy, so that saving may change the list of finds without upsetting the loop.
  for (const find of first.bluetooth.devices_found_in_scan.slice()) await first.bluetooth.saveDevice(find);
  const expected = FINDS.map(([id, , name, type, model, src]) => ({ id, name, type, model, src: `assets/img/${src}` }));
  // Nothing is passed as saved, so the tools checked below can only come from the store that the
  // first toolbox wrote.
  const second = await toolbox(undefined, true, first.store);
  expect(second.bluetooth.devices_saved_to_storage).toMatchObject(expected);

  // Lets Bluetooth writes and reads succeed without an instrument; a read gives no bytes.
  Object.assign(second.world.ble, { write: async () => undefined, read: async () => new Uint8Array() });
  // Looks the row up afresh at each call, since renaming and deleting may rebuild the list.
  const row = (name: string) => second.bluetooth.devices_list.find((entry) => entry.name === name)!;
  await second.bluetooth.RenameDevice(row('Dezorad iDVM510'), 'Van 1');
  await second.actions.delete(row('UEi HUB'));
  const third = await toolbox(undefined, true, first.store);
  // Ten tools were saved and the hub was deleted, which leaves nine rows. The Temp Sensor and the
  // Testo 115i appear under the names of their folded rows.
  expect(third.bluetooth.devices_list.map(({ name }) => name)).toEqual([
    'Fieldpiece Job LinkⓇ Probes',
    'Parker Sporlan Pro/R Probes',
    'Parker Sporlan (Gen 1)',
    'Testo Smart Probes',
    'Van 1',
    'Van 2',
    'Caldrix',
    'TEC DG-1000',
    'Vn 12',
  ]);
});

it('takes in a tool that connected without being saved, once', async () => {
  const { bluetooth, actions, store } = await toolbox();
  // The announced name decides the type; without a match it would become an iDVM510. The second
  // round stops at isSaved, hence one entry.
  for (const name of ['iDVM550 7', 'iDVM550 7']) await actions.deviceAdded({ id: 'x', name });
  expect(await store.get('devices')).toEqual([expect.objectContaining({ id: 'x', type: 'Dezorad iDVM550' })]);
  expect(bluetooth.devices_list).toHaveLength(1);
});

it('describes the first of several families that are on', async () => {
  const { bluetooth, drivers } = await toolbox();
  // Families are switched on from the last described to the first and stay on, so each new one
  // must displace the title before it. The row passed in is the same throughout and has no say.
  const described = (['testo', 'sporlan_legacy', 'sporlan_pro', 'uei', 'fp'] as const).map((driver) => {
    drivers[driver].status = 'streaming';
    return toolInformation(bluetooth, FIELDPIECE)?.title;
  });
  expect(described).toEqual([
    'Testo Smart Probes',
    'SMART Service Tool Kit',
    'SMART Pro/R Service Tools',
    'UEi HUB',
    'Fieldpiece Job LinkⓇ Probes',
  ]);
});

it('describes the hub by what it reported, and the first engaged tool before all others', async () => {
  const { bluetooth } = await toolbox();
  expect(toolInformation(bluetooth, FIELDPIECE)).toBeNull();
  // The serial number contains markup to show that reported values are escaped before they enter
  // the text.
  const hub = { id: 'h', type: 'Velnor', device_info: { model: 'Tarnic Model 410C', serial_number: '<b>7</b>' } };
  bluetooth.active_velnor_device = hub;
  const { title, text } = toolInformation(bluetooth, hub)!;
  expect(title).toBe('Tarnic Model 410C');
  expect(text).toContain('Tarnic 410C Mapping:');
  expect(text).not.toContain('Velnor 410M Mapping:');
  expect(text).toContain('<dt>Serial Number:</dt><dd>&lt;b&gt;7&lt;/b&gt;</dd>');
  // Without a reported model both mappings are listed, 410C first. `[^]*` also matches the line
  // breaks between them.
  expect(toolInformation(bluetooth, { id: 'h', type: 'Velnor' })?.text).toMatch(/410C Mapping:[^]*410M Mapping:/);
  // The hub is still connected and its row is still asked for, but the meter stands earlier in
  // TOOL_KINDS.
  bluetooth.active_dezorad550_device = { id: 'm' };
  expect(toolInformation(bluetooth, hub)?.title).toBe('Dezorad Instruments iDVM550');
});

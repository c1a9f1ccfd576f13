/*
 * Steers a phone by hand and checks what the map host, the record lists, the scratch records and
 * the linking of records make of it. Each test calls `phone` for a fresh set of stores and stubs,
 * pushes network changes through `changes`, flips `asked.services`, answers position requests
 * through `fixes` and reads the dialog titles from `told`. The clock is fake, so a request left
 * unanswered fails only when a test advances the time; awaiting such work before that would hang.
 */
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Fix } from '../../platform/position/position';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { globalVarsForTests } from '../../providers/global-vars/for-tests';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../../providers/global-vars/records';
import { MapGlobalVars } from '../../providers/map-state/map-global-vars';
import { linkRecord } from './link-record';
import { MapHost } from './map-host';
import { deleteUnlinked, RecordSelection, type SelectTable } from './record-selection';
import { copySystem, startNewSystem } from './scratch-records';

/** A page with a map on a phone whose answers are given by hand. */
function phone() {
  const { globals: vars } = globalVarsForTests();
  // One entry for each call of `once`, in the order of the calls. An entry exists only after its
  // request, so the code under test must have got that far before a test reads it.
  const fixes: { resolve(fix: Partial<Fix>): void; reject(error: Error): void }[] = [];
  const asked = { services: true };
  const position = {
    once: (limitMs?: number) =>
      new Promise<Fix>((resolve, reject) => {
        fixes.push({ resolve: resolve as (fix: Partial<Fix>) => void, reject });
        // Not cleared when a fix comes: a promise settles once, so the late reject does nothing.
        setTimeout(reject, limitMs, new Error('No position in time'));
      }),
    watch: vi.fn(),
    // Reads the flag at the moment of the call; a later change of `asked.services` does not reach
    // an attempt that has already begun.
    servicesOn: async () => asked.services,
  };
  const place = { latitude: 41, longitude: -81 };
  const settings = { mapsURL: '', mapsKey: '', mapMarkerURL: '', mapStart: place };
  const map = new MapGlobalVars({ vars, position, settings });
  const changes = new Subject<'lost' | 'back'>();
  const told: string[] = [];
  const dialogs = {
    tell: async (title: string) => void told.push(title),
    ask: async () => 'Yes',
  } as unknown as ConstructorParameters<typeof RecordSelection>[1]['dialogs'];
  const host = new MapHost({
    device: { onDevice: true, system: 'android' },
    network: { type: () => 'wifi', changes },
    position,
    dialogs,
    map,
    fallback: place,
  });
  return { asked, changes, dialogs, fixes, host, map, told, vars };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());
/**
 * Moves no time, but lets the promise callbacks that are due run, for work that a test has started
 * without awaiting it.
 */
const settled = () => vi.advanceTimersByTimeAsync(0);

it('shows no map without a network or location services, and says why when it is asked again', async () => {
  const { asked, changes, host, told } = phone();
  const build = vi.fn();
  host.begin();
  changes.next('lost');
  await host.retry(async () => 1, build);
  // Starts the missed attempt at once, while the services are still on. `open` below raises the
  // attempt number before that answer arrives, so the answer is dropped and `build` stays at 0
  // calls.
  changes.next('back');
  asked.services = false;
  await host.open(async () => 1, build);
  await host.retry(async () => 1, build);
  // Two titles for three failed tries: only `retry` tells why, `open` fails silently.
  expect([build.mock.calls.length, host.missingLocation, told]).toEqual([0, true, ['Cannot Load', 'Cannot Load']]);
  asked.services = true;
  await host.retry(async () => 1, build);
  expect([build.mock.calls.length, host.missingLocation]).toEqual([1, false]);
});

it('shows the map that had no network as soon as it is back, unless the page shows something else by then', async () => {
  const { changes, host } = phone();
  const build = vi.fn();
  host.begin();
  for (const isLeft of [false, true]) {
    changes.next('lost');
    await host.open(async () => 1, build);
    if (isLeft) host.removeMap();
    changes.next('back');
    await settled();
    // The mock is not reset between the passes. The first pass builds once when the network is
    // back; in the second, `removeMap` has forgotten the missed map, so the count must still be 1.
    expect(build).toHaveBeenCalledOnce();
  }
});

it('drops the map of a page that was left while the phone looked for itself', async () => {
  const { fixes, host } = phone();
  const build = vi.fn();
  host.begin();
  void host.open(host.here, build);
  // Lets the host get past the question for the services and ask for the position; without it
  // `fixes[0]` would not exist yet.
  await settled();
  host.end();
  fixes[0].resolve({ latitude: 1, longitude: 2 });
  await settled();
  expect(build).not.toHaveBeenCalled();
});

const SITES: SelectTable<SiteRecord> = {
  title: '',
  records: ({ sites }) => sites,
  name: ({ site_name }) => site_name,
  line: () => '',
  // The key by which a project holds its site; `near` is kept below because project `p` names it.
  linked: ({ siteKey }) => siteKey,
  inUse: { text: '', button: 'ok' },
};

it('lists what can be chosen at every showing, also without a position, and keeps what a project uses', async () => {
  const { dialogs, fixes, host, map, told, vars } = phone();
  vars.sites = {
    far: { site_name: 'Far', latitude: 42, longitude: -81 },
    near: { site_name: 'Near', latitude: 41.001, longitude: -81 },
    nameless: {},
  };
  vars.projects = { p: { siteKey: 'near' } };
  const sites = new RecordSelection(SITES, { dialogs, host, map, vars });
  void sites.begin(vi.fn());
  // The phone stands 0.001 degrees from `near` and 1 degree from `far`, hence the order near, far.
  // The site without a name is not listed at all.
  fixes[0].resolve({ latitude: 41, longitude: -81 });
  await settled();
  expect(sites.keys).toEqual(['near', 'far']);
  sites.end();
  void sites.begin(vi.fn());
  // Nobody answers the second request, so the list has to come after the timer in `once` has
  // rejected it.
  await vi.advanceTimersByTimeAsync(5000);
  expect(sites.keys).toEqual(['far', 'near']);

  await sites.deleteOne('near');
  expect(told).toEqual(['Cannot Delete']);
  // Not awaited, since anything in it that waits for a timer goes on only when the clock is
  // advanced on the next line.
  void sites.deleteOne('far');
  await vi.advanceTimersByTimeAsync(5000);
  expect(sites.keys).toEqual(['near']);
});

const SYSTEMS: SelectTable<EquipmentRecord> = {
  ...SITES,
  records: ({ equipment }) => equipment,
  name: ({ name }) => name,
  linked: ({ equipmentKey }) => equipmentKey,
};

it('keeps a system that a project has tested before its present one', async () => {
  const { dialogs, told, vars } = phone();
  vars.equipment = { up: { name: 'Up' }, down: { name: 'Down' }, seen: { name: 'Seen' } };
  vars.projects = { p: { equipmentKey: 'down', earlier_systems: ['up'] } };
  // The keys are taken before the loop starts, so removing `seen` does not disturb it. `linked`
  // gives only the present system, `down`; `up` must be kept because of `earlier_systems`.
  for (const key of Object.keys(vars.equipment)) await deleteUnlinked(SYSTEMS, { dialogs, vars }, key);
  expect(told).toEqual(['Cannot Delete', 'Cannot Delete']);
  expect(Object.keys(vars.equipment)).toEqual(['up', 'down']);
});

it.each<[string, ProjectRecord, offered: string]>([
  ['has neither', { equipmentKey: 'new' }, 'second'],
  ['has the first', { equipmentKey: 'first' }, 'first'],
  ['has tested the first before its present one', { equipmentKey: 'new', earlier_systems: ['first'] }, 'first'],
  ['has left the first untested', { equipmentKey: 'new', records_left: { first: 'first' } }, 'first'],
  ['had the first, and has the second', { equipmentKey: 'second', earlier_systems: ['first'] }, 'second'],
])('offers of two copies of a system to a project that %s the one from which it goes on', async (_, job, offered) => {
  const { dialogs, fixes, host, map, told, vars } = phone();
  // `first` and `second` count as copies of one system: same name, and cloud_id 7 once as a number
  // and once as text. `nameless` shares the id but is neither listed nor deleted with them.
  vars.equipment = {
    first: { name: 'Roof', cloud_id: 7, tonnage_nominal: 2 },
    attic: { name: 'Attic' },
    second: { name: 'Roof', cloud_id: '7', tonnage_nominal: 2.5 },
    nameless: { cloud_id: 7 },
  };
  // `earlier` holds `first` in every case. So when `second` is offered to a job that has neither,
  // deleting it is still refused, although no project names `second` itself.
  vars.projects = { earlier: { equipmentKey: 'first' }, job };
  const systems = new RecordSelection(SYSTEMS, { dialogs, host, map, vars });
  const shown = systems.begin(vi.fn(), 'job');
  fixes[0].reject(new Error('No position'));
  await shown;
  // Sorted on both sides because only the choice of the copy is tested, not the order.
  expect([...systems.keys].sort()).toEqual(['attic', offered].sort());

  // Else the other copy would take its place.
  await systems.deleteOne(offered);
  expect([told, Object.keys(vars.equipment).length]).toEqual([['Cannot Delete'], 4]);
  // With no project left, one deletion takes both copies: four records become two.
  vars.projects = {};
  void systems.deleteOne(offered);
  await vi.advanceTimersByTimeAsync(5000);
  expect(Object.keys(vars.equipment)).toEqual(['attic', 'nameless']);
});

it('keeps the earlier scratch records and whatever names them when work begins on another system', async () => {
  const { map, vars } = phone();
  const engine = { data: { a: 1 }, targets: {}, title24: {} } as unknown as RAVAzedavo;
  const location = { getCurrentLocation: async () => ({ latitude: 5, longitude: 6, accuracy: 1, found: true }) };
  const needs = { engine, location, map, vars };
  vars.equipment = { old: { model: 'X', siteKey: 's' } };
  vars.sites = { s: { site_name: 'Old' } };
  vars.projects = { p: { siteKey: 's', equipmentKey: 'old', workflow: { mode: 'Heat Pump' } } };
  vars.activeProject = 'p';
  vars.activeEquipment = 'old';
  await startNewSystem(needs);
  // The project now uses the scratch records themselves, so the copy below would overwrite its
  // system if they were not first moved to another key.
  vars.projects['p'].equipmentKey = vars.projects['p'].siteKey = 'temp';
  vars.equipment['temp'].model = 'Y';
  await copySystem(needs, 'old');

  // Model and site come from `old`, the position 5, 6 from `getCurrentLocation`.
  expect(vars.equipment['temp']).toMatchObject({
    model: 'X',
    siteKey: 's',
    projectKey: 'temp',
    latitude: 5,
    longitude: 6,
  });
  // Model Y was written to the scratch system before the copy; the project must still reach it
  // under its new key.
  expect(vars.equipmentOf('p')).toMatchObject({ model: 'Y' });
  expect(vars.projects['p'].equipmentKey).not.toBe('temp');
  expect(vars.siteOf('p')).toBeDefined();
  expect([vars.mode, vars.modeList]).toEqual(['Heat Pump', ['efficiency', 'evacuation']]);
});

it.each([
  ['is gone at another site', {}, undefined],
  ['stays with a system that another project uses', { equipmentKey: 'unit' }, 'first_meter_1.jpg'],
  ['stays with a system that another project had before', { earlier_systems: ['unit'] }, 'first_meter_1.jpg'],
])('the photo of the meter that a duplicated project got from the first one %s', (_, other, meter) => {
  const { vars } = phone();
  vars.equipment = { unit: { photo_meter: 'first_meter_1.jpg' } };
  vars.projects = { first: { siteKey: 'elm' }, job: { siteKey: 'elm', equipmentKey: 'unit' }, other };
  // Linking the same site again is no move, so the photo stays in all three cases.
  linkRecord({ vars }, 'job', { siteKey: 'elm' });
  expect(vars.equipment['unit'].photo_meter).toBe('first_meter_1.jpg');
  // A real change of site. The photo goes only in the first case, where `other` is empty and no
  // second project has or had `unit`.
  linkRecord({ vars }, 'job', { siteKey: 'oak' });
  expect(vars.equipment['unit'].photo_meter).toBe(meter);
});

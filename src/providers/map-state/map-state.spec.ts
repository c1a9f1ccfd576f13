/*
 * Checks the map state against in-memory records, and the address look-up against canned web
 * answers. The clock is fake because a static picture's address is handed out a second after it is
 * made. The position source fails unless a test supplies its own, so a place then has to come from
 * the records.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Fix } from '../../platform/position/position';
import type { WebClient } from '../../platform/web-client';
import { globalVarsForTests } from '../global-vars/for-tests';
import { MapGlobalVars } from './map-global-vars';
import { Places } from './places';

const settings = {
  mapsURL: 'https://maps.example',
  mapsKey: 'key',
  mapMarkerURL: 'https://pins.example/green.png',
  mapStart: { latitude: 41.5, longitude: -81.6 },
};

/**
 * Returns the records together with the map that reads them, so a test can fill `vars` after the
 * map is made.
 */
function state(once: () => Promise<Partial<Fix>> = () => Promise.reject(new Error('No fix'))) {
  const vars = globalVarsForTests().globals;
  const position = { once: once as () => Promise<Fix>, watch: vi.fn(), servicesOn: async () => true };
  return { vars, map: new MapGlobalVars({ vars, position, settings }) };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('tells the newest listener alone, and keeps where the phone is through a reset', () => {
  const { map } = state();
  const heard: string[] = [];
  map.view.subscribe((id) => heard.push(`first ${id}`));
  map.view.subscribe((id) => heard.push(`second ${id}`));
  map.viewFunction('a');
  expect(heard).toEqual(['second a']);
  // `currentLat` is the phone's place and stays 1; the centre and the zoom go back to their
  // starting values.
  Object.assign(map, { currentLat: 1, latitude: 2, zoom: 5, bottomBar: true });
  map.clearAllData();
  expect(map).toMatchObject({ currentLat: 1, latitude: 41.5, zoom: 19, bottomBar: false });
});

it('pictures a project where its records say, each coordinate by itself, and remembers for which place', async () => {
  const { map, vars } = state();
  vars.projects = { p: { siteKey: 's', equipmentKey: 'e' } };
  vars.equipment = { e: { latitude: 41.25 } };
  vars.sites = { s: { latitude: 40, longitude: -82.5 } };
  // Not awaited yet: the promise settles after the fake clock has moved by the picture's wait, so
  // awaiting it here would hang.
  const done = map.getStaticImage('p');
  await vi.advanceTimersByTimeAsync(1000);
  // The system's record comes first and gives latitude 41.25, which beats the site's 40. It has no
  // longitude, so the site's -82.5 is taken. Centre and marker both use this mixed pair.
  expect(await done).toBe(
    'https://maps.example/maps/api/staticmap?maptype=hybrid&center=41.25,-82.5&zoom=19' +
      '&markers=icon:https://pins.example/green.png%7C41.25,-82.5&size=406x337&format=jpg&key=key',
  );
  expect(map.chartSrc).toBe(await done);
  expect(vars.projects['p']).toMatchObject({ mapImgLatitude: 41.25, mapImgLongitude: -82.5 });
});

it('has no picture of a project that is nowhere, and none of an earlier project either', async () => {
  let answer!: (fix: Partial<Fix>) => void;
  const { map, vars } = state(() => new Promise((resolve) => (answer = resolve)));
  vars.projects = { nowhere: { mapImgLatitude: 1 }, placed: { latitude: 40, longitude: -100 } };
  // Without coordinates in the records this call waits for the phone, and `answer` is set before
  // the call returns.
  const late = map.getStaticImage('nowhere');
  // Its place is known, so `chartSrc` is set at once, while the earlier call is still waiting.
  void map.getStaticImage('placed');
  await vi.advanceTimersByTimeAsync(0);
  answer({ latitude: 1, longitude: 2 });
  await vi.advanceTimersByTimeAsync(1000);
  // The late call still returns its own address, but its turn is 1 and the newest is 2, so it
  // leaves `chartSrc` alone.
  expect(await late).toContain('center=1,2');
  expect(map.chartSrc).toContain('center=40,-100');
  // The old value 1 is overwritten with undefined, so no former place lingers in the project.
  expect(vars.projects['nowhere'].mapImgLatitude).toBeUndefined();
  // No address means no wait, so the clock need not be moved.
  expect(await state().map.getStaticImage('gone')).toBe('');
});

it('pins the systems of the older layout, the active one last', () => {
  const { map, vars } = state();
  // With no systems there is still one pin to start from, at the place where the map begins.
  map.initPins();
  expect(map.pins).toMatchObject([
    {
      id: 'temp',
      latitude: 41.5,
      longitude: -81.6,
      toolTipHeader: 'Active Project',
      infoText: 'No Address',
      hasStart: true,
    },
  ]);
  vars.activeEquipment = 'b';
  vars.projects = { p: { type: 'complete' }, q: { type: 'open' } };
  vars.sites = { s: { location: { address: '1 Elm Street', city: 'Akron' } } };
  vars.equipment = {
    b: { projectKey: 'q' },
    a: { projectKey: 'p', siteKey: 's' },
    c: { projectKey: 'gone' },
  };
  map.initPins();
  // `b` is stored first but is active, so it comes last; `c` names a project that does not exist
  // and gets no pin. The state and zip are not set and leave their places between the commas
  // empty.
  expect(map.pins).toMatchObject([{ id: 'a', infoText: '1 Elm Street, Akron, , ' }, { id: 'b' }]);
});

// The columns are which system is active, the project's type, the heading, the marker's colour,
// the labels of the main and the start button, and whether the pin can be deleted. Undefined
// stands for a button that is absent.
it.each([
  ['other', 'complete', 'Equipment', 'green', 'Activate', 'Start New', true],
  ['other', 'open', 'Open Project', 'yellow', 'Activate', undefined, true],
  ['other', '', 'Open Project', 'red', 'Start', undefined, true],
  ['active', 'complete', 'Equipment', 'green', 'Activate', 'Start New', undefined],
  ['active', 'open', 'Active Project', 'blue', undefined, 'Start New', undefined],
])('%s system of a project that is "%s": %s, %s', (which, type, header, colour, onward, start, hasDelete) => {
  const { map, vars } = state();
  vars.projects = { p: { type } };
  vars.equipment = { a: { projectKey: 'p', latitude: 1, longitude: 2 }, b: {} };
  // Making `b` active leaves `a`, the system under test, as the other one.
  vars.activeEquipment = which === 'active' ? 'a' : 'b';
  map.initPins();
  const [pin] = map.pins;
  expect(pin).toMatchObject({ latitude: 1, longitude: 2, toolTipHeader: header, labelCopy: 'Copy' });
  expect(pin.markerIcon).toBe(`assets/img/marker-${colour}-blk.png`);
  expect([pin.labelContinue, pin.labelStart, pin.hasDelete]).toEqual([onward, start, hasDelete]);
  // A flag must go with its label: `&& true` turns a label into true and leaves undefined as it
  // is.
  expect([pin.hasContinue, pin.hasStart]).toEqual([onward && true, start && true]);
});

it('reads addresses by the first type of their parts', async () => {
  const part = (types: string, long_name: string, short_name = long_name) => ({
    types: types.split(' '),
    long_name,
    short_name,
  });
  const parts = [
    part('route', 'Elm Street'),
    part('political locality', 'Nowhere'),
    part('locality political', 'Akron'),
    part('administrative_area_level_1', 'Ohio', 'OH'),
    part('postal_code', '44301'),
  ];
  const places = (json: unknown) =>
    new Places({ send: async () => ({ status: 200, text: JSON.stringify(json) }) } as WebClient, settings);
  expect(await places({ results: [{ address_components: parts }] }).addressAt(settings.mapStart)).toEqual({
    hasValue: true,
    address: ' Elm Street',
    city: 'Akron',
    state: 'OH',
    zip: '44301',
  });
  expect(await places({ results: [] }).addressAt(settings.mapStart)).toBeNull();
  // A result that has an address text but no coordinates is left out.
  expect(await places({ results: [{ formatted_address: 'Akron' }] }).placesNamed('Akron')).toEqual([]);
});

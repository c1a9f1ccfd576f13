/*
 * Checks what a tap on a pin, the search button and the pin's actions do to the shared map state,
 * by calling the panel's own methods. `openMap` constructs the component without rendering it, so
 * there is no canvas and no lifecycle hook runs unless a test calls it. The compiler import comes
 * first because Angular needs it to compile at run time.
 */
import '@angular/compiler';
import { Injector, NgZone, runInInjectionContext } from '@angular/core';
import { EMPTY } from 'rxjs';
import { expect, it } from 'vitest';
import { NETWORK_STATUS } from '../../platform/tokens';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { globalVarsForTests } from '../../providers/global-vars/for-tests';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { LOCATION_PROVIDER } from '../../providers/location/location.provider';
import { MapGlobalVars, type MapStateNeeds } from '../../providers/map-state/map-global-vars';
import { MARKERS, type MapPin } from '../../providers/map-state/map-pin';
import { MAP_STATE, PLACES } from '../../providers/map-state/map-state.provider';
import { Navigation } from '../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../providers/settings/app-settings.provider';
import { MapComponent } from './map-panel';

/**
 * Where the state puts the phone until a fix comes; the rows with `none` expect this latitude,
 * 41.5.
 */
const START = { latitude: 41.5, longitude: -81.6 };

function openMap(services: [unknown, unknown][] = []) {
  const { globals: vars } = globalVarsForTests();
  const state = new MapGlobalVars({ vars, settings: { mapStart: START } } as MapStateNeeds);
  // Injected by the constructor but not called in these tests unless replaced. The empty NgZone
  // would fail on `run`, which is why the tests call the methods directly and not through map
  // events.
  const unused = [PLACES, RAVAzedavo, Navigation, NgZone, LOCATION_PROVIDER, Dialogs];
  // For a token given twice the last provider wins, so `services` must stay at the end to replace
  // the empty stubs.
  const providers = [
    ...unused.map((service): [unknown, unknown] => [service, {}]),
    [MAP_STATE, state],
    [GlobalVars, vars],
    [APP_SETTINGS, {}],
    [NETWORK_STATUS, { changes: EMPTY }],
    ...services,
  ].map(([provide, useValue]) => ({ provide, useValue }));
  // The fields of the component call `inject`, which works only inside an injection context.
  const map = runInInjectionContext(Injector.create({ providers }), () => new MapComponent());
  return { map, state };
}

it('shows either the window of a pin or the search over it', () => {
  const { map, state } = openMap();
  const pin = { id: 'house', latitude: 10, longitude: 20, markerIcon: MARKERS.blue };
  state.addPin(pin);
  // `openPin` is worked out anew only in `ngDoCheck`, so each step runs it before reading the
  // result.
  const after = (act: () => void) => {
    act();
    map.ngDoCheck();
    return [map['openPin']?.id, map['isSearching']];
  };
  const [tapPin, search] = [() => map['openInfoWindow'](pin), () => map['toggleSearch']()];
  // The steps build on each other. The second tap hides the search without switching it off, so
  // the search after it closes the window and shows the entry again; only the last one, with no
  // window open, turns it off.
  expect([tapPin, search, tapPin, search, search].map(after)).toEqual([
    ['house', false],
    [undefined, true],
    ['house', false],
    [undefined, true],
    [undefined, false],
  ]);
});

it.each([
  ['Move Pin to Current Location', 'a fix', [30, 30]],
  ['Move Pin to Current Location', 'a fix that comes when it is asked for', [31, 31]],
  ['Move Pin to Current Location', 'none', [10, START.latitude, 'Cannot Load']],
  ['Get Current Location', 'none', [10, START.latitude, 'Cannot Load']],
  ['Get Current Location', 'a fix that comes when it is asked for', [10, 31]],
])('"%s" with %s: the pin and the phone stand at %o', async (answer, fix, expected) => {
  const told: string[] = [];
  const location = { findPhone: async () => (fix === 'none' ? undefined : { latitude: 31, longitude: -97 }) };
  const { map, state } = openMap([
    [LOCATION_PROVIDER, location],
    [Dialogs, { choose: async () => answer, tell: async (title: string) => void told.push(title) }],
  ]);
  // 30 differs from the 31 of `findPhone`, so the first row also proves that a known place is used
  // without asking again.
  if (fix === 'a fix') state.placePhone({ latitude: 30, longitude: -97 });
  const pin: MapPin = { id: 'house', latitude: 10, longitude: 20, markerIcon: MARKERS.blue };
  await map['act']('actions', pin);
  expect([pin.latitude, state.currentLat, ...told]).toEqual(expected);
  // Only a move marks the pin; fetching the phone's place leaves it at 10 and unmarked.
  expect(!!pin.isMoved).toBe(pin.latitude !== 10);
});

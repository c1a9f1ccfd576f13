/*
 * Registers the map's state, the place look-up and the site pictures as app-wide singletons, built
 * on first injection. The pictures work on the very map state that the pages get, so a change made
 * through one is seen by the other.
 */
import { inject, InjectionToken } from '@angular/core';
import { PICTURE_TOOLS, POSITION, WEB_CLIENT } from '../../platform/tokens';
import { GlobalVars } from '../global-vars/global-vars';
import { APP_SETTINGS } from '../settings/app-settings.provider';
import { MapGlobalVars } from './map-global-vars';
import { Places } from './places';
import { SitePictures } from './site-pictures';

export const MAP_STATE = new InjectionToken<MapGlobalVars>('MapGlobalVars', {
  providedIn: 'root',
  factory: () =>
    new MapGlobalVars({ vars: inject(GlobalVars), position: inject(POSITION), settings: inject(APP_SETTINGS) }),
});

export const PLACES = new InjectionToken<Places>('Places', {
  providedIn: 'root',
  factory: () => new Places(inject(WEB_CLIENT), inject(APP_SETTINGS)),
});

export const SITE_PICTURES = new InjectionToken<SitePictures>('SitePictures', {
  providedIn: 'root',
  // Injecting `MAP_STATE` here also creates it, if nothing has asked for it yet.
  factory: () =>
    new SitePictures({ vars: inject(GlobalVars), map: inject(MAP_STATE), pictures: inject(PICTURE_TOOLS) }),
});

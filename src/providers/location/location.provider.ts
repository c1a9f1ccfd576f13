/*
 * Sets up the phone-following service and a stopwatch as one shared instance each, built when
 * first injected.
 */
import { inject, InjectionToken } from '@angular/core';
import { POSITION } from '../../platform/tokens';
import { GlobalVars } from '../global-vars/global-vars';
import { APP_SETTINGS } from '../settings/app-settings.provider';
import { LocationProvider } from './location-provider';
import { Timer } from './stopwatch';

/** m */
const FALLBACK_ACCURACY = 10;

/** Made with the first page that needs it. */
export const LOCATION_PROVIDER = new InjectionToken<LocationProvider>('LocationProvider', {
  providedIn: 'root',
  factory: () => {
    // Written after the spread, so 10 m replaces any accuracy that the settings' position may
    // carry.
    const fallback = { ...inject(APP_SETTINGS).fallbackPosition, accuracy: FALLBACK_ACCURACY };
    return new LocationProvider({ position: inject(POSITION), vars: inject(GlobalVars), fallback });
  },
});

export const STOPWATCH = new InjectionToken<Timer>('Timer', { providedIn: 'root', factory: () => new Timer() });

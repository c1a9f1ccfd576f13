import { inject, InjectionToken } from '@angular/core';
import { POSITION } from '../../platform/tokens';
import { GlobalVars } from '../global-vars/global-vars';
import { LocationProvider } from './location-provider';
import { Timer } from './stopwatch';

/** Denver, about the middle of the country: a map has to begin somewhere. */
const FALLBACK = { latitude: 39.7392, longitude: -104.9903, accuracy: 10 };

/** Made with the first page that needs it. */
export const LOCATION_PROVIDER = new InjectionToken<LocationProvider>('LocationProvider', {
  providedIn: 'root',
  factory: () => new LocationProvider({ position: inject(POSITION), vars: inject(GlobalVars), fallback: FALLBACK }),
});

export const STOPWATCH = new InjectionToken<Timer>('Timer', { providedIn: 'root', factory: () => new Timer() });

/*
 * Makes the app's settings injectable.
 */
import { InjectionToken } from '@angular/core';
import type { AppSettings } from './app-settings';

/**
 * The interface vanishes at runtime, so this object is the key; it has no default.
 */
export const APP_SETTINGS = new InjectionToken<AppSettings>('AppSettings');

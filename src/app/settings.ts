import type { AppSettings } from '../providers/settings/app-settings';
import values from '@settings';

/** The values that the app is built with. */
export const settings: AppSettings = values;

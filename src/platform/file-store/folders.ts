import type { Directory } from '@capacitor/filesystem';
import type { DeviceKind } from '../device-kind';
import type { Place } from './file-store';

/** Only Android has folders outside the app's own. */
const ON_ANDROID = {
  data: 'DATA',
  externalData: 'EXTERNAL',
  externalStorage: 'EXTERNAL',
  externalCache: 'EXTERNAL_CACHE',
};
const ON_IOS = { data: 'DATA', externalData: 'DATA', externalStorage: 'DATA', externalCache: 'CACHE' };

/** The plugin's name for a place. */
export function folderOf(place: Place, { system }: DeviceKind): Directory {
  if (place === 'shipped') throw new Error('What ships with the app can only be read');
  return (system === 'android' ? ON_ANDROID : ON_IOS)[place] as Directory;
}

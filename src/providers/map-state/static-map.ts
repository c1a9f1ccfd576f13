import type { AppSettings } from '../settings/app-settings';
import type { Placed } from './positions';

/** The maps service's picture of a place, with a green marker. */
export function staticMapAddress(
  { mapsURL, mapsKey, mapMarkerURL }: Pick<AppSettings, 'mapsURL' | 'mapsKey' | 'mapMarkerURL'>,
  { latitude, longitude }: Placed,
): string {
  const place = [latitude, longitude].map((degrees) => encodeURIComponent(String(degrees))).join(',');
  const query = [
    'maptype=hybrid',
    `center=${place}`,
    'zoom=19',
    `markers=icon:${mapMarkerURL}%7C${place}`,
    'size=406x337',
    'format=jpg',
    `key=${mapsKey}`,
  ];
  return `${mapsURL}/maps/api/staticmap?${query.join('&')}`;
}

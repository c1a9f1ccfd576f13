import type { AppSettings } from '../settings/app-settings';
import type { Placed } from '../global-vars/positions';

/** Pixels of a picture, on screen, on paper and for the offices. */
export const PICTURE = { width: 406, height: 337 };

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
    `size=${PICTURE.width}x${PICTURE.height}`,
    'format=jpg',
    `key=${mapsKey}`,
  ];
  return `${mapsURL}/maps/api/staticmap?${query.join('&')}`;
}

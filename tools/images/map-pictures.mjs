/** What stands on the maps: pins of 34 by 44, discs for many pins at once, and the phone's own place. */
import { BAR, BLUE, disc, INK, line, ORANGE } from './shapes.mjs';

const PIN = 'M17 41C11 32 3 25 3 16.5a14 14 0 0 1 28 0C31 25 23 32 17 41Z';
const pin = (colour, sign) =>
  `<ellipse cx="17" cy="41.5" rx="6" ry="2" fill="${INK}" fill-opacity=".35"/>` + line(PIN, INK, 2.4, colour) + sign;
const dot = (colour) => disc(17, 16.5, 5, colour);

export const PINS = {
  'marker-red-blk.png': pin('#b3261e', dot('#fff')),
  'marker-blue-blk.png': pin(BLUE, line('M11 16.5h12M18 11.5l5 5-5 5', '#fff', 2.8)),
  'marker-green-blk.png': pin('#3c7a0a', dot('#fff')),
  'marker-yellow-blk.png': pin(ORANGE, dot(INK)),
};

export const OWN_PLACE = {
  'map-current-location.png': disc(13, 13, 13, `${BLUE}55`) + disc(13, 13, 8.5, BLUE, '#fff', 3),
};

/** One for each number of digits, without the number. */
export const CLUSTERS = [1, 2, 3, 4, 5].map((digits) => {
  const size = 36 + 8 * digits;
  const ring = disc(size / 2, size / 2, size / 2, `${BAR}55`);
  return { size, name: `m${digits}.png`, content: ring + disc(size / 2, size / 2, size / 2 - 4, BAR, '#fff', 3) };
});

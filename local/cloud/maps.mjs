// The maps service: addresses, elevation, and a drawn country of square blocks that looks alike everywhere.
import { drawPng } from './picture.mjs';

/**
 * Edge of a tile in pixels; at zoom z the whole map is TILE * 2 ** z pixels wide, for tiles and
 * still pictures alike.
 */
const TILE = 256;

/** Where towns are; whoever asks elsewhere is in the nearest one, up to a few hours' drive away. */
const TOWNS = [
  ['Cleveland', 'OH', '44114', 41.5, -81.69],
  ['Little Rock', 'AR', '72202', 34.75, -92.28],
  ['Denver', 'CO', '80202', 39.74, -104.99],
  ['Memphis', 'TN', '38103', 35.15, -90.05],
  ['Jackson', 'MS', '39201', 32.3, -90.18],
  ['Kansas City', 'MO', '64106', 39.1, -94.58],
  ['Fresno', 'CA', '93721', 36.74, -119.79],
];
/**
 * The order counts: placesOf puts each street as many blocks east of the town's centre as its
 * index.
 */
const STREETS = ['Main Street', 'Oak Avenue', 'Lake Road', 'Hill Street', 'Park Avenue', 'Mill Road', 'Pine Street'];
/** Degrees */
const BLOCK = 0.001;
/**
 * Degrees, measured straight across latitude and longitude.
 */
const FARTHEST = 5;

/** "35.1,-90.05" as two numbers, or null. */
export function position(text) {
  // Number('') would be 0, so a blank part is made NaN and cannot pass for a coordinate.
  const [latitude, longitude, more] = String(text)
    .split(',')
    .map((part) => (part.trim() === '' ? NaN : Number(part)));
  // NaN fails both comparisons, so "35.1" alone, with no longitude, gives null, as does any third
  // part.
  return more === undefined && Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? { latitude, longitude } : null;
}

/**
 * Refusals stand in the JSON status and the HTTP status stays 200. The key is checked before the
 * place.
 */
function elevation({ query }) {
  const at = position(query.get('locations'));
  if (!query.get('key')) return { json: { results: [], status: 'REQUEST_DENIED' } };
  if (!at) return { json: { results: [], status: 'INVALID_REQUEST' } };
  const location = { lat: at.latitude, lng: at.longitude };
  return { json: { results: [{ elevation: 102.6, location, resolution: 9.5 }], status: 'OK' } };
}

/**
 * One geocoder result; its location is the point handed in, not the town's centre.
 */
function place(town, house, street, { latitude, longitude }) {
  const [city, state, zip] = town;
  const part = (type, long_name, short_name = long_name) => ({ long_name, short_name, types: [type] });
  return {
    formatted_address: `${house} ${street}, ${city}, ${state} ${zip}, USA`,
    address_components: [
      part('street_number', String(house)),
      part('route', street),
      part('locality', city),
      part('administrative_area_level_1', state),
      part('country', 'United States', 'US'),
      part('postal_code', zip),
    ],
    geometry: { location: { lat: latitude, lng: longitude } },
  };
}

function addressAt(at) {
  const away = ([, , , latitude, longitude]) => Math.hypot(latitude - at.latitude, longitude - at.longitude);
  // Sorts a copy: sort works in place, and placesOf relies on the order of TOWNS when several
  // match.
  const [nearest] = [...TOWNS].sort((a, b) => away(a) - away(b));
  if (away(nearest) > FARTHEST) return [];
  const column = Math.abs(Math.round((at.longitude - nearest[4]) / BLOCK));
  // Numbers rise by 100 a block and start again after 90, from 110 to 9010. 41.41,-81.69 is 90
  // blocks south of Cleveland's centre: 90 % 90 is 0, so 110 Main Street.
  const house = 100 + (Math.abs(Math.round((at.latitude - nearest[3]) / BLOCK)) % 90) * 100 + 10;
  return [place(nearest, house, STREETS[column % STREETS.length], at)];
}

/** A town by its name or zip code; a street in it moves the place by a few blocks. */
function placesOf(text) {
  const words = text.toLowerCase();
  const town = TOWNS.find(([city, , zip]) => words.includes(city.toLowerCase()) || words.includes(zip));
  if (!town) return [];
  // findIndex gives -1 for a text without a known street, which becomes Main Street.
  const street = Math.max(
    0,
    STREETS.findIndex((name) => words.includes(name.toLowerCase())),
  );
  // "350 Oak Avenue Denver" lies two blocks north and one east, at 39.742,-104.989. Without a
  // number, 100 keeps the place in the centre's row.
  const house = Number(/^\s*(\d+)/.exec(text)?.[1] ?? 100);
  const at = { latitude: town[3] + (Math.floor(house / 100) - 1) * BLOCK, longitude: town[4] + street * BLOCK };
  return [place(town, house, STREETS[street], at)];
}

function geocode({ query }) {
  if (!query.get('key')) return { json: { results: [], status: 'REQUEST_DENIED' } };
  const [at, address] = [query.get('latlng'), query.get('address')];
  // A readable latlng wins over an address; an unreadable one still lets the address answer.
  const here = at && position(at);
  if (!here && !address) return { json: { results: [], status: 'INVALID_REQUEST' } };
  const results = here ? addressAt(here) : placesOf(address);
  return { json: { results, status: results.length ? 'OK' : 'ZERO_RESULTS' } };
}

/** Ground, street, avenue, park, marker. */
const COLOURS = {
  hybrid: [0x5b6b4c, 0xb9b5a6, 0xe0cf8f, 0x3f5f3a, 0x2e7d32],
  roadmap: [0xe9eef0, 0xffffff, 0xf7d98b, 0xcfe5c4, 0x2e7d32],
};

/** What is drawn at a point of the whole map, in pixels of its zoom. */
function groundAt(x, y) {
  const [column, row] = [Math.floor(x / 64), Math.floor(y / 64)];
  // Measures from the left and top edges, so neighbouring blocks share one street three pixels
  // wide.
  const edge = Math.min(x - column * 64, y - row * 64);
  // Every fourth line is an avenue. At a crossing the upright street decides, since its strip is
  // tested first.
  if (edge < 3) return (x - column * 64 < 3 ? column : row) % 4 === 0 ? 2 : 1;
  // Repeatable scatter of parks: column 2, row 4 gives 14 + 52 = 66, a multiple of 11, so a park.
  return (column * 7 + row * 13) % 11 === 0 ? 3 : 0;
}

function tile({ ids: [style, zoom, x, file] }) {
  const y = /^(\d+)\.png$/.exec(file)?.[1];
  // Tiles along one side: zoom 3 has 8, numbered 0 to 7. Text that is no number fails the
  // comparison below and gets 404.
  const count = 2 ** Number(zoom);
  if (!COLOURS[style] || y === undefined || !(Number(x) < count && Number(y) < count))
    return { status: 404, text: 'Not found', type: 'text/plain' };
  const [left, top] = [Number(x) * TILE, Number(y) * TILE];
  return {
    text: drawPng(TILE, TILE, COLOURS[style], (dx, dy) => groundAt(left + dx, top + dy)),
    type: 'image/png',
  };
}

/** A picture around a place, with a marker on it. */
function staticMap({ query }) {
  const at = position(query.get('center'));
  const [width, height] = (query.get('size') ?? '').split('x').map(Number);
  if (!query.get('key') || !at || !(width > 0 && width <= 640 && height > 0 && height <= 640))
    return { status: query.get('key') ? 400 : 403, text: 'The picture cannot be made.', type: 'text/plain' };
  const colours = COLOURS[query.get('maptype')] ?? COLOURS.roadmap;
  const count = TILE * 2 ** (Number(query.get('zoom')) || 0);
  const sine = Math.sin((at.latitude * Math.PI) / 180);
  const left = Math.round(((at.longitude + 180) / 360) * count - width / 2);
  // Web Mercator: the equator falls at half the map's height, and half the picture is taken off to
  // centre the place.
  const top = Math.round((0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * count - height / 2);
  // The value of "markers" is not read; its presence puts a dot of radius 9 in the middle.
  const marked = (x, y) => query.has('markers') && Math.hypot(x - width / 2, y - height / 2) < 9;
  return {
    text: drawPng(width, height, colours, (x, y) => (marked(x, y) ? 4 : groundAt(left + x, top + y))),
    type: 'image/png',
  };
}

/**
 * 'open' lets calls in without a user's token; the handlers under /maps/api ask for a key
 * themselves.
 */
export const mapRoutes = [
  ['GET', '/maps/api/elevation/json', elevation, 'open'],
  ['GET', '/maps/api/geocode/json', geocode, 'open'],
  ['GET', '/maps/api/staticmap', staticMap, 'open'],
  ['GET', '/maps/tiles/{}/{}/{}/{}', tile, 'open'],
];

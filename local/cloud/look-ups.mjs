// The lists and look-ups of sites and systems: 15 rows a page, or the nearest ones to a place.
import { imagesOf } from './files.mjs';
import { accepted, find, ownRecords, refused } from './records.mjs';

const PAGE = 15;
/**
 * The earth's mean radius in km, which makes the distances km too.
 */
const EARTH = 6371;

const radians = (degrees) => (Number(degrees) * Math.PI) / 180;

/** km */
function distance(from, to) {
  // The haversine formula: `half` is the squared sine of half the angle between two coordinates.
  // Two places one degree of latitude apart come out at about 111.2 km.
  const half = (a, b) => Math.sin((radians(b) - radians(a)) / 2) ** 2;
  const across = Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * half(from.lng, to.lng);
  return 2 * EARTH * Math.asin(Math.sqrt(half(from.lat, to.lat) + across));
}

function page(rows, query) {
  // A missing page, or one that is no number, becomes 1. With 31 rows, page 3 holds the last row
  // alone and page 4 is empty; last_page is 1 even without rows.
  const current_page = Math.max(1, Number(query.get('page')) || 1);
  return accepted({
    data: rows.slice((current_page - 1) * PAGE, current_page * PAGE),
    current_page,
    last_page: Math.max(1, Math.ceil(rows.length / PAGE)),
  });
}

/** The rows by their distance from a place, the nearest first. */
export function nearestTo(place, rows) {
  // Works on copies, so d_km_dist never gets into the stored records. Rounded to whole metres.
  const found = rows.map((row) => ({ ...row, d_km_dist: Math.round(distance(place, row) * 1000) / 1000 }));
  return found.sort((a, b) => a.d_km_dist - b.d_km_dist).slice(0, PAGE);
}

function nearest(rows, query) {
  const place = { lat: query.get('lat'), lng: query.get('lng') };
  // Number gives 0 for null and NaN for other text, so both are refused; a coordinate of exactly 0
  // is too.
  if (!Number(place.lat) || !Number(place.lng)) return refused('Validation failed: lat, lng');
  return accepted(nearestTo(place, rows));
}

const sites = ({ data, user }) => ownRecords(data, 'sites', user);
/**
 * The id in the path is text, hence the comparison as strings.
 */
const systems = ({ data, user, ids: [site] }) =>
  ownRecords(data, 'equipment', user).filter((row) => String(row.zv_site_id) === site);

/**
 * Tells an unknown site, which is refused, from a known one without systems, which gives an empty
 * list.
 */
const atKnownSite = (answer) => (call) =>
  find(call.data, 'sites', call.ids[0], call.user) ? answer(call) : refused('No query results for sites');

function showSystem(call) {
  // Looks among this site's systems only, so the id of a system at another site is refused.
  const system = systems(call).find(({ id }) => String(id) === call.ids[1]);
  if (!system) return refused('No query results for equipment');
  return accepted({ ...system, images: imagesOf(call, `equipment/${system.id}`) });
}

/** By the thermostat's device id. */
function search({ data, user, query }) {
  const text = query.get('s_search');
  // Without s_search `text` is null; the first test keeps it from matching systems whose serial is
  // null.
  const found = ownRecords(data, 'equipment', user).filter((row) => text && row.s_zevar_predict_serial === text);
  return accepted(
    found.map((row) => {
      const site = find(data, 'sites', row.zv_site_id, user);
      const zv_customer = find(data, 'customers', site?.zv_customer_id, user);
      return { ...row, zv_company_id: row.company_id, zv_site: { ...site, zv_customer } };
    }),
  );
}

export const lookUpRoutes = [
  ['GET', '/api/dt/sites', (call) => page(sites(call), call.query)],
  ['GET', '/api/dt/sites/search', (call) => nearest(sites(call), call.query)],
  ['GET', '/api/dt/sites/{}/equipment', atKnownSite((call) => page(systems(call), call.query))],
  ['GET', '/api/dt/sites/{}/equipment/search', atKnownSite((call) => nearest(systems(call), call.query))],
  ['GET', '/api/dt/sites/{}/equipment/{}', atKnownSite(showSystem)],
  ['GET', '/api/dt/equipment/search', search],
];

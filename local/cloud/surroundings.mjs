// Weather and elevation, which other services give: the same fine summer day everywhere.

/** "35.1,-90.05" as two numbers, or null. */
function position(text) {
  // An empty part must become NaN by hand, since Number('') is 0 and "35.1," would pass as a place
  // on the equator's prime meridian side.
  const [latitude, longitude, more] = String(text)
    .split(',')
    .map((part) => (part.trim() === '' ? NaN : Number(part)));
  // NaN fails both comparisons, and a third part, as in "1,2,3", is refused too.
  return more === undefined && Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? { latitude, longitude } : null;
}

function forecast({ ids: [, place] }) {
  const at = position(place);
  if (!at) return { status: 400, json: { code: 400, error: 'The given location is invalid.' } };
  return { json: { ...at, currently: { summary: 'Clear', temperature: 91.4, humidity: 0.42, dewPoint: 65.1 } } };
}

function elevation({ query }) {
  const at = position(query.get('locations'));
  // The key is checked before the place, so a request that lacks both gets REQUEST_DENIED.
  if (!query.get('key')) return { json: { results: [], status: 'REQUEST_DENIED' } };
  if (!at) return { json: { results: [], status: 'INVALID_REQUEST' } };
  const location = { lat: at.latitude, lng: at.longitude };
  return { json: { results: [{ elevation: 102.6, location, resolution: 9.5 }], status: 'OK' } };
}

export const surroundingsRoutes = [
  ['GET', '/forecast/{}/{}', forecast, 'open'],
  ['GET', '/maps/api/elevation/json', elevation, 'open'],
];

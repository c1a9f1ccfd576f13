// The weather service: the same fine summer day everywhere.
import { position } from './maps.mjs';

function forecast({ ids: [, place] }) {
  const at = position(place);
  if (!at) return { status: 400, json: { code: 400, error: 'The given location is invalid.' } };
  return { json: { ...at, currently: { summary: 'Clear', temperature: 91.4, humidity: 0.42, dewPoint: 65.1 } } };
}

export const weatherRoutes = [['GET', '/forecast/{}/{}', forecast, 'open']];

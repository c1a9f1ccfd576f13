import type { WebClient } from '../../platform/web-client';
import { isRecord } from '../global-vars/records';
import type { AppSettings } from '../settings/app-settings';
import type { FoundAddress } from './map-pin';
import { isOnEarth, type Position } from '../global-vars/positions';

export interface Place extends Position {
  name: string;
}

/** One part of an address, as the maps service gives it. */
interface Component {
  types: string[];
  long_name: string;
  short_name: string;
}

/** The maps service's addresses: which one lies at a position, and where a named place is. */
export class Places {
  constructor(
    private readonly web: WebClient,
    private readonly settings: Pick<AppSettings, 'mapsURL' | 'mapsKey'>,
  ) {}

  /** Null when nothing is known there; rejects when the service cannot be asked. */
  async addressAt({ latitude, longitude }: Position): Promise<FoundAddress | null> {
    const [first] = await this.geocode('latlng', `${latitude},${longitude}`);
    return isRecord(first) && Array.isArray(first['address_components'])
      ? addressOf(first['address_components'].filter(isComponent))
      : null;
  }

  async placesNamed(text: string): Promise<Place[]> {
    return (await this.geocode('address', text)).map(placeOf).filter((place) => place !== null);
  }

  private async geocode(by: 'latlng' | 'address', value: string): Promise<unknown[]> {
    const query = new URLSearchParams({ [by]: value, key: this.settings.mapsKey });
    const address = `${this.settings.mapsURL}/maps/api/geocode/json?${query}`;
    const reply: unknown = JSON.parse((await this.web.send({ method: 'GET', address })).text);
    return isRecord(reply) && Array.isArray(reply['results']) ? reply['results'] : [];
  }
}

const isComponent = (part: unknown): part is Component =>
  isRecord(part) &&
  Array.isArray(part['types']) &&
  typeof part['long_name'] === 'string' &&
  typeof part['short_name'] === 'string';

/** Each part counts by its first type. Without a house number the street follows a blank. */
function addressOf(parts: Component[]): FoundAddress {
  const long = (type: string) => parts.find(({ types }) => types[0] === type)?.long_name ?? '';
  return {
    hasValue: true,
    address: `${long('street_number')} ${long('route')}`,
    city: long('locality'),
    state: parts.find(({ types }) => types[0] === 'administrative_area_level_1')?.short_name ?? '',
    zip: long('postal_code'),
  };
}

function placeOf(result: unknown): Place | null {
  if (!isRecord(result) || !isRecord(result['geometry']) || !isRecord(result['geometry']['location'])) return null;
  const { lat, lng } = result['geometry']['location'];
  const place = { name: String(result['formatted_address'] ?? ''), latitude: Number(lat), longitude: Number(lng) };
  return place.name && isOnEarth(place) ? place : null;
}

import type { Uuid } from '../ble-central';

/** The long form of an identifier, in lower case: "FFF0" is short for "0000fff0-0000-1000-8000-00805f9b34fb". */
export function longUuid(uuid: Uuid): string {
  const text = uuid.toLowerCase();
  return /^[0-9a-f]{4}([0-9a-f]{4})?$/.test(text) ? `${text.padStart(8, '0')}-0000-1000-8000-00805f9b34fb` : text;
}

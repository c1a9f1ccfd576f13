/** One reading of an instrument app's export. */
export interface Channel {
  /** "LP", "T1", or the end of a probe's serial number. */
  name?: string;
  /** The reading's label in a flue gas document: "O₂", "FT". */
  description?: string;
  unit?: string;
  value?: number | string;
  /** "Return air", "Supply air"; empty when the app gave further data without a text. */
  place?: string;
}

export interface Device {
  name?: string;
  serial?: string;
}

export interface MeasurementDocument {
  isFlueGas: boolean;
  /** The one instrument, or the list of all that took part. */
  devices: Device | Device[];
  channels: Channel[];
  /** The refrigerants that it names. */
  refrigerants: string[];
}

type Json = Record<string, unknown>;
const record = (value: unknown): Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Json) : {};
const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Some apps write the bytes of their UTF-8 texts as one character each: "Â°F" for "°F". */
export function readText(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const bytes = Uint8Array.from(value, (character) => character.charCodeAt(0));
  if ([...value].some((character) => character > '\u00FF')) return value;
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return value;
  }
}

const readDevice = (value: unknown): Device => {
  const { name, serial } = record(value);
  return { name: readText(name), serial: typeof serial === 'number' ? String(serial) : readText(serial) };
};

function readChannel(value: unknown): Channel {
  const channel = record(value);
  const type = record(channel['type']);
  const first = record(list(channel['values'])[0]);
  const reading = first['value'];
  const further = first['additionalData'];
  return {
    name: readText(type['name']),
    description: readText(type['description']),
    unit: readText(record(channel['unit'])['name']),
    value: typeof reading === 'number' || typeof reading === 'string' ? reading : undefined,
    place: further ? (readText(record(list(further)[0])['description']) ?? '') : undefined,
  };
}

function readRefrigerant(value: unknown): string[] {
  const property = record(value);
  if (property['name'] !== 'refrigerant') return [];
  const name = record(list(property['values'])[0])['value'] || property['description'];
  return typeof name === 'string' ? [name] : [];
}

/** Checks a foreign document once; undefined when it has no channels or no properties. */
export function readDocument(json: unknown): MeasurementDocument | undefined {
  const { channels, properties, device, type } = record(json);
  if (!Array.isArray(channels) || !Array.isArray(properties)) return undefined;
  return {
    isFlueGas: record(type)['name'] === 'Flue Gas',
    devices: Array.isArray(device) ? device.map(readDevice) : readDevice(device),
    channels: channels.map(readChannel),
    refrigerants: properties.flatMap(readRefrigerant),
  };
}

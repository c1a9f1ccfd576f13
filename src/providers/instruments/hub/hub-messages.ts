import type { XmlItem } from '../../../platform/xml-reader/xml-reader';
import type { HubKey } from './hub-channels';

type XmlElement = Exclude<XmlItem, string>;

/** A message by its root element: readings come in `Vn`, answers in `Velnor`. */
export type HubMessage = Record<string, XmlItem>;

const INFORMATION = {
  model: 'Model',
  bluetooth_version: 'BTVer',
  certificate: 'Cert',
  date_code: 'DateCode',
  hardware_version: 'HW',
  serial_number: 'SN',
  firmware_version: 'Ver',
  zigbee_version: 'ZBVer',
} as const;

const WIRELESS_DEVICE = { name: 'Name', device_number: 'Dev', device_id: 'DevID', address: 'Addr' } as const;

/** In the order in which the toolbox shows them. */
export type HubDeviceInfo = Record<keyof typeof INFORMATION, string>;
export type HubWirelessDevice = Record<keyof typeof WIRELESS_DEVICE, string>;

const STX = '\x02';
const ETX = '\x03';
/** Ends every message of the hub. */
export const MESSAGE_END = `\n${ETX}`;
/** Characters; a measurement frame has a few hundred. */
const LONGEST_MESSAGE = 64 * 1024;

export const requestFrame = (sequence: number, name: string, attributes: string): string =>
  `${STX}<Velnor>\r\n\t<Rqst Seq="${sequence}">\r\n\t\t<${name}${attributes} />\r\n\t</Rqst>\r\n</Velnor>${ETX}`;

/** The message in a received chunk, without what the hub or the link put around it; null when there is none. */
export function messageText(chunk: string): string | null {
  const start = chunk.length > LONGEST_MESSAGE ? -1 : chunk.indexOf('<V');
  return start < 0 ? null : `<?xml version="1.0"?>${chunk.slice(start).replaceAll(STX, '').replaceAll(ETX, '')}`;
}

const isElement = (item: XmlItem | undefined): item is XmlElement => typeof item === 'object';

/** The first child with this name that has children or attributes of its own. */
export function firstElement(item: XmlItem | undefined, name: string): XmlElement | undefined {
  const first = isElement(item) ? item[name]?.[0] : undefined;
  return isElement(first) ? first : undefined;
}

export function firstText(item: XmlItem | undefined, name: string): string | undefined {
  const first = isElement(item) ? item[name]?.[0] : undefined;
  return typeof first === 'string' ? first : undefined;
}

/** Null unless every field is there. */
function readRecord<F extends string>(item: XmlItem, names: Record<F, string>): Record<F, string> | null {
  const fields = Object.entries<string>(names).map(([field, name]) => [field, firstText(item, name)] as const);
  return fields.every(([, text]) => text !== undefined) ? (Object.fromEntries(fields) as Record<F, string>) : null;
}

export const readInformation = (item: XmlItem): HubDeviceInfo | null => readRecord(item, INFORMATION);

/** The hub's wireless devices up to the first that is not whole. */
export function readWirelessDevices(list: XmlItem): HubWirelessDevice[] {
  const devices = (isElement(list) && list['ZDev']) || [];
  const read = devices.map((device) => readRecord(device, WIRELESS_DEVICE));
  const end = read.indexOf(null);
  return (end < 0 ? read : read.slice(0, end)) as HubWirelessDevice[];
}

const LOW_SIDE = ['pressure_evaporator', 'temperature_suction_line_condenser', 'temperature_outdoor_dry_bulb'] as const;
const HIGH_SIDE = ['pressure_condenser', 'temperature_liquid_line', 'temperature_discharge_line'] as const;

/** What a probe can feed, by its id: the first free one of each list. */
export function slotsOf(deviceId: string): readonly (readonly HubKey[])[] {
  const kind = /^Corvane-WP[12]-(P16|P40|MAN|RH)$/.exec(deviceId)?.[1];
  if (kind === 'P16') return LOW_SIDE.map((key) => [key]);
  if (kind === 'P40') return HIGH_SIDE.map((key) => [key]);
  if (kind === 'MAN') return [['pressure_static_total_external']];
  if (kind === 'RH')
    return [
      ['relative_humidity_entering', 'relative_humidity_leaving'],
      ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'],
    ];
  return [];
}

/*
 * Simulates Bluetooth probes that send one reading per notification as hexadecimal text. The kit
 * pairs each probe with a getter, which notify calls at the moment of sending, so a notification
 * carries the system's present state. RAW scales the value by its kind, and the rounded count goes
 * out under that kind's characteristic.
 */
import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { letters } from './bytes';
import { celsius } from './units';

const KINDS = {
  'Temp Sensor': { service: '08343333', characteristic: '08340005' },
  'Low Pressure Sensor': { service: '08342222', characteristic: '08340004' },
  'High Pressure Sensor': { service: '08341111', characteristic: '08340003' },
} as const;
type Kind = keyof typeof KINDS;

const uuid = (start: string): string => `${start}-4242-1ef7-2901-7ab0ca2d2184`;

/**
 * In tenths of °C, 50 °F becomes 100 and is sent as 0064. Pressures lie on a line that starts at
 * 1638 for 0 psig: 100 psig on the low side is 1638 + 4369.6, rounded to 6008 and sent as 1778.
 */
const RAW: Record<Kind, (value: number) => number> = {
  'Temp Sensor': (fahrenheit) => celsius(fahrenheit) * 10,
  'Low Pressure Sensor': (psi) => 1638 + psi / 0.0228854,
  'High Pressure Sensor': (psi) => 1638 + psi / 0.05343657,
};

/** One notification: °F or psig as four hexadecimal digits. */
export const sporlanLegacyReading = (kind: Kind, value: number): Uint8Array =>
  Uint8Array.from(letters(Math.round(RAW[kind](value)).toString(16).toUpperCase().padStart(4, '0')));

const sensor = (kind: Kind, id: string, value: () => number): Instrument => ({
  id,
  name: kind,
  uuids: [uuid(KINDS[kind].service)],
  notify: (send) => send(uuid(KINDS[kind].characteristic), sporlanLegacyReading(kind, value())),
});

/** A kit on a running system. */
export const sporlanLegacyKit = (system: AirConditioner): Instrument[] => [
  sensor('Low Pressure Sensor', 'SPORLAN-1-LOW', () => system.readings.lowPressure),
  sensor('High Pressure Sensor', 'SPORLAN-1-HIGH', () => system.readings.highPressure),
  sensor('Temp Sensor', 'SPORLAN-1-SUCTION', () => system.readings.suctionLine),
  sensor('Temp Sensor', 'SPORLAN-1-LIQUID', () => system.readings.liquidLine),
];

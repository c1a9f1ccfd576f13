import { conversionKgToLbs } from '../../../engine/formulas/conversions';
import { decimalDigit, firmwareOf, hexText, lineTemperature, low16, signedTenths } from '../../bytes';
import type { Heard } from '../advertising-probe-driver';

/*
 * A probe's packet, counted from the maker's letters "FP":
 *   3 kind, 4-7 serial, 8 switch position and battery, 13-14 reading, 17-18 humidity, firmware before the last three.
 * A manifold's packet, such as 4650005412345678a004800d0b02bd0300000000000071030104400000 (118.4 and 345.6 psi):
 *   3 kind, 4-7 serial, 8-15 low and high pressure, suction and liquid line, 22-23 third temperature, 26 battery.
 * Readings have 16 bits, low byte first, in tenths (the scale: in grams).
 */

const SERIAL_END = 8;

const serialOf = (bytes: Uint8Array): string | null =>
  bytes.length < SERIAL_END ? null : hexText(bytes.subarray(4, SERIAL_END));

/** Null without a whole serial. */
export function decodeProbe(bytes: Uint8Array): Heard | null {
  const serial = serialOf(bytes);
  if (serial === null) return null;
  const state = bytes.at(8);
  return {
    serial,
    switch_position: state === undefined ? null : decimalDigit(state >> 4),
    battery: state === undefined ? null : decimalDigit(state & 0x0f),
    firmware: firmwareOf(bytes),
  };
}

/** °F */
export const decodeLineTemperature = (bytes: Uint8Array): number | null => lineTemperature(low16(bytes, 13));

/** Tenths of psi as they are sent: which of them are negative shows only against the atmosphere. */
export const decodePressure = (bytes: Uint8Array): number | null => tenths(low16(bytes, 13));

/** °F and percent. */
export const decodeHygrometer = (bytes: Uint8Array): { temperature: number | null; humidity: number | null } => ({
  temperature: signedTenths(low16(bytes, 13)),
  humidity: signedTenths(low16(bytes, 17)),
});

/** lb */
export function decodeWeight(bytes: Uint8Array): number | null {
  const grams = low16(bytes, 13);
  return grams === null ? null : conversionKgToLbs(grams / 1000);
}

export interface ManifoldPacket {
  heard: Heard;
  model: 'SM480V' | 'SM380V';
  /** As `decodePressure` gives them. */
  low: number | null;
  high: number | null;
  /** °F */
  suction: number | null;
  liquid: number | null;
  /** Outdoor air or discharge line. */
  third: number | null;
}

/** Null without a whole serial. */
export function decodeManifold(bytes: Uint8Array): ManifoldPacket | null {
  const serial = serialOf(bytes);
  if (serial === null) return null;
  const battery = bytes.at(26);
  return {
    heard: {
      serial,
      switch_position: 0,
      battery: battery === undefined ? null : decimalDigit(battery >> 4),
      firmware: firmwareOf(bytes),
    },
    model: bytes[3] === 0x52 ? 'SM380V' : 'SM480V',
    low: tenths(low16(bytes, 8)),
    high: tenths(low16(bytes, 10)),
    suction: lineTemperature(low16(bytes, 12)),
    liquid: lineTemperature(low16(bytes, 14)),
    third: lineTemperature(low16(bytes, 22)),
  };
}

const tenths = (raw: number | null): number | null => (raw === null ? null : raw / 10);

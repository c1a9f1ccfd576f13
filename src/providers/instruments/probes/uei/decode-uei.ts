import { decimalDigit, firmwareOf, high16, high32, lineTemperature, signedTenths } from '../../bytes';
import type { Heard } from '../advertising-probe-driver';

/*
 * A packet such as ff02004144150504d20000002e4003004146150510e100020b0104000000 (118.4 psi and 52.3 °F) holds two
 * records, each with its kind (two letters), two parts of the serial and a number, high byte first:
 *   3-13  a pressure probe (AD, hundredths of psi in 32 bits) or a hygrometer (AE, tenths of °F and of percent),
 *   16-24 a clamp (AF, tenths of °F).
 * Byte 14 holds the battery of both; the firmware stands before the last three bytes.
 */

const FIRST = 3;
const SECOND = 16;

const lastDigits = (value: number, count: number): string => String(value).padStart(count, '0').slice(-count);

/** Null unless a whole serial of this kind stands at that place. */
function heardAt(bytes: Uint8Array, at: number, letters: string): Heard | null {
  const number = high16(bytes, at + 4);
  if (number === null || String.fromCharCode(bytes[at], bytes[at + 1]) !== letters) return null;
  const parts = lastDigits(bytes[at + 2], 2) + lastDigits(bytes[at + 3], 2) + lastDigits(number, 4);
  const battery = bytes.at(14);
  return {
    serial: `01${letters}${parts}01`,
    battery: battery === undefined ? null : decimalDigit(battery & 0x0f),
    firmware: firmwareOf(bytes),
  };
}

export interface PressurePacket {
  heard: Heard;
  /** psi */
  pressure: number | null;
}

export function decodePressure(bytes: Uint8Array): PressurePacket | null {
  const heard = heardAt(bytes, FIRST, 'AD');
  if (!heard) return null;
  const raw = high32(bytes, 10);
  if (raw === null) return { heard, pressure: null };
  return { heard, pressure: (raw > 4_200_000_000 ? raw - 2 ** 32 : raw) / 100 };
}

export interface AirPacket {
  heard: Heard;
  /** °F */
  temperature: number | null;
  /** Percent. */
  humidity: number | null;
}

export function decodeHygrometer(bytes: Uint8Array): AirPacket | null {
  const heard = heardAt(bytes, FIRST, 'AE');
  if (!heard) return null;
  return { heard, temperature: signedTenths(high16(bytes, 10)), humidity: signedTenths(high16(bytes, 12)) };
}

export interface LinePacket {
  heard: Heard;
  /** °F */
  temperature: number | null;
}

export function decodeLineTemperature(bytes: Uint8Array): LinePacket | null {
  const heard = heardAt(bytes, SECOND, 'AF');
  return heard && { heard, temperature: lineTemperature(high16(bytes, 23)) };
}

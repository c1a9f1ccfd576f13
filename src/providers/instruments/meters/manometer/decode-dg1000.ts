import { lowFloat } from '../../bytes';

export interface Channels {
  /** Pa; null where the instrument shows none. */
  a: number | null;
  /** Airflow in CFM, or what else its mode says. */
  b: number | null;
}

/**
 * A status byte and a little-endian float for each channel. 25 Pa and 412 CFM:
 * 00 00 00 C8 41 00 00 00 CE 43
 *
 * Null for a packet that was cut: the channels belong together.
 */
export const decodeMeasurement = (bytes: Uint8Array): Channels | null =>
  bytes.length < 10 ? null : { a: lowFloat(bytes, 1), b: lowFloat(bytes, 6) };

export interface Nsop {
  nsop_state: string;
  nsop_value: number | null;
}

/** The pressure of the running system, here 1 Pa in state 1: 01 00 00 80 3F. Null for a packet that was cut. */
export const decodeNsop = (bytes: Uint8Array): Nsop | null =>
  bytes.length < 5 ? null : { nsop_state: decodeCode(bytes), nsop_value: lowFloat(bytes, 1) };

/** A mode or a device as the number's text; the empty text for none. */
export const decodeCode = (bytes: Uint8Array): string => (bytes.length > 0 ? String(bytes[0]) : '');

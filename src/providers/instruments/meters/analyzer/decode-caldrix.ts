import { fixedDecimals } from '../../../engine/units/number-text';
import { lowFloat } from '../../bytes';
import {
  getCountryCode,
  getDeviceType,
  getFuelType,
  getHardwareVersion,
  getSoftwareVersion,
} from './device-information';

/** Reads complete replies of the analyzer; null stands for one that was cut. */

const FIRST_DATA = 4;
/** The most values that the analyzer is asked for. */
export const MOST_VALUES = 20;
/** Stands in a measure list where there is no value. */
const NO_VALUE = 0xfe967699;

const view = (bytes: Uint8Array): DataView => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);

export function decodeDeviceInfo(bytes: Uint8Array) {
  if (bytes.length < 52) return null;
  const data = view(bytes);
  const number = (at: number): number => data.getUint32(at, true);
  const text = (from: number, to: number): string => String.fromCharCode(...bytes.subarray(from, to));
  const date = (at: number): string => new Date(number(at) * 1000).toLocaleDateString();
  return {
    device_type: getDeviceType(data.getUint16(4, true)),
    company_id: text(8, 10),
    measure_device_id: text(10, 12),
    serial_number: text(12, 20),
    test_site: text(20, 23),
    test_date: text(23, 27),
    operating_hours: String(number(28)),
    production_date: date(32),
    software_version: getSoftwareVersion(String(number(36))),
    hardware_version: getHardwareVersion(String(number(40))),
    country_code: getCountryCode(number(44)),
    date_last_service: date(48),
  };
}
export type DeviceInfo = NonNullable<ReturnType<typeof decodeDeviceInfo>>;

export interface MeasureInfo {
  /** While a pressure is measured, the channel. */
  o2_reference_value: number;
  fuel_number: string;
  /** What the analyzer is doing. */
  measurement_status: number;
  co_limit_to_purge: number;
}

export function decodeMeasureInfo(bytes: Uint8Array): MeasureInfo | null {
  if (bytes.length < 8) return null;
  const [o2_reference_value, fuel, measurement_status, co_limit_to_purge] = bytes.subarray(FIRST_DATA);
  return { o2_reference_value, fuel_number: getFuelType(fuel), measurement_status, co_limit_to_purge };
}

export interface DeviceStatus {
  count_factors: number;
  connected_to_base: number;
  count_measure_values: number;
}

export function decodeDeviceStatus(bytes: Uint8Array): DeviceStatus | null {
  if (bytes.length < 8) return null;
  const word = view(bytes).getUint32(FIRST_DATA, true);
  return {
    count_factors: (word >>> 17) & 0x7ff,
    connected_to_base: (word >>> 10) & 0x3,
    count_measure_values: word & 0x3ff,
  };
}

export interface DictionaryEntry {
  measurement_id: number;
  decimals: number;
  unit_id: number;
  /** The latest reading at this position. */
  value: number | null;
}

/** One entry for each of `count` values, as far as they have arrived. */
export function decodeDictionary(bytes: Uint8Array, count: number): DictionaryEntry[] {
  const data = view(bytes);
  const whole = Math.floor((bytes.length - FIRST_DATA) / 4);
  return Array.from({ length: Math.max(0, Math.min(count, whole, MOST_VALUES)) }, (_, position) => {
    const at = FIRST_DATA + 4 * position;
    const format = data.getUint16(at + 2, true);
    return {
      measurement_id: data.getUint16(at, true),
      decimals: (format >> 9) & 0xf,
      unit_id: format & 0x1ff,
      value: null,
    };
  });
}

/** The reading at one position of a measure list. */
export function decodeReading(bytes: Uint8Array, position: number): number | null {
  const at = FIRST_DATA + 4 * position;
  if (at + 4 > bytes.length || view(bytes).getUint32(at, true) === NO_VALUE) return null;
  return lowFloat(bytes, at);
}

export const rounded = (value: number | null, decimals: number): number | null =>
  value === null || !Number.isFinite(value) ? null : Number(fixedDecimals(value, decimals)) + 0;

import { fixedDecimals } from '../../../engine/units/number-text';
import {
  OVERLOAD,
  type Annunciators,
  type Bit,
  type MeterMode,
  type MeterReading,
  type OverloadCode,
  type SubReading,
} from './meter-reading';
import { BASE_UNITS, rangeOf } from './ranges';

/** Reads the packets of both clamp meters. Null stands for a packet that cannot be read. */

type Digits = number | OverloadCode;

interface Decoded extends Annunciators {
  mode: MeterMode;
  value: Digits;
  sign: 1 | -1;
  sub1: SubReading | null;
  sub2: SubReading | null;
}

const bit = (byte: number, position: number): Bit => ((byte >> position) & 1) as Bit;
const signOf = (byte: number): 1 | -1 => (bit(byte, 7) ? -1 : 1);

/** A number times a power of ten, put together from its digits: a product would leave dust in the last places. */
export function shifted(value: number, power: number): number {
  const [digits, exponent = '0'] = String(value).split('e');
  return Number(`${digits}e${Number(exponent) + power}`);
}

/** Four decimal digits, one in each half-byte. */
function packedDigits(high: number, low: number): Digits | null {
  const text = ((high << 8) | low).toString(16).padStart(4, '0');
  if (text === 'eeee' || text === 'ffff') return text;
  return /^\d{4}$/.test(text) ? Number(text) : null;
}

const raised = (value: Digits, exponent: number): Digits =>
  typeof value === 'number' ? shifted(value, exponent) : value;

/** The reading in its unit and range. The value is already raised to its exponent. */
function getRangeUnitsAndTrueValue(decoded: Decoded, exponent: number): MeterReading {
  const { mode, value, sign, ...rest } = decoded;
  const range = rangeOf(mode, exponent);
  const { units = '', adjustment = 0, decimals = 1, max = 0 } = range ?? {};
  const shown = mode === 0 ? Number(typeof value === 'number' && value > 0) : value;
  // Adding 0 takes the sign off a zero.
  const base = typeof shown === 'number' ? shown * sign + 0 : OVERLOAD;
  return {
    ...rest,
    mode,
    sign,
    exponent,
    base_value: base,
    base_units: (range && BASE_UNITS[mode ?? -1]) ?? '',
    true_value: base === OVERLOAD ? OVERLOAD : fixedDecimals(shifted(base, adjustment), decimals),
    true_units: units,
    unit_base_adjustment: adjustment,
    rounding: decimals,
    min_range: !decoded.ac_dc && (mode === 1 || mode === 2) ? 0 - max : 0,
    max_range: max,
    trend_min_range: mode === 0 ? 1 : 10,
  };
}

// iDVM510: mode, flags, power of ten, sign, and four digits. 239.8 V AC: 00 01 02 81 00 23 98

const getExponent = (bytes: Uint8Array): number => (bit(bytes[3], 7) ? 0 - (bytes[3] & 0x7f) : bytes[3] & 0x7f);

function getModeFlagAndBaseValue(bytes: Uint8Array): Decoded | null {
  const value = packedDigits(bytes[5], bytes[6]);
  if (value === null) return null;
  const mode = bytes[1] & 0x0f;
  const flags = bytes[2];
  return {
    mode: mode > 9 ? null : mode,
    flag: flags.toString(2).padStart(8, '0'),
    ac_dc: bit(flags, 1),
    hold: bit(flags, 2),
    continuity: bit(flags, 3),
    rel_or_ncv: bit(flags, 4),
    diode: bit(flags, 5),
    low_battery: bit(flags, 6),
    value,
    sign: signOf(bytes[4]),
    sub1: null,
    sub2: null,
  };
}

export function decode(bytes: Uint8Array): MeterReading | null {
  const decoded = bytes.length < 7 ? null : getModeFlagAndBaseValue(bytes);
  if (!decoded) return null;
  const exponent = getExponent(bytes);
  return getRangeUnitsAndTrueValue({ ...decoded, value: raised(decoded.value, exponent) }, exponent);
}

// iDVM550: it sends the segments of its display, in two parts. 239.8 V AC:
// AA 00 00 00 00 00 00 00 00 98 23 10 00 60 00 00 00 00 00 00 | 00 00

const POWER = 9;
/** Where the main reading and the two beside a power have the byte with their sign and decimal point. */
const MAIN = 11;
const FIRST = 21;
const SECOND = 27;

const firstSet = <T>(choices: readonly (readonly [Bit, T])[]): T | undefined => choices.find(([isSet]) => isSet)?.[1];

/** From the decimal point and the prefix of the unit; the point's byte is followed by two with prefixes. */
function displayExponent(bytes: Uint8Array, at: number): number {
  const [point, small, large] = bytes.subarray(at, at + 3);
  const decimals = firstSet([
    [bit(point, 4), -1],
    [bit(point, 5), -2],
    [bit(point, 6), -3],
  ]);
  const prefix = firstSet([
    [bit(small, 4), -9],
    [bit(small, 3), -6],
    [bit(small, 2), -3],
    [bit(large, 4), 3],
    [bit(large, 3), 6],
  ]);
  return (decimals ?? 0) + (prefix ?? 0);
}

const getExponent550 = (first: Uint8Array): number => displayExponent(first, MAIN);

const mode550 = (bytes: Uint8Array): MeterMode =>
  firstSet([
    [bit(bytes[14], 6), 0],
    [bit(bytes[13], 5), 1],
    [bit(bytes[12], 0), 2],
    [bit(bytes[13], 1), 3],
    [bit(bytes[12], 1), 5],
    [bit(bytes[13], 2), 6],
    [bit(bytes[15], 0), POWER],
  ]) ?? null;

function shownUnits(mode: SubReading['mode'], exponent: number): string | null {
  if (mode === null) return null;
  if (mode === 1) return exponent === -4 ? 'mV' : 'V';
  if (exponent === -7 || exponent === -6) return '\u03bcA';
  return exponent === -5 || exponent === -4 ? 'mA' : 'A';
}

function subReading(bytes: Uint8Array, at: number): SubReading {
  const exponent = displayExponent(bytes, at);
  const digits = packedDigits(bytes[at - 1], bytes[at - 2]);
  const value = digits === null ? null : raised(digits, exponent);
  const mode = bit(bytes[at + 2], 5) ? 1 : bit(bytes[at + 1], 0) ? 2 : null;
  return {
    value: typeof value === 'number' ? value * signOf(bytes[at]) + 0 : value,
    mode,
    units: shownUnits(mode, exponent),
  };
}

function mainDigits(bytes: Uint8Array, mode: MeterMode): Digits | null {
  const [low, high] = bytes.subarray(9, 11);
  const digits = packedDigits(high, low);
  if (typeof digits === 'string') return digits;
  if (high === 0x00 && low === 0xff) return 1;
  return mode === null ? 'ffff' : digits;
}

function getModeFlagAndBaseValue550(bytes: Uint8Array): Decoded | null {
  if (bytes.length < 16) return null;
  const mode = mode550(bytes);
  const value = mainDigits(bytes, mode);
  const hasSubReadings = mode === POWER;
  if (value === null || (hasSubReadings && bytes.length < 30)) return null;
  return {
    mode,
    flag: null,
    ac_dc: bit(bytes[13], 6),
    hold: bit(bytes[14], 7),
    continuity: bit(bytes[12], 5),
    rel_or_ncv: bit(bytes[14], 2),
    diode: bit(bytes[12], 6),
    low_battery: bit(bytes[12], 7),
    value,
    sign: signOf(bytes[MAIN]),
    sub1: hasSubReadings ? subReading(bytes, FIRST) : null,
    sub2: hasSubReadings ? subReading(bytes, SECOND) : null,
  };
}

/** A reading arrives in two parts. */
export function decode550(first: Uint8Array, second: Uint8Array): MeterReading | null {
  if (first.length < 14) return null;
  const decoded = getModeFlagAndBaseValue550(Uint8Array.of(...first, ...second));
  if (!decoded) return null;
  const exponent = getExponent550(first);
  return getRangeUnitsAndTrueValue({ ...decoded, value: raised(decoded.value, exponent) }, exponent);
}

/** Numbers in a packet that may have been cut anywhere: null where a byte is missing. */

export const low16 = (bytes: Uint8Array, at: number): number | null =>
  at + 2 > bytes.length ? null : bytes[at] + bytes[at + 1] * 0x100;

export const high16 = (bytes: Uint8Array, at: number): number | null =>
  at + 2 > bytes.length ? null : bytes[at] * 0x100 + bytes[at + 1];

export const high32 = (bytes: Uint8Array, at: number): number | null =>
  at + 4 > bytes.length ? null : (high16(bytes, at) ?? 0) * 0x10000 + (high16(bytes, at + 2) ?? 0);

export const lowFloat = (bytes: Uint8Array, at: number): number | null => {
  if (at + 4 > bytes.length) return null;
  const value = new DataView(bytes.buffer, bytes.byteOffset).getFloat32(at, true);
  return Number.isFinite(value) ? value : null;
};

/** A half of a byte that stands for a decimal digit. */
export const decimalDigit = (nibble: number): number | null => (nibble <= 9 ? nibble : null);

export const hexText = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');

/** Tenths in 16 bits: what would be above 6000.0 is negative. */
export function signedTenths(raw: number | null): number | null {
  if (raw === null) return null;
  return (raw > 60_000 ? raw - 0x10000 : raw) / 10;
}

/** °F; nothing on a system is hotter than 1000 °F. */
export function lineTemperature(raw: number | null): number | null {
  const value = signedTenths(raw);
  return value === null || value > 1000 ? null : value;
}

/** The firmware's version stands five bytes before the end. */
export const firmwareOf = (bytes: Uint8Array): string => hexText(bytes.subarray(-5, -3));

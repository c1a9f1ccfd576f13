/** Conversions between numbers and the digits in which instruments send and show them. Exact below 2^53. */

export const checkBin = (text: string): boolean => /^[01]{1,64}$/.test(text);
export const checkDec = (text: string): boolean => /^\d{1,64}$/.test(text);
export const checkHex = (text: string): boolean => /^[\da-f]{1,64}$/i.test(text);

export const pad = (text: string | number, width: number): string => String(text).padStart(width, '0');
export const unpad = (text: string | number): string => String(text).replace(/^0+/, '');

const fromDecimal = (number: number, base: number): string =>
  /^\d+$/.test(String(number)) ? Number(number).toString(base) : '';
export const dec2bin = (number: number): string => fromDecimal(number, 2);
export const dec2hex = (number: number): string => fromDecimal(number, 16);

export const bin2dec = (text: string): string => (checkBin(text) ? BigInt(`0b${text}`).toString() : '');
export const bin2hex = (text: string): string => (checkBin(text) ? BigInt(`0b${text}`).toString(16) : '');
export const hex2bin = (text: string): string => (checkHex(text) ? BigInt(`0x${text}`).toString(2) : '');
export const hex2dec = (text: string): string => (checkHex(text) ? BigInt(`0x${text}`).toString() : '');

/** Eight digits, the most significant first, of a single-precision number. */
export function hex2float(text: string): number {
  if (!/^[\da-f]{8}$/i.test(text)) return NaN;
  const view = new DataView(new ArrayBuffer(4));
  view.setUint32(0, parseInt(text, 16));
  return view.getFloat32(0);
}

export const ua2hex = (bytes: Uint8Array): string[] => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0'));

const isSendable = (number: number): boolean => Number.isInteger(number) && number >= 0 && number < 6000;
/** The high byte of a number below 6000; nothing for any other. */
export const getFirstBytes = (number: number): number | undefined =>
  isSendable(number) ? Math.floor(number / 256) : undefined;
/** The low byte of a number below 6000; nothing for any other. */
export const getSecondBytes = (number: number): number | undefined => (isSendable(number) ? number % 256 : undefined);

/** Hours and minutes, "01:30"; what follows them does not count. */
export function convertTimeToSeconds(text: string): number {
  // A field with a leading zero counts by its second digit alone.
  const [hours, minutes] = text
    .split(':')
    .map((field) => parseInt(field.startsWith('0') ? (field[1] ?? '0') : field, 10));
  return 3600 * hours + 60 * minutes;
}

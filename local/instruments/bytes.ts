/** 16-bit numbers, low byte first; a negative one in two's complement. */
export const low16 = (value: number): [number, number] => [Math.round(value) & 0xff, (Math.round(value) >> 8) & 0xff];
/** 16-bit numbers, high byte first. */
export const high16 = (value: number): [number, number] => [(Math.round(value) >> 8) & 0xff, Math.round(value) & 0xff];
/** 32-bit numbers, high byte first. */
export const high32 = (value: number): [number, number, number, number] => [
  ...high16(Math.floor(Math.round(value) / 0x10000)),
  ...high16(Math.round(value) & 0xffff),
];
export const hex = (text: string): number[] => (text.match(/../g) ?? []).map((pair) => parseInt(pair, 16));
export const letters = (text: string): number[] => Array.from(text, (letter) => letter.charCodeAt(0));

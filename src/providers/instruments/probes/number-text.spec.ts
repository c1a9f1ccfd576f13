/*
 * Pins down how number texts are converted and how readings are shown, including malformed input
 * and rounding.
 */
import { describe, expect, it } from 'vitest';
import * as text from './number-text';

// Text with a digit outside its base gives an empty string, as does a negative number turned into
// binary.
describe('digits', () => {
  it.each([
    [text.hex2float('41C80000'), 25],
    [text.hex2float('7FC00000'), NaN],
    [text.hex2float('00000001'), 2 ** -149],
    [text.hex2dec('ff'), '255'],
    [text.hex2dec('0g'), ''],
    [text.hex2bin('0a'), '1010'],
    [text.bin2hex('11111111'), 'ff'],
    [text.bin2dec('2'), ''],
    [text.dec2bin(-5), ''],
    [text.dec2hex(9007199254740991), '1fffffffffffff'],
    [text.pad(7, 3), '007'],
    [text.unpad('0070'), '70'],
    [text.unpad('000'), ''],
  ])('%s is %s', (found, expected) => expect(found).toBe(expected));

  // The first byte is the number divided by 256, the second the remainder: 5999 is 23 × 256 + 111.
  // From 6000 up, and below zero, both are undefined.
  it('splits numbers below 6000 into bytes', () => {
    const split = (n: number) => [text.getFirstBytes(n), text.getSecondBytes(n)];
    expect([255, 256, 5999, 6000, -1].map(split)).toEqual([
      [0, 255],
      [1, 0],
      [23, 111],
      [undefined, undefined],
      [undefined, undefined],
    ]);
  });

  it('reads hours and minutes', () => {
    expect(['01:30', '00:05', '2:03:59', '007:10'].map(text.convertTimeToSeconds)).toEqual([5400, 300, 7380, 600]);
  });
});

describe('readings as text', () => {
  // Null, blank and non-numeric readings show as dashes, while Infinity comes back unchanged.
  it.each([
    [1234567.891, '2', '1,234,567.89'],
    [5, '7', '5.0'],
    [2.5, '0', '3'],
    [-0.04, '1', '-0.0'],
    ['12.34', '1', '12.3'],
    [0, undefined, '0.0'],
    [null, '1', '--'],
    [' ', '1', '--'],
    ['OL', '1', '--'],
    [Infinity, '1', Infinity],
  ])('%s with %s decimals is %s', (value, decimals, shown) => expect(text.prettifyData(value, decimals)).toBe(shown));

  // Digits with a leading zero or a second decimal point are left ungrouped.
  it.each([
    ['1234567.891', '1,234,567.891'],
    ['-1234.5', '-1,234.5'],
    ['0123456', '0123456'],
    ['1.2.3', '1.2.3'],
    ['1234.5.6', '1234.5.6'],
  ])('%s is grouped as %s', (digits, shown) => expect(text.delimitNumbers(digits)).toBe(shown));
});

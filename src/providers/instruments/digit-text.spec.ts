/*
 * Pins the digit conversions with fixed pairs, including the results for input they refuse: NaN,
 * an empty text or undefined.
 */
import { describe, expect, it } from 'vitest';
import * as text from './digit-text';

describe('digits', () => {
  // 41C80000 holds 1.5625 × 2^4 = 25. `toBe` compares with Object.is, so NaN equals NaN.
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

  it('splits numbers below 6000 into bytes', () => {
    const split = (n: number) => [text.getFirstBytes(n), text.getSecondBytes(n)];
    // 5999 = 23 × 256 + 111; 6000 is the first number refused.
    expect([255, 256, 5999, 6000, -1].map(split)).toEqual([
      [0, 255],
      [1, 0],
      [23, 111],
      [undefined, undefined],
      [undefined, undefined],
    ]);
  });

  it('reads hours and minutes', () => {
    // In "007:10" the hours count as 0, their second digit, which leaves 600 seconds.
    expect(['01:30', '00:05', '2:03:59', '007:10'].map(text.convertTimeToSeconds)).toEqual([5400, 300, 7380, 600]);
  });
});

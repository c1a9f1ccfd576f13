/*
 * Tries splitText at several row lengths on a text that has characters of two UTF-16 units.
 */
import { expect, it } from 'vitest';
import { splitText } from './split-text';

it('cuts a text into rows that hold whole characters and join to the same text', () => {
  const text = 'ab🏠🏠c🏠';
  // At length 3 the first cut would halve a house, so the first row is only `ab`.
  for (const length of [2, 3, 4, 5, 100]) {
    const rows = splitText(text, length);
    expect(rows.join('')).toBe(text);
    expect(Math.max(...rows.map((row) => row.length))).toBeLessThanOrEqual(length);
    // Half a character has no such form, and throws.
    rows.forEach(encodeURIComponent);
  }
  expect(splitText('')).toEqual(['']);
});

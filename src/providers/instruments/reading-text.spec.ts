/*
 * Checks the shown text of readings: grouping, rounding, the fallback to one decimal for '7' or
 * undefined, and dashes for what is no number.
 */
import { expect, it } from 'vitest';
import { readingText } from './reading-text';

it.each([
  [1234567.891, '2', '1,234,567.89'],
  [5, '7', '5.0'],
  [2.5, '0', '3'],
  [-0.04, '1', '0.0'],
  ['12.34', '1', '12.3'],
  [0, undefined, '0.0'],
  [null, '1', '--'],
  [' ', '1', '--'],
  ['OL', '1', '--'],
  [Infinity, '1', Infinity],
])('%s with %s decimals is %s', (value, decimals, shown) => expect(readingText(value, decimals)).toBe(shown));

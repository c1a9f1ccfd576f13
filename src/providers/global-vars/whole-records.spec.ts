/*
 * Cuts the last brace off a map's JSON text and expects both records back, the huge photo
 * included.
 */
import { expect, it } from 'vitest';
import { wholeRecords } from './whole-records';

it('finds whole records behind a large photo and texts with quotes and braces', () => {
  const records = { staging: { photo: 'A'.repeat(10_000_000) }, Aa1Bb2Cc3Dd4Ee: { notes: 'a "}" and a \\' } };
  expect(wholeRecords(JSON.stringify(records).slice(0, -1))).toEqual(records);
});

/*
 * Checks distances along one meridian, where latitude alone sets the miles, and the sorting by
 * them, with each record's number in the list as its key, so that '2 1 0' puts the last record
 * first.
 */
import { expect, it } from 'vitest';
import { milesBetween, nearestFirst, type Placed } from './positions';

const here = { latitude: 40, longitude: -100 };
/** A place so many miles due north. */
const north = (miles: number): Placed => ({
  latitude: 40 + (miles * 1.60934 * 180) / (Math.PI * 6371),
  longitude: -100,
});

it('measures great circles in miles', () => {
  expect(milesBetween(here, { latitude: 40.15, longitude: -100 })).toBeCloseTo(10.36, 2);
  expect(milesBetween(here, { latitude: 40.13, longitude: -100 })).toBeCloseTo(8.98, 2);
});

it.each<[string, Placed[], string]>([
  ['by number, not by text', [north(10.2), north(9.5), north(0.8)], '2 1 0'],
  ['equal ones as they stand', [north(3), north(3), north(1)], '2 0 1'],
  ['without a place by their own', [north(2.3), {}, north(0.8)], '2 1 0'],
  ['with half a place as without one', [north(5), { longitude: -100 }, north(9)], '1 0 2'],
  ['with a place that stands as text', [{ latitude: '40.1', longitude: '-100' }, north(1)], '1 0'],
])('puts records in order: %s', (_, records, order) => {
  const keys = Object.keys(records);
  expect(nearestFirst(keys, (key) => records[Number(key)], here).join(' ')).toBe(order);
  expect(keys).toHaveLength(records.length);
});

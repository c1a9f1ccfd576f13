import { expect, it } from 'vitest';
import { DECODERS, fuzzDecoder, fuzzDrivers } from './fuzz.fixture';

it.each(DECODERS)('%s: nothing comes of a broken packet but null or a number', (_name, decode, shortest) => {
  expect(fuzzDecoder(decode, shortest, 100_000)).toBeNull();
});

it('drivers list no probe without a whole serial', () => {
  expect(fuzzDrivers(50_000)).toBeNull();
});

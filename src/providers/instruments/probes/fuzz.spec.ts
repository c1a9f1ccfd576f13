/*
 * Runs the fuzzing helpers over many broken packets and checks that the table of decoders is
 * complete.
 */
import { readdirSync } from 'node:fs';
import { expect, it } from 'vitest';
import { DECODERS, fuzzDecoder, fuzzDrivers } from './fuzz.fixture';

it.each(DECODERS)('%s: nothing comes of a broken packet but null or a number', (_name, decode, shortest) => {
  expect(fuzzDecoder(decode, shortest, 100_000)).toBeNull();
});

it('every decoder of a probe is tried with broken packets', async () => {
  // Flattening also picks up the fourth element, which is how a decoder wrapped in an arrow
  // function counts as tried.
  const tried = new Set(DECODERS.flat());
  const found: string[] = [];
  const missing: string[] = [];
  for (const file of readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })) {
    if (!/decode-[\w-]+\.ts$/.test(file)) continue;
    const decoders = Object.entries((await import(`${import.meta.dirname}/${file}`)) as object);
    for (const [name, decoder] of decoders.filter(([name]) => name.startsWith('decode')))
      (tried.has(decoder) ? found : missing).push(`${name} in ${file}`);
  }
  expect(missing).toEqual([]);
  // Without this, a file pattern that matches nothing would let the test pass.
  expect(found).not.toEqual([]);
});

it('drivers list no probe without a whole serial', () => {
  expect(fuzzDrivers(50_000)).toBeNull();
});

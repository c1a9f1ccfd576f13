/*
 * Throws damaged packets at the decoders of the clamp meter, the manometer and the analyzer, and
 * accepts only null or whole values from them. Each decoder gets 20,000 rounds from the same seed:
 * a sample or random bytes, perhaps cut, perhaps with some bytes overwritten. A failing packet is
 * printed as hex. A second test feeds the reply buffers without end and bounds what they hold.
 */
import { expect, it } from 'vitest';
import { packet, seededRandom } from '../../instruments.fixture';
import { decode, decode550 } from '../clamp-meter/decode-dezorad';
import { decodeCode, decodeMeasurement, decodeNsop } from '../manometer/decode-dg1000';
import { BLOCKS, type ReplyLabel } from './command-frames';
import {
  decodeDeviceInfo,
  decodeDeviceStatus,
  decodeDictionary,
  decodeMeasureInfo,
  decodeReading,
} from './decode-caldrix';
import { ReplyBuffers } from './reply-buffers';

const SAMPLES = [
  '000000c841000000ce43',
  '010000803f',
  '00010281002398',
  'aa00000000000000009823100060010000000000000098231000200000500120050000',
  '0004000014000000fa3f00000000000000000000',
  `00040000${'997696fe'.repeat(11)}00001041${'997696fe'.repeat(8)}fa3f`,
].map(packet);

/**
 * One instance serves all rounds, so whatever it keeps of one packet meets the next.
 */
const buffers = new ReplyBuffers();
const labels = Object.keys(BLOCKS) as ReplyLabel[];

const DECODERS: [string, (bytes: Uint8Array) => unknown][] = [
  ['manometer channels', decodeMeasurement],
  ['manometer system pressure', decodeNsop],
  ['manometer codes', decodeCode],
  ['iDVM510', decode],
  ['iDVM550', (bytes) => decode550(bytes.slice(0, 20), bytes.slice(20))],
  ['analyzer information', decodeDeviceInfo],
  ['analyzer test', decodeMeasureInfo],
  ['analyzer status', decodeDeviceStatus],
  ['analyzer dictionary', (bytes) => decodeDictionary(bytes, 20)],
  ['analyzer readings', (bytes) => Array.from({ length: 20 }, (_, position) => decodeReading(bytes, position))],
  ['analyzer pieces', (bytes) => labels.map((label) => buffers.take(label, bytes, bytes.length % 21)?.length ?? 0)],
];

/**
 * Null passes through the last line, undefined does not. Arrays and objects are searched to their
 * depth, so one NaN in a nested field fails the packet.
 */
const isSound = (value: unknown): boolean => {
  if (typeof value === 'number') return Number.isFinite(value);
  if (typeof value === 'string') return !/NaN|Infinity|undefined/.test(value);
  if (typeof value === 'object' && value !== null) return Object.values(value).every(isSound);
  return value !== undefined;
};

it.each(DECODERS)('%s: nothing comes of a broken packet but null or whole values', (_name, read) => {
  const random = seededRandom(3);
  const below = (limit: number): number => Math.floor(random() * limit);
  for (let count = 0; count < 20_000; count++) {
    const sample = random() < 0.3 ? Uint8Array.from({ length: below(110) }, () => below(256)) : SAMPLES[below(6)];
    // The slice is a copy, so the damage below does not reach the shared samples.
    const bytes = sample.slice(0, random() < 0.5 ? sample.length : below(sample.length));
    for (let damaged = below(4); damaged > 0 && bytes.length > 0; damaged--) bytes[below(bytes.length)] = below(256);
    if (!isSound(read(bytes))) expect.fail(Buffer.from(bytes).toString('hex'));
  }
});

it('no reply grows beyond the longest one', () => {
  const pieces = new ReplyBuffers();
  const piece = packet('0004000001');
  // 1000 pieces of 5 bytes make 5000, far above the 100 that a reply may have.
  for (let count = 0; count < 1000; count++)
    expect(pieces.take('measurelist', piece, 0)?.length ?? 0).toBeLessThanOrEqual(100);
  expect(JSON.stringify(pieces).length).toBeLessThan(600);
});

/*
 * Feeds generated frames part by part into the buffers and checks at which part a whole frame
 * comes out.
 */
import { expect, it } from 'vitest';
import { testoFrame } from '../../../../../local/instruments/testo';
import { decodeAirTemperature, decodeHumidity } from './decode-testo';
import { FrameBuffers } from './frame-buffers';

it('gives one reading of a hygrometer in three rounds of alternating frames', () => {
  const buffers = new FrameBuffers();
  const readings = [1, 2, 3, 4, 5, 6, 7, 8].map((round) => {
    const parts = [...testoFrame('air', round), ...testoFrame('humidity', 40 + round)];
    const [frame] = parts.flatMap((part) => buffers.take('1', part, true) ?? []);
    return frame?.temperature && [decodeAirTemperature(frame.temperature), decodeHumidity(frame.bytes)];
  });
  // Round 1 fills both buffers, the humidity start of round 2 gives the pair, and round 3 passes
  // while the old humidity outgrows the limit.
  expect(readings.map(Boolean)).toEqual([false, true, false, false, true, false, false, true]);
  // Both values stem from round 1: 1 °C is 33.8 °F, and 40 + 1 is 41.
  expect(readings[1]).toEqual([33.8, 41]);
});

it('drops a frame that never ends, and reads the next one', () => {
  const buffers = new FrameBuffers();
  const [start, end] = testoFrame('pressure', 1000);
  buffers.take('1', start, false);
  for (let part = 0; part < 4; part++) expect(buffers.take('1', new Uint8Array(20), false)).toBeNull();
  // 500 bytes exceed the limit on their own, so nothing of them is held.
  expect(buffers.take('1', new Uint8Array(500).fill(0x10), false)).toBeNull();
  expect([start, end].map((part) => buffers.take('1', part, false))).toEqual([null, null]);
  expect(buffers.take('1', start, false)?.bytes).toHaveLength(38);
});

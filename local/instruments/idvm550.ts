import type { Instrument } from './bluetooth-world';
import { hex } from './bytes';

/** What its display shows, in the two parts in which it sends it. */
const PARTS = ['aa00000000000000009823100060000000000000', '0000'].map((part) => Uint8Array.from(hex(part)));

/** A clamp meter on 239.8 V AC. */
export const idvm550 = (): Instrument => ({
  id: 'IDVM550',
  name: 'iDVM550',
  uuids: ['ffb0'],
  notify: (send) => {
    for (const part of PARTS) send('ffb2', part);
  },
  everyMs: 500,
});

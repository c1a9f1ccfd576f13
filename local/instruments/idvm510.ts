import type { Instrument } from './bluetooth-world';
import { hex } from './bytes';

/** A clamp meter on 239.8 V AC. */
export const idvm510 = (): Instrument => ({
  id: 'IDVM510',
  name: 'iDVM510',
  uuids: ['1000eee0-0a12-8b1d-4acc-e552a12edf15'],
  notify: (send) => send('1000eee5-0a12-8b1d-4acc-e552a12edf15', Uint8Array.from(hex('00010281002398'))),
  everyMs: 500,
});

import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { displayed, ShownReadings } from './shown-readings';

const ALTERNATING = 0x02;
const NEGATIVE = 0x80;

/** Mode, flags, power of ten, sign and digits. */
function packet(reading: string): Uint8Array {
  const { digits, decimals, unit } = displayed(reading);
  const below = decimals + (unit === 'mV' ? 3 : 0);
  return Uint8Array.of(0, unit === 'A' ? 2 : 1, ALTERNATING, below ? NEGATIVE | below : 0, 0, ...digits);
}

/** A clamp meter on 239.8 V AC, until it is put on something else. */
export function idvm510(system: AirConditioner): Instrument {
  const shown = new ShownReadings([['239.8 V', 0]], system);
  return {
    id: 'IDVM510',
    name: 'iDVM510',
    uuids: ['1000eee0-0a12-8b1d-4acc-e552a12edf15'],
    notify: (send) => send('1000eee5-0a12-8b1d-4acc-e552a12edf15', packet(shown.now)),
    everyMs: 500,
    keys: shown.keys('239.8 V', '119.7 V', '0.0 V', '85.2 mV'),
    play: shown.play,
  };
}

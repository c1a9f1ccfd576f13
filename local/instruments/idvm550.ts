import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { displayed, ShownReadings } from './shown-readings';

const FIRST_PART = 0xaa;
const SPLIT_AT = 20;
/** The decimal point behind one, two or three digits from the right. */
const POINT = [0, 0x10, 0x20, 0x40];

/** What its display shows, in the two parts in which it sends it: "239.8 V", or "1500 W 240.0 V 7.50 A". */
function parts(reading: string): Uint8Array[] {
  const [main, volts, amperes] = reading.split(/(?<=[A-Z]) /).map(displayed);
  const bytes = new Uint8Array(volts ? 30 : 22);
  bytes[0] = FIRST_PART;
  const put = (at: number, { digits: [high, low], decimals }: typeof main): void =>
    bytes.set([low, high, POINT[decimals]], at);
  put(9, main);
  if (volts) {
    // The watts show as kilowatts.
    bytes.set([POINT[3], 0, 0x10, 0, 0x01], 11);
    put(19, volts);
    bytes[23] = 0x20;
    put(25, amperes);
    bytes[28] = 0x01;
  } else bytes[13] = 0x60;
  return [bytes.slice(0, SPLIT_AT), bytes.slice(SPLIT_AT)];
}

/** A clamp meter on 239.8 V AC, until it is put on something else. */
export function idvm550(system: AirConditioner): Instrument {
  const shown = new ShownReadings([['239.8 V', 0]], system);
  return {
    id: 'IDVM550',
    name: 'iDVM550',
    uuids: ['ffb0'],
    notify: (send) => {
      for (const part of parts(shown.now)) send('ffb2', part);
    },
    everyMs: 500,
    keys: shown.keys('239.8 V', '2400 W 240.0 V 10.50 A', '430 W 120.0 V 4.10 A'),
    play: shown.play,
  };
}

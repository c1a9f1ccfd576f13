/*
 * Simulates probes that stay silent until the app has written two start commands, and then send
 * their readings as binary frames cut into parts. On each notification a probe builds its frames
 * anew from the running system, so the values are current. The commands written last are the only
 * state that a probe keeps.
 */
import type { AirConditioner } from './air-conditioner';
import type { Instrument, Send } from './bluetooth-world';
import { celsius, pascalsOfInH2O, pascalsOfPsi } from './units';

/** Bytes that one notification carries. */
const PART = 20;

/**
 * Each value starts at byte 20 or later, so the four bytes of the float lie whole in the second
 * part. A pressure frame of 38 bytes is cut into 20 and 18, with its value at byte 12 of the
 * second.
 */
const FRAMES = {
  air: { kind: 0x1a, at: 26, length: 34 },
  line: { kind: 0x1b, at: 27, length: 34 },
  pressure: { kind: 0x20, at: 32, length: 38 },
  humidity: { kind: 0x14, at: 20, length: 26 },
} as const;

/** The parts of one frame: °C, Pa or percent. */
export function testoFrame(frame: keyof typeof FRAMES, value: number): Uint8Array[] {
  const { kind, at, length } = FRAMES[frame];
  const bytes = new Uint8Array(length);
  bytes.set([0x10, 0x80, kind]);
  new DataView(bytes.buffer).setFloat32(at, value, true);
  return [bytes.slice(0, PART), bytes.slice(PART)];
}

/** Both commands, one after the other. */
const START = ['5600030000000c69023e81', '110000000000035a'];

/** Sends its frames once it has been told to start. */
function probe(model: string, serial: string, frames: () => Uint8Array[][]): Instrument {
  let told: string[] = [];
  // Frames go out one after the other, each with its first part before its second, since the
  // second part alone does not tell its kind.
  const say = (send: Send): void => {
    for (const part of frames().flat()) send('fff2', part);
  };
  return {
    id: `TESTO-${serial}`,
    name: `T${model} SN:${serial}`,
    uuids: ['fff0'],
    onWrite: (_characteristic, command) => {
      // Keeps the last two commands only. Once both have come, a further write pushes the first
      // one out, and the probe is silent until the pair is written again in order.
      told = [...told.slice(-1), Array.from(command, (byte) => byte.toString(16).padStart(2, '0')).join('')];
    },
    notify: (send) => told.join() === START.join() && say(send),
    everyMs: 500,
  };
}

/** A kit on a running system. */
export const testoKit = (system: AirConditioner): Instrument[] => [
  probe('549i', '10000001', () => [testoFrame('pressure', pascalsOfPsi(system.readings.highPressure))]),
  probe('549i', '10000002', () => [testoFrame('pressure', pascalsOfPsi(system.readings.lowPressure))]),
  probe('115i', '20000001', () => [testoFrame('line', celsius(system.readings.liquidLine))]),
  probe('115i', '20000002', () => [testoFrame('line', celsius(system.readings.suctionLine))]),
  probe('605i', '30000001', () => [
    testoFrame('air', celsius(system.readings.returnAir)),
    testoFrame('humidity', system.readings.returnHumidity),
  ]),
  probe('605i', '30000002', () => [
    testoFrame('air', celsius(system.readings.supplyAir)),
    testoFrame('humidity', system.readings.supplyHumidity),
  ]),
  probe('905i', '40000001', () => [testoFrame('air', celsius(system.readings.outdoorAir))]),
  probe('510i', '50000001', () => [testoFrame('pressure', pascalsOfInH2O(system.readings.returnStatic))]),
  probe('510i', '50000002', () => [testoFrame('pressure', pascalsOfInH2O(system.readings.supplyStatic))]),
];

/*
 * Feeds random and damaged packets to the probe decoders and to whole drivers, and returns the
 * first packet that produced something unacceptable. The decoder run checks each result on its
 * own. The driver run sends packets through real handlers that share one engine, then inspects the
 * listed probes and the engine's data. Both use fixed seeds, so a failing packet turns up again on
 * the next run.
 */
import { packet, probeBench, seededRandom } from '../instruments.fixture';
import type { AdvertisingProbeDriver } from './advertising-probe-driver';
import * as fieldpiece from './fieldpiece/decode-fieldpiece';
import { FPConnect } from './fieldpiece/fp-connect';
import * as sporlanLegacy from './sporlan-legacy/decode-sporlan-legacy';
import * as sporlanPro from './sporlan-pro/decode-sporlan-pro';
import { SporlanProConnect } from './sporlan-pro/sporlan-pro-connect';
import * as testo from './testo/decode-testo';
import { FrameBuffers } from './testo/frame-buffers';
import * as uei from './uei/decode-uei';
import { UEIConnect } from './uei/uei-connect';

/**
 * Well-formed packets of several makers. Damaged copies of them get past the first length and kind
 * checks more often than pure noise would.
 */
const SAMPLES = [
  '4650005412345678a004800d0b02bd0300000000000071030104400000',
  '46500046100000010900000000840300000000000104000000',
  'ff02004144150504d20000002e4003004146150510e100020b0104000000',
  'ff02004145150504d2000190ff9c03004146150510e100020b0104000000',
  '48025a00800d',
  '1080200000000000000000000000000000000000000000000000000000000000384749',
  '10801a0000000000000000000000000000000000',
  '1080140000000000000000000000000000000000000048420000',
  '31413242',
].map(packet);

/** A packet of random bytes, or a real one that was cut and damaged. */
function brokenPacket(random: () => number): Uint8Array {
  const below = (limit: number): number => Math.floor(random() * limit);
  // About three in ten packets are pure noise of 0 to 39 bytes.
  if (random() < 0.3) return Uint8Array.from({ length: below(40) }, () => below(256));
  const sample = SAMPLES[below(SAMPLES.length)];
  // Half of the samples keep their full length; the others are cut anywhere, even down to nothing.
  const bytes = sample.slice(0, random() < 0.5 ? sample.length : below(sample.length));
  // Overwrites up to three bytes. The same place may be hit twice, and the length check spares an
  // empty packet.
  for (let damaged = below(4); damaged > 0 && bytes.length > 0; damaged--) bytes[below(bytes.length)] = below(256);
  return bytes;
}

/**
 * Null and text pass, numbers must be finite, and objects and arrays are searched to the bottom.
 * Undefined fails, so a decoder that reads past the end without turning the gap into null is
 * caught.
 */
const isSound = (value: unknown): boolean => {
  if (typeof value === 'number') return Number.isFinite(value);
  if (typeof value === 'object' && value !== null) return Object.values(value).every(isSound);
  return value !== undefined;
};

/**
 * Kept across packets on purpose of the test's reach: fragments of one broken packet meet the
 * next. The two Testo entries use different ids and so do not mix their parts.
 */
const buffers = new FrameBuffers();

/**
 * Every decoder, and how long a packet must be at least before it may give anything but null. One that takes more than
 * the packet is named behind that.
 */
export const DECODERS: [string, (bytes: Uint8Array) => unknown, number, unknown?][] = [
  ['Fieldpiece probe', fieldpiece.decodeProbe, 8],
  ['Fieldpiece clamp', fieldpiece.decodeLineTemperature, 15],
  ['Fieldpiece pressure', fieldpiece.decodePressure, 15],
  ['Fieldpiece hygrometer', fieldpiece.decodeHygrometer, 0],
  ['Fieldpiece scale', fieldpiece.decodeWeight, 15],
  ['Fieldpiece manifold', fieldpiece.decodeManifold, 8],
  ['UEi pressure', uei.decodePressure, 9],
  ['UEi hygrometer', uei.decodeHygrometer, 9],
  ['UEi clamp', uei.decodeLineTemperature, 22],
  ['Sporlan Pro/R battery', sporlanPro.decodeBattery, 3],
  ['Sporlan Pro/R pressure', sporlanPro.decodePressure, 6],
  ['Sporlan Pro/R temperature', sporlanPro.decodeTemperature, 6],
  ['Testo air temperature', testo.decodeAirTemperature, 30],
  ['Testo line temperature', testo.decodeLineTemperature, 31],
  ['Testo manometer', testo.decodeManometer, 36],
  ['Testo pressure', testo.decodePressure, 36],
  ['Testo humidity', testo.decodeHumidity, 24],
  ['Testo parts', (bytes) => buffers.take('1', bytes, false), 0],
  ['Testo hygrometer parts', (bytes) => buffers.take('2', bytes, true), 0],
  ['First Sporlan temperature', sporlanLegacy.decodeTemperature, 4],
  ['First Sporlan pressure', (bytes) => sporlanLegacy.decodePressure(bytes, 'low'), 4, sporlanLegacy.decodePressure],
];

/** The first packet, in hexadecimal digits, from which a decoder made something that it must not; null when none. */
export function fuzzDecoder(decode: (bytes: Uint8Array) => unknown, shortest: number, packets: number): string | null {
  const random = seededRandom(1);
  for (let count = 0; count < packets; count++) {
    const bytes = brokenPacket(random);
    const found = decode(bytes);
    // A result fails when it is unsound, or when a packet below the minimum length gives anything
    // but null. A minimum of 0 switches the second check off.
    if (!isSound(found) || (bytes.length < shortest && found !== null)) return Buffer.from(bytes).toString('hex');
  }
  return null;
}

/**
 * The driver, the handler that takes the packet, and the pattern that every serial it lists must
 * match.
 */
type Handler = [AdvertisingProbeDriver, (bytes: Uint8Array) => void, RegExp];

/** The same for whole drivers: every entry has a whole serial, and no value is half a number. */
export function fuzzDrivers(packets: number): string | null {
  // All three drivers get the same needs, so what they feed ends up in the one engine checked
  // below.
  const { needs, engine } = probeBench();
  const fp = new FPConnect(needs);
  const hub = new UEIConnect(needs);
  const pro = new SporlanProConnect(needs);
  const handlers: Handler[] = [
    [fp, (bytes) => fp.handlerManifold(bytes, null), /^[0-4][\da-f]{8}$/],
    [fp, (bytes) => fp.handlerTemperatureProbe(bytes, null), /^[\da-f]{8}$/],
    [fp, (bytes) => fp.handlerPressureProbe(bytes, null), /^[\da-f]{8}$/],
    [fp, (bytes) => fp.handlerHygrometerProbe(bytes, null), /^[\da-f]{8}$/],
    [fp, (bytes) => fp.handlerScale(bytes, null), /^[\da-f]{8}$/],
    [hub, (bytes) => hub.handlerPressureProbe(bytes, null), /^01AD\d{8}01$/],
    [hub, (bytes) => hub.handlerHygrometerProbe(bytes, null), /^01AE\d{8}01$/],
    [hub, (bytes) => hub.handlerTemperatureProbe(bytes, null), /^01AF\d{8}01$/],
    [pro, (bytes) => pro.handlerTemperatureProbe(bytes, 'T1', null), /^T1$/],
    [pro, (bytes) => pro.handlerPressureProbe(bytes, 'P1', null, 'low'), /^P1$/],
  ];
  const random = seededRandom(2);
  for (let count = 0; count < packets; count++) {
    // The handlers take turns: with ten of them, 50,000 packets give each 5,000.
    const [driver, handle, serials] = handlers[count % handlers.length];
    const bytes = brokenPacket(random);
    // Emptied so that the check sees only what this packet listed. A packet that lists nothing
    // passes.
    driver.probes_active = [];
    handle(bytes);
    // A probe may lack a second value, which is read as null here; a missing first value fails.
    const isWhole = driver.probes_active.every(
      ({ serial, value, value2 }) => serials.test(serial) && isSound([value, value2 ?? null]),
    );
    if (!isWhole || Object.values(engine.data).some(Number.isNaN)) return Buffer.from(bytes).toString('hex');
  }
  return null;
}

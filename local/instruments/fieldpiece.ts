/*
 * Encodes the readings of a simulated air conditioner as the packets that Fieldpiece instruments
 * advertise. Two functions fill the bytes, one for single probes and one for the manifold, and the
 * exported kits wrap them in instruments. The packet is built anew whenever advert is called, so
 * it follows the system as its readings change.
 */
import { STANDARD_ATMOSPHERE } from '../../src/providers/engine/formulas/saturation';
import type { AirConditioner, Readings } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { hex, letters, low16 } from './bytes';

const KINDS = { clamp: 0x46, pressure: 0x47, hygrometer: 0x48, scale: 0x4f } as const;

/** The packet of a single probe: °F, absolute psi or lb, and a hygrometer's relative humidity. */
export function fieldpieceProbe(kind: keyof typeof KINDS, serial: string, value: number, humidity = 0): Uint8Array {
  const packet = new Uint8Array(25);
  packet.set([...letters('FP'), 0, KINDS[kind], ...hex(serial), 0x04]);
  // A scale sends grams and the other kinds send tenths: 22.0462 lb becomes 10000, and 95.5 °F
  // becomes 955.
  packet.set(low16(kind === 'scale' ? (value / 2.20462) * 1000 : value * 10), 13);
  // Written for every kind; without a humidity the field holds zero.
  packet.set(low16(humidity * 10), 17);
  packet.set([0x01, 0x04], 20);
  return packet;
}

/**
 * Just the five values that the packet carries, so a test can pass these alone instead of all the
 * readings of a system.
 */
type ManifoldReadings = Pick<Readings, 'lowPressure' | 'highPressure' | 'suctionLine' | 'liquidLine' | 'outdoorAir'>;

/** The packet of a wireless manifold: psig and °F. */
export function fieldpieceManifold(serial: string, readings: ManifoldReadings): Uint8Array {
  const { lowPressure, highPressure, suctionLine, liquidLine, outdoorAir } = readings;
  const packet = new Uint8Array(29);
  packet.set([...letters('FP'), 0, 0x54, ...hex(serial)]);
  // The order is fixed: low pressure, high pressure, suction line, liquid line, all in tenths. The
  // pressures go in as gauge values, whereas the kit below adds the standard atmosphere for its
  // single pressure probes.
  packet.set(
    [lowPressure, highPressure, suctionLine, liquidLine].flatMap((value) => low16(value * 10)),
    8,
  );
  packet.set(low16(outdoorAir * 10), 22);
  packet.set([0x01, 0x04, 0x40], 24);
  return packet;
}

/**
 * Takes a function rather than a finished packet, because a packet made here would freeze the
 * readings of the moment at which the kit was created.
 */
const probe = (id: string, advert: () => Uint8Array): Instrument => ({ id, uuids: [], flags: false, advert });

/** A kit on a running system. Switched on in this order, each probe is given the place that it measures. */
export const fieldpieceKit = (system: AirConditioner): Instrument[] => [
  probe('FP-CLAMP-LIQUID', () => fieldpieceProbe('clamp', '10000001', system.readings.liquidLine)),
  probe('FP-CLAMP-SUCTION', () => fieldpieceProbe('clamp', '10000002', system.readings.suctionLine)),
  probe('FP-PRESSURE-HIGH', () =>
    fieldpieceProbe('pressure', '20000001', system.readings.highPressure + STANDARD_ATMOSPHERE),
  ),
  probe('FP-PRESSURE-LOW', () =>
    fieldpieceProbe('pressure', '20000002', system.readings.lowPressure + STANDARD_ATMOSPHERE),
  ),
  probe('FP-AIR-RETURN', () =>
    fieldpieceProbe('hygrometer', '30000001', system.readings.returnAir, system.readings.returnHumidity),
  ),
  probe('FP-AIR-SUPPLY', () =>
    fieldpieceProbe('hygrometer', '30000002', system.readings.supplyAir, system.readings.supplyHumidity),
  ),
];

export const fieldpieceManifoldOn = (system: AirConditioner): Instrument =>
  probe('FP-MANIFOLD', () => fieldpieceManifold('12345678', system.readings));

/** The scale under the refrigerant tank. */
export const fieldpieceScaleAt = (system: AirConditioner): Instrument =>
  probe('FP-SCALE', () => fieldpieceProbe('scale', '40000001', system.tank));

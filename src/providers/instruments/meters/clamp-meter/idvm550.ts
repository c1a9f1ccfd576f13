/*
 * Joins the two packets of an iDVM550 reading and decodes them together. A packet that starts with
 * 0xAA is held in `partial_value` until the next one completes it; starting or ending the readings
 * drops it, so halves of two sessions never meet.
 */
import { ClampMeter, type MeterShared } from './clamp-meter';
import { decode550 } from './decode-dezorad';
import { IDVM550 } from './dezorad';
import type { MeterReading } from './meter-reading';

const FIRST_PART = 0xaa;
const SHORTEST_FIRST_PART = 15;

/**
 * The length is checked first because the last test reaches index 14, which needs 15 bytes.
 */
const isFirstPart = (part: Uint8Array): boolean =>
  part.length >= SHORTEST_FIRST_PART &&
  part[0] === FIRST_PART &&
  // With these bytes the meter sends no reading.
  !(part[11] === 0 && part[12] === 0 && part[13] === 0 && part[14] === 2);

/** Sends every reading in two parts. */
export class Idvm550 extends ClampMeter {
  partial_value?: Uint8Array;

  constructor(shared: MeterShared) {
    super({ number: 550, service: IDVM550.kind, readings: 'ffb2', listenFor: 7_000, limit: 7_000 }, shared);
  }

  protected read(part: Uint8Array): MeterReading | null | undefined {
    const first = this.partial_value;
    // A new first part replaces the held one, so a lost second part costs one reading and does not
    // shift the pairing.
    if (part[0] === FIRST_PART || !first || !isFirstPart(first)) {
      this.partial_value = part.slice();
      return undefined;
    }
    const reading = decode550(first, part);
    return reading && reading.mode === null ? undefined : reading;
  }

  protected begin(): void {
    this.partial_value = undefined;
  }

  protected end(): void {
    this.partial_value = undefined;
  }
}

import type { ReplyLabel } from './command-frames';

/** The longest reply has 90 bytes and arrives in five pieces of 20. */
const LONGEST = 100;
const LONGEST_SHORT = 20;
const HEADER = [0x00, 0x04, 0x00, 0x00];

const hasHeader = (bytes: readonly number[]): boolean => HEADER.every((byte, at) => bytes[at] === byte);
/** A reply whose check sum is still zero has not arrived as a whole. */
const hasCheckSum = (bytes: readonly number[], at: number): boolean =>
  bytes.length > at + 1 && (bytes[at] !== 0 || bytes[at + 1] !== 0);

const NONE = (): Record<ReplyLabel, number[]> => ({
  deviceinfo: [],
  measureinfo: [],
  devicestatus: [],
  measureiddictionary: [],
  measurelist: [],
});

/** Puts the analyzer's replies together from their pieces. */
export class ReplyBuffers {
  private collected = NONE();

  /** Gives the reply once it is complete. `count` is the number of values that the analyzer has. */
  take(label: ReplyLabel, piece: Uint8Array, count: number): Uint8Array | null {
    const bytes = this.collected[label];
    if (bytes.length + piece.length > LONGEST) {
      this.forget(label);
      return null;
    }
    bytes.push(...piece);
    if (this.isComplete(label, bytes, count)) {
      this.forget(label);
      return Uint8Array.from(bytes);
    }
    const isShort = label === 'measureinfo' || label === 'devicestatus';
    if ((isShort && bytes.length > LONGEST_SHORT) || (label === 'measurelist' && !hasHeader(bytes))) this.forget(label);
    return null;
  }

  forget(label: ReplyLabel): void {
    this.collected[label] = [];
  }

  forgetAll(): void {
    this.collected = NONE();
  }

  private isComplete(label: ReplyLabel, bytes: readonly number[], count: number): boolean {
    if (!hasHeader(bytes)) return false;
    switch (label) {
      case 'deviceinfo':
        return hasCheckSum(bytes, 88);
      case 'measureinfo':
      case 'devicestatus':
        return bytes.length >= 13 && hasCheckSum(bytes, 8);
      default:
        return count > 0 && bytes.length >= 4 * count + 6;
    }
  }
}

import { conversionDegCToDegF, conversionPaToInH2O, conversionPaToPSI } from '../../../engine/formulas/conversions';
import { lowFloat } from '../../bytes';

/*
 * A frame begins with 10 80 and its kind, and holds its reading as a single-precision number, low byte first. It comes
 * in several parts: 1080200000000000000000000000000000000000 and 00000000000000000000000000384749 are 118.4 psi.
 */
export const FRAME = { air: 0x1a, pressure: 0x20, line: 0x1b, humidity: 0x14 } as const;
export type FrameKind = (typeof FRAME)[keyof typeof FRAME];

export const startsFrame = (bytes: Uint8Array | undefined, kind: FrameKind): boolean =>
  bytes !== undefined && bytes[0] === 0x10 && bytes[1] === 0x80 && bytes[2] === kind;

const converted =
  (at: number, convert: (value: number) => number) =>
  (frame: Uint8Array): number | null => {
    const value = lowFloat(frame, at);
    return value === null ? null : convert(value);
  };

/** °F */
export const decodeAirTemperature = converted(26, conversionDegCToDegF);
/** °F */
export const decodeLineTemperature = converted(27, conversionDegCToDegF);
/** inH2O */
export const decodeManometer = converted(32, conversionPaToInH2O);
/** psi */
export const decodePressure = converted(32, conversionPaToPSI);
/** Percent. */
export const decodeHumidity = converted(20, (percent) => percent);

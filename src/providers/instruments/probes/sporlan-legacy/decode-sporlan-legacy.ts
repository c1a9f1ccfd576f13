import { conversionDegCToDegF } from '../../../engine/formulas/conversions';

/** A notification begins with four hexadecimal digits as text: 31413242 is 1A2B, or 6699. */
function decodeRaw(bytes: Uint8Array): number | null {
  const digits = String.fromCharCode(...bytes.subarray(0, 4));
  return /^[\dA-F]{4}$/i.test(digits) ? parseInt(digits, 16) : null;
}

/** °F, from tenths of °C. */
export function decodeTemperature(bytes: Uint8Array): number | null {
  const raw = decodeRaw(bytes);
  return raw === null ? null : conversionDegCToDegF(raw / 10);
}

/** What the sensor sends at no pressure, and psi for each step above it. */
const NO_PRESSURE = 1638;
const PSI_PER_STEP = { low: 0.0228854, high: 0.05343657 } as const;

/** psig */
export function decodePressure(bytes: Uint8Array, side: keyof typeof PSI_PER_STEP): number | null {
  const raw = decodeRaw(bytes);
  return raw === null ? null : PSI_PER_STEP[side] * (raw - NO_PRESSURE);
}

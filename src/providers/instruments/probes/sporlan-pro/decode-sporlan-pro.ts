import { conversionDegCToDegF } from '../../../engine/formulas/conversions';
import { low16, signedTenths } from '../../bytes';

/*
 * A packet such as 48025a00800d (345.6 psi): the battery in percent at 2, the reading in tenths at 4-5, low byte
 * first. Serial and kind come with the advertisement, not in the packet.
 */

export const decodeBattery = (bytes: Uint8Array): number | null => bytes.at(2) ?? null;

/** psi as sent: above 6000 it is negative, which is told only after the dead band. */
export function decodePressure(bytes: Uint8Array): number | null {
  const raw = low16(bytes, 4);
  return raw === null ? null : raw / 10;
}

/** °F; nothing on a system is hotter than 1000 °F. */
export function decodeTemperature(bytes: Uint8Array): number | null {
  const celsius = signedTenths(low16(bytes, 4));
  if (celsius === null) return null;
  const fahrenheit = conversionDegCToDegF(celsius);
  return fahrenheit > 1000 ? null : fahrenheit;
}

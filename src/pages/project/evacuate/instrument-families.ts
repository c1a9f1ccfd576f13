/*
 * Looks up the picture for the source of a reading, but only among the families that can supply
 * that kind of reading. With the thermostat as its source, a pressure gets no picture, while a
 * line temperature does.
 */
import {
  AIR_PROBES,
  PROBES,
  REFRIGERANT_PROBES,
  THERMOSTAT,
  type ProbeSource,
} from '../../../providers/engine/state/probe-sources';

export type Family = ProbeSource | typeof THERMOSTAT;

/** Which families can supply a reading, by what it measures. */
export const FAMILIES = {
  line: [...REFRIGERANT_PROBES, THERMOSTAT],
  pressure: REFRIGERANT_PROBES,
  air: [...AIR_PROBES, THERMOSTAT],
  humidity: AIR_PROBES,
} as const;

export function familyPicture(source: string | null | undefined, members: readonly Family[]): string | undefined {
  const family = members.find((member) => member === source);
  return family && `assets/img/${family === THERMOSTAT ? 'zevar-icon.jpg' : PROBES[family].picture}`;
}

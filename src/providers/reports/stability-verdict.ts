/*
 * Judges from a saved test whether the system had settled while it was measured. The readings to
 * be watched are picked by metering device and pressures; each must come from an instrument in the
 * caller's lists, or the verdict stays open. Only then does the stored stability figure decide
 * between the other two.
 */
import { isSet } from '../engine/formulas/presence';
import { AIR_PROBES, REFRIGERANT_PROBES, RETURN_AIR_PROBES, THERMOSTAT } from '../engine/state/probe-sources';
import { readingOf } from '../engine/formulas/amounts';
import { isFixedDevice } from '../engine/state/mode-and-device';
import type { SavedTest } from './report-records';

type Watched =
  | 'temperature_entering_dry_bulb'
  | 'temperature_leaving_dry_bulb'
  | 'temperature_liquid_line'
  | 'temperature_suction_line_condenser'
  | 'pressure_evaporator';

/** Per reading the instruments whose live values can tell whether a system has settled. */
export type StabilityLists = Record<Watched, readonly string[]>;

export const REPORT_LISTS: StabilityLists = {
  temperature_entering_dry_bulb: RETURN_AIR_PROBES,
  temperature_leaving_dry_bulb: AIR_PROBES,
  temperature_liquid_line: REFRIGERANT_PROBES,
  temperature_suction_line_condenser: REFRIGERANT_PROBES,
  pressure_evaporator: REFRIGERANT_PROBES,
};

/**
 * The receipt also accepts a thermostat for the four temperatures, but not for the pressure, so a
 * test can be undetermined in the report and still get a verdict here.
 */
export const RECEIPT_LISTS: StabilityLists = {
  temperature_entering_dry_bulb: [...RETURN_AIR_PROBES, THERMOSTAT],
  temperature_leaving_dry_bulb: [...AIR_PROBES, THERMOSTAT],
  temperature_liquid_line: [...REFRIGERANT_PROBES, THERMOSTAT],
  temperature_suction_line_condenser: [...REFRIGERANT_PROBES, THERMOSTAT],
  pressure_evaporator: REFRIGERANT_PROBES,
};

const ALWAYS: Watched[] = ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb', 'temperature_liquid_line'];
/** What a metering device of fixed size needs besides, on a system whose pressures were taken. */
const SUCTION: Watched[] = ['temperature_suction_line_condenser', 'pressure_evaporator'];
/** Older tests write the tube's name out. */
const isFixed = (device: string | null | undefined): boolean => isFixedDevice(device) || device === 'Capillary Tube';
/** psig. */
const UNDER_PRESSURE = 3;

export function stabilityVerdict(test: SavedTest, lists: StabilityLists): 'Undetermined' | 'Unstable' | 'Stable' {
  const { source, data = {}, metering_device: device, diagnostics } = test;
  const pressures = [readingOf(data.pressure_evaporator), readingOf(data.pressure_condenser)];
  // One pressure of 3 psig or more is enough, and a missing one is passed over. A piston at 2.9
  // psig is judged by the three constant readings alone, at 3 by all five.
  const needsSuction = isFixed(device) && pressures.some((psig) => psig !== undefined && psig >= UNDER_PRESSURE);
  const watched = needsSuction ? [...ALWAYS, ...SUCTION] : ALWAYS;
  if (!source || !watched.every((key) => lists[key].includes(source[key] ?? ''))) return 'Undetermined';
  // Zero does not count as set: a figure of 0 gives Stable, 20 gives Unstable.
  return isSet(diagnostics?.system_wide?.stability) ? 'Unstable' : 'Stable';
}

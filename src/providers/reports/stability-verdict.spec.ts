/*
 * Runs each row through both instrument lists and expects the same verdict from either, so no row
 * may use a source that only one of them accepts. The rows vary the metering device, the
 * pressures, the sources and the stability figure.
 */
import { expect, it } from 'vitest';
import { RECEIPT_LISTS, REPORT_LISTS, stabilityVerdict } from './stability-verdict';

const AIR = {
  temperature_entering_dry_bulb: 'Testo',
  temperature_leaving_dry_bulb: 'Testo',
  temperature_liquid_line: 'Fieldpiece',
};
const ALL = { ...AIR, temperature_suction_line_condenser: 'Fieldpiece', pressure_evaporator: 'Fieldpiece' };
/**
 * Both lie above the limit of 3 psig. The last two rows test its edge: 2.9 leaves the suction side
 * out, exactly 3 brings it in.
 */
const GAUGED = { pressure_evaporator: 118, pressure_condenser: 350 };

it.each<[device: string, data: object, source: object, unsteady: number, verdict: string]>([
  ['TXV', GAUGED, AIR, 0, 'Stable'],
  ['TXV', GAUGED, AIR, 20, 'Unstable'],
  ['TXV', GAUGED, { ...AIR, temperature_liquid_line: 'User' }, 0, 'Undetermined'],
  // Behind a fixed metering device the suction side tells too, once there is pressure.
  ['Piston', GAUGED, AIR, 0, 'Undetermined'],
  ['Piston', GAUGED, ALL, 0, 'Stable'],
  ['Piston', GAUGED, ALL, 20, 'Unstable'],
  ['Piston', { pressure_evaporator: 2.9 }, AIR, 0, 'Stable'],
  ['Piston', { pressure_condenser: 3 }, AIR, 0, 'Undetermined'],
])('a system with a %s, %o, measured with %o: %i is %s', (metering_device, data, source, stability, verdict) => {
  const test = { metering_device, data, source, diagnostics: { system_wide: { stability } } };
  expect([REPORT_LISTS, RECEIPT_LISTS].map((lists) => stabilityVerdict(test, lists))).toEqual([verdict, verdict]);
});

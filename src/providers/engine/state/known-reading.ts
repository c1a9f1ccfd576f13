import { hasReading, isEntered } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import { isNonInvasive, workingPressure, type Readings } from './mode-and-device';
import type { Data } from './families';
import { CIRCUIT_QUANTITIES, circuitKey, isOfCircuit, type DataKey, type Reading } from './keys';

/** The side whose pressure a value is calculated from. */
const SIDES: Partial<Record<DataKey, Side>> = {
  temperature_saturation_evaporator: 'evaporator',
  temperature_difference_evaporator: 'evaporator',
  superheat: 'evaporator',
  temperature_saturation_condenser: 'condenser',
  temperature_difference_condenser: 'condenser',
  subcooling: 'condenser',
};

/**
 * Values that read 0, or infinite, though nobody has measured them: the power of a packaged unit with the efficiencies
 * that follow from it, and the sum of grills without entries.
 */
const ZERO_UNMEASURED: readonly DataKey[] = ['power_total', 'efficiency', 'efficiency_seasonal', 'airflow'];

/** The key of a reading in the circuit on the screen. */
export const ownKey = ({ circuit_number = '' }: Pick<Readings, 'circuit_number'>, key: DataKey): DataKey =>
  isOfCircuit(key) ? circuitKey(key, circuit_number) : key;

/** The pressure of a side, psig. Without gauges the expected pressure takes its place, of which 0 means none. */
export function knownPressure(readings: Readings, side: Side): Reading {
  const pressure = workingPressure(readings, side);
  return (isNonInvasive(readings.mode) ? isEntered : hasReading)(pressure) ? pressure : undefined;
}

/**
 * A value to show and to judge by. The pass takes a missing gauge for 0 psig and calculates on: what comes of that is
 * no reading.
 */
export function knownReading(readings: Readings, key: DataKey): Reading {
  const side = SIDES[key];
  if (side && knownPressure(readings, side) === undefined) return undefined;
  const reading = readings.data[ownKey(readings, key)];
  if (!ZERO_UNMEASURED.includes(key)) return reading;
  // A system that doesn't cool has an efficiency of 0.
  const isKnown = key.startsWith('efficiency') ? hasReading : isEntered;
  return isKnown(reading) && Number.isFinite(Number(reading)) ? reading : undefined;
}

/** Whether the moisture of the return air is known, by either of the two readings that tell it. */
export const knowsHumidity = (data: Data): boolean =>
  hasReading(data.relative_humidity_entering) || hasReading(data.temperature_entering_wet_bulb);

/** All readings, each as `knownReading` gives it. */
export function knownData(readings: Readings): Data {
  const known = { ...readings.data };
  for (const key of [...CIRCUIT_QUANTITIES, ...(Object.keys(SIDES) as (keyof typeof SIDES)[]), ...ZERO_UNMEASURED])
    known[key] = knownReading(readings, key);
  return known;
}

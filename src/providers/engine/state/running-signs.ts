import type { Amount } from '../formulas/amounts';
import { FIRING_STAGES } from './heating-keys';
import { CIRCUIT_QUANTITIES, circuitKey, CIRCUITS } from './keys';
import type { ReadingSide } from './live-readings';

/*
 * A running system makes a difference: between return and supply air, or between a gauge and the atmosphere. Where an
 * instrument shows none any more, it has been taken off, and goes on measuring in the van.
 */

interface Sign {
  /** The two readings that differ, or the one that differs from 0. */
  ends: readonly string[];
  /** What is taken off with them. */
  others?: readonly string[];
  /** While this gauge shows a pressure, they are still on, and the system has stopped. */
  gauge?: string;
  /** The difference that must have been submitted. Air that a failed system neither heats nor cools has none. */
  submitted: number;
  /** An instrument that shows less than this has been taken off. */
  off: number;
  /** From this difference on, it is on again: probes that lie side by side differ at times. */
  on: number;
}

/** °F, inH2O, psig and W */
const AIR = { submitted: 0, off: 3, on: 6 };
const DUCT = { submitted: 0.05, off: 0.01, on: 0.03 };
const GAS = { submitted: 1, off: 0.1, on: 0.5 };
const STRONG = { submitted: 50, off: 5, on: 25 };

const STATIC = ['return', 'supply', 'total'].map((side) => `pressure_static_${side}_external`);

const ofCircuit = (circuit: (typeof CIRCUITS)[number]): Sign[] => {
  const keys = CIRCUIT_QUANTITIES.map((quantity) => circuitKey(quantity, circuit));
  const [head, , suction, liquid] = keys;
  return [
    { ends: [head], others: [...keys, 'temperature_outdoor_dry_bulb'], ...STRONG },
    { ends: [liquid, suction], others: ['temperature_outdoor_dry_bulb'], gauge: head, ...AIR },
  ];
};

const SIGNS: Record<ReadingSide, Sign[]> = {
  cooling: [
    {
      ends: ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'],
      others: ['relative_humidity_entering', 'relative_humidity_leaving'],
      ...AIR,
    },
    ...STATIC.map((key) => ({ ends: [key], ...DUCT })),
    { ends: ['power_condenser'], others: ['voltage_l1', 'amperage_l1', 'power_factor'], ...STRONG },
    ...CIRCUITS.flatMap(ofCircuit),
  ],
  heating: [
    { ends: ['pressure_fuel'], ...GAS },
    { ends: ['pressure_manifold'], others: ['pressure_manifold_before', 'pressure_manifold_after'], ...GAS },
    { ends: ['pressure_manifold_low_fire'], ...GAS },
    ...FIRING_STAGES.flatMap((stage) => [
      { ends: [`temperature_supply${stage}`, `temperature_return${stage}`], ...AIR },
      ...STATIC.map((key) => ({ ends: [`${key}${stage}`], ...DUCT })),
    ]),
  ],
};

/** Whether a manometer shows no gas pressure any more, though one was submitted. */
export const isHoseOff = (submitted: Amount, now: Amount): boolean =>
  Number(submitted) >= GAS.submitted && now !== undefined && now < GAS.off;

type Read = (key: string) => Amount;

/** What an instrument read when the technician submitted it, what it reads now, and whether it was off until now. */
interface Instruments {
  submitted: Read;
  now: Read;
  wasOff: (key: string) => boolean;
}

/** NaN if an end is missing. */
const difference = ([one, other]: readonly string[], read: Read): number =>
  (read(one) ?? NaN) - (other ? (read(other) ?? NaN) : 0);

/** Whether the difference that was submitted is gone. */
function isGone(sign: Sign, { submitted, now, wasOff }: Instruments): boolean {
  const { ends, off, on } = sign;
  const before = difference(ends, submitted);
  if (!(Math.abs(before) >= sign.submitted)) return false;
  const present = difference(ends, now);
  // It must point the same way: supply air that is warmer than the return air is no sign of a system that cools.
  const left = Math.abs(before) < off ? Math.abs(present) : Math.sign(before) * present;
  // If one of the two is silent by now, it was packed first.
  return !(left >= (wasOff(ends[0]) ? on : off));
}

const keysOf = (signs: Sign[]): Set<string> => new Set(signs.flatMap(({ ends, others = [] }) => [...ends, ...others]));

/** Readings that show no difference any more: their instruments are `idle` in the van, or the system has `stopped`. */
export function withoutDifference(
  side: ReadingSide,
  instruments: Instruments,
): Record<'idle' | 'stopped', Set<string>> {
  const hasStopped = ({ gauge, off }: Sign): boolean => !!gauge && instruments.now(gauge)! >= off;
  const gone = SIGNS[side].filter((sign) => isGone(sign, instruments));
  return { idle: keysOf(gone.filter((sign) => !hasStopped(sign))), stopped: keysOf(gone.filter(hasStopped)) };
}

import { firstNonZero, fromReadings, nonZero, type Amount } from '../formulas/amounts';
import { isEntered } from '../formulas/presence';
import { ASSUMED_TONNAGE } from '../state/assumed-tonnage';
import type { Data, Targets } from '../state/families';
import type { Reading } from '../state/keys';

/** The engine, or a saved test. */
interface SizedSystem {
  tonnage_nominal?: Reading;
  airflow_rated?: Reading;
  capacity_rated?: Reading;
  data?: Data;
  targets?: Targets;
}

/** Their targets follow from the tonnage, unless the ratings have been entered. */
export const SIZED = ['airflow', 'capacity_total', 'capacity_sensible', 'capacity_latent'] as const;
type Sized = (typeof SIZED)[number];

interface Comparison {
  /** Whether a reading and its target rest on the same size: both on the true one, or both on what the app assumes. */
  isComparable(key: Sized): boolean;
  /** Nothing where the target goes by the tonnage that the app assumes, but the reading doesn't. */
  targetOf(key: Sized): Reading;
  /** The reading in percent of its target. */
  shareOf(key: Sized): Amount;
}

const isSame = (rated: Reading, airflow: Reading): boolean => isEntered(rated) && Number(rated) === Number(airflow);

/** Compares what depends on a system's size with its targets, also where nobody has chosen that size. */
export function compareSizes(system: SizedSystem, heats: boolean): Comparison {
  const { tonnage_nominal, airflow_rated, capacity_rated, data = {}, targets = {} } = system;
  const airflow = firstNonZero(data.airflow, data.airflow_estimated);
  const isAssumed = tonnage_nominal === ASSUMED_TONNAGE && airflow !== undefined;
  // What is estimated from the split grows with the assumed tonnage, as its target does.
  const isMeasured = isEntered(data.airflow) || isSame(airflow_rated, airflow);
  const isEstimated = !isMeasured && isEntered(data.temperature_split);
  const hasAirflow = isSame(airflow_rated, targets.airflow);
  // What a heat pump should give in heating follows from its airflow.
  const hasTotal = heats ? hasAirflow : isEntered(capacity_rated);
  const isRated: Record<Sized, readonly boolean[]> = {
    airflow: [hasAirflow],
    capacity_total: [hasTotal],
    capacity_sensible: [hasAirflow],
    capacity_latent: [hasTotal, hasAirflow],
  };
  // A measured value is compared with a rated target, an estimated one with that of the assumed tonnage.
  const isComparable = (key: Sized): boolean => !isAssumed || isRated[key].every((rated) => rated !== isEstimated);
  return {
    isComparable,
    targetOf: (key) => (isMeasured && !isComparable(key) ? undefined : targets[key]),
    shareOf: (key) =>
      isComparable(key)
        ? fromReadings([data[key], nonZero(targets[key])], (value, target) => (value / target) * 100)
        : undefined,
  };
}

import { knownTonnage } from '../../global-vars/record-defaults';
import { readingOrNaN } from './loose-numbers';
import { hasReading, isEntered, type Loose } from './presence';
import { AIRFLOW_PER_TON, CAPACITY_PER_TON, getEstimatedAirflow, getSensibleHeatRatioTarget } from './target-tables';

/** What is known of a system's size: tons, CFM for the whole system, CFM per ton, Btu/h. */
export interface SystemSize {
  tonnage_nominal?: Loose;
  airflow_rated?: Loose;
  /** May also be the text "rated", which is no number to calculate with. */
  airflow_nominal?: Loose;
  capacity_rated?: Loose;
}

/** The sensible heat ratio of a system with a usual airflow. */
export const USUAL_SENSIBLE_HEAT_RATIO = 0.6666666666;

/** The airflow that a system is built for, CFM, from the best that is known of it. */
export function designAirflow({ tonnage_nominal, airflow_rated, airflow_nominal }: SystemSize): number {
  if (isEntered(airflow_rated)) return Number(airflow_rated);
  const perTon = isEntered(airflow_nominal) ? Number(airflow_nominal) : AIRFLOW_PER_TON;
  return isEntered(tonnage_nominal) ? perTon * Number(tonnage_nominal) : perTon;
}

/**
 * Beyond this multiple of the expected split, the straight line of `getEstimatedAirflow` would soon give no air at all.
 */
const FAR_TOO_LARGE = 1.5;

/**
 * The airflow that a split speaks for, CFM. Beyond the range of the straight line, half as much air means twice the
 * split, since a coil with little air still gives it most of its heat.
 */
function airflowBySplit(tonnage: Loose, split: number, expectedSplit: Loose): number | undefined {
  const largest = FAR_TOO_LARGE * readingOrNaN(expectedSplit);
  const isBeyond = largest > 0 && split > largest;
  const airflow = getEstimatedAirflow(tonnage, isBeyond ? largest : split, expectedSplit);
  return isBeyond && airflow !== undefined ? (airflow * largest) / split : airflow;
}

/**
 * The airflow of the system, CFM: told from the measured split while the system runs steadily or the split is large
 * enough to speak for itself, else the design airflow. `stability` is the fault counter, 0 for a steady system.
 */
export function estimateAirflow(
  system: SystemSize,
  measuredSplit: Loose,
  expectedSplit: Loose,
  stability: Loose,
  fromDesign = false,
): number | undefined {
  const split = readingOrNaN(measuredSplit);
  const steady = stability === 0 && split > 10;
  const large = hasReading(expectedSplit) && split >= Number(expectedSplit);
  return !fromDesign && (steady || large)
    ? airflowBySplit(system.tonnage_nominal, split, expectedSplit)
    : designAirflow(system);
}

/** The sensible heat ratio to expect of a system. */
export function sensibleHeatRatioTarget(system: SystemSize): number {
  const { airflow_rated, airflow_nominal, capacity_rated } = system;
  const tons = knownTonnage(system.tonnage_nominal);
  if (isEntered(airflow_rated) || !isEntered(airflow_nominal)) return USUAL_SENSIBLE_HEAT_RATIO;
  const capacityPerTon =
    isEntered(capacity_rated) && isEntered(tons) ? Number(capacity_rated) / Number(tons) : CAPACITY_PER_TON;
  const ratio = getSensibleHeatRatioTarget(airflow_nominal, capacityPerTon);
  return Number.isFinite(ratio) && ratio !== 0 ? ratio : USUAL_SENSIBLE_HEAT_RATIO;
}

import { hasReading, isEntered } from './presence';
import { inCapacityRange } from './sensible-capacity';
import { AIRFLOW_PER_TON, CAPACITY_PER_TON } from './target-tables';

/** The conditions under which systems are rated: °F, ft. */
const RATING = { outdoor: 95, dryBulb: 80, wetBulb: 66.7, lineSet: 25 };

const indoorFactor = (dryBulb: number, wetBulb: number): number =>
  1 + 0.002 * (RATING.dryBulb - dryBulb) - 0.015 * (RATING.wetBulb - wetBulb);

function indoorCorrection(dryBulb: number, wetBulb: number): number {
  if (!hasReading(dryBulb) || !isEntered(wetBulb)) return 1;
  if (inCapacityRange(dryBulb, wetBulb)) return indoorFactor(dryBulb, wetBulb);
  return dryBulb < 70 || wetBulb < 59 ? indoorFactor(70, 59) : indoorFactor(85, 71);
}

/** One per cent for every 25 ft beyond the rated length; two from 75 ft on, and then for the whole excess. */
function lineSetCorrection(length: number): number {
  if (!(length > RATING.lineSet)) return 1;
  return 1 - ((length - RATING.lineSet) / 25) * (length > 75 ? 0.02 : 0.01);
}

/**
 * The total capacity to expect, Btu/h, under the measured conditions. Temperatures in °F, line set in ft, airflow in
 * CFM per ton, rated capacity in Btu/h (without it 12000 per ton); what is 0 or missing changes nothing.
 */
export function getAdjustedTotalCapacity(
  tonnage: number,
  outdoor: number,
  enteringDryBulb: number,
  enteringWetBulb: number,
  lineSetLength: number,
  airflowPerTon: number,
  nominalVoltage: number,
  ratedCapacity?: number,
): number {
  const outdoorCorrection = outdoor > RATING.outdoor ? 1 - 0.007 * (outdoor - RATING.outdoor) : 1;
  const airflowCorrection = isEntered(airflowPerTon) ? 1 + 0.0025 * (100 - (AIRFLOW_PER_TON / airflowPerTon) * 100) : 1;
  return (
    (ratedCapacity !== undefined && isEntered(ratedCapacity) ? ratedCapacity : CAPACITY_PER_TON * tonnage) *
    outdoorCorrection *
    indoorCorrection(enteringDryBulb, enteringWetBulb) *
    lineSetCorrection(lineSetLength) *
    (nominalVoltage === 208 ? 0.98 : 1) *
    airflowCorrection
  );
}

import { sumOfPowers } from './polynomial';
import { isEntered } from './presence';

/** Sensible capacity over the rated one: rows for 70, 75, 80, 85 °F dry bulb, columns for 59, 61 … 71 °F wet bulb. */
const SHARES: readonly (readonly number[])[] = [
  [0.86, 0.85, 0.82, 0.77, 0.7, 0, 0],
  [1.04, 1.03, 1, 0.95, 0.88, 0.78, 0],
  [1.18, 1.17, 1.14, 1.08, 1, 0.89, 0.73],
  [0, 1.29, 1.26, 1.2, 1.11, 0.98, 0.81],
];

/** Coefficients, lowest power first, of polynomials in the dry bulb: one for every two degrees of wet bulb from 59 °F. */
const OFFSETS: readonly (readonly number[])[] = [
  [-5.86, 0.152, -0.0008],
  [-4.763, 0.1222, -0.0006],
  [-4.793, 0.1222, -0.0006],
  [-4.786, 0.1214, -0.0006],
  [-5.3525, 0.1355, -0.0007],
  [-3.27, 0.084, -0.0004],
  [-0.55, 0.016, 0],
];

/** Coefficients of polynomials in the wet bulb: one for every five degrees of dry bulb from 70 °F. */
const MULTIPLIERS: readonly (readonly number[])[] = [
  [-7.84250009825, 0.295000004688, -0.00250000007449, 3.9406749493e-13],
  [6.56542171055, -0.387084990697, 0.00838789688673, -5.78703706894e-5],
  [16.9169196442, -0.893586309587, 0.0167708333343, -0.000104166666672],
  [11.7381419448, -0.678200926174, 0.0139583313304, -9.25925824799e-5],
];

const dryBulbRow = (dryBulb: number): number => Math.floor((dryBulb - 70) / 5);
const wetBulbColumn = (wetBulb: number): number => Math.floor((wetBulb - 59) / 2);
/** The entering air, °F, for which the corrections were measured. */
export const inCapacityRange = (dryBulb: number, wetBulb: number): boolean =>
  dryBulb >= 70 && dryBulb <= 85 && wetBulb >= 59 && wetBulb <= 71;

/** The share at the whole degree of wet bulb, °F; undefined outside 70 to 85 °F dry bulb and 59 to 71 °F wet bulb. */
export function getSensibleCapacityOffset(dryBulb: number, wetBulb: number): number | undefined {
  const whole = Math.round(wetBulb);
  return inCapacityRange(dryBulb, whole) ? sumOfPowers(OFFSETS[wetBulbColumn(whole)], dryBulb) : undefined;
}

/** The share at the band of dry bulb, °F; undefined outside the same range. */
export const getSensibleCapacityMultiplier = (dryBulb: number, wetBulb: number): number | undefined =>
  inCapacityRange(dryBulb, wetBulb) ? sumOfPowers(MULTIPLIERS[dryBulbRow(dryBulb)], wetBulb) : undefined;

function multiplierFor(dryBulb: number, wetBulb: number): number | undefined {
  const share = SHARES[dryBulbRow(dryBulb)]?.[wetBulbColumn(wetBulb)];
  if (share === undefined) return 1;
  const offset = getSensibleCapacityOffset(dryBulb, wetBulb);
  const multiplier = getSensibleCapacityMultiplier(dryBulb, wetBulb);
  return offset === undefined || multiplier === undefined ? undefined : multiplier + offset - share;
}

/** The product of two factors, corrected for the entering air, °F, and for the airflow against its reference. */
export function getAdjustedSensibleCapacity(
  dryBulb: number,
  wetBulb: number,
  referenceAirflow: number,
  airflow: number,
  factor1: number,
  factor2: number,
): number | undefined {
  const multiplier = multiplierFor(dryBulb, wetBulb);
  if (multiplier === undefined) return undefined;
  const airflowFactor = isEntered(airflow) ? 1 + 0.005 * (100 - (referenceAirflow / airflow) * 100) : 1;
  return factor1 * factor2 * multiplier * airflowFactor;
}

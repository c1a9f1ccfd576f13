import { SENSIBLE_HEAT_FACTOR } from './airflow';
import { conversionInH2OToPa } from './conversions';
import { AIRFLOW_PER_TON } from './target-tables';

/** CFM for each 1,000 Btu/h of a furnace's output. */
export const AIRFLOW_PER_KBTU = 21.7;

/** The leakage that ducts may have: a share of the airflow in percent, or all of it when there is no share. */
export const allowedLeakage = (airflow: number, percent: number): number =>
  Math.round(percent === 0 ? airflow : (airflow * percent) / 100) || 0;

/** A return duct in an attic: tons, °F, feet, inches and ft²·°F·h/Btu. */
export interface AtticDuct {
  tonnage: number;
  returnAir: number;
  attic: number;
  runLength: number;
  perimeter: number;
  rValue: number;
}

/** The air films on both sides of the insulation. */
const AIR_FILMS = 0.85;
/** Btu/h that an airflow of 1 CFM takes up for each °F: 4.5 lb/h of air at 0.24 Btu/lb. */
const HEAT_RATE = 0.24 * 4.5;

/** How much warmer the air gets on its way through the attic, °F. */
export function ductTempDrop({ tonnage, returnAir, attic, runLength, perimeter, rValue }: AtticDuct): number {
  const area = Math.max((runLength * perimeter) / 12, 0);
  const transfer = 1 / (Math.max(rValue, 0) + AIR_FILMS);
  const capacity = HEAT_RATE * Math.max(AIRFLOW_PER_TON * tonnage, 0);
  return Math.abs((1 - Math.exp((-transfer * area) / capacity)) * (returnAir - attic)) || 0;
}

/** The share of the cooling that the attic takes, percent. `gain` is what the duct's wall lets in, °F. */
export function capacityLoss(tonnage: number, mixedAir: number, returnAir: number, gain: number): number {
  const lost = AIRFLOW_PER_TON * tonnage * SENSIBLE_HEAT_FACTOR * (mixedAir - (returnAir + gain));
  return (lost / (12_000 * tonnage)) * 100;
}

/**
 * The share of the return air that comes in through leaks, percent; with the return's static pressure in inH2O, with or
 * without its sign, at 25 Pa.
 */
export function airflowLoss(
  tonnage: number,
  mixedAir: number,
  returnAir: number,
  attic: number,
  staticPressure?: number,
): number {
  const airflow = AIRFLOW_PER_TON * tonnage;
  const leak = airflow - (airflow / (returnAir - attic)) * (mixedAir - attic);
  const atTestPressure =
    staticPressure === undefined ? 1 : Math.sqrt(25 / conversionInH2OToPa(Math.abs(staticPressure)));
  return (leak / airflow) * 100 * atTestPressure;
}

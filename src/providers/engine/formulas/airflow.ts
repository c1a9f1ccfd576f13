import { hasReading, type Loose } from './presence';
import { STANDARD_ATMOSPHERE } from './saturation';

/** Density of standard air, lb/ft³. */
export const STANDARD_DENSITY = 0.075;

/**
 * Standard air is a mass: thin air needs so many more CFM than sea-level air to carry it. The pressure in psia; without
 * one there is no difference.
 */
export const thinAirFactor = (pressure: number | undefined): number => (pressure ? STANDARD_ATMOSPHERE / pressure : 1);

/** Btu/h that a CFM of standard air carries per °F. */
export const SENSIBLE_HEAT_FACTOR = 1.08;

/** Actual airflow, CFM, from the standard airflow and the air density, lb/ft³. */
export const calculationAirflowACFM = (standardAirflow: number, density: number): number =>
  (STANDARD_DENSITY * standardAirflow) / density;

/** Standard airflow, CFM, from the actual airflow and the air density, lb/ft³. */
export const calculationAirflowSCFM = (actualAirflow: number, density: number): number =>
  (actualAirflow * density) / STANDARD_DENSITY;

/**
 * The total external static pressure, from the pressures in the return and in the supply: a manometer shows the
 * return's suction as negative, many write it down without its sign.
 */
export const totalStaticPressure = (back: number, supply: number): number => Math.abs(supply) + Math.abs(back);

/** Whether a total is the sum of both: a manometer may also have measured it by itself. */
export const isStaticSum = (total: Loose, back: Loose, supply: Loose): boolean =>
  [total, back, supply].every(hasReading) &&
  Math.abs(Number(total) - totalStaticPressure(Number(back), Number(supply))) < 0.001;

/** What a total leaves for one side when the other is known. */
export const otherStaticPressure = (total: number, side: number): number => Math.abs(total) - Math.abs(side);

/** CFM in the user's airflow unit. */
const FAN_AIRFLOW_FACTORS: Readonly<Record<string, number>> = { 'm3/h': 1.7, 'L/s': 0.47 };

/** How many of the user's airflow units one CFM makes where a fan's power per airflow is concerned. */
const fanAirflowFactor = (airflowUnit: string | undefined): number => FAN_AIRFLOW_FACTORS[airflowUnit ?? ''] ?? 1;

/** The blower's power per airflow, W per user's airflow unit, from W and CFM. */
export const calculationFanWattDraw = (power: number, airflow: number, airflowUnit?: string): number =>
  power / (airflow * fanAirflowFactor(airflowUnit));

/** Btu/h per °F that the airflow, CFM of standard air, carries; the other measurements take no part. */
export const calculationBtuhSensibleHeatPump = (
  _1: number,
  _2: number,
  _3: number,
  _4: number,
  airflow: number,
  ..._others: number[]
): number => 60 * 0.24 * STANDARD_DENSITY * airflow;

import { isEntered } from './presence';

export const BTUH_PER_WATT = 3.413;

export interface Efficiency {
  /** EER, Btu/h per W */
  efficiency: number;
  /** SEER */
  efficiencySeasonal: number;
}

/** EER from Btu/h and W. */
export const calculationEfficiency = (capacity: number, power: number): number => capacity / power;

/** The EER that the sensible capacity, Btu/h, would give at the target sensible heat ratio; the plain EER without these. */
export const calculationAdjustedEER = (
  eer: number,
  sensibleCapacity: number,
  targetRatio: number,
  power: number,
): number => ([sensibleCapacity, targetRatio, power].every(isEntered) ? sensibleCapacity / targetRatio / power : eer);

/** SEER from EER; not a number above an EER of 15.68, where the relation ends. */
export const calculationEERToSEER = (eer: number): number => (1.12 - Math.sqrt(1.2544 - 0.08 * eer)) / 0.04;

export const calculationSEERToEER = (seer: number): number => 1.12 * seer - 0.02 * seer ** 2;
export const conversionSEERToEER = calculationSEERToEER;

/** EER and SEER from the total capacity, Btu/h, the power, W, the sensible capacity, Btu/h, and its target ratio. */
export function getEfficiency(
  totalCapacity: number,
  power: number,
  sensibleCapacity: number,
  targetRatio: number,
): Efficiency {
  const efficiency = calculationEfficiency(totalCapacity, power);
  const adjusted = calculationAdjustedEER(efficiency, sensibleCapacity, targetRatio, power);
  return { efficiency, efficiencySeasonal: calculationEERToSEER(adjusted) };
}

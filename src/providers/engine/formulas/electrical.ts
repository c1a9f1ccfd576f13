import { readingOrNaN } from './loose-numbers';
import type { Loose } from './presence';

/** Nominal voltages of single-phase systems: fed by one leg against neutral, or by two legs. */
export const ONE_LEG = [115, 120];
export const TWO_LEGS = [208, 230, 240, 460, 480, 575];

/** True power, W, from volts, amperes and power factor; undefined for an unknown supply or while a reading is missing. */
export function getElectrical(
  nominalVoltage: Loose,
  phase: Loose,
  _systemType: Loose,
  voltage1: Loose,
  voltage2: Loose,
  voltage3: Loose,
  amperage1: Loose,
  amperage2: Loose,
  amperage3: Loose,
  powerFactor: Loose,
  captureType?: Loose,
): number | undefined {
  const [v1, v2, v3] = [voltage1, voltage2, voltage3].map(readingOrNaN);
  const [a1, a2, a3] = [amperage1, amperage2, amperage3].map(readingOrNaN);
  const factor = readingOrNaN(powerFactor);
  const nominal = readingOrNaN(nominalVoltage);
  let power = NaN;
  if (phase === 'Three') power = ((v1 + v2 + v3) / 3) * ((a1 + a2 + a3) / 3) * factor * Math.sqrt(3);
  else if (phase === 'Single' && TWO_LEGS.includes(nominal) && captureType === 'Phase to Ground')
    power = (v1 * a1 + v2 * a2) * factor;
  else if (phase === 'Single' && [...ONE_LEG, ...TWO_LEGS].includes(nominal)) power = v1 * a1 * factor;
  return Number.isNaN(power) ? undefined : power;
}

/** The largest difference between two of three voltages as a fraction of their mean. */
export const calculationVoltageImbalance = (voltage1: number, voltage2: number, voltage3: number): number =>
  (Math.max(voltage1, voltage2, voltage3) - Math.min(voltage1, voltage2, voltage3)) /
  ((voltage1 + voltage2 + voltage3) / 3);

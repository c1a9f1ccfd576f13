import type { Loose } from '../../../providers/engine/formulas/presence';
import { readingOrNaN } from '../../../providers/engine/formulas/loose-numbers';

export const AIRFLOW_CLASSES = ['UNDETERMINED', 'LOW', 'NORMAL', 'HIGH'] as const;
/** The place in the list above. */
export type AirflowClass = 0 | 1 | 2 | 3;

/** How the estimated airflow lies to its target and the target's reach on both sides, all in CFM. */
export function airflowClass(estimated: Loose, target: Loose, below: Loose, above: Loose): AirflowClass {
  const [airflow, lower, upper] = [
    readingOrNaN(estimated),
    readingOrNaN(target) - readingOrNaN(below),
    readingOrNaN(target) + readingOrNaN(above),
  ];
  console.log(`airflow/target/lower/upper = ${[estimated, target, lower, upper].join('/')}`);
  if (Number.isNaN(airflow + lower + upper)) return 0;
  if (airflow < lower) return 1;
  return airflow > upper ? 3 : 2;
}

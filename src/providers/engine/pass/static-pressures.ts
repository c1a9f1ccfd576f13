import { stageKey, type FiringStage } from '../state/heating-keys';
import { captureMark, type Reading } from '../state/keys';
import { isStaticSum, otherStaticPressure, totalStaticPressure } from '../formulas/airflow';
import { hasReading } from '../formulas/presence';

const RETURN = 'pressure_static_return_external';
const SUPPLY = 'pressure_static_supply_external';
const TOTAL = 'pressure_static_total_external';

/** Which external static pressure the two others give, in the order in which they are tried. */
export const STATIC_PRESSURE_RULES = [
  { result: TOTAL, from: [RETURN, SUPPLY], formula: totalStaticPressure },
  { result: SUPPLY, from: [TOTAL, RETURN], formula: otherStaticPressure },
  { result: RETURN, from: [TOTAL, SUPPLY], formula: otherStaticPressure },
] as const;

/**
 * One manometer may measure the return first, and then the supply. Once both are captured, their total no longer needs
 * the manometer.
 */
function followCaptured(
  data: Partial<Record<string, unknown>>,
  source: Partial<Record<string, string | null>>,
  stage: FiringStage,
): void {
  const [total, ...ends] = [TOTAL, RETURN, SUPPLY].map((key) => stageKey(key, stage));
  if (source[total] || !ends.every((end) => data[captureMark(end)])) return;
  const [present, back, supply] = [total, ...ends].map((key) => data[key] as Reading);
  // Where the manometer has gone on with another stage, it has left their sum.
  if (!hasReading(present) || isStaticSum(present, back, supply)) source[total] = 'Calculated';
}

/**
 * Works a derived pressure out anew from the two others, also when an instrument supplies one of them. It goes when one
 * of them does.
 */
export function followStaticPressures(
  data: Partial<Record<string, unknown>>,
  source: Partial<Record<string, string | null>>,
  stage: FiringStage = '',
): void {
  followCaptured(data, source, stage);
  for (const { result, from, formula } of STATIC_PRESSURE_RULES) {
    const key = stageKey(result, stage);
    if (source[key] !== 'Calculated' || data[captureMark(key)]) continue;
    const [first, second] = from.map((one) => data[stageKey(one, stage)] as Reading);
    if (hasReading(first) && hasReading(second)) data[key] = formula(Number(first), Number(second));
    else data[key] = source[key] = null;
  }
}

import { otherStaticPressure, totalStaticPressure } from '../../../providers/engine/calculations/airflow';
import { isEntered, isSet } from '../../../providers/engine/calculations/presence';
import { stageKey, type FiringStage } from '../../../providers/engine/state/heating-keys';
import { CALCULATED, type Family } from './reading-row';

const RETURN = 'pressure_static_return_external';
const SUPPLY = 'pressure_static_supply_external';
const TOTAL = 'pressure_static_total_external';

/** Which pressure the two others give, in the order in which they are tried. */
const RULES = [
  { result: TOTAL, from: [RETURN, SUPPLY], formula: totalStaticPressure },
  { result: SUPPLY, from: [TOTAL, RETURN], formula: otherStaticPressure },
  { result: RETURN, from: [TOTAL, SUPPLY], formula: otherStaticPressure },
] as const;

/**
 * Derives the third of the external static pressures from two typed ones, or takes back a derived one whose inputs are
 * gone. A derived pressure has a source, so that nothing further is derived from it.
 */
export function calculationStaticPressure(
  family: Family<typeof RETURN | typeof SUPPLY | typeof TOTAL>,
  stage: FiringStage = '',
): void {
  const { data, source }: Family<string> = family;
  for (const rule of RULES) {
    const result = stageKey(rule.result, stage);
    const from = rule.from.map((key) => stageKey(key, stage));
    const present = from.every((key) => isEntered(data[key]));
    if (present && !from.some((key) => isSet(source[key]))) {
      data[result] = rule.formula(Number(data[from[0]]), Number(data[from[1]]));
      source[result] = CALCULATED;
      return;
    }
    if (source[result] === CALCULATED && !present) {
      data[result] = null;
      source[result] = null;
      return;
    }
  }
}

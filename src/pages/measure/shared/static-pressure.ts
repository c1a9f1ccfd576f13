import { STATIC_PRESSURE_RULES } from '../../../providers/engine/pass/static-pressures';
import { hasReading, isSet } from '../../../providers/engine/formulas/presence';
import { stageKey, type FiringStage } from '../../../providers/engine/state/heating-keys';
import { CALCULATED, type Family } from './reading-row';

/**
 * Derives the third of the external static pressures from two typed ones, or takes back a derived one whose inputs are
 * gone. A derived pressure has a source, so that nothing further is derived from it.
 */
export function calculationStaticPressure(
  family: Family<(typeof STATIC_PRESSURE_RULES)[number]['result']>,
  stage: FiringStage = '',
): void {
  const { data, source }: Family<string> = family;
  for (const rule of STATIC_PRESSURE_RULES) {
    const result = stageKey(rule.result, stage);
    const from = rule.from.map((key) => stageKey(key, stage));
    const present = from.every((key) => hasReading(data[key]));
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

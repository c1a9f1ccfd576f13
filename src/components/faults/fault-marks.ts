import type { AnalysisItem, SingleFinding } from '../../providers/engine/state/families';
import type { SystemFault } from '../../providers/engine/state/keys';

export type Flag = 'red' | 'yellow' | 'black';
export type Mark = Flag | 'caution' | 'unstable';

export interface FaultMarks {
  canClear: boolean;
  score?: number;
  mark?: Mark;
}

/** Other faults can be dismissed while their score is below 5, these only at 5. */
const NOT_CLEARED_EARLY: readonly SystemFault[] = ['high_airflow', 'return_duct_leakage_suspected'];
/** These can be dismissed at 5, too: a single reading may raise them to that, and the user may know better. */
const CLEARED_AT_FIVE: readonly SystemFault[] = [
  ...NOT_CLEARED_EARLY,
  'power_factor_compressor_low',
  'power_factor_blower_low',
  'supply_air_probe_in_los',
  'sensible_capacity_low',
];

function flagOf(score: number): Flag | undefined {
  if (score >= 15) return 'black';
  if (score >= 10) return 'yellow';
  return score > 1 ? 'red' : undefined;
}

/** What stands at the right of a system-wide fault. A watched stream cannot be cleared. */
export function faultMarks({ type, score, format }: AnalysisItem, watching: boolean): FaultMarks {
  if (type === 'stability') return { canClear: !watching, mark: 'unstable' };
  if (format === 1) return { canClear: !watching && type === 'low_evaporator_load', mark: 'caution' };
  const canClear = score < 5 ? !NOT_CLEARED_EARLY.includes(type) : score === 5 && CLEARED_AT_FIVE.includes(type);
  return { canClear: !watching && canClear, score: score < 14 ? score : undefined, mark: flagOf(score) };
}

/** What stands at the right of a finding on one quantity. */
export const findingMark = ({ score }: SingleFinding): Mark => (score ? 'black' : 'yellow');

const GRAVEST_FIRST: readonly Mark[] = ['unstable', 'black', 'red', 'caution', 'yellow'];

/** The sign of a whole diagnosis: the gravest of the marks in its lists. */
export const gravest = (marks: readonly (Mark | undefined)[]): Mark | 'none' =>
  GRAVEST_FIRST.find((mark) => marks.includes(mark)) ?? 'none';

const CAUTIONS = ['liquid_line_below_ambient', 'low_evaporator_load', 'stability'];

/** The sign over a fault's explanation. */
export function detailsFlag(type: string, score = 0): Flag {
  if (score >= 15) return 'black';
  return CAUTIONS.includes(type) ? 'yellow' : 'red';
}

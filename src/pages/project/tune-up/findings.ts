import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { Mark } from '../../../components/faults/fault-marks';

/** How the system stands: its worst finding on one quantity, and its worst fault, once it runs steadily. */
export function findingMarks({
  canRunStability,
  diagnostics,
}: Pick<RAVAzedavo, 'canRunStability' | 'diagnostics'>): (Mark | 'none')[] {
  const { single_point_analysis: findings, multi_point_analysis: faults, system_wide } = diagnostics;
  if (canRunStability && Number(system_wide.stability) > 0) return ['unstable'];
  if (!faults) return [];
  const finding = findings?.[0];
  const marks: (Mark | 'none')[] = finding?.score ? ['black'] : [];
  if (!faults.length) marks.push('none');
  else if (faults[0].format === 1 && finding?.score === 0) marks.push('caution');
  else if (faults[0].format === 0 && !finding?.score) marks.push('red');
  return marks;
}

import { readingOrNaN } from '../../engine/calculations/loose-numbers';
import { isEntered } from '../../engine/calculations/presence';
import type { StageSuffix } from '../../engine/state/heating-keys';
import type { ReportedEquipment } from '../report-records';

export const hasStages = (equipment: ReportedEquipment | undefined): boolean =>
  Boolean(equipment?.multi_stage_heat_system);

/** The cells of an appliance that is measured cell by cell, by the endings of their keys; none for any other. */
export function cellsOf(equipment: ReportedEquipment | undefined): StageSuffix[] {
  const count = Math.min(readingOrNaN(equipment?.num_of_cells), 6);
  if (!String(equipment?.heat_type).startsWith('70+') || !isEntered(count) || count < 0) return [];
  const further = Array.from({ length: count - 1 }, (_, cell) => `_cell_${cell + 2}` as StageSuffix);
  return ['', ...further];
}

import { recalculateHeating } from '../../../providers/engine/pass/recalculate';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { hasStage } from '../../../providers/engine/state/heating-stage';
import { rescaleGasInput } from '../../../providers/instruments/manifold-sequence';

/**
 * The firing stage or cell that a page of readings fills; undefined where there is only one. Cells differ in their flue
 * gas alone.
 */
export function stageToFill(engine: RAVAzedavo, isFlueGas: boolean): string | undefined {
  const { active_heating_stage_or_cell: stage } = engine;
  // Also for a system that turns out to have a single stage: the technician must get away from this one.
  if (stage === '_low_fire') return '1st Stage';
  if (hasStage(engine, '_low_fire')) return '2nd Stage';
  return isFlueGas && hasStage(engine, '_cell_2') ? `Cell #${stage.slice('_cell_'.length) || 1}` : undefined;
}

/**
 * Shows the next firing stage or cell. If the furnace was turned up or down before the screen, the low fire's submitted
 * pressure comes back, and its gas input must follow.
 */
export function turnToNextStage(engine: RAVAzedavo): void {
  const { data_heating: data } = engine;
  const { pressure_manifold_low_fire: before } = data;
  engine.changeActiveStageOrCell();
  if (data.pressure_manifold_low_fire === before) return;
  rescaleGasInput(data, 'pressure_manifold_low_fire');
  recalculateHeating(engine);
}

/*
 * Checks the stage label and the turning to the next stage on an engine from createEngine. Each
 * case describes one equipment record and an active suffix, from which the label follows. The
 * label is asked for twice where it matters, since cells count on flue gas pages only.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import type { StageSuffix } from '../../../providers/engine/state/heating-keys';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { stageToFill, turnToNextStage } from './stage';

const TWO_STAGES = { heat_type: '80+ Furnace', multi_stage_heat_system: true };

function furnace(system: EquipmentRecord, stage: StageSuffix = '') {
  const { engine, globals } = createEngine();
  globals.projects['job'] = { equipmentKey: 'unit' };
  globals.equipment['unit'] = system;
  globals.activeProject = 'job';
  engine.active_heating_stage_or_cell = stage;
  return engine;
}

// The suffix '_cell_3' without '_cell_' leaves '3', so the label is Cell #3; the empty suffix
// leaves nothing and falls back to 1. With one cell or one stage there is nothing to choose, hence
// undefined.
it.each<[string, EquipmentRecord, StageSuffix, flueGas: string | undefined, others: string | undefined]>([
  ['the high fire of a furnace with two stages', TWO_STAGES, '', '2nd Stage', '2nd Stage'],
  ['its low fire', TWO_STAGES, '_low_fire', '1st Stage', '1st Stage'],
  ['a furnace whose kind nobody has chosen yet', { multi_stage_heat_system: true }, '', '2nd Stage', '2nd Stage'],
  ['a furnace with one stage', { heat_type: '80+ Furnace' }, '', undefined, undefined],
  ['the first cell', { heat_type: '70+ Furnace', num_of_cells: '3' }, '', 'Cell #1', undefined],
  ['the third cell', { heat_type: '70+ Furnace', num_of_cells: '3' }, '_cell_3', 'Cell #3', undefined],
  ['the only cell', { heat_type: '70+ Furnace', num_of_cells: '1' }, '', undefined, undefined],
])('a page says that it fills %s', (_case, system, stage, flueGas, others) => {
  const engine = furnace(system, stage);
  expect([stageToFill(engine, true), stageToFill(engine, false)]).toEqual([flueGas, others]);
});

it('a tap leads through the stages, also while the measuring screen shows the air conditioner', () => {
  const engine = furnace(TWO_STAGES);
  // Both copies of the mode are set, so that neither can still point to the furnace.
  engine.mode = engine.globalVars.mode = 'efficiency';
  // Starts at the high fire, the empty suffix; the third turn proves that the sequence wraps
  // around.
  const seen = [0, 1, 2].map(() => {
    turnToNextStage(engine);
    return stageToFill(engine, false);
  });
  expect(seen).toEqual(['1st Stage', '2nd Stage', '1st Stage']);
});

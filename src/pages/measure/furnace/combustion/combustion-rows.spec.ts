/*
 * Tests the combustion rows on a real engine with Celsius as the user's unit, so that a
 * temperature is converted on its way to the screen and back.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { StageSuffix } from '../../../../providers/engine/state/heating-keys';
import { heatingFamily } from '../readings/furnace-reading';
import { combustionRows } from './combustion-rows';

function open(stage: StageSuffix = '') {
  const { engine, globals: vars } = createEngine();
  vars.units.temperature = 'C';
  const rows = combustionRows({ engine, vars, entries: {}, family: heatingFamily }, stage);
  return { engine, vars, rows, row: (label: string) => rows.find(({ look }) => look.label === label)! };
}

it('each cell has its own readings, and all share the air outside', () => {
  const { engine, rows, row } = open('_cell_4');
  // The ten readings of the stage carry the suffix; the outdoor air keeps its plain key.
  expect(rows.filter(({ key }) => key.endsWith('_cell_4'))).toHaveLength(10);
  engine.source_heating = { co_cell_4: 'Testo', temperature_outdoor_air: 'Weather' };
  expect([row('CO').readOnly, row('O2').readOnly, row('Outdoor Air').readOnly]).toEqual([true, false, true]);
});

it('a temperature shows what the engine holds, and is saved as shown when its entry is left', () => {
  const { engine, row } = open();
  const stack = row('Stack Temperature');
  engine.data_heating.temperature_stack = 350;
  expect(stack.value).toBe(350);
  stack.leave();
  // The engine's 350 °F is 176.67 °C, shown as 176.7, which converts back to 350.06 °F.
  expect(engine.data_heating.temperature_stack).toBeCloseTo(350.06, 6);

  stack.saveData(401.23);
  stack.leave();
  // The live value still equals the typed one, so leaving doesn't round it.
  expect(engine.data_heating.temperature_stack).toBe(401.23);
  engine.clearAllCombustion();
  stack.leave();
  expect(engine.data_heating.temperature_stack).toBeNull();
});

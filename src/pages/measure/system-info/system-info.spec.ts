/*
 * Checks that changing a system to a mini-split moves its evaporator target along with its
 * airflow.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { makeMiniSplit } from './mini-split';
import { blowerTypes, voltages } from './options';

it('moves the evaporator target of a mini-split with its airflow', () => {
  const { engine } = createEngine();
  engine.evaporator_high_efficiency = false;
  // With the high-efficiency flag off, an airflow of 400 gives a target of 35. The mini-split's
  // 350 then raises it to 40, which shows that the target was worked out again.
  engine.makeAirflowActive('400', false);
  expect(engine.targets.temperature_difference_evaporator).toBe(35);
  makeMiniSplit(engine);
  expect(engine.airflow_nominal).toBe(350);
  expect(engine.targets.temperature_difference_evaporator).toBe(40);
});

it.each([
  ['Single', ['115/120', '208', '240'], 3],
  ['Three', ['208', '240', '460/480', '575/600'], 1],
  [null, ['208', '240'], 3],
])('offers the voltages and blowers of the phase %s', (phase, shown, blowers) => {
  expect(voltages(phase).map(({ text }) => text)).toEqual(shown);
  expect(blowerTypes(phase)).toHaveLength(blowers);
});

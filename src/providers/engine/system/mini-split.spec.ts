/*
 * Checks that a mini-split takes 350 CFM per ton in place of 400, which raises its evaporator
 * difference from 35 to 40 °F.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { makeMiniSplit } from './mini-split';

it('moves the evaporator target of a mini-split with its airflow', () => {
  const { engine } = createEngine();
  engine.evaporator_high_efficiency = false;
  engine.makeAirflowActive('400', false);
  expect(engine.targets.temperature_difference_evaporator).toBe(35);
  makeMiniSplit(engine);
  expect(engine.airflow_nominal).toBe(350);
  expect(engine.targets.temperature_difference_evaporator).toBe(40);
});

/*
 * Runs one project through two units and then leaves it, choosing a refrigerant, airflow and SEER
 * at each stage. Copies of both records, taken right after their own choices, show at the end that
 * later choices changed neither.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { storeElectricalSettings } from '../equipment/electrical-settings';

it('a choice for the next unit, or without a project, leaves the records of earlier units as they are', () => {
  const { engine, globals } = createEngine();
  globals.recordsReady = true;
  globals.projects['job'] = { equipmentKey: 'first' };
  Object.assign(globals.equipment, { first: {}, next: {} });
  engine.activateProject('job');
  storeElectricalSettings(engine);
  const choose = (refrigerant: string) => {
    engine.makeRefrigerantActive(refrigerant);
    engine.makeAirflowActive('350');
    engine.makeSEERActive('16-18');
  };
  choose('R32');
  const first = structuredClone(globals.equipment['first']);
  expect(first).toMatchObject({ active_refrigerant: { name: 'R32' }, efficiency_seasonal: '16-18' });

  globals.projects['job'].equipmentKey = 'next';
  engine.setActiveDisplay();
  choose('R22');
  const next = structuredClone(globals.equipment['next']);
  expect(next).toMatchObject({ active_refrigerant: { name: 'R22' }, efficiency_seasonal: '16-18' });

  // As a project is left, the gauges go back to the usual system first.
  globals.activeProject = 'staging';
  // The unit "next" still belongs to "job", which is no longer active, so R404A must reach neither
  // record.
  engine.resetData();
  engine.setActiveDisplay();
  choose('R404A');
  expect(globals.equipment).toMatchObject({ first, next });
});

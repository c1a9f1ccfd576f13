/*
 * Checks that typed readings outlive a change of test and a restart. Each test of a project gets
 * its own readings back, and a taken snapshot ends the keeping.
 */
import { expect, it } from 'vitest';
import { engineInProject } from './records.fixture';

it('readings wait for the technician while he works on another test of the project', () => {
  const { engine } = engineInProject({ specialProjectType: 'RAZ' });
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, pressure_atmospheric: 12.2 });
  engine.data_heating.draft = -0.02;
  engine.turnToTest('test_out');
  // The air pressure carries over to the other test, while the temperature must be measured anew.
  expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: undefined, pressure_atmospheric: 12.2 });
  engine.data.temperature_entering_dry_bulb = 72;
  engine.turnToTest('test_in');
  expect([engine.data.temperature_entering_dry_bulb, engine.data_heating.draft]).toEqual([75, -0.02]);
  engine.turnToTest('test_out');
  expect(engine.data.temperature_entering_dry_bulb).toBe(72);
});

it("a furnace's submitted readings come back after a restart, and go with their test", () => {
  const { engine, job } = engineInProject({ specialProjectType: 'Gas Furnace Test' });
  Object.assign(engine.data_heating, { draft: -0.02, draft_captured: true, o2: undefined });
  engine.keepFurnaceReadings('test_in');

  // A second engine built on the same job plays the restart: it can know the readings only from
  // the project.
  const restarted = engineInProject(job).engine;
  restarted.data_heating.o2 = 7;
  restarted.setActiveDisplay();
  // Restoring fills gaps: the 7 entered since then stays.
  expect(restarted.data_heating).toMatchObject({ draft: -0.02, draft_captured: true, o2: 7 });
  restarted.takeSnapshotHeating('Gas Furnace Data', 'Test In');
  expect(restarted.globalVars.projectOf()).not.toHaveProperty('gas_furnace_system_test_in_data');
});

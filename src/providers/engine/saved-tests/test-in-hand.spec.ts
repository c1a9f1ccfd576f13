import { expect, it } from 'vitest';
import { engineInProject } from '../fixtures/records.fixture';

it('readings wait for the technician while he works on another test of the project', () => {
  const { engine } = engineInProject({ specialProjectType: 'RAZ' });
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, pressure_atmospheric: 12.2 });
  engine.data_heating.draft = -0.02;
  engine.turnToTest('test_out');
  expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: undefined, pressure_atmospheric: 12.2 });
  engine.data.temperature_entering_dry_bulb = 72;
  engine.turnToTest('test_in');
  expect([engine.data.temperature_entering_dry_bulb, engine.data_heating.draft]).toEqual([75, -0.02]);
  engine.turnToTest('test_out');
  expect(engine.data.temperature_entering_dry_bulb).toBe(72);
});

it('what was read in the mode that the measuring screen has been set to belongs to the test of that mode', () => {
  const { engine, globals } = engineInProject({ specialProjectType: 'Brandvik - Gas Package Unit' });
  globals.mode = 'Gas Furnace';
  Object.assign(engine.data_heating, { draft: -0.01, o2: 7 });
  engine.turnToTest('cooling');
  globals.mode = 'Gas Furnace';
  engine.data_heating.draft = -0.02;
  engine.turnToTest('heating');
  expect(engine.data_heating).toMatchObject({ draft: -0.02, o2: 7 });
});

it("a furnace's submitted readings come back after a restart, and go with their test", () => {
  const { engine, job } = engineInProject({ specialProjectType: 'Gas Furnace Test' });
  Object.assign(engine.data_heating, { draft: -0.02, draft_captured: true, o2: undefined });
  engine.keepFurnaceReadings('test_in');

  const restarted = engineInProject(job).engine;
  restarted.data_heating.o2 = 7;
  restarted.setActiveDisplay();
  expect(restarted.data_heating).toMatchObject({ draft: -0.02, draft_captured: true, o2: 7 });
  restarted.takeSnapshotHeating('Gas Furnace Data', 'Test In');
  expect(restarted.globalVars.projectOf()).not.toHaveProperty('gas_furnace_system_test_in_data');
});

it.each(['Gas Furnace Test', 'VUZO IEMF'])(
  'a furnace test of "%s" may be saved in several steps',
  (specialProjectType) => {
    const { engine, job } = engineInProject({ specialProjectType });
    const save = (step: typeof engine, readings: object) => {
      step.openFurnaceTest('test_in');
      Object.assign(step.data_heating, readings);
      expect(step.takeSnapshotHeating('Gas Furnace Data', 'Test In')).toBe(true);
      return step.globalVars.projectOf()!.tests!.at(-1)!.testInfo!['data'];
    };
    save(engine, { temperature_supply: 130, temperature_supply_captured: 1, temperature_return: 70 });
    expect(save(engine, { o2: 7 })).toMatchObject({ temperature_supply: 130, temperature_return: 70, o2: 7 });

    const restarted = engineInProject(structuredClone(job)).engine;
    restarted.openFurnaceTest('test_in');
    restarted.data_heating.temperature_return = null;
    restarted.openFurnaceTest('test_in');
    expect(restarted.data_heating).toMatchObject({ temperature_supply: 130, temperature_return: null });
    expect(save(restarted, { temperature_return: 71 })).toMatchObject({ temperature_return: 71, o2: 7 });

    const clock = { now: () => Date.now() + 200 * 24 * 60 * 60 * 1000 };
    const nextWinter = engineInProject(structuredClone(job), { clock }).engine;
    nextWinter.openFurnaceTest('test_in');
    expect(nextWinter.data_heating.o2).toBe(specialProjectType === 'VUZO IEMF' ? 7 : undefined);
  },
);

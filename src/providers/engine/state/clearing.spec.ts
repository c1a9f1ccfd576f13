/*
 * Pins down which readings and capture marks survive each way of clearing an engine. The cases go
 * from a whole snapshot, through clearing the combustion or air handler readings alone, to the
 * full clearing between two tests. Each case fills the engine's cooling and heating data, clears,
 * and compares what is left, where null and undefined count as different unless a helper folds
 * them together.
 */
import { expect, it } from 'vitest';
import { legs } from './keys';
import { fillEngine } from '../fixtures/own-values.fixture';
import { engineInProject } from '../fixtures/records.fixture';

it('leaves no mark of a captured value after the test before the work', () => {
  const { engine } = engineInProject({ specialProjectType: 'RAZ' });
  const capture = () => {
    Object.assign(engine.data, { pressure_condenser: 300, pressure_condenser_captured: 1, power_condenser: 5 });
    Object.assign(engine.data, { power_condenser_captured: 1, power_ahu: 6, power_ahu_captured: 1 });
    Object.assign(engine.data_heating, { o2: 7, o2_captured: 1, draft_low_fire: 8, draft_low_fire_captured: 1 });
  };
  capture();
  engine.takeSnapshot('A/C System Snapshot', 'Test In');
  // The saved test still holds the 5 and the mark, so the snapshot has to take its readings before
  // the engine's own are emptied.
  expect(engine.savedTest?.testInfo['data']).toMatchObject({ power_condenser: 5, pressure_condenser_captured: 1 });
  // Some marks are cleared to false and others to undefined, so the filter looks for truthy ones
  // only.
  for (const family of [engine.data, engine.data_heating])
    expect(Object.entries(family).filter(([key, value]) => key.endsWith('_captured') && value)).toEqual([]);
  expect(engine.data).toMatchObject({ pressure_condenser: 300, power_condenser: null, power_ahu: null });
  // Combustion readings are unset to undefined, whereas the furnace's other readings become null.
  expect(engine.data_heating).toMatchObject({ o2: undefined, draft_low_fire: null });

  // The first snapshot emptied the power readings, so they are filled in again. After "Test Out"
  // they stay, and the mark goes.
  capture();
  engine.takeSnapshot('A/C System Snapshot', 'Test Out');
  expect(engine.data).toMatchObject({ power_condenser: 5, pressure_condenser: 300 });
  expect(engine.data.pressure_condenser_captured).toBeUndefined();
});

it('clears the combustion readings of the shown stage alone', () => {
  const { engine } = engineInProject();
  Object.assign(engine.data_heating, { co: 1, co_low_fire: 2 });
  // The stage is a suffix of the key: `co` becomes `co_low_fire`, so the plain `co` keeps its 1.
  engine.active_heating_stage_or_cell = '_low_fire';
  engine.clearAllCombustion();
  expect(engine.data_heating).toMatchObject({ co: 1, co_low_fire: undefined });
});

it('clears a condenser reading with the air handler only while it is not captured', () => {
  const { engine } = engineInProject();
  engine.data.power_condenser = 5;
  // While this mark is set, clearing the air handler skips the condenser, and the 5 stays. Once it
  // is false, the same call empties both units.
  engine.data.power_condenser_captured = 1;
  engine.clearAHUMeasurements();
  expect(engine.data.power_condenser).toBe(5);
  engine.data.power_condenser_captured = false;
  engine.clearAHUMeasurements();
  expect(engine.data.power_condenser).toBeNull();
});

it("leaves the other unit's volts and amperes when one capture of a clamp meter is cleared", () => {
  const { engine } = engineInProject();
  const typed = { voltage_l1_ph_to_gnd: 120, amperage_l2: 9, voltage_l2_ahu: 121 };
  Object.assign(engine.data, typed, { power_ahu: 400, power_ahu_captured: true, power_condenser_captured: true });
  engine.clearAHUMeasurements();
  expect(engine.data).toMatchObject({ ...typed, power_ahu: null });
});

it('after the first test, electrical and most furnace readings are emptied, and other typed ones stay', () => {
  const { engine } = engineInProject();
  fillEngine(engine);
  engine.source = engine.source_heating = {};
  engine.clearAllCapturedValues();
  // Lists the keys whose value is null or undefined; a 0 or false counts as filled. Marks are left
  // out, since clearing empties them too.
  const emptied = (family: object) =>
    Object.entries(family).flatMap(([key, value]) =>
      (value ?? null) === null && !key.endsWith('captured') ? key : [],
    );
  // These are emptied for both firing stages, the combustion readings below only for the stage on
  // the screen.
  const inBothStages = `temperature_supply temperature_return temperature_rise draft draft_induced pressure_caz
    pressure_static_return_external pressure_static_supply_external pressure_static_total_external`.split(/\s+/);
  const wires = ['', '_ph_to_gnd', '_ahu', '_ahu_ph_to_gnd'].flatMap(legs);
  const powers = ['power_ahu', 'power_condenser', 'power_factor', 'power_factor_ahu'];
  expect(emptied(engine.data).sort()).toEqual([...wires, ...powers].sort());
  expect(emptied(engine.data_heating).sort()).toEqual(
    [
      ...'co o2 co2 coaf temperature_stack temperature_air excess_air efficiency_gcv pressure_fuel'.split(' '),
      ...inBothStages.flatMap((key) => [key, `${key}_low_fire`]),
    ].sort(),
  );
});

/*
 * Runs the engine's resets and the entry to the measuring screen, and compares the state before
 * and after. Each test takes a fresh engine with its globals from createEngine, changes them
 * directly, calls engine methods and reads the result back. The active project decides what a
 * reset leaves: a customer's system stays, while the quick tests' system goes back to defaults or
 * to its record.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createEngine } from '../create-engine';
import { takeEntries } from './active-system';

// The fake clock has to be in place before a test starts an interval or defers work, or
// runAllTimers and advanceTimersByTime would not reach it.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('starting over', () => {
  it("keeps a customer's system and forgets the readings", () => {
    const { engine, globals } = createEngine();
    globals.projects['job'] = { equipmentKey: 'job' };
    globals.activeProject = 'job';
    engine.tonnage_nominal = 4;
    engine.data.superheat = 7;
    // A reset puts a new object into engine.data instead of clearing the old one, so this
    // reference still reads 7 afterwards.
    const snapshot = engine.data;
    engine.resetData();
    expect([engine.tonnage_nominal, engine.refrigerant.name, engine.data.superheat]).toEqual([4, 'R410A', undefined]);
    expect(snapshot.superheat).toBe(7);

    // In the quick-tests project the same call also replaces the system, so the 4 tons fall back
    // to 1.
    globals.activeProject = 'staging';
    engine.resetData();
    expect(engine.tonnage_nominal).toBe(1);
  });

  it("takes a customer's refrigerant and targets from his system's record", () => {
    const { engine, globals } = createEngine();
    globals.projects['job'] = { equipmentKey: 'job' };
    globals.equipment['job'] = { refrigerant: { name: 'R22' }, targets: { superheat_non_fixed: 8 } };
    globals.activeProject = 'job';
    engine.user_supplied_targets = { airflow: 300 };
    engine.startOver();
    expect(engine.user_supplied_targets.airflow).toBe(300);
    // The reset has put the initial refrigerant and empty targets into the engine. None of that
    // may reach the record, which must still hold R22 and 8.
    engine.setProjectFromActive();
    vi.runAllTimers();
    expect(globals.equipment['job']).toMatchObject({
      refrigerant: { name: 'R22' },
      targets: { superheat_non_fixed: 8 },
    });
  });

  it("leaves the efficiency in the quick tests' record, and judges by their airflow", () => {
    const { engine, globals } = createEngine();
    globals.activeEquipment = 'staging';
    engine.makeSEERActive('17+');
    engine.makeAirflowActive('350');
    engine.setProjectFromActive();
    const { sensible_heat_ratio } = engine;
    // The reset first assigns the default system, then loads the record again, which brings '17+'
    // back. The ratio must match the one that followed from the airflow of 350.
    engine.startOver();
    expect(engine).toMatchObject({ efficiency_seasonal: '17+', sensible_heat_ratio });
    engine.beginUnit();
    takeEntries(engine);
    expect(engine).toMatchObject({ efficiency_seasonal: '17+', sensible_heat_ratio });
  });

  it('goes through the units of weight and no others, and keeps the last one', async () => {
    const { engine, globals } = createEngine();
    // Starting at 'lbs', the last of the four, the index wraps: (3 + 1) % 4 = 0 gives 'kg', and
    // the fourth press is back at 'lbs'.
    const seen = Array.from({ length: 4 }, () => (engine.changeUnits('weight'), globals.units.weight_units));
    expect(seen).toEqual(['kg', 'lbs_oz', 'oz', 'lbs']);
    expect(await engine.collaborators.store.get('unit_settings')).toMatchObject({ weight_units: 'lbs' });
    engine.changeUnits('pressure');
    expect(engine.units).toMatchObject({ weight: 'lbs', pressure: 'PSIG' });
  });

  it('gives each guided charge a procedure of its own', () => {
    const { engine } = createEngine();
    const used = engine.charge_airflow_procedure[9];
    // If the procedures shared their step objects, this 'high' would turn up again after
    // initChargeAirflow.
    used.speed = 'high';
    engine.initChargeAirflow();
    expect(engine.charge_airflow_procedure).toHaveLength(44);
    expect(engine.charge_airflow_procedure[9].speed).toBe('');
  });
});

describe('entering the measuring screen', () => {
  it.each([
    ['default', 'efficiency', 'R410A', 'superheat'],
    ['default-r22', 'efficiency', 'R22', 'superheat'],
    ['default-nist', 'nist-efficiency', 'R410A', 'subcooling'],
    ['default-nist-hp', 'nist-efficiency-hp', 'R410A', 'capacity_total'],
    ['Heat Pump', 'Heat Pump', 'R410A', 'cop'],
    ['Refrigeration', 'Refrigeration', 'R404A', 'temperature_difference_evaporator'],
    ['low-airflow-fixed', 'efficiency', 'R410A', 'superheat'],
  ] as const)('loads the demo "%s"', (choice, mode, refrigerant, result) => {
    const { engine, globals } = createEngine();
    engine.data.pressure_atmospheric = 12.2;
    engine.source.superheat = 'Testo';
    globals.toolboxData = choice;
    engine.functionForDidEnter();
    vi.runAllTimers();
    expect([engine.mode, globals.mode, engine.refrigerant.name]).toEqual([mode, mode, refrigerant]);
    // A missing reading fails here too, since Number(undefined) is NaN and no NaN is greater than
    // 0.
    expect(Number(engine.data[result])).toBeGreaterThan(0);
    expect([engine.data.pressure_atmospheric, engine.source, globals.toolboxData]).toEqual([12.2, {}, '']);
  });

  it('loads the furnace without touching the cooling side', () => {
    const { engine, globals } = createEngine();
    engine.data.superheat = 7;
    globals.toolboxData = 'Gas Furnace';
    engine.functionForDidEnter();
    vi.runAllTimers();
    expect(engine.data.superheat).toBe(7);
    // The quotient is about 1572.8, and one digit of precision allows a difference of less than
    // 0.05.
    expect(engine.data_heating.airflow).toBeCloseTo((0.92 * 89732) / (1.08 * 48.6), 1);
    expect(globals.equipment['staging'].heat_type).toBe('90+ Furnace');
  });

  it.each(['', 'default'])('ends a demo playback when "%s" was chosen', (choice) => {
    const { engine, globals } = createEngine();
    globals.toolboxData = choice;
    const tick = vi.fn();
    engine.demoRunning = true;
    // Left running, this would tick five times in the 5000 ms below, so zero calls prove that the
    // interval was cleared.
    engine.interval = setInterval(() => tick(), 1000);
    engine.functionForDidEnter();
    vi.advanceTimersByTime(5000);
    expect([engine.demoRunning, tick.mock.calls.length]).toEqual([false, 0]);
  });

  it('shows the low fire only where there is one', () => {
    const { engine, globals } = createEngine();
    const system = globals.equipment['staging'];
    for (const [multi_stage_heat_system, stage] of [
      [false, ''],
      [true, '_low_fire'],
    ] as const) {
      // This changes the engine's own record, so the same request for '_low_fire' falls back to ''
      // without a second stage and is granted with one.
      Object.assign(system, { multi_stage_heat_system });
      engine.makeHeatingActive('_low_fire');
      expect(engine.active_heating_stage_or_cell).toBe(stage);
    }
    system.heat_type = '70+ Furnace';
    system['num_of_cells'] = '3';
    engine.makeHeatingActive(null);
    expect(engine.active_heating_stage_or_cell).toBe('');
    // With three cells, the third has no successor, and '' marks the end.
    expect([1, 2, 3].map((cell) => engine.getNextCell(cell))).toEqual(['_cell_2', '_cell_3', '']);
  });
});

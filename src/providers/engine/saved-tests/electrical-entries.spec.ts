/*
 * Checks which changes on the electrical page reach the saved test whose half is being entered,
 * and what is worked out from them. Each case opens a project with one saved test, enters its
 * electrical half and notes what the page shows at that moment. It then changes the engine's live
 * readings and calls saveElectricalReadings with the noted values, which decide what counts as an
 * entry. The saved test is looked at afterwards, apart from the live readings.
 */
import { describe, expect, it } from 'vitest';
import { engineInProject } from '../fixtures/records.fixture';
import { takeResult } from '../state/live-readings';
import { saveElectricalReadings, shownElectrical } from './electrical-entries';
import { beginReadings } from './test-in-hand';

const IN = 'ac_system_test_in';

describe('the electrical page', () => {
  // These agree with the saved efficiency of 12: 30,000 / (500 + 2000) = 12.
  const READINGS = { power_ahu: 500, power_condenser: 2000, capacity_total: 30_000, temperature_entering_dry_bulb: 76 };
  const open = () => {
    // The readings are copied because saving writes into this object, while READINGS must stay as
    // the values to compare with.
    const test = { testInfo: { data: { ...READINGS } as Record<string, unknown>, efficiency: 12 } };
    const project = engineInProject({ specialProjectType: 'RAZ', tests: [test] });
    const { engine } = project;
    Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
    engine.enterTestHalf(IN, 'electrical');
    return { ...project, test, found: shownElectrical(engine) };
  };

  it('leaves the saved test as it is, whatever the probes send while somebody looks', () => {
    const { engine, test, found } = open();
    Object.assign(engine.data, { temperature_entering_dry_bulb: 81, amperage_l1: 9 });
    // A reading with a sender doesn't count as an entry, so the amperage alone must not start a
    // save. toEqual also shows that neither wiring nor sources were added.
    engine.senders.cooling.set('amperage_l1', { label: 'DozidadUzede', slot: null });
    engine.runCalculations();
    saveElectricalReadings(engine, found);
    expect(test.testInfo).toEqual({ data: READINGS, efficiency: 12 });
  });

  it('gives the saved test what is entered there, and what follows from it', () => {
    const { engine, test, found } = open();
    Object.assign(engine.data, { power_condenser: 2500, temperature_entering_dry_bulb: 81 });
    saveElectricalReadings(engine, found);
    const { data } = test.testInfo;
    // 500 + 2500 = 3000 W, and 30,000 / 3000 = 10. The air temperature stays at 76, as only
    // electrical readings are taken over.
    expect(data).toMatchObject({ ...READINGS, power_condenser: 2500, power_total: 3000, efficiency: 10 });
    expect(test.testInfo.efficiency).toBe(10);
  });

  it('works the power of the saved test out of volts and amperes', () => {
    const { engine, test, found } = open();
    Object.assign(engine, { electrical_capture_type: 'Phase to Phase', phase: 'Single', voltage_nominal: '240' });
    Object.assign(engine.data, { voltage_l1: 240, amperage_l1: 10, power_factor: 1 });
    saveElectricalReadings(engine, found);
    expect(test.testInfo.data).toMatchObject({ power_condenser: 2400, power_ahu: 500 });
  });

  it('gives the saved test the last entry, also when that equals what the page showed at first', () => {
    const { engine, test, found } = open();
    // Passes on what the previous save returned, as a page does that saves at each keystroke.
    const type = (kept: typeof found, power_condenser: number) => {
      engine.data.power_condenser = power_condenser;
      return saveElectricalReadings(engine, kept);
    };
    // The last value equals the one in `found`. Compared with that, it would be no entry, and the
    // saved test would stay at 200.
    [2, 20, 200, 2000].reduce(type, found);
    expect(test.testInfo.data).toMatchObject({ power_condenser: 2000, power_total: 2500 });
  });

  it('tells the saved test how the system is wired, and works its power out anew', () => {
    const { engine, test, found } = open();
    const legs = { voltage_l1: 230, voltage_l2: 230, voltage_l3: 230, amperage_l1: 8, amperage_l2: 8, amperage_l3: 8 };
    engine.electrical_capture_type = 'Phase to Phase';
    Object.assign(engine.data, legs, { power_factor: 1 });
    const kept = saveElectricalReadings(engine, found);
    expect(test.testInfo.data).toMatchObject({ power_condenser: 1840 });
    // Only the wiring changes here, and that alone must count as an entry. Until now the power was
    // 230 V × 8 A = 1840 W.
    engine.phase = 'Three';
    saveElectricalReadings(engine, kept);
    expect(test.testInfo).toMatchObject({ phase: 'Three', electrical_capture_type: 'Phase to Phase' });
    // 230 V × 8 A × √3
    expect(test.testInfo.data).toMatchObject({ power_condenser: 3187 });
  });

  it('tells the saved test whose a captured power is, so that clearing the other one leaves it', () => {
    const { engine, test, found } = open();
    takeResult(engine, 'cooling', 'power_condenser', 'iDVM550', 2100);
    engine.data.power_condenser_captured = true;
    saveElectricalReadings(engine, found);
    expect(test.testInfo).toMatchObject({ source: { power_condenser: 'iDVM550' } });
    // The live readings start afresh, so what the engine holds next comes from the saved test, its
    // source and captured mark included.
    beginReadings(engine);
    engine.enterTestHalf(IN, 'electrical');
    engine.clearAHUMeasurements();
    expect(engine.data).toMatchObject({ power_condenser: 2100, power_ahu: null });
  });

  it('keeps what was typed on the measuring screen for the next page', () => {
    const { engine, found } = open();
    engine.data.temperature_liquid_line = 95;
    saveElectricalReadings(engine, found);
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data.temperature_liquid_line).toBe(95);
  });

  it('no longer changes the saved test of a project that was left', () => {
    const { engine, test, found } = open();
    // `found` still differs from the new power, so only the check that the live readings belong to
    // the entered half can stop the save.
    engine.activateProject('staging');
    engine.data.power_ahu = 1;
    saveElectricalReadings(engine, found);
    expect(test.testInfo.data).toMatchObject({ power_ahu: 500 });
  });
});

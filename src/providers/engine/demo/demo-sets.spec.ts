/*
 * Loads demos into an engine with plain collaborators and checks two things: that the results are
 * those the set is meant to show, and that nothing of the demo stays behind in a customer's
 * equipment, the quick tests' record or the next project. Loading defers some work to timers, so
 * the clock is faked and the tests move it on before they look at calculated results.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { demoEngine } from '../fixtures/demo.fixture';
import { knownData } from '../state/known-reading';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a demo system', () => {
  // Each row gives the loading method, the mode to run it in and the faults expected, the leading
  // one first; an empty list stands for a system in good order.
  it.each([
    ['defaultData', 'efficiency', []],
    ['defaultDataR22', 'efficiency', []],
    ['defaultNISTData', 'nist-efficiency', []],
    ['refrigerationDemoData', 'Refrigeration', []],
    ['emulatorData', 'efficiency', []],
    ['refrigerantOverchargeData', 'efficiency', ['refrigerant_overcharge']],
    ['fixedLowAirflowData', 'efficiency', ['low_airflow', 'refrigerant_undercharge']],
    ['defaultHeatPumpData', 'Heat Pump', []],
    ['defaultNISTDataHP', 'nist-efficiency-hp', []],
  ] as const)('%s shows what it is made to show', (load, mode, faults) => {
    const { engine, globals } = demoEngine();
    engine.mode = globals.mode = mode;
    engine[load]();
    vi.runAllTimers();
    // Entering the screen runs a second pass, on which the results settle.
    engine.runCalculations();

    expect(engine.mode).toBe(mode);
    const { data, diagnostics } = engine;
    const found = diagnostics.multi_point_analysis?.map(({ type }) => type);
    // Further findings may accompany expected faults, but a healthy set must have none. A missing
    // analysis gives undefined and fails even there, where an empty list is needed.
    expect(found).toEqual(faults.length ? expect.arrayContaining([...faults]) : []);
    if (faults.length) expect(found?.[0]).toBe(faults[0]);
    // Number turns null into 0 and undefined into NaN, so a missing result fails here as well.
    for (const key of ['superheat', 'subcooling', 'power_total'] as const)
      expect(Number(data[key]), key).toBeGreaterThan(0);
    // Nobody has measured the airflow of the cold box.
    for (const key of ['airflow_estimated', 'capacity_total'] as const)
      if (mode === 'Refrigeration') expect(data[key], key).toBeUndefined();
      else expect(Number(data[key]), key).toBeGreaterThan(0);
    const shown = Object.values(knownData(engine));
    expect(shown.filter((value) => typeof value === 'number' && !Number.isFinite(value))).toEqual([]);
  });

  it('leaves nothing of the previous demo but the height above the sea', () => {
    const { engine } = demoEngine();
    // The first two belong to the place and have to survive. The overcharged set lacks the other
    // two, which would linger if the load merged the readings instead of replacing them.
    Object.assign(engine.data, {
      pressure_atmospheric: 12.2,
      elevation: 5280,
      power_ahu_captured: 1,
      pressure_condenser2: 9,
    });
    engine.source = { pressure_condenser: 'Fieldpiece' };
    engine.refrigerantOverchargeData();
    expect(engine.data).toMatchObject({ pressure_atmospheric: 12.2, elevation: 5280 });
    expect(engine.source).toEqual({});
    for (const key of ['power_ahu_captured', 'pressure_condenser2', 'airflow'])
      expect(engine.data).not.toHaveProperty(key);

    // The engine must have its own copy: had this 1 reached the shared set, the second load would
    // not bring back 390.
    engine.data.pressure_condenser = 1;
    engine.refrigerantOverchargeData();
    expect(engine.data.pressure_condenser).toBe(390);
  });

  it('never changes a customer’s system', () => {
    const { engine, globals } = demoEngine();
    const unit = { tonnage_nominal: '5', metering_device: 'TXV', voltage_l1_strip: 239, targets: { subcooling: 12 } };
    // Cloned, so that a change made through the engine cannot alter the expected value as well.
    globals.equipment['unit'] = structuredClone(unit);
    globals.projects['job'] = { equipmentKey: 'unit' };
    globals.activeProject = 'job';
    Object.assign(engine, { tonnage_nominal: '5', airflow_nominal: '350' });

    engine.fixedLowAirflowData();
    engine.refrigerationDemoData();
    engine.gasFurnaceDemoData();
    expect(engine).toMatchObject({ tonnage_nominal: '5', airflow_nominal: '350', metering_device: 'TXV' });
    expect(globals.equipment['unit']).toEqual(unit);
    // The 253 is from the refrigeration set, which replaced the 320 of the low-airflow one; the 23
    // is from the furnace, whose load leaves the other readings alone.
    expect([engine.data.pressure_condenser, engine.data_heating.co]).toEqual([253, 23]);
    // As each page does when it closes.
    engine.setProjectFromActive();
    expect(globals.equipment['unit']).toMatchObject(unit);
  });

  it('shows its refrigerant in a customer’s project until something is read there', () => {
    const { engine, globals } = demoEngine();
    globals.equipment['unit'] = { refrigerant: { name: 'R32' } };
    globals.projects['job'] = { equipmentKey: 'unit' };
    globals.activeProject = 'job';
    engine.setActiveDisplay();
    engine.defaultDataR22();
    vi.runAllTimers();
    engine.runCalculations();
    expect(engine.refrigerant.name).toBe('R22');
    // A reading with a source, followed by a pass, counts as read at the customer's, and the
    // unit's own R32 returns.
    Object.assign(engine.data, { pressure_evaporator: 120 });
    engine.source.pressure_evaporator = 'Testo';
    engine.runCalculations('testo');
    expect(engine.refrigerant.name).toBe('R32');
  });

  it.each(['refrigerationDemoData', 'defaultDataR22', 'gasFurnaceDemoData', 'kickOffDemo'] as const)(
    '%s leaves no trace in the quick tests’ system, nor in the next project',
    (load) => {
      const { engine, globals } = demoEngine();
      // Kept by reference, so the check after the demo sees what has become of the record itself.
      const record = globals.equipmentOf()!;
      Object.assign(record, {
        refrigerant: { name: 'R32', hex: '#000' },
        tonnage_nominal: '4',
        efficiency_seasonal: '17+',
      });
      engine.setActiveDisplay();
      vi.advanceTimersByTime(100);
      const { active_refrigerant: _r, active_airflow_nominal: _a, ...before } = structuredClone(record);
      // A second demo starts on top of this one, so the record must get back its values from
      // before the first, not those lent by the first.
      engine.defaultHeatPumpData();
      engine[load]();
      vi.advanceTimersByTime(5000);
      // As each page does when it closes.
      engine.setProjectFromActive();
      engine.endDemo();
      expect(record).toMatchObject(before);
      engine.setActiveDisplay();
      vi.advanceTimersByTime(5000);
      expect([engine.refrigerant.name, engine.tonnage_nominal]).toEqual(['R32', '4']);
      const { data, data_heating } = engine;
      const read = [data.pressure_condenser, data.temperature_entering_dry_bulb, data_heating.co, data_heating.airflow];
      // Null, undefined and 0 all count as not read.
      expect(read.filter(Boolean)).toEqual([]);
    },
  );

  it('gives the next project only what has been read since', () => {
    const { engine } = demoEngine();
    engine.refrigerantOverchargeData();
    vi.runAllTimers();
    // Of the readings, only these are written after the load, so they may outlive the demo, with
    // the text and the 7 unchanged.
    Object.assign(engine.data, { temperature_liquid_line: '101.5', temperature_liquid_line_captured: 7 });
    engine.source.temperature_liquid_line = 'Testo';
    engine.endDemo();
    vi.runAllTimers();
    expect(engine.data).toMatchObject({ temperature_liquid_line: '101.5', temperature_liquid_line_captured: 7 });
    expect(engine.source).toMatchObject({ temperature_liquid_line: 'Testo' });
    const { pressure_condenser, temperature_entering_dry_bulb, power_total, capacity_total, subcooling } = engine.data;
    expect([pressure_condenser, temperature_entering_dry_bulb, power_total, capacity_total].filter(Boolean)).toEqual(
      [],
    );
    // The liquid line temperature is still there, but subcooling also needs the condenser
    // pressure, which went with the demo.
    expect(subcooling).toBeFalsy();
  });

  it('keeps what is chosen for the quick tests meanwhile', () => {
    const { engine, globals } = demoEngine();
    engine.refrigerationDemoData();
    // The demo brought R404A and 2 tons; what is chosen while it runs outlasts its end instead of
    // being put back.
    engine.makeRefrigerantActive('R290');
    engine.tonnage_nominal = '5';
    engine.setProjectFromActive();
    engine.endDemo();
    expect(globals.equipmentOf()).toMatchObject({ refrigerant: { name: 'R290' }, tonnage_nominal: '5' });
  });

  it('loads without any project', () => {
    const { engine, globals } = demoEngine();
    globals.activeProject = undefined;
    engine.mode = globals.mode = 'Refrigeration';
    engine.refrigerationDemoData();
    engine.gasFurnaceDemoData();
    vi.runAllTimers();
    expect(engine.refrigerant.name).toBe('R404A');
    // The 9 is among the set's targets, which loadDemoSet assigns only where isQuickTest holds.
    expect(engine.targets.temperature_difference_evaporator_initial).toBe(9);
  });

  it('is a furnace in good order', () => {
    const { engine, globals } = demoEngine();
    engine.mode = globals.mode = 'Gas Furnace';
    engine.gasFurnaceDemoData();
    vi.runAllTimers();
    expect(Object.keys(engine.data_heating)).toHaveLength(164);
    expect(globals.equipmentOf()).toMatchObject({ heat_type: '90+ Furnace', gas_input_rated: '90000' });
    // Carbon monoxide and oxygen come out at 0, while the fuel pressure of 10.2, above the
    // nameplate's maximum of 10, comes out at 1.
    for (const key of ['co', 'o2'] as const) expect(engine.diagnostics_heating[key]?.target_ref, key).toBe(0);
    expect(engine.diagnostics_heating.pressure_fuel?.target_ref).toBe(1);
  });
});

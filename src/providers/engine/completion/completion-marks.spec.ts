/*
 * Checks how validateTuneUpData turns saved tests and present readings into the completion marks
 * of a project. inProject builds an engine around one project record, validates once and returns
 * the project with its marks; some cases then change readings or tests and validate again. Where
 * no readings are passed, a mark that is true can only stem from a saved test or from an earlier
 * mark that kept data still supports.
 */
import { describe, expect, it } from 'vitest';
import type { ProjectRecord, TestMode } from '../../global-vars/records';
import { createEngine } from '../create-engine';

/**
 * Enough for all four cooling groups, so a case can take out or replace single values and see
 * which mark falls. It has no cop, so performance is judged by capacity and efficiency.
 */
const COMPLETE = {
  temperature_suction_line_condenser: 50,
  temperature_liquid_line: 95,
  temperature_outdoor_dry_bulb: 85,
  pressure_evaporator: 118,
  pressure_condenser: 350,
  temperature_entering_dry_bulb: 75,
  relative_humidity_entering: 50,
  temperature_leaving_dry_bulb: 55,
  relative_humidity_leaving: 81,
  power_ahu: 314,
  power_condenser: 1463,
  capacity_total: 24000,
  efficiency: 12,
};
/**
 * One reading for each of the five groups that a furnace test requires; the gas input is left out
 * because it isn't required. The 0 and the negative draft count as readings.
 */
const FURNACE = {
  co_ambient: 0,
  draft: -0.02,
  o2: 7,
  temperature_supply: 120,
  voltage_incoming: 121,
};
/**
 * The type decides whether the test counts as cooling, heating or furnace. Without the capacity
 * target the performance group of a cooling test would not be complete.
 */
const test = (type: string, data: object) => ({
  type,
  testInfo: { data: { ...data }, targets: { capacity_total: 24000 } },
});
const COOLED = test('A/C System Snapshot', COMPLETE);

function inProject(record: ProjectRecord, readings: object = {}, mode: TestMode = 'efficiency') {
  const { engine, globals } = createEngine();
  globals.projects['job'] = record;
  globals.activeProject = 'job';
  // Both must agree: the saved test is looked up by the mode of the globals, while the present
  // readings are judged by the engine's own.
  engine.mode = globals.mode = mode;
  Object.assign(engine.data, readings);
  engine.validateTuneUpData();
  return { engine, project: globals.projects['job'] };
}

describe('completion marks', () => {
  // The 20 minutes are asked for only while the second test is being taken. With no snapshot under
  // way, 19.5 minutes don't undo a saved test.
  it.each([
    ['test_out', 19.5, false],
    ['test_out', 20, true],
    [undefined, 19.5, true],
  ] as const)('of the program with a running time, snapshot "%s" after %d minutes', (half, time_elapsed, done) => {
    // Two tests are needed, as the second half is looked up by its place in the list.
    const record = { specialProjectType: 'Dozevuz Arezozizave', tests: [COOLED, COOLED], time_elapsed };
    const { project } = inProject({ ...record, snapshot_being_taken: half });
    expect(project.ac_system_test_out_completed).toBe(done);
  });

  // The engine has no readings here, so the group marks stay only where the saved test may stand
  // in for the probes. The mark of the whole test comes from the saved test in each row.
  it.each([
    ['RAZ', true, [COOLED]],
    ['Title 24 - AOR', false, [test('Duct Test', {}), COOLED]],
    ['efficiency', false, [COOLED]],
  ] as const)('of a saved %s test stay when the probes are taken off: %s', (specialProjectType, stays, tests) => {
    const { project } = inProject({ specialProjectType, tests: [...tests] });
    expect(project).toMatchObject({
      test_in_outdoor_measurements_completed: stays,
      test_in_performance_calculations_completed: stays,
      ac_system_test_in_completed: true,
      test_out_indoor_measurements_completed: false,
    });
  });

  // Unless the blower is to be judged, the outdoor and indoor groups are enough. With fan_watt set
  // all four are needed, and the missing powers fail both the electrical and the performance
  // group.
  it.each([
    [false, true],
    [true, false],
  ])('of a job under the energy code without power, if its blower is to be judged: %s', (fan_watt, isDone) => {
    const { power_ahu: _blower, power_condenser: _unit, efficiency: _from, ...others } = COMPLETE;
    const title24 = { project_information: { refrigerant_charge: true, fan_watt } };
    const tests = [test('A/C System Snapshot', others)];
    const { project } = inProject({ specialProjectType: 'Title 24 - AOR', title24, tests });
    expect(project.ac_system_test_in_completed).toBe(isDone);
  });

  // Capacity, efficiency and cop need only be present, so 0 and negative results pass; just the
  // powers and the capacity target must be above 0. In the last row the cop takes the place of the
  // missing efficiency.
  it.each([
    ['A/C System Snapshot', { capacity_total: 0, efficiency: 0 }],
    ['A/C System Snapshot', { capacity_total: -13.5, efficiency: -0.03 }],
    ['Heat Pump: Heating Snapshot', { capacity_total: 0, efficiency: undefined, cop: 0 }],
  ])('of a system that does nothing before the work are set: %s, %o', (type, results) => {
    const tests = [test(type, { ...COMPLETE, ...results })];
    const { project } = inProject({ specialProjectType: 'RAZ', tests });
    expect(project.ac_system_test_in_completed).toBe(true);
  });

  // Temperatures and the low side pressure need only be present, so 0 and -2 pass, while the
  // condenser pressure must be above 0. In this mode performance needs the powers and the measured
  // air, but no capacity.
  it('of a freezer are set, though its air is at 0 °F, its coil in a vacuum, and its airflow not measured', () => {
    const cold = { temperature_entering_dry_bulb: 0, temperature_leaving_dry_bulb: -11, pressure_evaporator: -2 };
    const { capacity_total: _capacity, efficiency: _efficiency, ...others } = COMPLETE;
    const { project } = inProject(
      { specialProjectType: 'Refrigeration' },
      { ...others, ...cold, temperature_outdoor_dry_bulb: 0 },
      'Refrigeration',
    );
    expect(project).toMatchObject({
      test_in_outdoor_measurements_completed: true,
      test_in_indoor_measurements_completed: true,
      test_in_performance_calculations_completed: true,
    });
  });

  it('of the test that is being taken follow the readings, but the test is not done before it is saved', () => {
    // The mark test_in_snapshot_taken is set although no test is saved, to show that it doesn't
    // make the test complete.
    const taken = { specialProjectType: 'RAZ', snapshot_being_taken: 'test_in', test_in_snapshot_taken: true } as const;
    const { engine, project } = inProject({ ...taken }, COMPLETE);
    expect(project).toMatchObject({
      test_in_outdoor_measurements_completed: true,
      test_out_outdoor_measurements_completed: false,
      ac_system_test_in_completed: false,
      measurements_completed: false,
    });
    // No saved test backs this group, so losing one of its readings must clear the mark at the
    // next validation.
    engine.data.temperature_liquid_line = undefined;
    engine.validateTuneUpData();
    expect(project.test_in_outdoor_measurements_completed).toBe(false);
  });

  // Each row names the groups that fail when one reading is null. A missing power fails two, since
  // performance depends on both powers; the airflow belongs to none.
  it.each([
    ['temperature_suction_line_condenser', 'outdoor'],
    ['temperature_liquid_line', 'outdoor'],
    ['temperature_outdoor_dry_bulb', 'outdoor'],
    ['pressure_evaporator', 'outdoor'],
    ['pressure_condenser', 'outdoor'],
    ['temperature_entering_dry_bulb', 'indoor'],
    ['relative_humidity_entering', 'indoor'],
    ['temperature_leaving_dry_bulb', 'indoor'],
    ['relative_humidity_leaving', 'indoor'],
    ['power_ahu', 'electrical performance'],
    ['power_condenser', 'electrical performance'],
    ['capacity_total', 'performance'],
    ['efficiency', 'performance'],
    ['airflow', ''],
  ])('are missing without %s for: %s', (key, missing) => {
    const { engine, project } = inProject({ specialProjectType: 'RAZ', snapshot_being_taken: 'test_in' });
    Object.assign(engine.data, COMPLETE, { [key]: null });
    // Without this target the performance group would be missing in every row.
    engine.targets.capacity_total = 24000;
    engine.validateTuneUpData();
    const groups = {
      outdoor: project.test_in_outdoor_measurements_completed,
      indoor: project.test_in_indoor_measurements_completed,
      electrical: project.test_in_electrical_measurements_completed,
      performance: project.test_in_performance_calculations_completed,
    };
    // Groups that are done add nothing, so the text lists the failed ones in the order of the
    // object above, and is empty when none failed.
    expect(
      Object.entries(groups)
        .flatMap(([group, isDone]) => (isDone ? [] : group))
        .join(' '),
    ).toBe(missing);
  });

  // The cooling test is found for the cooling side at index 0, but in heating mode it can't fill
  // the groups. The heating mark stays undefined rather than false, as it is only written once
  // there is a test or an earlier mark.
  it('of a heat pump that heats do not come from the test in which it cooled', () => {
    const record = { specialProjectType: 'Brandvik - Upflow Split', tests: [COOLED] };
    const { project } = inProject(record, {}, 'Heat Pump');
    expect(project).toMatchObject({ cooling_measurements_completed: true, cooling_snapshot_index: 0 });
    expect(project.test_in_indoor_measurements_completed).toBe(false);
    expect(project.heating_measurements_completed).toBeUndefined();
  });

  // Both marks start as true, but the unsaved data holds only co_ambient. Its 0 keeps the ambient
  // mark, while the pressure mark has nothing to rest on and falls.
  it('of a furnace last as long as its readings do', () => {
    const marks = { test_in_ambient_measurements_completed: true, test_in_pressure_measurements_completed: true };
    const { engine, project } = inProject({
      specialProjectType: 'VUZO IEMF',
      test_type: 'Gas Furnace',
      ...marks,
      gas_furnace_system_test_in_data: { co_ambient: 0 },
    });
    expect(project).toMatchObject({ ...marks, test_in_pressure_measurements_completed: false });
    expect(project.gas_furnace_system_test_in_completed).toBeFalsy();

    project.tests = [test('Gas Furnace Data', FURNACE)];
    // With the unsaved data gone, only the saved test can support the marks. Its draft sets the
    // pressure mark again, although that was false before.
    delete project.gas_furnace_system_test_in_data;
    engine.validateTuneUpData();
    expect(project).toMatchObject({ ...marks, gas_furnace_system_test_in_completed: true });
    expect(project.ac_system_test_in_completed).toBe(false);
  });
});

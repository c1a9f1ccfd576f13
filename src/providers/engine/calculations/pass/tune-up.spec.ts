/*
 * Checks the completion marks that validateTuneUpData writes into the active project's record. A
 * helper fills an engine with readings that satisfy every group of a test, and each case then
 * changes the snapshot, the running time, a reading or the saved tests. The marks are read from
 * the record after the call, since validateTuneUpData returns nothing.
 */
import { describe, expect, it } from 'vitest';
import { createEngine } from '../../create-engine';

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
 * Both snapshots count as taken, because validateTest starts from that flag and no reading makes
 * up for it. The target capacity isn't set here, so the live performance group relies on the one
 * that a new engine has.
 */
function project(type: string, fields: object = {}) {
  const { engine, globals } = createEngine();
  const record = { specialProjectType: type, test_in_snapshot_taken: true, test_out_snapshot_taken: true, ...fields };
  globals.projects['job'] = record;
  globals.activeProject = 'job';
  Object.assign(engine.data, COMPLETE);
  return { engine, project: globals.projects['job'] };
}

describe('completion marks', () => {
  it.each([
    ['test_out', 19.5, false],
    ['test_out', 20, true],
    ['', 19.5, true],
  ])(
    'of the program with a running time, snapshot "%s" after %d minutes',
    (snapshot_being_taken, time_elapsed, done) => {
      // The limit itself is enough: 20 of 20 minutes passes. With an empty snapshot name the
      // second test is judged without its running time, so 19.5 passes too.
      const { engine, project: record } = project('Dozevuz Arezozizave', { snapshot_being_taken, time_elapsed });
      engine.validateTuneUpData();
      expect(record['ac_system_test_out_completed']).toBe(done);
    },
  );

  it('follow the readings, but never fall for a project that holds a saved test', () => {
    const { engine, project: record } = project('Title 24 - AOR');
    engine.validateTuneUpData();
    expect(record['measurements_completed']).toBe(true);
    engine.data.temperature_liquid_line = undefined;
    engine.validateTuneUpData();
    expect(record['measurements_completed']).toBe(false);

    // One empty entry is enough to keep the mark, as only the length of the list is looked at. The
    // marks of the single groups still fall.
    Object.assign(record, { measurements_completed: true, tests: [{}] });
    engine.validateTuneUpData();
    expect(record['measurements_completed']).toBe(true);
    expect(record['test_in_outdoor_measurements_completed']).toBe(false);
  });

  it.each([
    ['RAZ', true],
    ['Title 24 - AOR', false],
  ])('of a %s project come from its saved test: %s', (type, counts) => {
    const tests = [{ testInfo: { data: { ...COMPLETE }, targets: { capacity_total: 24000 } } }];
    const { engine, project: record } = project(type, { tests });
    // Without live readings only the saved test, at the place of test_in, can complete the groups.
    for (const key of Object.keys(COMPLETE)) Object.assign(engine.data, { [key]: undefined });
    engine.validateTuneUpData();
    expect(record['ac_system_test_in_completed']).toBe(counts);
  });
});

/*
 * Checks the decisions around saving a test: whether the gates let it through, which readings the
 * strict program refuses, and how the findings are marked. Most gate cases run through `save`,
 * which builds a new engine, fills it with good readings, applies the case's deviation and reports
 * the verdict with the headings of the dialogs. The reading checks call readingProblems directly,
 * without any dialog. A fixed clock makes the minutes between two tests exact.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { answerCall } from '../../../providers/engine/fixtures/service-call.fixture';
import type { TestHalf } from '../../../providers/global-vars/fields/program-tasks';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { SayingDialogs } from '../../home/measuring/measuring.fixture';
import { findingMarks } from './findings';
import { readingProblems, SnapshotGates } from './snapshot-gates';

/** 2.5 tons with 400 CFM each; on a warm day a system that runs well. */
const GOOD = {
  airflow: 1000,
  temperature_entering_dry_bulb: 75,
  power_ahu: 400,
  power_condenser: 2400,
  temperature_suction_line_condenser: 55,
  temperature_liquid_line: 98,
  temperature_outdoor_dry_bulb: 90,
  efficiency: 11,
};

/**
 * Both the faked clock and the ages of earlier tests are based on this value, so limits such as
 * 19.5 against 20 min do not depend on how fast the tests run.
 */
const NOW = Date.UTC(2026, 4, 12, 15);
beforeEach(() => void vi.useFakeTimers({ now: NOW }));
// Gives the real clock back, so that the faked one does not outlast its case.
afterEach(() => void vi.useRealTimers());

/**
 * Returns the verdict followed by the part of each dialog text before its first colon, so [true,
 * 'System Is Unstable'] means that a question was put and the test still passed. The project is
 * used as it is, not copied, so a case can look afterwards at what the gates wrote on it.
 */
async function save(
  project: ProjectRecord,
  section: TestHalf,
  { stability = 0, goesOn = true, data = {} }: { stability?: number; goesOn?: boolean; data?: object } = {},
) {
  const { engine, globals: vars } = createEngine();
  vars.projects['job'] = project;
  vars.activeProject = 'job';
  engine.tonnage_nominal = '2.5';
  // The case's data comes last and wins over the good readings, also with null or undefined, which
  // is how a case takes a reading away.
  Object.assign(engine.data, GOOD, data);
  engine.data_heating.temperature_supply = 130;
  engine.diagnostics.system_wide.stability = stability;
  const dialogs = new SayingDialogs();
  // One answer serves all questions of a case: go on with the snapshot, or cancel.
  dialogs.answer = goesOn ? 'Take Snapshot' : 'Cancel';
  const passes = await new SnapshotGates({ vars, engine, dialogs }, section).pass();
  return [passes, ...dialogs.said.map((text) => text.split(':')[0])];
}

/**
 * An earlier test of the given age: 20 gives a timestamp 1,200,000 ms before NOW. A negative age
 * lies in the future, as after the clock was set back.
 */
const testedBefore = (minutes: number) => [{ type: 'A/C System Snapshot', timestamp_created: NOW - minutes * 60_000 }];

describe('A test is saved', () => {
  const STRICT = 'Dozevuz Arezozizave';
  const TIMED = 'VUZO Whole House';

  // Each row holds the case's name, the project, the half to save, deviations from the good state,
  // and the expected verdict with dialog headings. The rows at 19.5 and 20 min, and at 9.9 and 10
  // min, pin the waiting times from both sides: the limit itself is long enough.
  it.each<[string, ProjectRecord, TestHalf, Parameters<typeof save>[2], unknown[]]>([
    ['in any ordinary project', { specialProjectType: 'efficiency' }, 'test_out', {}, [true]],
    [
      'not after the work before one was taken',
      { specialProjectType: 'RAZ' },
      'test_out',
      {},
      [false, 'Test Out Not Allowed'],
    ],
    [
      'over an earlier one',
      { specialProjectType: 'RAZ', tests: testedBefore(60), test_in_snapshot_taken: true },
      'test_in',
      {},
      [true, 'Test In Snapshot Already Taken'],
    ],
    [
      'not over one that is to be kept',
      { specialProjectType: 'RAZ', tests: testedBefore(60), test_in_snapshot_taken: true },
      'test_in',
      { goesOn: false },
      [false, 'Test In Snapshot Already Taken'],
    ],
    [
      'not over that of the unit before, which is to be kept',
      { specialProjectType: 'RAZ', equipmentKey: 'next', tests: [{ testInfo: { equipmentKey: 'unit' } }] },
      'test_in',
      { goesOn: false },
      [false, 'Test In Snapshot Already Taken'],
    ],
    [
      'not after the work before one was taken of the same unit',
      { specialProjectType: 'RAZ', equipmentKey: 'next', tests: [{ testInfo: { equipmentKey: 'unit' } }] },
      'test_out',
      {},
      [false, 'Test Out Not Allowed'],
    ],
    [
      'of an unsteady system on request',
      { specialProjectType: 'RAZ' },
      'test_in',
      { stability: 20 },
      [true, 'System Is Unstable'],
    ],
    [
      'of a steady system only, where the program says so',
      { specialProjectType: STRICT },
      'test_in',
      { stability: 20 },
      [false, 'System Is Unstable'],
    ],
    [
      'of a furnace, however unsteadily the air conditioner ran before it',
      { specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' },
      'test_in',
      { stability: 20 },
      [true],
    ],
    ['with good readings', { specialProjectType: STRICT }, 'test_in', {}, [true]],
    [
      'not with bad ones',
      { specialProjectType: STRICT },
      'test_in',
      { data: { power_ahu: null } },
      [false, 'Invalid Data'],
    ],
    [
      'not too soon after the first',
      { specialProjectType: STRICT, tests: testedBefore(19.5) },
      'test_out',
      {},
      [false, 'Invalid Data'],
    ],
    ['after 20 min', { specialProjectType: STRICT, tests: testedBefore(20) }, 'test_out', {}, [true]],
    [
      'not after 9.9 min',
      { specialProjectType: TIMED, tests: testedBefore(9.9) },
      'test_out',
      {},
      [false, 'Not Enough Time Passed'],
    ],
    ['after 10 min', { specialProjectType: TIMED, tests: testedBefore(10) }, 'test_out', {}, [true]],
    ['once the clock was set back', { specialProjectType: STRICT, tests: testedBefore(-35) }, 'test_out', {}, [true]],
  ])('%s', async (_, project, section, state, expected) => {
    // The empty list stands first, so a project that brings its own tests keeps them.
    expect(await save({ tests: [], ...project }, section, state)).toEqual(expected);
  });

  // Relies on `save` passing on the same project object: the gates leave the elapsed minutes and
  // the half on it, even though 19.5 min is too short for this program to let the test pass.
  it('and tells how long the system ran between the two', async () => {
    const project: ProjectRecord = { specialProjectType: STRICT, tests: testedBefore(19.5) };
    await save(project, 'test_out');
    expect([project.time_elapsed, project.snapshot_being_taken]).toEqual([19.5, 'test_out']);
  });
});

// One reading of any of these kinds is enough to count as measured. The last row has no key and
// shows the refusal.
it.each([
  'pressure_static_return_external',
  'temperature_entering_wet_bulb',
  'temperature_discharge_line',
  'voltage_l1_ph_to_gnd',
  'amperage_l2_ahu',
  undefined,
])('A test with nothing but %s', async (key) => {
  // The keys are kept with undefined as value, because `save` fills in the good readings first and
  // a missing key would leave them standing.
  const nothing = Object.fromEntries(Object.keys(GOOD).map((name) => [name, undefined]));
  // Values that are present without a measurement; the undefined row proves that they do not count
  // as one.
  const idle = { power_factor: 0.95, pressure_evaporator: 0, pressure_condenser: 0 };
  const data = { ...nothing, ...idle, ...(key && { [key]: 1 }) };
  const result = await save({ specialProjectType: 'efficiency' }, 'test_in', { data });
  expect(result).toEqual(key ? [true] : [false, 'Nothing Measured']);
});

describe('The strict program refuses', () => {
  it.each<[object, string[]]>([
    [{ airflow: 850 }, []],
    [{ airflow: 849.75 }, ['Airflow']],
    [{ airflow: 1150 }, []],
    [{ airflow: 1150.25 }, ['Airflow']],
    [{ airflow: null, airflow_estimated: 1000 }, []],
    [{ airflow: null }, ['Airflow']],
    [{ temperature_entering_dry_bulb: 70 }, ['Return']],
    [{ temperature_entering_dry_bulb: null, efficiency: null }, []],
    [{ power_condenser: 0 }, ['AHU']],
    [{ temperature_suction_line_condenser: 90 }, ['Suction']],
    [{ temperature_liquid_line: 90 }, ['Liquid']],
    [{ temperature_outdoor_dry_bulb: null }, []],
    [{ efficiency: 0 }, []],
    [{ efficiency: -0.1, power_ahu: 0 }, ['AHU', 'EER']],
  ])('%o: %s', (data, expected) => {
    const { engine } = createEngine();
    engine.tonnage_nominal = '2.5';
    Object.assign(engine.data, GOOD, data);
    expect(readingProblems(engine).map((text) => text.split(' ')[0])).toEqual(expected);
  });

  // The first circuit keeps its good 55 from GOOD, so the complaint about the suction line can
  // come only from the 91 of circuit 2. Its liquid line of 98 is accepted.
  it('what the circuit on the screen reads', () => {
    const { engine } = createEngine();
    engine.tonnage_nominal = '2.5';
    engine.circuit_number = 2;
    Object.assign(engine.data, GOOD, { temperature_suction_line_condenser2: 91, temperature_liquid_line2: 98 });
    expect(readingProblems(engine).map((text) => text.split(' ')[0])).toEqual(['Suction']);
  });

  // The diagnosis is set by hand here, next to swapped line temperatures. Other problems may be
  // listed too, so just the texts that name both lines are counted.
  it('switched probes by name', () => {
    const { engine } = createEngine();
    Object.assign(engine.data, GOOD, { temperature_suction_line_condenser: 98, temperature_liquid_line: 55 });
    engine.diagnostics.system_wide.suction_line_temp_high = 20;
    expect(readingProblems(engine).filter((text) => text.includes('SL/LL'))).toHaveLength(2);
  });

  // Here the engine works from a whole service call, with a suction line of 103 and a liquid line
  // of 52, and no diagnosis is written by hand.
  it('switched probes by name, as the engine finds them', () => {
    const engine = answerCall({ outdoor: 95, supplyAir: 57, gauges: [118, 378], suctionLine: 103, liquidLine: 52 });
    expect(readingProblems(engine).filter((text) => text.includes('SL/LL'))).toHaveLength(2);
  });
});

// The steps build on one another, as each assignment leaves the other list in place. No analysis
// gives no mark, while two empty lists give 'none'. A finding with score 0 does not change the
// mark, 'black' wins over the 'caution' still present, and 'unstable' replaces them all.
it('marks how the system stands, once it runs steadily', () => {
  const { engine } = createEngine();
  const { diagnostics } = engine;
  const low = { title: 'Low Airflow', type: 'low_airflow', score: 4, format: 0 } as const;
  const split = { title: 'Temperature Split High', type: 'temperature_split', score: 1 } as const;
  expect(findingMarks(engine)).toEqual([]);
  Object.assign(diagnostics, { multi_point_analysis: [], single_point_analysis: [] });
  expect(findingMarks(engine)).toEqual(['none']);
  Object.assign(diagnostics, { multi_point_analysis: [low], single_point_analysis: [{ ...split, score: 0 }] });
  expect(findingMarks(engine)).toEqual(['red']);
  Object.assign(diagnostics, { multi_point_analysis: [{ ...low, format: 1 }] });
  expect(findingMarks(engine)).toEqual(['caution']);
  Object.assign(diagnostics, { single_point_analysis: [split] });
  expect(findingMarks(engine)).toEqual(['black']);
  engine.canRunStability = true;
  diagnostics.system_wide.stability = 20;
  expect(findingMarks(engine)).toEqual(['unstable']);
});

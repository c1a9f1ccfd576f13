/*
 * Drives the measuring screen's actions through a fixture and checks what they leave behind in the
 * engine, the project records, the dialogs and the navigation. Tests write readings straight into
 * the engine, call a method of the page and then read that shared state again. The cases cover the
 * action sheet, refused and replaced snapshots, the trend button, changing circuits during a
 * guided charge, and the steps of clocking a gas meter. Many steps build on the state left by the
 * step before, so their order within a test matters.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { endTest, noteSender, stopSlot } from '../../../providers/engine/state/live-readings';
import { handleManifoldPressure } from '../../measure/furnace/readings/follow-ups';
import { STAGING } from '../../../providers/global-vars/records';
import { rescaleGasInput } from '../../../providers/instruments/manifold-sequence';
import { measuringScreen } from './measuring.fixture';

let screen = measuringScreen();
// A fresh screen for each test, since the tests change the engine and the project in place.
// Helpers read the variable when they are called, so they see the new screen.
beforeEach(() => (screen = measuringScreen()));

describe('the actions on offer', () => {
  const offered = async (): Promise<readonly string[]> => {
    await screen.page.showActionSheet();
    return screen.dialogs.offered;
  };

  // The steps add up: each expectation holds for all the changes made above it, not only for the
  // last one.
  it('follow project, mode, benchmarks and recording', async () => {
    expect(await offered()).toEqual(['Save Snapshot', 'Set Benchmark', 'Connect Instruments', 'Cancel']);
    screen.globalVars.equipment['unit'].benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
    // One entry is enough to offer a restart of the trends, even with the value 0, because the
    // length counts.
    screen.engine.datalog.time_elapsed.push(0);
    expect(await offered()).toEqual([
      'Save Snapshot',
      'Set New Benchmark',
      'Clear Benchmark',
      'Restart Trends',
      'Connect Instruments',
      'Cancel',
    ]);
    screen.engine.recording = true;
    expect(await offered()).not.toContain('Set New Benchmark');
    screen.globalVars.projects['job'].specialProjectType = 'Title 24 - AOR';
    expect(await offered()).not.toContain('Save Snapshot');
    // The furnace is asked about before the project type, so saving is back although the project
    // is still of a Title 24 type. "Restart Trends" goes, because the furnace has a trend log of
    // its own and that one is empty.
    screen.globalVars.mode = 'Gas Furnace';
    expect(await offered()).toEqual(['Save Snapshot', 'Clear Benchmark', 'Connect Instruments', 'Cancel']);
  });

  // The mode stays "Heat Pump" for the second call, yet the message speaks of the project: that
  // check comes first.
  it('refuse a benchmark outside a project and in heating', async () => {
    screen.engine.mode = 'Heat Pump';
    await screen.page.setBenchmark();
    screen.globalVars.activeProject = 'staging';
    await screen.page.setBenchmark();
    expect(screen.dialogs.said).toEqual([
      'Cannot Set Benchmark: Benchmarks can be set in cooling mode only.',
      'Cannot Set Benchmark: You must be in a project to set a benchmark.',
    ]);
  });
});

// The explanation follows the type of the project. The mode "title24" in an ordinary project gets
// the general text, while a program's project is pointed to its own tab.
it.each([
  ['evacuation', '', 'This test mode saves no snapshots'],
  ['title24', 'efficiency', 'This test mode saves no snapshots'],
  ['efficiency', 'RAZ', 'saved on the Project tab'],
] as const)('says why nothing is saved in the mode %s of a project "%s"', (mode, type, reason) => {
  screen.globalVars.mode = mode;
  screen.globalVars.projects['job'].specialProjectType = type;
  screen.page.saveRecord();
  screen.page.finishCharge();
  // Two entries, because saving and finishing the charge must give the same explanation.
  expect(screen.dialogs.said).toEqual(Array(2).fill(expect.stringContaining(reason)));
});

describe("a program's furnace", () => {
  const FLAME = { co_ambient: 1, pressure_fuel: 7, temperature_supply: 130, voltage_incoming: 120 };
  // The oxygen value serves as a fingerprint: it shows which measurement stands in which place of
  // the saved tests.
  const savedOxygen = () =>
    screen.globalVars.projectOf()!.tests!.map(({ testInfo }) => (testInfo!['data'] as { o2?: number }).o2);
  // The answer is set before saving, because the save may ask its question at once. By default a
  // replacement is declined.
  const measure = async (o2: number, answer = 'Cancel') => {
    Object.assign(screen.engine.data_heating, FLAME, { o2 });
    screen.dialogs.answer = answer;
    await screen.page.saveRecordHeating();
    return savedOxygen();
  };
  // Engine and global variables each hold a mode, and the actions read both, so a furnace test
  // sets the two together.
  beforeEach(() => {
    screen.engine.mode = screen.globalVars.mode = 'Gas Furnace';
    Object.assign(screen.globalVars.projects['job'], { specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' });
  });

  it('is saved for the half in hand, and no saved one is replaced without a question', async () => {
    const { dialogs, engine, globalVars, page } = screen;
    expect(await measure(7)).toEqual([7]);
    // Tapped twice.
    await page.saveRecordHeating();
    expect([savedOxygen(), dialogs.said.length]).toEqual([[7], 1]);
    // The first save has moved on to the other half, so 5 lands beside 7 without a question. The
    // only message so far is the one from the second tap, which had no new readings.
    expect(await measure(5)).toEqual([7, 5]);
    expect(dialogs.said).toEqual([expect.stringMatching(/^Nothing Measured/)]);

    // Opened again, to be corrected.
    engine.turnToTest('test_in');
    // A deep copy, since the record is changed in place and a mere reference would equal itself
    // whatever happened.
    const before = structuredClone(globalVars.projects['job']);
    expect(await measure(8)).toEqual([7, 5]);
    expect(globalVars.projects['job']).toEqual(before);
    expect(dialogs.said.at(-1)).toMatch(/^Test In Snapshot Already Taken/);
    // The same reading with the other answer replaces the first test alone; the second keeps its
    // 5.
    expect(await measure(8, 'Take Snapshot')).toEqual([8, 5]);
  });

  // Both saved tests belong to the equipment "earlier", and the project still says "test_out". The
  // new unit must nevertheless begin with the first half, so 6 takes the place of 7 and not of 5.
  it('that follows another unit is tested before the work first', async () => {
    const tests = [7, 5].map((o2) => ({
      type: 'Gas Furnace Data',
      testInfo: { data: { o2 }, equipmentKey: 'earlier' },
    }));
    Object.assign(screen.globalVars.projects['job'], { tests, snapshot_being_taken: 'test_out' });
    expect(await measure(6)).toEqual([7, 5]);
    expect(await measure(6, 'Take Snapshot')).toEqual([6, 5]);
  });
});

// In efficiency mode the button has three stations: trend, guided charge, dials. In other modes
// the guided charge is left out, so the third tap opens the trend again.
it.each([
  ['efficiency', ['Trending', 'System Pulsaro™ (BETA)', '']],
  ['Heat Pump', ['Trending', '', 'Trending']],
])('in the mode %s the last button goes through %j', (mode, titles) => {
  screen.engine.mode = mode;
  const seen = titles.map(() => {
    screen.page.showTrending();
    return screen.engine.custom_title;
  });
  expect(seen).toEqual(titles);
});

it('shows a furnace’s own view again after its trend', () => {
  screen.engine.mode = screen.globalVars.mode = 'Gas Furnace';
  screen.page.showTrending();
  screen.page.showTrending();
  expect(screen.engine.activeBottomView).toBe('info_heating');
});

// The number of circuits may be stored as text, as in the second case. With "3" the taps lead to
// 2, 3 and back to 1.
it.each([
  [1, [1]],
  ['3', [2, 3, 1]],
  [4, [2, 3, 4, 1]],
])('the button leads through all circuits of a system with %s', (circuits, expected) => {
  screen.globalVars.equipment['unit']['num_of_circuits'] = circuits;
  const seen = expected.map(() => {
    // Puts a known trend in place and keeps hold of that same array, to compare it after the
    // switch.
    const { time_elapsed: ofCircuit } = Object.assign(screen.engine.datalog, { time_elapsed: [1, 2] });
    screen.page.switchCircuit();
    // The next circuit begins a trend of its own.
    expect(screen.engine.datalog.time_elapsed).not.toEqual(ofCircuit);
    return screen.engine.circuit_number || 1;
  });
  expect(seen).toEqual(expected);
});

// Circuit 2 is charged to the end, then circuit 1 is begun. Each has its own reading fields, so
// the advice must change with the circuit although both sets stay in the engine.
it('charges each circuit by its own readings, also typed ones', () => {
  vi.useFakeTimers();
  const { engine, globalVars, page } = screen;
  Object.assign(globalVars.equipment['unit'], { multi_circuit: true, num_of_circuits: 2, tonnage_nominal: 5 });
  engine.tonnage_nominal = 5;
  // Circuit 1 has no number in its field names, circuit 2 ends in "2". The air readings are common
  // to both, and only the liquid line differs: 95 for circuit 2, 101 for circuit 1.
  const type = (circuit: '' | 2, liquidLine: number) =>
    Object.assign(engine.data, {
      [`pressure_evaporator${circuit}`]: 125,
      [`pressure_condenser${circuit}`]: engine.calculationPressure(105, 'condenser'),
      [`temperature_suction_line_condenser${circuit}`]: 54,
      [`temperature_liquid_line${circuit}`]: liquidLine,
      temperature_entering_dry_bulb: 75,
      temperature_leaving_dry_bulb: 55,
      temperature_outdoor_dry_bulb: 85,
      relative_humidity_entering: 50,
      relative_humidity_leaving: 85,
    });
  const says = () => engine.charge_airflow_procedure[engine.charge_airflow_current_step].description;
  type(2, 95);
  Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
  page.switchCircuit();
  expect(globalVars.projectOf()?.guided_charge).toMatchObject({ live: true, circuit: 2 });
  expect(says()).toBe('Charge Creep Check');
  // 301 seconds, one more than five minutes, bring the creep check to its end without real
  // waiting.
  vi.advanceTimersByTime(301_000);
  expect(says()).toBe('Charge & Airflow Complete');
  type('', 101);
  const [valve, lookedAfter] = [3, 38];
  // Results left by one circuit must not count for the next. After the switch the valve step is
  // back at "yes" and the other one at false.
  engine.charge_airflow_procedure[valve].result = 'turned';
  engine.charge_airflow_procedure[lookedAfter].result = 'dirty_condenser';
  page.switchCircuit();
  expect(globalVars.projectOf()?.guided_charge).toMatchObject({ live: true, circuit: '' });
  expect(says()).toMatch(/^Slowly add/);
  expect([valve, lookedAfter].map((step) => engine.charge_airflow_procedure[step].result)).toEqual(['yes', false]);
  vi.useRealTimers();
});

describe('clocking the gas meter', () => {
  // Writes the reading where the capture of that stage looks for it: low fire has a field of its
  // own, before and after share one.
  const captureAt = async (pressure: number, stage: 'before' | 'after' | 'low_fire'): Promise<void> => {
    screen.engine.data_heating[stage === 'low_fire' ? 'pressure_manifold_low_fire' : 'pressure_manifold'] = pressure;
    await screen.page.captureManifoldPressure(stage);
  };

  it('corrects the clocked input by the root of the pressures, and aims the low fire', async () => {
    const { data_heating: data, targets_heating: targets } = screen.engine;
    await captureAt(3, 'before');
    data.gas_input = data.gas_input_before = 80000;
    // Sets the rated low fire at 0.65 of the corrected input. As input follows the root of the
    // pressure, the target is 3.5 × 0.65², about 1.479.
    const gas_input_rated_low_fire = 80000 * Math.sqrt(3.5 / 3) * 0.65;
    Object.assign(screen.globalVars.equipment['unit'], { gas_input_rated_low_fire, multi_stage_heat_system: true });
    await captureAt(3.5, 'after');
    expect(data.gas_input).toBeCloseTo(86410, 0);
    expect(targets.pressure_manifold_low_fire).toBeCloseTo(1.479, 3);
    // Nobody has measured that yet.
    expect([data.pressure_manifold_low_fire, data.gas_input_low_fire].filter(Boolean)).toEqual([]);
    // The low fire starts from the corrected 86410, not from the clocked 80000: times the root of
    // 1.5 / 3.5 that gives about 56569.
    await captureAt(1.5, 'low_fire');
    expect(data.gas_input_low_fire).toBeCloseTo(86410 * Math.sqrt(1.5 / 3.5), 0);
  });

  // Without a reading the capture opens the pressure page and leaves its flag unset.
  it('asks for a pressure that is not there', async () => {
    await screen.page.captureManifoldPressure('before');
    expect(screen.navigation.opened[0]).toMatchObject({
      page: 'VozModalSubpageTemperaturePressurePage',
      params: { type: 'Pressures' },
    });
    expect(screen.engine.data_heating.pressure_manifold_before_captured).toBeFalsy();
  });

  it('takes no submitted pressure for a measured one once the manometer is off, until somebody has typed it', async () => {
    const { engine, navigation } = screen;
    const { data_heating: data, source_heating: source } = engine;
    const reads = (pressure: number) => {
      [data.pressure_manifold, source.pressure_manifold] = [pressure, 'Testo'];
      noteSender(engine, 'heating', 'pressure_manifold', { label: 'Testo', slot: null });
    };
    reads(3.5);
    await screen.page.captureManifoldPressure('before');
    // Submits 3.5, the value the engine falls back to once the instrument stops sending.
    engine.keepFurnaceReadings(undefined, 'pressure_measurements');
    // Zero is tried as well, because a reading of 0 must give way to the submitted value just as
    // 3.2 does.
    for (const pressure of [3.2, 0]) {
      reads(pressure);
      stopSlot(engine, 'Testo');
      expect([data.pressure_manifold, source.pressure_manifold]).toEqual([3.5, null]);
      await screen.page.captureManifoldPressure('after');
      expect(data.pressure_manifold_after_captured).toBeFalsy();
    }
    expect(navigation.opened).toHaveLength(2);
    // Stands for somebody typing the pressure. The number is still 3.5, but now it counts as
    // measured and may be captured.
    handleManifoldPressure(engine, '');
    await screen.page.captureManifoldPressure('after');
    expect(data).toMatchObject({ pressure_manifold_after: 3.5, pressure_manifold_after_captured: true });
  });

  // Runs in a project and in staging, since the rule must not depend on where the readings are
  // kept.
  it.each(['job', STAGING])(
    "%s: takes an analyzer's pressure from before the adjustment once it is confirmed",
    async (project) => {
      const { engine, globalVars, navigation, page } = screen;
      globalVars.activeProject = project;
      const { data_heating: data } = engine;
      noteSender(engine, 'heating', 'pressure_manifold', { label: 'Caldrix', slot: null });
      [data.pressure_manifold, engine.source_heating.pressure_manifold] = [3.5, 'Caldrix'];
      endTest(engine, 'Caldrix');
      await page.captureManifoldPressure('before');
      // The same 3.5 was good for "before" but is refused for "after", as it can't show that the
      // valve has been looked at since. This is the one page that opens.
      await page.captureManifoldPressure('after');
      expect([data.pressure_manifold_before_captured, data.pressure_manifold_after_captured]).toEqual([true, false]);
      expect(navigation.opened).toHaveLength(1);
      // The valve needs no adjustment: the technician submits the same pressure on that page.
      engine.keepFurnaceReadings(undefined, 'pressure_measurements');
      await page.captureManifoldPressure('after');
      expect(data).toMatchObject({ pressure_manifold_after: 3.5, pressure_manifold_after_captured: true });
    },
  );

  // A submitted low fire of 1.7 belongs to an input of 100000 × √(1.7 / 3.5), about 69693. The
  // later 3.5 arrives while the screen still shows low fire, and turning the stage must bring back
  // both numbers, not the pressure alone.
  it('keeps the gas input of a submitted low fire when the furnace is turned up before the screen', () => {
    const { engine, globalVars, page } = screen;
    const { data_heating: data, source_heating: source } = engine;
    const key = 'pressure_manifold_low_fire';
    globalVars.equipment['unit']['multi_stage_heat_system'] = true;
    Object.assign(data, { gas_input: 100_000, gas_input_before: 100_000, pressure_manifold_before: 3.5 });
    const reads = (pressure: number) => {
      [data[key], source[key]] = [pressure, 'Testo'];
      noteSender(engine, 'heating', key, { label: 'Testo', slot: null });
      rescaleGasInput(data, key);
    };
    page.switchStage();
    reads(1.7);
    engine.keepFurnaceReadings(undefined, 'pressure_measurements');
    reads(3.5);
    page.switchStage();
    expect([data[key], Math.round(Number(data.gas_input_low_fire))]).toEqual([1.7, 69_693]);
  });

  // Each call undoes one step: the first takes away the clocked input and keeps the captured
  // pressure, the second releases that pressure.
  it('goes back step by step', async () => {
    const { data_heating: data } = screen.engine;
    await captureAt(3, 'before');
    data.gas_input = 80000;
    expect(screen.globalVars.projects['job'].gas_furnace_system_test_in_data).toMatchObject({
      pressure_manifold_before: 3,
    });
    data.gas_input_before = 80000;
    screen.page.clockMeterBack();
    expect([data.gas_input, data.gas_input_before]).toEqual([undefined, undefined]);
    expect(data.pressure_manifold_before_captured).toBe(true);
    screen.page.clockMeterBack();
    expect(data.pressure_manifold_before_captured).toBe(false);
  });
});

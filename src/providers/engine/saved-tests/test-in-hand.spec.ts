/*
 * Checks that readings stay with the test they were measured for while a technician switches
 * between a project's tests, changes modes, restarts the app or comes back after hours or days.
 * Each case builds an engine with one project, fills in readings, moves on with calls such as
 * turnToTest, keepFurnaceReadings or takeSnapshotHeating, and compares the gauges with the
 * project's record. A restart is played by building a second engine from the same job, so whatever
 * survives must have come through that record. Elapsed time comes from an injected clock, without
 * waiting. Turning to a test may put another object in engine.data, so readings are looked up
 * again after each turn.
 */
import { expect, it } from 'vitest';
import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { FURNACE_NAMES } from '../completion/required-readings';
import { engineInProject } from '../fixtures/records.fixture';
import type { DataKey } from '../state/keys';
import { isFree, noteSender, stopSending, takeResult } from '../state/live-readings';
import { hasUnsavedReadings } from '../visit/gather-held';
import { followSubmitted } from './furnace-readings';

it('readings wait for the technician while he works on another test of the project', () => {
  const { engine } = engineInProject({ specialProjectType: 'RAZ' });
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, pressure_atmospheric: 12.2 });
  engine.data_heating.draft = -0.02;
  engine.turnToTest('test_out');
  // The dry bulb starts empty for the second test, but beginReadings copies over whatever matches
  // LASTING, so the atmospheric pressure of 12.2 needn't be entered twice.
  expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: undefined, pressure_atmospheric: 12.2 });
  engine.data.temperature_entering_dry_bulb = 72;
  // The waiting set is the very object that was put aside. The 72 went into the new object made by
  // beginReadings, so 75 is still there to come back.
  engine.turnToTest('test_in');
  expect([engine.data.temperature_entering_dry_bulb, engine.data_heating.draft]).toEqual([75, -0.02]);
  engine.turnToTest('test_out');
  expect(engine.data.temperature_entering_dry_bulb).toBe(72);
});

it('live readings do not wait with the others: their instruments may be off by then', () => {
  const { engine } = engineInProject({ specialProjectType: 'RAZ' });
  // Plays a connected instrument: the value, its label and the noted sender belong together, since
  // a reading without a sender would count as typed or finished.
  const reads = (key: DataKey, value: number) => {
    Object.assign(engine.data, { [key]: value });
    engine.source[key] = 'Testo';
    noteSender(engine, 'cooling', key, { label: 'Testo', slot: null });
  };
  reads('pressure_evaporator', 118);
  reads('temperature_liquid_line', 95);
  // The capture mark turns a live value into one that the technician has fixed. That is why 95
  // survives the turn below, while the uncaptured 118 doesn't.
  engine.data.temperature_liquid_line_captured = 1;
  // A result that is delivered once has no sender to lose, so it waits like a typed reading.
  takeResult(engine, 'cooling', 'pressure_condenser', 'Testo', 340);
  // Without a return probe, the furnace's rise would pass for a typed one.
  Object.assign(engine.data_heating, { temperature_supply: 130, temperature_return: 70 });
  engine.source_heating.temperature_supply = 'Testo';
  noteSender(engine, 'heating', 'temperature_supply', { label: 'Testo', slot: null });
  engine.checkHeatingTargets();
  expect(engine.data_heating.temperature_rise).toBe(60);

  engine.turnToTest('test_out');
  // The same quantity is read for the other test, and its instrument stops there. Neither may
  // touch the 340 that is waiting for the first test.
  reads('pressure_condenser', 350);
  stopSending(engine, 'cooling', 'pressure_condenser', 'Testo');
  engine.turnToTest('test_in');
  expect(engine.data).toMatchObject({
    pressure_evaporator: null,
    temperature_liquid_line: 95,
    pressure_condenser: 340,
  });
  // The rise of 60 was derived from 130 - 70. Once the live supply of 130 is gone, the rise has to
  // go with it, while the return of 70, which has no instrument behind it, stays.
  expect(engine.data_heating).toMatchObject({
    temperature_rise: null,
    temperature_supply: null,
    temperature_return: 70,
  });
  // What came once gives way to any instrument, as before.
  expect(isFree(engine, 'cooling', 'pressure_condenser')).toBe(true);
});

it('live readings of another test do not count as unsaved', () => {
  const { engine } = engineInProject({ specialProjectType: 'RAZ' });
  Object.assign(engine.data, { pressure_evaporator: 118 });
  engine.source.pressure_evaporator = 'Testo';
  noteSender(engine, 'cooling', 'pressure_evaporator', { label: 'Testo', slot: null });
  engine.turnToTest('test_out');
  // The instrument goes off only after the turn, when its reading belongs to neither the present
  // test nor the waiting one.
  stopSending(engine, 'cooling', 'pressure_evaporator', 'Testo');
  expect(hasUnsavedReadings(engine)).toBe(false);
});

it('a project with a single test keeps its readings when that test is opened again', () => {
  const project = { specialProjectType: 'Title 24 - AOR', ac_system_test_in_completed: true };
  const { engine } = engineInProject(project);
  engine.data.temperature_liquid_line = 95;
  // The test asked for is already the one in hand, so turnToTest returns before it puts anything
  // aside or calls beginReadings.
  engine.turnToTest('test_in');
  expect(engine.data.temperature_liquid_line).toBe(95);
});

it('readings belong to the test of the mode in which they were read', () => {
  const { engine, globals } = engineInProject({ specialProjectType: 'Brandvik - Gas Package Unit' });
  globals.mode = 'Gas Furnace';
  engine.data_heating.draft = -0.01;
  takeResult(engine, 'heating', 'o2', 'Caldrix', 7);
  engine.turnToTest('cooling');
  // An instrument comes and goes while the cooling test is in hand. The sender it leaves behind
  // must not block the o2 that is waiting for the furnace.
  engine.source_heating.o2 = 'Testo';
  noteSender(engine, 'heating', 'o2', { label: 'Testo', slot: null });
  stopSending(engine, 'heating', 'o2', 'Testo');
  globals.mode = 'Gas Furnace';
  // Newer than the waiting -0.01. Because the mode already says furnace, the next turn doesn't
  // swap the sets but adds to the present one: -0.02 stays, and just the missing o2 of 7 is filled
  // in.
  engine.data_heating.draft = -0.02;
  engine.turnToTest('heating');
  expect(engine.data_heating).toMatchObject({ draft: -0.02, o2: 7 });
  expect(isFree(engine, 'heating', 'o2')).toBe(true);
});

it("a furnace's submitted readings come back after a restart, until their test is saved", () => {
  const { engine, job } = engineInProject({ specialProjectType: 'Gas Furnace Test' });
  Object.assign(engine.data_heating, { draft: -0.02, draft_captured: true, o2: undefined });
  engine.keepFurnaceReadings('test_in');

  const restarted = engineInProject(job).engine;
  // Entered before the record is taken up. The record's o2 was undefined, and such a gap must not
  // wipe out the 7.
  restarted.data_heating.o2 = 7;
  restarted.setActiveDisplay();
  expect(restarted.data_heating).toMatchObject({ draft: -0.02, draft_captured: true, o2: 7 });
  restarted.takeSnapshotHeating('Gas Furnace Data', 'Test In');
  // The saved test has these readings now. A record left beside it could bring them back as if
  // they were still to be saved.
  expect(restarted.globalVars.projectOf()).not.toHaveProperty('gas_furnace_system_test_in_data');
});

const HOUR = 60 * 60 * 1000;
const after = (hours: number) => ({ clock: { now: () => Date.now() + hours * HOUR } });

// The rows at 3.9 and 4.1 hours enclose the limit of four hours for a plain furnace test. The last
// row has a program's project, where that limit doesn't apply.
it.each([
  ['Gas Furnace Test', 1, true],
  ['Gas Furnace Test', 3.9, true],
  ['Gas Furnace Test', 4.1, false],
  ['Gas Furnace Test', 365 * 24, false],
  // After the repair nobody can measure them again.
  ['VUZO IEMF', 48, true],
])('a furnace\'s submitted readings of "%s" are in the engine again after %d hours: %s', (type, hours, isBack) => {
  const { engine, job } = engineInProject({ specialProjectType: type });
  Object.assign(engine.data_heating, { co_ambient: 12, gas_leak_test_completed: true, temperature_outdoor_air: 20 });
  engine.source_heating.temperature_outdoor_air = 'Weather';
  job.test_in_ambient_measurements_completed = true;
  engine.keepFurnaceReadings('test_in', 'ambient_measurements');

  // The clone keeps the second engine from writing into the first job, which serves below as the
  // unchanged record to compare with.
  const { engine: later, job: reopened } = engineInProject(structuredClone(job), after(hours));
  later.setActiveDisplay();
  later.validateTuneUpData();
  const { co_ambient, gas_leak_test_completed } = later.data_heating;
  expect([co_ambient, gas_leak_test_completed]).toEqual(isBack ? [12, true] : [undefined, undefined]);
  // The record's time is there to judge its age and must not end up among the readings.
  expect(later.data_heating).not.toHaveProperty('time');
  // The weather of that day would pass for a typed one.
  expect(later.data_heating.temperature_outdoor_air).toBeUndefined();
  // The mark of the group follows its readings: if they are too old to come back, the group has to
  // be measured again.
  expect(reopened.test_in_ambient_measurements_completed).toBe(isBack);
  // The project has not been worked on: its record stays as it was.
  expect(reopened.gas_furnace_system_test_in_data).toEqual(job.gas_furnace_system_test_in_data);

  later.data_heating.o2 = 7;
  later.keepFurnaceReadings('test_in', 'combustion_measurements');
  // Submitting a new group writes the record anew. Within the limit the earlier group is carried
  // along; at 4.1 hours the record holds the new o2 but no co_ambient.
  expect('co_ambient' in reopened.gas_furnace_system_test_in_data!).toBe(isBack);
});

it.each<[string, boolean]>([
  ['Gas Furnace Test', true],
  ['VUZO IEMF', false],
])('while the app stays open, the readings of a saved "%s" leave the gauges by the next day: %s', (type, leaves) => {
  let now = Date.now();
  const { engine, job } = engineInProject({ specialProjectType: type }, { clock: { now: () => now } });
  // These objects are held through the whole case, so old readings must be emptied in place: a
  // replaced object would still show 12 here.
  const { data_heating: data, source_heating: source } = engine;
  const pass = (hours: number) => {
    now += hours * HOUR;
    followSubmitted(engine);
    return [data.co_ambient, data.gas_leak_test_completed];
  };
  Object.assign(data, { co_ambient: 12, gas_leak_test_completed: true, o2: 7, temperature_outdoor_air: 20 });
  source.temperature_outdoor_air = 'Weather';
  engine.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test');
  const saved = structuredClone(job.tests);
  expect(pass(3)).toEqual([12, true]);
  data.o2 = 5;
  // This is 23 hours after saving. What still equals the saved test leaves; the o2 was changed
  // from 7 to 5 since and counts as new, and the outdoor temperature comes from the weather.
  expect(pass(20)).toEqual(leaves ? [undefined, undefined] : [12, true]);
  expect(data).toMatchObject({ o2: 5, temperature_outdoor_air: 20 });
  // Measured again, with the same result.
  data.co_ambient = 12;
  // Equal to the saved value again, but entered after the old one had left. Comparing values alone
  // would take it away a second time.
  expect(pass(1)[0]).toBe(12);
  // Emptying the gauges must not reach into the saved test.
  expect(job.tests).toEqual(saved);
});

it('submitting another group goes on with the saved test, but not on the next day', () => {
  let now = Date.now();
  const { engine } = engineInProject({ specialProjectType: 'Gas Furnace Test' }, { clock: { now: () => now } });
  engine.data_heating.co_ambient = 12;
  engine.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test');
  const after = (hours: number) => {
    now += hours * HOUR;
    followSubmitted(engine);
    return [engine.data_heating.co_ambient, engine.data_heating.o2];
  };
  after(3);
  engine.data_heating.o2 = 5;
  engine.keepFurnaceReadings('test_in', 'combustion_measurements');
  // The first check is 5 hours after saving but 2 after the last submission, which has extended
  // the visit, so 12 is still there. At 23 hours, 20 after that submission, it leaves; the 5 was
  // never saved in a test and stays.
  expect([after(2), after(18)]).toEqual([
    [12, 5],
    [undefined, 5],
  ]);
});

it("the next day a contractor's furnace shows no saved readings, though its unit was cooling meanwhile", () => {
  let now = Date.now();
  const type = 'Brandvik - Gas Package Unit';
  const { engine, globals } = engineInProject({ specialProjectType: type }, { clock: { now: () => now } });
  engine.turnToTest('heating');
  globals.mode = 'Gas Furnace';
  engine.weather.currently.temperature = 20;
  engine.data_heating.co_ambient = 12;
  engine.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test');
  engine.turnToTest('cooling');
  globals.mode = 'efficiency';
  // The furnace's readings are aside at this point. The note of what was submitted waits together
  // with them, so their age can still be judged on return.
  followSubmitted(engine);
  now += 20 * HOUR;
  followSubmitted(engine);
  engine.weather.currently.temperature = 45;
  engine.weatherLookUp.air = { elevation: 650, pressure_atmospheric_actual: 14.35 };
  // The waiting set comes back with yesterday's air of 20 degrees, so the weather has to be
  // followed after the swap, not before.
  engine.turnToTest('heating');
  engine.openFurnaceTest('test_in');
  // The air around it is today's, too.
  const { co_ambient, temperature_outdoor_air, elevation } = engine.data_heating;
  expect([co_ambient, temperature_outdoor_air, elevation]).toEqual([undefined, 45, 650]);
});

it('a group that was submitted without a reading is done, in the saved test as well', () => {
  const { engine, job } = engineInProject({ specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' });
  // Validation works out the marks again after each submission, so the returned mark shows whether
  // it outlasts a group without readings.
  const submit = (group: 'ambient' | 'pressure' | 'combustion' | 'temperature' | 'electrical_gas') => {
    job[`test_in_${group}_measurements_completed`] = true;
    engine.keepFurnaceReadings('test_in', `${group}_measurements`);
    engine.validateTuneUpData();
    return job[`test_in_${group}_measurements_completed`];
  };
  engine.data_heating.o2 = 7;
  expect((['ambient', 'pressure', 'combustion', 'temperature'] as const).map(submit)).toEqual([true, true, true, true]);
  expect(engine.takeSnapshotHeating('Gas Furnace Data', 'Test In')).toBe(true);
  // Four of the five groups are submitted, so the test is saved but not complete. The fifth,
  // below, completes it.
  expect(job.gas_furnace_system_test_in_completed).toBeFalsy();

  engine.openFurnaceTest('test_in');
  expect(submit('electrical_gas')).toBe(true);
  expect(engine.takeSnapshotHeating('Gas Furnace Data', 'Test In')).toBe(true);
  expect(job).toMatchObject({
    gas_furnace_system_test_in_completed: true,
    test_in_electrical_gas_measurements_completed: true,
  });
  // The marks don't count as readings.
  expect(hasUnsavedReadings(engine)).toBe(false);
});

/** A program's project with a furnace. */
function furnaceProgram() {
  let phone = engineInProject({ specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' });
  // The turn comes first: on the first turn the engine tells from snapshot_being_taken whose
  // readings are present, and setting it earlier could give them to the wrong half. The readings
  // are returned last, since the turn may have replaced their object.
  const open = (half: TestHalf) => {
    phone.engine.turnToTest(half);
    phone.job.snapshot_being_taken = half;
    phone.engine.openFurnaceTest(half);
    return phone.engine.data_heating;
  };
  return {
    // A function, because a restart puts another engine and job in the variable; a copy taken
    // earlier would go on with the old ones.
    phone: () => phone,
    /** From the list of tasks. */
    open,
    submit(half: TestHalf, o2: number) {
      open(half).o2 = o2;
      for (const group of FURNACE_NAMES) phone.engine.keepFurnaceReadings(half, group);
    },
    saveFirst: () => phone.engine.takeSnapshotHeating('Gas Furnace Data', 'Test In'),
    /** Starts the app two days later with the same project. */
    restart() {
      phone = engineInProject(structuredClone(phone.job), after(48));
      // Building the engine alone doesn't bring the furnace's readings back; this call does.
      phone.engine.setActiveDisplay();
    },
  };
}

it.each<[last: TestHalf, next: TestHalf]>([
  ['test_in', 'test_in'],
  ['test_in', 'test_out'],
  ['test_out', 'test_in'],
  ['test_out', 'test_out'],
])("each of a program's tests has what was submitted for it: from %s, after a restart, to %s", (last, next) => {
  const { open, restart, saveFirst, submit } = furnaceProgram();
  submit('test_in', 7);
  submit('test_out', 5);
  // Leaves the app at one half and enters it at the other, then reads both, so that a mix-up on
  // either side of the restart shows.
  const readAgain = () => {
    open(last);
    restart();
    open(next);
    return { test_in: open('test_in').o2, test_out: open('test_out').o2 };
  };
  expect(readAgain()).toEqual({ test_in: 7, test_out: 5 });
  open('test_in');
  saveFirst();
  expect(readAgain()).toEqual({ test_in: 7, test_out: 5 });
  // The technician goes back to the first test, and measures again.
  submit('test_in', 8);
  // The first test is saved with 7 and submitted again with 8. The newer submission counts before
  // the saved test.
  expect(readAgain()).toEqual({ test_in: 8, test_out: 5 });
});

it("what is submitted on the measuring screen once a program's first test is saved belongs to the second", () => {
  const { open, phone, restart, saveFirst, submit } = furnaceProgram();
  submit('test_in', 7);
  saveFirst();
  const { engine, job } = phone();
  engine.data_heating.o2 = 5;
  // No half is named here, as on the measuring screen, so the engine has to find out itself which
  // test is in hand.
  engine.keepFurnaceReadings(undefined, 'combustion_measurements');
  expect(job).not.toHaveProperty('gas_furnace_system_test_in_data');
  // Another mode, and back.
  engine.beginReadings();
  engine.takeFurnaceReadings();
  expect(engine.data_heating.o2).toBe(5);
  restart();
  // The technician goes on there, with another group.
  phone().engine.data_heating.co_ambient = 3;
  phone().engine.keepFurnaceReadings(undefined, 'ambient_measurements');
  restart();
  // The second submission after the restart adds to the record: replacing it would lose the o2 of
  // 5.
  expect(phone().engine.data_heating).toMatchObject({ o2: 5, co_ambient: 3 });
  expect([open('test_out').o2, open('test_in').o2]).toEqual([5, 7]);
});

it.each<[last: TestHalf]>([['test_in'], ['test_out']])(
  'what is cleared in a saved test stays empty after a restart at %s',
  (last) => {
    const { open, phone, restart, saveFirst, submit } = furnaceProgram();
    submit('test_in', 7);
    phone().engine.data_heating.co_ambient = 3;
    saveFirst();
    // The saved test still holds 7. The submission has to record the gap as well, or the restart
    // would fill it from there.
    open('test_in').o2 = undefined;
    phone().engine.keepFurnaceReadings('test_in', 'combustion_measurements');
    open(last);
    restart();
    expect(open('test_in')).toMatchObject({ co_ambient: 3 });
    expect(open('test_in').o2).toBeUndefined();
  },
);

it("a colleague's newer test counts before what was submitted here, which completes it", () => {
  const { open, phone, restart, saveFirst, submit } = furnaceProgram();
  submit('test_in', 8);
  saveFirst();
  const { job } = phone();
  // One millisecond older than the saved test, so the saved o2 of 8 wins over 7, while co_ambient,
  // which that test lacks, is filled in from here.
  job.gas_furnace_system_test_in_data = { o2: 7, co_ambient: 3, time: job.tests![0].timestamp_created! - 1 };
  restart();
  // What is measured now is measured after the work.
  phone().engine.keepFurnaceReadings(undefined, 'combustion_measurements');
  expect(phone().job).toHaveProperty('gas_furnace_system_test_out_data');
  expect(open('test_in')).toMatchObject({ o2: 8, co_ambient: 3 });
});

it('the furnace of a program is followed in the mode for cooling, too', () => {
  const { engine } = engineInProject({ specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' });
  const reads = (supply: number) => {
    Object.assign(engine.data_heating, { temperature_supply: supply, temperature_return: 66 });
    engine.source_heating.temperature_supply = engine.source_heating.temperature_return = 'Testo';
  };
  reads(86);
  engine.runCalculations();
  expect(engine.data_heating.temperature_rise).toBe(20);
  // No calculation is run after this change. Saving has to do it, or the old rise of 20 would be
  // stored instead of 121 - 66 = 55.
  reads(121);
  engine.takeSnapshotHeating('Gas Furnace Data', 'Test In');
  expect(engine.globalVars.projectOf()!.tests![0].testInfo).toMatchObject({
    data: { temperature_rise: 55 },
    targets: { coaf_ideal_high: 100 },
  });
});

it.each(['Gas Furnace Test', 'VUZO IEMF'])(
  'a furnace test of "%s" may be saved in several steps',
  (specialProjectType) => {
    const { engine, job } = engineInProject({ specialProjectType });
    // Opens the test before each save, as its page does, and returns the data of the newest saved
    // test.
    const save = (step: typeof engine, readings: object) => {
      step.openFurnaceTest('test_in');
      Object.assign(step.data_heating, readings);
      expect(step.takeSnapshotHeating('Gas Furnace Data', 'Test In')).toBe(true);
      return step.globalVars.projectOf()!.tests!.at(-1)!.testInfo!['data'];
    };
    save(engine, { temperature_supply: 130, temperature_supply_captured: 1, temperature_return: 70 });
    // The second step enters just the o2; the temperatures must come along from the first, or
    // saving would drop them.
    expect(save(engine, { o2: 7 })).toMatchObject({ temperature_supply: 130, temperature_return: 70, o2: 7 });

    const restarted = engineInProject(structuredClone(job)).engine;
    restarted.openFurnaceTest('test_in');
    // Opening the test again must not refill this from the saved 70.
    restarted.data_heating.temperature_return = null;
    restarted.openFurnaceTest('test_in');
    expect(restarted.data_heating).toMatchObject({ temperature_supply: 130, temperature_return: null });
    expect(save(restarted, { temperature_return: 71 })).toMatchObject({ temperature_return: 71, o2: 7 });

    for (const hours of [3, 24, 200 * 24]) {
      // Starts from the first engine's job. The restarted engine worked on a clone, so its later
      // save isn't in here.
      const { engine: later } = engineInProject(structuredClone(job), after(hours));
      later.openFurnaceTest('test_in');
      expect(later.data_heating.o2).toBe(specialProjectType === 'VUZO IEMF' || hours < 4 ? 7 : undefined);
    }
  },
);

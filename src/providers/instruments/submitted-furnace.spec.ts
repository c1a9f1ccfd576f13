/*
 * Plays visits to a furnace with temperature probes and a combustion analyzer, and checks which
 * reading stands once an instrument measures the air in the van, is lost or is connected again.
 * atFurnace returns helpers around one engine and one simulation: set temperatures reach
 * engine.data_heating through the probes' stream, `submit` keeps a group of them, and `save` turns
 * what stands there into a test. `restart` builds a second phone from the same store and a copy of
 * the job. The helpers that move the fake clock must be awaited in order, since instruments
 * deliver while it moves.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../local/instruments/bench';
import { MemoryStore } from '../../platform/storage/memory-store';
import { FURNACE_NAMES, type FurnaceGroup } from '../engine/completion/required-readings';
import { takeFlueGas } from '../engine/import/flue-gas';
import type { HeatingKey } from '../engine/state/heating-keys';
import { keepResults } from '../engine/state/live-readings';
import { isReturned } from '../engine/state/submitted-readings';
import type { TestKind } from '../engine/saved-tests/test-record';
import { STAGING, type ProjectRecord } from '../global-vars/records';

beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 0, 12) }));
afterEach(() => void vi.useRealTimers());

/** A phone at a furnace, in its project or without one. The app keeps what was typed each second. */
async function atFurnace(type?: string, store = new MemoryStore(), records?: ProjectRecord) {
  const bench = createBench({ store });
  const { bluetooth, caldrix, engine, fp, globals, simulation, stream } = bench;
  await bluetooth.loaded;
  const job = records ?? { siteKey: 'house', equipmentKey: 'unit', specialProjectType: type };
  // The second project shares the house but has its own unit, so switching to it and back changes
  // the furnace as well.
  Object.assign(globals.projects, { job, other: { siteKey: 'house', equipmentKey: 'other' } });
  Object.assign(globals.sites, { house: {} });
  Object.assign(globals.equipment, { unit: {}, other: {} });
  // Without a type the staging project is active. The job exists all the same, so a test can
  // activate it later on.
  globals.activeProject = type ? 'job' : STAGING;
  globals.mode = engine.mode = 'Gas Furnace';
  engine.setActiveDisplay();
  // The active project and the mode are set before this call, so what is restored meets the
  // project it belongs to.
  await engine.typedReadings.restoreAtStart();
  const pass = async (seconds: number) => {
    for (let i = 0; i < seconds; i++) {
      await vi.advanceTimersByTimeAsync(1000);
      engine.typedReadings.keep();
    }
  };
  await pass(1);
  // A key that was never set reads as null, the same as a cleared one, so expectations needn't
  // tell them apart.
  const read = (...keys: HeatingKey[]) => keys.map((key) => engine.data_heating[key] ?? null);
  return {
    ...bench,
    pass,
    read,
    job: globals.projects['job'],
    temperatures: () => read('temperature_supply', 'temperature_return', 'temperature_rise'),
    // One submission is these three calls in this order, and they run whether or not an analyzer
    // is connected. The group passed last limits what is being submitted; without it,
    // keepFurnaceReadings is called for no group in particular, as a test further down does.
    submit: (group: FurnaceGroup) => {
      engine.checkHeatingTargets();
      keepResults(engine, 'Caldrix');
      engine.keepFurnaceReadings(undefined, group);
    },
    // Calling it again while the probes are on just gives them other air. The 20 seconds leave
    // time for the new values to replace the old ones on the screen.
    probesRead: async (supplyAir: number, returnAir: number) => {
      Object.assign(simulation.system.fixed, { supplyAir, returnAir });
      simulation.power('Fieldpiece probes');
      stream('fp');
      await pass(20);
    },
    // The link is ended from the app's side, and the simulated probes keep their power. The two
    // seconds let the engine react to the loss and put back what was submitted.
    probesOff: async () => {
      fp.status = null;
      await bluetooth.disconnect({ type: 'Fieldpiece' });
      await pass(2);
    },
    startCombustion: async () => {
      simulation.power('Caldrix analyzer');
      // The promise is awaited only after the clock has moved. Awaited at once, it could hang,
      // because a timer inside it can't fire while the fake clock stands still.
      const connecting = bluetooth.connect({ id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' });
      await pass(20);
      await connecting;
      caldrix.startCombustionTest();
      await pass(6);
    },
    /** Out of the flue it measures the room until the link ends. */
    walkAway: async () => {
      // The values of room air are written straight into the readings, as the last ones before the
      // link ends: 20.9 for oxygen, no carbon dioxide and 68 degrees. The source of o2 is left as
      // it was, so these still count as the analyzer's.
      Object.assign(engine.data_heating, { o2: 20.9, co2: null, temperature_stack: 68 });
      engine.source_heating.co2 = null;
      simulation.power('Caldrix analyzer', false);
      await pass(2);
    },
    // The copy keeps the two phones from changing one project object. No instrument is connected
    // to the new phone, so whatever it shows comes from the records or the store.
    restart: () => atFurnace(type, store, structuredClone(globals.projects['job'])),
    /** Another project, and back. */
    comeBack: async () => {
      // Both sets of readings are emptied before each switch, so nothing on the screen can be
      // carried from one project to the other. The second after each switch lets `keep` run once
      // there.
      engine.resetDataHeating();
      engine.resetData();
      engine.activateProject('other');
      await pass(1);
      engine.resetDataHeating();
      engine.resetData();
      engine.activateProject('job');
      await pass(1);
    },
    save: (kind: TestKind = 'Gas Furnace Test') => {
      engine.takeSnapshotHeating('Gas Furnace Data', kind);
      // The newest test is the last in the list. If nothing was saved, the assertions don't help
      // and the test fails here with a TypeError.
      return globals.projectOf()!.tests!.at(-1)!.testInfo!['data'] as Record<string, unknown>;
    },
  };
}

it.each(['typed', 'sent'])(
  '%s temperatures that were submitted outlast the probes, however often those are switched on in the van',
  async (how) => {
    const phone = await atFurnace('Gas Furnace Test');
    const { engine, probesOff, probesRead, submit, temperatures } = phone;
    if (how === 'typed')
      Object.assign(engine.data_heating, { temperature_supply: 130, temperature_return: 70, temperature_rise: 60 });
    else await probesRead(130, 70);
    submit('temperature_measurements');
    // While the probes are on, their own 41, 41 and 0 are shown; once they are off, 130, 70 and 60
    // return. The second round submits another group in between, which must not replace the
    // temperatures with those of the van.
    for (let time = 0; time < 2; time++) {
      await probesRead(41, 41);
      expect(temperatures()).toEqual([41, 41, 0]);
      // Of another group nothing is taken from the air in the van.
      if (time) submit('ambient_measurements');
      await probesOff();
      expect(temperatures()).toEqual([130, 70, 60]);
      // They can be typed anew.
      expect(engine.source_heating.temperature_supply).toBeNull();
    }
    // The phone restarts while it still shows 41, so the new one proves that the van's air never
    // replaced the submitted values in the records.
    await probesRead(41, 41);
    const next = await phone.restart();
    expect(next.temperatures()).toEqual([130, 70, 60]);
    await next.comeBack();
    expect(next.save()).toMatchObject({ temperature_supply: 130, temperature_return: 70, temperature_rise: 60 });
    // The next test stands beside it.
    await next.probesRead(41, 41);
    // Saving has used up the submission, so this time the probes leave nothing behind.
    await next.probesOff();
    expect(next.temperatures()).toEqual([null, null, null]);
  },
);

it.each(['Gas Furnace Test', 'VUZO IEMF'])(
  '%s: temperatures that were submitted are saved, though the probes lie in the van and are still on',
  async (type) => {
    const { engine, probesRead, save, submit, temperatures } = await atFurnace(type);
    await probesRead(118, 66);
    submit('temperature_measurements');
    await probesRead(41, 41);
    engine.data.airflow = 1150;
    // 118 less 66 gives the rise of 52. The van's 41 and 41 would give 0, and that must not reach
    // the test.
    const saved = { temperature_supply: 118, temperature_return: 66, temperature_rise: 52 };
    expect(save()).toMatchObject(saved);
    await probesRead(41, 41);
    if (type === 'Gas Furnace Test') expect(save()).toMatchObject(saved);
    // The next furnace doesn't heat.
    await probesRead(69, 68);
    expect(temperatures()).toEqual([69, 68, 1]);
    // A real rise ends the hold of the submitted values: 130 and 70 are shown and saved, though
    // nobody submitted them.
    await probesRead(130, 70);
    expect(temperatures()).toEqual([130, 70, 60]);
    expect(save()).toMatchObject({ temperature_supply: 130, temperature_return: 70, temperature_rise: 60 });
  },
);

// The three values are oxygen, carbon dioxide and stack temperature. Without a submission the room
// air stays as the last thing measured; with one, the flue gas from before returns. The undefined
// type is a phone without a project.
it.each([
  ['Gas Furnace Test', 'nothing', [20.9, null, 68]],
  ['Gas Furnace Test', 'the flue gas', [6.8, 7.9, 347.4]],
  [undefined, 'nothing', [20.9, null, 68]],
])(
  '%s: when the analyzer is out of reach, after %s was submitted, its flue gas reads %j',
  async (type, submitted, left) => {
    const { engine, read, startCombustion, submit, walkAway } = await atFurnace(type);
    await startCombustion();
    if (submitted !== 'nothing') submit('combustion_measurements');
    await walkAway();
    expect(read('o2', 'co2', 'temperature_stack')).toEqual(left);
    expect(engine.source_heating.o2).toBe('Caldrix');
  },
);

it.each(['startCombustionTest', 'startManifoldPressureTest', 'startDifferentialTemperatureTest'] as const)(
  'no instrument changes what was submitted: %s, and probes beside it',
  async (start) => {
    const { caldrix, engine, globals, job, pass, probesOff, probesRead, simulation, startCombustion, submit } =
      await atFurnace('Gas Furnace Test');
    // These are entered by hand or clocked, not measured by the instruments here, so the
    // comparison below also covers groups that neither the analyzer nor the probes fill.
    const clocked = { gas_input: 100_000, gas_input_before: 100_000, pressure_manifold_before_captured: true };
    Object.assign(engine.data_heating, { pressure_manifold_before: 3.5, ...clocked });
    await startCombustion();
    await probesRead(130, 70);
    caldrix[start]();
    await pass(8);
    for (const group of FURNACE_NAMES) submit(group);
    // A copy is needed, because the record may be changed in place and would then be compared with
    // itself.
    const before = structuredClone(job.gas_furnace_system_test_in_data);
    // The spy still calls the real method. It is set after the submissions, so it counts just what
    // the instruments cause: not even an identical record may be stored again.
    const stored = vi.spyOn(globals, 'storeProjectStructure');
    await probesRead(99, 60);
    simulation.power('Caldrix analyzer', false);
    await pass(5);
    await probesOff();
    expect(job.gas_furnace_system_test_in_data).toEqual(before);
    expect(stored).not.toHaveBeenCalled();
  },
);

it('a submitted reading that is cleared while its probe is on does not come back', async () => {
  const { engine, pass, probesOff, probesRead, submit, temperatures } = await atFurnace('Gas Furnace Test');
  await probesRead(130, 70);
  engine.captureMeasurement('temperature_supply', true);
  submit('temperature_measurements');
  engine.clearMeasurement('temperature_supply', true);
  await pass(5);
  // The probe is still on and sends 130 again, so clearing shows no effect yet.
  expect(temperatures()).toEqual([130, 70, 60]);
  await probesOff();
  // The cleared supply stays empty and takes the rise with it, which can't be formed without it.
  // The submitted 70 of the return air remains.
  expect(temperatures()).toEqual([null, 70, null]);
});

it("an analyzer's flue gas that was submitted and then cleared gives way to that of the next flame", async () => {
  const { engine, job, pass, read, startCombustion, submit, walkAway } = await atFurnace('Gas Furnace Test');
  await startCombustion();
  submit('combustion_measurements');
  await walkAway();
  engine.clearAllCombustion();
  await pass(1);
  // Clearing reaches the submitted record too, not just the screen. Otherwise the first flame's
  // gas would return when the analyzer is next lost.
  expect(job.gas_furnace_system_test_in_data).toMatchObject({ o2: null, co2: null, temperature_stack: null });
  await startCombustion();
  await walkAway();
  // Nothing was submitted for the second flame, so the last values of the analyzer stay, as they
  // do without any submission.
  expect(read('o2', 'temperature_stack')).toEqual([20.9, 68]);
});

it('a submitted manifold pressure no longer counts as just measured, also after another group', async () => {
  const { caldrix, pass, restart, simulation, startCombustion, submit, ...phone } = await atFurnace('Gas Furnace Test');
  await startCombustion();
  caldrix.startManifoldPressureTest();
  await pass(8);
  submit('pressure_measurements');
  simulation.power('Caldrix analyzer', false);
  await pass(5);
  // Submitting the ambient group must not turn the pressure, which merely came back, into a fresh
  // measurement.
  submit('ambient_measurements');
  await pass(1);
  for (const { engine } of [phone, await restart()]) {
    // toBeCloseTo allows for less than 0.005 of difference, since the pressure is measured and not
    // typed.
    expect(engine.data_heating.pressure_manifold).toBeCloseTo(3.5);
    expect(isReturned(engine, 'pressure_manifold')).toBe(true);
  }
});

type Phone = Awaited<ReturnType<typeof atFurnace>>;

/**
 * The tables of it.each are evaluated while the tests are collected, so both names have to be
 * defined above the first table that uses them.
 */
const ORDINARY = 'Gas Furnace Test';
const PROGRAM = 'VUZO IEMF';

it.each<[then: string, go: (phone: Phone) => Phone | Promise<Phone>]>([
  ['the probes are packed', (phone) => phone],
  ['another group is submitted', (phone) => phone],
  ['the phone ends the app', (phone) => phone.restart()],
  ['another project comes between', (phone) => phone.comeBack().then(() => phone)],
])('after a saved test, when %s, only a program shows its temperatures again', async (then, go) => {
  // Each row runs four phones: both kinds of project, with the probes packed before the save or
  // still on during it.
  for (const type of [ORDINARY, PROGRAM])
    for (const packed of ['before', 'after']) {
      const first = await atFurnace(type);
      await first.probesRead(118, 66);
      first.submit('temperature_measurements');
      if (packed === 'before') await first.probesOff();
      expect(first.save('Test In')).toMatchObject({ temperature_supply: 118 });
      await first.pass(1);
      // The first row goes without this step. In the others, the ambient group is submitted after
      // the save, which must not bring the temperatures into the ordinary project's next test.
      if (then !== 'the probes are packed') {
        first.engine.openFurnaceTest('test_in');
        first.engine.data_heating.co_ambient = 3;
        first.submit('ambient_measurements');
      }
      const phone = await go(first);
      // Nobody submits 100 and 60, so they go with the probes and leave the view free for what the
      // saved test still provides.
      await phone.probesRead(100, 60);
      await phone.probesOff();
      phone.engine.openFurnaceTest('test_in');
      expect(phone.temperatures()).toEqual(type === PROGRAM ? [118, 66, 52] : [null, null, null]);
      // What was submitted since then is back in both.
      await phone.probesRead(110, 66);
      phone.submit('temperature_measurements');
      await phone.probesRead(41, 41);
      await phone.probesOff();
      expect(phone.save('Test In')).toMatchObject({ temperature_supply: 110, temperature_return: 66 });
    }
});

// In an ordinary project the save uses up the submitted 300, so the 24 that stood there last goes
// into the next test. A program holds on to its 300, and the lost analyzer brings it back.
it.each([
  [ORDINARY, 24],
  [PROGRAM, 300],
])('%s: an analyzer that is lost after a saved test leaves %i ppm for the next', async (type, left) => {
  const { engine, pass, save, startCombustion, submit, walkAway } = await atFurnace(type);
  await startCombustion();
  engine.data_heating.co = 300;
  submit('combustion_measurements');
  expect(save('Test In')).toMatchObject({ co: 300 });
  await pass(5);
  engine.openFurnaceTest('test_in');
  engine.data_heating.co = 24;
  await walkAway();
  expect(save('Test In')).toMatchObject({ co: left });
});

it('what was submitted for a stage stays when the furnace changes its stage before the screen does', async () => {
  const { engine, pass, probesOff, probesRead, read, submit } = await atFurnace(ORDINARY);
  const air = () => read('temperature_supply', 'temperature_rise', 'temperature_supply_low_fire', 'temperature_return');
  const turn = async () => {
    engine.changeActiveStageOrCell();
    await pass(5);
  };
  await probesRead(118, 66);
  submit('temperature_measurements');
  await probesRead(100, 66);
  await turn();
  // The furnace was already at low fire, sending 100, while the screen still showed the first
  // stage. After the turn the 100 belongs to low fire, and the first stage has its submitted 118
  // back, with 118 less 66 as the rise.
  expect(air()).toEqual([118, 52, 100, 66]);
  submit('temperature_measurements');
  await probesRead(119, 67);
  await turn();
  // The same the other way round: 119 and 67 arrived while low fire was on the screen, whose
  // submitted 100 stays. The rise is 119 less 67.
  expect(air()).toEqual([119, 52, 100, 67]);
  // A captured one is newer than what was submitted.
  engine.captureMeasurement('temperature_supply', true);
  await turn();
  await probesOff();
  // The captured 119 outlasts the probes, while the return air falls back to the submitted 66. The
  // rise is formed anew from the two, as 53.
  expect(air()).toEqual([119, 53, 100, 66]);
});

it.each<[string, type: string, note: (phone: Phone) => void]>([
  [
    'a test was saved and opened again',
    PROGRAM,
    ({ engine, save }) => {
      save('Test In');
      engine.openFurnaceTest('test_in');
    },
  ],
  ['the manifold pressure was captured', ORDINARY, ({ engine }) => engine.keepFurnaceReadings()],
])(
  'what is measured anew at both stages counts, though nothing was submitted, and %s before',
  async (_, type, note) => {
    const phone = await atFurnace(type);
    const measure = async (lowFire: number, highFire: number) => {
      for (const supplyAir of [lowFire, highFire]) {
        // The turn comes before the reading. A fresh phone is at its first stage, so the first
        // turn leads to low fire and the second one back.
        phone.engine.changeActiveStageOrCell();
        await phone.probesRead(supplyAir, 66);
      }
    };
    await measure(100, 118);
    note(phone);
    await measure(104, 125);
    // Without a submission, the second round's 104 and 125 have to replace 100 and 118, even at
    // the stage that isn't on the screen.
    expect(phone.save()).toMatchObject({ temperature_supply_low_fire: 104, temperature_supply: 125 });
  },
);

it('a saved test goes on with what was read at the other stage, while the probes are at this one', async () => {
  const { engine, pass, probesRead, read, save } = await atFurnace(ORDINARY);
  await probesRead(118, 66);
  engine.changeActiveStageOrCell();
  await probesRead(100, 66);
  save('Test In');
  await pass(2);
  engine.openFurnaceTest('test_in');
  // The test was saved at low fire. The 118 of the first stage was never submitted and is still
  // there, because no probe has measured that stage since.
  expect(read('temperature_supply', 'temperature_rise', 'temperature_supply_low_fire')).toEqual([118, 52, 100]);
});

it('submitting the pressures without an analyzer confirms that of the gas valve, also after a restart', async () => {
  const phone = await atFurnace(ORDINARY);
  await phone.startCombustion();
  phone.caldrix.startManifoldPressureTest();
  await phone.pass(8);
  phone.submit('pressure_measurements');
  phone.simulation.power('Caldrix analyzer', false);
  await phone.pass(5);
  phone.save('Test In');
  // After the link ended and the test was saved, the pressure stands as a returned one. Submitting
  // its own group is what makes it count again, unlike submitting the ambient group.
  expect(isReturned(phone.engine, 'pressure_manifold')).toBe(true);
  phone.submit('pressure_measurements');
  await phone.pass(1);
  for (const { engine } of [phone, await phone.restart()]) {
    expect(engine.data_heating.pressure_manifold).toBeCloseTo(3.5);
    expect(isReturned(engine, 'pressure_manifold')).toBe(false);
  }
});

it.each<[string, (phone: Phone) => void]>([
  [
    'Another unit',
    ({ engine, job }) => {
      // What was submitted stays with the previous unit.
      delete job.gas_furnace_system_test_in_data;
      engine.beginUnit();
    },
  ],
  [
    'A project whose readings were reset',
    ({ engine, globals }) => {
      globals.toolboxData = 'reset';
      engine.functionForDidEnter();
    },
  ],
])('%s gets nothing that was submitted before, though the probes are still on', async (_, begin) => {
  const phone = await atFurnace(ORDINARY);
  await phone.probesRead(118, 66);
  for (const group of FURNACE_NAMES) phone.submit(group);
  begin(phone);
  await phone.pass(2);
  // With the old furnace's probes still connected, submitting one group must not revive the others
  // that were submitted before the new start.
  phone.submit('ambient_measurements');
  await phone.probesOff();
  expect(phone.temperatures()).toEqual([null, null, null]);
});

it.each<[next: string, type: string, turn: (phone: Phone) => unknown]>([
  ['Another unit', 'Gas Furnace Test', ({ engine }) => engine.beginUnit()],
  ['The next visit', 'Gas Furnace Test', ({ pass }) => vi.setSystemTime(Date.now() + 5 * 3_600_000) && pass(1)],
  [
    'The next visit to a tested furnace',
    'Gas Furnace Test',
    ({ pass, save }) => save() && vi.setSystemTime(Date.now() + 5 * 3_600_000) && pass(1),
  ],
  ["A program's second test", 'VUZO IEMF', ({ engine }) => engine.turnToTest('test_out')],
  ['Another project', 'VUZO IEMF', ({ engine }) => (engine.resetDataHeating(), engine.activateProject('other'))],
])('%s begins without what was submitted, though the probes are still on', async (_, type, turn) => {
  const phone = await atFurnace(type);
  await phone.probesRead(130, 70);
  phone.submit('temperature_measurements');
  await turn(phone);
  await phone.probesRead(41, 41);
  await phone.probesOff();
  expect(phone.temperatures()).toEqual([null, null, null]);
  if (type !== 'VUZO IEMF') return;
  // Both rows of the program have left the test in which the temperatures were submitted, one for
  // the second test and one for another project. Going back must show them again, as they were set
  // aside and not lost.
  if (phone.globals.activeProject === 'job') phone.engine.turnToTest('test_in');
  else phone.engine.activateProject('job');
  phone.engine.checkHeatingTargets();
  expect(phone.temperatures()).toEqual([130, 70, 60]);
});

it('without a project, what a saved test holds is not left for the next customer', async () => {
  const { engine, pass, probesOff, probesRead, read, save, startCombustion, walkAway } = await atFurnace();
  const gauges = () =>
    read('o2', 'temperature_stack', 'temperature_supply', 'temperature_rise', 'temperature_supply_low_fire');
  // The analyzer is on until the technician has looked at both stages, and drives away.
  await startCombustion();
  engine.changeActiveStageOrCell();
  await pass(5);
  expect(save()).toMatchObject({ o2: 6.8, o2_low_fire: 6.8 });
  engine.changeActiveStageOrCell();
  await pass(5);
  await walkAway();
  // The first stage is on the screen again, and the saved test held both stages, so the analyzer's
  // last room air must not stay either.
  expect(gauges()).toEqual([null, null, null, null, null]);
  // At the next one it is lost before the test is saved, and so are the probes.
  await startCombustion();
  await probesRead(130, 70);
  engine.changeActiveStageOrCell();
  await pass(5);
  await walkAway();
  await probesOff();
  // Nothing has been saved yet, so these are kept. The probes were lost at low fire and take along
  // what they showed there, while the 130 and 60 of the first stage remain.
  expect(gauges()).toEqual([20.9, 68, 130, 60, null]);
  expect(save()).toMatchObject({ temperature_supply: 130 });
  expect(gauges()).toEqual([null, null, null, null, null]);
});

it('the temperatures that all cells share go with the probes, whichever cell has been looked at since', async () => {
  const { engine, globals, probesOff, probesRead, temperatures } = await atFurnace('Gas Furnace Test');
  Object.assign(globals.equipment['unit'], { heat_type: '70+ Boiler', num_of_cells: '2' });
  await probesRead(130, 70);
  engine.changeActiveStageOrCell();
  expect(engine.active_heating_stage_or_cell).toBe('_cell_2');
  // Unlike the stages, the cells have no supply temperature of their own: the same keys are shown
  // at the second cell, so losing the probes there must empty them.
  expect(temperatures()).toEqual([130, 70, 60]);
  await probesOff();
  expect(temperatures()).toEqual([null, null, null]);
});

it('a project that begins after a saved test, with the same instruments, keeps what they leave behind', async () => {
  const { engine, globals, pass, probesOff, probesRead, read, save, startCombustion, walkAway } = await atFurnace();
  await startCombustion();
  await probesRead(130, 70);
  save();
  // The type is set before the project is activated, while analyzer and probes stay connected from
  // the staging project.
  globals.projects['job'].specialProjectType = 'Gas Furnace Test';
  engine.activateProject('job');
  await probesRead(122, 70);
  engine.changeActiveStageOrCell();
  await pass(5);
  await walkAway();
  await probesOff();
  // The save belonged to the staging project. Its clearing must not follow the instruments into
  // the new one, where 122 and the last oxygen value were measured later.
  expect(read('temperature_supply', 'o2')).toEqual([122, 20.9]);
});

it('the rise follows a temperature that is captured anew once both were submitted, also after a restart', async () => {
  const phone = await atFurnace('Gas Furnace Test');
  await phone.probesRead(130, 70);
  phone.submit('temperature_measurements');
  await phone.probesRead(133, 71);
  phone.engine.captureMeasurement('temperature_supply', true);
  await phone.probesOff();
  // The captured 133 is kept, but 71 wasn't captured or submitted, so the return air goes back to
  // 70. The rise follows as 133 less 70.
  expect(phone.temperatures()).toEqual([133, 70, 63]);
  expect((await phone.restart()).temperatures()).toEqual([133, 70, 63]);
});

it('without a project, flue gas that an analyzer has left goes with its saved test, also after a restart', async () => {
  const phone = await atFurnace();
  await phone.startCombustion();
  await phone.walkAway();
  const next = await phone.restart();
  // No submission was made, and the job isn't the active project here, so the values have come
  // through the shared store.
  expect(next.read('o2', 'temperature_stack')).toEqual([20.9, 68]);
  expect(next.save()).toMatchObject({ o2: 20.9 });
  expect(next.read('o2', 'temperature_stack')).toEqual([null, null]);
});

it.each([ORDINARY, PROGRAM])(
  '%s goes on at the stage at which its furnace was left, with the probes still on',
  async (type) => {
    const phone = await atFurnace(type);
    phone.globals.equipment['unit'].multi_stage_heat_system = true;
    await phone.probesRead(118, 66);
    phone.submit('temperature_measurements');
    phone.engine.changeActiveStageOrCell();
    await phone.probesRead(100, 66);
    phone.submit('temperature_measurements');
    await phone.comeBack();
    await phone.pass(20);
    expect(phone.engine.active_heating_stage_or_cell).toBe('_low_fire');
    // Both stages were submitted under their own keys, so the van or the other stage can't mix
    // them up after the switch.
    expect(phone.save()).toMatchObject({ temperature_supply: 118, temperature_supply_low_fire: 100 });
    // The next morning the furnace is off.
    vi.setSystemTime(Date.now() + 15 * 3_600_000);
    await phone.comeBack();
    // After 15 hours the stage is forgotten, and the project opens at the first one.
    expect(phone.engine.active_heating_stage_or_cell).toBe('');
  },
);

it.each<[string, (phone: Phone) => Phone | Promise<Phone>]>([
  ['a restart', (phone) => phone.restart()],
  ['another project', (phone) => phone.comeBack().then(() => phone)],
])('readings that were measured anew, but not submitted, keep the saved ones away after %s', async (_, go) => {
  const first = await atFurnace(ORDINARY);
  await first.probesRead(118, 66);
  first.engine.data_heating.co_ambient = 3;
  first.save('Test In');
  await first.probesRead(100, 60);
  await first.probesOff();
  const phone = await go(first);
  phone.engine.openFurnaceTest('test_in');
  // The unsubmitted 100 is gone with the probes, yet the older 118 must not take its place. The
  // ambient value was not measured again, so it still comes from the saved test.
  expect(phone.read('temperature_supply', 'co_ambient')).toEqual([null, 3]);
});

const nextDay = async ({ pass }: Phone) => {
  vi.setSystemTime(Date.now() + 15 * 3_600_000);
  await pass(1);
};

it('the next day nothing of a saved test is captured or submitted, and a typed pressure is the first', async () => {
  const phone = await atFurnace(ORDINARY);
  const { engine, probesRead, save, submit } = phone;
  Object.assign(engine.data_heating, { pressure_manifold_before: 3.5, pressure_manifold_before_captured: true });
  await probesRead(130, 70);
  engine.captureMeasurement('temperature_supply', true);
  submit('combustion_measurements');
  expect(save()).toMatchObject({ combustion_measurements_submitted: true });
  await nextDay(phone);
  // The probes are still on.
  await probesRead(118, 66);
  expect(phone.temperatures()).toEqual([118, 66, 52]);
  const { combustion_measurements_submitted, pressure_manifold_before_captured: isCaptured } = engine.data_heating;
  // Undefined, null and false are equally good here; what matters is that neither mark has
  // outlived the night.
  expect([combustion_measurements_submitted, isCaptured].filter(Boolean)).toEqual([]);
});

it("the next day no reading of a unit's furnace is left, though its cooling test was open at the end", async () => {
  const phone = await atFurnace('Brandvik - Gas Package Unit');
  const { engine, globals, pass, read, save, simulation, startCombustion, submit } = phone;
  engine.turnToTest('heating');
  await startCombustion();
  submit('ambient_measurements');
  save('Test In');
  await pass(5);
  engine.turnToTest('cooling');
  globals.mode = engine.mode = 'efficiency';
  // The analyzer is lost while the cooling test is open, so its furnace readings have to be
  // dropped although they aren't on the screen.
  simulation.power('Caldrix analyzer', false);
  await nextDay(phone);
  engine.turnToTest('heating');
  globals.mode = engine.mode = 'Gas Furnace';
  await pass(1);
  expect(read('o2', 'temperature_stack')).toEqual([null, null]);
});

it('a group that was submitted without a reading, and then with one, is no empty one after a restart', async () => {
  const phone = await atFurnace(ORDINARY);
  phone.submit('ambient_measurements');
  phone.engine.data_heating.co_ambient = 3;
  phone.submit('ambient_measurements');
  const { engine } = await phone.restart();
  expect(engine.data_heating).toMatchObject({ co_ambient: 3 });
  // The first submission marked the group as one without readings. The second has to take that
  // mark back, or the restarted phone would treat the 3 as absent.
  expect(engine.data_heating.ambient_measurements_submitted).toBeFalsy();
});

it('an imported test of the flue gas counts, whatever an analyzer measures in the van', async () => {
  const phone = await atFurnace(ORDINARY);
  phone.submit('ambient_measurements');
  takeFlueGas(phone.engine, [{ description: 'O2', value: '5.5' }]);
  await phone.startCombustion();
  await phone.walkAway();
  // The text '5.5' has become a number, and it returns in place of the 20.9 that the analyzer
  // showed last.
  expect(phone.read('o2')).toEqual([5.5]);
});

it('a captured reading that was measured anew, but not submitted, does not come back', async () => {
  const phone = await atFurnace(ORDINARY);
  const { engine, probesOff, probesRead, save, temperatures } = phone;
  await probesRead(130, 70);
  engine.captureMeasurement('temperature_rise', true);
  save('Test In');
  await probesRead(41, 41);
  await probesOff();
  await phone.comeBack();
  engine.openFurnaceTest('test_in');
  expect(temperatures()).toEqual([null, null, null]);
  // The mark has to go along with the value, or an empty rise would count as captured.
  expect(engine.data_heating.temperature_rise_captured).toBeFalsy();
});

it.each([ORDINARY, PROGRAM])(
  '%s: what was read at the other stage, before this one was submitted, outlasts the probes, also in the next test',
  async (type) => {
    const { engine, pass, probesOff, probesRead, read, save, submit } = await atFurnace(type);
    const turn = async (...air: [number, number]) => {
      engine.changeActiveStageOrCell();
      await probesRead(...air);
    };
    // Two turns a round lead back to the first stage, so the second round starts where the first
    // did, now with 121. Submitting at low fire also secures what the first stage had shown just
    // before.
    for (const supplyAir of [118, 121]) {
      await probesRead(supplyAir, 66);
      await turn(100, 66);
      submit('temperature_measurements');
      await turn(41, 41);
      await probesOff();
      expect(read('temperature_supply', 'temperature_supply_low_fire')).toEqual([supplyAir, 100]);
      save();
      await pass(2);
    }
  },
);

it("a program's furnace is at its first stage while the measuring screen is in a mode that shows none", async () => {
  const { comeBack, engine, globals, pass } = await atFurnace(PROGRAM);
  globals.equipment['unit'].multi_stage_heat_system = true;
  engine.changeActiveStageOrCell();
  await pass(2);
  engine.startOver();
  globals.mode = engine.mode = 'efficiency';
  await comeBack();
  // The stage that was left is kept in mind but not applied in this mode; taking the furnace's
  // readings in its own mode brings low fire back.
  expect(engine.active_heating_stage_or_cell).toBe('');
  globals.mode = engine.mode = 'Gas Furnace';
  engine.takeFurnaceReadings();
  expect(engine.active_heating_stage_or_cell).toBe('_low_fire');
});

/*
 * Exercises what happens to readings when the app is ended and started again, when the technician
 * turns to another test, project, stage or circuit, when hours pass, and when a demo runs. Most
 * tests build an engine on a shared memory store, write values straight into its state and call
 * `typedReadings.keep()` to store them. They then move a clock by hand and build a second engine
 * on the same store. Its `restoreAtStart()` has to be awaited before its gauges are compared.
 * Whatever else outlives the restart, such as a job or an equipment record, is passed along by the
 * test itself.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { STAGING, type EquipmentRecord, type ProjectRecord, type TestMode } from '../../global-vars/records';
import { createEngine } from '../create-engine';
import { DEMO_SETS, type DemoName } from '../demo/demo-data';
import { gasFurnaceDemoData, loadDemoSet } from '../demo/demo-sets';
import { kickOffDemo } from '../demo/playback';
import { takeHoodReading } from '../pass/airflow-hood';
import { noteMode } from '../pass/test-mode';
import type { RAVAzedavo } from '../ravazedavo';
import { keepCharge } from '../state/charge-progress';
import type { Grill } from '../state/families';
import { turnToStage } from '../state/heating-stage';
import { isFree, takeResult } from '../state/live-readings';
import { engineInProject } from '../fixtures/records.fixture';
import { hasUnsavedReadings } from './gather-held';

/**
 * In milliseconds, like the clock. Multiples and fractions both work: `HOUR / 20` further down is
 * three minutes.
 */
const HOUR = 60 * 60_000;

/**
 * Engines get a function that reads this variable, not its value, so adding to it also ages the
 * readings of an engine that is already running.
 */
let now: number;
/**
 * Two engines that are built within one test share this store, and that is what makes the second
 * one a restart of the first.
 */
let store: MemoryStore;

/** Starts the app with a project, and waits until the stored readings are back. */
async function start(project: ProjectRecord = {}, key = 'job') {
  // The project has to be filed and active before the restore runs, since stored readings belong
  // to one project. A different `key` therefore makes it a different project, even if the record
  // looks the same.
  const all = engineInProject(project, { store, clock: { now: () => now } });
  const { engine, globals } = all;
  globals.projects[key] = all.job;
  globals.activeProject = key;
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();
  return all;
}

// The hours in the tests count from a fixed moment, and a new store keeps one test's readings out
// of the next.
beforeEach(() => {
  now = Date.UTC(2026, 2, 7);
  store = new MemoryStore();
});

/**
 * Prepares one reading of each kind, then drops the engine, so that the store is all that remains.
 * What tells the kinds apart: a typed reading has no entry in `source`; a captured one has a label
 * there and a `_captured` time; a live one has an entry in `senders` as well.
 */
async function typeAndEnd(project?: ProjectRecord) {
  const { engine } = await start(project);
  // The zero is deliberate: a liquid line at 0 is a typed reading and must come back like 118, so
  // a check for truthiness in the storing code would fail here. `power_condenser` is worked out
  // from other values and must not come back as if it had been typed.
  Object.assign(engine.data, { pressure_evaporator: 118, temperature_liquid_line: 0, power_condenser: 2100 });
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, temperature_suction_line_condenser: 51 });
  Object.assign(engine.data, { temperature_suction_line_condenser_captured: now });
  Object.assign(engine.source, { temperature_entering_dry_bulb: 'Testo', temperature_suction_line_condenser: 'Testo' });
  // This entry makes the dry bulb live. The suction line has the same label in `source` but no
  // sender, and so counts as captured.
  engine.senders.cooling.set('temperature_entering_dry_bulb', { label: 'Testo', slot: null });
  Object.assign(engine.data_heating, { draft: -0.02, gas_leak_test_completed: true, o2: 6.1, co: 12 });
  // The analyzer no longer sends O2, but still sends CO.
  Object.assign(engine.source_heating, { o2: 'Caldrix', co: 'Caldrix' });
  engine.senders.heating.set('co', { label: 'Caldrix', slot: null });
  engine.typedReadings.keep();
}

describe('after the phone has ended the app', () => {
  it('typed and captured readings come back; live ones and those worked out from others are gone', async () => {
    await typeAndEnd();
    // Three hours are still the same visit. The test with five hours, further down, expects the
    // same readings to be gone.
    now += 3 * HOUR;
    const { engine } = await start();
    expect(engine.data).toMatchObject({ pressure_evaporator: 118, temperature_liquid_line: 0 });
    expect(engine.source.pressure_evaporator).toBeUndefined();
    expect(engine.data.temperature_suction_line_condenser_captured).toBeTruthy();
    // Compares the whole object: the captured reading keeps its label, while the label of the live
    // dry bulb must not return without its reading.
    expect(engine.source).toEqual({ temperature_suction_line_condenser: 'Testo' });
    expect([engine.data.temperature_entering_dry_bulb, engine.data.power_condenser ?? null]).toEqual([undefined, null]);
    expect(engine.data_heating).toMatchObject({ draft: -0.02, gas_leak_test_completed: true, o2: 6.1 });
    // O2 and CO carried the same label before the restart. The difference is that CO still had a
    // sender, so its value goes and O2 stays.
    expect([engine.source_heating.o2, engine.data_heating.co ?? null]).toEqual(['Caldrix', null]);
  });

  it("a hood's reading comes back, and the next one counts as taken at the same air pressure", async () => {
    const hood = { airflow: 500, temperature: 70, humidity: 50 };
    const { engine } = await start();
    // The hood's airflow is converted with this pressure. The restarted engine isn't told it
    // again, so the pressure has to come back together with the grills.
    engine.data.pressure_atmospheric = 12.1;
    takeHoodReading(engine, hood);
    engine.grills.push({ airflow: null, grillToFill: false });
    const [{ airflow }] = engine.grills as [Grill];
    engine.typedReadings.keep();
    const { engine: restarted } = await start();
    // The hood's next document may be what opens the app.
    takeHoodReading(restarted, hood);
    restarted.runCalculations();
    expect(restarted.grills.map((grill) => grill.airflow)).toEqual([airflow, airflow]);
    // The total is the sum over both grills, which shows that the restored grill still counts in
    // calculations.
    expect(restarted.data.airflow).toBe(2 * Number(airflow));
  });

  it("a furnace's reading for the first test stays apart from those that were submitted for the second", async () => {
    const project: ProjectRecord = { specialProjectType: 'VUZO IEMF', gas_furnace_system_test_in_completed: true };
    const { engine, job } = await start(project);
    // O2 is submitted for the second test and so goes into the job's record, while the draft is
    // merely typed for the first. The restart gets both: the record through `job`, the draft
    // through the store.
    engine.turnToTest('test_out');
    engine.data_heating.o2 = 5;
    engine.keepFurnaceReadings('test_out', 'combustion_measurements');
    engine.turnToTest('test_in');
    engine.data_heating.draft = -0.02;
    engine.typedReadings.keep();
    const { engine: restarted } = await start(job);
    // A function, because the same two gauges are read before and after the turn to the other
    // test. Null and undefined both count as empty.
    const readings = () => [restarted.data_heating.draft ?? null, restarted.data_heating.o2 ?? null];
    expect(readings()).toEqual([-0.02, null]);
    restarted.turnToTest('test_out');
    expect(readings()).toEqual([null, 5]);
  });

  it("what a probe has read of a contractor's furnace stays, once it was submitted", async () => {
    const { engine, globals, job } = await start({ specialProjectType: 'Brandvik - Gas Package Unit' });
    engine.turnToTest('cooling');
    globals.mode = engine.mode = 'Gas Furnace';
    Object.assign(engine.data_heating, { temperature_supply: 130, draft: -0.02 });
    engine.source_heating.temperature_supply = 'Testo';
    // With a sender, the supply temperature is live and would normally be lost in a restart, as in
    // the first test. Having been submitted is what keeps it.
    engine.senders.heating.set('temperature_supply', { label: 'Testo', slot: null });
    engine.keepFurnaceReadings(undefined, 'temperature_measurements');
    engine.typedReadings.keep();
    // The clone shares no objects with the first engine, like a record that has been read back
    // from storage, so a value can't survive merely because both engines hold the same object.
    const restarted = engineInProject(structuredClone(job), { store, clock: { now: () => now } });
    restarted.globals.mode = restarted.engine.mode = 'Gas Furnace';
    // Runs before the restore, so submitted values may be on the gauges already when the stored
    // ones arrive. `restoreReadings` doesn't take a gauge for newer if it still equals what was
    // submitted, even if it has a source.
    restarted.engine.takeFurnaceReadings();
    await restarted.engine.typedReadings.restoreAtStart();
    expect(restarted.engine.data_heating).toMatchObject({ temperature_supply: 130, draft: -0.02 });
  });

  it('a saved test clears what an instrument left at the other stage, but no typed reading', async () => {
    const { engine } = await start({}, STAGING);
    const [sent, typed] = ['temperature_supply', 'temperature_return'] as const;
    Object.assign(engine.data_heating, { [sent]: 130, [typed]: 70 });
    Object.assign(engine.source_heating, { [sent]: 'Testo' });
    // Both gauges have a sender, but only the supply temperature has a label in `source`. The
    // return temperature is therefore typed, although a probe could send it.
    for (const key of [sent, typed]) engine.senders.heating.set(key, { label: 'Testo', slot: null });
    // After this turn the two values belong to the stage that is no longer shown. That is why 130
    // is stored and comes back, although a live reading of the shown stage would not.
    turnToStage(engine, '_low_fire');
    engine.typedReadings.keep();
    const { engine: restarted } = await start({}, STAGING);
    const readings = () => [restarted.data_heating[sent] ?? null, restarted.data_heating[typed]];
    expect(readings()).toEqual([130, 70]);
    // The saved test now holds both values. It clears the 130 that the instrument left, so that it
    // isn't taken for a new reading later, but it must not take away what the technician typed.
    restarted.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test');
    expect(readings()).toEqual([null, 70]);
  });

  // Each row names the test that waits and then the one in hand. The first pair differs in the
  // kind of equipment, the second in being before or after the work.
  it.each([
    ['Brandvik - Package Heat Pump', 'cooling', 'heating'],
    ['RAZ', 'test_out', 'test_in'],
  ] as const)('a reading waits for its test in a project of %s', async (specialProjectType, other, inHand) => {
    const project = { specialProjectType, ac_system_test_in_completed: true, tests: [{}] };
    // Returns `engine.data` as it is after the turn, so that callers read and write the gauges of
    // the test they have just turned to.
    const turnTo = ({ engine, globals }: Awaited<ReturnType<typeof start>>, test: typeof other | typeof inHand) => {
      engine.turnToTest(test);
      globals.mode = test === 'heating' ? 'Heat Pump' : 'efficiency';
      if (test === 'test_out') engine.enterTestHalf('ac_system_test_out', 'outdoor');
      return engine.data;
    };
    const first = await start(project);
    // The same key gets 95 for one test and 88 for the other, so a mix-up between the tests shows
    // at once.
    turnTo(first, other).temperature_liquid_line = 95;
    turnTo(first, inHand).temperature_liquid_line = 88;
    first.engine.typedReadings.keep();

    const next = await start(project);
    next.globals.mode = first.globals.mode;
    // Checked before any turn: the restore itself has to put the readings of the test in hand on
    // the gauges. The 95 meanwhile waits in the map that `putAside` fills.
    expect(next.engine.data.temperature_liquid_line).toBe(88);
    expect(turnTo(next, other).temperature_liquid_line).toBe(95);
    expect(turnTo(next, inHand).temperature_liquid_line).toBe(88);
  });

  it.each([
    ['nothing', []],
    ['a restart', ['restart']],
    ['a look at the other test', ['test_out']],
    ['both', ['test_out', 'restart']],
    ['both, the other way round', ['restart', 'test_out']],
  ] as const)("a program's saved test gets no readings of the quick tests: %s in between", async (_, between) => {
    // A restart replaces the engine, the globals and the job together. Keeping an old one of the
    // three would mix two runs of the app.
    let { engine, globals, job } = await start({ specialProjectType: 'RAZ' });
    engine.turnToTest('test_in');
    engine.enterTestHalf('test_in', 'outdoor');
    engine.data.pressure_evaporator = 118;
    engine.startSnapshot('test in');
    globals.setDefaultProject();
    engine.activateProject(STAGING);
    engine.beginReadings();
    // 66 competes with the saved 118, while 90 is for a gauge that the saved test has left empty.
    // The two catch different mistakes: overwriting a saved value, and filling a gap with another
    // customer's reading.
    Object.assign(engine.data, { pressure_evaporator: 66, temperature_liquid_line: 90 });
    engine.activateProject('job');
    for (const way of between) {
      if (way !== 'restart') engine.turnToTest(way);
      // Comes after a turn but before a restart, so the new engine finds what the look at the
      // other test has left. In the row "both", the app turns to `test_out`, stores, stores again
      // and then starts anew with the same job.
      engine.typedReadings.keep();
      if (way === 'restart') ({ engine, globals, job } = await start(job));
    }
    engine.turnToTest('test_in');
    engine.enterTestHalf('test_in', 'outdoor');
    expect([engine.data.pressure_evaporator, engine.data.temperature_liquid_line ?? null]).toEqual([118, null]);
  });

  it("a program's saved furnace test gets no readings of the quick tests", async () => {
    const { engine, globals } = await start({ specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' });
    engine.turnToTest('test_in');
    Object.assign(engine.data_heating, { o2: 5, co: 12 });
    engine.takeSnapshotHeating('Gas Furnace Data', 'Test In');
    globals.setDefaultProject();
    engine.activateProject(STAGING);
    engine.beginReadings();
    // The quick tests write another O2 and a draft, but no CO. The saved test must show its own 5
    // and 12 again, and an empty draft.
    Object.assign(engine.data_heating, { o2: 9, draft: -0.02 });
    engine.activateProject('job');
    engine.turnToTest('test_in');
    engine.openFurnaceTest('test_in');
    const { co, draft = null, o2 } = engine.data_heating;
    expect({ co, draft, o2 }).toEqual({ co: 12, draft: null, o2: 5 });
  });

  it('a reading stays with the test before the work, even if that test was complete and is repeated', async () => {
    // On the first call the test is marked complete after the restore. The second call gets the
    // same job with the mark already on it, so this time the restore itself meets a completed test
    // and must not take 91 for a reading of the one after the work.
    const again = async (job: ProjectRecord) => {
      const all = await start(job);
      all.job.ac_system_test_in_completed = true;
      all.engine.turnToTest('test_in');
      return all;
    };
    const { engine, job } = await again({ specialProjectType: 'RAZ' });
    engine.data.temperature_liquid_line = 91;
    engine.typedReadings.keep();
    expect((await again(job)).engine.data.temperature_liquid_line).toBe(91);
  });

  it('an imported reading comes back, and gives way to a probe that sends', async () => {
    const { engine } = await start();
    // Gives the gauge a value and a label but no sender. After a restart the label is still shown,
    // and yet the gauge counts as free, so a probe that really sends may replace the 88.
    takeResult(engine, 'cooling', 'pressure_evaporator', 'Testo', 88);
    engine.typedReadings.keep();
    const { engine: next } = await start();
    expect([next.data.pressure_evaporator, next.source.pressure_evaporator]).toEqual([88, 'Testo']);
    expect(isFree(next, 'cooling', 'pressure_evaporator')).toBe(true);
  });

  it("a clocked gas meter's time and manifold pressure come back, so that they can still be corrected", async () => {
    const { engine } = await start();
    // A clocked result is spread over three places: gauges, heating targets and a field of the
    // engine itself. `restoreReadings` therefore hands `clocked` on separately, and the test looks
    // at the places that are not gauges.
    Object.assign(engine.data_heating, { gas_input: 76_207, gas_input_before: 76_207 });
    engine.targets_heating.pressure_manifold = engine.targets_heating.pressure_manifold_after = 3.29;
    engine.gas_clock_time = 49_600;
    engine.typedReadings.keep();
    const { engine: next } = await start();
    expect(next.targets_heating).toMatchObject({ pressure_manifold: 3.29, pressure_manifold_after: 3.29 });
    expect(next.gas_clock_time).toBe(49_600);
  });

  // Each row changes one condition: another project at the same moment, or the same project after
  // five hours.
  it.each([
    ['another project', 0, 'other'],
    ['the next visit', 5, 'job'],
  ])('typed readings do not come back for %s', async (_, hours, key) => {
    await typeAndEnd();
    now += hours * HOUR;
    const { engine } = await start({}, key);
    expect(engine.data.pressure_evaporator ?? null).toBeNull();
  });

  it('readings of the quick tests are as old as the last entry, whatever the app changes by itself later', async () => {
    const { engine } = await start({}, STAGING);
    engine.circuit_number = 2;
    engine.data.pressure_evaporator = 118;
    engine.typedReadings.keep();
    now += 5 * HOUR;
    // By now the app has turned to the first circuit, for the next customer.
    engine.typedReadings.keep();
    expect((await start({}, STAGING)).engine.data.pressure_evaporator ?? null).toBeNull();
  });

  it("a project's readings come back, even if the quick tests were left hours before", async () => {
    const { engine: inQuickTests } = await start({}, STAGING);
    inQuickTests.data.pressure_evaporator = 118;
    inQuickTests.typedReadings.keep();
    now += 5 * HOUR;
    // The store still holds the five-hour-old quick tests at this point. Their age must not be
    // applied to the 121 that is typed now.
    const { engine } = await start();
    engine.data.pressure_evaporator = 121;
    engine.typedReadings.keep();
    expect((await start()).engine.data.pressure_evaporator).toBe(121);
  });

  // Starts the app in the quick tests. `system` is the equipment record as storage would return
  // it; the restore decides whether it is still the customer's or gives way to a default one.
  const quickTests = async (system?: EquipmentRecord) => {
    const all = engineInProject({}, { store, clock: { now: () => now } });
    all.globals.activeProject = STAGING;
    all.globals.setDefaultProject();
    all.engine.setActiveDisplay();
    await all.engine.typedReadings.restoreAtStart({ system });
    return all;
  };

  it("a typed reading brings back the quick tests' chosen system; without any, they begin with a default one", async () => {
    const { engine, globals } = await quickTests();
    // `Object.assign` returns the record that the globals hold, not a copy, so `chosen` stays the
    // system in use. A chosen size is a string, while the default is the number 1, and the
    // expectations tell the two apart.
    const chosen = Object.assign(globals.equipment[STAGING], { refrigerant: { name: 'R22' }, tonnage_nominal: '4' });
    const systemAfter = async () => {
      const next = await quickTests(chosen);
      return [next.engine.refrigerant.name, next.engine.tonnage_nominal, next.globals.equipmentOf()?.tonnage_nominal];
    };
    // No reading is stored yet, so the chosen R22 with 4 tons is given up for the default. After
    // 68 has been typed, the same record comes back.
    expect(await systemAfter()).toEqual(['R410A', 1, 1]);
    engine.data.pressure_evaporator = 68;
    engine.typedReadings.keep();
    expect(await systemAfter()).toEqual(['R22', '4', '4']);
  });

  it('a single ton that was chosen is still chosen', async () => {
    const { engine, globals } = await quickTests();
    const chosen = Object.assign(globals.equipment[STAGING], { tonnage_nominal: '1' });
    // The string '1' and the default number 1 look alike on the screen. `toBe('1')` fails if the
    // restore has put the default in place of the choice.
    engine.tonnage_nominal = '1';
    engine.typedReadings.keep();
    expect((await quickTests(chosen)).engine.tonnage_nominal).toBe('1');
  });

  it("the quick tests' system comes back after hours in which only probes were read and pages submitted", async () => {
    const { engine, globals } = await quickTests();
    const system = Object.assign(globals.equipment[STAGING], { refrigerant: { name: 'R404A' } });
    // Five hours pass altogether, but no gap is longer than one. Work that goes on, even without a
    // typed reading, has to keep the system from expiring.
    for (let hour = 0; hour < 5; hour++) {
      engine.typedReadings.keep();
      now += HOUR;
      Object.assign(system.targets!, { temperature_outdoor_dry_bulb: 80 + hour });
    }
    engine.typedReadings.keep();
    expect((await quickTests(system)).engine.refrigerant.name).toBe('R404A');
  });

  it.each([
    [3.9, 'open', true],
    [3.9, 'started anew', true],
    [4.1, 'open', false],
    [4.1, 'started anew', false],
  ])('%s h later, with the app %s, a reading goes along into a new project: %s', async (hours, app, goesAlong) => {
    let all = await quickTests();
    // Enters the values first and lets the time pass afterwards. The first reading is thus `hours`
    // old at the end, the second `hours - 2`: with 4.1 they are 4.1 and 2.1 hours old, so the
    // discharge line stays behind and the condenser pressure goes along. Readings age one by one.
    const read = async (values: object, later: number) => {
      Object.assign(all.engine.data, values);
      all.engine.typedReadings.keep();
      now += later * HOUR;
      if (app === 'started anew') all = await quickTests(all.globals.equipment[STAGING]);
    };
    Object.assign(all.globals.equipment[STAGING], { refrigerant: { name: 'R22' } });
    await read({ temperature_discharge_line: 190 }, 2);
    await read({ pressure_condenser: 205 }, hours - 2);
    const { engine, globals } = all;
    // The technician still works with this system.
    expect(engine.visit.systemFor(globals.equipment[STAGING]).refrigerant?.name).toBe('R22');
    engine.activateProject('job');
    expect([engine.data.temperature_discharge_line, engine.data.pressure_condenser]).toEqual([
      goesAlong ? 190 : undefined,
      205,
    ]);
  });

  /** The technician chooses a test mode. */
  const choose = ({ engine, globals }: Awaited<ReturnType<typeof quickTests>>, mode: TestMode) => {
    // The mode is held in two places, and both have to agree before it is noted.
    globals.mode = engine.mode = mode;
    noteMode(engine);
  };

  it("a project of any kind gets the quick tests' system, until a saved test proves of which kind that is", async () => {
    const all = await quickTests();
    const { engine, globals } = all;
    const system = Object.assign(globals.equipment[STAGING], { name: 'Equipment 1', condenser_serial: 'F-1' });
    // Asks twice what a new project would begin with: once as an air conditioner's, once as a
    // refrigeration one. `join` turns missing fields into empty text, so a system without name and
    // serial reads as two spaces and the refrigerant.
    const begun = () =>
      (['efficiency', 'Refrigeration'] as const).map((type) => {
        const { condenser_serial, name, refrigerant } = engine.visit.systemFor(system, type);
        return [name, condenser_serial, refrigerant?.name].join(' ');
      });
    system.refrigerant = { name: 'R404A' };
    engine.setActiveDisplay();
    choose(all, 'Refrigeration');
    expect(begun()).toEqual(['Equipment 1 F-1 R404A', 'Equipment 1 F-1 R404A']);
    // This saved test, taken in refrigeration mode, settles the kind of the system. From here on
    // an air conditioner's project gets a default system, while a refrigeration project still gets
    // this one.
    engine.startSnapshot();
    expect(begun()).toEqual(['  R410A', 'Equipment 1 F-1 R404A']);
    // The next system, which nobody has tested yet.
    system.refrigerant = { name: 'R32' };
    // The new refrigerant is taken as the next system's and goes along. Name and serial were there
    // when the freezer was tested, and so are still held back.
    expect(begun()[0]).toBe('  R32');
  });

  // After five hours a change to the record counts as work only if the technician made it. The
  // first three rows are changes that the app makes by itself and so lead to the default R410A;
  // the last three keep R404A.
  it.each<[string, object, string]>([
    ['the engine has noted the refrigerant of its gauges', { active_refrigerant: { name: 'R404A' } }, 'R410A'],
    ['a target has followed the weather', { targets: { temperature_outdoor_dry_bulb: 82.5 } }, 'R410A'],
    ['the engine has filled in what is usual', { targets: { subcooling_fixed: 20, superheat_fixed: 14 } }, 'R410A'],
    ['the technician has entered its size', { tonnage_nominal: '3' }, 'R404A'],
    ['the technician has entered what it cools', { targets: { application: 'Walk-in Cooler' } }, 'R404A'],
    ['the technician has entered its subcooling', { targets: { subcooling_non_fixed: 12 } }, 'R404A'],
  ])(
    "a new project gets this morning's system only if the technician still works with it: %s",
    async (_, written, expected) => {
      const { engine, globals } = await quickTests();
      const system = Object.assign(globals.equipment[STAGING], { refrigerant: { name: 'R404A' } });
      engine.typedReadings.keep();
      now += 5 * HOUR;
      Object.assign(system, written);
      engine.typedReadings.keep();
      expect(engine.visit.systemFor(system).refrigerant?.name).toBe(expected);
    },
  );

  it("a nameplate that is entered after a freezer's test is the freezer's; the next system may be of the same make and size", async () => {
    const all = await quickTests();
    const { engine, globals } = all;
    // Shared by the freezer and the system after it. An equal make and size must therefore not be
    // taken as proof that the two are the same unit.
    const alike = { condenser_make: 'Halvex', tonnage_nominal: '3' };
    const system = Object.assign(globals.equipment[STAGING], alike, { refrigerant: { name: 'R404A' } });
    const begun = () => engine.visit.systemFor(system, 'efficiency');
    engine.setActiveDisplay();
    choose(all, 'Refrigeration');
    engine.startSnapshot();
    // Entered after the test was saved but still in refrigeration mode, so both serials are the
    // freezer's. Changing the mode alone, as below, doesn't pass them on to the next system.
    Object.assign(system, { condenser_serial: 'F-1', evaporator_serial: 'F-2' });
    expect(begun().condenser_serial).toBeUndefined();
    choose(all, 'efficiency');
    expect(begun().condenser_serial).toBeUndefined();
    // A serial that is entered in the new mode marks the next system. Its make and size now go
    // along although they equal the freezer's, while the freezer's refrigerant and `F-2` stay
    // behind.
    system.condenser_serial = 'A-1';
    choose(all, 'nist-efficiency');
    expect(begun()).toMatchObject({ ...alike, condenser_serial: 'A-1', refrigerant: { name: 'R410A' } });
    expect(begun().evaporator_serial).toBeUndefined();
  });

  // The last column is the reading that the new project begins with. It is withheld in the first
  // row alone, where the system was tested as a freezer and the mode hasn't changed since.
  it.each([
    ['a freezer that was tested', true, 'Refrigeration', null],
    ['a system that nobody has tested', false, 'Refrigeration', 51],
    ['the system after a freezer', true, 'efficiency', 51],
  ] as const)(
    'whether an air conditioner’s project begins with the readings of %s',
    async (_, isTested, mode, line) => {
      const all = await quickTests();
      const { engine, job } = all;
      job.specialProjectType = 'efficiency';
      choose(all, 'Refrigeration');
      if (isTested) engine.startSnapshot();
      choose(all, mode);
      // Typed after the second choice of mode, so in the third row it belongs to the system after
      // the freezer.
      engine.data.temperature_suction_line_condenser = 51;
      engine.activateProject('job');
      expect(engine.data.temperature_suction_line_condenser ?? null).toBe(line);
    },
  );

  /** The phone ends the app within a project. `later` ms afterwards the app starts, and the project is left. */
  const restartInProject = async ({ engine, globals }: Awaited<ReturnType<typeof quickTests>>, later: number) => {
    globals.activeProject = 'job';
    engine.setActiveDisplay();
    engine.typedReadings.keep();
    now += later;
    const next = engineInProject({}, { store, clock: { now: () => now } });
    // The records are handed over before the restore, as if they had been loaded from storage. The
    // readings and the notes about the visit have to come from the store instead.
    Object.assign(next.globals, { projects: globals.projects, sites: globals.sites, equipment: globals.equipment });
    next.engine.setActiveDisplay();
    await next.engine.typedReadings.restoreAtStart();
    // The restore has run within the project, so what belongs to the quick tests must still be
    // sorted out when the technician goes back to them.
    next.globals.activeProject = STAGING;
    next.engine.setActiveDisplay();
    next.engine.typedReadings.keep();
    return next;
  };

  it.each([
    [1, 'R22'],
    [5, 'R410A'],
  ])('%s h later, the quick tests have %s after a restart within a project', async (hours, refrigerant) => {
    const all = await quickTests();
    Object.assign(all.globals.equipment[STAGING], { refrigerant: { name: 'R22' } });
    all.engine.typedReadings.keep();
    const { engine } = await restartInProject(all, hours * HOUR);
    expect(engine.refrigerant.name).toBe(refrigerant);
  });

  it('a nameplate in the quick tests stays if the technician enters it while the app still starts within a project', async () => {
    const { engine, globals } = engineInProject({}, { store, clock: { now: () => now } });
    globals.setDefaultProject();
    globals.activeProject = 'job';
    // The technician leaves the project and types a serial while the restore is waiting for this
    // read. When the restore goes on, it must not put a default system over what has been entered
    // meanwhile.
    vi.spyOn(globals.recordKeeper.records, 'readLongFields').mockImplementation(async () => {
      globals.activeProject = STAGING;
      globals.equipment[STAGING].condenser_serial = 'A-1';
    });
    await engine.typedReadings.restoreAtStart();
    expect(globals.equipmentOf()?.condenser_serial).toBe('A-1');
  });

  it('the previous customer keeps his tests after a restart within a project', async () => {
    const all = await quickTests();
    // `noteCustomer` has to run before the name changes and `settleCustomer` after it, since the
    // change from one name to the other is what they have to deal with.
    const type = ({ engine, globals }: typeof all, name: string) => {
      engine.visit.noteCustomer();
      globals.siteOf(STAGING)!.customer = { name };
      engine.visit.settleCustomer();
      engine.typedReadings.keep();
    };
    all.engine.startSnapshot();
    type(all, 'Ann');
    now += 2 * HOUR;
    // This second test is saved two hours later, while the site still bears Ann's name. Bob is
    // entered after a restart three minutes on, and the test has to become his without taking
    // Ann's along.
    all.engine.startSnapshot();
    const next = await restartInProject(all, HOUR / 20);
    type(next, 'Bob');
    const { sites, equipment, projects } = next.globals;
    const customers = projects[STAGING].tests!.map(({ testInfo }) => {
      // A test without an equipment key of its own still belongs to the present customer, hence
      // the fallback to `STAGING`.
      const { siteKey } = equipment[String(testInfo?.['equipmentKey'] ?? STAGING)];
      return sites[siteKey ?? STAGING].customer?.name;
    });
    expect(customers).toEqual(['Ann', 'Bob']);
  });

  it('the system of a guided charge comes back without any typed readings', async () => {
    const { engine, globals } = engineInProject({}, { store, clock: { now: () => now } });
    globals.activeProject = STAGING;
    globals.setDefaultProject();
    engine.charge_airflow_current_step = 5;
    keepCharge(engine);
    // Clears the step on the engine after it was stored. The same engine then plays the restarted
    // one, and a 5 afterwards can have come from the store alone.
    engine.charge_airflow_current_step = 0;
    engine.setActiveDisplay();
    await engine.typedReadings.restoreAtStart({ system: { tonnage_nominal: '4', metering_device: 'Piston' } });
    expect(engine).toMatchObject({ charge_airflow_current_step: 5, tonnage_nominal: '4', metering_device: 'Piston' });
  });

  it('shows the circuit that was being charged', async () => {
    const { engine, globals } = engineInProject({}, { store, clock: { now: () => now } });
    globals.activeProject = STAGING;
    globals.setDefaultProject();
    const system = { ...globals.equipment[STAGING], multi_circuit: true, num_of_circuits: 2 };
    Object.assign(engine, { charge_airflow_current_step: 5, circuit_number: 2 });
    keepCharge(engine);
    // Both fields are emptied after storing, so the restore has to bring back the step and the
    // circuit together; a charge shown at the wrong circuit would mislead the technician.
    Object.assign(engine, { charge_airflow_current_step: 0, circuit_number: '' });
    engine.setActiveDisplay();
    await engine.typedReadings.restoreAtStart({ system });
    expect(engine).toMatchObject({ charge_airflow_current_step: 5, circuit_number: 2 });
  });

  it("a typed reading stays when a program's page opens, which empties what was not measured for its test", async () => {
    const program = { specialProjectType: 'RAZ' };
    const { engine } = await start(program);
    engine.enterTestHalf('test_in', 'outdoor');
    engine.data.pressure_evaporator = 118;
    engine.typedReadings.keep();
    const after = await start(program);
    // Entering the half clears gauges that have no value for this test. After the restart the 118
    // has to be known as measured for it, not just be on the gauge.
    after.engine.enterTestHalf('test_in', 'outdoor');
    expect(after.engine.data.pressure_evaporator).toBe(118);
  });
});

describe('the stage or circuit on the screen', () => {
  const STAGED = { heat_type: '80+ Furnace', multi_stage_heat_system: true };
  const CELLS = { heat_type: '70+ Boiler', num_of_cells: '5' };
  const CIRCUITS = { multi_circuit: true, num_of_circuits: 3 };
  // `void` discards the return value, because vitest would call a function returned from
  // `beforeEach` as a cleanup.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  async function open(system: EquipmentRecord, project: string, type?: string) {
    const all = createEngine({ store, clock: { now: () => now } });
    const { engine, globals } = all;
    globals.projects['job'] = { equipmentKey: 'unit', siteKey: 'house', specialProjectType: type };
    Object.assign(globals, { sites: { house: {} }, equipment: { unit: { ...system } }, activeProject: project });
    globals.setDefaultProject();
    globals.mode = engine.mode = 'heat_type' in system ? 'Gas Furnace' : 'efficiency';
    engine.setActiveDisplay();
    // The chosen fields are laid over the default system, as storage would return it. `system` is
    // copied above as well, so changes to the unit in one start don't reach the next.
    await engine.typedReadings.restoreAtStart({ system: { ...globals.equipment[STAGING], ...system } });
    vi.advanceTimersByTime(100);
    return all;
  }
  // An empty string stands for the first stage and for the first circuit alike, so the result is
  // '' if neither has been changed.
  const shown = ({ active_heating_stage_or_cell: stage, circuit_number }: RAVAzedavo) => stage || circuit_number;

  // The third column is the same system after a correction that removes the place: cell 5 of 4, or
  // circuit 3 of 2. Showing it again would leave the technician at a stage or circuit that doesn't
  // exist.
  it.each([
    [STAGED, '_low_fire', { ...STAGED, multi_stage_heat_system: false }],
    [CELLS, '_cell_5', { ...CELLS, num_of_cells: '4' }],
    [CIRCUITS, 3, { ...CIRCUITS, num_of_circuits: 2 }],
  ] as const)('the stage or circuit of %j comes back, with readings and without', async (system, place, corrected) => {
    for (const [project, type] of [[STAGING], ['job'], ['job', 'RAZ']]) {
      let { engine, globals } = await open(system, project, type);
      Object.assign(globals.equipmentOf()!, system);
      engine.setActiveDisplay();
      expect(shown(engine)).toBe('');
      if (typeof place === 'number') engine.circuit_number = place;
      else engine.makeHeatingActive(place);
      // The first round stores the place without a reading, the second with a draft. The engine is
      // replaced in each round, so the second round starts from a place that was itself restored.
      for (const draft of [undefined, -0.02]) {
        engine.data_heating.draft = draft;
        engine.typedReadings.keep();
        ({ engine, globals } = await open(system, project, type));
        expect([shown(engine), engine.data_heating.draft ?? undefined], project).toEqual([place, draft]);
      }
      // The corrected system lacks that stage or circuit.
      expect(shown((await open(corrected, project, type)).engine)).toBe('');
      // After five hours even the uncorrected system starts at its first stage or circuit, as at a
      // new visit.
      now += 5 * HOUR;
      expect(shown((await open(system, project, type)).engine)).toBe('');
    }
  });

  it('the first circuit comes back, though an unfinished test was saved at the second', async () => {
    const program = { specialProjectType: 'RAZ', tests: [{ testInfo: { data: { tested_circuit: 2 as const } } }] };
    const startProgram = async () => {
      const all = await start(program);
      Object.assign(all.unit, CIRCUITS);
      return all;
    };
    const { engine } = await startProgram();
    engine.setActiveDisplay();
    engine.enterTestHalf('test_in', 'outdoor');
    expect(engine.circuit_number).toBe(2);
    // The technician goes back to the first circuit, which is the empty string. The restore must
    // treat that as a choice and not as a missing value, or it would fall back to circuit 2 of the
    // unfinished test.
    engine.circuit_number = '';
    engine.data.pressure_evaporator = 118;
    engine.typedReadings.keep();
    expect((await startProgram()).engine).toMatchObject({ circuit_number: '', data: { pressure_evaporator: 118 } });
  });

  it('the next customer begins at the first circuit, but the screen stays at the one where a reading is typed', async () => {
    const { engine, globals } = await open({}, STAGING);
    Object.assign(globals.equipmentOf()!, CIRCUITS);
    engine.setActiveDisplay();
    // Returns the circuit after storing, because `keep()` may itself turn the screen to the first
    // one. It must do so for the next customer, but not while a reading is being typed at circuit
    // 3.
    const type = (circuit: 2 | 3, pressure: number) => {
      engine.circuit_number = circuit;
      engine.data[`pressure_evaporator${circuit}`] = pressure;
      engine.typedReadings.keep();
      return engine.circuit_number;
    };
    expect(type(2, 118)).toBe(2);
    engine.startSnapshot();
    engine.typedReadings.keep();
    now += 5 * HOUR;
    engine.typedReadings.keep();
    expect(engine.circuit_number).toBe('');
    expect(type(3, 125)).toBe(3);
  });

  it('the stage comes back after a demo', async () => {
    const { engine } = await open(STAGED, 'job');
    engine.makeHeatingActive('_low_fire');
    engine.data_heating.co_low_fire = 40;
    gasFurnaceDemoData(engine);
    vi.advanceTimersByTime(1000);
    engine.typedReadings.returnFromDemo(true);
    vi.advanceTimersByTime(1000);
    expect([shown(engine), engine.data_heating.co_low_fire]).toEqual(['_low_fire', 40]);
  });
});

describe('in a project that stays open overnight', () => {
  async function test(project: ProjectRecord) {
    const all = await start(project);
    const { engine } = all;
    // A program begins with the test before the work; the other projects here begin with cooling.
    engine.turnToTest(project.specialProjectType === 'RAZ' ? 'test_in' : 'cooling');
    Object.assign(engine.data, { temperature_outdoor_dry_bulb: 97, temperature_liquid_line: 95 });
    Object.assign(engine.data, { temperature_liquid_line_captured: now });
    engine.source.temperature_liquid_line = 'Testo';
    // Makes the liquid line live in spite of its captured time, so it stays on the gauge when
    // saved readings leave.
    engine.senders.cooling.set('temperature_liquid_line', { label: 'Testo', slot: null });
    engine.typedReadings.keep();
    // The promise is fetched before the snapshot is taken, so that the save it starts can't be
    // missed.
    const saved = all.nextSave();
    engine.takeSnapshot('A/C System Snapshot', 'Open');
    await saved;
    return all;
  }
  // Moves the clock and then stores, since `keep()` is what notices that time has passed. Zero
  // hours just stores what was typed last.
  const wait = (engine: Pick<RAVAzedavo, 'typedReadings'>, hours: number) => {
    now += hours * HOUR;
    engine.typedReadings.keep();
  };

  it('saved readings leave after eight hours; unsaved and live ones stay', async () => {
    const { engine } = await test({});
    engine.data.pressure_evaporator = 118;
    wait(engine, 0);
    wait(engine, 7);
    expect(engine.heldReadings()?.data).toMatchObject({ temperature_outdoor_dry_bulb: 97, pressure_evaporator: 118 });
    // Seven and one make eight hours since the save: the outdoor temperature is in the saved test
    // and leaves, whereas 118 was typed after it and stays.
    wait(engine, 1);
    expect(engine.heldReadings()?.data).toEqual({ pressure_evaporator: 118 });
    expect(engine.data.temperature_liquid_line).toBe(95);
  });

  it("the partner's test after the work has none from before it", async () => {
    const { engine } = await test({ specialProjectType: 'Sarnell' });
    wait(engine, 60);
    expect(engine.heldReadings()).toBeUndefined();
  });

  it('a restart makes them no younger', async () => {
    const { job } = await test({});
    now += 3 * HOUR;
    const { engine } = await start(structuredClone(job));
    expect(engine.data.temperature_outdoor_dry_bulb).toBe(97);
    // Three hours before the restart and five after it add up to eight. Had the age begun anew at
    // the restart, the readings would still be here.
    wait(engine, 5);
    expect(engine.heldReadings()).toBeUndefined();
  });

  it('so do those that wait while another test is in hand', async () => {
    const { engine, globals } = await test({ specialProjectType: 'Brandvik - Package Heat Pump' });
    engine.turnToTest('heating');
    globals.mode = 'Heat Pump';
    wait(engine, 0);
    // The cooling readings are in `inHand.aside` by now, not on the gauges, so this covers the
    // loop in `dropSaved` that goes through the waiting tests.
    wait(engine, 9);
    globals.mode = 'efficiency';
    engine.turnToTest('cooling');
    expect(engine.heldReadings()).toBeUndefined();
  });

  it("a reading that only equals one of last week's test stays until it is saved", async () => {
    const { engine } = await test({});
    wait(engine, 100);
    // The earlier 97 has left by now, and the saved test still holds that number. Equal values
    // alone must not count as saved, or today's reading would vanish after nine hours.
    engine.data.temperature_outdoor_dry_bulb = 97;
    wait(engine, 0);
    wait(engine, 9);
    expect(engine.data.temperature_outdoor_dry_bulb).toBe(97);
  });

  it("a program's unfinished test goes on with its own", async () => {
    const { engine } = await test({ specialProjectType: 'RAZ', snapshot_being_taken: 'test_in' });
    // `dropSaved` returns before it touches a gauge as long as the half in hand isn't marked as
    // completed, so even a hundred hours change nothing.
    wait(engine, 100);
    expect(engine.data.temperature_outdoor_dry_bulb).toBe(97);
  });
});

it('a reading is unsaved until a test holds it; a demo has no unsaved readings', async () => {
  const { engine } = await start();
  engine.blower_motor_type = 'ECM';
  // Lets the app set a power factor by itself. It is on the gauges and in no test, but as nobody
  // measured it, it must not count as unsaved.
  engine.updatePowerFactorAHU(engine.phase_ahu);
  expect([engine.data.power_factor_ahu, hasUnsavedReadings(engine)]).toEqual([expect.not.closeTo(0.95), false]);
  engine.data.pressure_evaporator = 118;
  expect(hasUnsavedReadings(engine)).toBe(true);
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  expect(hasUnsavedReadings(engine)).toBe(false);
  engine.data.pressure_evaporator = 121;
  expect(hasUnsavedReadings(engine)).toBe(true);
  // Saves the 121 first. The demo then fills the gauges with values that no test holds, and these
  // must not be reported as unsaved.
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  loadDemoSet(engine, 'normal');
  expect(hasUnsavedReadings(engine)).toBe(false);
});

describe('a demo that was started by mistake', () => {
  const DEMOS: [string, (engine: RAVAzedavo) => void][] = [
    ...(Object.keys(DEMO_SETS) as DemoName[]).map((name): (typeof DEMOS)[0] => [
      name,
      (engine) => loadDemoSet(engine, name),
    ]),
    ['a furnace', gasFurnaceDemoData],
    ['playback', kickOffDemo],
  ];
  // Differs from the default system in refrigerant and size, so a fall back to the default shows
  // up in the comparison.
  const CHOSEN = { refrigerant: { name: 'R32' }, tonnage_nominal: '4' };

  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  async function begin(project: string, system?: EquipmentRecord) {
    const { engine, globals } = createEngine({ store });
    globals.projects['job'] = { equipmentKey: 'unit', siteKey: 'house' };
    globals.sites['house'] = {};
    globals.equipment['unit'] = { ...CHOSEN };
    globals.activeProject = project;
    globals.setDefaultProject();
    engine.setActiveDisplay();
    await engine.typedReadings.restoreAtStart({ system });
    vi.advanceTimersByTime(100);
    return { engine, globals };
  }
  // Sums up what a demo might disturb. `ofDemo` lists gauges that these tests leave empty, so an
  // entry there comes from a demo.
  const shown = ({ data, data_heating, source, refrigerant, tonnage_nominal }: RAVAzedavo) => ({
    typed: [data.pressure_evaporator, data_heating.draft],
    captured: [data.temperature_liquid_line, source.temperature_liquid_line],
    isCaptured: Boolean(data.temperature_liquid_line_captured),
    ofDemo: [data.temperature_entering_dry_bulb, data.temperature_outdoor_dry_bulb, data_heating.co].filter(Boolean),
    system: [refrigerant.name, tonnage_nominal],
  });

  it.each([STAGING, 'job'].flatMap((project) => DEMOS.map(([name, play]) => [name, project, play] as const)))(
    'a demo (%s) costs no reading, and leaves none: after a restart in "%s", and in the next project',
    async (_, project, play) => {
      const { engine, globals } = await begin(project);
      const unit = globals.equipmentOf()!;
      Object.assign(unit, CHOSEN);
      engine.setActiveDisplay();
      Object.assign(engine.data, { pressure_evaporator: 117, temperature_liquid_line: 94 });
      Object.assign(engine.data, { temperature_liquid_line_captured: 1 });
      engine.source.temperature_liquid_line = 'Testo';
      engine.data_heating.draft = -0.03;
      vi.advanceTimersByTime(1000);
      const before = shown(engine);
      play(engine);
      vi.advanceTimersByTime(3000);
      engine.runCalculations();
      engine.typedReadings.keep();
      // Makes sure that the demo really was on the gauges. Without this, the comparisons below
      // would also pass if nothing had been played.
      expect(shown(engine).ofDemo).not.toEqual([]);
      // The phone ends the app, which has stored the system meanwhile.
      const after = await begin(project, structuredClone(unit));
      expect(shown(after.engine)).toEqual(before);
      expect(after.globals.equipmentOf()).not.toHaveProperty('heat_type');

      if (project !== STAGING) return;
      // Goes on with the first engine, where the demo still runs. The project becomes active
      // before the demo ends, so the typed readings must be returned and then go along into the
      // new project.
      globals.activeProject = 'job';
      engine.endDemo();
      engine.setActiveDisplay();
      vi.advanceTimersByTime(100);
      expect(shown(engine)).toEqual(before);
    },
  );

  it.each(DEMOS)('a demo (%s) leaves nothing if nothing was typed', async (_, play) => {
    const { engine } = await begin(STAGING);
    play(engine);
    // Three rounds of two seconds with a calculation after each give the demo time to write again.
    // None of its values may count as held.
    for (let pass = 0; pass < 3; pass++) {
      vi.advanceTimersByTime(2000);
      engine.runCalculations();
    }
    expect(engine.heldReadings()).toBeUndefined();
    const typed = { temperature_discharge_line: 171.5, pressure_static_return_external: -0.21 };
    // Typed with the demo still loaded. These two have to be stored, and the demo's own values
    // around them must not be.
    Object.assign(engine.data, typed);
    engine.typedReadings.keep();
    const { engine: next } = await begin(STAGING);
    expect(next.data).toMatchObject(typed);
    expect(shown(next).ofDemo).toEqual([]);
  });
});

describe('among live probes', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('stores a typed reading once, and what the probes send never', async () => {
    const { engine, bluetooth, simulation, stream, store: phone } = createBench();
    await bluetooth.loaded;
    await engine.typedReadings.restoreAtStart();
    // The spy is set after the restore, so writes during the start aren't counted.
    const set = vi.spyOn(phone, 'set');
    const writes = () => set.mock.calls.filter(([key]) => key === 'typed_readings').length;
    simulation.power('Fieldpiece probes');
    stream('fp');
    const run = async (seconds: number) => {
      for (let i = 0; i < seconds; i++) {
        // The asynchronous variant lets promises settle between the timers. One store per second
        // is far more often than a reading is typed here.
        await vi.advanceTimersByTimeAsync(1000);
        engine.typedReadings.keep();
      }
    };
    await run(20);
    // The first value proves that the probes do send; without it, zero writes would mean nothing.
    expect([Boolean(engine.source.pressure_evaporator), writes()]).toEqual([true, 0]);
    engine.data.voltage_l1 = 240;
    await run(20);
    // Twenty calls of `keep()` lead to a single write, because the one typed voltage hasn't
    // changed since, although the live values around it go on.
    expect(writes()).toBe(1);
  });
});

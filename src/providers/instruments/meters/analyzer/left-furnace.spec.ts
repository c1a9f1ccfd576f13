/*
 * Plays a technician's visit against a simulated analyzer, and checks which of its readings end up
 * in the saved test. `measuring` builds the bench, connects the analyzer and starts one of its
 * tests; the `test` that it returns carries out steps written as plain text, then saves. The
 * result is a short string of carbon monoxide, carbon monoxide at low fire, and draft. Time moves
 * only through `pass`, on fake timers, so the waits within each step decide whether the analyzer
 * has sent by then.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../../local/instruments/bench';
import { measureHere } from '../../../engine/state/left-analyzer';
import { isFree, keepResults } from '../../../engine/state/live-readings';
import { STAGING } from '../../../global-vars/records';
import type { CaldrixConnect } from './caldrix-connect';
import { CALDRIX_SOURCE } from './heating-readings';

// The clock is replaced before the bench exists, so that timers which the bench and the engine set
// run on it. Months count from zero: this is 4 January.
beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2027, 0, 4) }));
afterEach(() => void vi.useRealTimers());

/** A technician at two furnaces, with an analyzer that measures the first one. The app keeps what was typed each second. */
async function measuring(first: string, start: keyof CaldrixConnect & `start${string}Test` = 'startCombustionTest') {
  const { bluetooth, caldrix, engine, globals, simulation, stream } = createBench();
  await bluetooth.loaded;
  // Each job has a site and a unit of its own, so that a reading found in the next project can
  // only have been carried over.
  for (const job of ['first', 'next']) {
    globals.projects[job] = { siteKey: job, equipmentKey: job, specialProjectType: 'Gas Furnace Test' };
    globals.equipment[job] = { multi_stage_heat_system: true };
    globals.sites[job] = {};
  }
  // Project and mode are set before the display is made active and typed readings are restored, as
  // both steps work on the active project.
  globals.activeProject = first;
  globals.mode = engine.mode = 'Gas Furnace';
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();
  // Readings are kept after each step of the clock, not once at the end. With a pace of 60, a long
  // time takes few steps, but readings are then kept only once a minute.
  const pass = async (seconds: number, pace = 1) => {
    for (let second = 0; second < seconds; second += pace) {
      await vi.advanceTimersByTimeAsync(pace * 1000);
      engine.typedReadings.keep();
    }
  };
  // With `keepsReadings` the values on the screen come along to the other project, as when a new
  // one is begun from there. Otherwise they are cleared while the old project is still the active
  // one.
  const turnTo = (project: string, keepsReadings = false) => {
    if (!keepsReadings) {
      engine.resetDataHeating();
      engine.resetData();
    }
    globals.activeProject = project;
    engine.setActiveDisplay();
    return pass(4);
  };
  // Presses a key on the simulated analyzer itself, not in the app. The six seconds give the app
  // time to notice.
  const press = (key: string) => {
    simulation.world.instruments.find(({ id }) => id === 'CALDRIX')!.keys![key]();
    return pass(6);
  };
  // The order matters: the visit notes the customer before the name changes and settles it
  // afterwards, with the new name already kept. The customer object is changed in place, and made
  // first if the site has none.
  const name = (customer: string) => {
    engine.visit.noteCustomer();
    Object.assign((globals.siteOf(STAGING)!.customer ??= {}), { name: customer });
    engine.typedReadings.keep();
    engine.visit.settleCustomer();
  };
  // The names are the phrases of the test texts, which are split at each comma and space, so a
  // name must not contain ", ". The cast in `test` hides a misspelt phrase from the type checker;
  // it fails only when it is called.
  const steps = {
    submits: () => {
      keepResults(engine, CALDRIX_SOURCE);
      engine.keepFurnaceReadings('test_in', 'combustion_measurements');
    },
    'submits the temperatures': () => {
      // Only the group differs from "submits": the temperatures are submitted, and the flue gas is
      // not.
      keepResults(engine, CALDRIX_SOURCE);
      engine.keepFurnaceReadings('test_in', 'temperature_measurements');
    },
    'has low fire': () => (engine.changeActiveStageOrCell(), pass(4)),
    // Saving does not move the clock, so no new reading can arrive between this step and the next.
    saves: () => void engine.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test'),
    exits: () => turnTo(STAGING),
    'begins the next project': () => turnTo('next', true),
    'sets the next project as active': () => turnTo('next'),
    'returns to the first one': () => turnTo('first'),
    'turns to another unit': () => (engine.beginUnit(), pass(4)),
    'names the customer': () => name('Ada Moreau'),
    'names the next customer': () => name('Grace Lindqvist'),
    'stops it by its key': () => press('Stop'),
    'takes the probe out': () => press('Probe in the air'),
    'puts the probe in': () => press('Probe in the flue'),
    'measures the air of the room': () => (caldrix.startCOTest(), pass(8)),
    'opens the page of the flue gas': () => measureHere(engine, 'combustion_measurements'),
    'opens the page of the pressures': () => measureHere(engine, 'pressure_measurements'),
    'switches it off': () => (simulation.power('Caldrix analyzer', false), pass(3)),
    'switches probes on': () => {
      // The probes need both power and a stream of values before they can write anything; twelve
      // seconds leave room for connecting and sending.
      simulation.power('Fieldpiece probes');
      stream('fp');
      return pass(12);
    },
    // Forty minutes in steps of one minute.
    drives: () => pass(2400, 60),
  };
  simulation.power('Caldrix analyzer');
  // Not awaited, because the clock stands still until `pass` moves it: a connection that waits for
  // a timer would never finish.
  void bluetooth.connect({ id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' });
  await pass(12);
  // The test is started only after the time given for connecting, and six more seconds let its
  // first readings arrive. Each text therefore begins with an analyzer that is already measuring.
  caldrix[start]();
  await pass(6);
  /** Does what the text says, then saves a test in which only the manifold pressure was typed. */
  const test = async (text: string) => {
    for (const step of text.split(', ')) await steps[step as keyof typeof steps]();
    // Typed after the last step, so that no step can clear or replace it. The test then holds a
    // value even when no flue gas is left.
    engine.data_heating.pressure_manifold = 3.4;
    steps.saves();
    // Reads the newest test of the project that is active now, which may be another one than at
    // the start.
    const { co, co_low_fire, draft, pressure_manifold } = globals.projectOf()!.tests!.at(-1)!.testInfo![
      'data'
    ] as Record<string, unknown>;
    // Shows that the test read here is the one just saved, before its gas is judged.
    expect(pressure_manifold).toBe(3.4);
    // Only an absent reading becomes "--"; a measured zero stays 0. "24 -- -0.02" means 24 at the
    // usual fire, nothing at low fire, and a draft of -0.02.
    return [co, co_low_fire, draft].map((reading) => reading ?? '--').join(' ');
  };
  return { engine, pass, test };
}

// Each row gives the place where the analyzer was started, a named project or the quick tests of
// `STAGING`, and what the technician does then. In all of them the furnace that was measured has
// been left by the time of the last save.
it.each([
  ['first', 'submits, saves, exits, switches it off, drives, begins the next project'],
  ['first', 'submits, has low fire, submits, saves, exits, switches it off, drives, begins the next project'],
  ['first', 'submits, saves, exits, begins the next project, switches it off, drives'],
  ['first', 'submits, saves, exits, begins the next project, has low fire, switches it off'],
  ['first', 'submits, saves, exits, begins the next project, submits the temperatures, switches it off'],
  ['first', 'submits, saves, exits, stops it by its key, switches it off, drives, begins the next project'],
  ['first', 'submits, saves, sets the next project as active, takes the probe out, switches it off'],
  ['first', 'submits, saves, turns to another unit, switches it off'],
  ['first', 'submits, saves, exits, switches it off, drives'],
  [STAGING, 'saves, stops it by its key, switches it off, drives'],
  [STAGING, 'submits, saves, switches it off, drives'],
  [STAGING, 'has low fire, saves, names the next customer, switches it off, drives'],
  [STAGING, 'names the customer, drives, saves, stops it by its key, drives, names the next customer'],
  [STAGING, 'names the customer, saves, stops it by its key, saves, names the next customer'],
  [STAGING, 'saves, stops it by its key, measures the air of the room, switches it off'],
  [STAGING, 'submits, takes the probe out, saves, drives'],
  [STAGING, 'submits, saves, takes the probe out, submits, drives'],
  [STAGING, 'submits, saves, switches it off, submits, drives'],
  [STAGING, 'names the customer, submits, takes the probe out, saves, names the next customer'],
  [STAGING, 'names the customer, submits, saves, switches it off, submits, names the next customer'],
])("%s: who %s has no flue gas of the furnace that he left in the next one's test", async (place, text) => {
  const { test } = await measuring(place);
  expect(await test(text)).toBe('-- -- --');
});

// The counterpart of the list above: the probe is put in anew, the page of the flue gas is opened,
// or the furnace was never left. Clearing too eagerly would fail here, clearing too little there.
it.each([
  ['first', 'exits, returns to the first one, switches it off'],
  ['first', 'exits, begins the next project, takes the probe out, puts the probe in, switches it off'],
  ['first', 'exits, begins the next project, opens the page of the flue gas, switches it off'],
  ['first', 'submits, saves, exits, begins the next project, submits, saves, switches it off'],
  [STAGING, 'saves, submits, stops it by its key, switches it off'],
  [STAGING, 'saves, begins the next project, switches it off'],
  [STAGING, 'saves, stops it by its key, begins the next project, switches it off'],
  [
    STAGING,
    'names the customer, drives, saves, names the next customer, submits, stops it by its key, switches it off',
  ],
  [STAGING, 'saves, drives, takes the probe out, puts the probe in, switches it off'],
  [STAGING, 'submits, saves, switches it off'],
  [STAGING, 'submits, saves, switches it off, saves'],
  [STAGING, 'submits, takes the probe out, puts the probe in, saves, switches it off'],
])('%s: who %s has the flue gas that he has measured in his test', async (place, text) => {
  const { test } = await measuring(place);
  expect(await test(text)).toBe('24 -- -0.02');
});

// Both fires were submitted before the save, so switching the analyzer off must not take either
// from the corrected test.
it('a quick test that is corrected keeps the flue gas of both fires, though the analyzer is off', async () => {
  const { test } = await measuring(STAGING);
  expect(await test('submits, has low fire, submits, saves, switches it off')).toBe('24 24 -0.02');
});

it.each([
  ['startCOTest', 'co_ambient', 'switches it off'],
  ['startCOTest', 'co_ambient', 'stops it by its key'],
  ['startDifferentialTemperatureTest', 'temperature_supply', 'switches it off'],
  ['startDifferentialTemperatureTest', 'temperature_supply', 'opens the page of the pressures, stops it by its key'],
  ['startPressureTest', 'pressure_caz', 'stops it by its key'],
] as const)('after %s, %s stays with the furnace that he left when he %s', async (start, key, end) => {
  const { engine, test } = await measuring('first', start);
  // Proves that a reading had arrived. Without it the check at the end would also pass if nothing
  // had ever been measured.
  expect(engine.data_heating[key]).toBeTruthy();
  await test(`submits the temperatures, saves, exits, begins the next project, ${end}`);
  // An absent key and a null both count as empty.
  expect(engine.data_heating[key] ?? null).toBeNull();
});

it('at low fire, too, the air of the room stays that was measured after the first quick test', async () => {
  const { engine, test } = await measuring(STAGING, 'startCOTest');
  const again = 'measures the air of the room, stops it by its key, switches it off';
  // The stage is turned before the first save, and the air is measured only after the combustion
  // test was stopped. The value must outlast both the stop and the loss of the link.
  await test(`has low fire, saves, stops it by its key, ${again}`);
  expect(engine.data_heating.co_ambient).toBe(9);
});

it("another analyzer may replace a quick test's flue gas, once that test has ended", async () => {
  const { engine, test } = await measuring(STAGING);
  await test('saves');
  // Saving alone does not release the reading: the analyzer's test is still running and would
  // compete with another sender.
  expect(isFree(engine, 'heating', 'co')).toBe(false);
  await test('stops it by its key');
  expect(isFree(engine, 'heating', 'co')).toBe(true);
});

it('probes take over what an ended test has left, though the analyzer stays on', async () => {
  const { engine, test } = await measuring(STAGING, 'startDifferentialTemperatureTest');
  // The analyzer is stopped but never switched off, so it is the end of its test, not a lost link,
  // that lets the probes write.
  await test('saves, stops it by its key, switches probes on');
  expect(engine.source_heating.temperature_supply).toBe('Fieldpiece');
});

it('a test that is saved anew keeps its flue gas, if the analyzer is off before it has sent again', async () => {
  // The gap between saving and switching off is tried from none to three seconds, each on a new
  // bench, so that the result does not depend on when the next reading is due.
  for (const seconds of [0, 1, 2, 3]) {
    const { engine, pass, test } = await measuring('first');
    engine.keepFurnaceReadings('test_in', 'combustion_measurements');
    engine.takeSnapshotHeating('Gas Furnace Data', 'Test In');
    await pass(seconds);
    const again = test('switches it off');
    expect(await again).toBe('24 -- -0.02');
  }
});

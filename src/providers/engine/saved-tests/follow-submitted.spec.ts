/*
 * Checks that what was submitted of a furnace counts until it is changed, and that it comes back
 * unaltered when the gauges are taken away and filled again. `submitted` sets up an engine with a
 * project, submits its readings group by group, and hands out `ways` to leave them and return. The
 * tests change the gauges, let `typedReadings.keep()` run, and compare both the gauges and
 * `gas_furnace_system_test_in_data` in the project. Gauges and record are separate state: a change
 * on the gauges reaches the record only through `keep` or a further submission.
 */
import { expect, it } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { ProjectRecord } from '../../global-vars/records';
import { FURNACE_NAMES } from '../completion/required-readings';
import { createEngine } from '../create-engine';
import { gasFurnaceDemoData } from '../demo/demo-sets';
import { CAPTURED_COMBUSTION } from '../state/heating-keys';
import { captureMark } from '../state/keys';
import { unsavedReadings } from '../visit/gather-held';

/** A furnace whose readings of all groups were submitted: typed, captured, tested, clocked. */
async function submitted(specialProjectType = 'Gas Furnace Test', job?: ProjectRecord, store = new MemoryStore()) {
  const { engine, globals } = createEngine({ store });
  const records = job ?? { siteKey: 'house', equipmentKey: 'unit', specialProjectType };
  Object.assign(globals.projects, { job: records, other: { siteKey: 'house', equipmentKey: 'other' } });
  Object.assign(globals.sites, { house: {} });
  Object.assign(globals.equipment, { unit: { fuel_type: 'Propane', gas_input_rated: '80000' }, other: {} });
  globals.activeProject = 'job';
  // The tests hold the project object itself. Its stored field is replaced, not the project, so
  // `job` goes on showing what this engine writes.
  const all = { engine, globals, job: globals.projects['job'] };
  globals.mode = engine.mode = 'Gas Furnace';
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();
  // After a restart this block is skipped, so what the tests then see comes from the store and the
  // copied record alone.
  if (!job) {
    const pressures = { draft: -0.02, draft_captured: 1, pressure_manifold: 10, pressure_manifold_before: 10 };
    const clocked = { gas_input: 80_000, gas_input_before: 80_000, pressure_manifold_before_captured: true };
    Object.assign(engine.data_heating, { co_ambient: 12, gas_leak_test_completed: true, ...pressures, ...clocked });
    Object.assign(engine.data_heating, { o2: 7, coaf: 35 });
    // `co_ambient` gets no label and so counts as typed, while `o2` and `coaf` have a label but no
    // sender, like something that an instrument left behind. Submitting their group makes them
    // count.
    Object.assign(engine.source_heating, { draft: 'Caldrix', o2: 'Testo', coaf: 'Testo' });
    for (const key of ['pressure_manifold', 'pressure_manifold_before', 'pressure_manifold_after'] as const)
      engine.targets_heating[key] = 10;
    engine.gas_clock_time = 36_000;
    engine.checkHeatingTargets();
    // Each call rewrites the whole record from what counted before and the new group, so the last
    // one leaves all groups together.
    for (const group of FURNACE_NAMES) engine.keepFurnaceReadings('test_in', group);
  }
  // These run only when called, so a test can change the gauges first. The restart gives a promise
  // and the others don't, which is why callers await them all.
  const ways = {
    'another project': () => {
      for (const project of ['other', 'job']) {
        engine.resetDataHeating();
        engine.activateProject(project);
      }
      return all;
    },
    'another mode': () => {
      engine.startOver();
      engine.takeFurnaceReadings();
      return all;
    },
    'a restart': () => {
      // Has to come before the copy in the next statement: what was changed since the last
      // submission is not in the record until then.
      engine.typedReadings.keep();
      return submitted(specialProjectType, structuredClone(globals.projects['job']), store);
    },
  };
  return { ...all, ways };
}
const WAYS = ['another project', 'another mode', 'a restart'] as const;

it.each(WAYS)('after %s, submitted readings have their labels, and what the clocked meter asks for', async (way) => {
  const { engine } = await (await submitted()).ways[way]();
  expect(engine.source_heating).toMatchObject({ draft: 'Caldrix', o2: 'Testo' });
  expect(engine.data_heating).toMatchObject({ draft: -0.02, draft_captured: 1, gas_input_before: 80_000 });
  // The targets are read after another pass, so a target that came back must also survive being
  // worked out again.
  engine.checkHeatingTargets();
  expect(engine.targets_heating.pressure_manifold).toBeCloseTo(10);
  expect(engine.diagnostics_heating.pressure_manifold?.target_ref).toBe(0);
  expect(engine.gas_clock_time).toBe(36_000);
});

it.each(WAYS)('what was cleared or corrected after it was submitted stays so after %s', async (way) => {
  const { engine, job, ways } = await submitted();
  const { data_heating: data } = engine;
  Object.assign(data, { co_ambient: null, gas_leak_test_completed: false, pressure_manifold_before_captured: false });
  // Without `gas_input` nothing clocked counts either, so `clocked` in the record turns to null.
  // The pressure goes from 10 to 11 as a correction, not as something cleared.
  Object.assign(data, { gas_input: undefined, gas_input_before: undefined, pressure_manifold: 11 });
  engine.clearMeasurement('draft', true);
  engine.clearAllCombustion();
  const { engine: next } = await ways[way]();
  const { co_ambient, gas_leak_test_completed, draft, o2, coaf, gas_input } = next.data_heating;
  const left = [co_ambient, gas_leak_test_completed, draft, o2, coaf, gas_input];
  // What was cleared may be null, undefined or false by now, and all of these mean empty here.
  expect(left.filter(Boolean)).toEqual([]);
  expect(next.data_heating.pressure_manifold).toBe(11);
  expect(next.data_heating.pressure_manifold_before_captured).toBeFalsy();
  expect(next.source_heating).not.toHaveProperty('draft', 'Caldrix');
  // What is only missing, the cloud would bring back.
  expect(job.gas_furnace_system_test_in_data).toMatchObject({ co_ambient: null, o2: null, clocked: null });
});

it('coming back to a project leaves its submitted readings as they are stored', async () => {
  const { engine, job, ways } = await submitted();
  const before = structuredClone(job.gas_furnace_system_test_in_data);
  for (const way of WAYS) {
    const next = await ways[way]();
    // Each pass compares the gauges with the record again, so a value that shifts a little on
    // recalculation might be written only by a later one.
    for (let pass = 0; pass < 3; pass++) {
      next.engine.checkHeatingTargets();
      next.engine.typedReadings.keep();
    }
    // Read from `next`, because after a restart the engine works on a copy and `job` would still
    // be the first engine's record.
    expect(next.globals.projects['job'].gas_furnace_system_test_in_data).toEqual(before);
  }
  // A demo's are nobody's.
  gasFurnaceDemoData(engine);
  engine.typedReadings.keep();
  // Even a submission leaves the record alone while `demoReadings` has the gauges.
  engine.keepFurnaceReadings('test_in', 'combustion_measurements');
  expect(job.gas_furnace_system_test_in_data).toEqual(before);
  engine.endDemo();
  engine.data_heating.co_ambient = null;
  engine.typedReadings.keep();
  // Clearing is no submission: `time` stays as it was, and `co_ambient` is the one field that
  // differs.
  expect(job.gas_furnace_system_test_in_data).toEqual({ ...before, co_ambient: null });
});

it('unsaved readings are called lost with the project only where they do not come back', async () => {
  const { engine, ways } = await submitted('VUZO IEMF');
  const says = () => unsavedReadings(engine)?.includes('are lost');
  engine.data_heating.temperature_supply = 130;
  // This one stands in `engine.data`, outside the furnace's record, so it alone decides whether
  // the message speaks of a loss.
  engine.data.temperature_entering_dry_bulb = 75;
  engine.typedReadings.keep();
  expect(says()).toBe(true);
  engine.data.temperature_entering_dry_bulb = undefined;
  expect(says()).toBe(false);
  const { engine: next } = await ways['another project']();
  expect(next.data_heating).toMatchObject({ co_ambient: 12, temperature_supply: 130 });
});

it('a group that is submitted after another mode was chosen leaves the earlier groups as they are', async () => {
  const { engine, job } = await submitted('VUZO IEMF');
  engine.startOver();
  engine.data_heating.temperature_supply = 130;
  // The record is brought back before it is rewritten: 12 and 7 fill empty gauges, and 130, typed
  // since, stays. Otherwise the fields missing from the gauges would be stored as null.
  engine.keepFurnaceReadings('test_in', 'temperature_measurements');
  expect(job.gas_furnace_system_test_in_data).toMatchObject({ co_ambient: 12, o2: 7, temperature_supply: 130 });
  expect(engine.data_heating).toMatchObject({ co_ambient: 12, o2: 7, temperature_supply: 130 });
});

it('what a colleague has submitted, corrected or cleared is taken over, and stays with the next group', async () => {
  const { engine, job } = await submitted();
  const { data_heating: data } = engine;
  // As a sync takes it over.
  const theirs = { temperature_supply: 130, co_ambient: 15, draft: null, draft_captured: null };
  // A minute ahead still belongs to the present visit, since the absolute difference is what
  // counts.
  Object.assign(job.gas_furnace_system_test_in_data!, theirs, { time: Date.now() + 60_000 });
  // The colleague's record still has 10 here, as what counted before, so this is not among the
  // readings they changed and 11 stays.
  data.pressure_manifold = 11;
  engine.typedReadings.keep();
  expect(data).toMatchObject({ temperature_supply: 130, co_ambient: 15, o2: 7, pressure_manifold: 11 });
  expect([data.draft, engine.source_heating.draft].filter(Boolean)).toEqual([]);
  data.o2 = null;
  // The first `keep` took over the colleague's readings and stopped there. This one notes 11 and
  // the emptied `o2` in the record.
  engine.typedReadings.keep();
  data.temperature_return = 70;
  engine.keepFurnaceReadings('test_in', 'temperature_measurements');
  const all = { temperature_supply: 130, temperature_return: 70, co_ambient: 15, o2: null, pressure_manifold: 11 };
  expect(job.gas_furnace_system_test_in_data).toMatchObject(all);
});

it('a demo that was still on in another project leaves the submitted readings as they are', async () => {
  const { engine, job, globals } = await submitted();
  const before = structuredClone(job.gas_furnace_system_test_in_data);
  engine.resetDataHeating();
  engine.activateProject('other');
  gasFurnaceDemoData(engine);
  engine.activateProject('job');
  // The demo began in `other` and ends in `job`, so neither its values nor the gauges it had
  // replaced may pass for changes to `job`.
  engine.endDemo();
  engine.typedReadings.keep();
  expect(engine.data_heating).toMatchObject({ co_ambient: 12, o2: 7 });
  expect(globals.projects['job'].gas_furnace_system_test_in_data).toEqual(before);
});

it("what a program's first test has clocked steps aside with it", async () => {
  const { engine, ways } = await submitted('VUZO IEMF');
  engine.turnToTest('test_out');
  engine.checkHeatingTargets();
  expect([engine.gas_clock_time, engine.targets_heating.pressure_manifold_after]).toEqual([0, undefined]);
  const { engine: restarted } = await ways['a restart']();
  // The first engine has set the clocked values aside itself, while the restarted one has to get
  // them from what was stored.
  for (const one of [engine, restarted]) {
    one.turnToTest('test_in');
    expect([one.gas_clock_time, one.targets_heating.pressure_manifold_after]).toEqual([36_000, 10]);
  }
});

it.each(WAYS)('after %s, the next import does not mix with a flue gas that was captured', async (way) => {
  const { engine, ways } = await submitted();
  // The marks are submitted too, since after the return they are what holds off the import.
  for (const quantity of CAPTURED_COMBUSTION) engine.data_heating[captureMark(quantity)] = true;
  engine.keepFurnaceReadings('test_in', 'combustion_measurements');
  const { engine: next } = await ways[way]();
  // These differ from the stored 7 and 35, so the result shows which side has won.
  const channels = Object.entries({ O2: 3, CO: 99, CO2: 10 }).map(([description, value]) => ({
    type: { description },
    values: [{ value }],
  }));
  next.importData({ device: {}, channels, properties: [], type: { name: 'Flue Gas' } });
  expect([next.data_heating.o2, next.data_heating.coaf]).toEqual([7, 35]);
  next.clearAllCombustion();
  next.clearAllCombustionTesto();
  next.importData({ device: {}, channels, properties: [], type: { name: 'Flue Gas' } });
  expect([next.data_heating.o2, next.data_heating.coaf, next.data_heating.co2]).toEqual([3, 99, 10]);
});

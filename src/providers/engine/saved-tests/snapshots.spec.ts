/*
 * Drives the engine through saving a test and checks what ends up in the job, in storage and in
 * the engine afterwards. A test sets readings, targets or records in place, saves through a method
 * such as takeSnapshot or startSnapshot, and looks at job.tests and engine.savedTest. A record
 * finds its place in an existing project during the call, so many checks follow at once. Storage
 * and the announcement come later; tests about those take nextSave before they save, or poll with
 * vi.waitFor.
 */
import { describe, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { STAGING } from '../../global-vars/records';
import { loadDemoSet } from '../demo/demo-sets';
import { forgetDemo } from '../equipment/running-demo';
import { engineInProject } from '../fixtures/records.fixture';
import type { TestRecord } from './test-record';

/**
 * A program that keeps one test before the work and one after it, so a repeated test replaces the
 * earlier one instead of being added.
 */
const PROGRAM = 'RAZ';
const SNAPSHOT = 'A/C System Snapshot';
/**
 * A saved test with a title and no readings: nothing in it can be lost, so an incomplete test may
 * take its place.
 */
const old = (name: string) => ({ test_name: name });

const targets = { capacity_total: 24000 };
/** A cooling test with all that a program asks for. */
const COMPLETE = Object.fromEntries(
  [
    'temperature_suction_line_condenser',
    'temperature_liquid_line',
    'temperature_outdoor_dry_bulb',
    'temperature_entering_dry_bulb',
    'relative_humidity_entering',
    'temperature_leaving_dry_bulb',
    'relative_humidity_leaving',
    'power_ahu',
    'power_condenser',
    'capacity_total',
    'efficiency',
  ].map((key) => [key, 50]),
);

/** Takes its time, as a phone does. */
class SlowStore extends MemoryStore {
  /**
   * The write lands 5 ms late, so an announcement that does not wait for it would find nothing in
   * storage.
   */
  override async change(values: ReadonlyMap<string, unknown>): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, 5));
    await super.change(values);
  }
}

describe('a snapshot', () => {
  it('is in storage with its project when it is announced', async () => {
    const { engine, store, job, nextSave } = engineInProject({}, { store: new SlowStore() });
    Object.assign(engine.data, { pressure_evaporator: 118, superheat: 11 });
    const saved = nextSave();
    engine.takeSnapshot(SNAPSHOT, 'Open');
    // The record must have been copied during the call: this later 99 may not reach it, neither in
    // the engine nor in storage.
    engine.data.superheat = 99;
    await saved;

    const stored = await store.get<Record<string, { tests: TestRecord[] }>>('project_list');
    const run = await store.get<TestRecord[]>('temporary_test_references');
    // The same test stands in three places: in its project, in the list of the current run and in
    // the engine. The shared id shows that they are one test and not three.
    for (const record of [stored?.['job'].tests[0], run?.[0], engine.savedTest])
      expect(record).toMatchObject({ test_id: job.tests?.[0]['test_id'], testInfo: { data: { superheat: 11 } } });
  });

  it('of the quick tests keeps the plain facts of its system, whose record soon serves the next one', async () => {
    const { engine, globals, unit, nextSave } = engineInProject();
    Object.assign(unit, { heat_type: '90+ Furnace', photos: {} });
    const equipmentOf = async () => {
      const saved = nextSave();
      engine.takeSnapshotHeating('Gas Furnace Test');
      await saved;
      return engine.savedTest?.testInfo?.['equipment'];
    };
    // In an ordinary project the test holds no facts of its system. In the staging project it
    // keeps them, but without the photos.
    expect(await equipmentOf()).toBeUndefined();
    globals.projects[STAGING] = { equipmentKey: 'unit' };
    globals.activeProject = STAGING;
    expect(await equipmentOf()).toEqual({ heat_type: '90+ Furnace' });
  });

  it('of a heat pump that heats keeps no zone for the moisture of its air, which a report would judge', async () => {
    const { engine, globals, nextSave } = engineInProject();
    // Both modes are set, since the engine and the global state each hold one of their own.
    engine.mode = globals.mode = 'Heat Pump';
    const saved = nextSave();
    engine.takeSnapshot('Heat Pump: Heating Snapshot', 'Open');
    await saved;
    const { targets: kept } = engine.savedTest!.testInfo as unknown as { targets: object };
    expect(kept).not.toHaveProperty('relative_humidity_leaving_ideal_low');
    expect(kept).toHaveProperty('temperature_leaving_dry_bulb_ideal_low');
  });

  it('keeps a return duct leakage test of any project', async () => {
    // The program has a field of its own for this test; a project without a program puts it among
    // the other tests.
    for (const [type, field] of [
      [PROGRAM, 'return_duct_leakage_test'],
      ['', 'tests'],
    ]) {
      const { engine, store, nextSave } = engineInProject({ specialProjectType: type });
      const saved = nextSave();
      engine.saveTemporaryTest('Return Duct Leakage Test', 'Duct Test');
      await saved;
      const stored = await store.get<Record<string, Record<string, unknown>>>('project_list');
      // The field holds a single record in one case and a list in the other, so the text is
      // searched instead of a path.
      expect(JSON.stringify(stored?.['job'][field])).toContain('Return Duct Leakage Test');
    }
  });

  it.each(['job', undefined])('refused by the device is announced once there is room (project: %s)', async (active) => {
    class FullStore extends MemoryStore {
      full = true;
      override change(values: ReadonlyMap<string, unknown>): Promise<void> {
        return this.full ? Promise.reject(new Error('full')) : super.change(values);
      }
      /**
       * Both ways of writing have to fail, as the run's list may be appended to while the projects
       * are changed.
       */
      override append(key: string, item: unknown): Promise<void> {
        return this.full ? Promise.reject(new Error('full')) : super.append(key, item);
      }
    }
    vi.spyOn(console, 'warn').mockReturnValue();
    const store = new FullStore();
    const { engine, globals, told } = engineInProject({}, { store });
    globals.activeProject = active;
    const [refused, heard] = [vi.fn(), vi.fn()];
    globals.recordKeeper.writer.refused.subscribe(refused);
    engine.save.subscribe(heard);
    engine.takeSnapshot(SNAPSHOT);
    await vi.waitFor(() => expect(refused).toHaveBeenCalled());
    // A further attempt while the device is full reports its failure as false and does not reject,
    // and the test stays unannounced.
    expect(await globals.storeProjectStructure()).toBe(false);
    expect(heard).not.toHaveBeenCalled();
    // The next tap gets its answer as well.
    engine.takeSnapshot(SNAPSHOT);
    await vi.waitFor(() => expect(refused).toHaveBeenCalledTimes(2));
    // With room again, one successful write is enough to announce both waiting tests, and neither
    // is missing from the run's list.
    store.full = false;
    await globals.storeProjectStructure();
    await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(2));
    expect(await store.get('temporary_test_references')).toHaveLength(2);
    // The keeper has said it already.
    expect([refused.mock.calls.length, told]).toEqual([2, []]);
  });

  it('is not lost when several are taken in quick succession', async () => {
    const { engine, store } = engineInProject();
    // None of the three is awaited, so their writes overlap; one that overwrote another would
    // leave fewer than three.
    for (let i = 0; i < 3; i++) engine.takeSnapshot(SNAPSHOT);
    await vi.waitFor(async () => expect(await store.get('temporary_test_references')).toHaveLength(3));
  });

  // Test In belongs at index 0 and Test Out at index 1. With one test held, a Test Out finds
  // length 1, which is enough, and becomes the second. With none held, 0 is less than 1 and it is
  // turned away. Three held tests are too many for either kind, and the list stays as it was.
  it.each([
    { held: [], kind: 'Test In', then: ['new'] },
    { held: ['in'], kind: 'Test In', then: ['new'] },
    { held: ['in'], kind: 'Test Out', then: ['in', 'new'] },
    { held: ['in', 'out'], kind: 'Test In', then: ['new', 'out'] },
    { held: ['in', 'out'], kind: 'Test Out', then: ['in', 'new'] },
    { held: [], kind: 'Test Out', then: [] },
    { held: ['a', 'b', 'c'], kind: 'Test In', then: ['a', 'b', 'c'] },
  ] as const)('of a utility program: $held and a $kind give $then', ({ held, kind, then }) => {
    for (const take of ['takeSnapshot', 'takeSnapshotHeating'] as const) {
      const { engine, job } = engineInProject({ specialProjectType: PROGRAM, tests: held.map(old) });
      engine[take](SNAPSHOT, kind);
      // The new test is recognized by identity, because the record that is placed is the very
      // object that savedTest points to.
      expect(job.tests?.map((test) => (test === engine.savedTest ? 'new' : test['test_name']))).toEqual(then);
      // A test that found no place must not be left in savedTest, where it would pass for a saved
      // one.
      expect(Boolean(engine.savedTest)).toBe((then as readonly string[]).includes('new'));
    }
  });

  it('of a system leaves those of a furnace alone where these are only added, and goes to the office', () => {
    const { engine, job } = engineInProject({ specialProjectType: 'REDozezu - Midstream' });
    // The comma runs the save first and then reads the types, so each list shows the state after
    // that save.
    const typesAfter = (take: () => unknown): unknown[] => (take(), job.tests!.map(({ type }) => type));
    const [system, furnace] = [SNAPSHOT, 'Gas Furnace Data'];
    const testFurnace = () => engine.takeSnapshotHeating(furnace, 'Test In');
    const testSystem = () => engine.takeSnapshot(system, 'Test In');
    expect(typesAfter(testFurnace)).toEqual([furnace]);
    // The furnace test came first but has no place of its own, so the system's test takes index 0
    // and the furnace's moves behind it.
    expect(typesAfter(testSystem)).toEqual([system, furnace]);
    expect(typesAfter(testFurnace)).toEqual([system, furnace, furnace]);
    // The types alone cannot show that the second system test replaced the first one, so the
    // object is kept for comparison.
    const [first] = job.tests!;
    expect(typesAfter(testSystem)).toEqual([system, furnace, furnace]);
    expect(job.tests![0]).not.toBe(first);
  });

  it('never takes the place of one that holds more', () => {
    const job = {
      specialProjectType: PROGRAM,
      tests: [{ type: SNAPSHOT, testInfo: { data: { ...COMPLETE }, targets } }],
    };
    const { engine, told } = engineInProject(job);
    // A placed test is spliced into the existing array, so this reference also shows the list
    // after the second save.
    const { tests } = engine.globalVars.projectOf()!;
    expect(engine.startSnapshot('test in')).toBe(false);
    // The saved record has no id and a new one would bring one, so undefined proves that the old
    // test is still there.
    expect([told, tests![0].test_id]).toEqual([['Readings Missing'], undefined]);

    // Now the new test is complete itself, so nothing counts as missing and the different 99 may
    // replace the saved 50.
    Object.assign(engine.data, COMPLETE, { temperature_liquid_line: 99 });
    Object.assign(engine.targets, targets);
    expect(engine.startSnapshot('test in')).toBe(true);
    expect(tests![0].testInfo).toMatchObject({ data: { temperature_liquid_line: 99 } });
    // What comes now belongs to the test after the work.
    expect(engine.data).toMatchObject({ temperature_liquid_line: undefined, capacity_total: undefined });
  });

  // A title made of the kind of test and a time, in whatever local format, counts as a standard
  // one and is renewed. A word in front or a number behind makes it the technician's own, which
  // stays.
  it.each([
    ['test in', SNAPSHOT, `${SNAPSHOT} 12/29/2026, 7:35:07 PM`, false],
    ['test in', SNAPSHOT, `${SNAPSHOT}, Circuit 2 29.12.2026, 19:35:07`, false],
    ['test in', SNAPSHOT, `Attic ${SNAPSHOT} 12/29/2026, 7:35:07 PM`, true],
    ['test in', SNAPSHOT, `${SNAPSHOT} 2`, true],
    ['furnace', 'Gas Furnace Data', 'Gas Furnace Test Results - 12/29/2026, 7:35:07 p. m.', false],
    ['duct', 'Return Duct Leakage Test', 'Attic', true],
  ])(
    'of a %s takes over the notes of the "%s" in its place, and the title "%s": %s',
    (test, type, test_name, stays) => {
      const saved = { type, test_name, testInfo: { notes: 'Dog' } };
      const tests = test === 'duct' ? { return_duct_leakage_test: saved } : { tests: [saved] };
      const { engine, job } = engineInProject({ specialProjectType: PROGRAM, ...tests });
      if (test === 'furnace') engine.takeSnapshotHeating(type, 'Test In');
      else if (test === 'duct') engine.takeSnapshot(type, 'Duct Test');
      else engine.startSnapshot(test);
      const next = (test === 'duct' ? job.return_duct_leakage_test : job.tests![0]) as TestRecord;
      // The saved test had no id, so any id shows that a new record stands there, with the old
      // notes taken over.
      expect([next.test_id, next.testInfo['notes'], next.test_name === test_name]).toEqual([
        expect.any(String),
        'Dog',
        stays,
      ]);
    },
  );

  const LINES = { temperature_suction_line_condenser: 52, temperature_liquid_line: 95, power_factor: 0.95 };
  // Readings that are added do not make it a new test, nor do changes of the outdoor temperature
  // from the weather, the power factor or the rise, which was 130 - 70 = 60. A measured value that
  // differs does: the liquid line from 95 to 96, or the supply air from 130 to 131.
  it.each([
    ['cooling', { temperature_entering_dry_bulb: 75, voltage_l1: 230, power_factor: 0.9 }, true],
    ['cooling', { temperature_outdoor_dry_bulb: 91 }, true],
    ['cooling', { temperature_entering_dry_bulb: 75, temperature_liquid_line: 96 }, false],
    ['furnace', { co_ambient: 9, temperature_rise: 61 }, true],
    ['furnace', { temperature_supply: 131 }, false],
  ] as const)('of a %s that is saved again with %o keeps its time and title: %s', (side, since, stays) => {
    let now = Date.UTC(2027, 0, 4, 8);
    const { engine, job } = engineInProject({ specialProjectType: PROGRAM }, { clock: { now: () => now } });
    const save = () =>
      side === 'furnace' ? engine.takeSnapshotHeating('Gas Furnace Data', 'Test In') : engine.startSnapshot('test in');
    const readings = side === 'furnace' ? engine.data_heating : engine.data;
    if (side === 'furnace') Object.assign(readings, { temperature_supply: 130, temperature_return: 70 });
    else Object.assign(readings, LINES, { temperature_outdoor_dry_bulb: 90 });
    engine.source.temperature_outdoor_dry_bulb = 'Weather';
    save();
    const { test_name, timestamp_created } = job.tests![0];
    // Half an hour later, so a time that was renewed cannot equal the first one.
    now += 1_800_000;
    // The saved test is opened again before the change, so that the engine goes on from it and can
    // tell what is different.
    if (side === 'furnace') engine.openFurnaceTest('test_in');
    else engine.enterTestHalf('ac_system_test_in');
    // The readings are looked up again and not taken from the variable above, since opening a test
    // may put another object in their place.
    Object.assign(side === 'furnace' ? engine.data_heating : engine.data, since);
    save();
    const [test] = job.tests as TestRecord[];
    // The time stands in the record and in its testInfo, and the two must agree.
    const times = [test.timestamp_created, test.testInfo['timestamp_created']];
    expect(times).toEqual(Array(2).fill(stays ? timestamp_created : now));
    expect(test.test_name === test_name).toBe(stays);
  });

  it('of a Title 24 project, which has no test after the work, can be saved once more', () => {
    const { engine, job } = engineInProject({ specialProjectType: 'Title 24 - AOR' });
    const readings = { voltage_l1: 230, amperage_l1: 12, pressure_condenser: 300 };
    Object.assign(engine.data, readings, { pressure_condenser_captured: true });
    engine.source.pressure_condenser = 'Fieldpiece';
    // The readings stay on the gauges after the first save, so the second test holds them too. In
    // a utility program they would be emptied for the test after the work.
    for (const _time of [1, 2]) engine.startSnapshot('test in');
    expect(job.tests).toMatchObject([{ testInfo: { data: readings } }, { testInfo: { data: readings } }]);
  });

  // The total counts as derived when it equals supply minus return: 0.3 - (-0.2) = 0.5, so a
  // supply of 0.6 makes it 0.8. With a supply of 0.24 the difference is 0.44 and not 0.5, so the
  // total was measured by itself and stays.
  it.each([
    ['follows the two pressures that have given it', 0.3, 0.8],
    ['stays as it was measured by itself', 0.24, 0.5],
  ])('of a Title 24 project leaves a total static pressure that %s', (_, supply, total) => {
    const { engine } = engineInProject({ specialProjectType: 'Title 24 - AOR' });
    const readings = { return: -0.2, supply, total: 0.5 };
    for (const [which, value] of Object.entries(readings)) {
      const key = `pressure_static_${which as 'total'}_external` as const;
      // The three values are marked as captured in both cases, so nothing but the arithmetic can
      // tell the cases apart.
      Object.assign(engine.data, { [key]: value, [`${key}_captured`]: 1 });
      engine.source[key] = 'Testo';
    }
    engine.startSnapshot('test in');
    engine.data.pressure_static_supply_external = 0.6;
    engine.runCalculations();
    expect(engine.data.pressure_static_total_external).toBeCloseTo(total);
  });

  it('does not take over the notes of another unit', () => {
    const tests = [{ type: SNAPSHOT, testInfo: { notes: 'Dog', equipmentKey: 'earlier' } }];
    const { engine, job } = engineInProject({ specialProjectType: PROGRAM, tests });
    engine.startSnapshot('test in');
    // The new test still takes the place of the earlier one, as the list has one entry; just the
    // notes are not carried over.
    expect(job.tests).toMatchObject([{ testInfo: { notes: '' } }]);
  });

  it("completes the side of a contractor's checklist that it measured", () => {
    const { engine, job } = engineInProject({ specialProjectType: 'Brandvik - Package Heat Pump' });
    engine.takeSnapshot('Heat Pump: Heating Snapshot', 'Open');
    // Without a measured value the snapshot is saved but completes nothing.
    expect(job).not.toHaveProperty('heating_measurements_completed');
    // Emptied so that the next snapshot stands at index 0, which the job then records for the
    // heating side.
    job.tests = [];
    engine.data.temperature_entering_dry_bulb = 70;
    engine.takeSnapshot('Heat Pump: Heating Snapshot', 'Open');
    expect(job).toMatchObject({ heating_measurements_completed: true, heating_snapshot_index: 0 });
    expect(job).not.toHaveProperty('cooling_measurements_completed');
    // The readings and the mode are as before, so it is the name of the test that decides which
    // side is completed.
    engine.takeSnapshot('Heat Pump: Cooling Snapshot', 'Open');
    expect(job).toMatchObject({ cooling_measurements_completed: true, cooling_snapshot_index: 1 });
  });

  it('freezes the verdicts of a Title 24 test before the duct test starts over', () => {
    const { engine, job } = engineInProject({ specialProjectType: 'Title 24 - AOR' });
    // The tested value is text, as is the tonnage below, and is still compared as a number: 40
    // against a target of 60 passes.
    Object.assign(engine.title24.duct_test, { tested_cfm: '40', target_airflow: 60, leakage_rate: 6 });
    Object.assign(engine, { tonnage_nominal: '3' });
    engine.data.airflow = 1049;
    engine.startSnapshot('test in');
    expect(job.tests?.[0]).toMatchObject({
      testInfo: {
        title24: {
          duct_test: { leakage_rate: 6 },
          test_results: {
            duct_test_pass_non_compliant: 'Pass',
            airflow_pass_non_compliant: 'Fail',
            superheat_pass_non_compliant: '--',
          },
        },
      },
    });
    // The duct test is back at its initial values after the save. Verdicts worked out from the
    // engine later would miss the 40, so they have to be stored with the test.
    expect(engine.title24.duct_test).toMatchObject({ leakage_rate: 15, tested_cfm: undefined });
  });

  it('relates the measured capacity to the target', () => {
    const { engine, job } = engineInProject();
    engine.targets.capacity_total = 24000;
    engine.takeSnapshot(SNAPSHOT);
    engine.data.capacity_total = '18000';
    engine.takeSnapshot(SNAPSHOT);
    engine.targets.capacity_total = 0;
    engine.takeSnapshot(SNAPSHOT);
    const ratios = job.tests?.map((test) => (test as TestRecord).testInfo['system_efficiency_normalized']);
    // Without a measured capacity the ratio is 0, then 18000 / 24000 = 0.75 even from text. A
    // target of 0 gives no ratio at all instead of a division by zero.
    expect(ratios).toEqual([0, 0.75, undefined]);
  });
});

describe('"Save Snapshot"', () => {
  // Without an action a utility program and a Title 24 job save nothing, since it is not said
  // which test is meant. Elsewhere the mode chooses the kind of test, and the unit's heat type
  // makes a cooling test that of a heat pump; some project types keep the plain name regardless.
  it.each([
    { type: '', mode: 'efficiency', saved: SNAPSHOT },
    { type: '', mode: 'efficiency', heat: 'Heat Pump', saved: 'Heat Pump: Cooling Snapshot' },
    { type: '', mode: 'nist-efficiency-hp', saved: 'Non-Invasive Heat Pump: Heating Snapshot' },
    { type: '', mode: 'Refrigeration', saved: 'Refrigeration' },
    { type: '', mode: 'Gas Furnace', saved: 'Gas Furnace Data' },
    { type: '', mode: 'evacuation', saved: undefined },
    { type: 'Energy Star', mode: 'Gas Furnace', saved: SNAPSHOT },
    { type: 'DozidadUzede', mode: 'efficiency', heat: 'Heat Pump', saved: SNAPSHOT },
    { type: 'DozidadUzede', mode: 'Heat Pump', saved: 'Heat Pump: Heating Snapshot' },
    { type: PROGRAM, mode: 'efficiency', saved: undefined },
    { type: PROGRAM, mode: 'efficiency', action: 'test in', saved: SNAPSHOT },
    { type: 'Title 24 - RNC', mode: 'efficiency', saved: undefined },
  ])('saves $saved for "$type" in $mode after $action', ({ type, mode, heat, action, saved }) => {
    const { engine, globals, job, unit } = engineInProject({ specialProjectType: type });
    globals.mode = mode;
    unit.heat_type = heat;
    engine.startSnapshot(action);
    expect(job.tests?.[0]?.['type']).toBe(saved);
  });

  // Two tests are the limit here. Unlike in a utility program, a further one does not replace the
  // first but is refused with a message.
  it('refuses a third Title 24 test', () => {
    const { engine, job, told } = engineInProject({
      specialProjectType: 'Title 24 - AOR',
      tests: [old('a'), old('b')],
    });
    engine.startSnapshot('test in');
    expect(told).toEqual(['Not allowed']);
    expect(job.tests).toHaveLength(2);
  });

  it('makes a project for a test that belongs to none, and keeps the measured system', async () => {
    const { engine, globals, nextSave } = engineInProject(
      {},
      { position: async () => ({ latitude: 1, longitude: 2 }) },
    );
    globals.activeProject = undefined;
    // Set in the engine alone, so it shows that making the new project does not replace the
    // measured system by an empty one.
    engine.refrigerant = { name: 'R22', hex: '#0f0' };
    const saved = nextSave();
    engine.startSnapshot();
    await saved;
    // The key is read after the save, because the project is created and made active on the way.
    const project = globals.projects[globals.activeProject ?? ''];
    expect(project.name).toMatch(/^System Test /);
    expect(project.tests).toEqual([engine.savedTest]);
    expect(project.tests?.[0]['testInfo']).toMatchObject({ refrigerant: { name: 'R22' } });
    expect(globals.siteOf()).toMatchObject({ site_name: 'Site 3', latitude: 1, longitude: 2 });
    expect(globals.equipmentOf()).toMatchObject({ name: 'System 3' });
  });
});

it('each later test of a system has what its return duct loses, also after its readings were cleared', () => {
  const { engine, job } = engineInProject({ specialProjectType: 'efficiency' });
  const saved = () => {
    engine.startSnapshot();
    return engine.savedTest?.testInfo['data'];
  };
  Object.assign(job, { capacity_loss: 15.8, airflow_loss: 9.1, leakage_at_25_pa: true });
  // The cleared readings no longer hold the losses, so the results below have to come from the
  // job's own fields: capacity_loss gives duct_test_capacity_loss, and airflow_loss gives
  // duct_test_duct_leakage.
  engine.beginReadings();
  const results = { duct_test_capacity_loss: 15.8, duct_test_duct_leakage: 9.1 };
  expect(saved()).toMatchObject({ ...results, duct_test_duct_leakage_at_25_pa: true });
});

it('notes where the phone is when a test is saved, but not in a demo, and asks nobody for permission', () => {
  const position = vi.fn(async () => ({ latitude: 1, longitude: 2 }));
  const { engine } = engineInProject({}, { position });
  loadDemoSet(engine, 'normal');
  engine.startSnapshot();
  // Nothing is awaited here or below, so the position has to be asked for during the save itself.
  expect(position).not.toHaveBeenCalled();
  forgetDemo(engine);
  engine.startSnapshot();
  // One call in all, from the save after the demo. Its argument true is what keeps the phone from
  // asking for permission.
  expect(position.mock.calls).toEqual([[true]]);
});

/*
 * Checks when a rating and targets entered after a test was saved are taken into that test, and
 * when they must leave it alone. A helper builds a project with one saved test and hands out the
 * live records, so each case can change the unit directly and then look at the same saved object.
 * What changed is found by calling noteTargets before the change and the function it returns
 * afterwards; that list goes to takeEntries. The first cases expect new targets, faults and
 * verdicts, the last table expects none.
 */
import { expect, it } from 'vitest';
import { writeDate } from '../../global-vars/dates';
import { keepTestedUnit } from '../equipment/earlier-unit';
import type { EquipmentRecord, TestMode } from '../../global-vars/records';
import { createEngine } from '../create-engine';
import { takeCorrections, takeEntries } from '../equipment/active-system';
import { followInOtherProjects } from '../equipment/other-projects';
import { noteTargets } from './entered-targets';

const READINGS = {
  temperature_outdoor_dry_bulb: 95,
  temperature_entering_dry_bulb: 75,
  relative_humidity_entering: 50,
  temperature_leaving_dry_bulb: 56,
  relative_humidity_leaving: 85,
  pressure_evaporator: 118,
  pressure_condenser: 365,
  temperature_suction_line_condenser: 52,
  temperature_liquid_line: 101,
  airflow: 1150,
};
const USUAL = { superheat_non_fixed: 10, subcooling_non_fixed: 10 };

/**
 * The air leaves 25 °F warmer than it enters, which marks the test as one of heating.
 */
const HEATING = {
  ...READINGS,
  temperature_outdoor_dry_bulb: 40,
  temperature_entering_dry_bulb: 70,
  temperature_leaving_dry_bulb: 95,
  relative_humidity_leaving: 20,
  pressure_evaporator: 90,
  pressure_condenser: 330,
  temperature_suction_line_condenser: 35,
};

/** A project whose test is saved, with a subcooling of 8.7 °F. */
async function tested(specialProjectType: string, mode: TestMode = 'efficiency', readings = READINGS) {
  const { engine, globals } = createEngine();
  globals.mode = engine.mode = mode;
  const system = { tonnage_nominal: '3', metering_device: 'TXV', efficiency_seasonal: '13-16', targets: { ...USUAL } };
  // The project refers to this same object by its key, so a case that changes `unit` changes what
  // the engine reads as the system's record.
  const unit: EquipmentRecord = (globals.equipment['unit'] = { ...system, refrigerant: { name: 'R410A' } });
  globals.projects['job'] = { specialProjectType, equipmentKey: 'unit', siteKey: 'staging', tests: [] };
  engine.activateProject('job');
  takeEntries(engine);
  Object.assign(engine.data, readings);
  engine.runCalculations();
  engine.runCalculations();
  engine.takeSnapshot('A/C System Snapshot');
  return { engine, globals, unit, saved: globals.projects['job'].tests![0].testInfo! };
}
type Tested = Awaited<ReturnType<typeof tested>>;

/**
 * Puts a new targets object in place instead of changing the old one, so a shallow copy of a unit
 * can be passed without altering the unit it was copied from.
 */
const enter = (system: EquipmentRecord): void => {
  const targets = { ...system.targets, subcooling_non_fixed: 14, temperature_difference_condenser: 15 };
  Object.assign(system, { efficiency_seasonal: '17+', targets });
};

it.each(['Title 24 - AOR', 'Energy Star'])(
  'the test of a project "%s" goes by what was entered since',
  async (type) => {
    const { engine, globals, unit, saved } = await tested(type);
    // The range 13-16 counts as its middle, (13 + 16) / 2 = 14.5, and the subcooling target is the
    // usual 10.
    expect(saved).toMatchObject({ targets: { efficiency_seasonal: 14.5, subcooling: 10 } });
    const live = structuredClone(engine.data);
    // Must come before the change, or there would be no difference to tell.
    const entered = noteTargets(globals, 'job');
    enter(unit);
    takeEntries(engine, entered());
    // The subcooling of 8.7 lies 1.3 below the old target but 5.3 below the new one of 14, hence
    // the undercharge and the failed check. A rating of 17+ counts as 17.
    expect(saved).toMatchObject({
      efficiency_seasonal: '17+',
      targets: { efficiency_seasonal: 17, subcooling: 14, temperature_difference_condenser: 15 },
      diagnostics: { multi_point_analysis: [{ title: 'Refrigerant Undercharge' }] },
      ...(type !== 'Energy Star' && { title24: { test_results: { subcool_pass_non_compliant: 'Fail' } } }),
    });
    // Judging the saved test puts its readings into the engine for a while; the live ones must be
    // back afterwards.
    expect(engine.data.subcooling).toBe(live.subcooling);
    // No entered targets are passed this time, so the new device alone has to bring the other
    // subcooling target.
    unit.metering_device = 'Piston';
    takeEntries(engine);
    expect(saved).toMatchObject({ metering_device: 'Piston', targets: { subcooling: 20 } });
  },
);

it("a program's test of a heat pump that heated is judged as the screen judges it", async () => {
  const { engine, unit, saved } = await tested('Energy Star', 'Heat Pump', HEATING);
  // Two corrections at once: the tonnage rescales the test, then the rating is taken in. Both have
  // to judge the readings as heating, although a program files the test as one that cools.
  Object.assign(unit, { efficiency_seasonal: '17+', tonnage_nominal: '3.5' });
  takeEntries(engine, ['efficiency_seasonal']);
  const { diagnostics, targets } = engine;
  expect(saved).toMatchObject({
    targets: { efficiency_seasonal: 17, pressure_condenser: targets.pressure_condenser },
    diagnostics: { multi_point_analysis: diagnostics.multi_point_analysis },
  });
});

const BENCHMARK = { timestamp: 1, mode: 'efficiency', benchmark: {} };
/**
 * Plays a form that is open while `change` happens: targets are noted first, then compared, then
 * taken to other projects and to the active one.
 */
const atForm = (project: string, change: (tested: Tested) => void) => async (all: Tested) => {
  const entered = noteTargets(all.globals, project);
  change(all);
  // The key is read after the change, so a case that gives the project another unit goes on with
  // the new one.
  const [changed, { equipmentKey = '' }] = [entered(), all.globals.projects[project]];
  await followInOtherProjects(all.engine, equipmentKey, changed);
  takeEntries(all.engine, changed);
};

it.each<[string, (tested: Tested) => Promise<void> | void]>([
  [
    'a benchmark',
    ({ engine, unit }) => {
      enter(unit);
      unit.benchmarks = [BENCHMARK];
      engine.setActiveDisplay();
    },
  ],
  [
    'a benchmark that was set while a form lay open',
    atForm('job', ({ unit }) => {
      enter(unit);
      unit.benchmarks = [{ ...BENCHMARK }];
    }),
  ],
  [
    'the end of a benchmark',
    async (all) => {
      // Entered before the form notes the targets, so that only the end of the benchmark falls
      // within its time.
      enter(all.unit);
      all.unit.benchmarks = [{ ...BENCHMARK }];
      await atForm('job', ({ globals }) => globals.clearBenchmark())(all);
    },
  ],
  [
    'a correction from the cloud',
    ({ engine, unit }) => {
      enter(unit);
      takeCorrections(engine, ['efficiency_seasonal']);
    },
  ],
  [
    'a later visit',
    async (all) => {
      const { engine, globals, unit } = all;
      // A day ahead, so the visit is certainly later than the test just saved.
      const created_timestamp = writeDate(new Date(Date.now() + 24 * 3_600_000));
      // Shares the unit with the first project but has no tests, so the saved test could be
      // reached only through the other project.
      globals.projects['later'] = { ...globals.projects['job'], created_timestamp, tests: [] };
      engine.activateProject('later');
      await atForm('later', () => enter(unit))(all);
    },
  ],
  [
    'another unit of the same project',
    async (all) => {
      const { engine, globals } = all;
      globals.equipment['second'] = { tonnage_nominal: '3', targets: { ...USUAL } };
      // Notes whose the saved test is while the project still names the first unit; the key
      // changes only afterwards.
      keepTestedUnit(globals, 'job', 'second');
      engine.beginUnit();
      globals.projects['job'].equipmentKey = 'second';
      await atForm('job', () => enter(globals.equipment['second']))(all);
    },
  ],
  [
    'a form that was open while the next unit began',
    atForm('job', ({ globals }) => {
      // A copy under another key: the first unit keeps its own rating and targets.
      globals.equipment['better'] = { ...globals.equipment['unit'] };
      enter(globals.equipment['better']);
      globals.projects['job'].equipmentKey = 'better';
    }),
  ],
])('%s changes no saved test', async (_, happens) => {
  // A program's test would take such entries, as the cases above show, so it is the circumstance
  // in each row that has to prevent it.
  const all = await tested('Title 24 - AOR');
  // The test of a unit that was left also notes whose it is.
  const judged = () => ['efficiency_seasonal', 'targets', 'diagnostics', 'title24'].map((part) => all.saved[part]);
  // Cloned, since the parts are live objects and a correction would otherwise change both sides of
  // the comparison.
  const before = structuredClone(judged());
  await happens(all);
  expect(judged()).toEqual(before);
});

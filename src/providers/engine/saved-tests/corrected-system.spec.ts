/*
 * Checks that naming or correcting a system's tonnage, type or metering device also corrects the
 * results in its saved tests, while measured readings stay as taken. Most cases build an engine, a
 * project and its unit with `title24`, put a saved test into the project, change the unit's record
 * and let `takeEntries` carry the change over. The expectations then look at the same saved
 * object, so the correction has to happen in place. Where faults matter, `answerCall` and
 * `coolingInfo` produce the saved test, so that its faults are ones the engine itself has found.
 * The saved test must be in the project before `takeEntries` runs.
 */
import { expect, it } from 'vitest';
import { writeDate } from '../../global-vars/dates';
import { createEngine } from '../create-engine';
import { takeCorrections, takeEntries } from '../equipment/active-system';
import { followInOtherProjects } from '../equipment/other-projects';
import { answerCall, type ServiceCall } from '../fixtures/service-call.fixture';
import { coolingInfo } from './test-info';
import { saveTitle24 } from './title24-load-save';

/**
 * At 3 tons the limit of 180 is 60 per ton, and 118 passes. At 1.5 tons the limit drops to 90, and
 * the same 118 fails.
 */
const DUCTS = { duct_test_type: 'cooling', tested_cfm: 118, target_airflow: 180, pass_non_compliant: 'Pass' };

function title24(ducts: object = DUCTS) {
  const { engine, globals } = createEngine();
  const equipment = (globals.equipment['unit'] = { tonnage_nominal: '3' as string | undefined });
  // The duct form is spread twice, so the project and its saved test hold separate copies. With
  // one shared object, a correction of the first would hide that the second was left out.
  const project = (globals.projects['job'] = {
    specialProjectType: 'Title 24 - AOR',
    equipmentKey: 'unit',
    title24: { project_information: { airflow: true } },
    title24_duct_test: { ...ducts },
    tests: [
      {
        testInfo: {
          tonnage_nominal: '3',
          targets: { airflow: 1050 },
          data: { airflow: 900 },
          title24: { duct_test: { ...ducts }, test_results: { airflow_pass_non_compliant: 'Fail' } },
        },
      },
    ],
  });
  globals.activeProject = 'job';
  return { engine, equipment, project, saved: project.tests[0].testInfo };
}

// The two verdicts turn in opposite directions. The airflow target is 350 per ton, so 900 fails
// against 1050 but passes against 525, while the leakage of 118 fits under 180 but not under 90.
it('the limits of the energy code follow a corrected tonnage, also in the saved test', () => {
  const { engine, equipment, project, saved } = title24();
  equipment.tonnage_nominal = '1.5';
  takeEntries(engine);
  const corrected = { target_airflow: 90, pass_non_compliant: 'Fail' };
  expect(project.title24_duct_test).toMatchObject(corrected);
  expect(saved).toMatchObject({
    tonnage_nominal: '1.5',
    targets: { airflow: 525 },
    title24: {
      duct_test: corrected,
      test_results: { duct_test_pass_non_compliant: 'Fail', airflow_pass_non_compliant: 'Pass' },
    },
  });
});

// The engine has to work on the tests of `job` while `next` is open, so whatever it borrows for
// that must be put back. The open project has a 2-ton unit and an airflow of its own, which makes
// any leftover of the other system show up.
it('correcting the system of another project corrects its tests, and nothing on the screen', async () => {
  const { engine, equipment, saved } = title24();
  const { globalVars: globals } = engine;
  globals.equipment['next'] = { tonnage_nominal: '2' };
  globals.projects['next'] = { specialProjectType: 'efficiency', equipmentKey: 'next', tests: [] };
  engine.activateProject('next');
  engine.data.airflow = 700;
  engine.runCalculations();
  // Cloned, because the engine may change these objects in place: a mere reference would equal
  // itself whatever had happened.
  const present = () => {
    const { data, targets, diagnostics, tonnage_nominal, title24: forms } = engine;
    return structuredClone([data, targets, diagnostics, tonnage_nominal, forms, globals.mode, globals.activeProject]);
  };
  // `job` is taken out since its tests are meant to change; every other project must equal its
  // clone afterwards.
  const { job, ...others } = globals.projects;
  const before = structuredClone([others, globals.equipment['next']]);
  const onScreen = present();
  equipment.tonnage_nominal = '1.5';
  await followInOtherProjects(engine, 'unit');
  const test_results = { airflow_pass_non_compliant: 'Pass', duct_test_pass_non_compliant: 'Fail' };
  expect(saved).toMatchObject({ tonnage_nominal: '1.5', targets: { airflow: 525 }, title24: { test_results } });
  expect(job.title24_duct_test).toMatchObject({ target_airflow: 90 });
  expect(present()).toEqual(onScreen);
  expect([others, globals.equipment['next']]).toEqual(before);
});

// A tonnage of 1 as a number marks a system that nobody has named, whereas the string '2' is
// somebody's choice. The first follows the unit to 3 tons: 3 × 400 = 1200 and 3 × 12,000 = 36,000.
// The second keeps 800 and 24,000, unless the test belongs to a checklist. The measured airflow of
// 1150 and the superheat target stay in all three cases.
it.each([
  ['an ordinary test before anybody has named the tonnage', 1, {}, 1200, 36_000],
  ['an ordinary test of another tonnage', '2', {}, 800, 24_000],
  ['a checklist’s test', '2', { energystar: {} }, 1200, 36_000],
] as const)('what %s has worked out of it', (_, tonnage_nominal, program, airflow, capacity_nominal) => {
  const { engine, equipment, project } = title24();
  const tons = Number(tonnage_nominal);
  const test = { tonnage_nominal, capacity_nominal: 12_000 * tons, data: { airflow: 1150 }, ...program };
  const saved = { ...test, targets: { airflow: 400 * tons, superheat: 12 } };
  Object.assign(project, { specialProjectType: undefined, tests: [{ testInfo: saved }] });
  equipment.tonnage_nominal = '3';
  takeEntries(engine);
  expect(saved).toMatchObject({ capacity_nominal, data: { airflow: 1150 }, targets: { airflow, superheat: 12 } });
});

// Each case gives the engine the opposite weather of the day of the test. Judged by the present
// dew point, the dry test could gain a fault and the humid one could lose its `low_airflow`.
it.each([
  ['dry', 30, 60, []],
  ['humid', 60, 30, ['low_airflow']],
])('a test in %s air is judged by its own weather when its tonnage is corrected', (_, then, now, faults) => {
  const { engine, equipment, project } = title24();
  const tested = answerCall({
    tons: null,
    outdoor: 100,
    dewPoint: then,
    returnAir: 76,
    humidity: null,
    supplyAir: 52.3,
    gauges: [118, 412],
    suctionLine: 49,
    liquidLine: 109,
  });
  const saved = coolingInfo(tested, 'A/C System Snapshot', 0, undefined) as Pick<typeof tested, 'diagnostics'>;
  Object.assign(project, { specialProjectType: undefined, tests: [{ testInfo: saved }] });
  const weather = (engine.weather = { currently: { dewPoint: now } });
  equipment.tonnage_nominal = '2';
  takeEntries(engine);
  expect(saved).toMatchObject({ tonnage_nominal: '2' });
  expect(saved.diagnostics.multi_point_analysis?.map(({ type }) => type)).toEqual(faults);
  // Compares identity, not content: the engine must get back the very weather object it had before
  // the saved test was judged.
  expect(engine.weather).toBe(weather);
});

// These calls have no gauge readings, so the faults rest on air and line temperatures alone.
// Judging anew replaces the diagnostics, and a fault that the engine could not find again from the
// saved readings would vanish.
it.each([
  ['low_airflow', { outdoor: 17, returnAir: 70, supplyAir: 95, suctionLine: 5, liquidLine: 80 }],
  ['refrigerant_overcharge', { outdoor: 46, returnAir: 72, supplyAir: 99, suctionLine: 38, liquidLine: 73 }],
])('a test in heating without gauges keeps its faults when its tonnage is corrected: %s', (fault, readings) => {
  const { engine, equipment, project } = title24();
  const tested = answerCall({ ...readings, mode: 'nist-efficiency-hp', tons: null });
  const type = 'Non-Invasive Heat Pump: Heating Snapshot';
  const saved = coolingInfo(tested, type, 0, undefined) as Pick<typeof tested, 'diagnostics'>;
  Object.assign(project, { specialProjectType: undefined, tests: [{ testInfo: saved }] });
  // Reads `saved.diagnostics` at each call, because `judgeAnew` puts a new object there; a list
  // fetched once would go on showing the old faults.
  const faults = () => saved.diagnostics.multi_point_analysis?.map((one) => one.type);
  expect(faults()).toContain(fault);
  equipment.tonnage_nominal = '2';
  takeEntries(engine);
  expect(saved).toMatchObject({ tonnage_nominal: '2' });
  expect(faults()).toContain(fault);
});

// The liquid line is at 49 with 88 outdoors, which counts as a fault in a split system but is
// normal for a mini-split. In the first case the test must hold on to its own type although the
// unit now says Split; in the second it must take over the type that was named later.
it.each([
  ['when the next unit is a larger split system', 'Mini-split', 'Split', '3'],
  ['once somebody says what it is', 'Split', 'Mini-split', '1'],
])('the thin line of a mini-split is no fault in its saved test %s', (_, system, system_type, tonnage_nominal) => {
  const { engine, equipment, project } = title24();
  const tested = answerCall({
    mode: 'nist-efficiency',
    system,
    device: 'EXV',
    tons: null,
    outdoor: 88,
    supplyAir: 54,
    suctionLine: 52,
    liquidLine: 49,
  });
  const saved = coolingInfo(tested, 'A/C System Snapshot', 0, undefined) as Pick<typeof tested, 'diagnostics'>;
  Object.assign(project, { specialProjectType: undefined, tests: [{ testInfo: saved }] });
  Object.assign(equipment, { system_type, tonnage_nominal });
  takeEntries(engine);
  expect(saved).toMatchObject({ tonnage_nominal });
  expect(saved.diagnostics.multi_point_analysis?.map(({ type }) => type)).not.toContain('liquid_line_below_ambient');
  expect(engine.system_type).toBe(system_type);
});

const DENVER = { atmosphere: 12.2, outdoor: 88, supplyAir: 56, gauges: [118, 338], suctionLine: 52, liquidLine: 98 };
const THIN_LINE = { mode: 'nist-efficiency', outdoor: 88, supplyAir: 54, suctionLine: 52, liquidLine: 49 } as const;
/**
 * Shares the mode and outdoor temperature of `THIN_LINE`, but its liquid line of 28 lies 60
 * degrees below the outdoor air instead of 39.
 */
const LEAKED = { ...THIN_LINE, system: 'Mini-split', supplyAir: 62, suctionLine: 54, liquidLine: 28 };
const WARM_LIQUID = {
  mode: 'Heat Pump',
  device: 'Piston',
  outdoor: 47,
  returnAir: 70,
  supplyAir: 97.5,
  gauges: [107, 337],
  suctionLine: 45,
  liquidLine: 93.5,
};
/**
 * With a measured airflow, `followEstimate` stops after the estimates themselves, so what was
 * worked out from the 1600 is not scaled.
 */
const MUCH_AIR = {
  mode: 'nist-efficiency',
  outdoor: 88,
  supplyAir: 64,
  suctionLine: 55,
  liquidLine: 98,
  airflow: 1600,
};

// The tonnage goes from unnamed to 5 by mistake and then to 3. The outcome has to match a test
// that was taken with 3 tons and the right system type from the start, so nothing of the detour
// may remain.
it.each<[string, ServiceCall, string?]>([
  ['high up', DENVER as ServiceCall],
  ['of a mini-split that nobody had named', THIN_LINE, 'Mini-split'],
  ['of a mini-split that has leaked', LEAKED, 'Mini-split'],
  ['of a heat pump that heats with a piston', WARM_LIQUID as ServiceCall],
  ['whose airflow was measured, and could not be estimated', MUCH_AIR as ServiceCall],
])('after a slip, a corrected test %s says what it would have said at once', (_, call, system_type = 'Split') => {
  const { engine, equipment, project } = title24();
  const tested = (known: ServiceCall) => {
    const phone = answerCall({ ...call, ...known });
    Object.assign(phone, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
    Object.assign(phone.data, { power_condenser: 2400, power_ahu: 400 });
    // Power readings are entered after `answerCall` has returned, so the engine must calculate
    // again before `coolingInfo` takes over the results.
    for (let pass = 0; pass < 2; pass++) phone.runCalculations();
    return coolingInfo(phone, 'A/C System Snapshot', 0, undefined) as Pick<
      typeof phone,
      'data' | 'targets' | 'diagnostics'
    >;
  };
  // Reduces a test to what it tells the technician, since the numbers may differ slightly after
  // scaling. `hasRating` matters because the wrong size may leave no efficiency, which must then
  // come back with the right one. Findings and bands are sorted, but the order of `faults` counts.
  const said = ({ data, targets, diagnostics }: ReturnType<typeof tested>) => ({
    faults: diagnostics.multi_point_analysis?.map(({ type }) => type),
    findings: diagnostics.single_point_analysis?.map(({ type }) => type).sort(),
    hasRating: Number(data.efficiency_seasonal) > 0,
    bands: Object.keys(targets)
      .filter((key) => key.endsWith('_ideal_low'))
      .sort(),
  });
  const saved = tested({ tons: null });
  Object.assign(project, { specialProjectType: undefined, tests: [{ testInfo: saved }] });
  for (const tonnage_nominal of ['5', '3']) {
    Object.assign(equipment, { system_type, tonnage_nominal });
    takeEntries(engine);
  }
  expect(said(saved)).toEqual(said(tested({ tons: 3, system: system_type })));
});

// The saved tonnage is set to the unit's own 3, so the metering device is the change that has to
// trigger a new judgement.
it('a fault of an expansion valve is gone from a saved test once the system turns out to have none', () => {
  const { engine, equipment, project } = title24();
  const gauges: ServiceCall['gauges'] = [127, 453];
  const air = { outdoor: 101, returnAir: 73, humidity: 61, supplyAir: 56 };
  const tested = answerCall({ ...air, gauges, refrigerant: 'R32', suctionLine: 48.4, liquidLine: 118 });
  const saved = coolingInfo(tested, 'A/C System Snapshot', 0, undefined) as Pick<typeof tested, 'diagnostics'>;
  Object.assign(saved, { energystar: {}, tonnage_nominal: '3' });
  Object.assign(project, { specialProjectType: 'Energy Star', tests: [{ testInfo: saved }] });
  const faults = () => saved.diagnostics.multi_point_analysis?.map(({ type }) => type);
  expect(faults()).toContain('txv_bulb_loose');
  Object.assign(equipment, { metering_device: 'Piston' });
  takeEntries(engine);
  expect(saved).toMatchObject({ metering_device: 'Piston' });
  expect(faults()).not.toContain('txv_bulb_loose');
});

// The saved target already equals the design airflow of 1200, so the airflow target need not move.
// The range must still appear, as it was missing while the tonnage was the unnamed 1.
it('a test has a range for its sensible heat ratio once the tonnage is chosen, though only the design airflow was known', () => {
  const { engine, equipment, project } = title24();
  const saved = { tonnage_nominal: 1, data: { airflow: 1150 }, targets: { airflow: 1200 } };
  Object.assign(project, { specialProjectType: undefined, tests: [{ testInfo: saved }] });
  Object.assign(equipment, { airflow_rated: 1200 });
  takeEntries(engine);
  expect(saved.targets).toHaveProperty('sensible_heat_ratio_ideal_low');
});

// Both verdicts start as Pass under an expansion valve. With a piston the charge is judged by
// superheat, so subcooling loses its verdict and the same 12 now fails.
it('the charge of a saved test is judged by the metering device that was corrected since', () => {
  const { engine, equipment, project } = title24();
  const data = { temperature_outdoor_dry_bulb: 95, temperature_entering_wet_bulb: 62.5, superheat: 12, subcooling: 10 };
  const results = { subcool_pass_non_compliant: 'Pass', superheat_pass_non_compliant: 'Pass' };
  const saved = {
    tonnage_nominal: '3',
    metering_device: 'TXV',
    targets: { superheat: 12, subcooling: 10 },
    data: { ...data, pressure_evaporator: 118, pressure_condenser: 340 },
    title24: { duct_test: {}, test_results: results },
  };
  Object.assign(project, { tests: [{ testInfo: saved }] });
  Object.assign(equipment, { metering_device: 'Piston' });
  const before = { ...engine.data };
  takeEntries(engine);
  expect(results).toEqual({ subcool_pass_non_compliant: '--', superheat_pass_non_compliant: 'Fail' });
  expect(saved).toMatchObject({ metering_device: 'Piston', data: { superheat: 12 } });
  // The saved superheat of 12 must not stay behind among the engine's live readings.
  expect(engine.data.superheat).toBe(before.superheat);
});

// Another project on the same unit half a year later closes the test to corrections, whereas one
// an hour later does not. A test with the unnamed 1 is still open after half a year, and its
// target becomes 1.5 × 350 = 525 rather than a multiple of the stored 1050.
it.each([
  ['an hour later', 1, 'unit', '3', '1.5'],
  ['half a year later', 183 * 24, 'unit', '3', '3'],
  ['half a year later, with its record from the cloud', 183 * 24, 'copy', '3', '3'],
  ['half a year later, as the first one to name the tonnage', 183 * 24, 'unit', 1, '1.5'],
] as const)('whether a correction reaches a test, with another project %s', (_, hours, equipmentKey, before, after) => {
  const { engine, equipment, project, saved } = title24();
  const { projects, equipment: systems } = engine.globalVars;
  const timestamp_created = new Date(2026, 11, 24, 9).getTime();
  Object.assign(saved, { tonnage_nominal: before, timestamp_created, metering_device: 'Piston' });
  Object.assign(project.tests[0], { timestamp_created });
  const kept = structuredClone([project.title24_duct_test, saved]);
  const created_timestamp = writeDate(new Date(timestamp_created + hours * 3_600_000));
  projects['next'] = { equipmentKey, created_timestamp, tests: [] };
  Object.assign(equipment, { cloud_id: 7, tonnage_nominal: '1.5', metering_device: 'TXV' });
  // Copied after `cloud_id` was set, so both records share it. That shared id is what ties the
  // later project to the same unit although its key differs.
  systems['copy'] = { ...equipment };
  engine.activateProject('job');
  expect(saved.tonnage_nominal).toBe(after);
  // The whole test is compared, so the piston must stay as well, although the unit now has a TXV.
  if (before === after) expect([project.title24_duct_test, saved]).toEqual(kept);
  else expect(saved.targets.airflow).toBe(525);
});

// Without a tonnage there is no limit to compare with, so the verdict is '--' and not a failure.
// Once 3 is named, the limit becomes 3 × 60 = 180 and the 118 passes.
it('a system whose tonnage nobody has named has no verdict until somebody does', () => {
  const { engine, equipment, project } = title24({ duct_test_type: 'cooling', tested_cfm: 118 });
  equipment.tonnage_nominal = undefined;
  takeEntries(engine);
  engine.data.airflow = 400;
  expect(project.title24_duct_test).not.toHaveProperty('target_airflow');
  engine.runCalculations();
  expect(engine.t24AirflowTest()).toBe('--');
  expect(engine.compareTargets(1200, 'airflow').target_ref).toBeUndefined();
  equipment.tonnage_nominal = '3';
  takeEntries(engine);
  expect(project.title24_duct_test).toMatchObject({ target_airflow: 180, pass_non_compliant: 'Pass' });
  expect(engine.compareTargets(1200, 'airflow').target_ref).toBe(0);
});

// With '1' the airflow target stays at 400, so a correction that looked for a changed number would
// miss it. Naming the tonnage must add the ideal range even then.
it.each(['1', '3'])('a saved test has an ideal airflow once somebody has named the tonnage, %s', (tonnage) => {
  const { engine, equipment, project } = title24();
  Object.assign(project, { specialProjectType: 'efficiency', tests: [] });
  equipment.tonnage_nominal = undefined;
  takeEntries(engine);
  engine.takeSnapshot('A/C System Snapshot');
  const saved = () => project.tests[0].testInfo.targets as Record<string, unknown>;
  expect(saved()).toMatchObject({ airflow: 400 });
  expect(saved()).not.toHaveProperty('airflow_ideal_low');
  equipment.tonnage_nominal = tonnage;
  takeEntries(engine);
  expect(saved()).toMatchObject({ airflow: 400 * Number(tonnage), airflow_ideal_low: expect.any(Number) });
});

// These limits depend on the measured airflow or the furnace, not on the tonnage. The readings and
// the output in the unit's form differ on purpose from the saved test, which must not pick them
// up.
it.each([
  ['airflow', { airflow: 600 }],
  ['heating', {}],
])('a duct test that goes by %s stays as it was saved', (duct_test_type, data) => {
  const ducts = { ...DUCTS, duct_test_type, btu_per_hour: 60_000 };
  const { engine, equipment, project, saved } = title24(ducts);
  Object.assign(engine.data, data);
  Object.assign(equipment, { tonnage_nominal: '1.5', title24: { system_information: { furnace_output: 20_000 } } });
  takeEntries(engine);
  expect(project.title24_duct_test).toEqual(ducts);
  expect(saved.title24.duct_test).toEqual(ducts);
});

it('a furnace’s output that is corrected on the measuring page stands in the system’s form, too', () => {
  const { engine, equipment } = title24();
  engine.title24.system_information.furnace_output = 40_000;
  saveTitle24(engine, 'furnace_output');
  expect(equipment).toMatchObject({ title24: { system_information: { furnace_output: 40_000 } } });
});

// Field names decide whether the engine looks at the record at all: with just `name` it stays at 3
// tons although the record already says 4. Once the tonnage is listed, the target follows to 4 ×
// 350 = 1400.
it('what the office has corrected counts at once, and what does not concern the engine leaves it alone', () => {
  const { engine, equipment } = title24();
  takeEntries(engine);
  equipment.tonnage_nominal = '4';
  takeCorrections(engine, ['name']);
  expect(engine.tonnage_nominal).toBe('3');
  takeCorrections(engine, ['name', 'tonnage_nominal']);
  expect([engine.tonnage_nominal, engine.targets.airflow]).toEqual(['4', 1400]);
});

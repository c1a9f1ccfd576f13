/*
 * Opens measuring pages with `openPage` and checks where their entries end up: in the engine's
 * readings, in the project's record or in the equipment record. The page, engine, project and
 * `vars` of one call work on the same state, so a test types on the page or sets the engine, and
 * then looks at the others. Two tests go through the combinations of test mode and circuit and
 * collect keys in a set, so that a failure names them together.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { hasReading } from '../../providers/engine/formulas/presence';
import { BluetoothConnect } from '../../providers/instruments/toolbox/bluetooth-connect';
import { DezoradConnect } from '../../providers/instruments/meters/clamp-meter/dezorad-connect';
import { TEST_MODES } from '../../providers/global-vars/records';
import type { PageName } from '../../providers/navigation/page-names';
import { changeMode, leaveFurnace } from '../../providers/project-template/start/change-mode';
import { MANOMETER } from '../../pages/measure/shared/manometer';
import { ReadingRow } from '../../pages/measure/shared/reading-row';
import { openPage, standInForBrowser } from './open-page.fixture';

// Runs while the file is loaded, and so before the first test opens a page.
standInForBrowser();

const AIR = { temperature_entering_dry_bulb: 75, temperature_leaving_dry_bulb: 55 };
const LINES = { temperature_suction_line_condenser: 51, temperature_liquid_line: 90, temperature_outdoor_dry_bulb: 85 };
const REFRIGERANT = { pressure_evaporator: 118, pressure_condenser: 300 };
const FURNACE = { specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' };

// The half is taken from `testSection`: 'ac_system_test_in' has to end as the snapshot 'test_in'.
// The last argument of `openPage` is the answer that a dialog gets, and 'back' at the end of
// `went` shows that the page was left after the submission.
it.each<PageName>([
  'VozModalSubpageOutdoorMeasurementsPage',
  'VozModalSubpageIndoorMeasurementsPage',
  'VozModalSubpageElectricalMeasurementsPage',
])('%s notes the readings of its own half of the work, and how the system is wired', async (name) => {
  for (const half of ['test_in', 'test_out']) {
    const records = { specialProjectType: 'RAZ', tests: [{}] };
    const params = { testSection: `ac_system_${half}` };
    const { page, engine, project, vars, went } = await openPage(name, params, records, 'Save Data As Is');
    Object.assign(engine.data, AIR, LINES, REFRIGERANT);
    await page.submit();
    const { snapshot_being_taken, test_in_outdoor_measurements_completed, test_out_outdoor_measurements_completed } =
      project;
    expect([snapshot_being_taken, went.at(-1)]).toEqual([half, 'back']);
    // Both flags are compared as booleans: for 'test_in' they are true and false, and an undefined
    // flag of the other half would fail as well.
    expect([test_in_outdoor_measurements_completed, test_out_outdoor_measurements_completed]).toEqual([
      half === 'test_in',
      half === 'test_out',
    ]);
    // What nobody has changed is confirmed by the page that shows it, and by no other.
    expect(vars.equipment['unit'].phase).toBe(name.includes('Electrical') ? 'Single' : undefined);
  }
});

/** All rows that a page has made, whatever it calls them. */
const rowsIn = (value: unknown): ReadingRow[] => {
  // A row is taken as it is. Lists and plain objects are searched, however deep; an instance of
  // another class gives nothing, so the search can't run in circles through objects that refer to
  // each other.
  if (value instanceof ReadingRow) return [value];
  const isList = Array.isArray(value) || (!!value && Object.getPrototypeOf(value) === Object.prototype);
  return isList ? Object.values(value).flatMap(rowsIn) : [];
};
/** Ticks and choices write into the engine by themselves: `engine.data.name = $event`, or `engine.data[hole.key] = …`. */
const WRITES = /engine\.data(?:\.(\w+)|\[(\w+)\.(\w+)]) = \$event/g;

// The markup of one page is a file of its own, the other's stands in its component, hence the two
// file types. It is read as text, so an input that writes into the engine is found only if it is
// spelled as `WRITES` expects.
it.each([
  ['VozModalSubpageIndoorMeasurementsPage', 'indoor/indoor-measurements.page.html'],
  ['VozModalSubpageOutdoorMeasurementsPage', 'outdoor/outdoor-measurements.page.ts'],
] as const)('%s: whatever can be typed in its rows is kept until a test holds it', async (name, file) => {
  const markup = readFileSync(join(import.meta.dirname, '../../pages/measure/cooling', file), 'utf8');
  const lost = new Set<string>();
  for (const mode of TEST_MODES)
    for (const circuit_number of ['', 2, 3, 4] as const) {
      const { page, engine, vars } = await openPage(name, {});
      // Mode and circuit are set before `ngOnInit` is called by hand, so that the page sets itself
      // up for this combination and not for the one it was opened with.
      Object.assign(engine, { mode, circuit_number });
      vars.mode = mode;
      page.ngOnInit();
      // Enters a value, then looks for its key in what the engine would hold for a test. If
      // nothing is held at all, the key counts as lost too.
      const type = (key: string, enter: () => unknown) => {
        enter();
        if (!(key in (engine.heldReadings()?.data ?? {}))) lost.add(key);
      };
      // The spread makes a plain object of the page. `rowsIn` would return an empty list for the
      // page itself, since that is an instance of its own class, and the test would pass without
      // having tried a row.
      for (const row of rowsIn({ ...page }).filter(({ readOnly }) => !readOnly)) {
        type(row.key, () => row.saveData(0.3));
        // Emptied again, so that the next row is tried without this value beside it.
        row.saveData(null);
      }
      if ('grills' in page) type('airflow', () => page.grills.saveGrill(engine.grills[0], 1200));
      // For `engine.data.name = $event`, `one` is 'name'. For `engine.data[hole.key] = $event`,
      // `each` is 'hole' and `field` is 'key', so the names are the `key` of the entries in
      // `page.holes`. The list in the page therefore has to be called like the loop variable with
      // an s.
      for (const [, one, each, field] of markup.matchAll(WRITES))
        for (const key of one ? [one] : page[`${each}s`].map((row: Record<string, string>) => row[field]))
          type(key, () => Object.assign(engine.data, { [key]: true }));
    }
  expect([...lost]).toEqual([]);
});

// Gives the rows a reading as if it were from before the work, then enters the second half of the
// test. A key that still has a reading afterwards would pass off an old value as a new one.
it.each([
  ['VozModalSubpageIndoorMeasurementsPage', 'indoor'],
  ['VozModalSubpageOutdoorMeasurementsPage', 'outdoor'],
] as const)('%s: no row has a reading from before the work in the test after it', async (name, group) => {
  const left = new Set<string>();
  for (const mode of TEST_MODES)
    for (const circuit_number of ['', 2, 3, 4] as const) {
      const { page, engine, vars } = await openPage(name, {}, { specialProjectType: 'RAZ', tests: [{}] });
      Object.assign(engine, { mode, circuit_number });
      vars.mode = mode;
      page.ngOnInit();
      // The keys depend on mode and circuit, so they are gathered anew for each combination, after
      // `ngOnInit`.
      const keys = rowsIn({ ...page }).map(({ key }) => key);
      for (const key of keys) engine.data[key] = 0.3;
      engine.enterTestHalf('ac_system_test_out', group);
      for (const key of keys) if (hasReading(engine.data[key])) left.add(key);
    }
  expect([...left]).toEqual([]);
});

it('how a system is wired counts as soon as it is chosen', async () => {
  const opened = await openPage('VozModalSubpageElectricalMeasurementsPage', {});
  // Only the name of the field is passed here; the test below looks up the whole entry in the
  // page's configuration.
  opened.page.choose({ field: 'electrical_capture_type' }, 'Power');
  expect(opened.vars.equipment['unit'].electrical_capture_type).toBe('Power');
  await opened.expectStored();
});

it('how a system is wired is still known after its record has been loaded anew', async () => {
  const { engine, page, vars } = await openPage('VozModalSubpageElectricalMeasurementsPage', {});
  const choose = (name: string, value: string) =>
    page.choose(
      page.configuration.find(({ field }: { field: string }) => field === name),
      value,
    );
  choose('phase', 'Three');
  choose('voltage_nominal', '208');
  choose('blower_motor_type', 'ECM');
  const readings = { voltage_l1: 208, voltage_l2: 208, voltage_l3: 208, amperage_l1: 10, amperage_l2: 10 };
  Object.assign(engine.data, readings, { amperage_l3: 10, power_factor: 1 });
  engine.setActiveDisplay();
  engine.runCalculations();
  // With three phases, 208 V × 10 A × √3 × power factor 1 is 3602.7, rounded to 3603. The number
  // shows that the calculation used the chosen wiring and not the single phase of the defaults.
  expect([engine.data.power_condenser, engine.data.power_factor_ahu]).toEqual([3603, 0.65]);
  // Also a choice that is the default.
  choose('phase_ahu', 'Single');
  expect(vars.equipment['unit']).toMatchObject({ phase: 'Three', phase_ahu: 'Single' });
});

// `observed` tells whether a Subject has a subscriber. Both have to be without one once the page
// is hidden, or a page out of sight would go on taking values from the meter.
it('a clamp meter is followed only while its page is in sight', async () => {
  const [data_device_observable550, disconnect_observable550] = [new Subject(), new Subject()];
  const bluetooth = { active_dezorad_device: { id: '' }, active_dezorad550_device: { id: 'meter' } };
  const { page } = await openPage('VozModalSubpageElectricalMeasurementsPage', {}, {}, '', [
    { provide: BluetoothConnect, useValue: bluetooth },
    { provide: DezoradConnect, useValue: { data_device_observable550, disconnect_observable550 } },
  ]);
  page.pageShown();
  expect(data_device_observable550.observed).toBe(true);
  page.meter.dezoradPower({ mode: 9, true_value: '430', true_units: 'W', sub1: null, sub2: null });
  page.pageHidden();
  expect([data_device_observable550.observed, disconnect_observable550.observed]).toEqual([false, false]);
  // The meter's id changes while the page is hidden and follows nothing, so it is `pageShown` that
  // has to drop the 430 W received earlier.
  bluetooth.active_dezorad550_device.id = '';
  page.pageShown();
  expect(page.meter.power).toBeNull();
});

// `pageShown` has to turn the rows to circuit 2, whose keys end in 2. Without that, the 300 would
// overwrite the 365 of the first circuit.
it('what is typed belongs to the circuit that was chosen while the page stayed open in its tab', async () => {
  const { page, engine } = await openPage('VozModalSubpageOutdoorMeasurementsPage', {});
  engine.data.pressure_condenser = 365;
  engine.circuit_number = 2;
  page.pageShown();
  page.rows[1].saveData(300);
  expect([engine.data.pressure_condenser, engine.data.pressure_condenser2]).toEqual([365, 300]);
});

it.each([
  ['VozModalSubpageIndoorMeasurementsPage', 'temperature_entering_dry_bulb'],
  ['VozModalSubpageElectricalMeasurementsPage', 'power_condenser'],
] as const)('%s takes what is typed after a look at a furnace, while it stayed open', async (name, key) => {
  const testInfo = { data: { temperature_entering_dry_bulb: 76, power_condenser: 2000 } };
  const params = { testSection: 'ac_system_test_in' };
  const { engine, page, vars } = await openPage(name, params, { specialProjectType: 'RAZ', tests: [{ testInfo }] });
  // The change to the furnace empties the cooling readings. `pageShown` has to bring back the mode
  // and the saved value, 76 or 2000, before something is typed; the 70 typed then has to outlast
  // `leaveFurnace`, which would otherwise be free to restore the older value.
  changeMode(engine, vars, 'Gas Furnace', async () => undefined);
  expect(engine.data[key]).toBeFalsy();
  page.pageShown();
  expect([vars.mode, engine.data[key]]).toEqual(['efficiency', testInfo.data[key]]);
  engine.data[key] = 70;
  leaveFurnace(engine, vars);
  expect(engine.data[key]).toBe(70);
});

// Nothing is typed here: `submit` itself has to fetch 1133.4 from the manometer, which is filed as
// 1133.
it('the airflow that a manometer shows is submitted with its page', async () => {
  const manometer = { connected: true, channel_b_mode: '12', channel_b_value: 1133.4 };
  const { page, engine } = await openPage('VozModalSubpageIndoorMeasurementsPage', {}, {}, 'Save Data As Is', [
    { provide: MANOMETER, useValue: manometer },
  ]);
  await page.submit();
  expect(engine.data.airflow).toBe(1133);
});

it('the method by which the energy code had the airflow measured stays with the job', async () => {
  const records = { specialProjectType: 'Title 24 - AOR' };
  const opened = await openPage('VozModalSubpageIndoorMeasurementsPage', {}, records);
  opened.page.saveTitle24('airflow_type', 'flow hood');
  expect(opened.project.title24_system_information).toMatchObject({ airflow_type: 'flow hood' });
});

it('the readings of a flue gas stay with the half of the work for which they were submitted', async () => {
  const params = { testSection: 'gas_furnace_system_test_out' };
  const opened = await openPage('VozModalSubpageCombustionPage', params, { ...FURNACE, tests: [{}] });
  const { page, engine, project, changes } = opened;
  Object.assign(engine.data_heating, { co: 12, o2: 7 });
  await page.submit();
  expect(project.gas_furnace_system_test_out_data).toMatchObject({ co: 12, o2: 7 });
  // `changes()` lists what was written as 'name=value'. Both lines are needed: the flag of the
  // second half is set, and that of the first is left alone.
  expect(changes()).toContain('test_out_combustion_measurements_completed=true');
  expect(changes()).not.toContain('test_in_combustion_measurements_completed=true');
  await opened.expectStored();
});

it("a furnace's other fuel has its own heat, and its output follows the rated input", async () => {
  const { page, vars } = await openPage('VozModalSubpageClockMeterPage', {}, FURNACE);
  const system = vars.equipment['unit'];
  page.chooseFuel('Natural Gas');
  const before = Number(system.gas_heat_content);
  page.chooseFuel('Propane');
  // Compared by ratio, so the test doesn't depend on the exact heat contents. The rated output is
  // then 80 % of 100,000, which is 80,000.
  expect(Number(system.gas_heat_content)).toBeGreaterThan(2 * before);
  system.gas_efficiency_rated = 80;
  page.chooseRatedInput(100_000);
  expect(Number(system.gas_output_rated)).toBe(80_000);
});

it('the duct test of the energy code is filed with the job as it was made', async () => {
  const records = { specialProjectType: 'Title 24 - AOR', tests: [{ testInfo: { title24: {} } }] };
  const { page, project, engine } = await openPage('VozModalSubpageDuctTestPage', { preTest: false }, records);
  page.chooseType('heating');
  // The result is set in the engine, while the type was chosen on the page; `save` has to file the
  // two together in the project's first test.
  Object.assign(engine.title24.duct_test, { tested_cfm: 44, pass_non_compliant: 'Pass' });
  await page.save();
  const made = { duct_test_type: 'heating', tested_cfm: 44 };
  expect(project.tests).toMatchObject([{ testInfo: { title24: { duct_test: made } } }]);
});

/*
 * Drives page objects directly, calling their methods and lifecycle hooks by hand, and checks what
 * they leave in the project records, the running measurement and the storage. openPage takes the
 * page's name, its parameters, the records of the project 'job', the answer given to dialogs and
 * replaced services. It hands back the page together with the shared state it works on: `vars`
 * with the stored records, `engine` with the running measurement, and `went`, a log of quoted
 * dialog titles and of 'back' in their order. Since the state is shared, the order of the hooks
 * within a test is part of what is tested.
 */
import { DestroyRef } from '@angular/core';
import { Subject } from 'rxjs';
import { expect, it, onTestFinished, vi } from 'vitest';
import refrigerants from '../../assets/json/refrigerants.json';
import { APP_LIFECYCLE, DEVICE_KIND, POSITION } from '../../platform/tokens';
import { CloudDataCallsProvider } from '../../providers/cloud/cloud-data-calls';
import { isGuessed } from '../../providers/global-vars/quick-tests/on-site';
import { visitOf } from '../../providers/global-vars/quick-tests/quick-tests';
import {
  STAGING,
  type Photo,
  type ProjectRecord,
  type SiteRecord,
  type TestMode,
} from '../../providers/global-vars/records';
import { LOCATION_PROVIDER } from '../../providers/location/location.provider';
import { MAP_STATE } from '../../providers/map-state/map-state.provider';
import type { PageName } from '../../providers/navigation/page-names';
import { BluetoothConnect } from '../../providers/instruments/toolbox/bluetooth-connect';
import type { PageParams } from '../../providers/navigation/navigation';
import { changeMode } from '../../providers/project-template/start/change-mode';
import { SAVED_TESTS } from '../../providers/reports/saved-tests.fixture';
import { APP_SETTINGS } from '../../providers/settings/app-settings.provider';
import { openPage, standInForBrowser } from './open-page.fixture';

standInForBrowser();

it.each<[ProjectRecord, 'data' | 'data_heating', reading: string]>([
  [{ specialProjectType: 'RAZ' }, 'data', 'temperature_suction_line_condenser'],
  [{ specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' }, 'data_heating', 'temperature_stack'],
])('%o keeps the test before the work and the one after it, each with its own readings', async (records, side, key) => {
  const opened = await openPage('TuneUpPage', {}, records, 'Take Snapshot');
  const { page, engine, vars, project, went } = opened;
  // One value for each saved test, in the order of the tests, so a single comparison shows how
  // many there are and which readings each of them holds.
  const readings = () =>
    (project.tests ?? []).map(({ testInfo }) => (testInfo?.['data'] as Record<string, unknown> | undefined)?.[key]);
  // The mode is held twice, in the records and in the engine, and both have to agree before
  // anything is saved.
  if (side === 'data_heating') vars.mode = engine.mode = 'Gas Furnace';
  // The type has to be set before pageShown, which prepares the page for that test. The reading is
  // written only afterwards, so that it is the latest value when saveData takes it.
  const save = async (type: string, value: number) => {
    page.type = type;
    page.pageShown();
    Object.assign(engine[side], { [key]: value });
    await page.saveData();
  };
  await save('test in', 51);
  await save('test out', 62);
  expect(readings()).toEqual([51, 62]);
  // Saving the first test again replaces its reading, 51 by 53, and leaves the 62 of the second
  // alone; a third entry would show that it had been added instead.
  await save('test in', 53);
  expect(readings()).toEqual([53, 62]);
  // One for each of the three saves.
  expect(went.filter((way) => way === 'back')).toHaveLength(3);
  await opened.expectStored();
});

it('saves what follows from readings whose page was left by "Back", also for a furnace', async () => {
  const { page, engine, vars, project } = await openPage('TuneUpPage', { actionSet: 'measurement' });
  // Only pageShown and saveData run, with no pageHidden and no call for a calculation, so the
  // values derived from the readings have to be worked out by the save itself.
  const saved = async (side: 'data' | 'data_heating', readings: object) => {
    Object.assign(engine[side], readings);
    page.pageShown();
    await page.saveData();
    return project.tests!.at(-1)!.testInfo!['data'];
  };
  Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
  // 400 + 2000 = 2400. The next save enters only the 2100, and its total of 2500 shows that the
  // 400 still counts and that the old total is not simply kept.
  expect(await saved('data', { power_ahu: 400, power_condenser: 2000 })).toMatchObject({ power_total: 2400 });
  expect(await saved('data', { power_condenser: 2100 })).toMatchObject({ power_total: 2500 });
  vars.mode = engine.mode = 'Gas Furnace';
  // An efficiency of 80 percent makes 80,000 of the 100,000 that go in.
  const burning = { gas_input: 100_000, efficiency_gcv: 80 };
  expect(await saved('data_heating', burning)).toMatchObject({ gas_output: 80_000 });
});

it("saves a program's unfinished test anew with what it holds, though none of its pages was opened since", async () => {
  const params = { type: 'test in' };
  const { page, engine, project } = await openPage(
    'TuneUpPage',
    params,
    { specialProjectType: 'RAZ' },
    'Take Snapshot',
  );
  Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
  // Entered once, ahead of the loop, and expected in both saves: the second save has to carry over
  // what was not typed again.
  engine.data.power_condenser = 2000;
  for (const liquid of [95, 85]) {
    page.pageShown();
    engine.data.temperature_liquid_line = liquid;
    await page.saveData();
    const data = { power_condenser: 2000, temperature_liquid_line: liquid };
    // toMatchObject also compares the length of an array, so this proves that the second save,
    // with 85, took the place of the first, with 95.
    expect(project.tests).toMatchObject([{ testInfo: { data } }]);
  }
});

it("the pages of a furnace's first test close once it has been saved on the measuring screen", async () => {
  const project = { specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace' };
  // Two ways into the same furnace test, with different parameters; both pages have to notice that
  // it is done.
  const pages = [
    ['TuneUpPage', { type: 'test in', preTest: false, furnace: true }],
    ['VozModalSubpageCombustionPage', { testSection: 'gas_furnace_system_test_in' }],
  ] as const;
  for (const [name, params] of pages) {
    const { engine, page, went } = await openPage(name, params, project);
    // The engine has to stand in the first test before the page is shown, or the page would open
    // on another test than the one that is saved below.
    engine.turnToTest('test_in');
    page.pageShown();
    const measured = { co_ambient: 1, pressure_fuel: 7, o2: 7, temperature_supply: 130, voltage_incoming: 120 };
    Object.assign(engine.data_heating, measured);
    // Entering readings alone closes nothing.
    expect(went).toEqual([]);
    // Saves through the engine, past the page that is open. The page can learn of it only at its
    // next pageShown, which is why that is called once more.
    engine.saveTemporaryTestHeating('Gas Furnace Data', 'Gas Furnace Test');
    page.pageShown();
    expect(went).toEqual(['back']);
    // They would pass for what was measured after the work.
    expect(engine.data_heating.o2).toBeUndefined();
  }
});

it("keeps the readings from before the partner's retrofit; a second try takes the place of the first", async () => {
  const params = { type: 'test in', sarnellSection: 'baseline_charge' };
  const opened = await openPage('TuneUpPage', params, { specialProjectType: 'Sarnell' }, 'Take Snapshot');
  const { page, engine, project } = opened;
  // The first try has no leaving temperature and therefore no split. The second has 75 - 55 = 20,
  // and has to replace the null that was stored before.
  for (const [evaporator, condenser, leaving, split] of [
    [60, 200, null, null],
    [62, 210, 55, 20],
  ]) {
    // The entering temperature is given as text, so the split also depends on its being turned
    // into a number.
    const air = { temperature_entering_dry_bulb: '75', temperature_leaving_dry_bulb: leaving };
    Object.assign(engine.data, { pressure_evaporator: evaporator, pressure_condenser: condenser, ...air });
    await page.saveData();
    expect(project.sarnell?.baseline_temperature_split).toBe(split);
    project.tests![0].testInfo!['notes'] ||= 'Loud';
  }
  expect(project.tests).toMatchObject([{ testInfo: { notes: 'Loud' } }]);
  // The pressures are those of the second try; 60 and 200 are gone.
  expect(project.sarnell).toMatchObject({ baselined: true, baseline_low_pressure: 62, baseline_high_pressure: 210 });
  await opened.expectStored();
});

it('the verdict on the airflow follows what is typed beside it', async () => {
  // Keeps what is logged during the judgement out of the test's output.
  vi.spyOn(console, 'log').mockReturnValue();
  const records = { specialProjectType: 'Sarnell' };
  const { page, engine } = await openPage('SarnellPage', { section: 'baseline_airflow' }, records);
  const air = { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50, relative_humidity_leaving: 90 };
  // Only the leaving temperature differs: a drop from 75 to 45 is judged 1, and one from 75 to 65
  // is judged 2. Both come from the same page, so the verdict has to be worked out anew at each
  // call and not kept from the first.
  const verdicts = [45, 65].map((leaving) => {
    Object.assign(engine.data, air, { temperature_leaving_dry_bulb: leaving });
    page.judgeAirflow();
    return page.airflow;
  });
  expect(verdicts).toEqual([1, 2]);
});

it('the partner gets the unit as it ran before the work and after the last charge, whatever was saved besides', async () => {
  const params = { type: 'test in', sarnellSection: 'baseline_charge' };
  const { page, engine, project } = await openPage('TuneUpPage', params, { specialProjectType: 'Sarnell' }, 'Dismiss');
  // Three ways to save, each with a rule of its own for where the test goes: the page saves the
  // baseline, while the engine takes the snapshot and finishes the charge.
  const steps: Record<string, () => unknown> = {
    baseline: () => page.saveData(),
    snapshot: () => engine.startSnapshot(),
    charge: () => engine.finishChargeAirflow(),
  };
  // Enters a pressure, saves it in one of the three ways and returns the pressures of all tests in
  // their order. Each pressure is used once, so it identifies the test it was saved in.
  const run = async (pressure: number, step: string) => {
    engine.data.pressure_evaporator = pressure;
    await steps[step]();
    return project.tests!.map(({ testInfo }) => (testInfo!['data'] as typeof engine.data).pressure_evaporator);
  };
  await run(60, 'baseline');
  // A snapshot is added at the end. The next baseline, 62, goes to the place of the 60 instead,
  // since no charge has been finished yet.
  expect(await run(61, 'snapshot')).toEqual([60, 61]);
  expect(await run(62, 'baseline')).toEqual([62, 61]);
  // A finished charge is put right after the baseline, ahead of the snapshot. A second one, 64,
  // goes to that same place and pushes the 63 back, so the latest charge is found next to the
  // baseline.
  expect(await run(63, 'charge')).toEqual([62, 63, 61]);
  expect(await run(64, 'charge')).toEqual([62, 64, 63, 61]);
  // The system no longer runs as it did before.
  expect(await run(65, 'baseline')).toEqual([62, 64, 63, 61, 65]);
  // The 65 that was saved after the charges has changed neither value: the baseline stays at 62,
  // and the result is that of the last charge, 64.
  expect(project.sarnell).toMatchObject({ baseline_low_pressure: 62, low_pressure: 64 });
});

it('keeps each signature in the field of the person who signed', async () => {
  // The page needs no more of the browser's window than its width.
  vi.stubGlobal('window', { innerWidth: 400 });
  const fields = { '': 'signature', ta: 'ta_signature', pm: 'pm_signature' };
  for (const [type, field] of Object.entries(fields)) {
    const opened = await openPage('SignaturePage', { type: type || undefined });
    // The drawing names the type it was made for, so a signature in the wrong field would be
    // recognised. The comparison below also fails if a second field is changed along with the
    // right one.
    opened.page.pad = { toDataURL: () => `ink of ${type}` };
    await opened.page.saveSignature();
    expect(opened.changes()).toEqual([`${field}=ink of ${type}`]);
    await opened.expectStored();
  }
});

it("keeps a unit's photos with its score, and forgets a deleted one wherever it stood", async () => {
  const opened = await openPage('PhotoDocumentationPage', {}, { specialProjectType: 'Brandvik - Upflow Split' });
  const { page, project, vars } = opened;
  const system = vars.equipment['unit'];
  const [tag] = page.keys;
  // Replaces the choice of camera or gallery, and returns a picture for the section that was asked
  // for.
  page.photos.displayPhotoOptions = async () => ({ tag, fileName: 'new.jpg', aspect_ratio: 1.5, base64: '' });
  const files: string[] = [];
  page.photos.delete = async (_section: string, file: string) => files.push(file);
  // The record may hold the count in another form than a number, so it is converted before 1 is
  // added to it.
  const before = Number(project.photo_count);
  await page.takePhoto(tag);
  // The comparison is exact, so the entry holds these four fields and not the picture's own data,
  // which came along as base64.
  expect([system.photos![tag].photos, project.photo_count]).toEqual([
    [{ tag, section: tag, file_name: 'new.jpg', aspect_ratio: 1.5 }],
    before + 1,
  ]);
  await opened.expectStored();

  // The id marks a photo that the cloud has as well; the one that was just taken has none. Only
  // such an id can be listed among the deleted ones.
  const inCloud: Photo = { tag, section: tag, file_name: 'old.jpg', aspect_ratio: 1, id: 7 };
  system.photos![tag].photos.push(inCloud);
  // Single fields of the system can point to a photo by its file name. After 'old.jpg' is deleted,
  // the field that names it has to be emptied, while the one for 'new.jpg' stays.
  Object.assign(system, { photo_condenser: 'old.jpg', photo_evaporator: 'new.jpg' });
  await page.delete(tag, 'old.jpg');
  expect(system.photos![tag].photos.map(({ file_name }) => file_name)).toEqual(['new.jpg']);
  // Or the cloud would bring it back.
  expect(system.photos_deleted).toEqual([7]);
  // The file on the phone goes too, and it is the only one.
  expect([system['photo_condenser'], system['photo_evaporator'], files]).toEqual([undefined, 'new.jpg', ['old.jpg']]);
  await opened.expectStored();
});

it('a new section of photos stands last, also one that is named by a number', async () => {
  const { page, vars } = await openPage('PhotoDocumentationPage', {}, { specialProjectType: 'efficiency' });
  const before = page.keys.length;
  // JavaScript lists keys that look like whole numbers ahead of all others. A section stored under
  // the plain key '2' would therefore jump to the front, before the sections that were there
  // already.
  for (const name of ['Roof', '2', 'Unit 3']) {
    page.dialogs.askText = async () => name;
    await page.addSection();
  }
  // The clone is a plain copy, so the order has to come from the keys themselves. Names are
  // compared and not keys, which leaves the page free to store a section under a key that differs
  // from its name.
  const { photos = {} } = structuredClone(vars.equipment['unit']);
  const added = Object.values(photos).slice(before);
  expect(added.map(({ name }) => name)).toEqual(['Roof', '2', 'Unit 3']);
});

it("a program's finished test shows its own results, and not those of the probes", async () => {
  const { test } = SAVED_TESTS.heatPump();
  const { page, engine, project } = await openPage(
    'VozModalSubpagePerformanceCalculationsPage',
    { testSection: 'ac_system_test_in' },
    { specialProjectType: 'RAZ', tests: [{ testInfo: { ...test } }] },
  );
  // The record above did not contain this flag; it follows from the saved test.
  expect(project.ac_system_test_in_completed).toBe(true);
  const { data = {}, tonnage_nominal } = test;
  engine.mode = 'Heat Pump';
  // Values of the running measurement that differ from the saved ones. They are set after the page
  // was opened and before its groups are read, so a page that looks at the engine would show them.
  Object.assign(engine, { data: { power_total: 1 }, tonnage_nominal: '1.5' });
  // Flattens the groups into one list of rows, which then becomes a lookup from label to value. A
  // label that occurred twice would keep only its last value.
  const rows: { label: string; value: string }[] = page.groups.flatMap((group: { rows: object[] }) => group.rows);
  const shown = Object.fromEntries(rows.map(({ label, value }) => [label, value]));
  expect(shown['Power (Total):']).toBe(engine.prettifyData(data.power_total, 'power'));
  // The row may hold more than the tonnage, hence toContain.
  expect(shown['Nominal:']).toContain(engine.prettifyData(tonnage_nominal, 'tonnage'));
});

/** The page of notes, where this is typed. */
const takesNotes = (text: string) => async (_page: unknown, params?: PageParams) => {
  // Takes the place of navigation.modal: it calls the `keep` callback that the opening page passes
  // along, as typing would, and then closes with true.
  (params as { keep(notes: string): void }).keep(text);
  return true;
};

/**
 * A function, so that each test gets objects of its own. The pages change these records in place,
 * and a shared array would carry a name or a note into the next test.
 */
const TESTS = () => ['before', 'after'].map((test_id) => ({ test_id, test_name: test_id, testInfo: { test_id } }));

it('stores a new name and new notes in the test that is shown, and in no other', async () => {
  const opened = await openPage('VOZTestPage', { project: 'job' }, { tests: TESTS(), latitude: 41, longitude: -81 });
  const { page, project, navigation } = opened;
  // The very object inside the second test, not a copy. The new name nevertheless has to reach
  // `test_name` on the record around it, while notes belong in this inner object.
  page.obj = project.tests![1].testInfo;
  // A page that opens stores the picture of its site.
  await opened.expectStored();
  page.rename('Filter changed');
  await opened.expectStored();
  navigation.modal = takesNotes('Ran well');
  await page.modalNotes();
  expect(project.tests).toMatchObject([
    { test_name: 'before', testInfo: { test_id: 'before' } },
    { test_name: 'Filter changed', testInfo: { notes: 'Ran well' } },
  ]);
  // Needed beside toMatchObject, which passes over additional fields and would not notice notes in
  // the first test.
  expect(project.tests![0].testInfo).not.toHaveProperty('notes');
  await opened.expectStored();
});

it("shows a test with its project's notes, but a quick test never with another customer's", async () => {
  const { page, vars } = await openPage('VOZTestPage', { project: 'job' }, { notes: 'Ring twice', tests: TESTS() });
  expect(page.projectNotes).toBe('Ring twice');
  // The quick tests' project stands at one site at a time, and its notes concern the customer
  // there. The first unit belongs to another site and gets no notes; the second is at the
  // project's own site and gets them.
  vars.projects[STAGING] = { notes: 'Side gate', siteKey: STAGING, equipmentKey: STAGING };
  Object.assign(vars.equipment, { staging_1: { siteKey: 'staging_house' }, staging_2: { siteKey: STAGING } });
  page.project = STAGING;
  // The last entry is a test that names no unit, which counts as one of the project's present
  // site.
  const shown = ['staging_1', 'staging_2', undefined].map((equipmentKey) => {
    page.obj = { equipmentKey };
    return page.projectNotes;
  });
  expect(shown).toEqual([undefined, 'Side gate', 'Side gate']);
});

it.each<[PageName, object]>([
  ['VOZTestPage', { project: 'job', position: 'performance' }],
  ['TestMeasurementsPage', { projectSelected: 'job', testType: 'Test Out' }],
])('%s closes once its test has been deleted or repeated, and not before', async (name, params) => {
  const [before, after] = TESTS();
  // Both pages get the id of the second test only, and have to find it among these two.
  const records = { specialProjectType: 'REDozezu - Low Income', maxTestLength: 2, tests: [before, after] };
  const { page, project, went } = await openPage(name, { ...params, obj: { test_id: 'after' } }, records);
  page.pageShown();
  expect(went).toEqual([]);
  // A repeated test stands in the same place under the same name; only its id tells that it is
  // another one. A page that remembered the position would stay open on a test it was not opened
  // for.
  project.tests = [before, { ...after, test_id: 'newer' }];
  page.pageShown();
  expect(went).toEqual(['back']);
});

it('a project shows the test after its work, or else the one before it', async () => {
  // A test of another unit in front shifts the other two by one. In that list the second entry is
  // 'before', so picking a test by a fixed position would give the wrong one.
  const ofUnitBefore = { test_id: 'earlier', testInfo: { equipmentKey: 'earlier' } };
  for (const tests of [TESTS(), TESTS().slice(0, 1), [ofUnitBefore, ...TESTS()]]) {
    const { page, navigation } = await openPage('SpecialTests', { type: 'RAZ' }, { specialProjectType: 'RAZ', tests });
    const push = vi.spyOn(navigation, 'push');
    await page.reviewSnapshots();
    // In all three lists the wanted test is the last one: 'after' where it exists, and 'before'
    // where it stands alone.
    const obj = expect.objectContaining({ test_id: tests.at(-1)!.test_id });
    expect(push).toHaveBeenCalledWith('VOZTestPage', { obj, project: 'job' });
  }
});

it("a restart goes on with the test of a contractor's unit that was open", async () => {
  const type = 'Brandvik - Package Heat Pump';
  const { page, engine, vars } = await openPage('SpecialTests', { type }, { specialProjectType: type });
  // The last argument of navigateTo chooses between the heating and the cooling test, and the mode
  // follows from that. Cooling comes second, to show that the mode also changes back.
  for (const [heating, mode] of [
    [true, 'Heat Pump'],
    [false, 'efficiency'],
  ] as const) {
    await page.navigateTo('TuneUpPage', false, heating);
    // The stored copy is compared along with the one in memory, because memory is lost in a
    // restart.
    expect([vars.mode, await engine.collaborators.store.get('active_mode')]).toEqual([mode, mode]);
  }
});

it("a contractor's gas unit cools, too, and both of its tests have what they need", async () => {
  const type = 'Brandvik - Gas Package Unit';
  // Readings of an unfinished heating test, as the project keeps them. The time is that of this
  // moment, so they are not too old to be taken up again.
  const kept = { gas_furnace_system_test_in_data: { draft: -0.02, time: Date.now() } };
  const { page, engine, vars } = await openPage('SpecialTests', { type }, { specialProjectType: type, ...kept });
  engine.refrigerants = refrigerants.objects as typeof engine.refrigerants;
  engine.refrigerant = { name: 'R410A', hex: '' };
  // The unit starts out as a furnace, so opening the cooling test has to change the mode before
  // the superheat can be calculated.
  vars.mode = 'Gas Furnace';
  await page.navigateTo('TuneUpPage', false, false);
  Object.assign(engine.data, { pressure_evaporator: 130, temperature_suction_line_condenser: 55 });
  engine.runCalculations();
  // R410A at 130 psig boils at about 45 °F, and a suction line at 55 °F is 10 degrees above that.
  // With 0 decimals, toBeCloseTo accepts less than half a degree of difference.
  expect(engine.data.superheat).toBeCloseTo(10, 0);
  // As after a restart.
  engine.data_heating.draft = undefined;
  await page.navigateTo('TuneUpPage', false, true);
  // The draft can only come from the project's kept readings, as the engine's own was emptied just
  // before.
  expect(engine.data_heating.draft).toBe(-0.02);

  // Both projects are in the furnace mode, so the mode alone cannot decide whether the cooling
  // section is opened; it takes the kind of project.
  for (const [specialProjectType, isOpen] of [
    [type, true],
    ['Gas Furnace Test', false],
  ] as const) {
    const profile = await openPage('EquipmentSystemProfileModal', { project: 'job' }, { specialProjectType });
    profile.vars.mode = 'Gas Furnace';
    profile.page.ngOnInit();
    expect(profile.engine.collapsibles['cooling_profile']).toBe(isOpen);
  }
});

it.each([
  ['Exit & Sync', true],
  ['Exit', undefined],
  ['Cancel', undefined],
])('a project that is left with "%s" is complete: %s', async (answer, completed) => {
  const records = { specialProjectType: 'efficiency' };
  const opened = await openPage('SpecialTests', { type: 'efficiency' }, records, answer);
  const { page, vars, project, navigation } = opened;
  // Leaving destroys the page, as it would on a real stack, so what ngOnDestroy does to the active
  // project is part of the result.
  navigation.pop = async () => (page.ngOnDestroy(), true);
  const sync = vi.spyOn(page, 'saveToCloud').mockResolvedValue(undefined);
  await page.exit();
  expect([project.completed, vars.activeProject]).toEqual([completed, answer === 'Cancel' ? 'job' : 'staging']);
  // Only "Exit & Sync" sends the project, and only once. A plain exit still makes 'staging' the
  // active project, whereas "Cancel" leaves 'job' active.
  expect(sync.mock.calls).toEqual(completed ? [['job', 'failures']] : []);
  if (answer !== 'Cancel') await opened.expectStored();
});

it.each<PageName>(['EquipmentModelsSerialsPage', 'EquipmentElectricModal', 'EquipmentSystemProfileModal'])(
  "%s: what is entered for another project's system stays out of the running measurement",
  async (name) => {
    for (const active of ['old', 'job']) {
      const { page, vars, engine } = await openPage(name, { project: 'job' });
      // The page is open for 'job' each time, but once another project is being measured. The
      // choice has to be made before pageShown, where a page can take over values for the first
      // time.
      vars.activeProject = active;
      page.pageShown?.();
      // Changes the record alone, as a form would. The engine keeps its 'Split' unless one of the
      // hooks below passes the new value on.
      Object.assign(vars.equipment['unit'], { system_type: 'Package' });
      // Both ways of leaving are run, and optionally, because not each of these pages has the two
      // hooks.
      page.pageHidden?.();
      page.ngOnDestroy?.();
      expect(engine.system_type).toBe(active === 'job' ? 'Package' : 'Split');
    }
  },
);

it("a report has the company's logo where there is one", async () => {
  // Just enough of a document for the page: nothing has the focus, and a created canvas offers no
  // drawing context.
  vi.stubGlobal('document', { activeElement: null, createElement: () => ({ getContext: () => null }) });
  for (const logo of ['', 'logo.jpg']) {
    const { page, vars, navigation } = await openPage('PDFOptionsPage', { type: 'RAZ', projectSelected: 'job' });
    vars.photo_company_logo = logo;
    // Watches the answer the page closes with, since the template goes back to the opener that way
    // and not through a record.
    const left = vi.spyOn(navigation, 'leave');
    await page.dismiss(true);
    expect(left).toHaveBeenCalledWith({ generate: true, template: expect.objectContaining({ logo: logo !== '' }) });
  }
});

it('the readings from before the work are gone in the test after it, and back in the first test', async () => {
  const { page, engine } = await openPage('TasksPage', { preTest: false }, { specialProjectType: 'RAZ' });
  await page.goToTuneUp('test in');
  engine.data.temperature_entering_dry_bulb = 75;
  await page.goToTuneUp('test out');
  // An empty reading may be undefined or null, and either will do.
  expect(engine.data.temperature_entering_dry_bulb ?? null).toBeNull();
  await page.goToTuneUp('test in');
  // The 75 has to return, so turning to the second test must put the readings of the first aside
  // instead of dropping them.
  expect(engine.data.temperature_entering_dry_bulb).toBe(75);
});

it('a look at a furnace on the measuring screen leaves the tests of a program and their readings as they are', async () => {
  const { page, engine, vars } = await openPage('TasksPage', { preTest: false }, { specialProjectType: 'RAZ' });
  await page.goToTuneUp('test in');
  engine.data.temperature_entering_dry_bulb = 75;
  await page.goToTuneUp('test out');
  // Called directly, with a callback that does nothing, as a change on the measuring screen. By
  // then the 75 is no longer in the engine, so going back to the first test has to restore both
  // the mode and the reading.
  changeMode(engine, vars, 'Gas Furnace', async () => undefined);
  await page.goToTuneUp('test in');
  expect([vars.mode, engine.mode, engine.data.temperature_entering_dry_bulb]).toEqual(['efficiency', 'efficiency', 75]);
});

// Programs with fixed tests take their checklist back to 'efficiency'. The plain project and the
// contractor's gas unit can be measured as a furnace, so they stay in the mode that was chosen.
it.each<[string, TestMode]>([
  ['RAZ', 'efficiency'],
  ['Sarnell', 'efficiency'],
  ['Energy Star', 'efficiency'],
  ['efficiency', 'Gas Furnace'],
  ['Brandvik - Gas Package Unit', 'Gas Furnace'],
])('the open checklist of %s goes on in mode %s once a furnace was chosen', async (specialProjectType, mode) => {
  const { page, engine, vars } = await openPage('TuneUpPage', { type: 'test in' }, { specialProjectType });
  changeMode(engine, vars, 'Gas Furnace', async () => undefined);
  page.pageShown();
  expect([vars.mode, engine.mode]).toEqual([mode, mode]);
});

// The kind of checklist decides, not the mode that was looked at last. A cooling checklist leaves
// the furnace mode for 'efficiency' but accepts 'nist-efficiency', which cools as well; a heating
// one insists on 'Gas Furnace'.
it.each([
  ['cooling', 'Gas Furnace', 'efficiency'],
  ['cooling', 'nist-efficiency', 'nist-efficiency'],
  ['heating', 'efficiency', 'Gas Furnace'],
])("a contractor's open %s checklist, after a look at mode %s, goes on in mode %s", async (test, mode, own) => {
  const records = { specialProjectType: 'Brandvik - Gas Package Unit' };
  const { page, engine, vars } = await openPage('TuneUpPage', { brandvikMeasurementType: test }, records);
  changeMode(engine, vars, mode, async () => undefined);
  page.pageShown();
  expect([vars.mode, engine.mode]).toEqual([own, own]);
});

it('a mode that saves no tests says so, and the way back to one that does keeps the readings', async () => {
  const { page, engine, project, vars, went } = await openPage('TuneUpPage', {}, { specialProjectType: 'efficiency' });
  engine.data.temperature_liquid_line = 95;
  // Set by hand and not through changeMode, so nothing has touched the readings when the save is
  // refused.
  vars.mode = engine.mode = 'energystar';
  await page.saveData();
  expect([went, project.tests]).toEqual([['"Snapshot Not Saved"'], []]);
  changeMode(engine, vars, 'efficiency', async () => undefined);
  await page.saveData();
  // One test with the 95: the refused save left no half-made entry behind, and the change of mode
  // did not cost the reading.
  expect(project.tests).toMatchObject([{ testInfo: { data: { temperature_liquid_line: 95 } } }]);
});

it.each<[string, readings: object, mode: TestMode, isAsked: boolean]>([
  ['typed readings', { temperature_liquid_line: 95 }, 'Gas Furnace', true],
  ['typed readings, in the same mode', { temperature_liquid_line: 95 }, 'efficiency', false],
  ['nothing', {}, 'Gas Furnace', false],
])('asks before another test mode costs %s', async (_, readings, mode, isAsked) => {
  for (const answer of ['Cancel', 'Continue']) {
    // A page of its own for each answer, since a confirmed change would leave the next round in
    // another mode.
    const { page, engine, vars, went } = await openPage('ActiveModePage', {}, {}, answer);
    Object.assign(engine.data, readings);
    // Tapped twice.
    await Promise.all([page.changeActiveTest(mode), isAsked && page.changeActiveTest(mode)]);
    // Only a question that is answered with "Cancel" keeps the mode. Without a question the change
    // goes through, whatever the answer would have been.
    const stays = isAsked && answer === 'Cancel';
    // The list is exact, so two taps at once may produce one dialog and one way back, but not two
    // of either.
    expect(went).toEqual([...(isAsked ? ['"Change Test Mode?"'] : []), ...(stays ? [] : ['back'])]);
    expect(vars.mode).toBe(stays ? 'efficiency' : mode);
    if (stays) expect(engine.data).toMatchObject(readings);
  }
});

it('asks for no readings that a saved test holds, or that come back after a demo', async () => {
  const { page, engine, project, vars, went } = await openPage('ActiveModePage', {}, {}, 'Cancel');
  // Emptying the log makes each choice count for itself. A single entry is left in either case,
  // the dialog or 'back', and the mode tells which: it stays after a cancelled question and
  // changes otherwise.
  const chosen = async (mode: TestMode) => {
    await page.changeActiveTest(mode);
    return [vars.mode, went.splice(0).length];
  };
  engine.data.temperature_liquid_line = 95;
  vars.toolboxData = 'Gas Furnace';
  engine.functionForDidEnter();
  // The 95 is set aside while the demo shows a furnace. Going on to a third mode would lose it, so
  // the question comes and is cancelled; going back to 'efficiency' brings it back, and needs
  // none.
  expect(await chosen('Refrigeration')).toEqual(['Gas Furnace', 1]);
  expect(await chosen('efficiency')).toEqual(['efficiency', 1]);
  expect(engine.data.temperature_liquid_line).toBe(95);
  engine.startSnapshot();
  // Once the snapshot has saved the reading, even a different mode costs nothing.
  expect([project.tests!.length, await chosen('Heat Pump')]).toEqual([1, ['Heat Pump', 1]]);
});

it("a program's test is not opened at the cost of a furnace's typed readings without a question", async () => {
  const { page, engine, vars, went } = await openPage('TasksPage', {}, { specialProjectType: 'RAZ' }, 'Cancel');
  // This call asks no questions itself, so the one dialog in the log comes from goToTuneUp.
  changeMode(engine, vars, 'Gas Furnace', async () => undefined);
  engine.data_heating.pressure_fuel = 7;
  await page.goToTuneUp('test in');
  expect([went, vars.mode, engine.data_heating.pressure_fuel]).toEqual([['"Change Test Mode?"'], 'Gas Furnace', 7]);
});

it('another project begins with its own system, without a reading of the one before', async () => {
  const opened = await openPage('ProjectPage', { project: 'old' }, { specialProjectType: 'RAZ' }, 'Continue');
  const { page, vars, engine, went } = opened;
  Object.assign(vars.projects['old'], { specialProjectType: 'Refrigeration', equipmentKey: 'unused' });
  Object.assign(vars.equipment['unused'], { condenser_serial: '2114E07731' });
  // Leftovers on both sides, cooling and heating, of which nothing may appear in the next project.
  // The mark that the superheat was captured belongs to them as well.
  Object.assign(engine.data, { superheat: 12, superheat_captured: true });
  engine.data_heating.draft = -0.02;
  const closed = vi.fn();
  vars.popSpecialTestsObservable.subscribe(closed);
  let stored: string | undefined;
  // Notes which project is active at the moment of storing. If the page stored first and switched
  // afterwards, a restart would come up in the project before.
  vi.spyOn(vars, 'storeProjectStructure').mockImplementation(async () => !!(stored = vars.activeProject));
  await page.activateProject();
  expect([vars.activeProject, stored, engine.condenser_serial]).toEqual(['old', 'old', '2114E07731']);
  expect([engine.data.superheat ?? null, engine.data_heating.draft ?? null]).toEqual([null, null]);
  // Pages of the former project's tests listen to this and close. Twice would be too often, as
  // another page might then be taken off.
  expect(closed).toHaveBeenCalledOnce();
  expect(went).toEqual(['"Change Project?"']);
});

it.each([
  ['ProjectPage', 'staging', (page) => page.activateProject()],
  ['ProjectSelectPage', 'job', (page) => page.projectSelected('old')],
  ['ModesPage', 'staging', (page) => page.activate('unit')],
  [
    'TestModesPage',
    'staging',
    (page) => {
      // The answer says that this job was begun before as project 'old', so that one is opened
      // instead of a new one.
      page.jobs.makeProject = async () => ({ third_party: {}, begun: 'old' });
      return page.startSTProject('efficiency', {});
    },
  ],
] satisfies [PageName, string, (page: Awaited<ReturnType<typeof openPage>>['page']) => unknown][])(
  "%s leaves no typed readings of %s for a program's saved test, or another mode, without a question",
  async (name, from, turn) => {
    const tests = [{ testInfo: { data: { pressure_evaporator: 118 } } }];
    const goes_on_in = { mode: 'Heat Pump', time: 1 };
    // Two reasons why the typed readings would be lost: the next project already has a saved test
    // to show, or it was left in another mode.
    for (const next of [
      { specialProjectType: 'RAZ', tests },
      { specialProjectType: 'efficiency', goes_on_in },
    ]) {
      const { page, vars, engine, went } = await openPage(name, { project: 'old', modal: true }, {}, 'Cancel');
      Object.assign(vars.projects['old'], { ...next, equipmentKey: 'unit' });
      // The map page is given a unit, not a project, and finds the project to open through this
      // key.
      vars.equipment['unit'].projectKey = 'old';
      // The engine has to leave the project it was opened in before the reading is typed;
      // otherwise the 95 would belong to the wrong one.
      engine.activateProject(from);
      engine.data.temperature_liquid_line = 95;
      await turn(page);
      const liquidLine = engine.data.temperature_liquid_line;
      // After "Cancel" nothing has moved: the project is the former one, and the 95 is still
      // there. The exact log also rules out a page that closes before it has the answer.
      expect([went, vars.activeProject, liquidLine]).toEqual([['"Change Project?"'], from, 95]);
    }
  },
);

it.each(['RAZ', 'Sarnell'])('the first test of %s goes only after the second', async (specialProjectType) => {
  const { page, project, went } = await openPage(
    'ProjectPage',
    { project: 'job' },
    { specialProjectType, tests: TESTS(), sarnell: { baselined: true } },
    'Yes',
  );
  const [before, after] = project.tests!;
  // The first attempt is refused with a message and without a question. Only after the second test
  // is gone can the first be deleted.
  await page.deleteOne(before);
  await page.deleteOne(after);
  expect([project.tests, went]).toEqual([[before], [`"Can't Delete"`, '"Delete Record"']]);
  // Deleting the later test does not touch the baseline, which rests on the first; the flag falls
  // only together with that one.
  expect(project.sarnell?.baselined).toBe(true);
  await page.deleteOne(before);
  expect([project.tests, project.sarnell?.baselined]).toEqual([[], false]);
});

it.each([undefined, 'Sarnell'] as const)(
  "a project shows the vacuum gauge's report on each of its systems: %s",
  async (specialProjectType) => {
    const pdf = { saveAndOpenPdf: vi.fn() };
    const [first, second] = ['Zmlyc3Q=', 'c2Vjb25k'];
    // A project of the partner's program keeps the file inside its own record there, any other
    // directly on the project; the same holds for each further system.
    const kept = (evacuation_pdf: string) =>
      specialProjectType ? { sarnell: { evacuation_pdf } } : { evacuation_pdf };
    // The project's present system has its report on the record itself, the others have theirs
    // under `work_on_systems`. The null is a system without one, and must neither fail nor add a
    // line.
    const project = { specialProjectType, ...kept(second), work_on_systems: { unused: kept(first), other: null } };
    const { page, vars } = await openPage('ProjectPage', { project: 'job' }, project);
    vars.equipment['unused'].name = 'Upstairs';
    Object.assign(page, { pdf });
    // The first entry of the list is another report, so it is left out. The present system has a
    // general title, a further one the name of its unit.
    expect(page.reports.map((report: string) => page.about(report).line).slice(1)).toEqual([
      'Zephlon Evacuation Results',
      'Upstairs',
    ]);
    // Opens them in the order of the list, so the present system's file comes first.
    for (const report of page.reports.slice(1)) await page.openReport(report);
    expect(pdf.saveAndOpenPdf.mock.calls.map(([report]) => report as string)).toEqual([second, first]);
  },
);

it.each<PageName>(['EquipmentSystemProfileModal', 'VozModalSubpageSystemInformationPage'])(
  '%s: a saved test takes what was chosen last, though the form is never closed',
  async (name) => {
    // Lets the test send the app to the background whenever it likes; the page gets this in place
    // of the real lifecycle.
    const paused = new Subject<void>();
    const { page, engine, project, vars } = await openPage(
      name,
      { project: 'job' },
      { specialProjectType: 'Title 24 - AOR' },
      '',
      [
        { provide: APP_LIFECYCLE, useValue: { paused } },
        { provide: DestroyRef, useValue: { onDestroy: () => () => undefined } },
      ],
    );
    // The project has to take over the engine's state before the snapshot, so that the test
    // belongs to what the form shows.
    engine.setProjectFromActive();
    engine.takeSnapshot('A/C System Snapshot');
    const [{ testInfo: saved }] = project.tests!;
    page.pageShown?.();
    // Each choice is made on a page above, and stored there.
    for (const rating of ['17+', '13-16', '17+']) {
      // The form is hidden while the page with the choices is on top, and shown again afterwards.
      // The choice goes into the unit's record and into the engine, where the form finds it on its
      // return.
      page.pageHidden();
      Object.assign(vars.equipmentOf()!, { efficiency_seasonal: rating });
      engine.efficiency_seasonal = rating;
      page.pageShown?.();
    }
    // The technician turns to another app, and the phone ends this one.
    paused.next();
    // '17+' comes last, as it did first, so a form that compared only with its opening value would
    // wrongly see no change. Its target is the lower bound, 17.
    expect(saved).toMatchObject({ efficiency_seasonal: '17+', targets: { efficiency_seasonal: 17 } });
    // This time the app is paused while the form is still hidden, with no return to it in between;
    // the choice has to arrive all the same. The target for '13-16' is the middle, (13 + 16) / 2 =
    // 14.5.
    page.pageHidden();
    vars.equipmentOf()!.efficiency_seasonal = engine.efficiency_seasonal = '13-16';
    paused.next();
    expect(saved).toMatchObject({ efficiency_seasonal: '13-16', targets: { efficiency_seasonal: 14.5 } });
  },
);

it('notes are kept as they were typed, however their page is left', async () => {
  const opened = await openPage('NotesPage', { type: 'project', id: 'job' }, { notes: 'Side gate' });
  const { page, project } = opened;
  expect(page.notes).toBe('Side gate');
  page.edit('Side gate is locked');
  // Fixes a common state: from here on, the page can tell its own edits from those that come in
  // from elsewhere.
  page.keepNow();
  // A sync brings a colleague's line.
  project.notes += '\nDog';
  // The typed text knows nothing of the colleague's "Dog", so writing it back as it stands would
  // drop that line. The two additions are merged onto "Side gate is locked" instead, with the one
  // that is already in the record first.
  page.edit('Side gate is locked\nKey at 12');
  page.ngOnDestroy();
  expect(project.notes).toBe('Side gate is locked\nDog\nKey at 12');
  await opened.expectStored();
});

it('the units that are chosen on the settings page count only once they are saved', async () => {
  for (const [action, shown] of [
    [undefined, 'F'],
    ['save', 'C'],
  ]) {
    const { page, vars, engine } = await openPage('VOZSettingsPage', {});
    // Choosing changes only the page's own selection. Closing without an action drops it, and
    // closing with 'save' passes it on to the records and to the engine, which have to show the
    // same unit.
    page.choose({ field: 'temperature' }, 'C');
    await page.closeModal(action);
    expect([vars.units.temperature, engine.units.temperature]).toEqual([shown, shown]);
  }
});

it.each([
  ['trevask', []],
  ['zephlon', ['job']],
])('the home screen notes for which project it opens the app of %s', async (app, places) => {
  // The answer confirms the dialog in both cases, so the difference between them comes from the
  // app alone.
  const { page, vars } = await openPage('ActiveModePage', {}, {}, 'Open App');
  await page.openApp(app);
  // Only one of the two apps leaves a note of the project it was opened for; the other adds
  // nothing.
  expect(vars.evacuating.map(({ project }) => project)).toEqual(places);
});

it('a pressure test counts by its result, until it is reset', async () => {
  const opened = await openPage('EvacuatePage', { project: 'job', section: 'leak_check' }, {}, 'Reset');
  const { page, engine, project } = opened;
  // Both readings need a source that delivers them, since the test works with measured values.
  engine.source = { temperature_suction_line_condenser: 'Testo', pressure_condenser: 'Testo' };
  const read = (psig: number) =>
    Object.assign(engine.data, { temperature_suction_line_condenser: 70, pressure_condenser: psig });
  for (const [end, result] of [
    [150, 'Pass'],
    [140, 'Fail'],
  ] as const) {
    // The reading has to be in place before the timer starts, because the start value is taken
    // then, and the end value before it stops. At a steady 70 degrees, 150 to 150 passes and 150
    // to 140 fails.
    read(150);
    page.test.startTimer(true);
    read(end);
    page.test.stopTimer(true);
    // A failed test is completed, too: the flag says that there is a result, not that it is a good
    // one.
    expect(project).toMatchObject({ leak_test_result: result, leak_test_completed: true });
    expect(project).toHaveProperty('elapsed_time');
    await opened.expectStored();
  }
  await page.test.resetTimer();
  // The reset empties the result but keeps its field, whereas the elapsed time is removed
  // altogether, as the next line checks.
  expect(project).toMatchObject({ leak_test_result: null, leak_test_completed: false });
  expect(project).not.toHaveProperty('elapsed_time');
  await opened.expectStored();
});

it("resetting a program's test deletes it, and leaves the other test and the duct test", async () => {
  const params = { testType: 'Test Out', projectSelected: 'job' };
  const records = { specialProjectType: 'REDozezu - Low Income', maxTestLength: 2, tests: TESTS() };
  const opened = await openPage('TestMeasurementsPage', params, records, 'Yes');
  const { page, project, engine, navigation } = opened;
  // Typing a note must reach the second test, which the page was opened for, and leave the first
  // as it is.
  navigation.modal = takesNotes('Ran well');
  await page.modalNotes();
  expect(project.tests).toMatchObject([{}, { test_id: 'after', testInfo: { notes: 'Ran well' } }]);
  await opened.expectStored();
  // Belongs to the whole project and not to the test, so the reset below must not clear it.
  engine.title24.duct_test.tested_cfm = 44;
  await page.resetTest();
  // The second test is removed from the list, not just emptied.
  expect([project.tests?.map(({ test_id }) => test_id), engine.title24.duct_test.tested_cfm]).toEqual([['before'], 44]);
  await opened.expectStored();
});

it.each<[string, SiteRecord, ProjectRecord, latitude?: number]>([
  ['where the phone is', {}, {}, 30],
  ['where it was placed by hand before the phone knew its own', { latitude: 41.5, longitude: -81.25 }, {}, 41.5],
  ['nowhere yet, hours after the last test', {}, { tests: [{ timestamp_created: 1 }] }, undefined],
])('the position of a new site: %s', async (_, placed, project, latitude) => {
  let find = (_place: object): void => undefined;
  // The position arrives only when `find` is called, so the test can decide what happens to the
  // new site in the meantime.
  const position = { once: () => new Promise((resolve) => (find = resolve)) };
  const { page, vars } = await openPage('SiteSelectPage', { project: 'job' }, project, '', [
    { provide: POSITION, useValue: position },
  ]);
  // Finishes although the position is still unknown; a page that waited for it here would hang.
  await page.addNewSite();
  // Places the site by hand before the phone answers. A late answer must not overwrite that, which
  // is why the second case expects 41.5 and not 30.
  const site = Object.assign(vars.siteOf('job')!, placed);
  find({ latitude: 30, longitude: -97 });
  // Lets the callbacks that wait for the position run first; without this the site would be
  // checked too early.
  await new Promise(setImmediate);
  expect(site.latitude).toBe(latitude);
});

it("a site's position is a guess until its pin is moved by hand, even if only to where the phone is", async () => {
  const pin = { id: 'house', isMoved: false };
  const { page, vars } = await openPage('CustomerPage', { project: 'job' }, {}, '', [
    { provide: MAP_STATE, useValue: { pins: [pin] } },
  ]);
  // Reports a move of the pin and tells whether the site then still counts as guessed.
  const isGuess = (lat: number, isMoved: boolean) => {
    pin.isMoved = isMoved;
    page.takeMove({ id: 'house', address: '', lat, lng: -97 });
    return isGuessed(vars.sites['house']);
  };
  // The first two calls give the same latitude, 30, so the coordinates cannot tell a guess from a
  // decision; only `isMoved` does. The third takes up a new place that nobody chose, and it is a
  // guess again.
  expect([isGuess(30, false), isGuess(30, true), isGuess(31, false)]).toEqual([true, false, true]);
});

it("a system gets the phone's position only around its tests, as long as its project is open", async () => {
  const { page, project, vars } = await openPage('EquipmentPage', { project: 'job' }, {}, '', [
    { provide: DEVICE_KIND, useValue: { onDevice: true, system: 'android' } },
    { provide: APP_SETTINGS, useValue: { mapFallback: { latitude: 41 }, mapStart: {} } },
  ]);
  // The steps build on each other, as the tests stay in the project: first none at all, then one
  // from two hours ago, then one from half an hour ago in a completed project. Only the last step
  // has both a recent test and an open project, and takes the position.
  const seen = [{}, { minutes: 120 }, { minutes: 30, completed: true }, { completed: false }].map((step) => {
    const { completed, minutes } = { completed: false, minutes: 0, ...step };
    if (minutes) project.tests!.push({ timestamp_created: Date.now() - minutes * 60_000 });
    Object.assign(project, { completed });
    page.saveGeolocation({ latitude: 30, longitude: -97, found: true });
    return vars.equipment['unit'].latitude;
  });
  expect(seen).toEqual([undefined, undefined, undefined, 30]);
});

/**
 * `guessed_at` repeats the coordinates, which marks the position as one the phone supplied. Once
 * somebody moves the site, the two no longer agree.
 */
const OFFICE = { latitude: 41, longitude: -81, guessed_at: '41,-81' };

it.each<[string, site: SiteRecord, what: { hours?: number; isLost?: boolean }, latitude: number, isLookedUp: boolean]>([
  ['where the phone is', {}, {}, 30, true],
  ['there, with no address, if the phone does not know', {}, { isLost: true }, 30, false],
  ['there, with no address, hours after its last test', {}, { hours: 2 }, 30, false],
  ['no longer where it was guessed before', OFFICE, {}, 30, true],
  [
    'where it was guessed, if somebody has typed its address',
    { ...OFFICE, location: { address: '4 Elm' } },
    {},
    41,
    true,
  ],
])("a site's pin stands %s", async (_, site, { hours, isLost }, latitude, collectAddressOnLoad) => {
  // Records the pin instead of drawing it, with its place and whether its address is to be looked
  // up.
  const addPin = vi.fn();
  const { page, project, vars } = await openPage('CustomerPage', { project: 'job' }, {}, '', [
    { provide: DEVICE_KIND, useValue: { onDevice: true, system: 'android' } },
    {
      provide: LOCATION_PROVIDER,
      useValue: { getCurrentLocation: async () => ({ latitude: 30, longitude: -97, found: !isLost }) },
    },
    { provide: MAP_STATE, useValue: { addPin, clearAllData: () => undefined, placePhone: () => undefined } },
  ]);
  // Fills in the site after the page was created, so the case counts from saveGeolocation on.
  Object.assign(vars.sites['house'], site);
  if (hours) project.tests = [{ timestamp_created: Date.now() - hours * 3_600_000 }];
  page.saveGeolocation(await page.findPhone());
  // The place and the lookup are decided separately. A phone that is lost still gives coordinates,
  // which serve for the pin but not for an address. The same holds two hours after the last test,
  // when the phone has probably moved on. A typed address keeps a guessed pin at 41.
  expect(addPin).toHaveBeenCalledWith(expect.objectContaining({ latitude, collectAddressOnLoad }));
});

/** The quick tests after a test for Ann, so many minutes ago. */
async function afterAnn(name: PageName, minutes: number) {
  const opened = await openPage(name, { project: STAGING });
  const { engine, vars } = opened;
  vars.setDefaultProject();
  // The quick tests are switched on before the test and the customer are put in, so both belong to
  // the site that is in use now.
  engine.activateProject(STAGING);
  const testInfo = {};
  vars.projectOf()!.tests = [{ timestamp_created: Date.now() - minutes * 60_000, testInfo }];
  vars.siteOf()!.customer = { name: 'Ann' };
  // A function, because the answer is wanted only after the page has done its work. It goes from
  // the test to the site of its visit and from there to the customer, so it stays right even if
  // the test has been moved to another site.
  return { ...opened, tested: () => vars.siteOf(visitOf(testInfo))?.customer?.name };
}

it.each<PageName>(['CustomerPage', 'SiteCustomerModal'])('%s: the previous customer keeps the test', async (name) => {
  const { page, tested, vars } = await afterAnn(name, 120);
  page.pageShown();
  // Changes the name in place, between the two hooks: at pageShown the page can still see Ann, and
  // at pageHidden it finds Bob.
  vars.siteOf()!.customer!.name = 'Bob';
  page.pageHidden();
  // Two hours after the test, another name means another customer and not a correction. Ann keeps
  // her test, and Bob has the site in use.
  expect([tested(), vars.siteOf()!.customer!.name]).toEqual(['Ann', 'Bob']);
});

it('a customer who is added right after Ann was named takes none of her tests', async () => {
  const { engine, page, tested } = await afterAnn('SiteSelectPage', 1);
  // Stores what was typed just before the change, so those readings are settled while Ann is still
  // the customer.
  engine.typedReadings.keep();
  await page.addNewSite();
  expect(tested()).toBe('Ann');
});

it.each<[string, PageName, string]>([
  ['a saved site', 'SiteSelectPage', 'newSiteSelect'],
  ['a new site', 'SiteSelectPage', 'addNewSite'],
  ['a site from the measuring screen', 'SitesPage', 'newSiteSelect'],
])('a project that turns to %s sends its files anew, and judges its forms by that site', async (_, name, choose) => {
  const records = {
    specialProjectType: 'REDozezu - Low Income',
    utility_information_submitted: true,
    evacuation_upload: { id: 7 },
  };
  const { page, project, template, vars } = await openPage(name, { project: 'job' }, records);
  // The meter's number belongs to the site 'house', and the site that is turned to has none. The
  // form depends on it, although its flag stands on the project.
  vars.sites['house'].zuz = { customer_meter_id: 'M-1' };
  template.validateProject();
  // Asks the template anew at each call, since the entry is judged again after the change of site.
  const isDone = () => template.entry('job_site.utility_information')?.complete;
  expect(isDone()).toBe(true);
  await page[choose]('unused');
  // The uploaded file is forgotten, so that it is sent again for the new site.
  expect([isDone(), project.evacuation_upload]).toEqual([false, undefined]);
});

// The mode a job was left in is kept if it suits the type it is begun as. 'Heat Pump' does not
// suit 'efficiency' and gives way to it, and the same holds the other way round; a furnace, or
// 'nist-efficiency-hp' for a heat pump, stays.
it.each<[string, left: TestMode, mode: TestMode]>([
  ['efficiency-hp', 'efficiency', 'Heat Pump'],
  ['efficiency', 'Heat Pump', 'efficiency'],
  ['efficiency', 'Gas Furnace', 'Gas Furnace'],
  ['efficiency-hp', 'nist-efficiency-hp', 'nist-efficiency-hp'],
])('a job that is begun again as %s, and was left in %s, goes on in %s', async (type, left, mode) => {
  const { page, vars, engine } = await openPage('TestModesPage', { modal: true });
  const goes_on_in = { mode: left, time: 1 };
  Object.assign(vars.projects['old'], { specialProjectType: 'efficiency', goes_on_in, equipmentKey: 'unused' });
  page.jobs.makeProject = async () => ({ third_party: {}, begun: 'old' });
  await page.startSTProject(type, {});
  expect([vars.activeProject, vars.mode, engine.mode]).toEqual(['old', mode, mode]);
  // The stored mode is brought in line as well, or the next opening would fall back to the former
  // one.
  expect(vars.projects['old'].goes_on_in?.mode).toBe(mode);
});

it('a system that the cloud makes for a job stands where its site is', async () => {
  const made: unknown[][] = [];
  const cloud = {
    // The list of sites is of no use here, so it answers with nothing; only the call that makes
    // the system is recorded.
    sitesList: async () => null,
    equipmentSaveStandalone: async (...place: unknown[]) => (made.push(place), { cloud_id: 9 }),
  };
  const { page, navigation } = await openPage('SitesListPage', {}, {}, '', [
    { provide: CloudDataCallsProvider, useValue: cloud },
  ]);
  // The cloud gives coordinates as text. The check below expects numbers, so they have to be
  // converted on the way.
  page.siteSelected = { cloud_id: 4, lat: '41.5', lng: '-81.25' };
  const closed = vi.spyOn(navigation, 'closeModal');
  await page.createNewSystem();
  expect(made).toEqual([[4, 41.5, -81.25]]);
  // The opener gets the new system together with the mark that it is new.
  expect(closed).toHaveBeenCalledWith(expect.objectContaining({ equipment: { cloud_id: 9 }, isNewSystem: true }));
});

it.each([
  [true, ['3.11 mi', 5, 5]],
  [false, ['--', undefined, undefined]],
])('lists tell distances only if the phone knows its position: %s', async (isFound, expected) => {
  // The list states a distance in either case, so a figure without a known position would be easy
  // to show, and wrong.
  const list = async () => ({ data: [{ id: 1, d_km_dist: 5 }] });
  const cloud = {
    getThirdPartyProjects: async () => ({ data: { projects: (await list()).data } }),
    sitesList: list,
    equipmentList: list,
  };
  const never = new Promise(() => undefined);
  // A request with a time limit fails when it runs out, and one without a limit never settles. A
  // page that forgot the limit would wait forever, and its list would not appear.
  const once = async (limitMs?: number) =>
    isFound ? { latitude: 30, longitude: -97 } : limitMs ? Promise.reject(new Error('Too late')) : never;
  const services = [
    { provide: CloudDataCallsProvider, useValue: cloud },
    { provide: POSITION, useValue: { once } },
  ];
  const { page: start } = await openPage('TestModesPage', { modal: true }, {}, '', services);
  await start.checkForProjects();
  const { page: picker } = await openPage('SitesListPage', {}, {}, '', services);
  // The search starts by itself when the page opens, so the test waits until it is over before it
  // picks a site.
  await vi.waitFor(() => expect(picker.searching).toBe(false));
  picker.site = { id: 1 };
  await picker.getEquipmentByLocation();
  const [site, system] = [picker.sites.rows[0], picker.equipment.rows[0]];
  // 5 km are 3.11 miles. Without a position the start page shows dashes, and the rows of the
  // pickers lose their distance.
  expect([start.getDistance(0), site.d_km_dist, system.d_km_dist]).toEqual(expected);
});

it('the lists of jobs are asked for again after an hour, but not while one is being started', async () => {
  let [now, jobs] = [0, ['Monday']];
  // Only the clock is replaced and timers still run in real time, so an hour can pass without
  // waiting. It is restored at the end, as it is shared with the tests after this one.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now);
  onTestFinished(() => clock.mockRestore());
  const cloud = {
    getProjects: vi.fn(async () => jobs.length > 0),
    // An empty list stands for a phone without a connection: the request fails, which is not the
    // same as having no jobs.
    getThirdPartyProjects: async () =>
      jobs.length ? { data: { projects: jobs.map((s_desc) => ({ s_desc })) } } : Promise.reject(new Error('Offline')),
  };
  const resumed = new Subject<void>();
  const { page, vars } = await openPage('TestModesPage', {}, {}, 'Start Blank', [
    { provide: CloudDataCallsProvider, useValue: cloud },
    { provide: APP_LIFECYCLE, useValue: { resumed } },
  ]);
  vars.profile = { f_third_party_linked: true };
  page.pageShown();
  page.ngDoCheck();
  const shown = async () => {
    // Lets the answers to the requests arrive before the rows are read.
    await new Promise((resolve) => setTimeout(resolve));
    return page.jobs.projects_third_party.map(({ s_desc }: { s_desc: string }) => s_desc);
  };
  expect(await shown()).toEqual(['Monday']);
  // Moves the clock on, changes what the cloud would answer, and then brings the app back to the
  // front, as unlocking the phone does.
  const unlock = (later: number, list: string[]) => {
    [now, jobs] = [now + later * 60_000, list];
    resumed.next();
    return shown();
  };
  // After 59 minutes nothing is requested. One minute later the hour is full and the request goes
  // out but fails, so the old row stays.
  expect(await unlock(59, ['Tuesday'])).toEqual(['Monday']);
  expect(await unlock(1, [])).toEqual(['Monday']);
  // The rows take no tap that was meant for what stood there before.
  await vi.waitFor(() => expect(page.haveRowsChanged).toBe(false), 10_000);
  // A failed request does not count as an update, so the next return, a minute later, tries again
  // at once instead of waiting for another hour.
  expect(await unlock(1, ['Tuesday'])).toEqual(['Tuesday']);
  page.ngDoCheck();
  expect(page.haveRowsChanged).toBe(true);

  // Holds the start of a job open at its question until `choose` is called.
  let choose!: () => void;
  page.starter.alertNewProject = () => new Promise<void>((resolve) => (choose = resolve));
  const started = page.startOpenProject({ project_id: '7' });
  // The hour is over, but new rows would now slip in under a job that is being started. The update
  // is put off, not dropped: it comes as soon as the start is finished.
  expect(await unlock(60, ['Wednesday'])).toEqual(['Tuesday']);
  choose();
  await started;
  expect(await shown()).toEqual(['Wednesday']);

  page.pageHidden();
  // A hidden page does not ask, either, and catches up when it is shown again.
  expect(await unlock(60, ['Thursday'])).toEqual(['Wednesday']);
  page.pageShown();
  expect(await shown()).toEqual(['Thursday']);
  // At the first showing, at 60 minutes, at 61, after the start of the job, and when the page is
  // shown again.
  expect(cloud.getProjects).toHaveBeenCalledTimes(5);
});

it.each(['jobs', 'programs'])(
  'rows of %s take no tap right after they have changed, also if they change twice',
  async (rows) => {
    const { page, vars } = await openPage('TestModesPage', {});
    vi.useFakeTimers();
    // Later tests in this file wait in real time, so the timers have to be given back even if this
    // one fails.
    onTestFinished(() => void vi.useRealTimers());
    const change = (): void => {
      // A new empty array each time. The content is the same, so the page has to notice the change
      // by the array's identity.
      if (rows === 'jobs') page.jobs.projects_third_party = [];
      else vars.permissions = { ...vars.permissions, title24: !vars.permissions.title24 };
      // The change is noticed when Angular checks the page, and here that has to be called by
      // hand.
      page.ngDoCheck();
    };
    change();
    for (let time = 0; time < 2; time++) {
      change();
      // In the second round 800 ms have passed since the first change but only 400 since the last,
      // and the rows are still closed to taps. Each change therefore starts the wait anew.
      vi.advanceTimersByTime(400);
      expect(page.haveRowsChanged).toBe(true);
    }
    // Makes 500 ms since the last change, and now taps count again.
    vi.advanceTimersByTime(100);
    expect(page.haveRowsChanged).toBe(false);
  },
);

it('only finished projects that the cloud has as they are now leave the phone', async () => {
  const { page, vars } = await openPage('ProjectsPage', {}, { completed: true }, 'Yes');
  // All three are finished, so that only their state in the cloud differs; the fourth is in the
  // cloud but not finished.
  const others = ['sent', 'sent and edited', 'never sent'].map((name) => [name, { completed: true }]);
  Object.assign(vars.projects, Object.fromEntries(others), { 'sent, but not finished': {} });
  vars.projects['staging'].completed = true;
  // Edits stand in memory for a while, and count from the moment they are stored.
  let isStored = false;
  vi.spyOn(vars, 'storeProjectStructure').mockImplementation(async () => (isStored = true));
  // 'sent and edited' passes for synced until the edits are stored. The page therefore has to
  // store first and ask afterwards, or it would delete work the cloud has never seen.
  vi.spyOn(vars, 'isSynced').mockImplementation(
    (key) => key !== 'never sent' && !(isStored && key === 'sent and edited'),
  );
  // Opening the page may have stored already; only a store during the deletion is to count.
  isStored = false;
  await page.deleteSyncedProjects();
  // 'sent' alone may go. 'staging' and 'job' are finished and synced, too, but stay all the same.
  const kept = ['staging', 'job', 'old', 'sent and edited', 'never sent', 'sent, but not finished'];
  // Sorted on both sides, since the order of the projects does not matter here.
  expect(Object.keys(vars.projects).toSorted()).toEqual(kept.toSorted());
});

it('deletes those tests of a run that were ticked', async () => {
  const { page, project } = await openPage('ModesPage', {}, { tests: TESTS() }, 'Yes');
  // Ticks the record itself, from the project's own list.
  page.tick(project.tests![0]);
  await page.deleteSelected();
  expect(project.tests?.map(({ test_id }) => test_id)).toEqual(['after']);
});

it('a system that is tapped on the map is measured in its own project, at its own site', async () => {
  const { page, vars } = await openPage('ModesPage', {});
  // Unit and project do not yet point to each other: the unit names 'old', but that project has to
  // take over the unit and its site when it is activated.
  Object.assign(vars.equipment['unused'], { projectKey: 'old', siteKey: 'unused' });
  await page.activate('unused');
  expect(vars.projects['old']).toMatchObject({ equipmentKey: 'unused', siteKey: 'unused' });
  expect(vars.activeProject).toBe('old');
});

it('two quick taps on a system of the map ask only once whether that is another unit', async () => {
  // The project already has a test, so turning to a unit other than 'unit' raises the question in
  // the first place.
  const tested = { tests: [{ testInfo: {} }] };
  const { page, project, vars, went } = await openPage('ModesPage', {}, tested, 'Cancel');
  Object.assign(vars.equipment['unused'], { projectKey: 'job', siteKey: 'house' });
  // Both calls start before the question is answered. The second must not open a dialog of its
  // own, and after "Cancel" the project keeps its unit.
  await Promise.all([page.activate('unused'), page.activate('unused')]);
  expect([went, project.equipmentKey]).toEqual([['"Another Unit?"'], 'unit']);
});

it.each([
  [{ saved: true }, ['back']],
  [{ saved: false, fromMemory: true }, []],
])('the list of found tools closes once the last one is in the toolbox: %o', async (saving, expected) => {
  // No other tool is left in the list, so after a successful save there is nothing to stay for. If
  // the save fails, the list has to remain, so that the tool can be tried again.
  const bluetooth = { devices_found_in_scan: [], saveDevice: async () => saving, scanForType: async () => [] };
  const { page, went } = await openPage('BtScanModalPage', {}, {}, '', [
    { provide: BluetoothConnect, useValue: bluetooth },
  ]);
  await page.save({ id: 'a' });
  expect(went).toEqual(expected);
});

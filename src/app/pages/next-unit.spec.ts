import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openPage, standInForBrowser } from './open-page.fixture';
import type { ProjectRecords } from '../../providers/global-vars/project-records';
import { openProfile } from '../../pages/equipment/system-profile/open-profile';
import { takeEntries } from '../../providers/engine/equipment/active-system';
import { allFields, type EquipmentRecord, type Photo, type ProjectRecord } from '../../providers/global-vars/records';
import type { GlobalVars } from '../../providers/global-vars/global-vars';

standInForBrowser();
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
afterEach(() => void vi.useRealTimers());

const FORMS = ['system_information', 'system_profile', 'electrical_information', 'current_condition'];
const UPSTAIRS: EquipmentRecord = {
  name: 'Upstairs',
  tonnage_nominal: '5',
  refrigerant: { name: 'R22' },
  metering_device: 'Piston',
  condenser_make: 'A',
  condenser_model: 'B',
  condenser_serial: 'C',
  phase: 'Single',
  voltage_nominal: '240',
  efficiency_seasonal: '13-16',
};
const R22: EquipmentRecord = { refrigerant: { name: 'R22' } };
const AIR = { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50, temperature_leaving_dry_bulb: 55 };
const READINGS = {
  ...AIR,
  relative_humidity_leaving: 90,
  temperature_outdoor_dry_bulb: 95,
  temperature_liquid_line: 100,
  temperature_suction_line_condenser: 55,
  pressure_evaporator: 118,
  pressure_condenser: 340,
  voltage_l1: 240,
  amperage_l1: 12,
  voltage_l1_ahu: 120,
  amperage_l1_ahu: 4,
};

/** A house whose project has this system, and what a technician does there. */
async function house(type: string, system: EquipmentRecord, answer = 'Continue') {
  const submitted = Object.fromEntries(FORMS.map((form) => [`${form}_submitted`, true])) as ProjectRecord;
  const project = { specialProjectType: type, ...submitted };
  const all = await openPage('EquipmentSelectPage', { project: 'job' }, project, answer);
  const { engine, page, template, vars } = all;
  const settle = () => vi.advanceTimersByTime(100);
  Object.assign(vars.equipment['unit'], structuredClone(system));
  engine.activateProject('job');
  settle();
  return {
    ...all,
    measure() {
      Object.assign(engine.data, READINGS);
      for (let pass = 0; pass < 3; pass++) engine.runCalculations();
    },
    async choose(key: string) {
      await page.newEquipmentSelect(key);
      settle();
    },
    async add() {
      page.isLeaving = false;
      await page.addNewEquipment();
      settle();
    },
    /** What the profile says, and what is measured by. */
    sides: () =>
      [vars.equipmentOf()!, engine].map((side) =>
        ['tonnage_nominal', 'metering_device', 'efficiency_seasonal']
          .map((field) => String(allFields(side)[field]))
          .concat(side.refrigerant?.name ?? ''),
      ),
    forms: () => FORMS.filter((form) => template.entry(`equipment_information.${form}`)?.complete),
  };
}

it.each([
  ['has a nameplate', UPSTAIRS],
  ['has none', { ...UPSTAIRS, condenser_make: '', condenser_model: '', condenser_serial: '' }],
])('an added system gets nothing of the one before, which %s and has its tests and forms again', async (_, system) => {
  const { add, choose, engine, forms, measure, project, sides, template, vars } = await house('RAZ', system);
  measure();
  engine.startSnapshot('test in');
  template.validateProject();
  const before = [forms(), project.ac_system_test_in_completed, sides()];
  expect(before[1]).toBe(true);

  template.data.complete = true;
  await add();
  // Nothing is submitted with an empty system.
  expect(template.data.complete).toBe(false);
  expect(sides()).toEqual(Array(2).fill(['2', 'TXV', '13-16', 'R410A']));
  expect([forms(), project.ac_system_test_in_completed, project.measurements_completed]).toEqual([[], false, false]);
  expect(engine.enterTestHalf('ac_system_test_in', 'outdoor')).toBeUndefined();
  expect(engine.data.temperature_liquid_line).toBeUndefined();

  await choose('unit');
  expect([forms(), project.ac_system_test_in_completed, sides()]).toEqual(before);
  expect(project.tests?.[0].testInfo).not.toHaveProperty('equipmentKey');
  expect(vars.equipmentOf()).toMatchObject(system);
});

it('a test follows a corrected tonnage also after another system was added by mistake', async () => {
  const { add, choose, engine, measure, project, vars } = await house('Title 24 - AOR', UPSTAIRS);
  measure();
  engine.startSnapshot('test in');
  await add();
  await choose('unit');
  vars.equipmentOf()!.tonnage_nominal = '3';
  takeEntries(engine);
  expect(project.tests?.[0].testInfo).toMatchObject({ tonnage_nominal: '3', targets: { airflow: 1200 } });
});

it('a system whose record names nothing is judged as its profile shows it, and not like the one before', async () => {
  const { choose, measure, sides, vars, went } = await house('efficiency', { ...UPSTAIRS, condenser_serial: 'C' });
  measure();
  vars.equipment['bare'] = { name: 'Downstairs', condenser_serial: 'D' };
  await choose('bare');
  expect(went).toEqual(['"Change Equipment?"', 'back']);
  expect(sides()).toEqual([
    ['', 'TXV', '13-16', 'R410A'],
    ['1', 'TXV', '13-16', 'R410A'],
  ]);
});

it('what was measured stays with the system whose record is found by the serial number alone', async () => {
  const { choose, engine, measure, sides, vars, went } = await house('efficiency', { condenser_serial: 'c ' });
  measure();
  vars.equipment['known'] = structuredClone(UPSTAIRS);
  await choose('known');
  expect(went).toEqual(['back']);
  expect(engine.data).toMatchObject(READINGS);
  expect(sides()).toEqual(Array(2).fill(['5', 'Piston', '13-16', 'R22']));
});

it('what is read goes on while the record of a system is added that nobody has named yet', async () => {
  const { add, engine, measure, sides, went } = await house('efficiency', {});
  measure();
  await add();
  expect(went).toEqual(['back']);
  expect(engine.data).toMatchObject(READINGS);
  expect(sides()).toEqual(Array(2).fill(['2', 'TXV', '13-16', 'R410A']));
});

it('a furnace gets no readings of the one before', async () => {
  const { choose, engine, vars, went } = await house('Gas Furnace Test', { ah_serial: 'A' });
  engine.data_heating.o2 = 7.7;
  vars.equipment['next'] = { ah_serial: 'B' };
  await choose('next');
  expect([went, engine.data_heating.o2]).toEqual([['"Change Equipment?"', 'back'], undefined]);
});

it('nor does it when another project is being measured', async () => {
  const { choose, project, vars } = await house('VUZO IEMF', { ah_serial: 'A' });
  project.gas_furnace_system_test_in_data = { o2: 7.7 };
  vars.activeProject = 'staging';
  vars.equipment['next'] = { ah_serial: 'B' };
  await choose('next');
  expect(project.gas_furnace_system_test_in_data).toBeNull();
  await choose('unit');
  expect(project.gas_furnace_system_test_in_data).toEqual({ o2: 7.7 });
});

it('what waits for the other test of a project is no reading of its next unit', async () => {
  const { choose, engine, vars, went } = await house('RAZ', UPSTAIRS);
  engine.data.temperature_liquid_line = 95;
  engine.turnToTest('test_out');
  vars.equipment['next'] = { condenser_serial: 'D' };
  await choose('next');
  engine.turnToTest('test_in');
  expect([went, engine.data.temperature_liquid_line]).toEqual([['"Change Equipment?"', 'back'], undefined]);
});

it('what was tested of an added system stays its own when the one before is chosen again', async () => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', {
    condenser_serial: 'C',
    tonnage_nominal: '3',
  });
  const test = () => {
    measure();
    engine.startSnapshot();
  };
  test();
  await add();
  const { equipmentKey } = project;
  test();
  await choose('unit');
  // By its name it can be chosen again.
  expect(vars.equipment[equipmentKey!].name).toBe('System 4');
  expect(project.tests?.map(({ testInfo }) => testInfo?.['equipmentKey'])).toEqual([undefined, equipmentKey]);
  expect(engine.data.temperature_liquid_line).toBeUndefined();
});

it('a test that follows a wrong tonnage, and then the right one again, is what it was', async () => {
  const { engine, measure, project, vars } = await house('Title 24 - AOR', UPSTAIRS);
  measure();
  engine.startSnapshot('test in');
  const saved = () => rounded(project.tests![0].testInfo);
  const before = saved();
  const results = ['1', '3', '5'].map((tons) => {
    vars.equipmentOf()!.tonnage_nominal = tons;
    takeEntries(engine);
    return saved();
  });
  expect(results[0]).not.toEqual(before);
  expect(results[2]).toMatchObject(before as object);
});

const rounded = (value: unknown): unknown =>
  JSON.parse(
    JSON.stringify(value, (key, part: unknown) =>
      key.startsWith('timestamp') ? undefined : typeof part === 'number' ? Number(part.toPrecision(9)) : part,
    ),
  );

it.each([
  ['', undefined],
  ['1', undefined],
  ['1', 700],
  // As an added system begins.
  [2, undefined],
])(
  'a test from before the tonnage was entered ("%s", airflow %s) becomes that of the system',
  async (tons, airflow) => {
    const tested = async (tonnage_nominal: string | number) => {
      const all = await house('efficiency', { ...UPSTAIRS, tonnage_nominal });
      all.engine.data.airflow = airflow;
      all.measure();
      all.engine.startSnapshot();
      return all;
    };
    const [early, late] = [await tested(tons), await tested('3')];
    // The first choice is a slip.
    for (const tonnage_nominal of ['4', '3']) {
      Object.assign(early.vars.equipmentOf()!, { tonnage_nominal });
      takeEntries(early.engine);
    }
    const [test, expected] = [early, late].map(({ project }) => rounded(project.tests![0].testInfo));
    expect(test).toEqual({ ...(expected as object), tonnage_assumed: true });
  },
);

it('what was done to a system is said of it alone, and is there again with it', async () => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', UPSTAIRS);
  const charge = { time: Date.now(), step: 10, live: false, by_approach: false, steps: {}, log: [-1.5] };
  const work = {
    time_start: '3/7/2026, 9:00:00 AM',
    leak_test_result: 'Pass',
    ultimate_vacuum: '212',
    zephlon_evacuation_completed: true,
    lbsAdjustment: '2.50',
    replacedFilter: true,
    guided_charge: charge,
  } satisfies ProjectRecord;
  Object.assign(project, structuredClone(work));
  const test = () => {
    measure();
    engine.startSnapshot();
  };
  test();
  await add();
  for (const field of Object.keys(work)) expect(allFields(project)[field]).toBeNull();
  expect([engine.charge_airflow_current_step, engine.data.refrigerant_charge_log]).toEqual([0, []]);
  project.leak_test_result = 'Fail';
  test();
  const said = async () => {
    const sent = await Promise.all(project.tests!.map(({ testInfo }) => engine.gatherProjectData('job', testInfo)));
    return sent.map(({ Object: { equipmentObj, projectObj } }) => [
      equipmentObj.condenser_serial,
      projectObj.leak_test_result,
      projectObj.lbsAdjustment ?? undefined,
    ]);
  };
  const both = [
    ['C', 'Pass', '2.50'],
    [undefined, 'Fail', undefined],
  ];
  expect(await said()).toEqual(both);
  await choose('unit');
  expect(vars.projects['job']).toMatchObject(work);
  expect(engine.charge_airflow_current_step).toBe(10);
  expect(await said()).toEqual(both);
});

it('a unit that comes back has its own duct test, and nothing of what was read at the ducts of the next one', async () => {
  const { add, choose, engine, project, went } = await house('RAZ', { tonnage_nominal: '3' });
  const testDucts = (attic: number) => {
    Object.assign(engine.data, { temperature_entering_dry_bulb: 75, temperature_attic_dry_bulb: attic });
    Object.assign(project, { duct_test_return_leakage_completed: true, temperature_attic_dry_bulb: attic });
    engine.saveTemporaryTest('Return Duct Leakage Test', 'Duct Test');
  };
  testDucts(110);
  await add();
  testDucts(120);
  await choose('unit');
  expect(project).toMatchObject({ duct_test_return_leakage_completed: true, temperature_attic_dry_bulb: 110 });
  expect(engine.data.temperature_attic_dry_bulb).toBeUndefined();
  // Both are saved.
  expect(went).toEqual(['back', 'back']);
});

const ROOF: EquipmentRecord = { name: 'Roof', ...R22 };

it.each<[string, string, EquipmentRecord, ProjectRecord, EquipmentRecord | undefined, boolean]>([
  ['nothing', 'efficiency', { name: 'Equipment 1' }, {}, undefined, true],
  ['nothing', 'efficiency', { name: 'Equipment 1' }, { tests: [{ testInfo: {} }] }, ROOF, true],
  ['nothing but what the program expects', 'Vuvaziz Azuvozuv - Mfg', { name: 'System 2', ...R22 }, {}, undefined, true],
  ['a name and a profile', 'efficiency', { name: 'Upstairs', tonnage_nominal: '2' }, {}, undefined, false],
  ['nothing but an invoice', 'RAZ', { name: 'System 2', photo_invoice: 'invoice_1.jpg' }, {}, undefined, true],
  ['a photo', 'efficiency', { photo_condenser: 'condenser_1.jpg' }, {}, undefined, false],
  ['a form', 'efficiency', {}, { system_information_submitted: true }, undefined, false],
])('of a system was entered: %s (%s)', async (_, specialProjectType, system, done, next, isNone) => {
  const work: ProjectRecord = { leak_test_result: 'Pass', corrective_actions_submitted: true };
  const project = { specialProjectType, ...work, ...done };
  const { page, vars } = await openPage('EquipmentSelectPage', { project: 'job' }, project);
  Object.assign(vars.equipment, { unit: system, roof: next });
  if (next) await page.newEquipmentSelect('roof');
  else await page.addNewEquipment();
  // As long as that is nothing, what was done belongs to the system that takes its place.
  const { earlier_systems, leak_test_result, tests = [] } = vars.projects['job'];
  expect(leak_test_result).toBe(isNone ? 'Pass' : null);
  // A photo is still to reach the cloud.
  expect(earlier_systems).toEqual(isNone && !system.photo_invoice ? undefined : ['unit']);
  for (const { testInfo } of tests) expect(testInfo).not.toHaveProperty('equipmentKey');
});

it.each<[string, EquipmentRecord, boolean]>([
  ['nothing is known but a photo', { name: 'Equipment 1' }, true],
  ['only the size is known', { name: 'Equipment 1', tonnage_nominal: '3' }, true],
  ['the serial number is the same', { name: 'Equipment 1', condenser_serial: 'R' }, true],
  ['nothing is known, in a job of the office', {}, true],
  ['another one was entered', { name: 'Equipment 1', condenser_serial: 'A' }, false],
])('photos of a system of which %s', async (_, entered, goAlong) => {
  const { page, vars } = await openPage('EquipmentSelectPage', { project: 'job' });
  const section = (notes: string, ...photos: [tag: string, file_name: string, id: number][]) => ({
    name: 'Equipment Photos',
    hasNotes: true,
    notes,
    photos: photos.map(([tag, file_name, id]) => ({ tag, section: 'equipment', file_name, aspect_ratio: 1, id })),
  });
  const attic = ['equipment', 'attic_3.jpg', 3] as const;
  const before: EquipmentRecord = {
    ...entered,
    photo_condenser: 'new_4.jpg',
    photos: { equipment: section('Wet', [...attic], ['condenser', 'new_4.jpg', 4]) },
  };
  const roof: EquipmentRecord = {
    name: 'Roof',
    condenser_serial: 'R',
    photo_condenser: 'old_1.jpg',
    photos: { equipment: section('Last year', ['condenser', 'old_1.jpg', 1]) },
  };
  Object.assign(vars.equipment, structuredClone({ unit: before, roof }));
  await page.newEquipmentSelect('roof');
  const { unit, roof: next } = vars.equipment;
  if (!goAlong) return void expect([unit.photos, next]).toEqual([before.photos, expect.objectContaining(roof)]);
  expect(unit.photos!['equipment'].photos).toEqual([]);
  // The cloud has those of machines with their system: there it is still to go, and must not come back here.
  const photos = section('Last year\nWet', ['condenser', 'old_1.jpg', 1], [...attic], ['condenser', 'new_4.jpg', 0]);
  delete (photos.photos[2] as Photo).id;
  expect([next.photo_condenser, next.photos, unit.photos_deleted]).toEqual(['old_1.jpg', { equipment: photos }, [4]]);

  // The wrong one was chosen.
  await page.newEquipmentSelect('unit');
  expect(next).toMatchObject(roof);
  expect(unit.photo_condenser).toBe('new_4.jpg');
  expect(unit.photos!['equipment']).toMatchObject({
    notes: 'Wet',
    photos: [{ file_name: 'attic_3.jpg', id: 3 }, { file_name: 'new_4.jpg' }],
  });
});

const SMITHS = { siteKey: 'smith', equipmentKey: 'wrong' };
const HERE = { siteKey: 'house', equipmentKey: 'wrong' };
/** They have moved out: the next tenant has a site of his own. */
const BOTH = { siteKey: 'smith', equipmentKey: 'wrong', other_units: ['right'] };

/** The Smiths are customers, too, beside the Joneses in the house. */
function serveTwo({ projects, sites }: GlobalVars, others: Record<string, ProjectRecord> = { smiths: SMITHS }): void {
  Object.assign(projects, others);
  Object.assign(sites, { smith: { customer: { name: 'Smith' } }, house: { customer: { name: 'Jones' } } });
}

it.each<[string, ProjectRecord, EquipmentRecord, deed: 'photo' | 'test' | undefined, isSlip: boolean]>([
  ["another customer's", SMITHS, UPSTAIRS, undefined, true],
  ["another customer's without a nameplate", SMITHS, { name: 'Roof' }, undefined, true],
  ["another customer's, which is noticed after a photo", SMITHS, UPSTAIRS, 'photo', true],
  ["another customer's, which was tested", SMITHS, UPSTAIRS, 'test', false],
  ['one of the same house, and then its next one', HERE, UPSTAIRS, undefined, false],
  ['the same without nameplates', HERE, { name: 'Roof' }, undefined, false],
  ['one of the last tenant, and then his next one', BOTH, UPSTAIRS, undefined, false],
  ["nobody's", {}, UPSTAIRS, undefined, false],
])('a system is chosen for an unknown one, and then another: %s', async (_, others, wrong, deed, isSlip) => {
  const { choose, engine, measure, project, vars, went } = await house('efficiency', { name: 'System 1' });
  serveTwo(vars, { smithsProject1: others });
  const photograph = (key: string, file_name: string) => {
    vars.initializeEquipmentPhotos(key);
    const { photos } = vars.equipmentOf(key)!;
    photos!['equipment'].photos.push({ tag: 'condenser', section: 'equipment', file_name, aspect_ratio: 1 });
  };
  const filesOf = (key: string) => vars.equipment[key].photos?.['equipment'].photos.map(({ file_name }) => file_name);
  Object.assign(vars.equipment, structuredClone({ wrong, right: { name: 'Attic', condenser_serial: 'R' } }));
  if (others.equipmentKey) photograph('smithsProject1', 'smithsProject1_condenser_1.jpg');
  const theirs = filesOf('wrong') ?? [];
  photograph('job', 'job_condenser_2.jpg');
  measure();
  engine.startSnapshot();
  await choose('wrong');
  if (deed === 'photo') photograph('job', 'job_condenser_4.jpg');
  if (deed === 'test') engine.startSnapshot();
  await choose('right');
  const taken = ['job_condenser_2.jpg', ...(deed === 'photo' ? ['job_condenser_4.jpg'] : [])];
  expect([filesOf('right') ?? [], filesOf('wrong')]).toEqual(isSlip ? [taken, theirs] : [[], [...theirs, ...taken]]);
  expect(project.tests![0].testInfo?.['equipmentKey']).toBe(isSlip ? undefined : 'wrong');
  // What was measured is the right one's as well, and nobody sends the wrong one.
  expect(engine.data.temperature_liquid_line).toBe(isSlip ? 100 : undefined);
  expect(went.filter((title) => title !== 'back')).toEqual([]);
  expect(project.earlier_systems).toEqual(isSlip ? undefined : ['wrong']);
});

it("a unit that is added to the last tenant's keeps nothing of it", async () => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', { name: 'System 1' });
  serveTwo(vars);
  project.siteKey = 'house';
  vars.equipment['wrong'] = { ...UPSTAIRS };
  measure();
  engine.startSnapshot();
  await choose('wrong');
  vars.initializeEquipmentPhotos('job');
  const photo = { tag: 'condenser', section: 'equipment', file_name: 'job_condenser_1.jpg', aspect_ratio: 1 };
  vars.equipment['wrong'].photos!['equipment'].photos.push(photo);
  await add();
  expect(project.tests![0].testInfo).toMatchObject({ equipmentKey: 'wrong', equipment: { name: 'Upstairs' } });
  expect(vars.equipment['wrong'].photos!['equipment'].photos).toHaveLength(1);
});

it("another customer's system that was chosen by mistake keeps its photo and its note", async () => {
  const { choose, project, vars } = await house('efficiency', { name: 'System 1' });
  serveTwo(vars);
  project.siteKey = 'house';
  for (const form of FORMS) delete allFields(project)[`${form}_submitted`];
  // Taken in the quick tests.
  const photo = { tag: 'condenser', section: 'equipment', file_name: 'staging_condenser_1.jpg', aspect_ratio: 1 };
  const photos = {
    equipment: { name: 'Equipment', hasNotes: false, notes: null, photos: [photo] },
    attic: { name: 'Attic', hasNotes: true, notes: 'Mind the dog', photos: [] },
  };
  Object.assign(vars.equipment, { wrong: { ...UPSTAIRS, photos }, right: { condenser_serial: 'R' } });
  await choose('wrong');
  await choose('right');
  expect([vars.equipment['wrong'].photos, vars.equipment['right'].photos]).toEqual([photos, undefined]);
  expect(photos.equipment.photos).toEqual([photo]);
});

it("what is photographed first goes along when another customer's system had been chosen before it", async () => {
  const { choose, project, vars } = await house('efficiency', { name: 'System 1' });
  serveTwo(vars);
  project.siteKey = 'house';
  for (const form of FORMS) delete allFields(project)[`${form}_submitted`];
  Object.assign(vars.equipment, { wrong: { ...UPSTAIRS }, right: { condenser_serial: 'R' } });
  await choose('wrong');
  vars.initializeEquipmentPhotos('job');
  const photo = { tag: 'condenser', section: 'equipment', file_name: 'job_condenser_1.jpg', aspect_ratio: 1 };
  vars.equipment['wrong'].photos!['equipment'].photos.push(photo);
  await choose('right');
  const shown = ['wrong', 'right'].map((key) => vars.equipment[key].photos?.['equipment'].photos.length ?? 0);
  expect([shown, project.earlier_systems]).toEqual([[0, 1], undefined]);
});

it.each([
  ['the first one was chosen again before', '3', ['wrong', 'unit', 'right'], 'right'],
  ['and the wrong one once more', '3', ['wrong', 'unit', 'wrong', 'right'], 'right'],
  ['but it is of another size, and he keeps his readings', '5', ['wrong', 'right'], 'wrong'],
])(
  'photos are with the system that is shown when a wrong one is put right: %s',
  async (_, tonnage_nominal, chosen, shown) => {
    const { choose, engine, vars } = await house('efficiency', { name: 'System 1', tonnage_nominal: '3' }, 'Cancel');
    Object.assign(vars.equipment, { wrong: { name: 'Roof' }, right: { name: 'Attic', tonnage_nominal } });
    serveTwo(vars);
    vars.initializeEquipmentPhotos('job');
    const photo = { tag: 'attic', section: 'attic', file_name: 'job_attic_1.jpg', aspect_ratio: 1 };
    vars.equipmentOf()!.photos!['equipment'].photos.push(photo);
    engine.data.temperature_liquid_line = 99;
    for (const key of chosen) await choose(key);
    const isThere = (key: string) => !!vars.equipment[key].photos?.['equipment'].photos.length;
    expect([vars.projects['job'].equipmentKey, ...['unit', 'wrong', 'right'].filter(isThere)]).toEqual([shown, shown]);
  },
);

it("a contractor's unit is asked for the same photos when its system is added after the first one", async () => {
  const specialProjectType = 'Brandvik - Package Heat Pump';
  const { page, template, vars } = await openPage('EquipmentSelectPage', { project: 'job' }, { specialProjectType });
  const unit = (vars.equipment['unit'] = { name: 'Equipment 1' } as EquipmentRecord);
  template.validateProject();
  const [tag, ...others] = Object.keys(unit.photos!);
  unit.photos![tag].photos.push({ tag, section: tag, file_name: 'a_1.jpg', aspect_ratio: 1 });
  await page.addNewEquipment();
  const { photos, system_type } = vars.equipmentOf('job')!;
  expect([Object.keys(photos!), photos![tag].photos.length, system_type]).toEqual([[tag, ...others], 1, 'Package']);
});

it.each<[string, EquipmentRecord]>([
  ['was named', { name: 'Upstairs' }],
  ['was tested', { name: 'Equipment 1' }],
])('two units keep their own tests, whichever is chosen again, when the first one only %s', async (_, first) => {
  const { page, project, vars } = await openPage('EquipmentSelectPage', { project: 'job' });
  const test = (test_id: string) => project.tests!.push({ test_id, testInfo: {} });
  const owners = () => project.tests!.map(({ testInfo }) => testInfo?.['equipmentKey'] ?? project.equipmentKey);
  vars.equipment['unit'] = first;
  if (first.name !== 'Upstairs') test('first');
  await page.addNewEquipment();
  const second = project.equipmentKey!;
  test('second');
  const before = owners();
  for (const key of ['unit', second]) {
    await page.newEquipmentSelect(key);
    expect(owners()).toEqual(before);
  }
});

it.each<[string, EquipmentRecord]>([
  ['whose number was entered', { condenser_serial: 'C' }],
  ['that was only tested', { name: 'System 1' }],
  ['of a job, that was only tested', {}],
])('a unit that was added beside the first one, %s, keeps its photo and its test', async (_, first) => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', first);
  const photograph = () => {
    const photo = { tag: 'condenser', section: 'equipment', aspect_ratio: 1 };
    vars.initializeEquipmentPhotos('job');
    const { photos } = vars.equipmentOf()!.photos!['equipment'];
    photos.push({ ...photo, file_name: `job_condenser_${project.equipmentKey}.jpg` });
  };
  if (!first.condenser_serial) {
    measure();
    engine.startSnapshot();
  }
  await add();
  const added = project.equipmentKey!;
  photograph();
  measure();
  engine.startSnapshot();
  const owner = () => project.tests!.at(-1)!.testInfo?.['equipmentKey'] ?? project.equipmentKey;
  const shown = () => ['unit', added].map((key) => vars.equipment[key].photos?.['equipment'].photos.length ?? 0);
  for (const key of ['unit', added, 'unit']) {
    await choose(key);
    expect([owner(), shown()]).toEqual([added, [0, 1]]);
  }
});

it("a job's own system has a name once another record was chosen for it, so that a wrong one can be put right", async () => {
  const { choose, engine, measure, project, vars } = await house('efficiency', {});
  measure();
  engine.startSnapshot();
  Object.assign(vars.equipment, { up: { ...UPSTAIRS, refrigerant: undefined }, down: { condenser_serial: 'D' } });
  await choose('up');
  expect(vars.equipment['unit'].name).toMatch(/^System \d+$/);
  await choose('unit');
  await choose('down');
  expect(project.tests![0].testInfo).not.toHaveProperty('equipmentKey');
});

it('all that was done is back with the record that was left for a wrong one', async () => {
  const { choose, engine, measure, project, vars } = await house('RAZ', { tonnage_nominal: '5' });
  const work = { leak_test_result: 'Pass', ultimate_vacuum: '212', system_profile_submitted: true } as const;
  Object.assign(project, work);
  measure();
  engine.startSnapshot('test in');
  vars.equipment['wrong'] = structuredClone(UPSTAIRS);
  await choose('wrong');
  await choose('unit');
  expect(project).toMatchObject({ ...work, ac_system_test_in_completed: true });
  expect(project.tests?.[0].testInfo).not.toHaveProperty('equipmentKey');
  // What has been done since is the other one's.
  await choose('wrong');
  project.leak_test_result = 'Fail';
  await choose('unit');
  expect([project.leak_test_result, project.system_profile_submitted]).toEqual([null, false]);
});

it('right after a start, a test that is still being read stays with its system', async () => {
  const { choose, engine, measure, project, vars } = await house('efficiency', { condenser_serial: 'C' });
  measure();
  engine.startSnapshot();
  const { tests } = project;
  delete project.tests;
  vi.spyOn(vars.recordKeeper.records, 'complete', 'get').mockImplementation(async () => void (project.tests = tests));
  vars.equipment['bare'] = { name: 'Downstairs' };
  await choose('bare');
  expect(tests?.[0].testInfo?.['equipmentKey']).toBe('unit');
});

it.each(['efficiency', 'Sarnell', 'Title 24 - AOR'])(
  'a system of which only the profile was entered does not go along (%s)',
  async (type) => {
    const { choose, project, vars } = await house(type, {});
    // As the job said it, or its page begins.
    project.title24_duct_test = { location: 'Attic', leakage_rate: 15, manual_override: false };
    const equipment = vars.equipmentOf()!;
    openProfile({ type, project, equipment } as ProjectRecords);
    equipment.tonnage_nominal = '3';
    vars.equipment['other'] = UPSTAIRS;
    await choose('other');
    expect(project.earlier_systems).toBeUndefined();
    await choose('unit');
    expect(project.sarnell).toMatchObject({ system_profile_toggle: 'basic' });
  },
);

import { expect, it } from 'vitest';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import { giveTest, siteOfTest } from '../../../providers/global-vars/given-test';
import { nextCustomer } from '../../../providers/global-vars/next-customer';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { visitOf } from '../../../providers/global-vars/quick-tests';
import { STAGING, type EquipmentRecord, type StoredTest } from '../../../providers/global-vars/records';
import { listedIn, takenAt } from '../../../providers/global-vars/system-photos';
import { askWhoseTest, correctSystem, customerOfTest, systemText } from './whose-test';

interface Opened {
  records: ProjectRecords;
  left(): void;
  add(): Promise<void>;
}

/** Quick tests of these customers, one of each, and the last one is still served. */
function served(...names: string[]) {
  const { engine, globals: vars } = engineInProject({}, { clock: { now: () => 60_000 } });
  vars.activeProject = STAGING;
  vars.setDefaultProject();
  const tests: StoredTest[] = (vars.projects[STAGING].tests = []);
  names.forEach((name, index) => {
    nextCustomer(vars, { since: index * 1000, site: { customer: { name } }, system: {} });
    tests.push({ test_id: `${index}`, timestamp_created: index * 1000 + 1, testInfo: { equipment: {} } });
  });
  const offered: string[] = [];
  const opened: Opened[] = [];
  const chosen = { text: '' };
  const needs = {
    vars,
    engine,
    dialogs: { choose: async (_title: string, buttons: string[]) => (offered.push(...buttons), chosen.text) },
    navigation: { push: async (_page: string, what: Opened) => void opened.push(what) },
  } as unknown as Parameters<typeof askWhoseTest>[0];
  const ask = (test: StoredTest, text: string) => ((chosen.text = text), askWhoseTest(needs, test));
  return { ask, customers: () => tests.map((test) => customerOfTest(vars, test)), needs, offered, opened, tests, vars };
}

it('offers the five other customers who were served nearest in time, each once, and corrects one for all his tests', async () => {
  const { ask, customers, offered, opened, tests, vars } = served(
    'Ann',
    'Bob',
    'Eve',
    'Ann',
    'Ida',
    'Joe',
    'Kim',
    'Lou',
  );
  await ask(tests[1], 'Correct Bob');
  expect(offered).toEqual(['Eve', 'Ann', 'Ida', 'Joe', 'Kim', 'Another Customer', 'Correct Bob', 'Cancel']);
  opened[0].records.site.customer!.name = 'Robert';
  opened[0].left();
  expect(customers().slice(0, 4)).toEqual(['Ann', 'Robert', 'Eve', 'Ann']);
  expect(vars.projects[STAGING].quick_tests_unsent).toContain(visitOf(tests[1].testInfo!));
});

it('gives a test to a new customer once he has a name', async () => {
  const { ask, customers, opened, tests, vars } = served('Ann', 'Bob');
  const count = Object.keys(vars.sites).length;
  await ask(tests[0], 'Another Customer');
  await opened[0].add();
  opened[1].left();
  expect([Object.keys(vars.sites).length, customers()]).toEqual([count, ['Ann', 'Bob']]);
  opened[1].records.site.customer!.name = 'Eve';
  opened[1].left();
  await expect.poll(customers).toEqual(['Eve', 'Bob']);
  // The form stays open while another tab is looked at.
  opened[1].records.site.customer!.name = '';
  opened[1].left();
  expect(customers()).toEqual(['', 'Bob']);
  expect(vars.sites).toHaveProperty([siteOfTest(vars, tests[0])]);
});

it("leaves a project's photos of a saved system where they are when its quick test is given to another customer", () => {
  const { tests, vars } = served('Ann');
  const photo = { tag: 'attic', section: 'attic', file_name: 'AnnsProject123_attic_500.jpg', id: 7, aspect_ratio: 1 };
  vars.equipment['unit'] = { photos: { attic: { name: '', hasNotes: false, notes: null, photos: [photo] } } };
  vars.projects[STAGING].equipmentKey = 'unit';
  nextCustomer(vars, { since: 2000, site: { customer: { name: 'Bob' } }, system: {} });
  giveTest(vars, tests[0], STAGING);
  const system = vars.equipment[visitOf(tests[0].testInfo!)];
  expect([system.photos_misfiled, listedIn(system)]).toEqual([undefined, [photo]]);
});

it('offers a customer by his address if that is all there is', async () => {
  const { ask, customers, offered, tests, vars } = served('Ann', 'Bob');
  Object.assign(vars.sites[siteOfTest(vars, tests[0])], { customer: {}, location: { address: '4 Elm Street' } });
  await ask(tests[1], 'Cancel');
  expect([customers(), offered[0]]).toEqual([['', 'Bob'], '4 Elm Street']);
});

it('corrects a nameplate in all that have it still', async () => {
  const { needs, opened, tests, vars } = served('Ann', 'Bob');
  const plate = (condenser_serial: string): EquipmentRecord => ({ condenser_make: 'Goodman', condenser_serial });
  const [, test] = tests;
  const others = ['B1', 'B2'].map((serial, index): StoredTest => {
    return { test_id: serial, timestamp_created: 2000 + index, testInfo: { equipment: plate(serial) } };
  });
  tests.push(...others);
  Object.assign(test.testInfo!, { equipment: plate('B1') });
  tests[0].testInfo!['equipment'] = plate('B1');
  const serials = () =>
    [...tests.map(({ testInfo }) => testInfo!['equipment'] as EquipmentRecord), vars.equipment[STAGING]].map(
      systemText,
    );
  const correct = async (serial: string, corrected = test) => {
    await correctSystem(needs, corrected, corrected.testInfo!['equipment'] as EquipmentRecord);
    // Letter by letter
    for (const text of ['B', serial]) opened.at(-1)!.records.write('equipment.condenser_serial', text);
    opened.at(-1)!.left();
  };
  Object.assign(vars.equipment[STAGING], plate('B2'));
  await correct('B7');
  expect(serials()).toEqual(['S/N B1', 'S/N B7', 'S/N B7', 'S/N B2', 'S/N B2']);
  await correct('B2');
  await correct('B3');
  expect(serials()).toEqual(['S/N B1', 'S/N B3', 'S/N B3', 'S/N B3', 'S/N B3']);
  // The customer has a second unit, and each test gets its own one's nameplate.
  await correct('B4', others[0]);
  expect(serials()).toEqual(['S/N B1', 'S/N B3', 'S/N B4', 'S/N B4', 'S/N B4']);
});

it("corrects the nameplate of a duct test, which says nothing of its system, in the system's record alone", async () => {
  const { needs, opened, tests, vars } = served('Ann');
  tests[0].testInfo = {};
  await correctSystem(needs, tests[0], vars.equipment[STAGING]);
  opened[0].records.write('equipment.condenser_serial', 'A1');
  expect([tests[0].testInfo, systemText(vars.equipment[STAGING])]).toEqual([{}, 'S/N A1']);
});

const PLATE = 'condenser_model_serial';

/** Ann's tests, ten minutes apart, for which "A1" was typed and photographed once, and what is done on their pages. */
function testedUnits(count: number) {
  const all = served('Ann');
  const { needs, opened, tests, vars } = all;
  const shoot = (key: string, time: number): void => {
    const file_name = `${key}_${PLATE}_${time}.jpg`;
    vars.initializeEquipmentPhotos(key);
    const system = vars.equipmentOf(key)!;
    system.photos!['equipment'].photos.push({ tag: PLATE, section: 'equipment', file_name, aspect_ratio: 1 });
    system[`photo_${PLATE}`] = file_name;
  };
  vars.equipment[STAGING].condenser_serial = 'A1';
  shoot(STAGING, 1);
  const { photos: _photos, targets: _targets, ...facts } = vars.equipment[STAGING];
  tests.splice(0);
  for (let at = 1; at <= count; at++)
    tests.push({ test_id: `${at}`, timestamp_created: at * 600_000, testInfo: { equipment: { ...facts } } });
  const open = async (number: number) => {
    const test = tests[number - 1];
    await correctSystem(needs, test, test.testInfo!['equipment'] as EquipmentRecord);
    return opened.at(-1)!;
  };
  return {
    ...all,
    open,
    /** "2 A2": writes that on the second test's page. "2 9000000": takes a photo there, at that moment. */
    async play(day: string) {
      for (const step of day.split(' | ')) {
        const [number, what] = step.split(' ');
        const { left, records } = await open(Number(number));
        if (Number(what)) shoot(records.key, Number(what));
        else records.write('equipment.condenser_serial', what);
        left();
        await vars.recordKeeper.records.complete;
      }
    },
    /** By record: the numbers of its tests, its nameplate and its photos, the one under the tag last. */
    units: () =>
      Object.keys(vars.equipment).flatMap((key) => {
        const { [key]: system } = vars.equipment;
        const own = tests.filter(({ testInfo }) => visitOf(testInfo!) === key).map(({ test_id }) => test_id);
        const files = [...listedIn(system).map(({ file_name }) => file_name), system[`photo_${PLATE}`]];
        return own.length ? [[...own, system.condenser_serial, ...files.map(takenAt)].join(' ')] : [];
      }),
  };
}

it.each([
  ['the second one is photographed later', 2, '2 A2 | 1 A1 | 2 9000000', ['1 A1 1 1', '2 A2 9000000 9000000']],
  ['it was photographed before', 2, '2 9000000 | 2 A2 | 1 A1', ['1 A1 1 1', '2 A2 9000000 9000000']],
  [
    'each was tested before and after the work',
    4,
    '2 A2 | 1 A1 | 2 9000000 | 3 A1 | 4 A2',
    ['1 3 A1 1 1', '2 4 A2 9000000 9000000'],
  ],
  ['there are three', 3, '2 A2 | 3 A3 | 1 A1', ['1 A1 1 1', '2 A2 NaN', '3 A3 NaN']],
  ['there is only one', 2, '2 A2 | 2 9000000', ['1 2 A2 1 9000000 9000000']],
  ['there is only one, mistyped on both pages', 2, '1 A2 | 2 A3 | 1 A3', ['1 2 A3 1 1']],
])('gives each unit of a house its own record, with its photos: %s', async (_, count, day, expected) => {
  const { play, units } = testedUnits(count);
  await play(day);
  expect(units()).toEqual(expected);
});

it('changes nothing if a nameplate is only looked at', async () => {
  const { open, play, vars } = testedUnits(2);
  const stored = () => JSON.stringify([vars.projects, vars.sites, vars.equipment]);
  for (const day of ['1 A1', '2 A2 | 1 A1']) {
    await play(day);
    const before = stored();
    for (const number of [1, 2]) (await open(number)).left();
    expect(stored()).toBe(before);
  }
});

it('corrects the test, and not the next customer, who has begun while the form was open', async () => {
  const { ask, customers, open, opened, play, tests, units, vars } = testedUnits(1);
  const system = await open(1);
  await ask(tests[0], 'Correct Ann');
  nextCustomer(vars, { since: 700_000, site: { customer: { name: 'Bob' } }, system: { condenser_serial: 'B1' } });
  system.records.write('equipment.condenser_serial', 'A2');
  opened[1].records.site.customer!.name = 'Anna';
  await play('1 9000000');
  expect([customers(), units()]).toEqual([['Anna'], ['1 A2 1 9000000 9000000']]);
  expect([vars.siteOf(STAGING)?.customer?.name, systemText(vars.equipment[STAGING])]).toEqual(['Bob', 'S/N B1']);
});

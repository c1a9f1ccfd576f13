/*
 * Checks how a quick test is given to another customer and how a customer or a system is corrected
 * afterwards. `served` builds records with one test for each customer and replaces dialogs and
 * navigation by stubs: a question is logged and answered with `chosen.text`, and a form that would
 * open is kept in `opened`. A test then plays the user by writing to the form's records and
 * calling `left()`. `testedUnits` builds on this for several tests of one system, with a nameplate
 * and its photo.
 */
import { expect, it } from 'vitest';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import { giveTest, siteOfTest } from '../../../providers/global-vars/quick-tests/given-test';
import { lineOf } from '../../../providers/global-vars/names';
import { nextCustomer } from '../../../providers/global-vars/quick-tests/next-customer';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { visitOf } from '../../../providers/global-vars/quick-tests/quick-tests';
import { STAGING, type EquipmentRecord, type StoredTest } from '../../../providers/global-vars/records';
import { listedIn, takenAt } from '../../../providers/global-vars/system-photos';
import { askWhoseTest, correctSystem, customerOfTest, systemText } from './whose-test';

/**
 * What a form is opened with. No page calls `left` here, so each test has to do it where the user
 * would leave the form.
 */
interface Opened {
  records: ProjectRecords;
  left(): void;
  add(): Promise<void>;
}

/** Quick tests of these customers, one of each, and the last one is still served. */
function served(...names: string[]) {
  // The clock stands still at 60,000 ms, so no result depends on when the tests run.
  const { engine, globals: vars } = engineInProject({}, { clock: { now: () => 60_000 } });
  vars.activeProject = STAGING;
  vars.setDefaultProject();
  // The same array is put into the record and kept here, so a test pushed to it is stored at once.
  const tests: StoredTest[] = (vars.projects[STAGING].tests = []);
  names.forEach((name, index) => {
    nextCustomer(vars, { since: index * 1000, site: { customer: { name } }, system: {} });
    // Stamped one millisecond after its customer began: the second customer starts at 1000, and
    // his test is from 1001.
    tests.push({ test_id: `${index}`, timestamp_created: index * 1000 + 1, testInfo: { equipment: {} } });
  });
  const offered: string[] = [];
  const opened: Opened[] = [];
  // An object and not a plain string, so that a test can change the answer after the stubs have
  // been built.
  const chosen = { text: '' };
  // Only what the functions under test use is there, hence the cast. `choose` returns the prepared
  // answer without checking that it is among the buttons.
  const needs = {
    vars,
    engine,
    dialogs: { choose: async (title: string, buttons: string[]) => (offered.push(title, ...buttons), chosen.text) },
    navigation: { push: async (_page: string, what: Opened) => void opened.push(what) },
  } as unknown as Parameters<typeof askWhoseTest>[0];
  const ask = (test: StoredTest, text: string) => ((chosen.text = text), askWhoseTest(needs, test));
  return {
    ask,
    chosen,
    // Worked out at each call, so it can be polled until a change has arrived.
    customers: () => tests.map((test) => customerOfTest(vars, test)),
    needs,
    offered,
    opened,
    tests,
    vars,
  };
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
  // Bob's test is from 1001. Ann was served at 0 and at 3000 but takes one place; with Eve, Ida,
  // Joe and Kim that makes five, and Lou, who began at 7000, is left out.
  await ask(tests[1], 'Correct Bob');
  expect(offered.slice(1)).toEqual([
    'Eve',
    'Ann',
    'Ida',
    'Joe',
    'Kim',
    'New Customer',
    'Saved Customer',
    'Correct Bob',
    'Cancel',
  ]);
  opened[0].records.site.customer!.name = 'Robert';
  opened[0].left();
  expect(customers().slice(0, 4)).toEqual(['Ann', 'Robert', 'Eve', 'Ann']);
  // The corrected visit is listed as unsent, so the change of name is not only made in the
  // records.
  expect(vars.projects[STAGING].quick_tests_unsent).toContain(visitOf(tests[1].testInfo!));
});

it('gives a test to a new customer once he has a name', async () => {
  const { ask, customers, opened, tests, vars } = served('Ann', 'Bob');
  // Counted before the form opens, to show that leaving it without a name adds no site.
  const count = Object.keys(vars.sites).length;
  await ask(tests[0], 'New Customer');
  opened[0].left();
  expect([Object.keys(vars.sites).length, customers()]).toEqual([count, ['Ann', 'Bob']]);
  opened[0].records.site.customer!.name = 'Eve';
  opened[0].left();
  // Polled, because the test is not yet with the new customer when `left` returns.
  await expect.poll(customers).toEqual(['Eve', 'Bob']);
  // The form stays open while another tab is looked at.
  opened[0].records.site.customer!.name = '';
  opened[0].left();
  // Emptying the name later does not give the test back to Ann: it stays with the new site, which
  // must not be removed while a test belongs to it.
  expect(customers()).toEqual(['', 'Bob']);
  expect(vars.sites).toHaveProperty([siteOfTest(vars, tests[0])]);
});

it("leaves a project's photos of a saved system where they are when its quick test is given to another customer", () => {
  const { tests, vars } = served('Ann');
  // The file is named after a project and not after the quick tests, which is what makes it one
  // that must not be moved.
  const photo = { tag: 'attic', section: 'attic', file_name: 'AnnsProject123_attic_500.jpg', id: 7, aspect_ratio: 1 };
  vars.equipment['unit'] = { photos: { attic: { name: '', hasNotes: false, notes: null, photos: [photo] } } };
  vars.projects[STAGING].equipmentKey = 'unit';
  nextCustomer(vars, { since: 2000, site: { customer: { name: 'Bob' } }, system: {} });
  // Giving a test to `STAGING` means giving it to the customer served now, who is Bob since the
  // line above.
  giveTest(vars, tests[0], STAGING);
  const system = vars.equipment[visitOf(tests[0].testInfo!)];
  // The photo has to be listed still, and the system must not be marked as having misfiled photos.
  expect([system.photos_misfiled, listedIn(system)]).toEqual([undefined, [photo]]);
});

it('offers a customer by his address if that is all there is', async () => {
  const { ask, customers, offered, tests, vars } = served('Ann', 'Bob');
  // Takes the name away and leaves an address, which then stands in the place of the name.
  Object.assign(vars.sites[siteOfTest(vars, tests[0])], { customer: {}, location: { address: '4 Elm Street' } });
  await ask(tests[1], 'Cancel');
  // The first thing logged is the title of the question, so the first customer offered is at index
  // 1.
  expect([customers(), offered[1]]).toEqual([['', 'Bob'], '4 Elm Street']);
});

it("offers a landlord's houses and flats by their streets, but no customer twice because one visit lacks his", async () => {
  const { ask, customers, offered, tests, vars } = served('Lee', 'Lee', 'Lee', 'Lee', 'Ann', 'Ann');
  const flats = [
    { address: '1 Elm Street', address2: '#2' },
    { address: '1 Elm Street', address2: '#3' },
  ];
  const places = [{ address: '9 Oak Street' }, ...flats, {}, {}, { address: '4 Ash Street' }];
  // In order: Lee at 9 Oak Street, Lee in flats #2 and #3, Lee and Ann without an address, and Ann
  // at 4 Ash Street.
  places.forEach((location, index) => Object.assign(vars.sites[siteOfTest(vars, tests[index])], { location }));
  await ask(tests[1], 'Lee, 9 Oak Street');
  // The test asked about is the one in flat #2, which is not offered. Lee's visit without an
  // address adds no third entry for him, and Ann, of whom one address is known, appears once and
  // without a street.
  expect(offered.slice(1, 5)).toEqual(['Lee, 1 Elm Street #3', 'Lee, 9 Oak Street', 'Ann', 'New Customer']);
  // The test joins the existing site; no copy of it is made.
  expect(siteOfTest(vars, tests[1])).toBe(siteOfTest(vars, tests[0]));
  expect(customers().slice(1, 4)).toEqual(['Lee, 9 Oak Street', 'Lee, 1 Elm Street #3', 'Lee']);
});

it('gives a test at a saved site, which is known by its address, to a new customer', async () => {
  const { ask, customers, offered, opened, tests, vars } = served('Ann', 'Bob');
  vars.sites['lot'] = { location: { address: '4 Elm Street' } };
  giveTest(vars, tests[0], 'lot');
  await ask(tests[0], 'New Customer');
  expect(offered).toContain('Correct 4 Elm Street');
  opened[0].records.site.customer!.name = 'Eve';
  opened[0].left();
  await expect.poll(customers).toEqual(['Eve', 'Bob']);
  // The new customer gets a site of his own, and the saved one stays as it was, without a
  // customer.
  expect(vars.sites['lot'].customer).toBeUndefined();
});

// The first case meets all conditions for naming the customer at the site itself; each of the
// others breaks one through `change`, and then he must get a site of his own.
it.each<[string, isNamedThere: boolean, change?: (vars: GlobalVars, tests: StoredTest[]) => void]>([
  ['was just added', true],
  ['has another test', false, (_, tests) => tests.push({ ...tests[1], test_id: 'later' })],
  [
    'had another test, which was given away',
    false,
    (vars, tests) => {
      // The copy has a `testInfo` of its own, so giving the first test away does not take the
      // second one along.
      tests.push({ ...tests[1], testInfo: { equipment: {} } });
      giveTest(vars, tests[1], siteOfTest(vars, tests[0]));
    },
  ],
  ['belongs to a project', false, ({ projects }) => Object.assign(projects, { job: { siteKey: 'lot' } })],
  ['has a name of its own', false, ({ sites }) => (sites['lot'].site_name = 'Bakery')],
  ['has a typed address', false, ({ sites }) => delete sites['lot'].googleAddress],
])('a site without a customer that %s: the next new customer is named there: %s', async (_, isNamedThere, change) => {
  const { ask, offered, opened, tests, vars } = served('Ann');
  const location = { address: '4 Elm Street' };
  // Equal to the line of the address, which marks it as one that was not typed; the last case
  // deletes this and expects the other result.
  vars.sites['lot'] = { location, googleAddress: lineOf(location) };
  nextCustomer(vars, { since: 2000, siteKey: 'lot', system: {} });
  tests.push({ test_id: 'lot', timestamp_created: 2001, testInfo: { equipment: {} } });
  change?.(vars, tests);
  // Asks about the newest test, which in two of the cases is the one that `change` has added.
  await ask(tests.at(-1)!, 'New Customer');
  expect(offered.includes('Correct 4 Elm Street')).toBe(!isNamedThere);
  // A form for the site itself is opened with a `project`; one for a separate new customer is not.
  expect('project' in opened[0]).toBe(isNamedThere);
});

it("corrects the nameplate of a duct test, which says nothing of its system, in the system's record alone", async () => {
  const { needs, opened, tests, vars } = served('Ann');
  tests[0].testInfo = {};
  // The test has no equipment to correct, so the function has to fall back on the system's record.
  // No `equipment` may be added to the test by the way.
  await correctSystem(needs, tests[0], () => vars.equipment[STAGING]);
  opened[0].records.write('equipment.condenser_serial', 'A1');
  expect([tests[0].testInfo, systemText(vars.equipment[STAGING])]).toEqual([{}, 'S/N A1']);
});

/**
 * Used as the tag of a photo, as a part of its file name and, after `photo_`, as the field that
 * names the present photo.
 */
const PLATE = 'condenser_model_serial';

/**
 * In the format of `units`: test 2 has the serial number A2 and one photo taken at 9000000, which
 * appears twice, once as listed and once as the one under the tag.
 */
const NEXT = ['2 A2 9000000 9000000', '1 A1 1 1'];

/** Ann's tests, ten minutes apart, for which "A1" was typed and photographed once, and what is done on their pages. */
function testedUnits(count: number) {
  const all = served('Ann');
  const { chosen, needs, opened, tests, vars } = all;
  // Adds a photo to the list and points the tag at it. Earlier photos stay listed, so a second one
  // at 1300000 gives "1 1300000 1300000".
  const shoot = (key: string, time: number): void => {
    const file_name = `${key}_${PLATE}_${time}.jpg`;
    vars.initializeEquipmentPhotos(key);
    const system = vars.equipmentOf(key)!;
    system.photos!['equipment'].photos.push({ tag: PLATE, section: 'equipment', file_name, aspect_ratio: 1 });
    system[`photo_${PLATE}`] = file_name;
  };
  vars.equipment[STAGING].condenser_serial = 'A1';
  shoot(STAGING, 1);
  // Taken after the photo, so that each test carries the serial number and the photo's file name;
  // the list of photos and the targets stay with the system.
  const { photos: _photos, targets: _targets, ...facts } = vars.equipment[STAGING];
  // Empties the array in place, because the record holds the same one; a new array would not be
  // stored.
  tests.splice(0);
  for (let at = 1; at <= count; at++)
    tests.push({ test_id: `${at}`, timestamp_created: at * 600_000, testInfo: { equipment: { ...facts } } });
  // Counts tests from 1. If a question is asked, it gets `answer`; if no form opens, as after
  // "Cancel", the last one opened before is returned.
  const open = async (number: number, answer = 'Same Unit') => {
    const test = tests[number - 1];
    chosen.text = answer;
    await correctSystem(needs, test, () => test.testInfo!['equipment'] as EquipmentRecord);
    return opened.at(-1)!;
  };
  return {
    ...all,
    open,
    /**
     * "2 A2": writes that on the second test's page. "2 9000000": takes a photo there, at that moment. "2 other A2": the
     * technician says that it is another unit. "0 A2": types that for the system under test.
     */
    async play(day: string) {
      for (const step of day.split(' | ')) {
        // "2 other A2" becomes "2" and "A2"; the word "other" is looked for again in the whole
        // step below.
        const [number, what] = step.replace(' other', '').split(' ');
        if (number === '0') {
          vars.equipment[STAGING].condenser_serial = what;
          continue;
        }
        const { left, records } = await open(Number(number), step.includes('other') ? 'Another Unit' : undefined);
        // "9000000" is a number and so the time of a photo; "A2" gives NaN and is written as a
        // serial number. A step with a test's number alone just opens and leaves the form.
        if (Number(what)) shoot(records.key, Number(what));
        else if (what) records.write('equipment.condenser_serial', what);
        left();
      }
    },
    /** By record: the numbers of its tests, its nameplate and its photos, the one under the tag last. */
    units: () =>
      Object.keys(vars.equipment).flatMap((key) => {
        const { [key]: system } = vars.equipment;
        // A record to which no test belongs is left out of the result, even if it is the system
        // under test.
        const own = tests.filter(({ testInfo }) => visitOf(testInfo!) === key).map(({ test_id }) => test_id);
        const files = [...listedIn(system).map(({ file_name }) => file_name), system[`photo_${PLATE}`]];
        return own.length ? [[...own, system.condenser_serial, ...files.map(takenAt)].join(' ')] : [];
      }),
  };
}

// Expected records stand in the order in which their keys were added. NaN at the end means that no
// photo is under the tag: after "0 B1 | 2 other A2" the photo stays with test 1, and test 2 has A2
// and none. "1 other A2" takes the photo along with the earlier test, so tests 2 and 3 end with
// NaN.
it.each([
  ['all tests of one unit', 3, '2 A2', ['1 2 3 A2 1 1']],
  ['the newest test, so that the next one is of that unit, too', 2, '2 other A2 | 2 9000000', NEXT],
  [
    "the newest test, but not the next customer's, which was typed since",
    2,
    '0 B1 | 2 other A2',
    ['1 B1 1 1', '2 A2 NaN'],
  ],
  [
    'each test, photographed on its page',
    2,
    '1 1300000 | 2 other A2 | 2 1400000',
    ['2 A2 1400000 1400000', '1 A1 1 1300000 1300000'],
  ],
  ['an earlier test, with its photo', 3, '1 other A2', ['2 3 A1 NaN', '1 A2 1 1']],
  ['two tests of three units', 3, '2 other A2 | 3 other A3', ['3 A3 NaN', '2 A2 NaN', '1 A1 1 1']],
  ['one of several units, and later the others', 3, '3 other A3 | 1 A7', ['3 A3 NaN', '1 2 A7 1 1']],
  ['a test, but not the next nameplate, which was typed since', 1, '0 B1 | 1 A2', ['1 B1 1 1']],
])('corrects the system of %s', async (_, count, day, expected) => {
  const { play, units } = testedUnits(count);
  await play(day);
  expect(units()).toEqual(expected);
});

it("leaves the nameplate of the customer's other unit alone", async () => {
  const { open, tests } = testedUnits(4);
  // These are the objects inside the stored tests, so changing them changes the records.
  const systems = tests.map(({ testInfo }) => testInfo!['equipment'] as EquipmentRecord);
  for (const [index, model] of ['M1', 'M1', 'M2', 'M1'].entries()) systems[index].condenser_model = model;
  systems[1].condenser_serial = 'A2';
  // The air handler was replaced between two tests.
  for (const [index, serial] of ['H1', 'H1', 'H1', 'H2'].entries()) systems[index].ah_serial = serial;
  const { records } = await open(1);
  // The serial number is emptied, and typed anew.
  for (const serial of ['', 'A', 'A9']) records.write('equipment.condenser_serial', serial);
  records.write('equipment.condenser_model', 'M9');
  // A correction reaches only tests that had the same old value. A1 stood in tests 1, 3 and 4,
  // which become A9, while test 2 keeps A2. M1 becomes M9 in tests 1 and 4; test 3 keeps M2, and
  // test 2 keeps M1 because its serial number is another. The replaced air handler does not part
  // test 4 from test 1.
  expect(systems.map(({ condenser_model, condenser_serial }) => [condenser_serial, condenser_model])).toEqual([
    ['A9', 'M9'],
    ['A2', 'M1'],
    ['A9', 'M2'],
    ['A9', 'M9'],
  ]);
});

it('asks whether a test is of the same unit as others, and changes nothing before the answer', async () => {
  const { offered, open, opened, tests, vars } = testedUnits(2);
  // Compares all records as text, so a change anywhere in projects, sites or equipment would show.
  const stored = () => JSON.stringify([vars.projects, vars.sites, vars.equipment]);
  const before = stored();
  // Opening the form and leaving it without typing must change nothing, although "Same Unit" was
  // answered.
  (await open(1)).left();
  expect([stored(), opened.length]).toEqual([before, 1]);
  // The count of forms stays at 1, because "Cancel" opens none.
  await open(1, 'Cancel');
  expect([stored(), opened.length]).toEqual([before, 1]);
  expect(offered.slice(0, 4)).toEqual([
    '2 tests of Ann are of this system. Is this one of another unit?',
    'Same Unit',
    'Another Unit',
    'Cancel',
  ]);
  // With one test left there is no other to tell it from, so the form opens without a question.
  // The log is emptied in place, since the stub writes to the same array.
  tests.pop();
  offered.length = 0;
  await open(1);
  expect([offered, opened.length]).toEqual([[], 2]);
});

it('corrects the test, and not the next customer, who has begun while the form was open', async () => {
  const { ask, customers, open, opened, play, tests, units, vars } = testedUnits(1);
  // Both forms are opened before Bob arrives: the system's is the first in `opened`, the
  // customer's the second. What is typed into them afterwards still has to reach Ann's test.
  const system = await open(1);
  await ask(tests[0], 'Correct Ann');
  nextCustomer(vars, { since: 700_000, site: { customer: { name: 'Bob' } }, system: { condenser_serial: 'B1' } });
  system.records.write('equipment.condenser_serial', 'A2');
  opened[1].records.site.customer!.name = 'Anna';
  // Opens the page once more after the change of customer, so the photo, too, has to go to the
  // system of Ann's test.
  await play('1 9000000');
  expect([customers(), units()]).toEqual([['Anna'], ['1 A2 1 9000000 9000000']]);
  // `STAGING` now stands for Bob and his system, and neither his name nor his serial number B1 may
  // have been touched.
  expect([vars.siteOf(STAGING)?.customer?.name, systemText(vars.equipment[STAGING])]).toEqual(['Bob', 'S/N B1']);
});

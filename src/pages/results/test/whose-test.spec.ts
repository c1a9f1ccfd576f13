import { expect, it } from 'vitest';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import { siteOfTest } from '../../../providers/global-vars/given-test';
import { nextCustomer } from '../../../providers/global-vars/next-customer';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { visitOf } from '../../../providers/global-vars/quick-tests';
import { STAGING, type EquipmentRecord, type StoredTest } from '../../../providers/global-vars/records';
import { askWhoseTest, correctSystem, customerOfTest, systemText } from './whose-test';

interface Opened {
  records: ProjectRecords;
  left(): void;
  add(): Promise<void>;
}

/** Quick tests of these customers, one of each, and the last one is still served. */
function served(...names: string[]) {
  const { engine, globals: vars } = engineInProject({});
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

it('offers the last five other customers, each once, and corrects one for all his tests', async () => {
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
  await ask(tests[5], 'Correct Joe');
  expect(offered).toEqual(['Correct Joe', 'Lou', 'Kim', 'Ida', 'Ann', 'Eve', 'Another Customer', 'Cancel']);
  opened[0].records.site.customer!.name = 'Josephine';
  opened[0].left();
  expect(customers().slice(4)).toEqual(['Ida', 'Josephine', 'Kim', 'Lou']);
  expect(vars.projects[STAGING].quick_tests_unsent).toContain(visitOf(tests[5].testInfo!));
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

it('offers a customer by his address if that is all there is', async () => {
  const { ask, customers, offered, tests, vars } = served('Ann', 'Bob');
  Object.assign(vars.sites[siteOfTest(vars, tests[0])], { customer: {}, location: { address: '4 Elm Street' } });
  await ask(tests[1], 'Cancel');
  expect([customers(), offered[1]]).toEqual([['', 'Bob'], '4 Elm Street']);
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

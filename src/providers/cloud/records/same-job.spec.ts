/*
 * Two phones take up the same job before either has saved anything, and the tests check when their
 * units count as one and when they stay two. `test` gives each phone its entries and one test, the
 * phones sync in turn, and `tested` or `named` shows which unit each test is about on either
 * phone. Ann is the first of `team` and syncs first, so it is mostly Bob's sync that has to decide
 * whether his unit is the one already saved.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { takeUpJob } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { doneWith, keepTestedUnit } from '../../engine/equipment/earlier-unit';
import { aboutTest } from '../../global-vars/earlier-systems';
import type { EquipmentRecord } from '../../global-vars/records';

let shared: Awaited<ReturnType<typeof startCloud>>;
let team: CloudForTests[];

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  shared = await startCloud({ port: 0, reusesConnections: false });
  // Both stand there before either has saved anything.
  team = [await takeUpJob(shared), await takeUpJob(shared)];
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

const sync = ({ cloud }: CloudForTests) => cloud.saveCustomerSiteEquipment(undefined, false, 'job');
const unitOf = ({ vars }: CloudForTests) => vars.equipmentOf('job')!;

/** Each has tested, and entered something; the second one sends it last. */
async function test(...entered: EquipmentRecord[]) {
  // Replaces the phone's tests with a single one, whose id is the phone's place in `team`: "0" for
  // the first, "1" for the second. So the order of the reports tells whose test is whose.
  for (const [at, phone] of team.entries()) {
    Object.assign(unitOf(phone), entered[at]);
    phone.vars.projects['job'].tests = [{ test_id: `${at}`, testInfo: {} }];
  }
}

/** Which unit each test is about, on both phones. */
const tested = () =>
  team.map(({ vars }) =>
    vars.projects['job'].tests!.map(({ testInfo }) => aboutTest(vars, 'job', testInfo).equipment?.condenser_serial),
  );
/**
 * A second row with this serial number would mean that the unit was saved twice.
 */
const saved = async () => {
  const rows = (await team[0].held('equipment')) as unknown as { s_condenser_serial?: string; o_json: string }[];
  return rows.filter(({ s_condenser_serial: serial }) => serial === 'A-1');
};

const R22 = { refrigerant: { name: 'R22' } };
const NAMED = { condenser_serial: 'A-1' };

// What the two have entered adds up to the same unit each time. In the second case Ann has the
// refrigerant and the name, Bob the serial number; the one saved record must hold all three.
it.each<[string, EquipmentRecord, EquipmentRecord]>([
  ['the first one', { ...R22, ...NAMED }, { name: 'Roof' }],
  ['the second one', { ...R22, name: 'Roof' }, NAMED],
  ['both', { ...R22, ...NAMED }, { ...NAMED, name: 'Roof' }],
])('two colleagues who begin a job at once have one unit, whose number %s has entered', async (_, ...entered) => {
  await test(...entered);
  for (const phone of team) await sync(phone);
  const records = await saved();
  expect(records.map(({ o_json }) => JSON.parse(o_json) as object)).toEqual([
    expect.objectContaining({ ...NAMED, name: 'Roof', refrigerant: expect.objectContaining(R22.refrigerant) }),
  ]);
  // The first phone synced before the second had sent anything, so it needs another turn to learn
  // of the other's test.
  await sync(team[0]);
  expect(tested()).toEqual(Array(2).fill(['A-1', 'A-1']));
});

it('two colleagues who begin a job at once have one unit, though the cloud has made a system for each', async () => {
  const { cloud_id: site } = team[0].vars.siteOf('job')!;
  // Each phone's unit now has a cloud number of its own, so the numbers differ although the unit
  // is the same. At the end both phones must hold one number.
  for (const phone of team) Object.assign(unitOf(phone), await phone.cloud.equipmentSaveStandalone(site!, 1, 1));
  await test({}, NAMED);
  for (const phone of [...team, ...team]) await sync(phone);
  expect(tested()).toEqual(Array(2).fill(['A-1', 'A-1']));
  expect(new Set(team.map((phone) => unitOf(phone).cloud_id)).size).toBe(1);
});

it('two colleagues have one unit also after one of them has replaced it, and when it comes back', async () => {
  const [ann, bob] = team;
  await test({}, NAMED);
  for (const phone of team) await sync(phone);
  // Bob's key for the first unit, kept because his project will name another one after the
  // replacement.
  const { equipmentKey = '' } = bob.vars.projects['job'];
  const turn = ({ vars }: CloudForTests, next: string) => {
    // Called while the project still names the old unit, so that the tests made so far can stay
    // with it when `equipmentKey` moves on.
    keepTestedUnit(vars, 'job', next);
    vars.projects['job'].equipmentKey = next;
  };
  ann.vars.equipment['roof'] = { condenser_serial: 'B-2' };
  turn(ann, 'roof');
  for (const phone of [...team, ...team]) await sync(phone);
  // Bob's phone has moved on to Ann's new unit, yet both tests still belong to the old one.
  expect([unitOf(bob).condenser_serial, tested()]).toEqual(['B-2', Array(2).fill(['A-1', 'A-1'])]);
  expect(doneWith(bob.vars, 'job', equipmentKey)?.tests).toBe(2);
  turn(bob, equipmentKey);
  // With the first unit back in place, no test names a unit of its own any more: the tests are
  // about the project's present unit again.
  expect(bob.vars.projects['job'].tests!.flatMap(({ testInfo }) => testInfo?.['equipmentKey'] ?? [])).toEqual([]);
});

it('two colleagues who enter different serial numbers have tested two units', async () => {
  await test(NAMED, { condenser_serial: 'B-2' });
  for (const phone of [...team, ...team]) await sync(phone);
  expect(tested()).toEqual(Array(2).fill(['A-1', 'B-2']));
});

/**
 * What tells the units apart here: number, size and refrigerant. A test without a unit gives three
 * undefined values and fails the comparison instead of throwing.
 */
const named = ({ cloud_id, refrigerant, tonnage_nominal }: EquipmentRecord = {}) => [
  cloud_id,
  tonnage_nominal,
  refrigerant?.name,
];

// The last function of each case runs after both have entered their data and before anyone syncs.
it.each<[string, EquipmentRecord, EquipmentRecord, (ann: CloudForTests, bob: CloudForTests) => void]>([
  ['of different sizes', { tonnage_nominal: '2' }, { ...R22, tonnage_nominal: '5' }, () => undefined],
  [
    'where the second one has seen the saved one, and made another',
    { name: 'Main System', tonnage_nominal: '2' },
    R22,
    (ann, bob) => (bob.vars.projects['job'].systems_passed = [unitOf(ann).cloud_id!]),
  ],
  [
    'where the first one has gone on to the next',
    { tonnage_nominal: '2' },
    R22,
    ({ vars }) => {
      // A copy of Ann's unit but for its size. Without clearing `cloud_id`, it would pass for the
      // system that she has just tested.
      vars.equipment['next'] = { ...unitOf(team[0]), cloud_id: undefined, tonnage_nominal: '3' };
      keepTestedUnit(vars, 'job', 'next');
      vars.projects['job'].equipmentKey = 'next';
    },
  ],
])('there are two units %s: neither becomes the other', async (_, first, second, before) => {
  const [ann, bob] = team;
  const { cloud_id: site } = ann.vars.siteOf('job')!;
  for (const phone of team) Object.assign(unitOf(phone), await phone.cloud.equipmentSaveStandalone(site!, 1, 1));
  await test(first, second);
  // Copies, taken before Ann may go on to another unit and before syncs change the records: the
  // expected values are those entered.
  const units = team.map((phone) => ({ ...unitOf(phone) }));
  before(ann, bob);
  for (const phone of [...team, ...team]) await sync(phone);
  const reports = team.map(({ vars }) =>
    vars.projects['job'].tests!.map(({ testInfo }) => named(aboutTest(vars, 'job', testInfo).equipment)),
  );
  expect(reports).toEqual(Array(2).fill(units.map(named)));
  const rows = await ann.held('equipment');
  // Looked up by each unit's first number, so a row that was removed or overwritten with the other
  // unit's data fails here.
  const inCloud = units.map(({ cloud_id }) => rows.find(({ id }) => id === cloud_id)!.o_json);
  expect(inCloud.map((json) => named(JSON.parse(json) as EquipmentRecord))).toEqual(units.map(named));
  // Lists offer what has a name.
  expect(Object.values(bob.vars.equipment).find(({ cloud_id }) => cloud_id === units[1].cloud_id)?.name).toBeTruthy();
});

it('a saved system that one colleague has chosen for the job stays as it is', async () => {
  const [ann, bob] = team;
  const { cloud_id: site } = ann.vars.siteOf('job')!;
  const { cloud_id } = await bob.cloud.equipmentSaveStandalone(site!, 1, 1);
  const { equipmentKey = '' } = bob.vars.projects['job'];
  Object.assign(unitOf(bob), { ...NAMED, cloud_id });
  // Notes the serial number, as JSON text, as one that the cloud already holds, so that Bob's unit
  // counts as a saved system he has chosen and not as one he has just entered.
  bob.vars.recordKeeper.records.noteInCloud(bob.vars, 'equipment', equipmentKey, { condenser_serial: '"A-1"' });
  await test({ name: 'System 1' }, {});
  // Ann saves her own "System 1" first, then Bob sends his choice. Only her second turn can bring
  // her the system that he has chosen.
  for (const phone of [ann, bob, ann]) await sync(phone);
  expect(team.map((phone) => unitOf(phone).cloud_id)).toEqual([cloud_id, cloud_id]);
});

/*
 * Puts two phones, `ann` and `bob`, on one job in a cloud that runs on this machine, and checks
 * what is left of their changes once they have synced. A test changes a phone's `vars` directly,
 * syncs the phones in a chosen order, and compares both phones, and at times the cloud's row, with
 * the same expectation. The cloud can be told to fail a coming request, which gives the cases
 * where a phone doesn't know what has arrived. The order of the syncs is part of what is tested: a
 * phone learns of the other's change only with a sync of its own after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { takeUpJob } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { keepTestedUnit } from '../../engine/equipment/earlier-unit';
import { RAVAzedavo } from '../../engine/ravazedavo';
import { plainCollaborators } from '../../engine/stand-ins';
import { aboutTest } from '../../global-vars/earlier-systems';
import type { EquipmentRecord } from '../../global-vars/records';

let shared: Awaited<ReturnType<typeof startCloud>>;
let ann: CloudForTests;
let bob: CloudForTests;

const takeUp = () => takeUpJob(shared);

const sync = ({ cloud }: CloudForTests) => cloud.saveCustomerSiteEquipment(undefined, false, 'job');
const projectOf = ({ vars }: CloudForTests) => vars.projects['job'];

// Ann syncs before Bob takes the job up, so both begin with serial 'old' and the notes 'Dog', and
// have them as known in the cloud. The tests count on this: a missing 'Dog' must be seen as
// deleted, not as never received.
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  shared = await startCloud({ port: 0, reusesConnections: false });
  ann = await takeUp();
  ann.vars.equipmentOf('job')!.condenser_serial = 'old';
  projectOf(ann).notes = 'Dog';
  await sync(ann);
  bob = await takeUp();
  await sync(bob);
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

/**
 * Asks the cloud anew at every call. Ann's project must have its `cloud_id` by then, which the
 * sync in `beforeEach` sees to.
 */
const row = async () => (await ann.held('projects')).find(({ id }) => id === projectOf(ann).cloud_id)!;
/**
 * Sorted, since the order in which the lines were joined depends on who synced first.
 */
const linesOf = (notes: unknown) => String(notes).split('\n').sort();
/**
 * The path that `saveRow` posts to for a project that has an id. With it, a test picks the very
 * request that is to fail, and lets those for the customer, site and system through.
 */
const post = () => `/api/dt/projects/${projectOf(ann).cloud_id}/update`;

// With `lose` the cloud takes the request but its answer doesn't come back; with `drop` the
// request doesn't reach the cloud. Ann's sync may reject in both cases, hence the `catch`; her
// next sync has to find out which of the two it was.
it.each<[string, () => Promise<unknown>]>([
  ['one after the other', async () => [await sync(ann), await sync(bob)]],
  [
    'and the answer to one is lost',
    async () => [await ann.next(post(), { lose: true }), await sync(ann).catch(() => 0), await sync(bob)],
  ],
  [
    'and one has never been sent',
    async () => [await ann.next(post(), { drop: true }), await sync(ann).catch(() => 0), await sync(bob)],
  ],
])('two colleagues write notes, %s: what each has added stays, what is deleted stays away', async (_way, save) => {
  projectOf(ann).notes = 'Ann';
  // Bob still has 'Dog', which Ann has just replaced. His notes 'Dog\nBob' must add 'Bob' without
  // bringing 'Dog' back.
  projectOf(bob).notes += '\nBob';
  await save();
  const id = projectOf(ann).cloud_id;
  // The office writes to the column `s_notes` and not to the record in `o_json`, so the two differ
  // until a phone joins them.
  await ann.correct('projects', id, { s_notes: `${String((await row())['s_notes'])}\nOffice` });
  // Two rounds: in the first, a phone hands in its own lines; in the second, it gets what the
  // other has added after it.
  for (const phone of [ann, bob, ann, bob]) await sync(phone);
  const all = [projectOf(ann).notes, projectOf(bob).notes, (await row())['s_notes']];
  expect(all.map(linesOf)).toEqual(Array(3).fill(['Ann', 'Bob', 'Office']));
  // Once both sides agree, a further sync must send nothing, or phones would go on answering each
  // other's joined notes.
  const sent = (await ann.sent()).length;
  await sync(ann);
  expect(await ann.sent()).toHaveLength(sent);
});

it('two colleagues send their notes at once: what each has added stays', async () => {
  projectOf(ann).notes += '\nAnn';
  projectOf(bob).notes += '\nBob';
  // Both may read the row before either has written, so the later request can overwrite the
  // earlier one. The syncs after it must bring the lost line back.
  await Promise.all([sync(ann), sync(bob)]);
  for (const phone of [ann, bob, ann, bob]) await sync(phone);
  const all = [projectOf(ann).notes, projectOf(bob).notes, (await row())['s_notes']];
  expect(all.map(linesOf)).toEqual(Array(3).fill(['Ann', 'Bob', 'Dog']));
});

it("joins the notes beside a system's photos in the cloud, though each phone shows its own", async () => {
  // Keeps the section objects themselves, so that setting `notes` on them below changes the
  // phones' records.
  const sections = [ann, bob].map(({ vars }) => {
    vars.initializeEquipmentPhotos('job');
    return vars.equipmentOf('job')!.photos!['equipment'];
  });
  const inCloud = async () => {
    const record = (await ann.held('equipment')).find(({ id }) => id === ann.vars.equipmentOf('job')!.cloud_id)!;
    return (JSON.parse(record.o_json) as EquipmentRecord).photos!['equipment'].notes;
  };
  sections[0].notes = 'Rust';
  await sync(ann);
  sections[1].notes = 'Leaf';
  for (const phone of [bob, ann]) await sync(phone);
  expect(await inCloud()).toBe('Rust\nLeaf');
  sections[0].notes = 'Rust\nDirt';
  for (const phone of [ann, bob]) await sync(phone);
  expect(linesOf(await inCloud())).toEqual(['Dirt', 'Leaf', 'Rust']);
  // For a system, `compare` hands back this phone's own marks instead of the joined ones, so
  // 'Leaf' doesn't show up at Ann's, nor 'Dirt' at Bob's.
  expect(sections.map(({ notes }) => notes)).toEqual(['Rust\nDirt', 'Leaf']);
});

it('what a test keeps of its report undoes no notes of a colleague, and leaves those that are still to be sent', async () => {
  projectOf(ann).tests = [{ test_id: 'a', testInfo: { notes: 'Dog' } }];
  for (const phone of [ann, bob]) await sync(phone);
  // Looks the test up at every call, since a sync may have put another object in its place.
  const infoOf = (phone: CloudForTests) => projectOf(phone).tests![0].testInfo as { notes: string; template: object };
  const print = ({ vars }: CloudForTests, theme: string) =>
    vars.recordKeeper.records.changeQuietly(vars, 'projects', 'job', () => {
      infoOf(ann).template = { theme };
    });
  const notes = () => [ann, bob].map((phone) => infoOf(phone).notes);
  // Ann's `testInfo` now differs from the cloud's, though she wrote no notes. Her old 'Dog' must
  // not pass for a newer version than Bob's text.
  print(ann, 'Light');
  infoOf(bob).notes = 'Bob';
  for (const phone of [bob, ann, bob]) await sync(phone);
  expect(notes()).toEqual(['Bob', 'Bob']);
  // The other way round: real notes come first and the quiet change after them. It must not make
  // 'Ann' count as sent already.
  infoOf(ann).notes = 'Ann';
  print(ann, 'Dark');
  for (const phone of [ann, bob]) await sync(phone);
  expect(notes()).toEqual(['Ann', 'Ann']);
});

/** "Change Equipment", and "Add". */
function replaceUnit({ vars }: CloudForTests, serial: string): void {
  // Called while `equipmentKey` still names the old unit, so that its tests and work can be kept
  // with it. `true` stands for another unit; `findRecord` passes `false` for a better record of
  // the same one.
  keepTestedUnit(vars, 'job', serial, true, {});
  vars.equipment[serial] = { name: serial, condenser_serial: serial };
  projectOf({ vars } as CloudForTests).equipmentKey = serial;
}
const serialOf = ({ vars }: CloudForTests) => vars.equipmentOf('job')!.condenser_serial;
/**
 * Gives for each test its id, the serial of the unit it was made on, and that unit's pressure
 * test. A missing result becomes null, so ['c', 'new', null] says that the work on 'old' has not
 * passed to 'new'.
 */
const about = ({ vars }: CloudForTests) =>
  vars.projects['job'].tests!.map(({ test_id, testInfo }) => {
    const { equipment, project } = aboutTest(vars, 'job', testInfo);
    return [test_id, equipment?.condenser_serial, project?.leak_test_result ?? null];
  });

it('a replaced unit stays replaced, and keeps its tests and the work that was done to it', async () => {
  Object.assign(projectOf(bob), { tests: [{ test_id: 'b', testInfo: {} }], leak_test_result: 'Pass' });
  replaceUnit(ann, 'new');
  await sync(ann);
  // Bob has sent neither his test nor the pressure test by now.
  await sync(bob);
  // Bob's phone has taken up 'new' with the sync before, so 'c' belongs to that unit, while 'b'
  // stays with 'old' and its 'Pass'.
  projectOf(bob).tests!.push({ test_id: 'c', testInfo: {} });
  for (const phone of [bob, ann]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['new', 'new']);
  expect([ann, bob].map(about)).toEqual(
    Array(2).fill([
      ['b', 'old', 'Pass'],
      ['c', 'new', null],
    ]),
  );
  // Another unit is chosen on Bob's phone, while Ann has tested.
  replaceUnit(bob, 'third');
  // Ann hasn't heard of 'third' yet: her test was made on 'new' and must stay there, even though
  // it reaches the cloud after the change.
  projectOf(ann).tests!.push({ test_id: 'd', testInfo: {} });
  for (const phone of [ann, bob, ann]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['third', 'third']);
  expect([ann, bob].map(about)).toEqual(
    Array(2).fill([
      ['b', 'old', 'Pass'],
      ['c', 'new', null],
      ['d', 'new', null],
    ]),
  );
});

it.each<[string, object | undefined]>([
  ['at once', undefined],
  ['after a broken line', { drop: true }],
])(
  'work on the next unit stays, though it equals that on the previous one, and a test stays deleted, %s',
  async (_when, order) => {
    const tests = ['a', 'b'].map((test_id) => ({ test_id, testInfo: {} }));
    Object.assign(projectOf(ann), { tests, leak_test_result: 'Pass' });
    await sync(ann);
    replaceUnit(ann, 'new');
    // Leaves out test 'a', which deletes it, and enters 'Pass' for the new unit too. By value that
    // equals what the cloud has from the old unit, so a plain comparison would find nothing to
    // send; `movedOn` in `compare` is there for this.
    Object.assign(projectOf(ann), { tests: tests.slice(1), leak_test_result: 'Pass' });
    if (order) {
      await ann.next(post(), order);
      await sync(ann).catch(() => 0);
    }
    for (const phone of [ann, bob]) await sync(phone);
    expect([ann, bob].map(about)).toEqual(Array(2).fill([['b', 'old', 'Pass']]));
    expect([ann, bob].map((phone) => projectOf(phone).leak_test_result)).toEqual(['Pass', 'Pass']);
  },
);

it('a unit keeps its tests when a better record of it is found', async () => {
  const { equipment } = ann.vars;
  ann.vars.equipmentOf('job')!.condenser_serial = '';
  Object.assign(projectOf(ann), { tests: [{ test_id: 'a', testInfo: {} }], leak_test_result: 'Pass' });
  // Another one had been chosen by mistake.
  projectOf(ann).earlier_systems = [projectOf(ann).equipmentKey!];
  await sync(ann);
  equipment['saved'] = { name: 'Roof', condenser_serial: 'saved' };
  // With `false` the unit stays the same, so the result 'Pass' remains in the project as well as
  // with test 'a'.
  keepTestedUnit(ann.vars, 'job', 'saved', false);
  projectOf(ann).equipmentKey = 'saved';
  for (const phone of [ann, bob, ann]) await sync(phone);
  expect([ann, bob].map(about)).toEqual(Array(2).fill([['a', 'saved', 'Pass']]));
  expect([ann, bob].map((phone) => projectOf(phone).leak_test_result)).toEqual(['Pass', 'Pass']);
});

it("a replaced unit keeps a colleague's test, though it has no serial number", async () => {
  // An empty serial can't tell the units apart. Bob's test must still end up with the old one,
  // which shows as '' and not as 'new'.
  ann.vars.equipmentOf('job')!.condenser_serial = '';
  for (const phone of [ann, bob]) await sync(phone);
  replaceUnit(ann, 'new');
  projectOf(bob).tests!.push({ test_id: 'b', testInfo: {} });
  for (const phone of [bob, ann, bob]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['new', 'new']);
  expect([ann, bob].map(about)).toEqual(Array(2).fill([['b', '', null]]));
});

/** "Same Unit": its record was found. */
function findRecord(phone: CloudForTests, serial: string): void {
  phone.vars.equipment[serial] = { condenser_serial: serial };
  keepTestedUnit(phone.vars, 'job', serial, false);
  projectOf(phone).equipmentKey = serial;
}

it("a colleague's test goes along to a better record of the unit that was found meanwhile", async () => {
  findRecord(ann, 'saved');
  // Bob writes this while his project still points to the first record. As 'saved' is the same
  // unit, both his test and his 'Pass' must move there.
  Object.assign(projectOf(bob), { tests: [{ test_id: 'b', testInfo: {} }], leak_test_result: 'Pass' });
  for (const phone of [ann, bob, ann]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['saved', 'saved']);
  expect([ann, bob].map(about)).toEqual(Array(2).fill([['b', 'saved', 'Pass']]));
});

it.each([
  ['after she has sent it', true],
  ['before', false],
])('when Ann has found a better record and replaced the unit then, Bob has tested that one, %s', async (_, isFirst) => {
  projectOf(ann).tests = [{ test_id: 'a', testInfo: {} }];
  await sync(ann);
  findRecord(ann, 'saved');
  // Two steps lie between syncs: the old record becomes 'saved', then 'new' takes its place. Bob's
  // test on the old record has to follow the first step and not the second.
  replaceUnit(ann, 'new');
  projectOf(bob).tests!.push({ test_id: 'b', testInfo: {} });
  for (const phone of isFirst ? [ann, bob, ann] : [bob, ann, bob]) await sync(phone);
  const both = [
    ['a', 'saved', null],
    ['b', 'saved', null],
  ];
  // Sorted because the order of 'a' and 'b' may depend on which phone synced first.
  expect([ann, bob].map((phone) => about(phone).sort())).toEqual([both, both]);
});

it('a unit that comes back stays, though nobody has heard that the next one had arrived', async () => {
  const { equipmentKey } = projectOf(ann);
  projectOf(ann).tests!.push({ test_id: 'a', testInfo: {} });
  await sync(ann);
  replaceUnit(ann, 'new');
  // The cloud now has 'new', but Ann's phone got no answer. When she goes back to the first unit,
  // her record equals the last state she knows to have arrived, so it would look unchanged if what
  // is under way weren't noted.
  await ann.next(post(), { lose: true });
  await sync(ann).catch(() => 0);
  keepTestedUnit(ann.vars, 'job', equipmentKey!, true);
  projectOf(ann).equipmentKey = equipmentKey;
  for (const phone of [ann, bob]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['old', 'old']);
});

it('a unit that is chosen while a sync runs, or at once with it, is not undone by the next one', async () => {
  projectOf(ann).notes = 'Ann';
  // Not awaited: the unit is to change while this sync is running. `noteArrived` compares the
  // record again at the end, so that a change made meanwhile isn't taken as sent.
  const saved = sync(ann);
  await vi.waitFor(async () => expect((await ann.sent()).length).toBeGreaterThan(0));
  replaceUnit(ann, 'new');
  projectOf(bob).notes = 'Bob';
  await Promise.all([saved, sync(bob)]);
  for (const phone of [ann, bob, ann]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['new', 'new']);
});

it('a unit that a colleague has replaced again does not come back, though nobody has heard that it had arrived', async () => {
  replaceUnit(ann, 'new');
  await ann.next(post(), { lose: true });
  await sync(ann).catch(() => 0);
  await sync(bob);
  expect(serialOf(bob)).toBe('new');
  // Bob has seen 'new' and replaces it, while for Ann it is still unconfirmed. Her next sync must
  // not send it again over 'third'.
  replaceUnit(bob, 'third');
  for (const phone of [bob, ann, bob]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['third', 'third']);
});

it('the office may give the job another unit', async () => {
  Object.assign(projectOf(ann), { tests: [{ test_id: 'a', testInfo: {} }], leak_test_result: 'Pass' });
  await sync(ann);
  // Site and company are copied from the project's row, so that the new system belongs where the
  // job does.
  const record = { s_condenser_serial: 'office', zv_site_id: (await row())['zv_site_id'] };
  const company_id = (await row())['company_id'];
  const added = await fetch(`${shared.address}/control/records`, {
    method: 'POST',
    body: JSON.stringify({ kind: 'equipment', record: { ...record, company_id } }),
  });
  const { id } = (await added.json()) as { id: number };
  // Changes the column alone; the record in `o_json` still names the old unit. The column has to
  // win on both phones, and no later sync may set it back.
  await ann.correct('projects', projectOf(ann).cloud_id, { zv_equipment_id: id });
  for (const phone of [bob, ann, bob]) await sync(phone);
  expect([ann, bob].map(serialOf)).toEqual(['office', 'office']);
  expect([ann, bob].map(about)).toEqual(Array(2).fill([['a', 'old', 'Pass']]));
  // The 'Pass' was for the old unit: it stays with test 'a', and the project starts without a
  // result for the office's unit.
  expect([ann, bob].map((phone) => projectOf(phone).leak_test_result ?? null)).toEqual([null, null]);
  expect((await row())['zv_equipment_id']).toBe(id);
});

it('a phone stays with the unit that it has readings of, and says so, until they are saved or dropped', async () => {
  const { store, vars } = bob;
  const engine = new RAVAzedavo(plainCollaborators({ store, globalVars: vars }));
  bob.engine.now = engine;
  vars.activeProject = 'job';
  engine.setActiveDisplay();
  projectOf(bob).tests = [{ test_id: 'b', testInfo: { data: {} } }];
  // A captured reading that hasn't been saved ties Bob's phone to 'old'. Taking up 'new' now would
  // put the reading down to the wrong unit.
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, temperature_entering_dry_bulb_captured: true });
  replaceUnit(ann, 'new');
  await sync(ann);
  // Calls the cloud directly, since `sync` passes `false` as the second argument. The promise
  // rejects with the value `false`, not with an error, and the reason is found among what the
  // phone was told.
  await expect(bob.cloud.saveCustomerSiteEquipment(undefined, true, 'job')).rejects.toBe(false);
  expect([serialOf(bob), bob.told.at(-1)]).toEqual(['old', expect.stringContaining('Your readings')]);
  // Drops the readings, after which the same sync takes up the new unit.
  engine.beginUnit();
  await sync(bob);
  expect([serialOf(bob), engine.data.temperature_entering_dry_bulb]).toEqual(['new', undefined]);
});

it("a colleague's other refrigerant leaves the one that was chosen here as it is in the app's table", async () => {
  // Bob's record gets this very object, as it would get an entry of the app's table. If the sync
  // wrote Ann's values into it instead of replacing it, `chosen.name` would turn into 'R22' as
  // well.
  const chosen = { name: 'R410A', hex: '#d68ca1' };
  for (const [phone, refrigerant] of [
    [bob, chosen],
    [ann, { name: 'R22', hex: '#777' }],
  ] as const) {
    // Syncs before the choice too, so that Ann has seen Bob's 'R410A' and her 'R22' counts as the
    // later change.
    await sync(phone);
    phone.vars.equipmentOf('job')!.refrigerant = refrigerant;
    await sync(phone);
  }
  await sync(bob);
  expect([bob.vars.equipmentOf('job')!.refrigerant?.name, chosen.name]).toEqual(['R22', 'R410A']);
});

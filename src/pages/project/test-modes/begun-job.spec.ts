/*
 * Checks that phones working on one job end up with the same project, unit, tests and notes. Each
 * test starts its own cloud server and lets simulated phones begin the job, change records and
 * sync against it. Phones see each other's work just through that server, so the order of `open`
 * and `sync` calls is what a test is about. Opening a job a second time brings the project already
 * on that phone up to date. The checks read the phone's records, the rows held in the cloud, or
 * both.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import type { CloudEquipmentRow } from '../../../providers/cloud/look-ups';
import { siteOfRow, systemOfRow } from '../../../providers/cloud/records/row-records';
import { keepTestedUnit } from '../../../providers/engine/equipment/earlier-unit';
import { aboutTest } from '../../../providers/global-vars/earlier-systems';
import { newProjectRecords } from '../../../providers/global-vars/new-records';
import type { EquipmentRecord, ProjectRecord } from '../../../providers/global-vars/records';
import { takeSelection } from '../../../providers/project-template/start/cloud-selection';
import { bringUpToDate, projectHere, projectThere } from './begun-job';

/**
 * One cloud for all phones of a test, and a new one for the next test, so no rows are left over.
 */
let shared: Awaited<ReturnType<typeof startCloud>>;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // Port 0 lets the system choose a free port, so test files can run side by side.
  shared = await startCloud({ port: 0, reusesConnections: false });
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

/**
 * Waits for the phone's own records to be complete, since a test reads and changes them straight
 * away.
 */
const start = async () => {
  const phone = await cloudForTests({ shared, user: 'everything@example.com' });
  await phone.vars.recordKeeper.records.complete;
  return phone;
};
/**
 * Fetched again at each call, so the job comes with what other phones have saved meanwhile.
 */
const jobOf = async ({ cloud }: CloudForTests) => (await cloud.newProjectFromThirdParty(30_000)).data!;
const sync = ({ cloud }: CloudForTests, key: string) => cloud.saveCustomerSiteEquipment(undefined, false, key);

/**
 * Two kinds of project that one job can have side by side.
 */
const ORDINARY = { specialProjectType: 'efficiency' };
const PROGRAM = { specialProjectType: 'RAZ' };

/**
 * Begins the job, or goes on with it, as its row on the Project tab does. Gives the project's key. `hasNew`: the
 * technician taps "Create New System".
 */
async function open(phone: CloudForTests, kind: ProjectRecord, key: string, hasNew = false): Promise<string> {
  const { cloud, vars } = phone;
  const job = await jobOf(phone);
  // A project of this kind that is already on the phone is kept and brought up to date. Otherwise
  // the cloud is asked for one, and new records are made under the given key.
  const begun = projectHere(vars, job, kind);
  if (begun) await bringUpToDate(cloud, begun);
  else {
    const third_party = await projectThere(cloud, job, kind);
    // The kind is copied, so that a project which changes its type later doesn't change the
    // constant that the tests share.
    const records = newProjectRecords(vars, { ...kind }, new Date(), key);
    const site = siteOfRow(job.zv_site!);
    // The new system is saved in the cloud first, so it has an id there before the project points
    // to it.
    const equipment = hasNew ? await cloud.equipmentSaveStandalone(site.cloud_id!, 1, 1) : undefined;
    takeSelection(vars, records, { site, equipment, isNewSystem: hasNew, third_party }, {});
  }
  // The key tells the caller which way it went: an existing project gives its own key, not the one
  // passed in.
  return begun ?? key;
}

it('has one project of each kind, on every phone and in the cloud', async () => {
  const phones = [await start(), await start(), await start()];
  // An ordinary project is in the cloud before the program's is begun, and must not be taken for
  // it.
  await open(phones[0], ORDINARY, 'test');
  phones[0].vars.projects['test'].tests = [{ test_id: 'ordinary' }];
  await sync(phones[0], 'test');
  for (const [at, phone] of phones.entries()) {
    const key = await open(phone, PROGRAM, `program ${at}`);
    const { tests = [] } = phone.vars.projects[key];
    // Each phone finds what those before it have synced: the first nothing, the second 'in', the
    // third 'in' and 'out'.
    expect(tests.map(({ test_id }) => test_id)).toEqual(['in', 'out', 'third'].slice(0, at));
    tests.push({ test_id: ['in', 'out', 'third'][at] });
    await sync(phone, key);
  }
  // The key 'second' is not used: the first phone already has a project of each kind and goes on
  // with those.
  expect(await open(phones[0], ORDINARY, 'second')).toBe('test');
  expect(await open(phones[0], PROGRAM, 'second')).toBe('program 0');
  // Counts just the rows that hold a saved project. Three phones worked on the program, yet it has
  // one row.
  const rows = (await phones[0].held('projects')).filter(({ o_json }) => o_json);
  expect(rows.map(({ s_project_type }) => s_project_type)).toEqual(['efficiency', 'RAZ']);
});

it('leaves each kind its own project when two phones begin a job before either syncs', async () => {
  const phones = [await start(), await start()];
  const kinds = [ORDINARY, PROGRAM];
  // Both phones begin before anything is synced, so neither can learn of the other's project from
  // the cloud.
  for (const [at, phone] of phones.entries()) {
    await open(phone, kinds[at], `begun ${at}`);
    phone.vars.projects[`begun ${at}`].tests!.push({ test_id: `of ${at}`, testInfo: {} });
  }
  // Two rounds: in the second, each phone meets a job that the other has saved since.
  for (const at of [0, 1, 0, 1]) {
    const [{ vars }, key] = [phones[at], `begun ${at}`];
    // A change in each round, so that there is something to send.
    vars.projects[key].notes += '!';
    // As before each submission, which begins with the colleagues' changes.
    await vars.bringUpToDate!(key);
    await sync(phones[at], key);
    // The kind and the single test must stay the phone's own, with nothing taken over from the
    // other kind.
    expect(vars.projects[key]).toMatchObject({ ...kinds[at], tests: [{ test_id: `of ${at}` }] });
  }
  const rows = (await phones[0].held('projects')).filter(({ o_json }) => o_json);
  expect(rows.map(({ s_project_type }) => s_project_type)).toEqual(['efficiency', 'RAZ']);
  // The first phone has no program project yet, so this one is new, under the key given, and
  // brings the other phone's test with it.
  expect(await open(phones[0], PROGRAM, 'second')).toBe('second');
  expect(phones[0].vars.projects['second'].tests).toMatchObject([{ test_id: 'of 1' }]);
  // A corrected job may be of another kind.
  phones[0].vars.projects['begun 0'].specialProjectType = 'Refrigeration';
  // The row follows its project to the new kind instead of leaving the old row behind and adding a
  // third.
  await sync(phones[0], 'begun 0');
  expect((await phones[0].held('projects')).filter(({ o_json }) => o_json)).toHaveLength(2);
});

it('goes on with the unit that a colleague has put in the place of the old one', async () => {
  const phones = [await start(), await start()];
  await open(phones[0], ORDINARY, 'first');
  phones[0].vars.equipmentOf('first')!.condenser_serial = 'old';
  await sync(phones[0], 'first');
  await open(phones[1], ORDINARY, 'next');
  const { equipmentKey = '' } = phones[1].vars.projects['next'];
  // The whole record is replaced under the same key, so the project points to another machine
  // without a change of its own.
  phones[1].vars.equipment[equipmentKey] = { name: 'Roof', condenser_serial: 'new' };
  await sync(phones[1], 'next');
  // A test of the old unit that has not been sent yet.
  const test = { test_id: 'of the old one', testInfo: {} };
  // It says nothing of its unit, so until now it belongs to whichever unit the project has.
  phones[0].vars.projects['first'].tests = [test];
  await open(phones[0], ORDINARY, 'second');
  expect(phones[0].vars.equipmentOf('first')).toMatchObject({ name: 'Roof', condenser_serial: 'new' });
  // The project moves on to the new unit, while the unsent test gets the old serial written into
  // it and still tells what it was measured on.
  const testInfo = { equipment: { condenser_serial: 'old' } };
  expect(phones[0].vars.projects['first'].tests).toMatchObject([{ ...test, testInfo }]);
});

it('a job’s unit keeps its photos when a colleague chooses a better record of it', async () => {
  const phones = [await start(), await start()];
  const [{ vars }, { vars: other }] = phones;
  await open(phones[0], ORDINARY, 'first');
  // Two photos with different tags: 'equipment' shows the machine as a whole, and it is the one
  // expected to follow to the new system.
  const photos = ['equipment', 'condenser'].map((tag, at) => ({
    tag,
    section: 'equipment',
    file_name: `first_${tag}_1.jpg`,
    aspect_ratio: 1,
    id: at + 1,
  }));
  vars.equipmentOf('first')!.name = 'Equipment 1';
  vars.initializeEquipmentPhotos('first');
  vars.equipmentOf('first')!.photos!['equipment'].photos = photos;
  await sync(phones[0], 'first');
  await open(phones[1], ORDINARY, 'next');
  other.equipment['roof'] = { name: 'Roof', condenser_serial: 'new' };
  // Called while the project still points to the old unit; the key is turned afterwards. The other
  // tests keep this order too.
  keepTestedUnit(other, 'next', 'roof', false);
  other.projects['next'].equipmentKey = 'roof';
  await sync(phones[1], 'next');
  await open(phones[0], ORDINARY, 'second');
  // The colleague's phone has sent the machine's photo to the new system.
  expect(vars.equipmentOf('first')).toMatchObject({ name: 'Roof', photos: { equipment: { photos: [photos[0]] } } });
});

it('knows on every phone what was done to which unit, and tested of it', async () => {
  const phones = [await start(), await start()];
  const [{ vars }] = phones;
  await open(phones[0], ORDINARY, 'first');
  const project = vars.projects['first'];
  const { equipmentKey: old = '' } = project;
  vars.equipment[old].condenser_serial = 'old';
  Object.assign(project, { leak_test_result: 'Pass', tests: [{ test_id: 'a', testInfo: {} }] });
  await sync(phones[0], 'first');
  await open(phones[1], ORDINARY, 'next');
  const { vars: other } = phones[1];
  // The leak test result that belongs to the first test, as each of the two phones would report
  // it.
  const said = () =>
    [
      aboutTest(vars, 'first', project.tests![0].testInfo),
      aboutTest(other, 'next', other.projects['next'].tests![0].testInfo),
    ].map((one) => one.project?.leak_test_result);
  // Changes the unit on the first phone and carries it round: that phone sends, the second opens
  // and sends, and the first syncs again. 'third' is just a spare key, as the second phone goes on
  // with 'next'.
  const turnTo = async (key: string) => {
    keepTestedUnit(vars, 'first', key);
    project.equipmentKey = key;
    await sync(phones[0], 'first');
    await open(phones[1], ORDINARY, 'third');
    await sync(phones[1], 'next');
    await sync(phones[0], 'first');
  };
  vars.equipment['new'] = { condenser_serial: 'new' };
  await turnTo('new');
  // The result was found on the old unit, so the project, now about the new one, must not show it.
  expect([project.leak_test_result, other.projects['next'].leak_test_result]).toEqual([null, null]);
  // The test was made on the old unit and still finds that unit's result, on both phones.
  expect(said()).toEqual(['Pass', 'Pass']);
  await turnTo(old);
  // Back on the old unit, its result returns to the project itself.
  expect([project.leak_test_result, other.projects['next'].leak_test_result]).toEqual(['Pass', 'Pass']);
  // The test needs no pointer to a unit of its own any more, since the project's unit is again the
  // one it was made on.
  expect([project.tests![0].testInfo, said()]).toEqual([
    expect.not.objectContaining({ equipmentKey: expect.anything() }),
    ['Pass', 'Pass'],
  ]);
});

/** What the reports of a phone's tests name, in their order. */
const reported = ({ vars }: CloudForTests, key: string) =>
  vars.projects[key].tests!.map(({ testInfo }) => {
    const { equipment, project } = aboutTest(vars, key, testInfo);
    // A dash stands for what is not known. A size that is an empty text counts as unknown too.
    return [equipment?.cloud_id, equipment?.tonnage_nominal || '-', project?.leak_test_result ?? '-'];
  });

// What was entered ranges from a serial number with a size to nothing at all: units must be told
// apart even when nothing describes them.
it.each<[string, EquipmentRecord]>([
  ['a number and a size', { condenser_serial: 'A-1', tonnage_nominal: '2' }],
  ['nothing', {}],
  ['a name', { name: 'Roof' }],
])('a unit of which %s is known keeps what was done to it when a colleague adds the next one', async (_, entered) => {
  const [ann, bob] = [await start(), await start()];
  // Both phones tap "Create New System", so the job gets two units with cloud ids of their own.
  await open(ann, ORDINARY, 'first', true);
  const unit = Object.assign(ann.vars.equipmentOf('first')!, entered);
  Object.assign(ann.vars.projects['first'], { leak_test_result: 'Pass', tests: [{ test_id: 'a', testInfo: {} }] });
  await sync(ann, 'first');
  await open(bob, ORDINARY, 'next', true);
  const next = Object.assign(bob.vars.equipmentOf('next')!, { tonnage_nominal: '5' });
  bob.vars.projects['next'].tests!.push({ test_id: 'b', testInfo: {} });
  // The first test names the first unit with its 'Pass'. The second names the new unit, of size 5,
  // which has no result.
  const done = [
    [unit.cloud_id, entered.tonnage_nominal ?? '-', 'Pass'],
    [next.cloud_id, '5', '-'],
  ];
  // This holds on the second phone before it has synced anything: opening the job was enough to
  // part the two units.
  expect(reported(bob, 'next')).toEqual(done);
  // The second phone sends its unit, the first takes it in and sends, and the second syncs once
  // more, so both have seen everything.
  for (const phone of [bob, ann, bob]) await sync(phone, phone === bob ? 'next' : 'first');
  expect([reported(ann, 'first'), reported(bob, 'next')]).toEqual([done, done]);
  // It must have a name: lists offer no system without one.
  const found = Object.values(bob.vars.equipment).find(({ cloud_id }) => cloud_id === unit.cloud_id);
  // A name that was entered stays; in the two cases without one, both phones must show 'System 1'.
  expect([unit.name, found?.name]).toEqual(Array(2).fill(entered.name ?? 'System 1'));
});

it('choosing a job’s previous unit brings its work back, and both units have names of their own', async () => {
  const [ann, bob] = [await start(), await start()];
  await open(ann, ORDINARY, 'first', true);
  const project = ann.vars.projects['first'];
  Object.assign(project, { leak_test_result: 'Pass', tests: [{ test_id: 'a', testInfo: {} }] });
  await sync(ann, 'first');
  const { cloud_id } = ann.vars.equipmentOf('first')!;
  ann.vars.equipment['roof'] = {};
  // The 'Pass' and test 'a' stay with the first unit, and the project goes on with an empty one,
  // on which 'b' is made.
  keepTestedUnit(ann.vars, 'first', 'roof');
  project.equipmentKey = 'roof';
  project.tests!.push({ test_id: 'b', testInfo: {} });
  await sync(ann, 'first');
  // Each phone counts its own records.
  bob.vars.equipment['other'] = {};
  const job = await jobOf(bob);
  // The row of the first unit, which is no longer the job's current one.
  const [row] = (await bob.held('equipment')).filter(({ id }) => id === cloud_id);
  // Done by hand instead of through `open`, because here an existing unit is chosen for the job,
  // neither the current one nor a new one.
  const records = newProjectRecords(bob.vars, { ...ORDINARY }, new Date(), 'next');
  const equipment = systemOfRow(row as unknown as CloudEquipmentRow);
  takeSelection(bob.vars, records, { site: siteOfRow(job.zv_site!), equipment, third_party: job }, {});
  expect(bob.vars.projects['next'].leak_test_result).toBe('Pass');
  // Each test keeps its unit: 'a' the one just chosen, 'b' the one that came after it.
  expect(reported(bob, 'next').map(([id]) => id)).toEqual([cloud_id, ann.vars.equipment['roof'].cloud_id]);
  // The phone already had one record, so the two units that arrive are numbered from 2. The record
  // that was there stays without a name.
  expect(Object.values(bob.vars.equipment).map(({ name }) => name)).toEqual([undefined, 'System 2', 'System 3']);
});

it('a unit keeps its name when the job tells nothing of it but its number', async () => {
  const [ann, bob] = [await start(), await start()];
  // The job's own project is of another kind.
  await open(ann, ORDINARY, 'ordinary');
  // The ordinary project is saved first, so the program's project that follows is the job's
  // second.
  await sync(ann, 'ordinary');
  await open(ann, PROGRAM, 'first', true);
  const unit = Object.assign(ann.vars.equipmentOf('first')!, { name: 'Roof' });
  ann.vars.projects['first'].tests!.push({ test_id: 'in', testInfo: {} });
  await sync(ann, 'first');
  await open(bob, PROGRAM, 'next', true);
  // The second phone knows the other unit by its cloud id alone: neither name nor size has come
  // with the job.
  expect(reported(bob, 'next')).toEqual([[unit.cloud_id, '-', '-']]);
  await sync(bob, 'next');
  await sync(ann, 'first');
  // After both phones have synced, the row must still say 'Roof': the phone that didn't know the
  // name must not have emptied it.
  const rows = (await bob.held('equipment')).filter(({ id }) => id === unit.cloud_id);
  expect([unit.name, rows]).toEqual(['Roof', [expect.objectContaining({ s_equipment_name: 'Roof' })]]);
});

it('two colleagues share a job’s unit, though the first had saved the job before the second began it', async () => {
  const [ann, bob] = [await start(), await start()];
  await open(ann, PROGRAM, 'first', true);
  // Saved before anything was measured or entered, so the job has a unit but no test when the
  // second phone begins.
  await sync(ann, 'first');
  await open(bob, PROGRAM, 'next', true);
  // The serial number and the first test come after the second phone has begun with a new system
  // of its own.
  ann.vars.equipmentOf('first')!.condenser_serial = 'A-1';
  ann.vars.projects['first'].tests!.push({ test_id: 'in', testInfo: {} });
  await sync(ann, 'first');
  await sync(bob, 'next');
  bob.vars.projects['next'].tests!.push({ test_id: 'out', testInfo: {} });
  await sync(bob, 'next');
  await sync(ann, 'first');
  const { cloud_id } = ann.vars.equipmentOf('first')!;
  // The second phone has given up its own system for the first one's: the same cloud id, and the
  // serial number typed on the other phone.
  expect(bob.vars.equipmentOf('next')).toMatchObject({ cloud_id, condenser_serial: 'A-1' });
  // Both tests, 'in' and 'out', name that one unit on both phones.
  const both = Array(2).fill([cloud_id, '-', '-']);
  expect([reported(ann, 'first'), reported(bob, 'next')]).toEqual([both, both]);
});

it('shows what the office has corrected and a colleague has tested, but keeps what was typed here and not sent', async () => {
  const phones = [await start(), await start()];
  await open(phones[0], ORDINARY, 'first');
  const { vars } = phones[0];
  Object.assign(vars.siteOf('first')!.customer!, { phone: '216', email: 'a@example.com' });
  vars.equipmentOf('first')!.condenser_serial = 'S0';
  vars.projects['first'].tests = [{ test_id: 'a', testInfo: {} }];
  // What is synced here is the state from which later changes, on the phone and in the office, are
  // told apart.
  await sync(phones[0], 'first');
  const project = vars.projects['first'];
  await open(phones[1], ORDINARY, 'next');
  phones[1].vars.projects['next'].tests!.push({ test_id: 'b', testInfo: {} });
  await sync(phones[1], 'next');
  const customer = (await phones[0].held('customers')).find(
    ({ id }) => id === vars.siteOf('first')!.customer!.cloud_id,
  )!;
  // The office changes the phone number, while the technician changes the email further down: two
  // fields of one customer.
  await phones[0].correct('customers', customer.id, { s_phone_number: '330' });
  const system = (await phones[0].held('equipment')).find(({ id }) => id === vars.equipmentOf('first')!.cloud_id)!;
  await phones[0].correct('equipment', system.id, { s_condenser_serial: 'S1' });
  const row = (await phones[0].held('projects')).find(({ id }) => id === project.cloud_id)!;
  await phones[0].correct('projects', row.id, { s_notes: 'From the office' });
  // Typed after the last sync, so the cloud doesn't have it yet. Opening the job must not put the
  // old address back.
  vars.siteOf('first')!.customer!.email = 'b@example.com';
  await open(phones[0], ORDINARY, 'second');
  // Merged field by field: the number comes from the office, the email from this phone.
  expect(vars.siteOf('first')!.customer).toMatchObject({ phone: '330', email: 'b@example.com' });
  expect(vars.equipmentOf('first')).toMatchObject({ condenser_serial: 'S1' });
  expect(vars.projects['first'].notes).toBe('From the office');
  // The colleague's test is added after the phone's own, which is neither lost nor doubled.
  expect(vars.projects['first'].tests!.map(({ test_id }) => test_id)).toEqual(['a', 'b']);
  expect(vars.siteOf('first')).toBeDefined();
});
it('doesn’t send back notes, name and number of a job that were not changed here', async () => {
  const phone = await start();
  await open(phone, ORDINARY, 'first');
  const id = phone.vars.projects['first'].cloud_id!;
  // The office writes after the phone has begun the job, so the phone still holds the earlier
  // notes and number.
  await phone.correct('projects', id, { s_notes: 'Dog', s_job_number: '77' });
  // A test is the only change made here, so the sync has something to send but no reason to send
  // notes.
  phone.vars.projects['first'].tests!.push({ test_id: 'a' });
  await sync(phone, 'first');
  await phone.correct('projects', id, { s_notes: 'No dog' });
  const second = await start();
  await open(second, ORDINARY, 'x');
  expect(second.vars.projects['x'].notes).toBe('No dog');
  // Now the second phone holds 'No dog', which is out of date as well, and syncs with just a new
  // test.
  await phone.correct('projects', id, { s_notes: 'Cat' });
  second.vars.projects['x'].tests!.push({ test_id: 'b' });
  await sync(second, 'x');
  // 'Cat' and '77' are left as the office wrote them, after syncs from two phones with older
  // values.
  expect((await phone.held('projects')).find((row) => row.id === id)).toMatchObject({
    s_notes: 'Cat',
    s_job_number: '77',
  });
});

/**
 * The text that the job's notes begin with, before anyone adds to them.
 */
const CALL = 'Call before you come.';
// Each case gives what the office writes meanwhile and the notes expected at the end. The office's
// line goes before the technician's, and a null from the office removes its text but not 'Belt is
// worn'.
it.each<[string, office: object, all: string, order?: object]>([
  ['', {}, `${CALL}\nBelt is worn`],
  [', while the office adds something', { s_notes: `${CALL}\nGate 12` }, `${CALL}\nGate 12\nBelt is worn`],
  [', while the office takes its own back', { s_notes: null }, 'Belt is worn'],
  [', also when the first attempt never arrives', {}, `${CALL}\nBelt is worn`, { drop: true }],
])('keeps what is noted before a job is saved for the first time%s', async (_when, office, all, order) => {
  const phones = [await start(), await start()];
  const [{ vars }, { vars: other }] = phones;
  await open(phones[0], ORDINARY, 'first');
  const project = vars.projects['first'];
  Object.assign(project, { notes: `${project.notes}\nBelt is worn`, job_number: '77' });
  // The office changes the job between the typing and the first save, which is when one side could
  // overwrite the other.
  await phones[0].correct('projects', project.cloud_id, office);
  await vars.bringUpToDate!('first');
  // Loses the next update of this project on its way. The sync may fail for that, so its error is
  // swallowed, and the loop below has to bring the notes through.
  if (order) await phones[0].next(`/api/dt/projects/${project.cloud_id}/update`, order);
  if (order) await sync(phones[0], 'first').catch(() => undefined);
  // The first round saves the merged notes, the second a line added to them. Notes that were
  // merged twice would show up as repeated lines.
  for (const notes of [all, `${all}\nNew belt`]) {
    // Saving a job begins with the colleagues' changes, and then tells its office.
    await vars.bringUpToDate!('first');
    await sync(phones[0], 'first');
    await open(phones[1], ORDINARY, 'next');
    const { s_notes, s_job_number } = (await phones[0].held('projects')).find(({ id }) => id === project.cloud_id)!;
    // The notes must be the same on both phones and in the cloud, and the job number typed here
    // must have arrived.
    expect([project.notes, other.projects['next'].notes, s_notes, s_job_number]).toEqual([notes, notes, notes, '77']);
    project.notes = `${all}\nNew belt`;
  }
});

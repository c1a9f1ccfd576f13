/*
 * Runs a phone's sync against a cloud server started for the test, and checks whose value stands
 * when the phone, the office or another app has changed the same record. The setup gives each test
 * a new server and an empty store of texts, then sends one job with its site and system, so that
 * phone and cloud begin equal. The tests change rows through phone.correct or records in
 * phone.vars, sync, and compare both sides. Some wrap FetchWebClient.prototype.send to lose or
 * delay an answer, or to type something while it is under way. The last three are about which
 * company gets which record.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { gatherProjectData, type SubmissionNeeds } from '../../engine/programs/submission';
import { FetchWebClient } from '../../../platform/fetch-web-client';
import { WebError } from '../../../platform/web-client';
import { newProjectRecords } from '../../global-vars/new-records';
import { STAGING, type Photo } from '../../global-vars/records';
import { claimRest, reasonNotToSend } from '../ownership';

let shared: Awaited<ReturnType<typeof startCloud>>;
/**
 * Handed to each phone that start() builds, as the server is too: a second start() within a test
 * stands for the app being opened again on what it has stored.
 */
let texts: Map<string, string>;
let phone: CloudForTests;

async function start(): Promise<void> {
  phone = await cloudForTests({ shared, texts });
  await phone.vars.recordKeeper.records.complete;
}

/**
 * True once project, site and system all count as held by the cloud. A change made here and not
 * yet sent makes it false, whereas a correction taken over from the office must leave it true.
 */
const isSynced = (): boolean =>
  (
    [
      ['projects', 'job'],
      ['sites', 'house'],
      ['equipment', 'unit'],
    ] as const
  ).every(([map, key]) => phone.vars.recordKeeper.records.isHeld(map, key, 'cloud'));
const sync = () => phone.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
const test = (test_id: string, efficiency: number) => ({ test_id, testInfo: { data: { efficiency } } });
const photo = (file_name: string, id: number) => ({ tag: 'attic', section: 'attic', aspect_ratio: 1, file_name, id });

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // Port 0 lets the system pick a free port, so that runs side by side do not collide.
  shared = await startCloud({ port: 0, reusesConnections: false });
  texts = new Map();
  await start();
  const { vars } = phone;
  vars.projects['job'] = {
    siteKey: 'house',
    equipmentKey: 'unit',
    specialProjectType: 'Vuvaziz Azuvozuv - Mfg',
    tests: [test('in', 8), test('out', 11.5)],
  };
  vars.sites['house'] = { house_square_feet: 1500, customer: { first_name: 'Ann', last_name: 'Lee' } };
  vars.equipment['unit'] = {
    condenser_model: 'M0',
    condenser_serial: 'S0',
    photos: { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [photo('old.jpg', 1) as Photo] } },
  };
  await sync();
  // Polls until the three records are held by the cloud. From here on "was", "here" and "there"
  // are the same, and whatever a test changes afterwards is the only difference.
  await vi.waitFor(() => expect(isSynced()).toBe(true));
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

/**
 * Takes the first row of company 2, which is enough while that company has a single row of the
 * kind. Without such a row the result is undefined, and the callers fail when they read a field of
 * it.
 */
const heldHere = async (kind: string) => (await phone.held(kind)).find((row) => row['company_id'] === 2)!;
const written = async (kind: string) => JSON.parse((await heldHere(kind)).o_json) as Record<string, unknown>;

/** What a program's office gets. */
async function submission() {
  // Stands in for the camera's pictures: null instead of image data, since only the records matter
  // here.
  const photo = { reduceSizeAndGetBase64: async () => null } as unknown as SubmissionNeeds['photo'];
  const { Object: parts } = await gatherProjectData({ globalVars: phone.vars, deviceSystem: 'ios', photo }, 'job');
  return parts;
}

it.each(['column', 'record'])("brings the office's corrections to the program's (in the %s)", async (where) => {
  const correct = async (kind: string, column: string, field: string, value: unknown) => {
    const o_json = JSON.stringify({ ...(await written(kind)), [field]: value });
    // Sites are corrected with an empty column name, so their house_square_feet goes into o_json
    // in both runs. For the other two the column run changes the column alone, and o_json keeps
    // the old value.
    const isColumn = where === 'column' && column;
    await phone.correct(kind, (await heldHere(kind)).id, isColumn ? { [column]: value } : { o_json });
  };
  await correct('customers', 's_last_name', 'last_name', 'Lee-Okafor');
  await correct('equipment', 's_condenser_model', 'condenser_model', 'M1');
  await correct('sites', '', 'house_square_feet', 1650);
  // Counted after the corrections and before the submission is gathered. The same number
  // afterwards proves that taking them over has sent nothing back.
  const sent = (await phone.sent()).length;
  const corrected = {
    customer: { first_name: 'Ann', last_name: 'Lee-Okafor' },
    siteObj: { customer: { last_name: 'Lee-Okafor' } },
    site: { approx_sq_ft: 1650 },
    equipment: { condenser_model: 'M1', condenser_serial: 'S0' },
  };
  expect(await submission()).toMatchObject(corrected);
  // Nobody has changed anything here.
  expect([isSynced(), (await phone.sent()).length]).toEqual([true, sent]);
  await phone.vars.storeProjectStructure();
  // The new phone is then cut off from the cloud, so the corrected values have to come from what
  // the previous one has stored.
  await start();
  vi.spyOn(phone.vars, 'isConnected').mockReturnValue(false);
  expect(await submission()).toMatchObject(corrected);
  // Makes the project unsent, so that the next sync has something to send. The corrected fields
  // must survive it and a further sync, and not fall back to the values the phone first sent.
  phone.vars.projects['job'].notes = 'Gate is locked';
  await sync();
  await sync();
  expect(await submission()).toMatchObject(corrected);
});

it.each(['column', 'record'])(
  'keeps what the office has corrected in a row that another app has written (in the %s)',
  async (where) => {
    const row = await heldHere('customers');
    // Leaves columns_written out of the record, so the row no longer tells which of column and
    // record is newer. In the column run s_last_name says "Okafor" while o_json still says "Lee";
    // in the record run it is the other way round.
    const { columns_written: _sums, ...record } = await written('customers');
    const o_json = JSON.stringify(where === 'record' ? { ...record, last_name: 'Okafor' } : record);
    await phone.correct('customers', row.id, { o_json, ...(where === 'column' && { s_last_name: 'Okafor' }) });
    const { customer = {} } = phone.vars.sites['house'];
    // The same customer object is changed in all three rounds, although each sync may take
    // something over. It must therefore be updated in place: if it were replaced, the next email
    // would be set on an object that vars no longer holds.
    for (const email of ['', 'a@example.com', 'b@example.com']) {
      customer.email = email;
      await sync();
      expect(phone.vars.sites['house'].customer).toMatchObject({ last_name: 'Okafor', email });
      expect(await heldHere('customers')).toMatchObject({ s_last_name: 'Okafor', email: email || null });
    }
  },
);

it('empties what was emptied here, also when others have emptied all the rest', async () => {
  const { vars } = phone;
  vars.sites['house'].customer!.first_name = '';
  const { id } = await heldHere('customers');
  const o_json = JSON.stringify({ ...(await written('customers')), last_name: '' });
  // "Last Name" in the column goes with an empty last_name in the record. In the same way the
  // first name emptied here has to arrive as "First Name", not stay "Ann".
  await phone.correct('customers', id, { s_last_name: 'Last Name', o_json });
  await sync();
  expect(await heldHere('customers')).toMatchObject({ s_first_name: 'First Name', s_last_name: 'Last Name' });
});

it('keeps what is typed while the correction is on its way', async () => {
  const { id } = await heldHere('customers');
  await phone.correct('customers', id, { s_last_name: 'Okafor', s_first_name: 'Anna' });
  const { send } = FetchWebClient.prototype;
  vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (this: FetchWebClient, request) {
    const reply = await send.call(this, request);
    // The row has already been read with "Okafor", but the sync has not seen it yet. So the last
    // name was "Lee", is "Leigh" here and "Okafor" there, and the phone's stays; the first name is
    // untouched here and becomes "Anna".
    if (request.address.endsWith(`/customers/get/${id}`)) phone.vars.sites['house'].customer!.last_name = 'Leigh';
    return reply;
  });
  await sync();
  expect(phone.vars.sites['house'].customer).toMatchObject({ first_name: 'Anna', last_name: 'Leigh' });
  expect(await heldHere('customers')).toMatchObject({ s_first_name: 'Anna', s_last_name: 'Leigh' });
});

it.each(['stays open', 'is ended'])('undoes what has arrived without an answer, also when the app %s', async (app) => {
  const change = (serial: string, email: string, id: string) => {
    const { projects, sites, equipment } = phone.vars;
    equipment['unit'].condenser_serial = serial;
    sites['house'].customer!.email = email;
    projects['job'].tests![0] = test(id, 8);
    equipment['unit'].photos!['attic'].photos.splice(0, 1, photo(`${id}.jpg`, 7) as Photo);
  };
  const { send } = FetchWebClient.prototype;
  // Customer, site, system, project and tests.
  for (let lost = 0; lost < 5; lost++) {
    change('S1', 'wrong@example.com', `${lost} lost`);
    let posts = 0;
    const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
      const reply = await send.call(new FetchWebClient(), request);
      // Throws only after the server has handled the request: the cloud has the change, but the
      // phone learns neither that nor a new id. Each round loses the answer to a different POST,
      // from the first to the fifth.
      if (request.method === 'POST' && posts++ === lost) throw new WebError(0, '');
      return reply;
    });
    expect(await sync().catch(() => 'failed')).toBe('failed');
    line.mockRestore();
    if (app === 'is ended') await start();
    // Goes back to the values that the cloud had last confirmed. Compared with those alone nothing
    // would seem changed, and "S1" would stay in the cloud. The phone has to remember that "S1"
    // may have arrived, so that "S0" counts as its own change and is sent.
    change('S0', '', `${lost} again`);
    await sync();
    expect(await written('equipment')).toMatchObject({ condenser_serial: 'S0' });
    expect(await heldHere('customers')).toMatchObject({ email: null });
    const photos = (await written('equipment'))['photos'] as Record<string, { photos: Photo[] }>;
    // Exactly one photo: the one whose answer was lost is replaced, not kept beside the new one.
    expect(photos['attic'].photos.map(({ file_name }) => file_name)).toEqual([`${lost} again.jpg`]);
    const tests = JSON.parse((await heldHere('tests')).o_json) as { test_id: string }[];
    expect(tests.map(({ test_id }) => test_id)).toEqual([`${lost} again`, 'out']);
  }
});

it('lets nobody wait for a connection that no longer answers, and takes nothing from it that comes later', async () => {
  const { vars } = phone;
  const { id, s_condenser_serial } = await heldHere('equipment');
  const { send } = FetchWebClient.prototype;
  let answer = (): void => undefined;
  const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
    const reply = await send.call(new FetchWebClient(), request);
    // Holds back the answer for this system's row until answer() is called. It was read while the
    // serial was still "S0".
    if (request.address.endsWith(`/${id}`)) await new Promise<void>((resolve) => (answer = resolve));
    return reply;
  });
  // Kept before the spy is set, since the replacement would otherwise call itself. Waits of 10,000
  // ms shrink to 300 ms, and others keep their length.
  const { setTimeout } = globalThis;
  const clock = vi
    .spyOn(globalThis, 'setTimeout')
    .mockImplementation(((work: () => void, wait?: number) =>
      setTimeout(work, wait === 10_000 ? 300 : wait)) as typeof setTimeout);
  await vars.bringUpToDate!('job');
  line.mockRestore();
  clock.mockRestore();
  vars.equipment['unit'].condenser_serial = 'S1';
  await sync();
  // Releases the old row after "S1" has been sent. If it still counted, the serial would be "S1"
  // before, "S1" here and "S0" there, which looks like a correction by the office and would undo
  // the user's change. The short wait below gives it time to do such harm.
  answer();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect([s_condenser_serial, vars.equipment['unit'].condenser_serial]).toEqual(['S0', 'S1']);
});

/** Another user signs in, and the cloud names his company. */
async function change(email: string): Promise<void> {
  const { cloud, vars } = phone;
  // Has to come first, while the profile still names the previous company. Once the profile is
  // emptied below, the records left without an owner could no longer be given to it.
  await claimRest(vars, vars.profile.zv_company?.id);
  await cloud.beginUser();
  Object.assign(vars, { profile: {}, username: email });
  await phone.signIn(email);
  vars.profile = await cloud.whoAmI();
}

it("sends each company its own quick tests, also when the first one's user comes back", async () => {
  const { cloud, vars } = phone;
  const [first, second] = ['title24@example.com', 'everything@example.com'];
  vars.setDefaultProject();
  vars.activeProject = STAGING;
  vars.profile = await cloud.whoAmI();
  const serve = async (name: string, ...tests: string[]) => {
    vars.siteOf(STAGING)!.customer = { name };
    vars.projects[STAGING].notes = `note of ${name}`;
    vars.projects[STAGING].tests!.push(...tests.map((one) => test(one, 9)));
    await cloud.saveCustomerSiteEquipment(undefined, true);
  };
  const inCloud = async (company: number) => {
    const rows = (await Promise.all(['customers', 'tests'].map((kind) => phone.held(kind)))).flat();
    const text = rows.flatMap((row) => (row['company_id'] === company ? row.o_json : []));
    // Without a match, match() gives null, from which Set makes an empty set: a company without
    // quick tests yields an empty list.
    return [...new Set(text.join().match(/Quillfeather|Ottershaw|quick \d/g))].sort();
  };
  await serve('Quillfeather', 'quick 1', 'quick 2');
  await change(second);
  await serve('Ottershaw', 'quick 3');
  // All stand in one list, in which anybody can delete one.
  expect(vars.projects[STAGING].tests!.map(({ test_id }) => test_id)).toEqual(['quick 1', 'quick 2', 'quick 3']);
  // Removes "quick 2", a test of the first company, while the second one's user is signed in. The
  // deletion can reach the first company's row only after its own user has come back.
  vars.projects[STAGING].tests!.splice(1, 1);
  await change(first);
  await cloud.saveCustomerSiteEquipment(undefined, true);
  expect(vars.projects[STAGING].tests!.map(({ test_id }) => test_id)).toEqual(['quick 1', 'quick 3']);
  expect(vars.projects[STAGING].notes).toBeFalsy();
  expect(await inCloud(2)).toEqual(['Quillfeather', 'quick 1']);
  expect(await inCloud(4)).toEqual(['Ottershaw', 'quick 3']);
  // Two rows for two companies: the first user's return has changed his row and not created
  // another.
  expect((await phone.held('tests')).filter((row) => row['s_type'] && row.o_json.includes('quick'))).toHaveLength(2);
});

it('leaves the previous company its customer, with the project that was begun at his site', async () => {
  const { cloud, vars } = phone;
  vars.setDefaultProject();
  vars.activeProject = STAGING;
  vars.profile = await cloud.whoAmI();
  vars.sites[STAGING].customer = { name: 'Quillfeather' };
  await cloud.saveCustomerSiteEquipment(undefined, false);
  // A project was begun at his site, and a photo has still to go.
  vars.projects['begun'] = { siteKey: STAGING };
  Object.assign(vars.equipment[STAGING], { photo_attic: 'attic_1700000000000.jpg' });
  await change('everything@example.com');
  vars.siteOf(STAGING)!.customer = { name: 'Bob' };
  await cloud.saveCustomerSiteEquipment(undefined, false);
  const sent = await phone.sent('everything@example.com');
  // Without this the next check would also pass if nothing had been sent at all.
  expect(sent).not.toEqual([]);
  expect(JSON.stringify(sent)).not.toContain('Quillfeather');
  expect(Object.values(vars.sites)).toContainEqual(
    expect.objectContaining({ company_id: 2, customer: expect.objectContaining({ name: 'Quillfeather' }) }),
  );
  expect(vars.siteOf('begun')?.customer?.name).toBe('Quillfeather');
  const [visit] = vars.projects[STAGING].quick_tests_unsent!;
  const mayGo = async () => (await reasonNotToSend(cloud, vars, visit)) === undefined;
  // Held back while the second company is signed in, and free to go once the profile names company
  // 2 again.
  expect(await mayGo()).toBe(false);
  vars.projects[STAGING].tests = [test('quick', 9)];
  vars.profile = { id: 2, zv_company: { id: 2 } };
  expect(await mayGo()).toBe(true);
  expect(vars.siteOf(visit)?.customer?.name).toBe('Quillfeather');
});

it('gives a company none of the records that are older than the sign-in of its user', async () => {
  const { vars } = phone;
  const [before, since, later] = [1, 2, 3].map((hour) => new Date(2026, 5, 1, hour));
  vars.profile = {};
  newProjectRecords(vars, { name: 'Before' }, before, 'before');
  newProjectRecords(vars, { name: 'Later' }, later, 'later');
  // Only the project gets company 7 here; its site and system are expected to follow it.
  newProjectRecords(vars, { name: 'Owned' }, before, 'owned').project.company_id = 7;
  await claimRest(vars, 2, since.getTime());
  const ownersOf = (key: string) =>
    [vars.projects[key], vars.siteOf(key), vars.equipmentOf(key)].map((record) => record?.company_id);
  // "before" is from 1 o'clock and the sign-in from 2, so it stays without an owner; "later", from
  // 3, goes to company 2. "owned" is older too but keeps its 7. Array(3) matches three undefined
  // values, as toEqual does not tell holes from undefined.
  expect(['before', 'later', 'owned'].map(ownersOf)).toEqual([Array(3), Array(3).fill(2), Array(3).fill(7)]);
});

/*
 * Follows one project whose technician turns to another system, and checks what reaches a local
 * cloud of each system: its row, its photos and its reports. The tests begin with the project
 * `job` at the site `house` with the system `up`. `turnTo` changes the system, `sync` sends, and
 * `synced` waits for what is still on its way. `serials` and `owners` read the cloud's side, so
 * that the expectations don't rest on what the phone believes. `restart` puts a new phone over the
 * same `texts`, after which `phone.vars` has to be read again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { keepTestedUnit } from '../../engine/equipment/earlier-unit';
import { partOf } from '../../engine/saved-tests/program-copies';
import { sendFilesAnew } from '../../global-vars/earlier-systems';
import type { EquipmentRecord, PhotoSection, StoredTest } from '../../global-vars/records';

let shared: Awaited<ReturnType<typeof startCloud>>;
let texts: Map<string, string>;
let phone: CloudForTests;

async function restart(user?: string) {
  // Storing comes first, since the next phone gets nothing but `texts` from this one.
  await phone?.vars.storeProjectStructure();
  phone = await cloudForTests({ shared, texts, user });
}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  shared = await startCloud({ port: 0, reusesConnections: false });
  texts = new Map();
  phone = await cloudForTests({ shared, texts });
  const { vars } = phone;
  vars.projects = { job: { siteKey: 'house', equipmentKey: 'up', tests: [], completed: true } };
  vars.sites = { house: {} };
  vars.equipment = { up: system('up') };
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

/**
 * The names of these files begin with the key of the project, as in `job_up_1.jpg`. Tests that
 * need a photo of another project give it another beginning.
 */
const photosOf = (name: string): Record<string, PhotoSection> => ({
  equipment: {
    name: 'Equipment Photos',
    hasNotes: false,
    notes: null,
    photos: [{ tag: 'condenser', section: 'equipment', file_name: `job_${name}_1.jpg`, aspect_ratio: 1 }],
  },
});
const system = (name: string): EquipmentRecord => ({ condenser_serial: name, photos: photosOf(name) });
const test = (test_id: string): StoredTest => ({ test_id, testInfo: { data: {} } });

/** As "Change Equipment" does it. */
async function turnTo(key: string, record?: EquipmentRecord) {
  const { vars } = phone;
  // After a restart the records may still be loading, and a change made before they are complete
  // could be lost.
  await vars.recordKeeper.records.complete;
  // This has to come before the new key is set, while the project still points to the unit that is
  // being left. The record is added before the key, too, so that the project never points to a
  // system that isn't there.
  keepTestedUnit(vars, 'job', key);
  if (record) vars.equipment[key] = record;
  vars.projects['job'].equipmentKey = key;
}

const sync = () => phone.cloud.saveCustomerSiteEquipment(undefined, true, 'job');
/**
 * `sync` can return while files are still being sent, so this asks again until the project counts
 * as synced.
 */
const synced = () => vi.waitFor(() => expect(phone.vars.isSynced('job')).toBe(true));
const own = async (kind: string) => (await phone.held(kind)).filter((row) => row['company_id'] === 2);
/**
 * Sorted, so that the order in which the systems were sent doesn't matter.
 */
const serials = async () => (await own('equipment')).map((row) => row['s_condenser_serial']).sort();
/**
 * Only files that are fully there and have a label count. The reports have an empty one, so they
 * are looked up by their kind instead.
 */
const owners = async () =>
  (await phone.held('files')).filter((file) => file['uploaded'] && file['label']).map((file) => file['owner']);

it('sends both systems of a project with their photos, though the app has ended in between', async () => {
  const { vars } = phone;
  vars.projects['job'].tests!.push(test('first'));
  Object.assign(vars.projects['job'], { evacuation_pdf: btoa('%PDF 1') });
  await restart();
  await turnTo('down', system('down'));
  phone.vars.projects['job'].tests!.push(test('second'));
  await restart();
  await sync();
  await synced();
  // Read from the present phone: the `vars` above belong to the one before the two restarts.
  const { equipment, projects } = phone.vars;
  expect(await serials()).toEqual(['down', 'up']);
  // A photo belongs to the row of its own system, not to the one the project has now.
  const ids = ['up', 'down'].map((key) => `equipment/${equipment[key].cloud_id}`);
  expect((await owners()).sort()).toEqual(ids.sort());
  expect((await phone.held('files')).filter(({ kind }) => kind === 'zv_files')).toHaveLength(1);
  // There is one row for the project, and it names the system chosen last.
  expect(await own('projects')).toMatchObject([{ zv_equipment_id: equipment['down'].cloud_id }]);

  // Nothing goes twice, also when the first one comes back.
  const before = (await phone.sent()).length;
  // The number of requests stays the same, so the second sync doesn't even ask for anything.
  await sync();
  expect((await phone.sent()).length).toBe(before);
  // Without a record `turnTo` takes the system that is already on the phone. The report made for
  // it has to be back in the project, and the counts below show that it isn't sent a second time.
  await turnTo('up');
  expect(projects['job']).toMatchObject({ evacuation_pdf: btoa('%PDF 1') });
  await sync();
  await synced();
  expect([await serials(), (await owners()).length]).toEqual([['down', 'up'], 2]);
  expect((await phone.held('files')).filter(({ kind }) => kind === 'zv_files')).toHaveLength(1);
});

it('is not synced as long as the cloud lacks a photo or a change of the system before', async () => {
  await turnTo('down', system('down'));
  // Only the next upload is refused, so the sync after it can bring the photo.
  await phone.next('/storage', { reply: { status: 503, text: '' } });
  await sync();
  await vi.waitFor(() => expect(phone.told).toEqual([expect.stringContaining('Error Saving Photo Data')]));
  expect(phone.vars.isSynced('job')).toBe(false);
  await sync();
  await synced();
  // The change is made to the system that the project has left, and must still keep the project
  // from counting as synced.
  phone.vars.equipment['up'].condenser_model = 'H3';
  await phone.vars.storeProjectStructure();
  expect(phone.vars.isSynced('job')).toBe(false);
  await sync();
  await synced();
  expect(await own('equipment')).toContainEqual(expect.objectContaining({ s_condenser_model: 'H3' }));
});

it("files another project's photo with its system, though that was left again before its turn came", async () => {
  const { vars } = phone;
  const job = vars.projects['job'];
  await sync();
  const [photo] = photosOf('up')['equipment'].photos;
  const photos = photosOf('wrong');
  // Both photos begin with `smith_`, so their names don't lead to `job`; only the record in which
  // they stand tells whose they are.
  photos['equipment'].photos = [1, 2].map((number) => ({ ...photo, file_name: `smith_condenser_${number}.jpg` }));
  vars.equipment['wrong'] = { condenser_serial: 'wrong', photos };
  // The key is set directly, without `turnTo`, so nothing notes that this system was left. By the
  // time its photos are sent, the project points to `up` again.
  job.equipmentKey = 'wrong';
  await sync();
  job.equipmentKey = 'up';
  await vi.waitFor(async () => expect(await owners()).toHaveLength(3));
  const [up, wrong] = ['up', 'wrong'].map((key) => `equipment/${vars.equipment[key].cloud_id}`);
  // The order counts here: the photo of `up` was sent first, then the two of the other system.
  expect(await owners()).toEqual([up, wrong, wrong]);
});

it('leaves out a system that was only looked at, and one of another project', async () => {
  const { vars } = phone;
  vars.equipment['other'] = { condenser_serial: 'other', photo_condenser: 'AbCdEfGhIjKlMn_condenser_1.jpg' };
  // Nothing is tested between these changes, so neither system has become part of the project. One
  // has only a photo named after another project, the other only a serial number.
  await turnTo('other');
  await turnTo('seen', { condenser_serial: 'seen' });
  await turnTo('up');
  await sync();
  await synced();
  expect(await serials()).toEqual(['up']);
});

it("a colleague's phone has nothing of the first unit's ducts for the next one, whose page was opened", async () => {
  const { vars } = phone;
  const ducts = { tested_cfm: 900, pass_non_compliant: 'Fail', source: 'dg-1000' };
  // A copy goes into the project, so that later changes to its test leave the expected values
  // alone.
  Object.assign(vars.projects['job'], { title24_duct_test: { ...ducts } });
  await sync();
  await synced();
  await vars.storeProjectStructure();
  // The colleague begins with a copy of what is stored, and from then on the two phones meet only
  // through the cloud.
  const colleague = await cloudForTests({ shared, texts: new Map(texts) });
  await colleague.vars.recordKeeper.records.complete;
  const there = async () => {
    await sync();
    await synced();
    await colleague.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
    return colleague.vars.projects['job'].title24_duct_test;
  };
  await turnTo('down', system('down'));
  Object.assign(partOf(vars.projects['job'], 'title24_duct_test'), { tested_cfm: 90, location: 'Attic' });
  // What the first unit had and this one lacks arrives as null, so that 'Fail' and 'dg-1000' don't
  // stay on the colleague's phone beside the new 90. On the way back the same happens to
  // `location`.
  expect(await there()).toEqual({ tested_cfm: 90, location: 'Attic', pass_non_compliant: null, source: null });
  await turnTo('up');
  expect(await there()).toEqual({ ...ducts, location: null });
});

it("does not send another company's system, which holds back nothing else", async () => {
  // The rows of this cloud user have company 2, so 77 makes the first system a foreign one. The
  // project must count as synced without it.
  phone.vars.equipment['up'].company_id = 77;
  await turnTo('down', system('down'));
  await sync();
  await synced();
  expect([await serials(), await owners()]).toEqual([['down'], [`equipment/${phone.vars.equipment['down'].cloud_id}`]]);
});

it("sends the partner firm's photos and vacuum report on the system before", async () => {
  const { cloud, vars } = phone;
  const sarnell = { label_photo: 'job_label_1.jpg', evacuation_pdf: btoa('%PDF'), nameplate_charge: '7' };
  Object.assign(vars.projects['job'], { specialProjectType: 'Sarnell', sarnell });
  await turnTo('down', system('down'));
  expect(vars.projects['job'].sarnell?.nameplate_charge).toBeNull();
  // The project itself has no such files any more, yet those of the system before still count as
  // missing.
  expect(cloud.files.haveArrived('job')).toBe(false);
  await sync();
  await vi.waitFor(() => expect(cloud.files.haveArrived('job')).toBe(true));
  // Photos of the machines belong to rows of equipment and are left out here.
  const files = (await phone.held('files')).filter(({ owner }) => String(owner).startsWith('customers'));
  expect(files.map(({ kind, label }) => [kind, label])).toEqual([
    ['zv_files', ''],
    ['images', 'label'],
  ]);
  await turnTo('up');
  expect(vars.projects['job'].sarnell).toEqual(sarnell);
  expect(cloud.files.haveArrived('job')).toBe(true);
});

it.each([true, false])('leaves what was tested by mistake at its site, its own project kept: %s', async (isKept) => {
  const { vars } = phone;
  vars.projects['other'] = { siteKey: 'shop', equipmentKey: 'cooler', tests: [] };
  vars.sites['shop'] = {};
  vars.equipment['cooler'] = { condenser_serial: 'cooler' };
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, 'other');
  await vi.waitFor(() => expect(vars.isSynced('other')).toBe(true));
  // Without its project only the site and the system are left to tell where the unit belongs.
  if (!isKept) delete vars.projects['other'];
  await turnTo('cooler');
  vars.projects['job'].tests!.push(test('mistaken'));
  // This change is made while `job` has the unit, and has to be sent though `job` has left it by
  // then.
  vars.equipment['cooler'].tonnage_nominal = '3';
  await turnTo('up');
  await sync();
  await synced();
  const rows = (await own('equipment')).filter((row) => row['s_condenser_serial'] === 'cooler');
  // One row, still at the shop: the unit was neither sent twice nor moved to the house.
  expect(rows).toMatchObject([{ zv_site_id: vars.sites['shop'].cloud_id }]);
  expect(JSON.parse(rows[0].o_json)).toMatchObject({ tonnage_nominal: '3' });
  expect(vars.isSynced('other')).toBe(isKept);
});

it('files at the site that was chosen what was taken before, also what is still on its way to the last one', async () => {
  const { cloud, vars } = phone;
  const { equipment: section } = vars.equipment['up'].photos!;
  // The first is named after another project and must stay; the second is sent before the site
  // changes; the third is still on its way then.
  const photos = ['AbCdEfGhIjKlMn_attic_1.jpg', 'job_attic_2.jpg', 'job_attic_3.jpg'].map((file_name) => ({
    tag: 'equipment',
    section: 'equipment',
    file_name,
    aspect_ratio: 1,
  }));
  section.photos.push(...photos.slice(0, 2));
  vars.projects['job'].evacuation_pdf = btoa('%PDF');
  await sync();
  await synced();
  const late = photos[2];
  section.photos.push(late);
  // The slow upload leaves time to change the site while the photo is being sent. The wait below
  // makes sure that its form has already gone to the old site.
  await phone.next('/storage', { wait: 200 });
  const sending = cloud.files.sendPhoto('job', late, `data:image/jpeg;base64,${btoa('late')}`);
  const forms = async () => (await phone.sent()).filter(({ path }) => /customers.*images$/.test(path));
  await vi.waitFor(async () => expect(await forms()).toHaveLength(3));
  vars.sites['next'] = {};
  // Called while the project still has its old site, with the new one as an argument; only then
  // does the project move.
  sendFilesAnew(vars, 'job', 'next');
  vars.projects['job'].siteKey = 'next';
  await sending;
  await sync();
  await synced();
  const [first, next] = ['house', 'next'].map((key) => `customers/${vars.sites[key].customer?.cloud_id}`);
  const files = (await phone.held('files')).filter(({ uploaded }) => uploaded);
  const ofOwner = (one: string) => files.filter(({ owner }) => owner === one).map(({ kind }) => kind);
  // Another project's photo stays where it is, and a machine's goes with its system.
  expect(ofOwner(next).sort()).toEqual(['images', 'images', 'zv_files']);
  // Four at the first site: the three attic photos and the report. What had been sent there stays,
  // and the new site gets its own two photos and report.
  expect([ofOwner(first).length, await owners()]).toEqual([4, [`equipment/${vars.equipment['up'].cloud_id}`]]);
});

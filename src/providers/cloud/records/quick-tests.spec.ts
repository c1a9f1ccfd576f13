/*
 * Checks how the records of the quick tests, which all begin under the one key STAGING, are parted
 * by customer and brought to the cloud. The shared variable test gets a new fixture before a case
 * and is closed after it. A case fills test.vars, lets serve put the next customer in the place of
 * the last, starts a sync or calls cloud.whoAmI, and compares the rows that the cloud then holds.
 * Photos may still be on their way when a sync resolves, so such checks poll with vi.waitFor,
 * often until quick_tests_unsent is undefined again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { takeAlong } from '../../global-vars/quick-tests/begun-project';
import { giveTest } from '../../global-vars/quick-tests/given-test';
import { noteCustomer } from '../../engine/visit/customer';
import { NOTED_SITE } from '../../global-vars/quick-tests/quick-tests';
import { nextCustomer } from '../../global-vars/quick-tests/next-customer';
import { renewSystem } from '../../global-vars/quick-tests/renewed-system';
import { STAGING, type Photo, type SiteRecord } from '../../global-vars/records';
import { claimRest } from '../ownership';

let test: CloudForTests;

beforeEach(async () => {
  // Silences the warnings that refused uploads cause, and records them too: the first case waits
  // for one of these calls.
  vi.spyOn(console, 'warn').mockReturnValue();
  test = await cloudForTests();
  test.vars.activeProject = STAGING;
  test.vars.setDefaultProject();
});
afterEach(async () => {
  await test.close();
  vi.restoreAllMocks();
});

/**
 * Puts the next customer at STAGING and sets the earlier one's records aside. The time in since
 * divides what was taken: with 2000, a photo of 1000 goes with Ann and one of 3000 is Bob's.
 */
const serve = (site: SiteRecord, since = 0) => nextCustomer(test.vars, { since, site, system: {} });
/**
 * Names the project outright, so the result doesn't hang on activeProject. The cases that read the
 * messages in told call saveCustomerSiteEquipment themselves, with true as the second argument.
 */
const sync = () => test.cloud.saveCustomerSiteEquipment(undefined, false, STAGING);
// Whole texts: a random key may hold the same letters.
const namesInCloud = async (kind: string) =>
  (await test.held(kind)).flatMap(({ o_json }) => String(o_json).match(/(?<=")(Ann|Bob|Eve)(?=")/g) ?? []);
/**
 * The quotes make the serial match as a whole text: A1 is not found in a row that only has "A10".
 */
const systemsInCloud = async (serial: string) =>
  (await test.held('equipment')).filter(({ o_json }) => o_json.includes(`"${serial}"`));
/**
 * Serving the next customer moves the earlier one to a key that the case doesn't know, so he is
 * looked up by name. The first match counts, and without a match the result is undefined in spite
 * of the "!".
 */
const siteOf = (name: string) =>
  Object.keys(test.vars.sites).find((key) => test.vars.sites[key].customer?.name === name)!;
/**
 * The time is kept only in the file name: photoOf('attic', 1000) gives staging_attic_1000.jpg.
 * Cases that compare it with since depend on this pattern.
 */
const photoOf = (tag: string, time: number): Photo => {
  return { tag, section: 'equipment', file_name: `staging_${tag}_${time}.jpg`, aspect_ratio: 1 };
};
/**
 * Undefined until the customer has reached the cloud, so it also serves to wait for that moment.
 */
const idOf = (key: string) => test.vars.siteOf(key)?.customer?.cloud_id;
/** Where the cloud has each photo: the customer or the system, by its number there. */
const placesOfPhotos = async () =>
  ((await test.held('files')) as unknown as { owner: string; uploaded: boolean }[]).flatMap(({ owner, uploaded }) =>
    uploaded && !owner.startsWith('comp') ? owner : [],
  );

it('sends a photo that found no network to its own customer, and gives the next one records of his own', async () => {
  const { cloud, vars } = test;
  serve({ customer: { name: 'Ann' } });
  vars.equipment[STAGING].photos = {
    attic: {
      name: 'Attic',
      hasNotes: false,
      notes: null,
      photos: [{ tag: 'attic', section: 'attic', file_name: 'staging_attic_1000.jpg', aspect_ratio: 1 }],
    },
  };
  vars.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
  // The refusal holds for one request. The same photo gets through when it is tried again further
  // down.
  await test.next('/storage', { reply: { status: 503, text: '' } });
  await sync();
  // The sync resolves even though the photo was refused, so the failure shows only here. Waiting
  // for it also makes sure that the refusal is used up before Bob is served.
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith('Sending a file:', expect.stringContaining('503')));
  const ann = idOf(STAGING);
  serve({ customer: { name: 'Bob' } }, 2000);
  // The key under which Ann's records now stand. It is read here because the list is gone once
  // they have been sent, and the key is still needed for the check of her number.
  const [visit] = vars.projects[STAGING].quick_tests_unsent!;
  await sync();
  expect(idOf(STAGING)).not.toBe(ann);
  // Sets off the sending of what is listed in quick_tests_unsent, but doesn't wait for its end,
  // hence the polling after it.
  await cloud.whoAmI();
  await vi.waitFor(() => expect(vars.projects[STAGING].quick_tests_unsent).toBeUndefined());
  const files = (await test.held('files')) as unknown as { owner: string; uploaded: boolean }[];
  // Exactly one row may remain after the company's own files are left out: the photo must not be
  // there twice, nor at Bob.
  expect(files.filter(({ owner, uploaded }) => uploaded && !owner.startsWith('comp'))).toMatchObject([
    { owner: `customers/${ann}` },
  ]);
  expect(idOf(visit)).toBe(ann);
  expect(await namesInCloud('customers')).toEqual(['Ann', 'Bob']);
});

it('sends the name of a customer that is typed while his photo is on its way', async () => {
  const { cloud, services, vars } = test;
  const photo: Photo = { tag: 'attic', section: 'equipment', file_name: 'staging_attic_1000.jpg', aspect_ratio: 1 };
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos.push(photo);
  renewSystem(vars);
  // Taken before the property is replaced, because the wrapper passes every request on to it and
  // would otherwise call itself.
  const { send } = services.web;
  services.web.send = (request) => {
    // The name changes before the request goes on, so it is there before the cloud can answer. If
    // the customer were marked as done from what was read earlier, the name would be lost.
    if (request.address.includes('/storage')) vars.sites[STAGING].customer!.name = 'Ann';
    return send(request);
  };
  await cloud.whoAmI();
  await vi.waitFor(() => expect(vars.sites[STAGING].customer!.name).toBe('Ann'));
  // Asks anew on each try, since one round may end with the name still to be sent.
  await vi.waitFor(async () => {
    await cloud.whoAmI();
    expect(vars.projects[STAGING].quick_tests_unsent).toBeUndefined();
  });
  expect(await namesInCloud('customers')).toEqual(['Ann']);
});

it('has one project in the cloud, though the first answer was lost', async () => {
  const { length } = await test.held('projects');
  // The cloud handles the request, but the phone doesn't learn the number of the new row. The
  // second sync has to find that row: with 3 projects before, 4 are right and 5 would be a
  // duplicate.
  await test.next('/api/dt/projects', { lose: true });
  await sync().catch(() => false);
  await sync();
  expect(await test.held('projects')).toHaveLength(length + 1);
});

it('brings a system that the cloud has with the next sync, when it is chosen while the project is on its way', async () => {
  const { services, vars } = test;
  const project = vars.projects[STAGING];
  serve({ customer: { name: 'Ann' } });
  vars.equipment['unit'] = { condenser_serial: 'S1' };
  // The order matters. The first round gives 'unit' a number in the cloud, and the second brings
  // the project back to STAGING, so that the later switch is to a system the cloud already has.
  for (const equipmentKey of ['unit', STAGING]) {
    Object.assign(project, { equipmentKey });
    await sync();
  }
  const { send } = services.web;
  services.web.send = (request) => {
    // Changes the system in the middle of the sync, which began with STAGING.
    if (request.address.includes('/projects/get/')) project.equipmentKey = 'unit';
    return send(request);
  };
  // Gives the project something new to send; without a change there might be no request during
  // which to switch.
  project.notes = 'Gate is locked';
  await sync();
  // The sync must not count the project as done with a system that was chosen under way, or the
  // row would keep the old one. Only the next sync brings the number of 'unit'.
  expect(vars.isSynced(STAGING)).toBe(false);
  await sync();
  expect(vars.isSynced(STAGING)).toBe(true);
  const row = (await test.held('projects')).find(({ id }) => id === project.cloud_id);
  expect(row).toMatchObject({ zv_equipment_id: vars.equipment['unit'].cloud_id });
});

it('sends a photo that is taken later for an earlier customer, and keeps it from another company', async () => {
  const { cloud, vars } = test;
  serve({ customer: { name: 'Ann' } });
  vars.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
  serve({ customer: { name: 'Bob' } }, 2000);
  // The testInfo was empty when the test was made. Serving Bob wrote this key into it, which leads
  // to the system records set aside for Ann.
  const visit = String(vars.projects[STAGING].tests[0].testInfo!['equipmentKey']);
  vars.initializeEquipmentPhotos(visit);
  const photo: Photo = { tag: 'equipment', section: 'equipment', file_name: 'one_3000.jpg', aspect_ratio: 1 };
  // Dated 3000, after Bob's start at 2000, yet it is Ann's, because it is put straight into her
  // records.
  vars.equipment[visit].photos!['equipment'].photos.push(photo);
  await test.next('/storage', { reply: { status: 503, text: '' } });
  await expect(cloud.files.sendPhoto(visit, photo, 'data:image/jpeg;base64,AA==')).rejects.toBeDefined();
  const { zv_company } = await cloud.askWhoAmI();
  // From here on no test names Ann's records any more, so they have to be claimed and sent without
  // that link.
  vars.projects[STAGING].tests = [];
  await claimRest(vars, zv_company!.id);
  // The records were claimed for the first company just before. Under a profile of company 99 the
  // save is refused with false, and the photo stays unsent.
  vars.profile = { id: 9, zv_company: { id: 99 } };
  await expect(cloud.saveCustomerSiteEquipment(undefined, false, visit)).rejects.toBe(false);
  vars.profile = {};
  // Another project is active now: the rest must go out without the quick tests being open. Bob
  // was never synced, so Ann's is the only name to arrive.
  vars.activeProject = 'job';
  await cloud.whoAmI();
  await vi.waitFor(() => expect(vars.projects[STAGING].quick_tests_unsent).toBeUndefined());
  expect(photo.id).toBeDefined();
  expect(await namesInCloud('customers')).toEqual(['Ann']);
});

it('takes the tests of a nameless customer along with his photo, and sends each photo to whom it was taken for, also when the next one is named', async () => {
  const { cloud, vars } = test;
  const names = ['attic', 'filter', 'unit'];
  const photos = names.map((tag, index) => photoOf(tag, 1000 + index));
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos = photos;
  vars.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
  // Sending a single photo also brings the records around it. The test is in the cloud before any
  // sync was asked for, and while the customer still has no name.
  await cloud.files.sendPhoto(STAGING, photos[0], 'data:image/jpeg;base64,AA==');
  expect(await test.held('tests')).toMatchObject([{ o_json: expect.stringContaining('"test_id":"one"') }]);
  vars.sites[STAGING].customer!.name = 'Ann';
  const sent = sync();
  await vi.waitFor(() => expect(photos[1]).toHaveProperty('id'), 5000);
  await sent;
  expect(await namesInCloud('customers')).toEqual(['Ann']);
  // The photos are dated 1000 to 1002, all before 2000, so those not yet sent must follow Ann and
  // not Bob.
  serve({ customer: { name: 'Bob' } }, 2000);
  await sync();
  await vi.waitFor(() => expect(photos.every((photo) => 'id' in photo)).toBe(true), 9000);
  const [visit] = vars.projects[STAGING].tests.map(({ testInfo }) => String(testInfo!['equipmentKey']));
  const files = (await test.held('files')) as unknown as { owner: string; uploaded: boolean }[];
  const owners = files.filter(({ owner, uploaded }) => uploaded && !owner.startsWith('comp')).map(({ owner }) => owner);
  // The full list is compared: three photos, one row each, all at the system that the first test
  // points to.
  expect(owners).toEqual(Array(3).fill(`equipment/${vars.equipment[visit].cloud_id}`));
}, 20_000);

it('does not rename the previous customer in the cloud while the next one is typed over him', async () => {
  const { cloud, vars } = test;
  serve({ customer: { name: 'Ann' } });
  await sync();
  const ann = idOf(STAGING);
  // Has to come before the name is typed over. While the entry at NOTED_SITE stands, a changed
  // name may mean another person, and the sync is refused with false.
  noteCustomer({ globalVars: vars });
  vars.siteOf(STAGING)!.customer!.name = 'Bob';
  await expect(sync()).rejects.toBe(false);
  expect(await namesInCloud('customers')).toEqual(['Ann']);

  // The form has been left, and no new customer has begun: his name was only corrected.
  delete vars.sites[NOTED_SITE];
  await cloud.whoAmI();
  await vi.waitFor(async () => expect(await namesInCloud('customers')).toEqual(['Bob']));
  // The same number shows that Ann's row was renamed and no second customer was made.
  expect(idOf(STAGING)).toBe(ann);
});

it('does not give the system of the next customer to the previous one while a sync is under way', async () => {
  const { vars } = test;
  vars.sites['bakery'] = { customer: { name: 'Ann' } };
  serve({});
  vars.projects[STAGING].siteKey = 'bakery';
  // Holds back the answer about the site. This opens a gap in which the customer already has his
  // number, but the system has not been sent.
  await test.next('/api/dt/sites', { wait: 300 });
  // The rejection is caught at once, because it may come while the case is still waiting for
  // something else.
  const going = sync().catch(() => 'stopped');
  await vi.waitFor(() => expect(vars.sites['bakery'].customer?.cloud_id).toBeDefined());
  serve({ customer: { name: 'Bob' } });
  expect(await going).toBe('stopped');
  expect(vars.equipment[STAGING].cloud_id).toBeUndefined();
});

it("syncs a project that was begun at the quick tests' site, also when the next customer is named", async () => {
  const { cloud, vars } = test;
  serve({ customer: { name: 'Ann' } });
  vars.projects['job'] = { siteKey: STAGING, equipmentKey: 'unit' };
  vars.equipment['unit'] = {};
  await test.next('/api/dt/sites', { wait: 300 });
  const going = cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  await vi.waitFor(() => expect(idOf(STAGING)).toBeDefined());
  serve({ customer: { name: 'Bob' } });
  // Unlike the quick tests' own sync in the case before, this one goes through: the project 'job'
  // stays with Ann although Bob has taken her place at STAGING.
  await going;
  await vi.waitFor(() => expect(vars.isSynced('job')).toBe(true));
  await sync();
  // Points the project to the key where Bob now stands. This time the next customer, Eve, comes
  // when the site is already in the cloud. The project must stay synced, and Eve isn't sent, as no
  // sync follows.
  vars.projects['job'].siteKey = STAGING;
  await cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  await vi.waitFor(() => expect(vars.isSynced('job')).toBe(true));
  serve({ customer: { name: 'Eve' } });
  await vars.storeProjectStructure();
  expect(vars.isSynced('job')).toBe(true);
  expect(await namesInCloud('customers')).toEqual(['Ann', 'Bob']);
});

it('has a test that was given to another customer at him alone, with its system and its photos', async () => {
  const { cloud, vars } = test;
  // One photo of each sort: the one tagged 'equipment' is filed under the customer, the one tagged
  // 'condenser_model_serial' under the system.
  const photos = [photoOf('equipment', 3000), photoOf('condenser_model_serial', 3001)];
  const taken = (test_id: string, time: number, condenser_serial: string) => {
    const equipment = { condenser_serial };
    return { test_id, timestamp_created: time, testInfo: { equipment } };
  };
  serve({ customer: { name: 'Ann' } });
  vars.projects[STAGING].tests = [taken('one', 1000, 'A1')];
  await sync();
  serve({ customer: { name: 'Bob' } }, 2000);
  vars.projects[STAGING].tests.push(taken('two', 3000, 'A1'));
  vars.equipment[STAGING].condenser_serial = 'A1';
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos = photos;
  // A file of the fixture contains its own name, so a photo can be found by its bytes, whatever
  // number its row has.
  const ownersOf = async (file: string) =>
    ((await test.held('files')) as unknown as { owner: string; uploaded: boolean; bytes?: { data: number[] } }[])
      .filter(({ bytes, uploaded }) => uploaded && bytes && Buffer.from(bytes.data).toString() === file)
      .map(({ owner }) => owner);
  await sync();
  await vi.waitFor(() => expect(photos.every(({ id }) => id)).toBe(true));
  const bob = idOf(STAGING);
  expect(await ownersOf(photos[0].file_name!)).toEqual([`customers/${bob}`]);

  const ann = siteOf('Ann');
  // Gives Bob's test of 3000 to Ann. Both photos belong to it and have already arrived, so they
  // have to move in the cloud as well.
  giveTest(vars, vars.projects[STAGING].tests[1], ann);
  await cloud.whoAmI();
  await vi.waitFor(() => expect(vars.projects[STAGING].quick_tests_unsent).toBeUndefined());
  const { cloud_id: site, customer } = vars.sites[ann];
  expect(await ownersOf(photos[0].file_name!)).toEqual([`customers/${customer!.cloud_id}`]);
  const systems = await systemsInCloud('A1');
  // Both tests have the serial A1. One row at Ann's site means that the given test joined the
  // system she already had, and that none was left behind at Bob's.
  expect(systems.map(({ zv_site_id }) => zv_site_id)).toEqual([site]);
  const [owner] = await ownersOf(photos[1].file_name!);
  expect(owner).toBe(`equipment/${systems[0].id}`);
  // Whoever takes over the system has no other record to join it with.
  expect(systems[0].o_json).not.toMatch(/parted|customer_given/);
});

it.each([
  ['once, if a test of it was given to Bob only for a moment', false, 1],
  ['twice, if the cloud has heard of that', true, 2],
])(
  "has Ann's system %s, and each photo once",
  async (_, isHeard, systems) => {
    const { cloud, vars } = test;
    const photos = [photoOf('condenser_model_serial', 3001), photoOf('equipment', 3000)];
    const taken = (test_id: string, timestamp_created: number) => {
      return { test_id, timestamp_created, testInfo: { equipment: { condenser_serial: 'A1' } } };
    };
    serve({ customer: { name: 'Ann' } });
    vars.projects[STAGING].tests = [taken('one', 1000), taken('two', 3000)];
    vars.equipment[STAGING].condenser_serial = 'A1';
    vars.initializeEquipmentPhotos(STAGING);
    vars.equipment[STAGING].photos!['equipment'].photos = photos;
    const arrived = async () => {
      await cloud.whoAmI();
      await vi.waitFor(() => expect(vars.projects[STAGING].quick_tests_unsent).toBeUndefined(), 9000);
    };
    await sync();
    await vi.waitFor(() => expect(photos.every(({ id }) => id)).toBe(true), 9000);
    vars.sites['bakery'] = { customer: { name: 'Bob' } };
    // Gives the second test to Bob and straight back to Ann. Without a pause the cloud hears
    // nothing of it and keeps one row; if each step arrives, Ann ends up with two rows for A1.
    for (const siteKey of ['bakery', STAGING]) {
      giveTest(vars, vars.projects[STAGING].tests[1], siteKey);
      if (isHeard) await arrived();
    }
    await arrived();
    const rows = await systemsInCloud('A1');
    expect(rows.map(({ zv_site_id }) => zv_site_id)).toEqual(Array(systems).fill(vars.sites[STAGING].cloud_id));
    const files = (await test.held('files')) as unknown as { owner: string; uploaded: boolean }[];
    const owners = files.flatMap(({ owner, uploaded }) => (uploaded && !owner.startsWith('comp') ? owner : [])).sort();
    // With two rows the photo of the system hangs on the last one; with a single row, that is the
    // same.
    const ofSystem = `equipment/${rows.at(-1)!.id}`;
    expect(owners).toEqual([`customers/${idOf(STAGING)}`, ofSystem]);
  },
  30_000,
);

it('deletes a photo that reached the previous customer while its test was given to another one', async () => {
  const { cloud, services, vars } = test;
  const photo = photoOf('equipment', 3000);
  serve({ customer: { name: 'Ann' } });
  vars.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
  serve({ customer: { name: 'Bob' } }, 2000);
  vars.projects[STAGING].tests.push({ test_id: 'two', timestamp_created: 3000, testInfo: {} });
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos = [photo];
  const ann = siteOf('Ann');
  const { send } = services.web;
  services.web.send = (request) => {
    // The upload is already addressed to Bob when the test changes hands, so the file lands with
    // him first and has to be taken away again.
    if (request.address.includes('/storage')) giveTest(vars, vars.projects[STAGING].tests![1], ann);
    return send(request);
  };
  await sync();
  await vi.waitFor(() => expect(photo.id).toBeDefined());
  await vi.waitFor(async () => {
    await cloud.whoAmI();
    expect(vars.projects[STAGING].quick_tests_unsent).toBeUndefined();
  });
  const files = (await test.held('files')) as unknown as { owner: string; uploaded: boolean }[];
  const owners = files.flatMap(({ owner, uploaded }) => (uploaded && !owner.startsWith('comp') ? owner : []));
  expect(owners).toEqual([`customers/${vars.sites[ann].customer!.cloud_id}`]);
});

it('keeps a photo that the customer still has, and says if one that he no longer has can’t be deleted', async () => {
  const { cloud, told, vars } = test;
  const photo = photoOf('equipment', 3000);
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos = [photo];
  await sync();
  await vi.waitFor(() => expect(vars.isSynced(STAGING)).toBe(true));
  // Numbers of photos to be deleted in the cloud. The first still belongs to a photo of this
  // system and must survive; 5 belongs to none, and its deletion is the one that gets refused.
  vars.equipment[STAGING].photos_misfiled = [photo.id!, 5];
  await test.next('/api/dt/images/5', { reply: { status: 503, text: '' } });
  await cloud.saveCustomerSiteEquipment(undefined, true, STAGING);
  // The whole list is compared, so the error is the only message: no success may be reported
  // beside it.
  await vi.waitFor(() => expect(told).toEqual([expect.stringMatching(/^Error Saving Photo Data/)]));
  expect((await test.held('files')).map(({ id }) => id)).toContain(photo.id);
  await cloud.saveCustomerSiteEquipment(undefined, true, STAGING);
  await vi.waitFor(() => expect(told[1]).toMatch(/^Project Data Saved/));
});

it.each([
  ['who is named then', 'staging'],
  ['who is named while it is on its way from a system of the list', 'unit'],
  ['whose project is begun while it is on its way', 'job'],
])(
  'moves a photo in the cloud to the next customer, %s',
  async (_what, how) => {
    const { cloud, services, vars } = test;
    const project = vars.projects[STAGING];
    serve({ customer: { name: 'Ann' } });
    if (how === 'unit') {
      project.equipmentKey = how;
      vars.equipment[how] = { condenser_serial: 'A1' };
    }
    vars.initializeEquipmentPhotos(STAGING);
    // This is the live list of the records, not a copy. What is pushed later counts as taken by
    // the user, provided it is pushed before the customer changes.
    const { photos } = vars.equipmentOf(STAGING)!.photos!['equipment'];
    // Dated 999, before Bob's start at 2000, so it has to stay where Ann's sync puts it.
    photos.push(photoOf('condenser_model_serial', 999));
    // A system of the list also has photos of Ann's projects.
    if (how === 'unit') photos.push({ ...photoOf('condenser', 3001), file_name: 'AnnsProject123_condenser_3001.jpg' });
    project.tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
    await sync();
    await vi.waitFor(() => expect(vars.isSynced(STAGING)).toBe(true), 5000);
    const ofAnn = await placesOfPhotos();

    const turn = (): void => {
      if (how !== 'job') return void serve({ customer: { name: 'Bob' } }, 2000);
      Object.assign(vars.sites, { house: { customer: { name: 'Bob' } } });
      vars.equipment['boiler'] = {};
      vars.projects[how] = { siteKey: 'house', equipmentKey: 'boiler' };
      vars.activeProject = how;
      takeAlong(vars, how, { since: 2000, hasPlate: false });
    };
    const { send } = services.web;
    services.web.send = (request) => {
      if (how !== 'staging' && request.address.includes('/storage')) {
        // Put back first, so that Bob begins only once, however many uploads follow.
        services.web.send = send;
        turn();
      }
      return send(request);
    };
    const photo = photoOf('condenser_model_serial', 3000);
    photos.push(photo);
    await cloud.files.sendPhoto(STAGING, photo, 'data:image/jpeg;base64,AA==');
    // In this variant the photo has already arrived with Ann, so it has to be moved and not just
    // redirected.
    if (how === 'staging') turn();
    const next = how === 'job' ? how : STAGING;
    await cloud.saveCustomerSiteEquipment(undefined, false, next);
    await vi.waitFor(async () => {
      await cloud.whoAmI();
      expect([vars.isSynced(next), project.quick_tests_unsent]).toEqual([true, undefined]);
    }, 9000);
    // Ann's photos keep their places, and the one of 3000 appears once more at the end, now at the
    // system of the next customer.
    expect(await placesOfPhotos()).toEqual([...ofAnn, `equipment/${vars.equipmentOf(next)!.cloud_id}`]);
    // A colleague who takes over the system has no photo to delete.
    expect(JSON.stringify(await test.held('equipment'))).not.toContain('misfiled');
  },
  20_000,
);

it('leaves a photo with the previous customer if its file is lost before it has reached the next one', async () => {
  const { answer, cloud, getBase64, told, vars } = test;
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos.push(photoOf('condenser', 3000));
  vars.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
  await sync();
  await vi.waitFor(() => expect(vars.isSynced(STAGING)).toBe(true), 5000);
  const before = await placesOfPhotos();
  serve({ customer: { name: 'Bob' } }, 2000);
  // From now on the file can't be read, so the photo of 3000, which should go to Bob, can't be
  // sent again.
  getBase64.mockResolvedValue({ file_name: '', photo_section: '', aspect_ratio: 0, base64: '' });
  answer.next = 'Go Without';
  const save = () => cloud.saveCustomerSiteEquipment(undefined, true, STAGING);
  await save();
  await vi.waitFor(() => expect(told.at(-1)).toMatch(/^Project Data Saved/));
  // The copy at Ann's is the last one there is. Deleting it before the new one has arrived would
  // lose the photo.
  expect(await placesOfPhotos()).toEqual(before);
});

it('moves a photo to the next customer though it was taken twice, and the first file is gone', async () => {
  const { getBase64, vars } = test;
  const tag = 'condenser_model_serial';
  const [first, second] = [3000, 4000].map((time) => photoOf(tag, time));
  vars.initializeEquipmentPhotos(STAGING);
  vars.equipment[STAGING].photos!['equipment'].photos.push(first, second);
  vars.equipment[STAGING][`photo_${tag}`] = second.file_name;
  vars.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1000, testInfo: {} }];
  await sync();
  await vi.waitFor(() => expect(vars.isSynced(STAGING)).toBe(true), 5000);
  first.dismissed = true;
  // Taken before the replacement, which still needs it for the other files and would otherwise
  // call itself.
  const read = getBase64.getMockImplementation()!;
  getBase64.mockImplementation(async (...asked: Parameters<typeof read>) => {
    const photo = await read(...asked);
    return asked[0] === first.file_name ? { ...photo, base64: '' } : photo;
  });
  serve({ customer: { name: 'Bob' } }, 2000);
  await sync();
  await vi.waitFor(() => expect(vars.isSynced(STAGING)).toBe(true), 5000);
  // Only the second photo is left, at Bob's system. The dismissed one with the lost file neither
  // holds up the move nor stays behind.
  expect(await placesOfPhotos()).toEqual([`equipment/${vars.equipment[STAGING].cloud_id}`]);
});

it('sends no empty system for a test that is given away before the quick tests are in the cloud', async () => {
  const { cloud, vars } = test;
  const tests = [1000, 2000].map((time) => ({ test_id: `${time}`, timestamp_created: time, testInfo: {} }));
  vars.projects[STAGING].tests = tests;
  vars.sites['bakery'] = { customer: { name: 'Bob' } };
  const before = await test.held('equipment');
  giveTest(vars, tests[0], 'bakery');
  await cloud.whoAmI();
  await sync();
  expect(await namesInCloud('customers')).toEqual([]);
  // One more system than before, the one of the quick tests themselves. The test given to Bob has
  // no data of a system, so none is made for it.
  expect(await test.held('equipment')).toHaveLength(before.length + 1);
});

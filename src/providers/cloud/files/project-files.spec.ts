/*
 * Runs the sending of a project's photos and papers against a local cloud, and checks what arrives
 * there, which requests go out and what the phone's records and messages say afterwards. Files go
 * up either directly, through `sendPhoto` or `sendEvacuationReport`, or as part of a project's
 * sync, and both ways note their progress in the same records. Many tests make one request fail
 * first, then sync again and look for duplicates or missing files. A sync may resolve before its
 * files have arrived, so the tests wait for a number, a message or the synced state before they
 * compare.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Photo } from '../../global-vars/records';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../../local/cloud/phones.fixture';

/**
 * What the local cloud holds of a file. `owner` is a path such as "customers/5" or "equipment/9".
 * The list is cast to this shape, so the compiler doesn't notice when the two differ.
 */
interface HeldFile {
  id: number;
  kind: string;
  owner: string;
  uploaded: boolean;
  type: string;
  label: string;
}

const PICTURE = `data:image/jpeg;base64,${btoa('new')}`;

let test: CloudForTests;
/**
 * The same object that the system's record lists. The sending code writes the file's number into
 * it, so a test that replaces the photo must put the new object in both places.
 */
let photo: Photo;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // An upload pauses for 1000 ms between getting its form and sending the file.
  skipPauses();
  test = await cloudForTests();
  // With tag and section alike, this is a section's own photo: it goes to the customer and has no
  // label. Tests that want a machine's photo make the two differ.
  photo = { tag: 'attic', section: 'attic', file_name: 'job_attic_1.jpg', aspect_ratio: 1 };
  // Another project is the active one, so code that took the active project instead of the given
  // one would fail here.
  test.vars.activeProject = 'other';
  test.vars.projects = { job: { siteKey: 'house', equipmentKey: 'unit' }, other: {} };
  test.vars.sites = { house: {} };
  test.vars.equipment = {
    unit: { photos: { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [photo] } } },
  };
});
afterEach(async () => {
  await test.close();
  vi.restoreAllMocks();
});

/**
 * Leaves out the files of companies, and records that were made for a file whose upload was never
 * confirmed. A failed attempt can leave such a record behind.
 */
const uploaded = async () =>
  ((await test.held('files')) as unknown as HeldFile[]).filter(
    (file) => file.uploaded && !file.owner.startsWith('comp'),
  );

it("sends a photo to its own project's customer, whichever is active, and syncs the project first", async () => {
  await test.cloud.files.sendPhoto('job', photo, PICTURE);
  const [file] = await uploaded();
  expect(file).toMatchObject({ id: photo.id, type: 'image/jpeg', label: '' });
  expect(file.owner).toBe(`customers/${test.vars.sites['house'].customer?.cloud_id}`);
  // The picture was handed over, so there was no need to read the photo's file.
  expect(test.getBase64).not.toHaveBeenCalled();
});

it('sends the photo of a machine to its system, with its tag', async () => {
  Object.assign(photo, { tag: 'condenser_model_serial', section: 'equipment' });
  await test.cloud.files.sendPhoto('job', photo, PICTURE);
  expect(await uploaded()).toMatchObject([
    { id: photo.id, owner: `equipment/${test.vars.equipment['unit'].cloud_id}`, label: 'condenser_model_serial' },
  ]);
});

// Six cases: both kinds of failure at the form (0), at the storage (1) and at the confirmation
// (2).
it.each(['drop', 'lose'].flatMap((how) => [0, 1, 2].map((step) => [how, step] as const)))(
  'cut off (%s) at step %i, the photo stays unsent, and the next sync sends it once',
  async (how, step) => {
    // This sync gives the customer his number in the cloud, which the form's path below needs, and
    // sends the first photo.
    await test.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
    await vi.waitFor(() => expect(photo.id).toBeDefined());
    const first = photo.id ?? 0;
    // Another one, since the first may still be on its way into the store.
    const { photos } = test.vars.equipment['unit'].photos!['attic'];
    photos[0] = photo = { ...photo, id: undefined };
    // The local cloud numbers its records in order.
    const form = `/api/dt/customers/${test.vars.sites['house'].customer?.cloud_id}/images`;
    await test.next([form, '/storage', `/api/dt/images/${first + 1}/set_uploaded`][step], { [how]: true });
    await expect(test.cloud.files.sendPhoto('job', photo, PICTURE)).rejects.toThrow();
    expect(photo.id).toBeUndefined();
    await test.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
    await vi.waitFor(() => expect(photo.id).toBeDefined());
    // The second number depends on the step. At step 2 the photo already carries `stored_id`, so
    // the sync just confirms that record; at steps 0 and 1 it asks for a new form. Hence the
    // comparison with `photo.id` rather than with `first + 1`.
    expect((await uploaded()).map(({ id }) => id)).toEqual([first, photo.id]);
  },
);

it('does not bring back a photo that was deleted or retaken while it was on its way', async () => {
  const { cloud, vars } = test;
  const system = vars.equipment['unit'];
  const next: Photo = { ...photo, tag: 'condenser', file_name: 'next.jpg' };
  const { photos } = system.photos!['attic'];
  photos.push(next);
  const sending = [photo, next].map((one) => cloud.files.sendPhoto('job', one, PICTURE));
  // The photo has to leave the list after its sending has begun: the system that listed it at that
  // moment is the one that gets the note. The other photo stays listed and so isn't noted.
  photos.pop();
  await Promise.all(sending);
  expect(system.photos_deleted).toEqual([next.id]);
});

it('sends a photo once, also after a report has left a copy in its record', async () => {
  await test.cloud.files.sendPhoto('job', photo, PICTURE);
  // The sync that the photo needed ends when the photo is there.
  await vi.waitFor(() => expect(test.vars.isSynced('job')).toBe(true));
  await test.cloud.files.sendPhoto('job', photo, PICTURE);
  expect(await uploaded()).toHaveLength(1);
  photo.base64 = PICTURE;
  // A changed name gives the sync a reason to send the system's record again, now with the
  // picture's copy in it.
  test.vars.equipment['unit'].name = 'Upstairs';
  const before = (await test.sent()).length;
  await test.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  const sent = (await test.sent()).slice(before);
  // A path like "/api/dt/sites/7/equipment/9" starts with an empty piece when split, so index 5 is
  // "equipment". One entry means that no photo went along.
  expect(sent.map(({ path }) => path.split('/')[5])).toEqual(['equipment']);
  expect(JSON.stringify(sent)).toContain(photo.file_name);
  expect(JSON.stringify(sent)).not.toContain(PICTURE);
  // The copy is left out of the request, not removed from the phone's record.
  expect(photo.base64).toBe(PICTURE);
});

it('keeps the project unsynced until the storage takes the photo, and says so', async () => {
  const { cloud, told, vars } = test;
  await test.next('/storage', { reply: { status: 503, text: '' } });
  await cloud.saveCustomerSiteEquipment(undefined, true, 'job');
  await vi.waitFor(() => expect(told).toEqual([expect.stringContaining('Error Saving Photo Data')]));
  expect(vars.isSynced('job')).toBe(false);
  await cloud.saveCustomerSiteEquipment(undefined, true, 'job');
  await vi.waitFor(() => expect(told.at(-1)).toContain('Project Data Saved'));
  expect([vars.isSynced('job'), (await uploaded()).length]).toEqual([true, 1]);
});

it.each<[string, string, object, object]>([
  ['invoice', 'RAZ', { photo_invoice: 'a.jpg' }, {}],
  ['pre_condenser', 'REDozezu - Low Income', { photo_pre_condenser: 'a.jpg' }, {}],
  ['dryer', 'Sarnell', {}, { sarnell: { dryer_photo: 'a.jpg' } }],
])('brings the photo "%s" of "%s" before the project counts as synced', async (label, type, system, more) => {
  const { cloud, vars } = test;
  Object.assign(vars.projects['job'], { specialProjectType: type }, more);
  // A machine's photo stands in a section, too, and goes from there.
  Object.assign(vars.equipment['unit'], { photo_attic: photo.file_name }, system);
  vi.spyOn(vars.recordKeeper.records, 'hold');
  // One failure for each of the two files. Neither a 503 nor a log-in page ends the round, so the
  // second file is still tried after the first has failed.
  await test.next('/storage', { reply: { status: 503, text: '' } });
  await test.next('/storage', { reply: { text: '<!doctype html>Welcome', type: 'text/html' } });
  await cloud.saveCustomerSiteEquipment(undefined, true, 'job');
  await vi.waitFor(() => expect(test.told).toEqual([expect.stringContaining('Error Saving Photo Data')]));
  expect(vars.recordKeeper.records.hold).not.toHaveBeenCalled();
  await cloud.saveCustomerSiteEquipment(undefined, true, 'job');
  await vi.waitFor(() => expect(test.told.at(-1)).toContain('Project Data Saved'));
  // Two files, not three: `photo_attic` names the file that the section lists already, and a file
  // counts once.
  expect((await uploaded()).map((file) => file.label)).toEqual(['', label]);
  const { recordKeeper } = vars;
  expect(recordKeeper.records.isHeld('projects', 'job', 'cloud')).toBe(true);
});

it('names the photos whose files are gone, and lets the user go without them', async () => {
  const { cloud, told, vars } = test;
  // An empty `base64` is how a lost file shows. It marks the photo as unreadable, and just such
  // photos are offered for dismissal.
  test.getBase64.mockResolvedValue({ file_name: '', photo_section: '', aspect_ratio: 0, base64: '' });
  vars.equipment['unit'].photo_invoice = 'lost.jpg';
  const sync = async () => {
    // Emptied first, or the wait below would end at once with the messages of the sync before.
    told.length = 0;
    await cloud.saveCustomerSiteEquipment(undefined, true, 'job');
    await vi.waitFor(() => expect(told).not.toEqual([]));
  };
  await sync();
  // The first name is that of the section, the second is the caption of the tag "invoice".
  expect(told[0]).toContain('Attic, Invoice');
  // Gives a further message the chance to appear before the count.
  await new Promise(setImmediate);
  expect([told.length, vars.isSynced('job')]).toEqual([1, false]);
  test.answer.next = 'Go Without';
  await sync();
  await vi.waitFor(() => expect(told.at(-1)).toContain('Project Data Saved'));
  expect(vars.isSynced('job')).toBe(true);
  await sync();
  // The dismissal is kept with the photos, so this sync doesn't ask again.
  expect([told.length, vars.isSynced('job')]).toEqual([1, true]);
});

it('confirms a photo that has reached the storage, though its file is gone from the phone', async () => {
  const { cloud, getBase64, told, vars } = test;
  Object.assign(photo, { tag: 'condenser_model_serial', section: 'equipment' });
  await cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  await vi.waitFor(() => expect(vars.isSynced('job')).toBe(true));
  const next: Photo = { ...photo, id: undefined, file_name: 'next.jpg' };
  vars.equipment['unit'].photos!['attic'].photos.push(next);
  // The local cloud numbers its records in order.
  await test.next(`/api/dt/images/${photo.id! + 1}/set_uploaded`, { drop: true });
  await expect(cloud.files.sendPhoto('job', next, PICTURE)).rejects.toThrow();
  getBase64.mockResolvedValue({ file_name: '', photo_section: '', aspect_ratio: 0, base64: '' });
  await cloud.saveCustomerSiteEquipment(undefined, true, 'job');
  // A single message: the file wasn't read again, so it wasn't reported as lost either.
  await vi.waitFor(() => expect(told).toEqual([expect.stringContaining('Project Data Saved')]));
  expect((await uploaded()).map(({ id, type }) => [id, type])).toEqual([
    [photo.id, 'image/jpeg'],
    [next.id, 'image/jpeg'],
  ]);
  // Three confirmations: the first photo's, the one that was dropped and its repetition. The
  // repetition has no picture to take the type from, yet must send the same type and label.
  expect((await test.sent()).filter(({ path }) => path.endsWith('/set_uploaded'))).toMatchObject(
    Array(3).fill({ body: { s_mime_type: 'image/jpeg', s_label: 'condenser_model_serial' } }),
  );
});

it('leaves a photo whose upload hangs to the company that it was taken for', async () => {
  await test.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  await vi.waitFor(() => expect(test.vars.isSynced('job')).toBe(true));
  const next: Photo = { ...photo, id: undefined, file_name: 'next.jpg' };
  test.signInDuring('/storage', 'technician@example.com');
  await expect(test.cloud.files.sendPhoto('job', next, PICTURE)).rejects.toThrow();
  // The sign-in is checked again between the storage's answer and the confirmation, so nothing
  // goes out in the new user's name.
  expect(await test.sent('technician@example.com')).toEqual([]);
  await test.signIn('title24@example.com');
  await test.cloud.files.sendPhoto('job', next, PICTURE);
  expect((await uploaded()).map(({ id }) => id)).toEqual([photo.id, next.id]);
});

it("sends the vacuum gauge's report", async () => {
  const project = test.vars.projects['job'];
  // Plain Base64 without a data URL's prefix, which has to be recognised as a PDF.
  project.evacuation_pdf = btoa('%PDF');
  await test.cloud.files.sendEvacuationReport('job');
  // The report needs the customer's number, and the sync that fetches it may send the attic photo
  // too, so the list can hold more than the report.
  expect(await uploaded()).toContainEqual(
    expect.objectContaining({ id: project.zephlon_evacuation_s3_id, kind: 'zv_files', type: 'application/pdf' }),
  );
});

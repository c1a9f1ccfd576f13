/*
 * Runs the real PhotoManager, and the functions that list, send and recover photos, over fakes of
 * the camera, the file store and the picture tools. Each call of manager() gives fresh records and
 * a set of file names that stands for the phone's storage. Most tests take a photo and then
 * compare the names in the records with the names in that set. A replaced file goes only after the
 * records that name the new one have been stored, which is why tests wait for the set to change
 * instead of reading it at once.
 */
import { NEVER } from 'rxjs';
import { describe, expect, it, vi } from 'vitest';
import type { Camera } from '../../platform/camera/camera';
import type { FileStore } from '../../platform/file-store/file-store';
import type { PictureTools } from '../../platform/picture-tools/picture-tools';
import type { Dialogs } from '../dialogs/dialogs';
import { globalVarsForTests } from '../global-vars/for-tests';
import { equipmentPhotoSection } from '../global-vars/record-defaults';
import { takeLatePhoto } from './late-photo';
import { listPhoto } from './list-photo';
import { COMPANY_LOGO, PhotoManager } from './photo-manager';
import { reducedSize } from './reduced-size';
import { takeEquipmentPhoto } from './take-equipment-photo';

const OLD = 'job_dryer_1.jpg';
const SHOT = 'file:///cache/shot.jpg';

/**
 * One project, 'job', with one system, 'unit'. The type decides where a photo is noted; an address
 * of null makes the camera reject, as when the user cancels.
 */
function manager({ type = '', address = SHOT as string | null } = {}) {
  const { globals: vars } = globalVarsForTests();
  vi.spyOn(vars, 'storeProjectStructure').mockResolvedValue(true);
  vars.activeProject = 'job';
  vars.projects = { job: { equipmentKey: 'unit', specialProjectType: type } };
  vars.equipment = { unit: { photo_dryer: OLD, photo_condenser: 'job_condenser_1.jpg' } };
  // The condenser's photo and the logo are bystanders here: a test that replaces the dryer's photo
  // can see that they stay.
  const stored = new Set([OLD, 'job_condenser_1.jpg', 'company_logo']);
  const files: Pick<FileStore, 'copyIn' | 'remove' | 'read'> = {
    copyIn: vi.fn(async (_address: string, _place: string, name: string) => void stored.add(name)),
    // Rejects for an unknown name, so that deleting a file that is not there can be told from a
    // deletion that worked.
    remove: async (_place, name) => {
      if (!stored.delete(name)) throw new Error('No file');
    },
    // The content of a file is its own name. The fake reduce puts it in the data URL, so the
    // base64 of a result tells which file was read.
    read: async (_place, name) => {
      if (!stored.has(name)) throw new Error('No file');
      return new Blob([name]);
    },
  };
  const brief = vi.fn(async () => undefined);
  const take = vi.fn<Camera['take']>(async () => address ?? Promise.reject(new Error('Cancelled')));
  // The full size of 4000 x 3000 is where the aspect ratio of 4 / 3 in the first test comes from,
  // not the reduced picture.
  const reduce = vi.fn<PictureTools['reduce']>(async (file) => ({
    jpeg: `data:image/jpeg;base64,${await file.text()}`,
    full: { width: 4000, height: 3000 },
  }));
  // The camera's stream of late photos never fires; tests of late photos call takeLatePhoto
  // themselves. A question to the user is answered with "Library" at once.
  const photos = new PhotoManager({
    vars,
    camera: { take, late: NEVER },
    files: files as FileStore,
    pictures: { reduce } satisfies Pick<PictureTools, 'reduce'> as unknown as PictureTools,
    dialogs: { brief, ask: async () => 'Library' } as unknown as Dialogs,
    device: { onDevice: true, system: 'android' },
  });
  return { photos, vars, stored, files, brief, camera: { take }, reduce };
}

describe('a new photo', () => {
  it("takes the place of the system record's, whose file goes", async () => {
    const { photos, vars, stored } = manager();
    const photo = await photos.takePictureOf('dryer', 'job');
    const name = vars.equipment['unit']['photo_dryer'] as string;
    expect(name).toMatch(/^job_dryer_\d+\.jpg$/);
    expect(photo).toEqual({
      tag: 'dryer',
      aspect_ratio: 4 / 3,
      fileName: name,
      base64: `data:image/jpeg;base64,${name}`,
    });
    // A set keeps the order of insertion, so the new name stands last and the old one is gone from
    // the front.
    await vi.waitFor(() => expect([...stored]).toEqual(['job_condenser_1.jpg', 'company_logo', name]));
  });

  it('takes the place of an unsent one in its section too, which could never be sent without its file', async () => {
    const { photos, vars } = manager();
    // A photo without an id is one the cloud has not confirmed. toEqual treats an undefined id
    // like an absent one.
    const of = (file_name: string, id?: number) => ({
      tag: 'dryer',
      section: 'equipment',
      file_name,
      id,
      aspect_ratio: 1,
    });
    // The storage has its file, but the cloud hasn't confirmed it yet.
    const onItsWay = { ...of(OLD), stored_id: 8 };
    // Four cases in one list: the unsent entry of the old file is dropped, another file's stays,
    // the one with id 7 stays but is marked as dismissed, and the one with a stored_id stays as it
    // is.
    const photosBefore = [of(OLD), of('other.jpg'), of(OLD, 7), onItsWay];
    const section = { name: '', hasNotes: false, notes: null, photos: photosBefore };
    vars.equipment['unit'].photos = { equipment: section };
    await photos.takePictureOf('dryer', 'job');
    // It won't be missed if it is to be sent once more.
    expect(section.photos).toEqual([of('other.jpg'), { ...of(OLD, 7), dismissed: true }, onItsWay]);
  });

  it.each([
    ["leaves the previous customer's, for the next one may not be named yet", 'staging', 20, false, true],
    ['replaces one from some minutes ago', 'staging', 10, false, false],
    ["leaves that of the house's other unit, when an earlier test is corrected", 'staging_visit', 20, false, true],
    ["leaves one that was taken on a test's own page", 'staging', 10, true, true],
  ])('in the quick tests %s', async (_, key, minutes, isOfTest, isLeft) => {
    const { photos, vars, stored } = manager();
    // The time in the name is the only trace of the photo's age in this test. 20 minutes are
    // 1,200,000 ms before now, and the rows with 10 and 20 minutes lie on either side of the
    // limit.
    const file = `staging_dryer_${Date.now() - minutes * 60_000}.jpg`;
    stored.add(file);
    // A file listed as photographed in a test belongs to that test, and so outlives a replacement
    // that would otherwise delete it after 10 minutes.
    vars.projects['staging'] = {
      equipmentKey: 'staging',
      tests: [{ testInfo: isOfTest ? { photographed: [file] } : {} }],
    };
    const photo = { tag: 'dryer', section: 'equipment', file_name: file, aspect_ratio: 1 };
    const section = { ...equipmentPhotoSection(), photos: [photo] };
    vars.equipment[key] = { photo_dryer: file, photos: { equipment: section } };
    await photos.takePictureOf('dryer', key);
    await vi.waitFor(() => expect(stored.has(file)).toBe(isLeft));
  });

  it.each([
    ['a paper', 'invoice'],
    ['how a system was found', 'pre_filter'],
  ])("of %s belongs to its visit, also where two visits share a system's record", async (_, tag) => {
    const { photos, vars, stored } = manager();
    // Both projects point to 'unit', so a name in the system's record alone does not tell whose
    // visit the photo is of.
    vars.projects['next'] = { equipmentKey: 'unit' };
    // Only the system names it.
    const first = `job_${tag}_1.jpg`;
    vars.equipment['unit'][`photo_${tag}`] = first;
    stored.add(first);
    const papers = () => ['job', 'next'].map((key) => photos.fileOf(tag, key));
    // The file name starts with job_, so it answers for 'job' and not for 'next', though both read
    // the same system's record.
    expect(papers()).toEqual([first, undefined]);
    // The second take replaces the first one of the same visit, whose file must go, while the file
    // of 'job' must survive both.
    for (let take = 0; take < 2; take++) await photos.takePictureOf(tag, 'next');
    expect(papers()).toEqual([first, expect.stringContaining(`next_${tag}_`)]);
    await vi.waitFor(() => expect([...stored].filter((file) => file.includes(tag))).toEqual(papers()));
    await photos.takePictureOf(tag, 'job');
    expect(new Set(papers()).size).toBe(2);
    // After the retake the file of 'job' was added last. Sorting puts job_ before next_ again, the
    // order in which papers() gives them.
    await vi.waitFor(() => expect([...stored].filter((file) => file.includes(tag)).sort()).toEqual(papers()));
  });

  it('leaves the file that another system names as well', async () => {
    const { photos, vars, stored } = manager();
    vars.equipment['second'] = { photo_dryer: OLD };
    const stores = vi.mocked(vars.storeProjectStructure);
    await photos.takePictureOf('dryer', 'job');
    // Waits for the storing to settle before looking, because the old file could go only after it.
    await stores.mock.results[0].value;
    expect(stored).toContain(OLD);
  });

  it('leaves the old file while the device does not take the records that name the new one', async () => {
    const { photos, vars, stored } = manager();
    // False is how storing reports that the device did not take the records. Deleting the old file
    // then would leave the stored records naming a file that is gone.
    const refused = vi.mocked(vars.storeProjectStructure).mockResolvedValue(false);
    await photos.takePictureOf('dryer', 'job');
    await refused.mock.results[0].value;
    expect(stored).toContain(OLD);
  });

  it("leaves the system record's photo alone in the partner firm's project", async () => {
    const { photos, vars, stored } = manager({ type: 'Sarnell' });
    await photos.takePictureOf('dryer', 'job');
    await vars.storeProjectStructure();
    // Here the photo is noted in the project, under dryer_photo instead of photo_dryer, and the
    // system's record goes on naming the old file.
    expect(vars.projects['job']['sarnell']).toEqual({ dryer_photo: expect.stringMatching(/^job_dryer_/) });
    expect(vars.equipment['unit']['photo_dryer']).toBe(OLD);
    expect(stored).toContain(OLD);
  });

  it("goes with its own system while the partner firm's project is active", async () => {
    const { photos, vars } = manager({ type: 'Sarnell' });
    vars.projects['other'] = { equipmentKey: 'roof' };
    vars.equipment['roof'] = {};
    // The type of the project that is passed decides, not that of the active one: 'other' has no
    // special type, so its photo goes to 'roof'.
    await photos.takePictureOf('condenser', 'other');
    expect(photos.fileOf('condenser', 'other')).toMatch(/^other_condenser_/);
    expect(vars.equipment['roof']).toHaveProperty('photo_condenser');
    expect(vars.projects['job']).not.toHaveProperty('sarnell');
  });

  it("is noted in its own system while a contractor's project is active", async () => {
    const { photos, vars } = manager({ type: 'Brandvik - Upflow Split' });
    vars.projects['other'] = { equipmentKey: 'roof' };
    vars.equipment['roof'] = {};
    await photos.takePictureOf('meter', 'other');
    expect(photos.fileOf('meter', 'other')).toMatch(/^other_meter_/);
  });

  it.each(['', 'Sarnell', 'Brandvik - Upflow Split'])('becomes the company logo in any project: %s', async (type) => {
    const { photos, vars, stored } = manager({ type });
    vars.photo_company_logo = 'company_logo';
    // The logo belongs to no project, so it must also work with none active. Its file name starts
    // with logo_ in place of a project key.
    if (!type) vars.activeProject = undefined;
    const logo = await photos.displayPhotoOptions('company_logo');
    expect(vars.photo_company_logo).toMatch(/^logo_company_logo_\d+\.jpg$/);
    expect(logo).toMatchObject({ fileName: vars.photo_company_logo });
    await vi.waitFor(() => expect(stored).not.toContain('company_logo'));
  });

  it("is only stored for a section, and for the contractor firm's projects but nameplates", async () => {
    const { photos, vars, files } = manager({ type: 'Brandvik' });
    const isBrandvik = vi.spyOn(vars, 'projectIsBrandvik').mockReturnValue(true);
    await photos.takePictureOf('condenser', 'job');
    // The last argument asks for storing without a note in the system's record. A nameplate in a
    // contractor's project is noted all the same, unlike the condenser before and after it.
    await photos.takePictureOf('condenser_model_serial', 'job', false, true);
    expect(vars.equipment['unit']).toMatchObject({
      photo_condenser: 'job_condenser_1.jpg',
      photo_condenser_model_serial: expect.any(String),
    });
    isBrandvik.mockReturnValue(false);
    await photos.takePictureOf('condenser', 'job', false, true);
    expect(vars.equipment['unit']['photo_condenser']).toBe('job_condenser_1.jpg');
    expect(files.copyIn).toHaveBeenCalledTimes(3);
  });

  it('changes no record when it was not taken, or cannot be stored or read', async () => {
    const cancelled = manager({ address: null });
    expect(await cancelled.photos.takePictureOf('dryer', 'job')).toBe(false);
    const full = manager();
    vi.mocked(full.files.copyIn).mockRejectedValue(new Error('Full'));
    expect(await full.photos.takePictureOf('dryer', 'job')).toBe(false);
    const unreadable = manager();
    unreadable.reduce.mockRejectedValue(new Error('HEIC'));
    expect(await unreadable.photos.takePictureOf('dryer', 'job')).toBe(false);
    // The unreadable photo had been copied in before reading it failed. The files match those of a
    // fresh manager, so the copy was removed again.
    expect([...unreadable.stored]).toEqual([...manager().stored]);
    for (const { vars, brief } of [cancelled, full, unreadable]) {
      expect(vars.equipment['unit']['photo_dryer']).toBe(OLD);
      expect(brief).toHaveBeenCalledOnce();
    }
  });

  it.each<[string, (needs: Parameters<typeof takeLatePhoto>[0]) => Promise<unknown>]>([
    ['under its tag', ({ photos }) => photos.takePictureOf('dryer', 'job')],
    ["with the system's", (needs) => takeEquipmentPhoto(needs, 'condenser_model_serial', 'job')],
    [
      'in a section',
      async (needs) => {
        const taken = await needs.photos.displayPhotoOptions('attic', 'job', true);
        if (taken) await listPhoto(needs, 'attic', 'job', taken);
      },
    ],
    [
      'as the logo',
      async ({ photos, replaceLogo }) => {
        const taken = await photos.displayPhotoOptions(COMPANY_LOGO);
        if (taken) await replaceLogo(taken);
      },
    ],
  ])('stands %s, also when the app was ended while it was taken', async (_, take) => {
    // Plays one way of taking a photo to its end, either straight through or as if the app had
    // been ended with the camera open, and gives all that came of it for comparison.
    const end = async (isLate: boolean) => {
      const { photos, vars, camera } = manager();
      vars.projects['other'] = { equipmentKey: 'roof' };
      vars.equipment['roof'] = {};
      const readSections = async () => {
        vars.equipment['unit'].photos = { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [] } };
      };
      // In the late case the sections appear only when takeLatePhoto waits for the records to be
      // complete. If it did not wait, listPhoto would find no attic and list the photo under
      // 'equipment'.
      if (isLate) vi.spyOn(vars.recordKeeper.records, 'complete', 'get').mockImplementation(readSections);
      else await readSections();
      let stored = '';
      // Keeps the records as they were at the last storing. The comparison further down fails if
      // anything in the systems is changed after it. A non-empty text makes the result true, so
      // storing counts as done.
      vi.mocked(vars.storeProjectStructure).mockImplementation(async () => !!(stored = JSON.stringify(vars.equipment)));
      const [sendPhoto, replaceLogo] = [vi.fn(async () => undefined), vi.fn(async () => undefined)];
      const needs = { vars, photos, upload: { sendPhoto }, replaceLogo };
      // The camera never answers, so the first attempt stays open for good and is not awaited.
      // Only the purpose that it gave the camera is carried on.
      if (isLate) camera.take.mockReturnValue(new Promise(() => undefined));
      const taking = take(needs);
      await vi.waitFor(() => expect(camera.take).toHaveBeenCalled());
      // Another project is active by the time the photo comes; it must still go to 'job', which
      // the purpose names.
      if (isLate) vars.activeProject = 'other';
      // structuredClone throws on functions, so the purpose has to be plain data that could
      // outlast the app.
      await (isLate ? takeLatePhoto(needs, SHOT, structuredClone(camera.take.mock.calls[0][1]!)) : taking);
      expect(stored).toBe(JSON.stringify(vars.equipment));
      const all = [vars.equipment, vars.photo_company_logo, sendPhoto.mock.calls, replaceLogo.mock.calls];
      // The two runs take their photos at different times, so 13-digit times are cut from the
      // names: job_dryer_1700000000000.jpg becomes job_dryer.jpg. The old job_dryer_1.jpg keeps
      // its single digit and stays distinct.
      return JSON.parse(JSON.stringify(all).replace(/_\d{13}/g, '')) as unknown;
    };
    expect(await end(true)).toEqual(await end(false));
  });

  it("is listed with the system's where its section has gone", async () => {
    const { photos, vars } = manager();
    const taken = { tag: 'attic', fileName: 'attic.jpg', aspect_ratio: 1, base64: '' };
    await listPhoto({ vars, photos, upload: { sendPhoto: async () => undefined } }, 'attic', 'job', taken);
    expect(vars.equipment['unit'].photos?.['equipment'].photos).toMatchObject([{ file_name: 'attic.jpg' }]);
  });

  it("loses the query that Android's library adds to its address", async () => {
    // The query is no part of the path on the phone, so the file store must get the address
    // without it.
    const { photos, files } = manager({ address: 'file:///cache/shot.jpg?1588' });
    await photos.takePictureOf('dryer', 'job', true);
    expect(files.copyIn).toHaveBeenCalledWith('file:///cache/shot.jpg', 'data', expect.any(String));
  });
});

it("makes file names of a user's own words, and never the same one twice", () => {
  const { photos } = manager();
  // Slash, space and # each become an underscore, so "Unit #2" gets two in a row, while the dots
  // of "../x" stay. The repeated tag, asked for in the same moment, must still give two names.
  const names = ['A/C Unit', 'Unit #2', 'Unit #2', '../x'].map((tag) => photos.createFileName(tag, 'job'));
  expect(names.map((name) => name.replace(/\d+\.jpg$/, ''))).toEqual([
    'job_A_C_Unit_',
    'job_Unit__2_',
    'job_Unit__2_',
    'job_.._x_',
  ]);
  expect(new Set(names).size).toBe(4);
});

it('answers for a photo that is not there', async () => {
  const { photos } = manager();
  expect(await photos.reduceSizeAndGetBase64('invoice', 'job')).toBeUndefined();
  // A missing file is answered with empty base64 and a ratio of 0 instead of a rejection, so a
  // caller can tell it from a real photo.
  expect(await photos.getBase64('gone.jpg', 'attic')).toEqual({
    file_name: 'gone.jpg',
    photo_section: 'attic',
    aspect_ratio: 0,
    base64: '',
  });
  const heard = vi.fn();
  photos.brandvik_photo_observable.subscribe(heard);
  // Listeners hear of a section only when a file has really gone; a failed deletion gives false
  // and stays silent.
  expect(await photos.delete('attic', 'gone.jpg')).toBe(false);
  expect(heard).not.toHaveBeenCalled();
  expect(await photos.delete('attic', OLD)).toBe(true);
  expect(heard).toHaveBeenCalledWith('attic');
});

// The picture is scaled to fit 1400 x 1000, by the smaller of the two factors. 4000 x 1000 gives
// 0.35 and 1, so it becomes 1400 x 350. A small one is enlarged: 500 x 400 gives 2.8 and 2.5, so
// it becomes 1250 x 1000.
it.each([
  [4000, 3000, 1333.33, 1000],
  [4000, 1000, 1400, 350],
  [3000, 4000, 750, 1000],
  [500, 400, 1250, 1000],
])('reduces %i x %i', (width, height, toWidth, toHeight) => {
  const size = reducedSize({ width, height });
  expect(size.width).toBeCloseTo(toWidth, 2);
  expect(size.height).toBeCloseTo(toHeight, 2);
  // The second argument doubles both sides, so the proportions stay: 1400 x 350 becomes 2800 x
  // 700.
  expect(reducedSize({ width, height }, true)).toEqual({ width: size.width * 2, height: size.height * 2 });
});

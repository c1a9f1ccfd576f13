/*
 * Checks how photos from the cloud are merged into a system's record, with a fake cloud whose
 * fetch gives back the file name it was handed. The names that end up in the record therefore show
 * which name was asked for. The first test loads twice into one record, so its last expectation
 * builds on what the first load stored; the second looks at naming alone.
 */
import { expect, it } from 'vitest';
import type { CloudImage } from '../../../providers/cloud/look-ups';
import type { Photo } from '../../../providers/global-vars/records';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { loadCloudPhotos } from './cloud-photos';

const photo = (tag: string, file_name: string, id?: number): Photo => ({
  tag,
  section: 'x',
  aspect_ratio: 1,
  file_name,
  id,
});

it('adds the photos of other phones, and keeps all that is here', async () => {
  const { vars } = startForTests();
  vars.projects['job'] = { siteKey: 'job', equipmentKey: 'job' };
  vars.sites['job'] = { cloud_id: 1 };
  const roof = { name: 'Roof', hasNotes: true, notes: 'wet', photos: [photo('roof', 'roof.jpg', 5)] };
  // The first has no id, which counts as newer than 7, so photo_condenser stays. The second has 2,
  // below 8, so photo_evaporator moves on to the new file.
  const own = [photo('condenser', 'taken.jpg'), photo('evaporator', 'older.jpg', 2)];
  vars.equipment['job'] = {
    cloud_id: 2,
    photos_deleted: [6],
    photos: { roof, equipment: { name: 'Equipment Photos', hasNotes: false, notes: null, photos: own } },
  };
  Object.assign(vars.equipment['job'], { photo_condenser: 'taken.jpg', photo_evaporator: 'older.jpg' });

  const image = (id: number, s_label: string): CloudImage => ({ id, s_label, s_expiring_signed_uri: `at ${id}` });
  // 5 is in the roof section, 6 is in photos_deleted and 10 has no label, so these three must not
  // be fetched.
  const images = [
    image(5, 'roof'),
    image(6, 'condenser'),
    image(7, 'condenser'),
    image(8, 'evaporator'),
    image(9, 'meter'),
    image(10, ''),
  ];
  const fetched: string[] = [];
  const services = {
    vars,
    photos: { createFileName: (tag: string) => `${tag}.jpg` },
    cloud: {
      equipmentShow: async () => ({ data: { id: 2, images: [...images, image(11, 'lost')] } }),
      fetchPhoto: async (address: string, tag: string, file: string) => {
        fetched.push(tag);
        // The answer comes after the project has been left.
        vars.activeProject = 'staging';
        if (tag === 'lost') throw new Error('No network');
        return file;
      },
    },
  };
  const { records } = vars.recordKeeper;
  // The hold must outlive the load, which is why the photos are stored through changeQuietly.
  records.hold('equipment', 'job', 'cloud', records.versionOf(vars, 'equipment', 'job'));
  await loadCloudPhotos(services, 'job');
  // That is no change of this phone's.
  expect(records.isHeld('equipment', 'job', 'cloud')).toBe(true);
  expect(fetched).toEqual(['condenser', 'evaporator', 'meter', 'lost']);
  const { photos } = vars.equipment['job'];
  expect(photos!['roof']).toEqual(roof);
  expect(photos!['equipment'].photos.map(({ id, tag }) => id ?? tag)).toEqual(['condenser', 2, 7, 8, 9]);
  // The newest of each kind is the one that the forms show.
  expect(vars.equipment['job']).toMatchObject({
    photo_condenser: 'taken.jpg',
    photo_evaporator: 'evaporator.jpg',
    photo_meter: 'meter.jpg',
  });

  await loadCloudPhotos(services, 'job');
  // 7, 8 and 9 are now known by their ids; 11 failed and left nothing behind, so it is tried
  // again.
  expect(fetched.slice(4)).toEqual(['lost']);
});

it("names a photo after its system, since this phone's visit has not taken it", async () => {
  const { vars } = startForTests();
  // Project, site and equipment have different keys, so a name built from the wrong one would
  // show.
  vars.projects['job'] = { siteKey: 'house', equipmentKey: 'unit' };
  vars.sites['house'] = { cloud_id: 1 };
  vars.equipment['unit'] = { cloud_id: 2 };
  const image: CloudImage = { id: 7, s_label: 'condenser', s_expiring_signed_uri: 'at 7' };
  const services = {
    vars,
    photos: { createFileName: (tag: string, owner?: string) => `${owner}_${tag}.jpg` },
    cloud: {
      equipmentShow: async () => ({ data: { id: 2, images: [image] } }),
      fetchPhoto: async (_address: string, _tag: string, name: string) => name,
    },
  };
  await loadCloudPhotos(services, 'job');
  expect(vars.equipment['unit']).toMatchObject({ photo_condenser: 'unit_condenser.jpg' });
});

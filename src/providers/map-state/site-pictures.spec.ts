/*
 * Checks when SitePictures takes a new map picture of a project, keeps the old one or throws it
 * away. The helper builds it over fakes that share one project record, so a test reads the outcome
 * from the record it passed in, and from the copy that was made at the last storing.
 */
import { expect, it } from 'vitest';
import type { GlobalVars } from '../global-vars/global-vars';
import type { ProjectRecord } from '../global-vars/records';
import { SitePictures } from './site-pictures';

const PLACE = { latitude: 41.75, longitude: -88.15 };

/** The project as it was stored last. */
let stored: ProjectRecord;

function pictures(job: ProjectRecord, { online = true, place = PLACE as Partial<typeof PLACE> } = {}) {
  const vars = {
    projects: { job, staging: job },
    // A copy, not the record itself: the comparison with the job then proves that the picture and
    // its coordinates were set before storing.
    storeProjectStructure: async () => void (stored = { ...job }),
  } as unknown as GlobalVars;
  const map = {
    placeOf: () => place,
    getStaticImage: async () => {
      // The class copies these two to the lastMapImg fields with the new picture. Without them the
      // picture would not count as current afterwards.
      Object.assign(job, { mapImgLatitude: PLACE.latitude, mapImgLongitude: PLACE.longitude });
      return 'https://maps.example/picture';
    },
  };
  const toJpeg = async () => {
    if (!online) throw new Error('No network');
    return 'data:new';
  };
  return new SitePictures({ vars, map, pictures: { toJpeg } });
}

it('takes a picture once for each place', async () => {
  const job: ProjectRecord = { mapImg: 'data:old', lastMapImgLatitude: 1, lastMapImgLongitude: 2 };
  const kept = pictures(job);
  expect(kept.isCurrent('job')).toBe(false);
  await kept.take('job');
  expect([job.mapImg, kept.isCurrent('job')]).toEqual(['data:new', true]);
  expect(stored).toEqual(job);
});

it('keeps the picture of the earlier place when no new one comes, but never a blank one', async () => {
  const old: ProjectRecord = { mapImg: 'data:old' };
  await pictures(old, { online: false }).take('job');
  expect(old.mapImg).toBe('data:old');

  // 1046 characters and then 40 times A, of which 36 are enough to count as blank. The coordinates
  // match the place, so blankness alone makes it not current.
  const blank: ProjectRecord = {
    mapImg: `${'x'.repeat(1046)}${'A'.repeat(40)}`,
    lastMapImgLatitude: PLACE.latitude,
    lastMapImgLongitude: PLACE.longitude,
  };
  const kept = pictures(blank, { online: false });
  expect(kept.isCurrent('job')).toBe(false);
  await kept.take('job');
  expect(blank.mapImg).toBe('');
});

it('pictures quick tests anew, wherever the phone is now', async () => {
  const before: ProjectRecord = { mapImg: 'data:house of yesterday' };
  expect(pictures(before).isCurrent('staging')).toBe(false);
  // No place now and none noted with the picture count as the same place, so an ordinary project
  // keeps its picture. The quick tests below lose theirs in the same situation.
  expect(pictures(before, { place: {} }).isCurrent('job')).toBe(true);
  const kept = pictures(before, { place: {}, online: false });
  expect(kept.isCurrent('staging')).toBe(false);
  await kept.take('staging');
  expect(before.mapImg).toBe('');

  // In the evening the phone is at home.
  const morning = Date.now() - 8 * 3_600_000;
  expect([kept.knowsPlace('job', Date.now()), kept.knowsPlace('job', morning)]).toEqual([true, false]);
  expect(pictures(before).knowsPlace('job', morning)).toBe(true);
});

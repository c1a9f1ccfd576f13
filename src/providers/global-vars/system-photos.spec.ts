/*
 * Checks which photos a report shows once newer ones replace them, and that this still holds after
 * some are taken out into another customer's record. The fake photos carry their time in the file
 * name, which is where takenAt reads it.
 */
import { expect, it } from 'vitest';
import { equipmentPhotoSection } from './record-defaults';
import type { EquipmentRecord, Photo } from './records';
import { isRetaken, listedIn, takenAt, takePhotos } from './system-photos';

const PLATE = 'condenser_model_serial';
const photo = (time: number, tag = PLATE): Photo => ({
  tag,
  section: 'equipment',
  file_name: `staging_${tag}_${time}.jpg`,
  aspect_ratio: 1,
});

it("shows each customer's newest photo of a machine, and all of a section's own", () => {
  // A tag equal to the section marks a photo as the section's own, so photo 4 outdates only 1 and
  // 2 of the nameplate.
  const photos = [photo(1), photo(2), photo(2, 'equipment'), photo(3, 'equipment'), photo(4)];
  const last: EquipmentRecord = {
    [`photo_${PLATE}`]: photo(4).file_name,
    photos: { equipment: { ...equipmentPhotoSection(), photos } },
  };
  const shown = (system: EquipmentRecord): number[] =>
    listedIn(system)
      .filter((one) => !isRetaken(system, one))
      .map(({ file_name }) => takenAt(file_name));
  expect(shown(last)).toEqual([2, 3, 4]);
  // It may be that of the first of two units.
  const tested = [1, 4].map((time) => ({ [`photo_${PLATE}`]: photo(time).file_name }));
  // The tested records share neither a serial number nor this photo, so nothing counts as retaken.
  expect(photos.filter((one) => isRetaken(last, one, tested))).toEqual([]);

  // The next one has been named meanwhile.
  const next = takePhotos(last, ({ file_name }) => takenAt(file_name) > 3);
  // takePhotos also changes `last`: without photo 4, its field falls back to photo 2, which still
  // outdates photo 1.
  expect([last, next].map(shown)).toEqual([[2, 2, 3], [4]]);
  expect(last[`photo_${PLATE}`]).toBe(photo(2).file_name);
});

it.each([
  [PLATE, 'the last visit under its name', 1, [1, 2]],
  [PLATE, 'the new one under its name', 2, [2]],
  ['pre_condenser', 'each visit has its own', 2, [1, 2]],
])('shows a %s that was photographed a year ago and today: %s', (tag, _what, named, shown) => {
  const photos = [photo(1, tag), photo(2, tag)];
  const system: EquipmentRecord = { photos: { equipment: { ...equipmentPhotoSection(), photos } } };
  // With `named` 1, the field's photo is not newer than either, so both stay.
  Object.assign(system, { [`photo_${tag}`]: photo(named, tag).file_name });
  const left = photos.filter((one) => !isRetaken(system, one));
  expect(left.map(({ file_name }) => takenAt(file_name))).toEqual(shown);
});

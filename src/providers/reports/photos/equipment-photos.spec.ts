/*
 * Checks that filling sections with pictures works on copies: the result has them, the records do
 * not.
 */
import { expect, it } from 'vitest';
import { getImageBase64s } from './equipment-photos';

it('gives a report its pictures, and leaves the stored records without', async () => {
  const photo = { tag: 'a', section: 'attic', file_name: 'a.jpg', aspect_ratio: 1 };
  const sections = { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [photo] } };
  const before = JSON.stringify(sections);
  // Answers with a ratio of 2 where the record says 1, so the test also shows that the ratio of
  // the picture read replaces the stored one.
  const getBase64 = async (file_name: string) => ({ file_name, photo_section: '', aspect_ratio: 2, base64: 'picture' });
  const filled = await getImageBase64s({ getBase64 }, sections);
  expect(filled['attic'].photos).toEqual([{ ...photo, aspect_ratio: 2, base64: 'picture' }]);
  expect(JSON.stringify(sections)).toBe(before);
});

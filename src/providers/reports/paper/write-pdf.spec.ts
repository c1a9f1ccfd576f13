/*
 * Writes whole pages with a real PDF writer and searches the finished bytes for what must or must
 * not be there. The first test covers a text that the typeface can print and one that it cannot,
 * the second covers photos without usable content.
 */
import { expect, it, vi } from 'vitest';
import { letter, picture, text } from './drawing';
import { writerForTests } from './writer.fixture';

const latin1 = async (pdf: Blob): Promise<string> => Buffer.from(await pdf.arrayBuffer()).toString('latin1');

it('keeps texts that can be selected in every script', async () => {
  const writer = await writerForTests();
  const pdf = await latin1(
    await writer.write([letter([text(1, 1, 'Nguyễn', { size: 10 }), text(1, 2, 'Фильтр', { size: 10 })])]),
  );
  // "ễ" is in the typeface, whose table of glyphs names it; "Ф" is drawn, and the picture says what it shows.
  expect(pdf).toContain('1ec5');
  // FEFF opens a text in UTF-16, and four hex digits follow for each of the six letters: "Ф" is
  // 0424.
  expect(pdf).toContain('ActualText <FEFF04240438043b044c04420440>');
});

it('leaves out a photo that cannot be read', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const writer = await writerForTests();
  // Neither address yields bytes that begin with ff d8, the start of a JPEG, so the writer must
  // drop both and still print the text after them.
  const marks = ['data:,', 'data:image/jpeg;base64,%%%'].map((photo) => picture(photo, 1, 1, 1, 1));
  const pdf = await latin1(await writer.write([letter([...marks, text(1, 1, 'still here', { size: 10 })])]));
  expect(pdf).toContain('%%EOF');
  expect(pdf).not.toContain('/Subtype /Image');
});

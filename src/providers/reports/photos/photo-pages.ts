import {
  box,
  fitImage,
  letter,
  lineHeight,
  lines,
  picture,
  text,
  type Mark,
  type Page,
  type PictureMark,
  type TextType,
} from '../paper/drawing';
import { cutNotes, type FurtherNotes } from '../paper/notes';
import type { Typeface } from '../paper/typeface';
import type { SectionOfFiles } from './equipment-photos';

/** Heights on a half page: what a section begins with, its photos, its notes, and the line below it. */
const AT = { name: 0.45, photos: 0.6, images: 0.7, notes: 4.85, notesText: 5, line: 5.5 };
const LEFT = 0.25;
const RIGHT_PHOTO = 4.25;
const WIDTH = 8;
/** To the lower half within a section, which has no headings there, and after a section. */
const LOWER_ROW = 5;
const LOWER_SECTION = 5.5;
const NAME: TextType = { size: 9 };
const SMALL: TextType = { size: 8 };
const PHOTO = { width: 3.75, height: 4 };
/** Below photos of full height there is room for so many lines of notes. Further ones make the photos lower, up to the most. */
const LINES = 3;
const MOST_LINES = 12;

/**
 * The photos of a system, two halves to a page: a half holds up to two photos of a section side by side and, below the
 * last ones, its notes. Sections without photos are left out.
 */
export function photoPages(
  face: Typeface,
  sections: readonly SectionOfFiles[],
): { pages: Page[]; further: FurtherNotes[] } {
  const pages: Page[] = [];
  const further: FurtherNotes[] = [];
  let halves = 0;
  let down = 0;
  const put = (...marks: Mark[]): void => void pages.at(-1)?.marks.push(...marks);
  /** The next half page, which may be the upper one of a new page. */
  const nextHalf = (lower: number): void => {
    halves++;
    if (halves % 2) down = lower;
    else {
      pages.push(letter());
      down = 0;
    }
  };
  const title = (name: string, photos: string): void =>
    put(text(LEFT, AT.name + down, name, NAME), text(LEFT, AT.photos + down, photos, SMALL));

  const shown = sections.filter(({ photos }) => photos.length > 0);
  if (shown.length) pages.push(letter());
  shown.forEach(({ name, photos, hasNotes, notes }, at) => {
    const isLast = at === shown.length - 1;
    title(name, 'Photos');
    let row: PictureMark[] = [];
    photos.forEach(({ file, base64 = '', aspect_ratio: ratio }, photo) => {
      if (!file && !base64) return;
      const { width, height } = fitImage(ratio, PHOTO.width, PHOTO.height);
      row.push({ ...picture(base64, LEFT + row.length * RIGHT_PHOTO, AT.images + down, width, height), file });
      put(row.at(-1)!);
      if (row.length < 2 || photo === photos.length - 1) return;
      row = [];
      nextHalf(LOWER_ROW);
      if (!down) title(`${name} (continued)`, 'Photos (continued)');
    });
    if (hasNotes && notes?.trim()) {
      const hint = 'Continued after the photos.';
      const cut = cutNotes(face, notes, { width: WIDTH, room: MOST_LINES, hint });
      const up = Math.max(0, cut.shown.length - LINES) * lineHeight(SMALL.size);
      for (const mark of row) Object.assign(mark, fitImage(mark.width / mark.height, PHOTO.width, PHOTO.height - up));
      const top = down - up;
      put(text(LEFT, AT.notes + top, 'Notes', SMALL), ...lines(LEFT, AT.notesText + top, cut.shown, SMALL));
      if (cut.rest !== null) further.push({ heading: `${name}: notes (continued)`, text: cut.rest });
    }
    if (isLast) return;
    if (!down) put(box(LEFT, AT.line - 0.0125, WIDTH, 0.025, '#c2c5cc'));
    nextHalf(LOWER_SECTION);
  });
  return { pages, further };
}

/*
 * Lays out sections of made-up photos and compares the marks on each page, in order and with their
 * places in inches. A simple typeface makes the widths predictable. The table covers how halves
 * and pages follow one another, the tests after it how notes take room from photos and go on after
 * them.
 */
import { expect, it } from 'vitest';
import type { PhotoSection } from '../../global-vars/records';
import type { Page } from '../paper/drawing';
import { photoPages } from './photo-pages';

/** Every letter is half as wide as the type is high. */
const face = { widthOf: (text: string) => text.length / 2 };

/**
 * `unreadable` is the index of a photo that gets an empty picture; -1 matches none.
 */
const section = (name: string, photos: number, notes = '', unreadable = -1): PhotoSection => ({
  name,
  hasNotes: Boolean(notes),
  notes,
  photos: Array.from({ length: photos }, (_, at) => ({
    tag: '',
    section: '',
    aspect_ratio: 1,
    base64: at === unreadable ? '' : `data:${name}${at}`,
  })),
});

/** What stands on each page, with its place. */
const seen = (pages: Page[]): string[][] =>
  pages.map(({ marks }) =>
    marks.map((mark) => {
      // Cuts off "data:", so that a photo shows as its section and index, such as "A0".
      const what = mark.what === 'text' ? mark.text : mark.what === 'picture' ? mark.picture.slice(5) : 'rule';
      // Rounds to hundredths, and the plus sign drops trailing zeros: 0.70 becomes 0.7.
      return `${what} ${+mark.x.toFixed(2)} ${+mark.y.toFixed(2)}`;
    }),
  );
const head = (name: string, y = 0.45): string[] => [`${name} 0.25 ${y}`, `Photos 0.25 ${+(y + 0.15).toFixed(2)}`];
/**
 * The line is 0.025 high and centred on 5.5, so its top is at 5.4875, which rounds to 5.49.
 */
const RULE = 'rule 0.25 5.49';

// The lower half begins 5 further down within a section and 5.5 after one: a third photo stands at
// 0.7 + 5 = 5.7, the name of a second section at 0.45 + 5.5 = 5.95.
it.each<{ of: string; sections: PhotoSection[]; pages: string[][] }>([
  {
    of: 'two sections share a page; those without photos take no place',
    sections: [section('Empty', 0, 'lost'), section('A', 1), section('B', 1, 'note'), section('Last', 0)],
    pages: [
      [...head('A'), 'A0 0.25 0.7', RULE, ...head('B', 5.95), 'B0 0.25 6.2', 'Notes 0.25 10.35', 'note 0.25 10.5'],
    ],
  },
  {
    of: 'a third photo stands in the lower half, and the next section on a new page',
    sections: [section('A', 3, 'note'), section('B', 2)],
    pages: [
      [...head('A'), 'A0 0.25 0.7', 'A1 4.5 0.7', 'A2 0.25 5.7', 'Notes 0.25 9.85', 'note 0.25 10'],
      [...head('B'), 'B0 0.25 0.7', 'B1 4.5 0.7'],
    ],
  },
  {
    of: 'a fifth photo continues the section on a new page',
    sections: [section('A', 5)],
    pages: [
      [...head('A'), 'A0 0.25 0.7', 'A1 4.5 0.7', 'A2 0.25 5.7', 'A3 4.5 5.7'],
      ['A (continued) 0.25 0.45', 'Photos (continued) 0.25 0.6', 'A4 0.25 0.7'],
    ],
  },
  {
    of: 'an unreadable photo leaves its row empty',
    sections: [section('A', 3, '', 2), section('B', 1)],
    pages: [
      [...head('A'), 'A0 0.25 0.7', 'A1 4.5 0.7'],
      [...head('B'), 'B0 0.25 0.7'],
    ],
  },
  { of: 'nothing to show', sections: [section('A', 0)], pages: [] },
])('$of', ({ sections, pages }) => expect(seen(photoPages(face, sections).pages)).toEqual(pages));

const linesOf = (count: number): string => Array.from({ length: count }, (_, at) => `line${at}`).join('\n');

// One section before it moves the tested one into the lower half, 5.5 down: its photos from 0.7 to
// 6.2, its notes from 5 to 10.5.
it.each([
  ['the upper', [], 0.7, 5],
  ['the lower', [section('First', 1)], 6.2, 10.5],
])('makes photos in %s half lower where their notes need more lines', (_half, before, photosAt, textAt) => {
  // Three lines fit below photos of full height, four are the first to need more, and twelve are
  // the most that are shown.
  for (const count of [3, 4, 12]) {
    const { pages, further } = photoPages(face, [...before, section('A', 2, linesOf(count))]);
    // The section ends the page with two photos, the heading of the notes and `count` lines.
    const marks = pages[0].marks.slice(-count - 3);
    const [one, other, heading, first] = marks;
    expect([marks.at(-1), further]).toMatchObject([{ text: `line${count - 1}` }, []]);
    // The last line stands where that of three lines does.
    expect(marks.at(-1)!.y).toBeCloseTo(textAt + 2 / 7.2);
    expect(first.y - heading.y).toBeCloseTo(0.15);
    for (const photo of [one, other]) {
      expect([photo.what, photo.y]).toEqual(['picture', photosAt]);
      // With twelve lines the notes rise by nine lines of 1/7.2, which is 1.25. The heading is
      // then at 3.6 in the upper half, and photos of at most 4 - 1.25 = 2.75 end by 3.45.
      expect('height' in photo && photo.y + photo.height).toBeLessThan(heading.y - 0.1);
    }
  }
});

it('loses no word of long notes', () => {
  const words = Array.from({ length: 400 }, (_, at) => `word${at}`);
  const notes = `${words.slice(0, 60).join(' ')}\n${words.slice(60).join(' ')}`;
  const { pages, further } = photoPages(face, [section('A', 1, notes)]);
  // Skips the name, "Photos", the one picture and the heading "Notes".
  const shown = seen(pages)[0].slice(4);
  expect(shown).toHaveLength(12);
  expect(shown[11]).toContain('Continued after the photos.');
  // Leaves out the twelfth line, so the comparison fails if a word shares that line with the hint.
  const printed = [...shown.slice(0, 11), further[0].text].join(' ');
  expect(printed.match(/word\d+/g)).toEqual(words);
});

import { lineHeight, letter, lines, text, type Mark, type Page, type TextType } from './drawing';
import { takeLine, wrap, type Typeface } from './typeface';

/** Notes that a page has no room for. */
export interface FurtherNotes {
  heading: string;
  text: string;
}

const TYPE: TextType = { size: 8 };
const HEADING: TextType = { size: 9, style: 'bold' };
const LINE = lineHeight(8);
const LEFT = 0.25;
const WIDTH = 8;
const TOP = 0.45;
const BOTTOM = 10.5;

/** As many lines as there is room for; when there are more, the last one says where they are. */
export function cutNotes(
  face: Typeface,
  notes: string,
  { width, room, hint, type = TYPE }: { width: number; room: number; hint: string; type?: TextType },
): { shown: string[]; rest: string | null } {
  const shown: string[] = [];
  let rest: string | null = notes.trimEnd();
  let beforeLast: string | null = rest;
  while (rest !== null && shown.length < room) {
    beforeLast = rest;
    const [line, after]: [string, string | null] = takeLine(face, rest, type, width);
    shown.push(line);
    rest = after;
  }
  return rest === null ? { shown, rest } : { shown: [...shown.slice(0, -1), hint], rest: beforeLast };
}

/** Pages for the notes that stand nowhere else. */
export function notesPages(face: Typeface, notes: readonly FurtherNotes[]): Page[] {
  const pages: Page[] = [];
  let y = Infinity;
  const next = (height: number): void => {
    if (y + height <= BOTTOM) return;
    pages.push(letter());
    y = TOP;
  };
  const put = (...marks: Mark[]): void => void pages.at(-1)?.marks.push(...marks);
  for (const { heading, text: words } of notes) {
    next(LINE * 3);
    put(text(LEFT, y, heading, HEADING));
    y += LINE * 1.4;
    for (const line of wrap(face, words, TYPE, WIDTH)) {
      next(0);
      put(...lines(LEFT, y, [line], TYPE));
      y += LINE;
    }
    y += LINE * 1.5;
  }
  return pages;
}

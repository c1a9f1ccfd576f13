import { lineHeight, text, type TextMark, type TextType, type TypeStyle } from './drawing';

/** How wide texts are when they are printed. */
export interface Typeface {
  /** In type sizes. */
  widthOf(text: string, style: TypeStyle): number;
}

/** Points by which a text shrinks at a time. */
const STEP = 0.5;

/** Inches. */
export const textWidth = (face: Typeface, words: string, { size, style = 'normal' }: TextType): number =>
  (face.widthOf(words, style) * size) / 72;

/** The type in which a text is no wider than the limit: its own, or a smaller one. */
export function fitType(face: Typeface, words: string, type: TextType, limit: number): TextType {
  let { size } = type;
  while (size > STEP && textWidth(face, words, { ...type, size }) > limit) size -= STEP;
  return { ...type, size };
}

export const fitText = (face: Typeface, x: number, y: number, words: string, type: TextType, limit: number): TextMark =>
  text(x, y, words, fitType(face, words, type, limit));

export const rightAligned = (face: Typeface, right: number, y: number, words: string, type: TextType): TextMark =>
  text(right - textWidth(face, words, type), y, words, type);

/**
 * The first line of a text, broken between words where it can be, and what comes after it; null when it is the last.
 * The text's own line breaks stay.
 */
export function takeLine(face: Typeface, words: string, type: TextType, width: number): [string, string | null] {
  const fits = (line: string): boolean => textWidth(face, line, type) <= width;
  const [paragraph] = words.split(/\r\n|\r|\n/, 1);
  if (fits(paragraph.trimEnd())) {
    const after = words.slice(paragraph.length).replace(/^(\r\n|\r|\n)/, '');
    return [paragraph.trimEnd(), paragraph.length < words.length ? after : null];
  }
  let end = 0;
  for (const { index } of paragraph.matchAll(/\S /g)) {
    if (!fits(paragraph.slice(0, index + 1))) break;
    end = index + 1;
  }
  // A word that is wider than the line, such as an address or a sentence without blanks.
  end ||= longestStart(paragraph, fits).length;
  return [words.slice(0, end), words.slice(end).replace(/^ +/, '')];
}

export function wrap(face: Typeface, words: string, type: TextType, width: number): string[] {
  const lines: string[] = [];
  for (let rest: string | null = words; rest !== null;) {
    const [line, after] = takeLine(face, rest, type, width);
    lines.push(line);
    rest = after;
  }
  return lines;
}

/** As many whole characters as fit, at least one. */
function longestStart(word: string, fits: (text: string) => boolean): string {
  const [first, ...others] = word;
  let start = first;
  for (const character of others) {
    if (!fits(start + character)) break;
    start += character;
  }
  return start;
}

/** The lines of a text, in its own type or in a smaller one in which they fit below the first. */
export function fitBlock(
  face: Typeface,
  words: string,
  type: TextType,
  width: number,
  height: number,
): [string[], TextType] {
  for (let { size } = type; ; size -= STEP) {
    const lines = wrap(face, words, { ...type, size }, width);
    if (size <= STEP || (lines.length - 1) * lineHeight(size) <= height) return [lines, { ...type, size }];
  }
}

/** Smaller letters are hard to read, points. */
const READABLE = 8;

/** A text on one line, in its own type or a smaller one; what would be too small to read takes a second line. */
export function fitLines(face: Typeface, words: string, type: TextType, limit: number): [string[], TextType] {
  const fitted = fitType(face, words, type, limit);
  if (fitted.size >= READABLE) return [[words], fitted];
  return fitBlock(face, words, { ...type, size: READABLE }, limit, lineHeight(READABLE));
}

/** What stands on a page. Places are in inches from its top left corner, sizes of type in points. */
export type TypeStyle = 'normal' | 'bold' | 'bolditalic';

export interface TextType {
  size: number;
  style?: TypeStyle;
  /** Such as "#143a6b"; black when it is not given. */
  colour?: string;
}

export interface TextMark extends TextType {
  what: 'text';
  text: string;
  /** The left end of the baseline. */
  x: number;
  y: number;
}

export interface PictureMark {
  what: 'picture';
  /** A picture that ships with the app, by its file's name, or a JPEG data URL. */
  picture: string;
  /** A JPEG that stands in its place. */
  file?: Blob;
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface BoxMark {
  what: 'box';
  x: number;
  y: number;
  width: number;
  height: number;
  colour: string;
}

export type Mark = TextMark | PictureMark | BoxMark;

export interface Page {
  width: number;
  height: number;
  marks: Mark[];
}

export const LETTER = { width: 8.5, height: 11 } as const;

export const letter = (marks: Mark[] = []): Page => ({ ...LETTER, marks });

/** From one line to the next, in type sizes. */
const LINE_HEIGHT = 1.25;
export const lineHeight = (size: number): number => (size * LINE_HEIGHT) / 72;

export const text = (x: number, y: number, words: string, type: TextType): TextMark => ({
  what: 'text',
  x,
  y,
  text: words,
  ...type,
});

/** One line below the other, the first one at `y`. */
export const lines = (x: number, y: number, texts: readonly string[], type: TextType): TextMark[] =>
  texts.map((line, row) => text(x, y + row * lineHeight(type.size), line, type));

export const picture = (name: string, x: number, y: number, width: number, height: number): PictureMark => ({
  what: 'picture',
  picture: name,
  x,
  y,
  width,
  height,
});

export const box = (x: number, y: number, width: number, height: number, colour: string): BoxMark => ({
  what: 'box',
  x,
  y,
  width,
  height,
  colour,
});

/** The size of a picture that fills a frame as far as its proportions let it; `ratio` is its width by its height. */
export function fitImage(ratio: number, width: number, height: number): { width: number; height: number } {
  const byWidth = { width, height: width / ratio };
  const byHeight = { width: height * ratio, height };
  if (ratio >= 1) return byWidth.height > height ? byHeight : byWidth;
  return byHeight.width > width ? byWidth : byHeight;
}

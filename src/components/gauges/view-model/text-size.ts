import type { TextLine } from './rich-text';

/** Widths of the condensed number font, in parts of the text's size: tabular digits, narrow signs, capitals. */
function widthOf(sign: string): number {
  if (/\d/.test(sign)) return 0.511;
  if (/[.,:;'|Iil \u00B7]/.test(sign)) return 0.25;
  if (/[-\u2212\u00B0fjrt/()]/.test(sign)) return 0.37;
  if (/[MWmw%\u2248\u2605]/.test(sign)) return 0.78;
  return /[a-z]/.test(sign) ? 0.5 : 0.56;
}

export const textWidth = (text: string): number => [...text].reduce((width, sign) => width + widthOf(sign), 0);

/** Raised, lowered and small pieces have this part of the size of their line. */
const SMALL = 0.7;

export const lineWidth = (line: TextLine): number =>
  line.reduce((width, { text, place }) => width + textWidth(text) * (place ? SMALL : 1), 0);

/** The size at which a text of that many ems fits into a width; never more than the wished one. */
export const fittingSize = (ems: number, wished: number, width: number): number =>
  ems * wished > width ? Math.floor((width / ems) * 10) / 10 : wished;

/** A name of several words, broken where the longer of its two lines is shortest. */
export function onTwoLines(text: string): string[] {
  let lines = [text];
  const longer = (of: readonly string[]): number => Math.max(...of.map(textWidth));
  for (const { 0: sign, index } of text.matchAll(/ |-(?=[A-Za-z])/g)) {
    const broken = [text.slice(0, index) + sign.trim(), text.slice(index + 1)];
    if (longer(broken) < longer(lines)) lines = broken;
  }
  return lines;
}

const BELOW = { sub: 0.2, sup: -0.5, small: 0 };

/** The pieces of an SVG text, each with how far it stands below the one before it, in ems of its own size. */
export function shifted(line: TextLine): (TextLine[number] & { dy: string })[] {
  let before = 0;
  return line.map((run) => {
    const below = run.place ? BELOW[run.place] * SMALL : 0;
    const dy = (below - before) / (run.place ? SMALL : 1);
    before = below;
    return { ...run, dy: `${dy.toFixed(3)}em` };
  });
}

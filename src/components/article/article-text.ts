/**
 * An article as data. In its texts `**words**` are bold, `__words__` underlined, and `[words](name)` is a link whose
 * address the page knows; without words it shows the address.
 */
export interface Article {
  title: string;
  blocks: readonly Block[];
}

export type Block =
  /** A paragraph. Lines that begin with "•" or a number and ")" hang below their sign. */
  | string
  /** The head of a section. */
  | { section: string; line?: string; colour?: 'bar'; light?: true }
  | { points: readonly string[] }
  | { numbered: readonly string[] }
  /** A file in assets/img, and what it shows. */
  | { picture: string; shows: string }
  | { thumbnail: string; text: string };

export interface Span {
  text: string;
  bold?: true;
  underlined?: true;
  link?: string;
}

/** A line of a paragraph with the sign that it hangs on, such as "•" or "3)". */
export interface Line {
  sign?: string;
  spans: Span[];
}

const MARKS = /\*\*(.+?)\*\*|__(.+?)__|\[(.*?)\]\((\w+)\)/g;
const SIGN = /^(•|\d+\)) /;

/** A text in its parts, as they are written. */
export function readSpans(text: string): Span[] {
  const spans: Span[] = [];
  let end = 0;
  for (const found of text.matchAll(MARKS)) {
    if (found.index > end) spans.push({ text: text.slice(end, found.index) });
    const [whole, bold, underlined, words, link] = found;
    if (bold) spans.push({ text: bold, bold: true });
    else if (underlined) spans.push({ text: underlined, underlined: true });
    else spans.push({ text: words, link });
    end = found.index + whole.length;
  }
  if (end < text.length) spans.push({ text: text.slice(end) });
  return spans;
}

export const readLines = (paragraph: string): Line[] =>
  paragraph.split('\n').map((line) => {
    const sign = SIGN.exec(line)?.[1];
    return { sign, spans: readSpans(sign ? line.slice(sign.length + 1) : line) };
  });

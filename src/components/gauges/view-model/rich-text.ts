/** A piece of a line; `place` sets it smaller, and raised or lowered. */
interface TextRun {
  text: string;
  place?: 'sub' | 'sup' | 'small';
}
export type TextLine = readonly TextRun[];

const ENTITIES: Partial<Record<string, string>> = {
  deg: '\u00B0',
  Delta: '\u0394',
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  '#39': "'",
};

const decode = (text: string): string => text.replace(/&(#?\w+);/g, (whole, name: string) => ENTITIES[name] ?? whole);

const isPlace = (tag: string): tag is NonNullable<TextRun['place']> =>
  tag === 'sub' || tag === 'sup' || tag === 'small';

/** Labels and units carry a little markup. It becomes plain runs here, so that nothing on a dial is ever parsed as HTML. */
export function richText(markup: string | undefined): TextLine[] {
  const lines: TextRun[][] = [[]];
  let place: TextRun['place'];
  for (const [, tag, closing, name, text] of (markup ?? '').matchAll(/(<(\/?)(\w+)[^>]*>)|([^<]+|<)/g)) {
    if (tag === undefined) {
      if (text) lines[lines.length - 1].push(place ? { text: decode(text), place } : { text: decode(text) });
    } else if (name === 'br') lines.push([]);
    else if (isPlace(name)) place = closing ? undefined : name;
  }
  return lines.filter((line) => line.length);
}

/** What a screen reader says of them. */
export const plainText = (lines: readonly TextLine[]): string =>
  lines.map((line) => line.map(({ text }) => text).join('')).join(' ');

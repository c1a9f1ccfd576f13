/** Characters in one row: at most three bytes each, far below the 2 MB that Android reads back from one row. */
export const ROW_LENGTH = 250_000;

/** Cuts a long text into rows, never between the two halves of one character. */
export function splitText(text: string, length = ROW_LENGTH): string[] {
  const rows: string[] = [];
  let start = 0;
  do {
    let end = start + length;
    if (end < text.length && isFirstHalf(text.charCodeAt(end - 1))) end -= 1;
    rows.push(text.slice(start, end));
    start = end;
  } while (start < text.length);
  return rows;
}

const isFirstHalf = (unit: number) => unit >= 0xd800 && unit < 0xdc00;

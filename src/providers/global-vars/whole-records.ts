import type { RecordMap } from './records';

/** Where a record may begin: its key, which is drawn or one of the two fixed ones, and its first brace. */
const BEGINNING = /"([A-Za-z0-9]{14}|staging|temp)":(?=\{)/g;

/** The records of a damaged map's text that are still whole. */
export function wholeRecords<T>(text: string): RecordMap<T> {
  const found: RecordMap<T> = {};
  const beginning = new RegExp(BEGINNING);
  for (let match = beginning.exec(text); match; match = beginning.exec(text)) {
    const start = beginning.lastIndex;
    const end = endOfRecord(text, start);
    if (end === undefined) continue;
    try {
      found[match[1]] = JSON.parse(text.slice(start, end)) as T;
      beginning.lastIndex = end;
    } catch {
      // The search goes on behind this beginning.
    }
  }
  return found;
}

/** The place behind the brace that closes the one at `start`; braces in texts do not count. */
function endOfRecord(text: string, start: number): number | undefined {
  // One mark at a time: an expression for a whole text would run out of memory at a large photo.
  const marks = /[{}"]|\\./g;
  marks.lastIndex = start;
  let depth = 0;
  let inText = false;
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    if (mark[0] === '"') inText = !inText;
    else if (inText) continue;
    else if (mark[0] === '{') depth++;
    else if (mark[0] === '}' && --depth === 0) return marks.lastIndex;
  }
  return undefined;
}

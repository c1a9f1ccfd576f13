import type { RecordMap } from './records';

/** ms of work between two looks at the screen. */
const SLICE = 10;

/** The texts of a record's entries. A project may hold hundreds of tests, so each item of a list is a piece of work. */
function* entryTexts(record: object): Generator<void, string, void> {
  const entries: string[] = [];
  for (const [name, value] of Object.entries(record) as [string, unknown][]) {
    let text: string | undefined;
    if (Array.isArray(value)) {
      const items: string[] = [];
      for (const item of [...(value as unknown[])]) {
        items.push(JSON.stringify(item) ?? 'null');
        yield;
      }
      text = `[${items.join(',')}]`;
    } else text = JSON.stringify(value);
    if (text !== undefined) entries.push(`${JSON.stringify(name)}:${text}`);
  }
  yield;
  return `{${entries.join(',')}}`;
}

/**
 * Turns whole record maps into text, and yields whenever a slice of time is over. Ordinary stores fit into the first
 * slice; with years of tests one pass takes several times what a screen can wait for. Which records there are is
 * settled at the call.
 */
export function* recordTexts(maps: RecordMap<object>[], inOneGo: boolean): Generator<void, string[], void> {
  let started = performance.now();
  const texts: string[] = [];
  for (const entries of maps.map((map) => Object.entries(map))) {
    const parts: string[] = [];
    for (const [key, record] of entries) {
      const work = entryTexts(record);
      let step = work.next();
      while (!step.done) {
        if (!inOneGo && performance.now() - started > SLICE) {
          yield;
          started = performance.now();
        }
        step = work.next();
      }
      parts.push(`${JSON.stringify(key)}:${step.value}`);
    }
    texts.push(`{${parts.join(',')}}`);
  }
  return texts;
}

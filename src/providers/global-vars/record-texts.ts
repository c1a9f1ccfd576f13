import type { RecordMap } from './records';

/** ms of work between two looks at the screen. */
const SLICE = 10;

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
      if (!inOneGo && performance.now() - started > SLICE) {
        yield;
        started = performance.now();
      }
      parts.push(`${JSON.stringify(key)}:${JSON.stringify(record) ?? null}`);
    }
    texts.push(`{${parts.join(',')}}`);
  }
  return texts;
}

import type { RecordMap } from './records';

/** ms of work between two looks at the screen. */
const SLICE = 10;

type Pause = () => Generator<void, void, void>;

/** A project's tests are its bulk. What the project says of itself and which tests it has belong to one moment. */
function* recordText(record: { tests?: unknown } | null | undefined, pause: Pause): Generator<void, string, void> {
  const { tests, ...others } = record ?? {};
  if (!Array.isArray(tests)) return JSON.stringify(record) ?? 'null';
  const frame = JSON.stringify({ ...others, tests: [] });
  const texts: string[] = [];
  for (const test of [...(tests as unknown[])]) {
    yield* pause();
    texts.push(JSON.stringify(test) ?? 'null');
  }
  return `${frame.slice(0, -']}'.length)}${texts.join(',')}]}`;
}

/**
 * Turns whole record maps into text, and yields whenever a slice of time is over. Ordinary stores fit into the first
 * slice; with years of tests one pass takes several times what a screen can wait for. Which records there are is
 * settled at the call.
 */
export function* recordTexts(maps: RecordMap<object>[], inOneGo: boolean): Generator<void, string[], void> {
  let started = performance.now();
  const pause: Pause = function* () {
    if (inOneGo || performance.now() - started <= SLICE) return;
    yield;
    started = performance.now();
  };
  const texts: string[] = [];
  for (const entries of maps.map((map) => Object.entries(map))) {
    const parts: string[] = [];
    for (const [key, record] of entries) {
      yield* pause();
      parts.push(`${JSON.stringify(key)}:${yield* recordText(record, pause)}`);
    }
    // Joined to the last character here: the database would do it within its own step, the longest of all.
    texts.push(['{', parts.join(','), '}'].join(''));
  }
  return texts;
}

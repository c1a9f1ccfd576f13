import { linesOf, sumsOfLines } from './marks';

type Pair = readonly [there: number, here: number];

/** The lines that both texts have, as pairs of places: as many as possible in one order. */
function sharedLines(theirs: readonly string[], ours: readonly string[]): Pair[] {
  const longest = Array.from({ length: theirs.length + 1 }, () => [...ours, ''].map(() => 0));
  for (let i = theirs.length - 1; i >= 0; i--)
    for (let j = ours.length - 1; j >= 0; j--)
      longest[i][j] =
        theirs[i] === ours[j] ? longest[i + 1][j + 1] + 1 : Math.max(longest[i + 1][j], longest[i][j + 1]);
  const shared: Pair[] = [];
  for (let [i, j] = [0, 0]; longest[i][j];)
    if (theirs[i] === ours[j]) shared.push([i++, j++]);
    else if (longest[i + 1][j] === longest[i][j]) i++;
    else j++;
  return shared;
}

/**
 * Merges notes that two people have changed: what either has added stays, and what either has deleted stays away. Of a
 * line that both have mended, both versions stay. `known`: the sums of the lines that both have begun with.
 */
export function linesTogether(theirText: unknown, ourText: unknown, known: readonly string[]): string {
  const [theirs, ours] = [sumsOfLines(theirText), sumsOfLines(ourText)];
  if (theirs.join() === known.join()) return String(ourText ?? '');
  if (ours.join() === known.join()) return String(theirText ?? '');
  /** How often each line is to stand there. */
  const times = new Map<string, number>();
  for (const name of [...theirs, ...ours]) {
    const [there, here, before] = [theirs, ours, known].map((names) => names.filter((one) => one === name).length);
    const isDeleted = there < before || here < before;
    times.set(name, isDeleted ? there + here - before : Math.max(there, here));
  }
  const shared = sharedLines(theirs, ours);
  for (const [there] of shared) times.set(theirs[there], times.get(theirs[there])! - 1);
  const write = (names: readonly string[], lines: readonly string[], from: number, to: number): string[] =>
    lines.slice(from, to).filter((_line, index) => {
      const name = names[from + index];
      const left = times.get(name)!;
      times.set(name, left - 1);
      return left > 0;
    });
  const [theirLines, ourLines] = [linesOf(theirText), linesOf(ourText)];
  let [i, j] = [0, 0];
  const written = [...shared, [theirs.length, ours.length] as const].flatMap(([there, here]) => {
    const added = [...write(theirs, theirLines, i, there), ...write(ours, ourLines, j, here)];
    [i, j] = [there + 1, here + 1];
    return [...added, ...theirLines.slice(there, i)];
  });
  return written.join('\n');
}

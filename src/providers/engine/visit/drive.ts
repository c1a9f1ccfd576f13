import { VISIT } from '../state/charge-progress';

/*
 * Between two customers the technician drives. All that he did before is the last one's, all that he does afterwards is the
 * next one's, whatever is entered when. The drive is a pause in his work. Which one:
 *
 *     what tells of the next customer                     the drive
 *     a test far from the last one                        the longest pause between the two
 *     nobody has worked for four hours                    that one
 *     another name, the last one was named after tests    the longest since that name
 *     another name, the last one was named before them    the last one since these, for so is the next one; or else the
 *                                                         longest between two tests an hour apart
 *     a first name                                        the longest between two tests an hour apart, else all is his
 *     none of 20 minutes                                  he is entered ahead, unless a name that is minutes old is put right
 *
 * Whoever names his customers before their tests is at the next unit of a large site when he tests far from the last one.
 */

const MINUTE = 60_000;
/** ms. In less, nobody gets from one customer to the next and works there. */
export const DRIVE = 20 * MINUTE;
/** ms in which a name is put right. */
const CORRECTING = 5 * MINUTE;
/** ms between two tests of a nameless customer and the next one. */
const ON_THE_WAY = 60 * MINUTE;

type Span = readonly [from: number, to: number];

/** Times of what was done for the present customer, and perhaps for the next one, ms. */
export interface Work {
  now: number;
  /** In order. */
  tests: readonly number[];
  /** All else. */
  done: readonly Span[];
  /** Since when he has his name. */
  named?: number;
  /** Since when he is known by the address that the phone has found. A site that is chosen long after is the next one's. */
  found?: number;
  /** When he was changed last. */
  served?: number;
  /** Two tests that were far from each other. */
  apart?: Span;
  /** Since when the next one is being entered. */
  entering?: number;
}

/** The pauses of a given length within that time, in order. */
function pausesOf({ done, now, tests }: Work, from: number, to = now, least = DRIVE): Span[] {
  const work = [...done, ...tests.map((time): Span => [time, time]), [to, to] as const];
  const pauses: Span[] = [];
  let left = from;
  for (const [begun, ended] of work.filter(([, end]) => end >= from).sort(([one], [other]) => one - other)) {
    if (begun > to) break;
    if (begun - left >= least) pauses.push([left, begun]);
    left = Math.max(left, ended);
  }
  return pauses;
}

/** When the longest of these pauses ended. */
function endOfLongest(pauses: readonly Span[]): number | undefined {
  const [longest] = [...pauses].sort(([from, to], [from2, to2]) => to2 - from2 - (to - from));
  return longest?.[1];
}

/** Who is named after his tests begins without a name. */
const isNamedFirst = ({ named, tests }: Work): boolean => named !== undefined && !(tests[0] < named);

/** The drive between two tests that were far from each other. */
function betweenHouses(work: Work): number | undefined {
  const { apart, done, named = 0 } = work;
  if (!apart || isNamedFirst(work)) return undefined;
  const since = endOfLongest(pausesOf({ ...work, done: [...done, [named, named]] }, ...apart, 0))!;
  // Whoever was named after the drive is there.
  return named >= since ? undefined : since;
}

function betweenTests(work: Work): number | undefined {
  const { tests } = work;
  const next = tests.findLastIndex((time, index) => time - tests[index - 1] >= ON_THE_WAY);
  return next < 0 ? undefined : endOfLongest(pausesOf(work, tests[next - 1], tests[next]));
}

/** From when on all is the next customer's, whom nobody has named yet; undefined while the last one is served. */
export function leftSince(work: Work): number | undefined {
  const { done, served, tests } = work;
  const begun = served ?? Math.min(...tests.slice(0, 1), ...done.map(([from]) => from));
  return betweenHouses(work) ?? pausesOf(work, begun, work.now, VISIT).at(-1)?.[1];
}

/** The next one is known by his house alone, as the last one was. Undefined where its address was only put right. */
export const sinceOtherHouse = (work: Work): number | undefined =>
  endOfLongest(pausesOf(work, work.found ?? work.tests[0]));

/** From when on all is the customer's who has just been named; `isAdded`, as a site of his own. */
export function namedSince(work: Work, isAdded = false): number {
  const { done, entering, found, named, now, served = now, tests } = work;
  const ended = Math.max(...tests.slice(-1), ...done.map(([, to]) => to));
  // Nothing has been done for him yet, but what belongs to his entry is his.
  const ahead = Math.max(entering ?? now, ended + 1);
  // The form may have been open for hours before he was named.
  const from = betweenHouses(work) ?? pausesOf(work, entering ?? served, served, VISIT).at(-1)?.[1];
  if (from) return from;
  if (named === undefined) {
    if (found !== undefined && now - Math.max(found, ended) >= DRIVE) return ahead;
    return betweenTests(work) ?? 0;
  }
  const isCorrected = !isAdded && Math.abs(now - named) < CORRECTING && !(tests.at(-1)! >= named);
  if (isCorrected) return 0;
  const since = isNamedFirst(work)
    ? (pausesOf(work, tests.at(-1) ?? named).at(-1)?.[1] ?? betweenTests(work))
    : endOfLongest(pausesOf(work, named));
  return since === undefined || since === now ? ahead : since;
}

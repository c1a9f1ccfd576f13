import { isFar } from '../../global-vars/positions';
import { DRIVE } from '../../global-vars/quick-tests';
import type { Stay } from '../../global-vars/records';
import { VISIT } from '../state/charge-progress';

/*
 * Between two customers the technician drives. All that he did before is the last one's, all that he does afterwards is the
 * next one's, whatever is entered when. The drive is a pause in his work. Which one:
 *
 *     what tells of the next customer                     the drive
 *     work far from the last stay                         the longest pause between the two stays
 *     nobody has worked for four hours                    that one
 *     another name, typed far from the last stay          the longest since that stay
 *     another name, the last one was named after tests    the longest since that name
 *     another name, the last one was named before them    the last one since his last test, for the next one is named so too;
 *                                                         or else the longest between the last two tests an hour apart
 *     a first name                                        the longest between the last two tests an hour apart, else all
 *                                                         is his
 *     another house, both without a name                  the longest since the phone had found the address
 *     a saved site, 20 minutes after that and any work    he is entered ahead
 *     no pause of 20 minutes                              he is entered ahead, unless a name that is minutes old is put right
 *
 * As long as the phone stays at one house he hasn't driven, however long he repairs: such a pause counts only after a name
 * that came after tests, for the next one may live next door. Whoever was named before his tests may have a large site, or
 * is still awaited when the work begins elsewhere.
 */

const MINUTE = 60_000;
/** ms in which a name is put right. */
const CORRECTING = 5 * MINUTE;
/** ms between two tests of a nameless customer and the next one. */
const ON_THE_WAY = 60 * MINUTE;

/** km. The site of whoever was named before his tests may be as large. */
const LARGE_SITE = 3;

export type Span = readonly [from: number, to: number];

/** Times of what was done for the present customer, and perhaps for the next one, ms. */
export interface Work {
  now: number;
  /** In order. */
  tests: readonly number[];
  /** All else. */
  done: readonly Span[];
  /** Where he was served, as far as the phone knew. */
  stays: readonly Stay[];
  /** Since when he has his name. */
  named?: number;
  /** Since when he is known by the address that the phone has found. A site that is chosen long after is the next one's. */
  found?: number;
  /** When he was changed last. */
  served?: number;
  /** Since when the next one is being entered. */
  entering?: number;
  /** He is being entered far from the last stay. */
  isAway?: boolean;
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

/** As long as he stays he hasn't driven, however long he repairs. */
const withStays = (work: Work): Work => ({
  ...work,
  done: [...work.done, ...work.stays.map(({ from, to }) => [from, to] as const)],
});

/** The drive from one stay to the next one, which is too far away to be his. */
function betweenStays(work: Work): number | undefined {
  const { done, named = 0, stays, tests } = work;
  const isFirst = isNamedFirst(work);
  for (const [index, stay] of stays.slice(1).entries()) {
    const left = stays[index];
    if (isFirst && !isFar(left, stay, LARGE_SITE)) continue;
    const pauses = pausesOf({ ...work, done: [...done, [named, named]] }, left.to, stay.from, 0);
    // What was begun there may have gone on until he had arrived.
    const since = endOfLongest(pauses) ?? stay.from;
    // Whoever was named after the drive is there, and who was neither tested yet nor evacuated is awaited.
    const isServed = tests[0] < since || done.some(([from, to]) => from < to && to <= since);
    if (named < since && (!isFirst || isServed)) return since;
  }
  return undefined;
}

function betweenTests(work: Work): number | undefined {
  const { stays, tests } = work;
  const isApart = (time: number, index: number): boolean =>
    time - tests[index - 1] >= ON_THE_WAY && !stays.some(({ from, to }) => from <= tests[index - 1] && time <= to);
  const next = tests.findLastIndex(isApart);
  return next < 0 ? undefined : endOfLongest(pausesOf(withStays(work), tests[next - 1], tests[next]));
}

/** From when on all is the next customer's, whom nobody has named yet; undefined while the last one is served. */
export function leftSince(work: Work): number | undefined {
  const { done, served, tests } = work;
  const begun = served ?? Math.min(...tests.slice(0, 1), ...done.map(([from]) => from));
  return betweenStays(work) ?? pausesOf(work, begun, work.now, VISIT).at(-1)?.[1];
}

/** The next one is known by his house alone, as the last one was. Undefined where its address was only put right. */
export const sinceOtherHouse = (work: Work): number | undefined =>
  endOfLongest(pausesOf(work, work.found ?? work.tests[0]));

/** When the next one's work began, while the last one still had his name. */
function sinceNamed(work: Work, named: number): number | undefined {
  const { isAway, now, stays, tests } = work;
  if (isAway) return endOfLongest(pausesOf(work, stays.at(-1)!.to, now, 0));
  // The next one may live next door.
  if (!isNamedFirst(work)) return endOfLongest(pausesOf(work, named));
  return pausesOf(withStays(work), tests.at(-1) ?? named).at(-1)?.[1] ?? betweenTests(work);
}

/** From when on all is the customer's who has just been named; `isAdded`, as a site of his own. */
export function namedSince(work: Work, isAdded = false): number {
  const { done, entering, found, named, now, served = now, tests } = work;
  const ended = Math.max(...tests.slice(-1), ...done.map(([, to]) => to));
  // Nothing has been done for him yet, but what belongs to his entry is his.
  const ahead = Math.max(entering ?? now, ended + 1);
  // The form may have been open for hours before he was named.
  const from = betweenStays(work) ?? pausesOf(work, entering ?? served, served, VISIT).at(-1)?.[1];
  if (from) return from;
  if (named === undefined) {
    if (found !== undefined && now - Math.max(found, ended) >= DRIVE) return ahead;
    return betweenTests(work) ?? 0;
  }
  const isCorrected = !isAdded && Math.abs(now - named) < CORRECTING && !(tests.at(-1)! >= named);
  if (isCorrected) return 0;
  const since = sinceNamed(work, named);
  return since === undefined || since === now ? ahead : since;
}

/** Those in which somebody was served from then on. Where he was only entered, the last one lives. */
export function staysSince({ done, stays, tests }: Work, since: number): Stay[] {
  const work = [...tests.map((time): Span => [time, time]), ...done];
  return stays
    .filter(({ to }) => to >= since)
    .map((stay) => ({ ...stay, from: Math.max(stay.from, since) }))
    .filter(({ from, to }) => work.some(([begun, ended]) => ended >= from && begun <= to));
}

import { isFar, type Position } from '../../global-vars/positions';
import { DRIVE } from '../../global-vars/quick-tests';
import type { Stay } from '../../global-vars/records';
import { VISIT } from '../state/charge-progress';

/*
 * Between two customers the technician drives. All that he did before is the last one's, all that he does afterwards is the
 * next one's, whatever is entered when. The drive is a pause in his work. Which one:
 *
 *     what tells of the next customer                     the drive
 *     work far from where he worked last                  the longest pause between the two stays
 *     nobody has worked for four hours                    that one
 *     another name, typed far from there                  the longest between the two stays, or until now
 *     another name, the last one was named after tests    the longest of 20 minutes since that name; of 8, for the way next
 *                                                         door, if he has worked since then, unless it is a saved site that
 *                                                         is far away
 *     another name, the last one was named before them    the last of 20 minutes since his last test, for the next one is named
 *                                                         so too; or else the longest between the last two tests an hour apart
 *     a first name                                        the longest between the last two tests an hour apart, else all
 *                                                         is his
 *     another house, both without a name                  the longest of 20 minutes since the phone had found the address
 *     a saved site, after whoever is known by such an     none: he is entered ahead
 *     address, 20 minutes after it was found and any work
 *     another name, and no such pause                     none, unless a name that is minutes old is put right
 *
 * Work is what nobody does elsewhere: a test, an evacuation, a charge. A nameplate and photos may be entered over lunch, and
 * belong to whoever is served then.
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
/** ms in which he packs up and walks next door, at least. */
const WALK = 8 * MINUTE;

/** km. The site of whoever was named before his tests may be as large. */
const LARGE_SITE = 1;
/** km. For a moment, the phone may err by as much. */
const ERROR = 1;

export type Span = readonly [from: number, to: number];

/** Times of what was done for the present customer, and perhaps for the next one, ms. */
export interface Work {
  now: number;
  /** In order. */
  tests: readonly number[];
  /** All else. */
  done: readonly Span[];
  /** What of it nobody does but beside a system, such as an evacuation. */
  deeds: readonly Span[];
  /** When each reading on the gauges was typed. */
  read: readonly number[];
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
  /** Where the phone was then. */
  here?: Position;
  /** He is known to live too far from the last one to walk there. */
  livesFar?: boolean;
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
export const isNamedFirst = ({ named, tests }: Work): boolean => named !== undefined && !(tests[0] < named);

/** As long as he stays he hasn't driven, however long he repairs. */
const withStays = (work: Work): Work => ({
  ...work,
  done: [...work.done, ...work.stays.map(({ from, to }) => [from, to] as const)],
});

/** When he was tested, and what else nobody does elsewhere was begun. */
const worked = ({ deeds, tests }: Work): number[] => [...tests, ...deeds.map(([begun]) => begun)];

const isWithin = ({ from, to }: Stay, times: readonly number[]): boolean =>
  times.some((time) => from <= time && time <= to);

/** km from which on a stay is elsewhere. Where nothing but readings was entered, the phone may err for a moment. */
const leastTo = (work: Work, stay: Stay): number | undefined => (isWithin(stay, worked(work)) ? undefined : ERROR);

/** The first stay, and each where he has worked: a nameplate and photos may be entered at the office. */
function workplaces(work: Work): Stay[] {
  const places = work.stays.slice(0, 1);
  for (const stay of work.stays.slice(1)) {
    const isRead = isWithin(stay, work.read) && isFar(places.at(-1)!, stay, ERROR);
    if (isRead || isWithin(stay, worked(work))) places.push(stay);
  }
  return places;
}

/** When he first came there since he was last at `last`, and when he had left the place before: he may have fetched a part. */
function arrivalAt({ now, stays }: Work, last: Stay, here: Position, least?: number): [left: number, arrived: number] {
  const later = stays.slice(stays.findLastIndex((stay) => !isFar(stay, last)));
  const arrival = later.findIndex((stay, index) => index > 0 && !isFar(stay, here, least));
  return arrival < 0 ? [later.at(-1)!.to, now] : [later[arrival - 1].to, later[arrival].from];
}

/** The drive from where he has worked to the next such place, which is too far away to be his. */
function betweenStays(work: Work): number | undefined {
  const { done, named = 0, stays } = work;
  const places = workplaces(work);
  for (const [index, stay] of places.slice(1).entries()) {
    if (!isFar(places[index], stay, isNamedFirst(work) ? LARGE_SITE : undefined)) continue;
    const until = stays.slice(0, stays.indexOf(stay) + 1);
    const [left, arrived] = arrivalAt({ ...work, stays: until }, places[index], stay, leastTo(work, stay));
    const pauses = pausesOf({ ...work, done: [...done, [named, named]] }, left, arrived, 0);
    // What was begun there may have gone on until he had arrived.
    const since = endOfLongest(pauses) ?? arrived;
    // Whoever was named after the drive is there, and with whom nobody has worked yet is awaited.
    if (named < since && worked(work).some((time) => time < since)) return since;
  }
  return undefined;
}

function betweenTests(work: Work): number | undefined {
  const { stays, tests } = work;
  const placeOf = (test: number): Stay | undefined => stays.find(({ from, to }) => from <= test && test <= to);
  const isApart = (time: number, index: number): boolean => {
    const [last, place] = [placeOf(tests[index - 1]), placeOf(time)];
    // He may have fetched a part.
    const isBack = !!last && !!place && !isFar(last, place);
    return time - tests[index - 1] >= ON_THE_WAY && !isBack;
  };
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

/** When he had driven there, if that is another house than where he has worked last. */
export function sinceElsewhere(work: Work, here: Position): number | undefined {
  const last = workplaces(work).at(-1);
  if (!last || !isFar(last, here)) return undefined;
  return endOfLongest(pausesOf(work, ...arrivalAt(work, last, here), 0));
}

/** When he had driven to another house since his last test, as far as anybody knows. */
export function sinceLastTest(work: Work): number | undefined {
  const [here, last] = [work.stays.at(-1), work.tests.at(-1)];
  const since = here && sinceElsewhere(work, here);
  return since ?? pausesOf(withStays(work), last!).at(-1)?.[1];
}

/** When the next one's work began, while the last one still had his name. */
function sinceNamed(work: Work, named: number): number | undefined {
  const { here, livesFar, now, tests } = work;
  const since = here && sinceElsewhere(work, here);
  if (since !== undefined) return since;
  // The next one may live next door. If nobody has worked since that name, he is only entered ahead.
  const hasWalked = !livesFar && worked(work).some((time) => time > named);
  if (!isNamedFirst(work)) return endOfLongest(pausesOf(work, named, now, hasWalked ? WALK : DRIVE));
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

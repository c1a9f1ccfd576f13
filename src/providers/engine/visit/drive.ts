import { isFar, type Position } from '../../global-vars/positions';
import { DRIVE } from '../../global-vars/quick-tests';
import type { Stay } from '../../global-vars/records';
import { VISIT_LENGTH } from '../state/visit-length';

/*
 * The quick tests serve one customer after the other, and the technician drives from one to the next. What he did
 * before the drive belongs to the previous customer, the rest to the next one, no matter when either of them was named.
 * The drive shows as a pause in his work, of the given length or more. Which pause it was depends on what tells of the
 * next customer:
 *
 *     what tells of the next customer               the drive
 *     work far from the previous house              the longest pause between the two stays
 *     another name, typed as far away               the same; before any stay there, the longest pause until now
 *     no work for four hours                        that pause
 *     another name; the previous customer was       the longest pause of 20 minutes since he was named. If there was
 *     named after his tests                         work since then, 8 minutes are enough, for the next customer may
 *                                                   live next door; but not if his saved site is far away
 *     another name; the previous customer was       the last pause of 20 minutes since his last test, for the next
 *     named before his tests                        customer is named early, too; without any, the longest pause
 *                                                   between the last two tests that are an hour apart
 *     a name, where the customer had none yet       the longest pause between the last two tests that are an hour
 *                                                   apart; without any, all work was for this customer
 *     another house; neither customer has a name    the longest pause of 20 minutes since the phone found the address,
 *                                                   or else since the first test
 *     a saved site, chosen 20 minutes after the     none: the technician only enters the next customer in advance
 *     last work, and after the phone found the
 *     address of a nameless customer
 *     another name, and no such pause               none: the next customer is entered in advance, or a name that is
 *                                                   only minutes old is corrected
 *
 * "Work" is what can only be done beside a system: a test, an evacuation, a charge, a typed reading. A nameplate or a
 * photo may be entered over lunch. It belongs to the customer who is served at that time.
 *
 * While the phone stays at one house, the technician hasn't driven, however long his repair takes. Such a pause counts
 * only if it lasted four hours, or if the next customer may live next door: where the previous one was named after his
 * tests, or neither has a name. A customer who was named before his tests may have a large site, or may still be
 * expected when work begins elsewhere.
 */

const MINUTE = 60_000;
/** ms: a name that is changed sooner is a correction, and no other customer. */
const CORRECTING = 5 * MINUTE;
/** ms that lie at least between the last test of a nameless customer and the first one of the next. */
const ON_THE_WAY = 60 * MINUTE;
/** ms that the technician needs at least to pack up and walk next door. */
const WALK = 8 * MINUTE;

/** km from which on work is at another house, if the customer was named in advance: he may have a large site. */
const LARGE_SITE = 1;
/** km by which a phone may err for a moment. */
const ERROR = 1;

export type Span = readonly [from: number, to: number];

/** What was done for the present customer, and perhaps for the next one already. All times in ms. */
export interface VisitFacts {
  now: number;
  /** When the tests were taken, in order. */
  tests: readonly number[];
  /** Everything else that was done or entered. */
  done: readonly Span[];
  /** The part of `done` that needs the system, such as an evacuation, but no readings. */
  deeds: readonly Span[];
  /** When each reading on the gauges was typed or captured. */
  read: readonly number[];
  /** Where the customer was served, as far as the phone knew. */
  stays: readonly Stay[];
  /** Since when the customer has a name. */
  named?: number;
  /** Since when a nameless customer is known by the address that the phone has found. */
  found?: number;
  /** When the customer was last changed, or tested. */
  served?: number;
  /** Since when the form is open on which the next customer is entered. */
  entering?: number;
  /** Where the phone was while that form was open. */
  here?: Position;
  /** The next customer is a saved one, who lives too far away to walk there. */
  livesFar?: boolean;
}

/** The pauses of at least `least` ms between `from` and `to`, in order. */
function pausesOf({ done, now, tests }: VisitFacts, from: number, to = now, least = DRIVE): Span[] {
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

/** Whether the customer was named before his first test. */
export const isNamedFirst = ({ named, tests }: VisitFacts): boolean => named !== undefined && !(tests[0] < named);

/** Counts each stay at a house as work, so that a long repair is no drive. */
const withStays = (work: VisitFacts): VisitFacts => ({
  ...work,
  done: [...work.done, ...work.stays.map(({ from, to }) => [from, to] as const)],
});

/** When tests, evacuations and other work at a system were begun. */
const deedsOf = ({ deeds, tests }: VisitFacts): number[] => [...tests, ...deeds.map(([begun]) => begun)];

const worked = (work: VisitFacts): number[] => [...deedsOf(work), ...work.read];

const isWithin = ({ from, to }: Stay, times: readonly number[]): boolean =>
  times.some((time) => from <= time && time <= to);

/** km from which on a stay is at another house. If only readings were typed there, the phone may have erred. */
const leastTo = (work: VisitFacts, stay: Stay): number | undefined =>
  isWithin(stay, deedsOf(work)) ? undefined : ERROR;

/**
 * The first stay, and all others in which the technician worked: a nameplate or a photo may be entered at the office.
 */
function workplaces(work: VisitFacts): Stay[] {
  const places = work.stays.slice(0, 1);
  for (const stay of work.stays.slice(1)) {
    const isRead = isWithin(stay, work.read) && isFar(places.at(-1)!, stay, ERROR);
    if (isRead || isWithin(stay, deedsOf(work))) places.push(stay);
  }
  return places;
}

/**
 * When the technician first came to `here` after he was at `last`, and when he had left the place before that. He may
 * have fetched a part in between, so that the newest stay is not the first one there.
 */
function arrivalAt(
  { now, stays }: VisitFacts,
  last: Stay,
  here: Position,
  least?: number,
): [left: number, arrived: number] {
  const later = stays.slice(stays.findLastIndex((stay) => !isFar(stay, last)));
  const arrival = later.findIndex((stay, index) => index > 0 && !isFar(stay, here, least));
  return arrival < 0 ? [later.at(-1)!.to, now] : [later[arrival - 1].to, later[arrival].from];
}

/** When the technician reached the next place where he worked, if that is too far away to be the same customer's. */
function betweenStays(work: VisitFacts): number | undefined {
  const { done, named = 0, stays } = work;
  const places = workplaces(work);
  for (const [index, stay] of places.slice(1).entries()) {
    if (!isFar(places[index], stay, isNamedFirst(work) ? LARGE_SITE : undefined)) continue;
    const until = stays.slice(0, stays.indexOf(stay) + 1);
    const [left, arrived] = arrivalAt({ ...work, stays: until }, places[index], stay, leastTo(work, stay));
    const pauses = pausesOf({ ...work, done: [...done, [named, named]] }, left, arrived, 0);
    // Without a pause, something that was begun at the previous place went on until the arrival.
    const since = endOfLongest(pauses) ?? arrived;
    // A customer who was named after the drive is at the new place. One without any work is still expected there.
    if (named < since && worked(work).some((time) => time < since)) return since;
  }
  return undefined;
}

/** Whether the next customer's first stay is so near the previous one that the phone may only have erred. */
export function isNearby({ stays }: VisitFacts, since: number): boolean {
  const next = stays.findIndex(({ to }) => to >= since);
  return next > 0 && !isFar(stays[next - 1], stays[next], ERROR);
}

/** The end of the drive between the last two tests that are an hour apart, ms. */
function betweenTests(work: VisitFacts): number | undefined {
  const { stays, tests } = work;
  const placeOf = (test: number): Stay | undefined => stays.find(({ from, to }) => from <= test && test <= to);
  const isApart = (time: number, index: number): boolean => {
    const [last, place] = [placeOf(tests[index - 1]), placeOf(time)];
    // The technician may have fetched a part in between.
    const isBack = !!last && !!place && !isFar(last, place);
    return time - tests[index - 1] >= ON_THE_WAY && !isBack;
  };
  const next = tests.findLastIndex(isApart);
  return next < 0 ? undefined : endOfLongest(pausesOf(withStays(work), tests[next - 1], tests[next]));
}

/** When the next customer began, who has no name yet; undefined while the present one is served. */
export function leftSince(work: VisitFacts): number | undefined {
  const { done, served, tests } = work;
  const begun = served ?? Math.min(...tests.slice(0, 1), ...done.map(([from]) => from));
  return betweenStays(work) ?? pausesOf(work, begun, work.now, VISIT_LENGTH).at(-1)?.[1];
}

/** The same where both customers are known only by their houses; undefined if the address was only corrected. */
export const sinceOtherHouse = (work: VisitFacts): number | undefined =>
  endOfLongest(pausesOf(work, work.found ?? work.tests[0]));

/** When the technician came to `here`; undefined if that is the house where he worked last. */
export function sinceElsewhere(work: VisitFacts, here: Position): number | undefined {
  const last = workplaces(work).at(-1);
  if (!last || !isFar(last, here)) return undefined;
  return endOfLongest(pausesOf(work, ...arrivalAt(work, last, here), 0));
}

/**
 * When the technician came to the house of a project that is begun now; 0 if the quick tests' customer was only
 * entered, and may be the project's. Undefined if he was served at this house.
 */
export function sinceProject(work: VisitFacts): number | undefined {
  const { read, stays } = work;
  const deeds = deedsOf(work);
  const here = stays.at(-1);
  // Readings that were typed at this house are the project's already.
  const arrived = here && sinceElsewhere({ ...work, read: [] }, here);
  // If there are only readings, and the phone knew no place, a pause may have been a long repair.
  const last = deeds.length ? Math.max(...deeds) : here ? Math.min(...read) : Infinity;
  const since = arrived ?? pausesOf(withStays(work), last).at(-1)?.[1];
  if (since !== undefined && worked(work).some((time) => time < since)) return since;
  return deeds.length ? undefined : 0;
}

/** When the next customer's work began, if the previous one has had his name since `named`, ms. */
function sinceNamed(work: VisitFacts, named: number): number | undefined {
  const { here, livesFar, now, tests } = work;
  const since = here && sinceElsewhere(work, here);
  if (since !== undefined) return since;
  // The next customer may live next door. Without any work since the previous name, he is only entered in advance.
  const hasWalked = !livesFar && worked(work).some((time) => time > named);
  if (!isNamedFirst(work)) return endOfLongest(pausesOf(work, named, now, hasWalked ? WALK : DRIVE));
  return pausesOf(withStays(work), tests.at(-1) ?? named).at(-1)?.[1] ?? betweenTests(work);
}

/**
 * From when on everything belongs to the customer who has just been named; 0 if that is the same one, or the first one
 * with a name. `isAdded`: he was added as a new site.
 */
export function namedSince(work: VisitFacts, isAdded = false): number {
  const { done, entering, found, named, now, served = now, tests } = work;
  const ended = Math.max(...tests.slice(-1), ...done.map(([, to]) => to));
  // If he is entered in advance, only what was typed on his form is his.
  const ahead = Math.max(entering ?? now, ended + 1);
  // The form may have stood open for hours before the name was typed, so that the visit has ended meanwhile.
  const from = betweenStays(work) ?? pausesOf(work, entering ?? served, served, VISIT_LENGTH).at(-1)?.[1];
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

/**
 * The stays since then in which something was done. Where the next customer was only typed in, the phone was still at
 * the previous one's.
 */
export function staysSince({ done, stays, tests }: VisitFacts, since: number): Stay[] {
  const work = [...tests.map((time): Span => [time, time]), ...done];
  return stays
    .filter(({ to }) => to >= since)
    .map((stay) => ({ ...stay, from: Math.max(stay.from, since) }))
    .filter(({ from, to }) => work.some(([begun, ended]) => ended >= from && begun <= to));
}

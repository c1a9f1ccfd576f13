import { isFar, type Position } from '../../global-vars/positions';
import { DRIVE } from '../../global-vars/quick-tests/quick-tests';
import type { Stay } from '../../global-vars/records';
import { VISIT_LENGTH } from '../state/visit-length';

/*
 * The quick tests serve one customer after the other, and the technician drives from one to the next. What he did
 * before the drive belongs to the previous customer, the rest to the next one, no matter when either of them was named.
 * The drive is a pause in which nothing was entered. Which pause it was depends on what tells of the next customer. The
 * first row that applies counts:
 *
 *     what tells of the next customer               the drive
 *     work far from the previous house              the longest pause between the two stays
 *     nothing was entered for four hours            that pause
 *     the name was deleted                          none: all work so far stays with the previous customer
 *     another house; neither customer has a name    the longest pause of 20 minutes since the phone found the address,
 *                                                   or else since the first test; without any, it was only corrected
 *     a saved site elsewhere, chosen 20 minutes     none: the next customer is entered in advance
 *     after the last entry, and after the phone
 *     found the address of a nameless customer
 *     a name, where the customer had none yet       the longest pause between the latest two successive tests with an
 *                                                   hour or more between them; without any, all work so far is his
 *     another name within 5 minutes, and no test    none: the name was corrected, and all work so far is his
 *     since the previous name
 *     another name, typed far from the previous     the longest pause between the two stays; if the phone has noted no
 *     house                                         stay here yet, the longest pause since the last stay
 *     another name; the previous customer was       the longest pause of 20 minutes since he was named. If there was
 *     named after his first test                    work since then, 8 minutes are enough, for the next customer may
 *                                                   live next door; but not if his saved site is far away
 *     another name; the previous customer got his   the longest pause of 20 minutes since that test
 *     first test by hand
 *     another name; the previous customer was       the latest pause of 20 minutes since the last test, or since he
 *     named before his first test                   was named if there is none: the next customer is named early, too.
 *                                                   Without such a pause, that between two tests, as for a first name
 *
 * If another name is given and there is no such pause, or it still lasts, the next customer is entered in advance: all
 * work so far stays with the previous one.
 *
 * Whatever the technician enters ends a pause, even a photo; only notes don't. But only work shows that he has served
 * somebody: a test, an evacuation, a charge, a typed reading. A photo or a nameplate may be entered over lunch.
 *
 * While the phone stays at one house, the technician hasn't driven, however long his repair takes. Such a pause counts
 * only if it lasted four hours, or if the next customer may live next door: where the previous one was named after his
 * first test, or neither has a name.
 */

const MINUTE = 60_000;
/** ms: a name that is changed sooner, and before the next test, is only corrected. */
const CORRECTING = 5 * MINUTE;
/** ms between two successive tests from which on they may be two customers'. */
const TESTS_APART = 60 * MINUTE;
/** ms that the technician needs at least to pack up and walk next door. */
const WALK = 8 * MINUTE;
/** ms in which nobody packs up and drives away. If the app was suspended for longer, the phone may be elsewhere. */
export const STILL_HERE = 4 * MINUTE;

/** km from which on work is at another house, if the customer was named before his first test: his site may be big. */
const LARGE_SITE = 1;
/** km by which a phone may err for a moment. */
export const POSITION_ERROR = 1;

export type Span = readonly [from: number, to: number];

/** What was done for the present customer, and perhaps for the next one already. All times in ms. */
export interface VisitFacts {
  now: number;
  /** When the tests were taken, in order. */
  tests: readonly number[];
  /** Everything else that was done or entered, except notes. */
  done: readonly Span[];
  /** The part of `done` that needs the system, such as an evacuation, but no readings. */
  deeds: readonly Span[];
  /** When each reading on the gauges was typed or captured. */
  read: readonly number[];
  /** Where the customer was served, as far as the phone knew. */
  stays: readonly Stay[];
  /** When the customer got his name. */
  named?: number;
  /** When the phone found the address by which a nameless customer is known. */
  found?: number;
  /** When the customer's name or address was last changed, or his last test was saved. */
  changed?: number;
  /** When the form was opened on which the next customer is entered. */
  entering?: number;
  /** Where the phone was while that form was open. */
  here?: Position;
  /** The next customer is a saved one, who lives too far away to walk there. */
  livesFar?: boolean;
}

/** The pauses of at least `least` ms between `from` and `to`, in order. */
function pausesOf({ done, now, tests }: VisitFacts, from: number, to = now, least = DRIVE): Span[] {
  const entries = [...done, ...tests.map((time): Span => [time, time]), [to, to] as const];
  const pauses: Span[] = [];
  let left = from;
  for (const [begun, ended] of entries.filter(([, end]) => end >= from).sort(([one], [other]) => one - other)) {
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

/** Whether the customer was named before his first test, or has a name and no test yet. */
export const isNamedBeforeFirstTest = ({ named, tests }: VisitFacts): boolean =>
  named !== undefined && !(tests[0] < named);

/** Counts each stay at a house as work, so that a long repair is no drive. */
const withStays = (facts: VisitFacts): VisitFacts => ({
  ...facts,
  done: [...facts.done, ...facts.stays.map(({ from, to }) => [from, to] as const)],
});

/** When tests, evacuations and other work at a system were begun. */
const testsAndDeeds = ({ deeds, tests }: VisitFacts): number[] => [...tests, ...deeds.map(([begun]) => begun)];

/** The same, and when readings were typed or captured: all that shows that somebody was served. */
const timesOfWork = (facts: VisitFacts): number[] => [...testsAndDeeds(facts), ...facts.read];

const isWithin = ({ from, to }: Stay, times: readonly number[]): boolean =>
  times.some((time) => from <= time && time <= to);

/** km from which on a stay is at another house. If only readings were typed there, the phone may have erred. */
const leastDistanceTo = (facts: VisitFacts, stay: Stay): number | undefined =>
  isWithin(stay, testsAndDeeds(facts)) ? undefined : POSITION_ERROR;

/** The first stay, and all others with work. A nameplate or a photo may be entered at the office. */
function workplaces(facts: VisitFacts): Stay[] {
  const places = facts.stays.slice(0, 1);
  for (const stay of facts.stays.slice(1)) {
    const isRead = isWithin(stay, facts.read) && isFar(places.at(-1)!, stay, POSITION_ERROR);
    if (isRead || isWithin(stay, testsAndDeeds(facts))) places.push(stay);
  }
  return places;
}

/**
 * When the technician first came to `here` after he was at `last`, and when he had left the place before that. He may
 * have fetched a part since he came, so that the newest stay is not the first one there.
 */
function lastWayTo(
  { now, stays }: VisitFacts,
  last: Stay,
  here: Position,
  leastDistance?: number,
): [left: number, arrived: number] {
  const later = stays.slice(stays.findLastIndex((stay) => !isFar(stay, last)));
  const arrival = later.findIndex((stay, index) => index > 0 && !isFar(stay, here, leastDistance));
  return arrival < 0 ? [later.at(-1)!.to, now] : [later[arrival - 1].to, later[arrival].from];
}

/** The end of the drive to the next place with work, ms, if that is too far away to be the same customer's. */
function endOfDriveBetweenStays(facts: VisitFacts): number | undefined {
  const { done, named = 0, stays } = facts;
  const places = workplaces(facts);
  for (const [index, stay] of places.slice(1).entries()) {
    if (!isFar(places[index], stay, isNamedBeforeFirstTest(facts) ? LARGE_SITE : undefined)) continue;
    const until = stays.slice(0, stays.indexOf(stay) + 1);
    const [left, arrived] = lastWayTo({ ...facts, stays: until }, places[index], stay, leastDistanceTo(facts, stay));
    const pauses = pausesOf({ ...facts, done: [...done, [named, named]] }, left, arrived, 0);
    // Without a pause, something that was begun at the previous place went on until the arrival.
    const since = endOfLongest(pauses) ?? arrived;
    // A customer who was named after the drive is at the new place. One without any work is still expected there.
    if (named < since && timesOfWork(facts).some((time) => time < since)) return since;
  }
  return undefined;
}

/** Whether the next customer's first stay is so near the previous one that the phone may only have erred. */
export function isNextStayNearPrevious({ stays }: VisitFacts, since: number): boolean {
  const next = stays.findIndex(({ to }) => to >= since);
  return next > 0 && !isFar(stays[next - 1], stays[next], POSITION_ERROR);
}

/** The first stay with any work. */
export const firstWorkplace = (facts: VisitFacts): Stay | undefined =>
  facts.stays.find((stay) => isWithin(stay, timesOfWork(facts)));

/**
 * The last stay with any work before the next customer began, who is served from `since` on, ms: a photo may be taken at
 * the office. It lasts as long as the technician was there for sure: in the next customer's basement, the phone finds its
 * place late.
 */
export function lastWorkplaceBefore(facts: VisitFacts, since: number): Stay | undefined {
  const last = facts.stays.findLast((stay) => stay.from < since && isWithin(stay, timesOfWork(facts)));
  const tested = facts.tests.findLast((time) => time < since) ?? 0;
  return last && { ...last, to: Math.max(last.to + STILL_HERE, tested) };
}

/** The end of the drive between the latest two successive tests that may be two customers', ms. */
function endOfDriveBetweenTests(facts: VisitFacts): number | undefined {
  const { stays, tests } = facts;
  const placeOf = (test: number): Stay | undefined => stays.find(({ from, to }) => from <= test && test <= to);
  const isApart = (time: number, index: number): boolean => {
    const [last, place] = [placeOf(tests[index - 1]), placeOf(time)];
    // The technician may have fetched a part in between.
    const isBack = !!last && !!place && !isFar(last, place);
    return time - tests[index - 1] >= TESTS_APART && !isBack;
  };
  const next = tests.findLastIndex(isApart);
  return next < 0 ? undefined : endOfLongest(pausesOf(withStays(facts), tests[next - 1], tests[next]));
}

/** When the next customer began, who has no name yet, ms; undefined while the present one is served. */
export function startOfNamelessNext(facts: VisitFacts): number | undefined {
  const { changed, done, tests } = facts;
  const begun = changed ?? Math.min(...tests.slice(0, 1), ...done.map(([from]) => from));
  return endOfDriveBetweenStays(facts) ?? pausesOf(facts, begun, facts.now, VISIT_LENGTH).at(-1)?.[1];
}

/** When the next customer began, ms, if both are known only by their houses; undefined if that was only corrected. */
export const startAtOtherHouse = (facts: VisitFacts): number | undefined =>
  endOfLongest(pausesOf(facts, facts.found ?? facts.tests[0]));

/** When the technician came to `here`, ms; undefined if that is the house where he worked last. */
export function arrivalAtNewHouse(facts: VisitFacts, here: Position): number | undefined {
  const last = workplaces(facts).at(-1);
  if (!last || !isFar(last, here)) return undefined;
  return endOfLongest(pausesOf(facts, ...lastWayTo(facts, last, here), 0));
}

/**
 * When the technician came to the house of a project that is begun now, ms; 0 if the quick tests' customer was only
 * entered, and may be the project's. Undefined if that customer was served at this house.
 */
export function startOfProjectWork(facts: VisitFacts): number | undefined {
  const { read, stays } = facts;
  const worked = testsAndDeeds(facts);
  const here = stays.at(-1);
  // Readings that were typed at this house are the project's already.
  const arrived = here && arrivalAtNewHouse({ ...facts, read: [] }, here);
  // If there are only readings, and the phone knew no place, a pause may have been a long repair.
  const last = worked.length ? Math.max(...worked) : here ? Math.min(...read) : Infinity;
  const since = arrived ?? pausesOf(withStays(facts), last).at(-1)?.[1];
  if (since !== undefined && timesOfWork(facts).some((time) => time < since)) return since;
  return worked.length ? undefined : 0;
}

/** The end of the drive from a customer who has had his name since `named`, ms, if another one is named now. */
function endOfDriveFromNamed(facts: VisitFacts, named: number): number | undefined {
  const { here, livesFar, now, tests } = facts;
  const since = here && arrivalAtNewHouse(facts, here);
  if (since !== undefined) return since;
  // The next customer may live next door. Without any work since the previous name, he is only entered in advance.
  const hasWalked = !livesFar && timesOfWork(facts).some((time) => time > named);
  if (!isNamedBeforeFirstTest(facts)) return endOfLongest(pausesOf(facts, named, now, hasWalked ? WALK : DRIVE));
  // Whoever got his first test by hand counts as named at that moment.
  if (tests.includes(named)) return endOfLongest(pausesOf(withStays(facts), named));
  return pausesOf(withStays(facts), tests.at(-1) ?? named).at(-1)?.[1] ?? endOfDriveBetweenTests(facts);
}

/**
 * When the customer began who has just been named, ms; 0 if all work so far is his: his name was corrected, or is the
 * first one, and there was no drive before it. `isAdded`: he was added as a new site, which is no correction.
 */
export function startOfNamedNext(facts: VisitFacts, isAdded = false): number {
  const { done, entering, found, named, now, changed = now, tests } = facts;
  const ended = Math.max(...tests.slice(-1), ...done.map(([, to]) => to));
  // If he is entered in advance, only what was typed on his form is his.
  const ahead = Math.max(entering ?? now, ended + 1);
  // The form may have stood open for hours before the name was typed, so that the visit has ended meanwhile.
  const from = endOfDriveBetweenStays(facts) ?? pausesOf(facts, entering ?? changed, changed, VISIT_LENGTH).at(-1)?.[1];
  if (from) return from;
  if (named === undefined) {
    if (found !== undefined && now - Math.max(found, ended) >= DRIVE) return ahead;
    return endOfDriveBetweenTests(facts) ?? 0;
  }
  const isCorrected = !isAdded && Math.abs(now - named) < CORRECTING && !(tests.at(-1)! >= named);
  if (isCorrected) return 0;
  const since = endOfDriveFromNamed(facts, named);
  return since === undefined || since === now ? ahead : since;
}

/**
 * When the customer began to whom the technician gives the latest test by hand, ms: after the longest pause of 20 minutes
 * between that test and the one before it. Without any, he may live next door: then he begins after the last pause of 8
 * minutes before his nameplate was typed, or else after the longest one. If none was typed, he begins with his test.
 * `plate`: when the nameplate was typed.
 */
export function startOfGiven({ named = -Infinity, tests, ...facts }: VisitFacts, plate = Infinity): number {
  const [before, taken] = [tests.at(-2), tests.at(-1)!];
  const begun = Math.min(taken, ...facts.done.map(([from]) => from));
  // Whoever got this test by hand loses all that came with it.
  if (before === undefined && named === taken) return begun;
  // Without an earlier test, the present customer may have been entered in advance.
  const from = before ?? (named < taken ? Math.max(named, begun) : begun);
  const since = endOfLongest(pausesOf({ ...facts, tests }, from, taken));
  if (since !== undefined) return since;
  if (before === undefined) return begun;
  const isTyped = plate > before && plate <= taken;
  const pauses = isTyped ? pausesOf({ ...facts, tests }, before, plate, 0) : [];
  return pauses.findLast(([left, next]) => next - left >= WALK)?.[1] ?? endOfLongest(pauses) ?? taken;
}

/** When the technician came to the house of the latest test, ms: after the last pause before it. */
export const arrivalAtTested = (facts: VisitFacts): number => pausesOf(facts, -Infinity, facts.tests.at(-1)).at(-1)![1];

/**
 * The stays since then in which something was entered besides a customer's name: that may have been typed at the
 * previous customer's house.
 */
export function workingStaysSince({ done, stays, tests }: VisitFacts, since: number): Stay[] {
  const entries = [...tests.map((time): Span => [time, time]), ...done];
  return stays
    .filter(({ to }) => to >= since)
    .map((stay) => ({ ...stay, from: Math.max(stay.from, since) }))
    .filter(({ from, to }) => entries.some(([begun, ended]) => ended >= from && begun <= to));
}

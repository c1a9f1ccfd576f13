/*
 * Checks how phone positions become the place of a site and its system, and how they add up to
 * stays. Most cases build records with `job`, whose `test` saves a test and at once answers the
 * callback of `placeWithTest` with a position. An ordinary project only gets places, while one
 * under `STAGING` also collects stays. Times there are tiny numbers, since only their order
 * counts.
 */
import { expect, it } from 'vitest';
import { globalVarsForTests } from '../for-tests';
import { guessPlace, hasLeft, isGuessed, noteStay, placeWithTest } from './on-site';
import { STAGING, type ProjectRecord, type SiteRecord } from '../records';

const OFFICE = { latitude: 41.3, longitude: -81.7 };
const HOUSE = { latitude: 41.5, longitude: -81.6 };
/**
 * Only 0.001 degrees from `HOUSE`, which must count as the same stay; the other places are at
 * least 0.1 degrees apart and must count as far.
 */
const NEXT_DOOR = { latitude: 41.501, longitude: -81.601 };
const OTHER_HOUSE = { latitude: 41.4, longitude: -81.6 };

/** The address that the phone has looked up where it was, or another. */
const lookedUp = (address: string): SiteRecord => ({
  googleAddress: '1 Main Street Cleveland OH 44101',
  location: { address, city: 'Cleveland', state: 'OH', zip: '44101', country: 'USA' },
});

function job(site: SiteRecord = {}, project = 'job') {
  const { globals: vars } = globalVarsForTests();
  const tests: { timestamp_created: number; testInfo: Record<string, unknown> }[] = [];
  vars.projects[project] = { siteKey: project, equipmentKey: project, tests };
  vars.sites[project] = site;
  const system = (vars.equipment[project] = {});
  const test = (here: typeof HOUSE, timestamp_created = Date.now()) => {
    // The test has to be in the list first: under `STAGING`, `placeWithTest` takes the time of the
    // last one and later ignores a position whose time it can't find.
    tests.push({ timestamp_created, testInfo: {} });
    // No callback comes back once an ordinary project's site and system are both placed and the
    // site isn't a guess.
    placeWithTest(vars, project)?.(here);
  };
  return { site, system, test, vars };
}

it('places a system and its site with the first test, and moves neither later', () => {
  const { site, system, test } = job();
  test(HOUSE);
  test(OTHER_HOUSE);
  expect([site, system]).toEqual([HOUSE, HOUSE]);
});

it.each<[string, SiteRecord, guess: typeof HOUSE | undefined, address: string, place: typeof HOUSE]>([
  ['drops the address of the office, where the project was begun', lookedUp('1 Main Street'), OFFICE, '', HOUSE],
  ['keeps one that was looked up at the door', lookedUp('1 Main Street'), NEXT_DOOR, '1 Main Street', HOUSE],
  ['keeps a typed one', lookedUp('4 Elm Street'), OFFICE, '4 Elm Street', HOUSE],
  [
    'moves nothing that was placed by hand',
    { ...lookedUp('1 Main Street'), ...OFFICE },
    undefined,
    '1 Main Street',
    OFFICE,
  ],
])('the first test %s', (_, site, guess, address, place) => {
  if (guess) guessPlace(site, guess);
  const { system, test } = job(site);
  test(HOUSE);
  expect(site).toMatchObject({ ...place, location: { address } });
  // In the last row the system still gets `HOUSE`, because site and system are judged separately.
  expect([isGuessed(site), system]).toEqual([false, HOUSE]);
});

it('leaves a house where it is, also when the next customer of the quick tests may have been tested', () => {
  const { site, system, test, vars } = job({}, STAGING);
  test(HOUSE, 1);
  test(NEXT_DOOR, 2);
  // The second position is near, so it replaces the coordinates and moves `to` from 1 to 2, but
  // `from` stays 1.
  expect(vars.projects[STAGING].stays).toEqual([{ ...NEXT_DOOR, from: 1, to: 2 }]);
  test(OTHER_HOUSE, 3);
  expect([site, system]).toEqual([HOUSE, HOUSE]);
  expect(vars.projects[STAGING].stays![1]).toEqual({ ...OTHER_HOUSE, from: 3, to: 3 });
});

it('knows when the technician has gone', () => {
  const { test, vars } = job();
  // Before any test the elapsed time is NaN, which is never greater than `ON_SITE`.
  const seen = [hasLeft(vars, 'job')];
  for (const minutes of [90, 30]) {
    test(HOUSE, Date.now() - minutes * 60_000);
    seen.push(hasLeft(vars, 'job'));
  }
  expect(seen).toEqual([false, true, false]);
});

it('the first test of a system that was placed before puts right where its new site was guessed', () => {
  const site: SiteRecord = {};
  guessPlace(site, OFFICE);
  const { system, test } = job(site);
  Object.assign(system, HOUSE);
  test(HOUSE);
  expect(site).toMatchObject(HOUSE);
});

it("places nobody by a later test, which may be the next customer's, and knows between which two he drove there", () => {
  const { site, system, test, vars } = job({}, STAGING);
  // The phone didn't know where it was.
  vars.projects[STAGING].tests!.push({ timestamp_created: 1, testInfo: {} });
  // These tests get the times 2, 3 and 4. The first in the list has time 1, so none of them may
  // place the records.
  for (const [index, here] of [HOUSE, OTHER_HOUSE, OTHER_HOUSE].entries()) test(here, index + 2);
  expect([site, system]).toEqual([{}, {}]);
  expect(vars.projects[STAGING].stays).toMatchObject([
    { from: 2, to: 2 },
    { from: 3, to: 4 },
  ]);
});

it('a place that is found once the next customer has begun is not his', () => {
  const { site, vars } = job({}, STAGING);
  const testInfo: Record<string, unknown> = {};
  vars.projects[STAGING].tests!.push({ timestamp_created: 1, testInfo });
  const place = placeWithTest(vars, STAGING)!;
  // Naming another system takes the test away from the present customer between the request and
  // the answer.
  testInfo['equipmentKey'] = 'staging_1';
  place(HOUSE);
  expect([site, vars.projects[STAGING].stays]).toEqual([{}, undefined]);
});

it("what is only written far from the last house begins no stay, and what comes late doesn't shorten one", () => {
  const project: ProjectRecord = {};
  noteStay(project, HOUSE, 10, [5]);
  // Without `begun` the earliest start is Infinity, so no stay is added.
  noteStay(project, OTHER_HOUSE, 20);
  noteStay(project, HOUSE, 8);
  expect(project.stays).toEqual([{ ...HOUSE, from: 5, to: 10 }]);
  // 5 lies before the end of the last stay, 10, and is ignored; the earlier of 25 and 28 begins
  // the new one.
  noteStay(project, OTHER_HOUSE, 30, [5, 25, 28]);
  expect(project.stays?.[1]).toEqual({ ...OTHER_HOUSE, from: 25, to: 30 });
});

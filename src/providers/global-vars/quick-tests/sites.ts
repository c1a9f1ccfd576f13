import { isNamed } from '../names';
import {
  countRecords,
  earlierSystemsAt,
  isOfPastVisit,
  newEarlierKey,
  othersAtSite,
  testsOf,
  type Records,
} from './quick-tests';
import { defaultSite } from '../record-defaults';
import { STAGING } from '../records';
import { move } from './record-keys';

/*
 * The sites of the quick tests' customers: how long they are kept, and under which keys. That of the present customer is
 * "staging" or a saved site.
 */

/** The key of a customer's site. If he is a past one, it becomes one of the saved sites: he is served again. */
export function savedSite(vars: Records, siteKey: string): string {
  if (!isOfPastVisit(siteKey)) return siteKey;
  const key = vars.newKey();
  const { customers_without_test: others = {} } = vars.projects[STAGING];
  move(vars, 'sites', siteKey, key);
  delete vars.sites[siteKey];
  nameSite(vars, key);
  for (const systemKey of earlierSystemsAt(vars, siteKey)) vars.equipment[systemKey].siteKey = key;
  if (siteKey in others) others[key] = others[siteKey];
  delete others[siteKey];
  return key;
}

/** A name that the app gives is no change that has to be sent. */
function nameSite(vars: Records, key: string): void {
  const nameIt = () => (vars.sites[key].site_name ||= `Site ${countRecords(vars.sites)}`);
  vars.recordKeeper.records.changeQuietly(vars, 'sites', key, nameIt);
}

/**
 * Moves the quick tests' site to a key of its own. It becomes one of the saved sites if other projects were begun
 * there, or if `isListed` says so.
 */
export function moveSite(vars: Records, isListed = false): string {
  const { projects } = vars;
  const others = othersAtSite(vars);
  const key = isListed || others.length ? vars.newKey() : newEarlierKey(vars);
  if (!vars.sites[STAGING]) vars.sites[STAGING] = defaultSite();
  move(vars, 'sites', STAGING, key);
  const { records } = vars.recordKeeper;
  if (isListed) nameSite(vars, key);
  for (const other of others) records.changeQuietly(vars, 'projects', other, () => (projects[other].siteKey = key));
  return key;
}

/** Deletes a past customer's site if no system is left there. */
export function dropSite(vars: Records, place: string): void {
  if (isOfPastVisit(place) && !earlierSystemsAt(vars, place).length) delete vars.sites[place];
}

/** Customers without a test who are kept, the latest ones: whoever saves no tests would have one more at each house. */
const KEPT = 20;

/**
 * Keeps the previous customer if he has a name and no test: one that was ascribed to somebody else may be given to him.
 * Not if his name was only corrected (`since` is 0), or if he went along with a project (Infinity).
 */
export function noteWithoutTest(vars: Records, place: string, since: number): void {
  const project = vars.projects[STAGING];
  const { [STAGING]: given, ...others } = project.customers_without_test ?? {};
  const isLeft = since > 0 && since < Infinity && isNamed(vars.sites[place]);
  const served = given ?? others[place] ?? (isLeft ? since : undefined);
  if (served && !testsOf(vars, ...earlierSystemsAt(vars, place)).length) others[place] = served;
  else delete others[place];
  const latestFirst = Object.keys(others).sort((one, other) => others[other] - others[one]);
  for (const key of latestFirst.slice(KEPT)) {
    delete others[key];
    dropSite(vars, key);
  }
  if (Object.keys(others).length) project.customers_without_test = others;
  else delete project.customers_without_test;
}

import { earlierSystemsAt, systemAtVisit, testsOf, visitOf, type Records } from './quick-tests';
import { isRecord, STAGING, type StoredTest } from '../records';
import { filesOf, takenAt } from '../system-photos';

/* When the systems of the quick tests' customers were tested and photographed. */

/** ms */
export const timeOf = ({ timestamp_created }: StoredTest): number => Number(timestamp_created);

export const photoTimesOf = (vars: Records, systemKey: string): number[] =>
  filesOf(systemAtVisit(vars, systemKey))
    .map(takenAt)
    .filter((time) => time > 0);

/**
 * The systems of the present visit. A test that was given to the customer by hand may be of an earlier one: then others
 * were tested since.
 */
function systemsOfVisit(vars: Records): string[] {
  const systemKeys = [STAGING, ...earlierSystemsAt(vars, STAGING)];
  const { tests = [] } = vars.projects[STAGING] ?? {};
  const other = tests.findLast(({ testInfo }) => isRecord(testInfo) && !systemKeys.includes(visitOf(testInfo)));
  const isEarlier = (systemKey: string): boolean =>
    !!other &&
    !!vars.equipment[systemKey]?.customer_given &&
    testsOf(vars, systemKey).some((test) => timeOf(test) < timeOf(other));
  return systemKeys.filter((systemKey) => !isEarlier(systemKey));
}

/** When the present customer's systems were tested, and photographed, ms, in order. */
export function timesAtSite(vars: Records): { tests: number[]; photos: number[] } {
  const systemKeys = systemsOfVisit(vars);
  const inOrder = (times: number[]) => times.sort((one, other) => one - other);
  return {
    tests: inOrder(
      testsOf(vars, ...systemKeys)
        .map(timeOf)
        .filter((time) => time > 0),
    ),
    photos: inOrder(systemKeys.flatMap((systemKey) => photoTimesOf(vars, systemKey))),
  };
}

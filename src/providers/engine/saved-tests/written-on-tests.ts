import { isRecord, type StoredTest } from '../../global-vars/records';
import { linesTogether } from '../../global-vars/storing/lines-together';

/** "… 12/29/2026, 7:35:07 PM", as each phone's language writes it. */
const TIME = / (\d+\D+){5}\d+\W*([ap]\W*m\W*)?$/i;
const GIVEN = ['Gas Furnace Test Results -', 'Duct Test -'];

/** Whether somebody has typed a title in place of the one that each test gets. */
function hasOwnTitle({ test_name = '', type = '' }: StoredTest): boolean {
  const beginning = test_name.replace(TIME, '');
  const isGiven = beginning !== test_name && [type, ...GIVEN].includes(beginning.replace(/, Circuit \d$/, ''));
  return test_name.trim() !== '' && !isGiven;
}

/**
 * A test that takes the place of an earlier one keeps what people have written on that: notes, and a title of their
 * own.
 */
export function withWritten<Test extends StoredTest>(test: Test, earlier: StoredTest | undefined): Test {
  if (!isRecord(earlier?.testInfo)) return test;
  const { testInfo = {} } = test;
  const notes = linesTogether(earlier.testInfo['notes'], testInfo['notes'], []);
  const { test_name } = hasOwnTitle(earlier) && !hasOwnTitle(test) ? earlier : test;
  if (notes === (testInfo['notes'] ?? '') && test_name === test.test_name) return test;
  return { ...test, test_name, testInfo: { ...testInfo, ...('test_name' in testInfo && { test_name }), notes } };
}

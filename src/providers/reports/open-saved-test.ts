import type { RAVAzedavo } from '../engine/ravazedavo';
import type { GlobalVars } from '../global-vars/global-vars';
import { isRecord, type StoredTest } from '../global-vars/records';
import type { Navigation } from '../navigation/navigation';

export interface OpenTestNeeds {
  vars: GlobalVars;
  /** Given if the engine is to take over the answers of the active project's forms. */
  engine?: Pick<RAVAzedavo, 'copyTitle24'>;
  navigation: Pick<Navigation, 'push'>;
}

/** Shows a saved test. Its page gets the test's own state, so that what is changed there is changed for good. */
export async function openSavedTest({ engine, navigation, vars }: OpenTestNeeds, key: string, test: StoredTest) {
  const { test_id, test_name, timestamp_created, type } = test;
  const state = isRecord(test.testInfo) ? test.testInfo : (test.testInfo = {});
  Object.assign(state, { test_id, test_name, timestamp_created, type });
  // A clamp meter's recording has readings of its own.
  if (type === 'Electrical') return navigation.push('DezoradTestPage', { data: state });
  // Only those of the active project: another one's answers would get into the next test.
  if (key === vars.activeProject) engine?.copyTitle24(key);
  await navigation.push('VOZTestPage', { obj: state, project: key });
}

/*
 * Opens a saved test of the active project on its page, together with a map picture of the site.
 */
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isRecord, type ProjectRecord } from '../../../providers/global-vars/records';
import type { Navigation } from '../../../providers/navigation/navigation';
import type { StaticMaps } from '../static-maps';

export type SavedTest = NonNullable<ProjectRecord['tests']>[number];

interface Services {
  vars: GlobalVars;
  navigation: Navigation;
  maps: StaticMaps;
}

/** Shows a saved test of the active project. What is edited there belongs to the stored test. */
export async function openTest({ vars, navigation, maps }: Services, test: SavedTest): Promise<void> {
  const project = vars.projectOf() ?? {};
  // An unusable testInfo is replaced in the test itself, so the page receives the stored object
  // and not a detached one.
  const state = isRecord(test.testInfo) ? test.testInfo : (test.testInfo = {});
  const { test_id, test_name, timestamp_created, type } = test;
  Object.assign(state, { test_id, test_name, timestamp_created, type, notes: project.notes });
  // A stored picture is used only while the project has the coordinates it was made for; otherwise
  // a new one is requested.
  const isCurrent = project.latitude === project.mapImgLatitude && project.longitude === project.mapImgLongitude;
  const key = vars.activeProject ?? '';
  const chartSrc = project.mapImg && isCurrent ? project.mapImg : await maps.getStaticImage(key);
  await navigation.push('VOZTestPage', { obj: state, record_id: '', chartSrc, project: key });
}

import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import type { MapGlobalVars } from '../../../providers/map-state/map-global-vars';
import { positionOf } from '../../../providers/map-state/positions';
import type { Navigation } from '../../../providers/navigation/navigation';

export type SavedTest = NonNullable<ProjectRecord['tests']>[number];

export interface OpenTestNeeds {
  vars: GlobalVars;
  engine: Pick<RAVAzedavo, 'copyTitle24'>;
  map: Pick<MapGlobalVars, 'getStaticImage'>;
  navigation: Navigation;
}

/** How long a map may take before the result opens without it, ms. */
const MAP_WAIT = 1050;

/** Shows a saved test with the picture of its place. */
export async function openSavedTest(needs: OpenTestNeeds, key: string, test: SavedTest): Promise<void> {
  const { engine, navigation, vars } = needs;
  const { test_id, test_name, timestamp_created, type } = test;
  const notes = vars.projects[key]?.notes;
  const info = Object.assign((test['testInfo'] ??= {}), { test_id, test_name, timestamp_created, type, notes });
  const picture = pictureOf(needs, key);
  engine.copyTitle24(key);
  await new Promise((resolve) => setTimeout(resolve, MAP_WAIT));
  await navigation.push('VOZTestPage', { obj: info, record_id: '', chartSrc: picture.address, project: key });
}

/** The kept picture while it shows the project's place; else one that is on its way. */
function pictureOf({ map, vars }: OpenTestNeeds, key: string): { address?: string } {
  const picture: { address?: string } = {};
  const project = vars.projects[key];
  const records = [project, vars.equipmentOf(key), vars.siteOf(key)];
  const { latitude, longitude, mapImg, mapImgLatitude, mapImgLongitude } = project ?? {};
  const current = !!mapImg && same(latitude, mapImgLatitude) && same(longitude, mapImgLongitude);
  if (current || !records.some((record) => positionOf(record))) {
    if (records.some((record) => record?.latitude || record?.longitude)) picture.address = mapImg;
  } else {
    void map.getStaticImage(key).then((address) => (picture.address = address));
  }
  return picture;
}

/** Also when one of the two stands as text. */
const same = (a?: number, b?: number): boolean => String(a ?? '') === String(b ?? '');

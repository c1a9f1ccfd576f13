import type { Subscription } from 'rxjs';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Navigation } from '../../../providers/navigation/navigation';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { MeasuringNeighbours } from './neighbours';

/** How long a map may take before the result opens without it, ms. */
const MAP_WAIT = 1050;

interface NoticeNeeds {
  engine: RAVAzedavo;
  globalVars: GlobalVars;
  navigation: Navigation;
  dialogs: Dialogs;
  neighbours: MeasuringNeighbours;
}

/** Says that a test has been saved, and shows it on request. The newest page that listens is the one that answers. */
export const answerSaves = (needs: NoticeNeeds): Subscription => needs.engine.save.subscribe(() => void answer(needs));

async function answer(needs: NoticeNeeds): Promise<void> {
  const { engine, dialogs } = needs;
  if (engine.testsComplete) return dialogs.tell('Record Complete', 'The record has been saved.');
  const chosen = await dialogs.ask('Measurements Saved', 'The active measurements and calculations have been saved.', [
    'Dismiss',
    'View',
  ]);
  if (chosen) engine.testsComplete = false;
  if (chosen === 'View') await showNewestTest(needs);
}

async function showNewestTest(needs: NoticeNeeds): Promise<void> {
  const { engine, globalVars, navigation } = needs;
  const project = globalVars.projectOf();
  const test = engine.savedTest ?? project?.tests?.at(-1);
  let info: Record<string, unknown> = {};
  if (test) {
    const { test_id, test_name, timestamp_created, type } = test;
    info = (test['testInfo'] ??= {}) as Record<string, unknown>;
    Object.assign(info, { test_id, test_name, timestamp_created, type, notes: project?.notes });
  }

  const chartSrc = mapOf(needs);
  await new Promise((resolve) => setTimeout(resolve, MAP_WAIT));
  await navigation.selectTab('home');
  await navigation.push('VOZTestPage', {
    obj: info,
    record_id: '',
    chartSrc: chartSrc.address,
    project: globalVars.activeProject,
  });
}

/** The stored map while the project has not moved since; else one that is on its way. */
function mapOf({ globalVars, neighbours: { mapGlobalVars } }: NoticeNeeds): { address: string } {
  const map = { address: '' };
  const key = globalVars.activeProject ?? '';
  const project = globalVars.projects[key];
  if (!project) return map;
  const { mapImg, mapImgLatitude, mapImgLongitude, latitude, longitude } = project;
  if (typeof mapImg === 'string' && mapImg && latitude === mapImgLatitude && longitude === mapImgLongitude)
    map.address = mapImg;
  else
    mapGlobalVars?.getStaticImage(key).then(
      () => (map.address = mapGlobalVars.chartSrc ?? ''),
      () => undefined,
    );
  return map;
}

import type { Subscription } from 'rxjs';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Navigation } from '../../../providers/navigation/navigation';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { openSavedTest } from '../../../providers/reports/open-saved-test';

interface NoticeNeeds {
  engine: RAVAzedavo;
  globalVars: GlobalVars;
  navigation: Navigation;
  dialogs: Dialogs;
}

/** Says that a test has been saved, and shows it on request. The newest page that listens is the one that answers. */
export const answerSaves = (needs: NoticeNeeds): Subscription => needs.engine.save.subscribe(() => void answer(needs));

async function answer(needs: NoticeNeeds): Promise<void> {
  if (await tellOfSave(needs)) await showNewestTest(needs);
}

/** Says that a test has been saved. True when the technician wants to see it. */
export async function tellOfSave({ engine, dialogs }: Pick<NoticeNeeds, 'engine' | 'dialogs'>): Promise<boolean> {
  if (engine.testsComplete) {
    await dialogs.tell('Record Complete', 'The record has been saved.');
    return false;
  }
  const chosen = await dialogs.ask('Measurements Saved', 'The active measurements and calculations have been saved.', [
    'Dismiss',
    'View',
  ]);
  if (chosen) engine.testsComplete = false;
  return chosen === 'View';
}

async function showNewestTest({ engine, globalVars, navigation }: NoticeNeeds): Promise<void> {
  const key = globalVars.activeProject ?? '';
  const test = engine.savedTest ?? globalVars.projects[key]?.tests?.at(-1);
  if (!test) return;
  await navigation.selectTab('home');
  await openSavedTest({ engine, navigation, vars: globalVars }, key, test);
}

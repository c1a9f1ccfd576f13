/*
 * Turns each event on the engine's save stream into a dialog, and the answer View into a visit to
 * the saved test. A complete run gets only a message and ends there. The returned subscription
 * belongs to the caller, and listening lasts until it is ended.
 */
import type { Subscription } from 'rxjs';
import type { Dialogs } from '../dialogs/dialogs';
import type { GlobalVars } from '../global-vars/global-vars';
import type { Navigation } from '../navigation/navigation';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { openSavedTest } from './open-saved-test';

interface NoticeNeeds {
  engine: RAVAzedavo;
  globalVars: GlobalVars;
  navigation: Navigation;
  dialogs: Dialogs;
}

/**
 * Says that a test has been saved, and shows it on request, in the tab named. The newest page that listens is the one
 * that answers.
 */
export const answerSaves = (needs: NoticeNeeds, tab: 'home' | 'project'): Subscription =>
  needs.engine.save.subscribe(() => void answer(needs, tab));

async function answer(needs: NoticeNeeds, tab: 'home' | 'project'): Promise<void> {
  const { engine, dialogs, globalVars, navigation } = needs;
  if (engine.testsComplete) return dialogs.tell('Record Complete', 'The record has been saved.');
  const chosen = await dialogs.ask('Measurements Saved', 'The active measurements and calculations have been saved.', [
    'Dismiss',
    'View',
  ]);
  if (chosen) engine.testsComplete = false;
  const key = globalVars.activeProject ?? '';
  // Without a test named by the engine, the last in the active project's list is taken; if that is
  // missing too, View opens nothing.
  const test = engine.savedTest ?? globalVars.projects[key]?.tests?.at(-1);
  if (chosen !== 'View' || !test) return;
  await navigation.selectTab(tab);
  await openSavedTest({ navigation, vars: globalVars }, key, test);
}

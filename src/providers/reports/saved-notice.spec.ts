/*
 * Sends one save through an engine whose dialogs and navigation are replaced by recorders, and
 * compares what they noted with one line of text. Each row sets the user's answer, whether a run
 * is complete and which test the engine names as saved. Titles, tab and page land in the same
 * list, so a step too many, missing or out of order fails.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../engine/create-engine';
import { SilentDialogs } from '../engine/stand-ins';
import type { Navigation } from '../navigation/navigation';
import { answerSaves } from './saved-notice';

const SAVED = { test_id: 'new', type: 'A/C System Snapshot', testInfo: {} };
const NEWEST = { test_id: 'listed last', type: 'A/C System Snapshot', testInfo: {} };

it.each<{ when: string; answer: string | null; run?: boolean; saved?: typeof SAVED; result: string }>([
  {
    when: 'asked for it',
    answer: 'View',
    saved: SAVED,
    result: 'Measurements Saved, tab home, VOZTestPage new of job',
  },
  // A test before the work that is taken again stands before the one after it.
  {
    when: 'it is unknown which',
    answer: 'View',
    result: 'Measurements Saved, tab home, VOZTestPage listed last of job',
  },
  { when: 'dismissed', answer: 'Dismiss', saved: SAVED, result: 'Measurements Saved' },
  { when: 'tapped away', answer: null, saved: SAVED, result: 'Measurements Saved' },
  { when: 'a whole run was saved', answer: 'View', run: true, saved: SAVED, result: 'Record Complete' },
])('a saved test is announced, and shown: $when', async ({ answer, run = false, saved, result }) => {
  const { engine, globals: globalVars } = createEngine();
  globalVars.projects['job'] = { tests: [SAVED, NEWEST] };
  globalVars.activeProject = 'job';
  const done: string[] = [];
  const dialogs = new SilentDialogs();
  dialogs.tell = async (title) => void done.push(title);
  // Gives the row's answer only if the dialog has such a button; otherwise the result is null, as
  // when it is tapped away.
  dialogs.ask = async (title, _text, buttons) => (
    done.push(title),
    buttons.find((button) => button === answer) ?? null
  );
  const navigation = {
    selectTab: async (tab: string) => void done.push(`tab ${tab}`),
    push: async (page: string, { obj, project }: { obj: { test_id: string }; project: string }) =>
      void done.push(`${page} ${obj.test_id} of ${project}`),
  } as unknown as Navigation;
  answerSaves({ engine, globalVars, navigation, dialogs }, 'home');
  // Must stand before the save is sent, since both fields are read in response to it.
  Object.assign(engine, { testsComplete: run, savedTest: saved });
  engine.save.next(true);
  // The answer runs on through several awaits after next has returned; setImmediate lets these
  // finish before the list is read.
  await new Promise(setImmediate);
  expect(done.join(', ')).toBe(result);
});

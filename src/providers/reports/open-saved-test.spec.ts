/*
 * Runs `openSavedTest` against a real engine and a stubbed navigation that records what it is
 * asked to show, checking the page's parameters and what the engine takes over.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../engine/create-engine';
import { openSavedTest } from './open-saved-test';

/**
 * Stored with both projects, so the expected "Ran well" proves that the notes come from the test
 * itself.
 */
const NOTES = 'Side gate is locked';

it('shows each test with its own notes', async () => {
  const { engine, globals: vars } = createEngine();
  const shown: unknown[] = [];
  const navigation = { push: async (_page: string, params: unknown) => void shown.push(params) };
  vars.projects = { job: { notes: NOTES, equipmentKey: 'unit', siteKey: 'house' }, staging: { notes: NOTES } };
  vars.sites['house'] = { location: { city: 'Akron' } };
  vars.activeProject = 'staging';
  const test = () => ({ test_id: 'one', test_name: 'Test Out', testInfo: { notes: 'Ran well' } });

  await openSavedTest({ engine, navigation, vars }, 'job', test());
  // What the next test is saved with.
  expect(engine.title24.project_information['city']).toBeFalsy();
  await openSavedTest({ engine, navigation, vars }, 'staging', test());
  expect(shown).toMatchObject([
    { project: 'job', obj: { test_id: 'one', test_name: 'Test Out', notes: 'Ran well' } },
    { project: 'staging', obj: { notes: 'Ran well' } },
  ]);

  // With "job" active, opening the same test now copies its answers, including the city of its
  // site. Before, the city had to stay empty because "staging" was active.
  vars.activeProject = 'job';
  await openSavedTest({ engine, navigation, vars }, 'job', test());
  expect(engine.title24.project_information['city']).toBe('Akron');
});

// No engine is passed, which the function allows.
it('shows what a clamp meter has recorded', async () => {
  const { globals: vars } = createEngine();
  let shown = '';
  const navigation = { push: async (page: string) => void (shown = page) };
  await openSavedTest({ navigation, vars }, 'staging', { type: 'Electrical', testInfo: { max: '12.4' } });
  expect(shown).toBe('DezoradTestPage');
});

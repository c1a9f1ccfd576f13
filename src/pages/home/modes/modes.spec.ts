import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { InfoAnswers, infoBlocks } from './info-forms';
import { RunResults } from './run-results';
import { WorkingCustomer } from './working-customer';

const SITE = {
  customer: { name: 'Ann Whitaker', phone: '5550100', account_number: '7' },
  location: { city: 'Jackson' },
};

function running() {
  const { engine, globals } = createEngine();
  globals.sites = { first: structuredClone(SITE), second: { customer: { name: 'Bo Lind' } } };
  globals.activeSite = 'first';
  return { engine, vars: globals, working: new WorkingCustomer(globals) };
}

it('opens and closes without wiping the site’s customer, also after another site was chosen', () => {
  const { vars, working } = running();
  working.fill();
  working.copyToSite();
  expect(vars.sites['first']).toMatchObject(SITE);
  vars.activeSite = 'second';
  working.fill();
  working.copyToSite();
  expect(vars.sites['second']).toMatchObject({ customer: { name: 'Bo Lind', phone: '' }, location: { city: '' } });
});

it('what is entered for a program reaches the engine and the site', () => {
  const { engine, vars, working } = running();
  const answers = new InfoAnswers(vars, engine, working);
  working.fill();
  const rows = infoBlocks('title24').flatMap(({ rows }) => (typeof rows === 'function' ? rows(answers) : rows));
  const fill = (label: string, value: unknown) => {
    const row = rows.find((each) => each.label === label);
    answers.write(row!.field!, value);
    void (row!.left ?? row!.changed)!(answers, undefined as never);
  };
  fill('City', 'Davis');
  fill('Duct Test', false);
  expect(engine.title24.project_information).toMatchObject({ city: 'Davis', duct_test: false });
  expect(vars.sites['first']).toMatchObject({
    location: { city: 'Davis' },
    title24_project_information: { city: 'Davis', duct_test: false },
  });
});

it('deletes the very record that was shown, and keeps the run oldest first', async () => {
  const { engine, vars } = running();
  const { store } = engine.collaborators;
  const recording = { test_id: 'b', type: 'Electrical' };
  const twin = { ...recording };
  vars.projects = { job: { tests: [twin, recording] } };
  vars.activeProject = 'job';
  vars.testList = [recording];
  await store.set('temporary_test_references', [{ test_id: 'a' }, { test_id: 'b' }, { test_id: 'c' }]);
  await new RunResults(vars, store).remove([recording]);
  expect(vars.projects['job'].tests).toHaveLength(1);
  expect(vars.projects['job'].tests?.[0]).toBe(twin);
  expect([vars.testList, await store.get('temporary_test_references')]).toEqual([
    [],
    [{ test_id: 'a' }, { test_id: 'c' }],
  ]);
});

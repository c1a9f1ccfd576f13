import { expect, it } from 'vitest';
import { createEngine } from '../../providers/engine/create-engine';
import { ProjectRecords } from '../../providers/global-vars/project-records';
import type { FormServices, SubmitStep } from './form';
import { submitForm } from './submit-form';

/** Two customers' projects, the first of them active, and what a submission does, in its order. */
function twoProjects() {
  const { engine, globals } = createEngine();
  globals.projects = { one: { siteKey: 'a', equipmentKey: 'a' }, two: { siteKey: 'b', equipmentKey: 'b' } };
  globals.sites = { a: {}, b: {} };
  globals.equipment = { a: {}, b: {} };
  globals.activeProject = 'one';
  const done: string[] = [];
  globals.storeProjectStructure = async () => !!done.push('stored');
  const rules = {
    checkMissing: () => false,
    checkRequired: () => false,
    // The project is written out as text at this moment. A flag set only after validation would
    // therefore be absent from the entry.
    validateProject: () => void done.push(`validated ${JSON.stringify(globals.projects['two'])}`),
  };
  const services = { vars: globals, engine, rules } as unknown as FormServices;
  const records = new ProjectRecords(globals, 'two');
  return {
    globals,
    done,
    records,
    // Without an argument `submit` is undefined, and submitForm takes its default steps.
    submit: (submit?: SubmitStep[]) =>
      submitForm({ section: 'job_site.customer_information', submit }, records, services),
  };
}

it('writes into the records of its own project, also where they have gaps or are replaced meanwhile', () => {
  const { globals, records } = twoProjects();
  records.write('site.customer.first_name', 'Ann');
  // The whole site record is replaced, so the next read passes only if the path is followed from
  // the globals again.
  globals.sites['b'] = { customer: { first_name: 'Bea' } };
  expect(records.read('site.customer.first_name')).toBe('Bea');
  records.write('site.location.zip', '02139');
  expect(globals.sites).toEqual({ a: {}, b: { customer: { first_name: 'Bea' }, location: { zip: '02139' } } });
  delete globals.sites['b'];
  expect(records.read('site.location.zip')).toBeUndefined();
});

it('flags the section of its own project before it is judged and stored', async () => {
  const { done, submit } = twoProjects();
  expect(await submit()).toBe(true);
  expect(done).toEqual([expect.stringContaining('"customer_information_submitted":true'), 'stored']);
});

it('keeps the form open, with nothing done, when a check before it fails', async () => {
  const { done, submit, globals } = twoProjects();
  // The named steps stand after the failing one, so neither the log nor the project may show a
  // trace of them.
  expect(await submit([async () => false, 'flag', 'validate', 'store'])).toBe(false);
  expect(done).toEqual([]);
  expect(globals.projects['two']).toEqual({ siteKey: 'b', equipmentKey: 'b' });
});

/*
 * These tests run the customer forms, the program information forms and the run's list of tests
 * against a real engine with its global variables, mostly without any page. Values typed into the
 * working customer or written through the answers are looked up again where they must arrive: in
 * the site, the project, the engine or the store. The tests set the active site and project
 * themselves, because the code under test finds its records through those two keys. Tests that
 * switch sites or edit step by step depend on the order of filling and copying, since a copy goes
 * to the site that was filled last.
 */
import { expect, it, vi } from 'vitest';
import { storedDate } from '../../../components/entries/date-text';
import { createEngine } from '../../../providers/engine/create-engine';
import { takeProjectAnswers } from '../../../providers/engine/saved-tests/program-copies';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { customerName, customerOf } from '../../../providers/reports/report-records';
import { fillDates, InfoAnswers, infoBlocks } from './info-forms';
import { RunResults } from './run-results';
import { WorkingCustomer } from './working-customer';

/**
 * Shared by the tests, so it is cloned before use and stays as written. The account number has no
 * entry in the working customer and must survive each copy back.
 */
const SITE = {
  customer: { name: 'Ann Whitaker', phone: '5550100', account_number: '7' },
  location: { city: 'Jackson' },
};

/**
 * Gives each test its own engine, variables and working customer. The second site has just a name,
 * with neither phone nor location, so that blanks and missing parts get tested too.
 */
function running() {
  const { engine, globals } = createEngine();
  globals.sites = { first: structuredClone(SITE), second: { customer: { name: 'Bo Lind' } } };
  globals.activeSite = 'first';
  return { engine, vars: globals, working: new WorkingCustomer(globals) };
}

// Nothing was typed in any of the three rounds, so nothing may be written, not even an empty phone
// or location into the second site.
it('opens and closes without changing a site, also after another one was chosen or the customer edited elsewhere', () => {
  const { vars } = running();
  // Each round makes a new working customer. Its first filling has no earlier site to copy to, so
  // that copy ends without writing.
  const openAndClose = () => {
    const before = structuredClone(vars.sites);
    const working = new WorkingCustomer(vars);
    working.fill();
    working.copyToSite();
    expect(vars.sites).toEqual(before);
  };
  openAndClose();
  // Written straight into the site, as another page would do it. The next filling must take this
  // phone over instead of putting the old one back.
  vars.sites['first'].customer!.phone = '5550199';
  openAndClose();
  vars.activeSite = 'second';
  openAndClose();
  // The second site has no phone, so the blank must replace the one left over from the first site.
  expect(vars.customer).toMatchObject({ name: 'Bo Lind', phone: '' });
});

// The active site changes before the second filling. That filling first copies back, and still to
// the first site, whose key it holds until the copy is done. The email differs from the blank it
// was filled with and is written; the account number and the location stay untouched.
it('keeps what was typed for the site it was typed for', () => {
  const { vars, working } = running();
  working.fill();
  vars.customer.email = 'ann@example.com';
  vars.activeSite = 'second';
  working.fill();
  expect(vars.sites).toEqual({
    first: { ...SITE, customer: { ...SITE.customer, email: 'ann@example.com' } },
    second: { customer: { name: 'Bo Lind' } },
  });
});

// Each row has the project's type, the customer as stored before, and the customer expected after
// the typing. A name kept in two fields stays in two, one kept whole stays whole, and the last
// name beside a company's name is left alone.
it.each([
  ['Gas Furnace Test', { first_name: 'Ann', last_name: 'Whitaker' }, { first_name: 'Mary Ann', last_name: 'Lee' }],
  ['efficiency', { name: 'Ann Whitaker' }, { name: 'Mary Ann Lee' }],
  ['efficiency', { first_name: 'Ann', last_name: 'Whitaker' }, { first_name: 'Mary Ann', last_name: 'Lee' }],
  // A company, and whom to ask for there.
  ['Gas Furnace Test', { name: 'Ann Whitaker', last_name: 'Fox' }, { name: 'Mary Ann Lee', last_name: 'Fox' }],
])('in a project of "%s", the name stands where its form shows it: %o', (specialProjectType, before, after) => {
  const { vars, working } = running();
  vars.projects['job'] = { specialProjectType, siteKey: 'first' };
  vars.activeProject = 'job';
  vars.sites['first'] = { customer: before };
  working.fill();
  expect(vars.customer.name).toBe('Ann Whitaker');
  // Copies after each step, as while typing. Whether the name is split was settled when the
  // entries were filled, so the empty text in between does not change the form. The last step,
  // "Mary Ann Lee", splits into "Mary Ann" and "Lee".
  for (const typed of ['', 'Mary', 'Mary Ann ', 'Mary Ann Lee']) {
    vars.customer.name = typed;
    working.copyToSite();
  }
  expect(vars.sites['first'].customer).toEqual(after);
});

// The corrected name and phone are read back through the functions that reports use, so the test
// holds whichever fields the name is kept in.
it.each(['Title 24 - AOR', 'VUZO IEMF'])('what is corrected here in a project of "%s" reaches its report', (type) => {
  const { vars, working } = running();
  const project = { specialProjectType: type, siteKey: 'first' };
  vars.projects['job'] = project;
  vars.activeProject = 'job';
  const site = vars.sites['first'];
  working.fill();
  expect(vars.customer).toMatchObject({ name: 'Ann Whitaker', phone: '5550100' });
  Object.assign(vars.customer, { name: 'Bob Jones', phone: '5550177' });
  working.copyToSite();
  const customer = customerOf({ project, site });
  expect([customerName(customer), customer.phone]).toEqual(['Bob Jones', '5550177']);
});

// Looks the rows up by label and goes through their own handlers, so it covers the way from an
// entry to both targets. The city has to reach the site's location as well as the program's
// information.
it('what is entered for a program reaches the engine and the site', () => {
  const { engine, vars, working } = running();
  const answers = new InfoAnswers(vars, engine, working);
  working.fill();
  // Some blocks compute their rows from the answers, others have a fixed list; both kinds end up
  // in one flat list.
  const rows = infoBlocks('title24').flatMap(({ rows }) => (typeof rows === 'function' ? rows(answers) : rows));
  // Writes first and then runs the handler for leaving the entry, or the one for a change if there
  // is none, since the handler passes on what was written. It gets no second argument, so this
  // serves just rows that do without it.
  const fill = (label: string, value: unknown) => {
    const row = rows.find((each) => each.label === label);
    answers.write(row!.field!, value);
    void (row!.left ?? row!.changed)!(answers, undefined as never);
  };
  fill('City', 'Davis');
  // False is an answer here and must arrive as false, not be dropped like an empty entry.
  fill('Duct Test', false);
  expect(engine.title24.project_information).toMatchObject({ city: 'Davis', duct_test: false });
  expect(vars.sites['first']).toMatchObject({
    location: { city: 'Davis' },
    title24_project_information: { city: 'Davis', duct_test: false },
  });
});

// The columns after the program are a field the project has already answered, one that is answered
// now, and one that belongs to the house and therefore goes to the site.
it.each([
  ['Title 24 - AOR', 'title24', 'rater', 'permit_number', 'client_name'],
  ['Energy Star', 'energystar', 'contractor_name', 'contractor_company', 'house_plan'],
] as const)('in a project of "%s" it is answered in its own forms, too', (type, program, first, second, ofHouse) => {
  const { engine, vars, working } = running();
  const job = (vars.projects['job'] = { specialProjectType: type, siteKey: 'first', notes: 'Ring twice.' });
  vars.activeProject = 'job';
  const answers = new InfoAnswers(vars, engine, working);
  const form = { [first]: 'Ann' };
  Object.assign(job, { [program]: { project_information: form } });
  // Comes after the form was put into the project and before the first reading, which must find
  // "Ann" there.
  takeProjectAnswers(engine);
  expect(answers.read(`${program}.${first}`)).toBe('Ann');
  answers.write(`${program}.${second}`, '77');
  answers.write(`${program}.${ofHouse}`, 'Bo');
  // The notes are the project's own: the old text is read through the answers, and the added line
  // must land in the job.
  if (program === 'title24') answers.write('title24.notes', `${answers.read('title24.notes')}\nBelt is worn.`);
  // The object from above is checked itself, so the writing must have gone into the project's
  // record and not into a copy. The exact comparison also shows that the house's field stayed out
  // of it.
  expect(form).toEqual({ [first]: 'Ann', [second]: '77' });
  expect(vars.sites['first']).toMatchObject({ [program]: { project_information: { [ofHouse]: 'Bo' } } });
  expect(job.notes).toBe(program === 'title24' ? 'Ring twice.\nBelt is worn.' : 'Ring twice.');
});

// Two choices follow each other. The second must set the first one's tick to false, and the
// project starts without any record for the program, so writing has to create it.
it('the organization that is chosen there is ticked in the project, whose report prints it', () => {
  const { engine, vars, working } = running();
  const job: ProjectRecord = { specialProjectType: 'Energy Star', siteKey: 'first' };
  vars.projects['job'] = job;
  vars.activeProject = 'job';
  const answers = new InfoAnswers(vars, engine, working);
  for (const one of ['acca', 'advanced-energy']) answers.write('energystar.credentialed', one);
  expect(job.energystar?.project_information).toMatchObject({
    credentialed_acca: false,
    credentialed_advanced_energy: true,
  });
});

it('an entered date stays, also overnight and after a restart; one that was filled in follows the day', () => {
  // Just the date is faked, so timers keep running. Months count from zero: 4 is May.
  vi.useFakeTimers({ now: new Date(2026, 4, 4, 9), toFake: ['Date'] });
  try {
    const { engine } = running();
    fillDates(engine);
    // A date that was filled in does not count as typed, so there is nothing to hold yet.
    expect(engine.heldReadings()).toBeUndefined();
    engine.title24.project_information.permit_date = storedDate('2026-04-20');
    vi.setSystemTime(new Date(2026, 4, 5, 9));
    fillDates(engine);
    const dates = { job_date: storedDate('2026-05-05'), permit_date: storedDate('2026-04-20') };
    expect(engine.title24.project_information).toMatchObject(dates);
    // The exact comparison shows that no other date was filled in for this program.
    expect(engine.energystar.project_information).toEqual({ job_date: dates.job_date });

    // What is held on May 5 goes into a new engine on May 6: the permit date stays April 20, while
    // the job date moves on to May 6.
    const held = engine.heldReadings();
    vi.setSystemTime(new Date(2026, 4, 6, 9));
    const { engine: restarted } = running();
    restarted.typedReadings.take(held!);
    fillDates(restarted);
    expect(restarted.title24.project_information).toMatchObject({ ...dates, job_date: storedDate('2026-05-06') });
  } finally {
    // Also runs when an expectation fails, so that later tests do not get the faked date.
    vi.useRealTimers();
  }
});

// The twin has the same content and stands first in the project, so a search by id or by content
// would delete the wrong one. The run is matched by id instead: of a, b and c, stored oldest
// first, a and c must remain in that order.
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
  // Compares identity, because an equality check would pass for either of the two.
  expect(vars.projects['job'].tests?.[0]).toBe(twin);
  expect([vars.testList, await store.get('temporary_test_references')]).toEqual([
    [],
    [{ test_id: 'a' }, { test_id: 'c' }],
  ]);
});

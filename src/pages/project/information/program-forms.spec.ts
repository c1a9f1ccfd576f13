/*
 * Checks the forms of the project and its site against the project types that use them.
 * openProject sets up records, services and an engine for one type, and shownRows gives the rows
 * that the form would show there; the tests then compare fields, call a row's handlers or submit
 * the form. The first suite reads the JSON templates from disk, so a field newly required by a
 * template fails here until its form asks for it.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, it, vi } from 'vitest';
import { today } from '../../../components/entries/date-text';
import type { Form } from '../../../components/form/form';
import { submitForm } from '../../../components/form/submit-form';
import { openProject, shownRows } from '../../../components/form/shown-rows.fixture';
import { initialTitle24 } from '../../../providers/engine/state/title24';
import { moveName } from '../../../providers/global-vars/contact';
import { asks, isTitle24Type, PROJECT_KINDS, type ProjectType } from '../../../providers/global-vars/project-types';
import type { CustomerRecord } from '../../../providers/global-vars/records';
import { customerName, customerOf } from '../../../providers/reports/report-records';
import { TITLE24_FORM } from '../../equipment/title24/title24-form';
import { BUILDING_FORM } from '../../sites/building/building-form';
import { CUSTOMER_FORM } from '../../sites/customer/customer-form';
import { UTILITY_FORM } from '../../sites/utility/utility-form';
import { INFORMATION_FORM } from './information-form';

/**
 * The first part is a path into a project template, with dots between the levels; the second is
 * the form that has to cover that section.
 */
const SECTIONS: [string, Form][] = [
  ['project', INFORMATION_FORM],
  ['job_site.customer_information', CUSTOMER_FORM],
  ['job_site.building_information', BUILDING_FORM],
  ['job_site.utility_information', UTILITY_FORM],
];
/**
 * Object.keys gives plain strings, hence the cast. A type added to PROJECT_KINDS is tested without
 * a change here.
 */
const TYPES = Object.keys(PROJECT_KINDS) as ProjectType[];

/**
 * An entry describes a field, or is a branch that holds further entries. The index signature
 * leaves those unknown, which is why the walk below casts at each level.
 */
interface Entry {
  required?: boolean;
  dependency?: unknown;
  [part: string]: unknown;
}

/** What the template of a type cannot do without, in one of its sections. */
function required(type: ProjectType, section: string): string[] {
  // A path relative to the working directory, so the tests have to be started from the root of the
  // repository.
  const file = `src/assets/project_templates/${PROJECT_KINDS[type].template}`;
  const tree = JSON.parse(readFileSync(file, 'utf8')) as Entry;
  // Goes down one level per part: 'job_site.customer_information' leads to tree.job_site, then to
  // its customer_information. A level that is missing becomes an empty object, so a template
  // without the section requires nothing.
  const part = section.split('.').reduce<Entry>((at, key) => (at[key] ?? {}) as Entry, tree);
  // Leaves out fields that depend on another answer, since the project opened here gives none, and
  // the '_submitted' flags, which submitting a form sets and no one types.
  return Object.entries(part)
    .filter(([key, entry]) => (entry as Entry)?.required && !(entry as Entry).dependency && !key.endsWith('_submitted'))
    .map(([key]) => key);
}

// Runs each of the four forms with each project type, so a failure names both the section and the
// type.
describe.each(SECTIONS)('the form of "%s"', (section, form) => {
  it.each(TYPES)('asks %s for everything that its template requires', (type) => {
    const rows = shownRows(form, openProject({ project: { specialProjectType: type } }));
    // Templates know a field by its bare name, so 'project.install_date' is compared as
    // 'install_date'. Headings have no field and give undefined, which does no harm below.
    const asked = rows.map(({ field }) => field?.split('.').at(-1));
    // The form may ask for more than the template requires, and in any order.
    expect(asked).toEqual(expect.arrayContaining(required(type, section)));
  });
});

/** The others ask for a client, or for the owner of the building. */
const ABOUT_CUSTOMER = TYPES.filter((type) => asks(type, 'person') && !isTitle24Type(type));

// Types differ in whether they keep a name in one field or in two, so the test goes by the joined
// texts of the fields rather than by their names.
it.each(ABOUT_CUSTOMER)('shows the quick tests’ customer in a project of "%s", and has the last word', (type) => {
  const site = { customer: { name: 'Ann Whitaker', phone: '0101', email: 'ann@example.com' } };
  // Changes the customer in place, so it has to come before the project is opened with that site.
  moveName(site.customer, type);
  const open = openProject({ project: { specialProjectType: type }, site });
  const { records } = open;
  // Rows without a field, such as headings, drop out through the empty array.
  const fields = shownRows(CUSTOMER_FORM, open).flatMap(({ field }) => field ?? []);
  const texts = () => fields.map((field) => records.read(field)).filter(Boolean);
  expect(texts().join(' ')).toMatch(/^Ann Whitaker (ann@example.com 0101|0101 ann@example.com)$/);
  // A name in one field, 'Ann Whitaker', becomes 'BB'; one in two fields becomes 'B' and 'B',
  // joined as 'B B'. The pattern below takes both. The e-mail address begins with a small letter
  // and is left alone.
  for (const field of fields) records.write(field, String(records.read(field) ?? '').replace(/^Ann.?|Whitaker$/g, 'B'));
  expect(customerName(customerOf(records))).toMatch(/^B ?B$/);
});

/**
 * Parts from which the expected field names are built: billing_ goes in front of them and _primary
 * behind, as in 'billing_city' and 'city_primary'.
 */
const ADDRESS = ['address', 'address2', 'city', 'state', 'zip'];
const PERSON = ['first_name', 'last_name', 'email', 'phone'];
const BILLING = [...ADDRESS, 'country'].map((name) => `billing_${name}`);

// Each row holds a project type, the tick that says the details are the same, and the fields that
// must then disappear.
it.each<[string, keyof CustomerRecord, string[]]>([
  ['efficiency', 'billing_address_same', BILLING],
  ['VUZO IEMF', 'billing_address_same', [...PERSON.map((name) => `property_owner_${name}`), ...BILLING]],
  ['Dozevuz Arezozizave', 'primary_contact_same', [...PERSON, ...ADDRESS].map((name) => `${name}_primary`)],
])('doesn’t ask a customer of "%s" for the same details again once %s is ticked', (specialProjectType, tick, twice) => {
  const fields = (customer: CustomerRecord) =>
    shownRows(CUSTOMER_FORM, openProject({ project: { specialProjectType }, site: { customer } })).map(
      ({ field }) => field,
    );
  const left = fields({ [tick]: true });
  // An exact comparison, in the order of the form: a field that stays, one too many gone or a
  // changed order fails.
  expect(fields({}).filter((field) => !left.includes(field))).toEqual(twice.map((name) => `site.customer.${name}`));
});

// Where the length is twelve, '12345' gets seven zeros in front, spaces are removed, and of
// fifteen digits the last twelve stay. A blank entry becomes empty instead of twelve zeros. The
// last type keeps what was typed.
it.each([
  ['Dozevuz Arezozizave', '12345', '000000012345'],
  ['Dozevuz Arezozizave', '1234 5678 9012 ', '123456789012'],
  ['Dozevuz Arezozizave', ' ', ''],
  ['Vuvaziz Azuvozuv - Mfg', '123456789012345', '456789012345'],
  ['VUZO IEMF', '12345', '12345'],
])('keeps the account of "%s" in the length that the utility knows', (specialProjectType, typed, kept) => {
  const open = openProject({ project: { specialProjectType }, site: { customer: { account_number: typed } } });
  const row = shownRows(UTILITY_FORM, open).find(({ field }) => field === 'site.customer.account_number');
  // Calls the handler for leaving the field directly. A row without one passes too, with the
  // account as it was typed.
  row?.left?.(open.records, open.services);
  expect(open.records.site.customer?.account_number).toBe(kept);
});

// A year of two digits stops the first type, while an empty year does not; the last type takes
// '85' as it is.
it.each([
  ['REDozezu - Low Income', '85', false],
  ['REDozezu - Low Income', '1985', true],
  ['REDozezu - Low Income', '', true],
  ['RAZ', '85', true],
])('a building of "%s" from "%s" is submitted: %s', async (specialProjectType, house_year_built, passes) => {
  const open = openProject({ project: { specialProjectType }, site: { house_year_built } });
  expect(await submitForm(BUILDING_FORM, open.records, open.services)).toBe(passes);
  // The flag may be missing altogether after a refusal, which counts as not submitted.
  expect(open.records.project.building_information_submitted ?? false).toBe(passes);
  expect(open.told).toEqual(passes ? [] : ['Invalid Year']);
});

// The opened project counts as active under the key 'job'; with 'staging' active, submitting it
// must not reach the engine.
it.each([
  ['job', 'Ann'],
  ['staging', undefined],
])('tells the engine of the energy code’s answers only while their project is tested: %s', async (active, client) => {
  const site = { title24: { project_information: { client_name: 'Ann' } } };
  const open = openProject({ project: { specialProjectType: 'Title 24 - AOR' }, site });
  open.globals.activeProject = active;
  for (const form of [UTILITY_FORM, TITLE24_FORM]) {
    // A fresh state for each form, or the name copied by the first would let the second pass
    // without copying anything.
    open.engine.title24 = initialTitle24();
    expect(await submitForm(form, open.records, open.services)).toBe(true);
    expect(open.engine.title24.project_information.client_name || undefined).toBe(client);
  }
});

it('a job that the cloud has already begins with today’s date, and stays as it was sent when it is only looked at', () => {
  const { records, services, globals } = openProject({ project: { specialProjectType: 'Energy Star' } });
  // The undo exists only for a project in sync, so the test has to claim that it is.
  vi.spyOn(globals, 'isSynced').mockReturnValue(true);
  // Taken before the form begins, as the text that must come back at the end.
  const sent = JSON.stringify(records.project);
  const leave = INFORMATION_FORM.begin?.(records, services);
  // Shows that something was filled in; otherwise the comparison at the end would prove nothing.
  expect(records.read('project.energystar.project_information.job_date')).toBe(today());
  leave?.();
  // Compared as JSON because the undo leaves keys with the value undefined, which stringify omits.
  expect(JSON.stringify(records.project)).toBe(sent);
});

// Ticks the box first and then unticks it, so the second round shows that the target returns from
// 350 to 300.
it('moves the airflow target when the energy code asks for another test', () => {
  const open = openProject({ project: { specialProjectType: 'Title 24 - AOR' } });
  const row = shownRows(INFORMATION_FORM, open).find(({ label }) => label === 'Airflow')!;
  for (const [ticked, airflow] of [
    [true, 350],
    [false, 300],
  ] as const) {
    // Written first, since the handler reads the tick from the project and not from an argument.
    open.records.write('project.title24.project_information.airflow', ticked);
    row.changed?.(open.records, open.services);
    expect(open.engine.user_supplied_targets).toMatchObject({ airflow, airflow_minus: 0 });
  }
});

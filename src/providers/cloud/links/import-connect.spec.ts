/*
 * Sends addresses into an ImportConnect and checks what they leave in the records, in the engine's
 * readings and mode, and in the questions put to the user. The engine and the global records are
 * real; the platform, dialogs, cloud and thermostat are mocks. `link` builds an address, `open`
 * pushes it into the `links` subject and runs the fake clock, and the test then reads the shared
 * `vars`, `engine` and `heard`. The groups go from plain documents through the gauge's results to
 * jobs, where identity, test mode, readings and the cloud's answer meet.
 */
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { toUrlSafeBase64 } from '../../../platform/links/url-safe-base64';
import { createEngine } from '../../engine/create-engine';
import { keepTestedUnit } from '../../engine/equipment/earlier-unit';
import { noteMode } from '../../engine/pass/test-mode';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { readAt } from '../../global-vars/answer-paths';
import type { GlobalVars } from '../../global-vars/global-vars';
import { newProjectRecords } from '../../global-vars/new-records';
import { filledIn } from '../../global-vars/own-names.fixture';
import { nextCustomer } from '../../global-vars/quick-tests/next-customer';
import { evacuated } from '../../global-vars/quick-tests/quick-tests';
import type { TestMode } from '../../global-vars/records';
import { ImportConnect } from './import-connect';
import type { ImportNeeds } from './import-needs';

/**
 * Assigned in `beforeEach`, so the helpers below must look at these variables when they are
 * called, not when they are defined. The mocks further down are made once for the module and need
 * clearing instead.
 */
let vars: GlobalVars;
let engine: RAVAzedavo;
let heard: unknown[];
let links: Subject<string>;
let roots: Subject<string>;
/**
 * An empty document by default; a test that needs another text queues it for one call.
 */
const readText = vi.fn(async (_address: string): Promise<string> => '{}');
const cloud = {
  equipmentSearch: vi.fn(async (): Promise<object> => ({ data: [] })),
  saveCustomerSiteEquipment: vi.fn(async () => true),
  files: { sendEvacuationReport: vi.fn(async () => undefined) },
};
const thermostat = { takeAnswer: vi.fn(), activateZevarPredict: vi.fn() };
/**
 * Null stands for a dialog that was left without a button. A test that queues no answer therefore
 * runs the path where nothing is chosen, which has to change as little as "Cancel" does.
 */
const ask = vi.fn(async (..._question: unknown[]): Promise<string | null> => null);
const tell = vi.fn(async () => undefined);

/**
 * `btoa` throws on characters above U+00FF, so documents given to this helper have to stay within
 * that range. The test of the two encodings does its own encoding for this reason.
 */
const base64 = (document: unknown) => toUrlSafeBase64(btoa(JSON.stringify(document)));
/**
 * Takes `json` out and encodes it, while the other arguments go into the query as text. Without
 * `json` the parameter is left out, which is a different case from an empty document `{}`. An
 * argument that is undefined would arrive as the word "undefined", so callers spread optional ones
 * in only when they are set.
 */
const link = (host: string, { json, ...others }: Record<string, unknown> = {}) =>
  `zv://${host}?${new URLSearchParams({ ...others, ...(json !== undefined && { json: base64(json) }) } as Record<string, string>)}`;
/**
 * Runs 600 ms of fake time and lets promises settle on the way. It comes back even when the import
 * still waits for a dialog, the cloud or the restored records, which several tests use to look at
 * the state in between.
 */
async function open(address: string) {
  links.next(address);
  await vi.advanceTimersByTimeAsync(600);
}
/**
 * Looks the project up anew with each call, because a link may have changed which one is active.
 * The empty object lets an expectation fail on its value instead of on a missing record; a value
 * written to it would be lost.
 */
const active = () => vars.projectOf() ?? {};

beforeEach(() => {
  // Comes before the engine and the ImportConnect are made, so that timers they set run on the
  // fake clock.
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  ({ engine, globals: vars } = createEngine());
  vi.spyOn(vars, 'storeProjectStructure').mockResolvedValue(true);
  links = new Subject();
  roots = new Subject();
  heard = [];
  // Collects the documents that the import passes on to its subscribers. Links that fill records
  // are judged by the records instead.
  start().import.subscribe((document) => heard.push(document));
});
/**
 * Builds another ImportConnect on the same records and the same link subject. Called a second time
 * within a test it acts as the app's next start: the records are still there, but whatever the
 * first instance remembered in itself is not. The cast lets the services have just the members
 * listed here.
 */
const start = () =>
  new ImportConnect({
    links: { opened: links },
    navigation: { appRootChanged: roots, closeModals: async () => undefined, selectTab: async () => undefined },
    files: { readText },
    dialogs: { ask, tell },
    vars,
    engine,
    cloud,
    thermostat,
    pageQuery: '',
  } as unknown as ImportNeeds);
// The module's mocks outlive a test, so their calls are cleared; otherwise an expectation such as
// `not.toHaveBeenCalled` would see those of the test before.
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
  vi.restoreAllMocks();
});

// Both forms pass through `btoa`, as no character is above U+00FF, but they differ in length: "ë"
// is the two bytes C3 AB in UTF-8 and the single byte EB in the other form. EB followed by a comma
// is not valid UTF-8, so a reader can tell the second form from the first.
it.each([
  ['UTF-8', (text: string) => String.fromCharCode(...new TextEncoder().encode(text))],
  ['bytes that are characters', (text: string) => text],
])('reads names in %s', async (_, write) => {
  const json = toUrlSafeBase64(btoa(write(JSON.stringify({ name: 'Zoë, Lange Straße' }))));
  await open(`zv://measurements?json=${json}`);
  expect(heard).toEqual([{ name: 'Zoë, Lange Straße' }]);
});

describe('a link from outside', () => {
  const document = { channels: [], properties: [] };

  // A row holds the address and the documents that subscribers should hear. An address that names
  // a file brings nothing, "%25%25" becomes "%%", which lies outside the Base64 alphabet, and
  // valid JSON that is a list or a text is dropped because a document has to be an object. The
  // last row has a fitting argument under the wrong scheme.
  it.each([
    ['an export in a link', link('data', { json: document }), [document]],
    ['a link that names a file', 'zv://data/../../etc/passwd', []],
    ['a link that names a file in its argument', 'zv://data?path=file:///data/secret.json', []],
    ['a text that is no Base64', 'zv://data?json=%25%25', []],
    ['a list', link('data', { json: [1] }), []],
    ['a text', link('data', { json: 'text' }), []],
    ['another scheme', 'https://example.com/?json=e30,', []],
  ])('%s', async (_, address, documents) => {
    // Even the link that is accepted leaves the records as they were: this host only passes its
    // document on. The text of the three tables is compared, so a change deep inside a record
    // shows too.
    const before = JSON.stringify([vars.projects, vars.sites, vars.equipment]);
    await open(address);
    expect(heard).toEqual(documents);
    expect(readText).not.toHaveBeenCalled();
    expect(JSON.stringify([vars.projects, vars.sites, vars.equipment])).toBe(before);
  });

  // `JSON.parse` rejects a text that begins with the byte order mark U+FEFF, so it has to be taken
  // off before parsing. The address goes to the file store whole, unlike those of the zv scheme
  // above, for which no file is read.
  it('reads a file that was opened with the app, also behind a mark', async () => {
    readText.mockResolvedValueOnce('\uFEFF{"channels":[]}');
    await open('content://downloads/7');
    expect(readText).toHaveBeenCalledWith('content://downloads/7');
    expect(heard).toEqual([{ channels: [] }]);
  });

  // The link is held back, not dropped, while the login page is the root, and goes on once another
  // root appears. The other tests emit no root at all, so an unknown root must not hold a link up.
  it('waits while nobody is signed in', async () => {
    roots.next('LoginPage');
    await open(link('data', { json: document }));
    expect(heard).toEqual([]);
    roots.next('TabsPage');
    await vi.advanceTimersByTimeAsync(1);
    expect(heard).toEqual([document]);
  });

  it('that has started the app waits for what was measured before', async () => {
    let restore = () => undefined as void;
    // Replaced after the ImportConnect was built, so the import has to wait for the promise that
    // is there when the link comes.
    vars.restored = new Promise<void>((resolve) => (restore = resolve));
    await open(link('data', { json: document }));
    expect(heard).toEqual([]);
    restore();
    await vi.advanceTimersByTimeAsync(1);
    expect(heard).toEqual([document]);
  });

  it('cannot reach the prototype of a record', async () => {
    // Written as text because `JSON.stringify` would leave out a `__proto__` that an object
    // literal sets. `JSON.parse` makes it an ordinary own key, and copying that key by plain
    // assignment would exchange the target's prototype. The token must therefore not show up by
    // inheritance either, and a source that is a script address is not kept.
    const json = toUrlSafeBase64(btoa('{"__proto__":{"a":1},"callback":{"__proto__":{"token":"x"}},"project":"x"}'));
    await open(`zv://project?json=${json}&source=javascript:alert(1)`);
    expect(({} as Record<string, unknown>)['a']).toBeUndefined();
    expect(active().callback?.token).toBeUndefined();
    expect(active().source).toBeUndefined();
  });
});

describe("the vacuum gauge's results", () => {
  // The report's text is picked so that its ordinary Base64, JVBERj4+Pj8=, has a plus sign and
  // padding, which the URL-safe form writes otherwise. `kept` expects the ordinary form, so the
  // import has to turn the one into the other before it stores the report.
  const results = { et: '0:31:10', dt: '0:10:00', uv: '212', fv: '390', pdf: toUrlSafeBase64(btoa('%PDF>>>?')) };
  const kept = { evacuation_pdf: btoa('%PDF>>>?'), ultimate_vacuum: '212', zephlon_evacuation_completed: true };

  it('go to the active project', async () => {
    await open(link('evacuate', results));
    expect(active()).toMatchObject(kept);
    // The report is sent under the key of the project that got the results, here the one that is
    // active from the start.
    expect(cloud.files.sendEvacuationReport).toHaveBeenCalledWith('staging');
  });

  // With this project type the same fields go into a nested record, and those at the top level of
  // the project stay unset.
  it("go to the partner firm's own record of its project", async () => {
    active().specialProjectType = 'Sarnell';
    await open(link('evacuate', results));
    expect(active().sarnell).toMatchObject(kept);
    expect(active().evacuation_pdf).toBeUndefined();
  });

  // `dt` and `fv` are empty together, which is accepted without a word to the user. A `dt` without
  // its `fv` is refused, as the last row of the next table shows.
  it('may lack those of a decay test', async () => {
    await open(link('evacuate', { ...results, dt: '', fv: '' }));
    expect(active()).toMatchObject(kept);
    expect(tell).not.toHaveBeenCalled();
  });

  // The rows are an empty report, one that is no Base64, one that lacks its last three characters,
  // a link without `dt`, `uv` and `fv`, and a `dt` whose `fv` is empty. The whole link has to be
  // checked before the first field is written, since a half-stored result would mix two
  // evacuations.
  it.each([
    { ...results, pdf: '' },
    { ...results, pdf: '<script>' },
    { ...results, pdf: results.pdf.slice(0, -3) },
    { pdf: results.pdf, et: '0:31:10' },
    { ...results, fv: '' },
  ])('change nothing when the link was cut short', async (bad) => {
    // An earlier value is set first, so that a link which wipes it would be noticed as well as one
    // which overwrites it.
    active().ultimate_vacuum = '250';
    await open(link('evacuate', bad));
    expect(active()).toMatchObject({ ultimate_vacuum: '250' });
    expect(active().zephlon_evacuation_completed).toBeUndefined();
    expect(tell).toHaveBeenCalled();
  });
});

describe("the vacuum gauge's results, when somebody else is being served", () => {
  // Counts up so that two links with the same numbers still carry different reports. Results that
  // come again must therefore be recognised by their values; comparing the reports would take a
  // second "212" for a new evacuation.
  let sent = 0;
  /** Each time with a report of its own. */
  const results = (uv: string) =>
    link('evacuate', { et: '0:31:10', dt: '0:10:00', uv, fv: '390', pdf: toUrlSafeBase64(btoa(`%PDF ${++sent}`)) });
  // Needs both projects in the records. The test that deletes one looks at the active project
  // instead.
  const vacuums = () => ['ann', 'bob'].map((key) => vars.projects[key].ultimate_vacuum);
  // Leaves the message, the second argument, out and joins the title with the buttons, so that one
  // list shows what was asked and in which order the choices stood.
  const asked = () => ask.mock.calls.map(([title, , buttons]) => [title, ...(buttons as string[])]);
  // "Cancel" comes first, then the customer who is being served, then the other one. The label is
  // the `name` or, as for Ann, first and last name together, and the dialog answers with the label
  // itself.
  const WHOSE = ['Whose Evacuation?', 'Cancel', 'Bob', 'Ann Lee'];

  beforeEach(async () => {
    for (const [key, customer] of Object.entries({
      ann: { first_name: 'Ann', last_name: 'Lee' },
      bob: { name: 'Bob' },
    }))
      newProjectRecords(vars, { name: 'Test' }, new Date(), key).site.customer = customer;
    // The order makes the conflict: the evacuation begins while Ann's project is active, and Bob's
    // is opened afterwards. Results that come now may belong to either of them.
    engine.activateProject('ann');
    await vars.beginEvacuation();
    engine.activateProject('bob');
  });

  // The first answer settles Ann's evacuation, so "250" goes to Bob without another question. If
  // her evacuation stayed open after it was answered, the list of questions would grow to two.
  it('go to whom the technician names, and the next ones to the active project', async () => {
    ask.mockResolvedValueOnce('Ann Lee');
    await open(results('212'));
    expect([asked(), vacuums()]).toEqual([[WHOSE], ['212', undefined]]);
    expect(cloud.files.sendEvacuationReport).toHaveBeenCalledWith('ann');
    await open(results('250'));
    expect([asked(), vacuums()]).toEqual([[WHOSE], ['212', '250']]);
  });

  // The first question gets null, the default of `ask`: nothing is stored and the user is told
  // once. Results refused in this way must not count as already received, or sending them again
  // would be ignored and they would be lost.
  it('change nothing on "Cancel", and are asked about again when they are sent again', async () => {
    await open(results('212'));
    expect([vacuums(), tell.mock.calls.length]).toEqual([[undefined, undefined], 1]);
    ask.mockResolvedValueOnce('Bob');
    await open(results('212'));
    expect([asked(), vacuums()]).toEqual([
      [WHOSE, WHOSE],
      [undefined, '212'],
    ]);
  });

  // The evacuation is now begun from both projects. The later start must not wipe out the earlier
  // one, so the question still offers Ann, and the second results then go to Bob unasked.
  it("can go to the first project though the gauge's app was opened again from another one", async () => {
    await vars.beginEvacuation();
    ask.mockResolvedValueOnce('Ann Lee');
    await open(results('212'));
    await open(results('250'));
    expect([asked(), vacuums()]).toEqual([[WHOSE], ['212', '250']]);
  });

  // Traced through: "212" is stored, the same values again do nothing, "250" is asked about and
  // left out on null, and the next "250" is stored on "Replace". That makes two reports sent for
  // four links, so a repeated link sends none of its own.
  it('replace finished ones only after a question, but may come twice without one', async () => {
    engine.activateProject('ann');
    await open(results('212'));
    await open(results('212'));
    expect(asked()).toEqual([]);
    await open(results('250'));
    expect([asked(), vacuums()[0]]).toEqual([[['Replace Results?', 'Keep Old', 'Replace']], '212']);
    ask.mockResolvedValueOnce('Replace');
    await open(results('250'));
    expect(vacuums()[0]).toBe('250');
    expect(cloud.files.sendEvacuationReport).toHaveBeenCalledTimes(2);
  });

  // Ann already has "212" when Bob's project is opened. The same values are asked about once more,
  // and without an answer Bob's project stays empty rather than getting her numbers.
  it('do not go to the next customer when they are sent once more', async () => {
    engine.activateProject('ann');
    await open(results('212'));
    engine.activateProject('bob');
    await open(results('212'));
    expect([asked(), vacuums()]).toEqual([[WHOSE], ['212', undefined]]);
  });

  // The first question stays open for good. A second tap on the same results must not put another
  // dialog above it, though its report differs. The new instance knows nothing of the open
  // question, so it has to ask again instead of taking the results for handled.
  it('are asked about once, and again when the app has ended before the answer', async () => {
    ask.mockReturnValueOnce(new Promise(() => undefined));
    for (const _tap of [1, 2]) await open(results('212'));
    expect([asked(), vacuums()]).toEqual([[WHOSE], [undefined, undefined]]);
    start();
    ask.mockResolvedValueOnce('Ann Lee');
    await open(results('212'));
    expect([asked(), vacuums()]).toEqual([
      [WHOSE, WHOSE],
      ['212', undefined],
    ]);
  });

  // With Ann's project gone there is nobody else to choose, so "212" goes to Bob directly. From
  // then on his own result is protected like any other: "250" needs a "Replace", and null keeps
  // "212".
  it('go to the active project when no other one is left, and replace its own only on request', async () => {
    delete vars.projects['ann'];
    await open(results('212'));
    expect([asked(), active().ultimate_vacuum]).toEqual([[], '212']);
    await open(results('250'));
    expect([asked(), active().ultimate_vacuum]).toEqual([[['Replace Results?', 'Keep Old', 'Replace']], '212']);
  });

  // Two evacuations are open, Ann's and Eve's, and Ann's project is deleted. Its entry is passed
  // over when the buttons are made, while Eve's still stands after Bob.
  it('bring a question that names no deleted project', async () => {
    engine.activateProject('staging');
    vars.siteOf()!.customer = { name: 'Eve' };
    await vars.beginEvacuation();
    engine.activateProject('bob');
    delete vars.projects['ann'];
    await open(results('212'));
    expect(asked()).toEqual([['Whose Evacuation?', 'Cancel', 'Bob', 'Eve']]);
  });

  // `nextCustomer` gives the quick tests to Joe, so the key "staging" no longer means Eve. Her
  // unit lives on under a key of its own, which `evacuated` returns, and the result is kept in the
  // `quick_tests` of that equipment record. Her site and the report follow the same key, while the
  // active project gets nothing.
  it('stay with the previous customer of the quick tests, who has nothing else', async () => {
    engine.activateProject('staging');
    vars.siteOf()!.customer = { name: 'Eve' };
    await vars.beginEvacuation();
    nextCustomer(vars, { since: Infinity, site: { customer: { name: 'Joe' } }, system: {} });
    ask.mockResolvedValueOnce('Eve');
    await open(results('212'));
    expect(asked()).toEqual([['Whose Evacuation?', 'Cancel', 'Joe', 'Ann Lee', 'Eve']]);
    const [eve] = evacuated(vars);
    expect([vars.equipment[eve].quick_tests?.ultimate_vacuum, active().ultimate_vacuum]).toEqual(['212', undefined]);
    expect(vars.siteOf(eve)?.customer?.name).toBe('Eve');
    expect(cloud.files.sendEvacuationReport).toHaveBeenCalledWith(eve);
  });

  it('do not go to a customer whom the quick tests turn to while the question is open', async () => {
    engine.activateProject('staging');
    vars.siteOf()!.customer = { name: 'Eve' };
    await vars.beginEvacuation();
    let answer: (button: string) => void = () => undefined;
    // The question is asked while "staging" is still Eve's and answered after it has become Joe's.
    // Storing under the key that was noted when the question opened would give Joe her result. The
    // second queued "Eve" is there in case the question is put again after the change.
    ask.mockReturnValueOnce(new Promise((resolve) => (answer = resolve))).mockResolvedValueOnce('Eve');
    await open(results('212'));
    nextCustomer(vars, { since: Infinity, site: { customer: { name: 'Joe' } }, system: {} });
    answer('Eve');
    await vi.advanceTimersByTimeAsync(0);
    const [eve] = evacuated(vars);
    expect([vars.equipment[eve].quick_tests?.ultimate_vacuum, active().ultimate_vacuum]).toEqual(['212', undefined]);
  });

  // The last two columns are the questions and the value on the project afterwards. Another unit
  // makes the labels carry the unit's name, and the result goes to `work_on_systems` under the
  // evacuated unit's key. A better record of the same unit needs no question, and the result goes
  // to the project itself.
  it.each([
    ['another unit', true, [['Whose Evacuation?', 'Cancel', 'Ann Lee, Upstairs', 'Ann Lee, System 1']], undefined],
    ['a better record of the same unit', false, [], '212'],
  ])('are those of the evacuated unit when its project has turned to %s', async (_, isOther, questions, present) => {
    engine.activateProject('ann');
    const before = active().equipmentKey!;
    vars.equipment[before].name = 'System 1';
    vars.equipment['upstairs'] = { name: 'Upstairs' };
    // Called while the project still points to the unit measured so far; the new key is set
    // afterwards.
    keepTestedUnit(vars, 'ann', 'upstairs', isOther);
    active().equipmentKey = 'upstairs';
    ask.mockResolvedValueOnce('Ann Lee, System 1');
    await open(results('212'));
    expect([asked(), active().ultimate_vacuum]).toEqual([questions, present]);
    expect(active().work_on_systems?.[before]?.ultimate_vacuum).toBe(isOther ? '212' : undefined);
  });
});

/**
 * Nine entries, three units by three parts, whose path is the same in the records and in the
 * document, such as `equipment.condenser_make`.
 */
const PLATES = Object.fromEntries(
  ['condenser', 'ah', 'evaporator'].flatMap((unit) =>
    ['make', 'model', 'serial'].map((part) => [`equipment.${unit}_${part}`, `equipment.${unit}_${part}`]),
  ),
);

/** Each place in the records, with the one in the calling app's document that fills it. */
const FROM_LINKS: Record<'title24' | 'project', Record<string, string>> = {
  title24: {
    'project.notes': 'project.notes',
    'project.title24.project_information.job_number': 'project.job_number',
    'project.title24.project_information.rater': 'project.rater',
    'project.title24.project_information.permit_number': 'project.permit_number',
    'project.title24.project_information.permit_date': 'project.permit_date',
    'project.title24.project_information.incentive_program': 'project.incentive_program',
    'project.title24_duct_test.leakage_rate': 'ducts.leakage_rate',
    'site.location.city': 'location.city',
    'site.location.state': 'location.state',
    'site.location.zip': 'location.zip',
    'site.building_type': 'location.building_type',
    'site.latitude': 'location.latitude',
    'site.longitude': 'location.longitude',
    'site.customer.name': 'customer.name',
    'site.customer.phone': 'customer.phone',
    'site.customer.email': 'customer.email',
    'site.title24.project_information.feet_served_by_system': 'location.square_footage',
    'site.title24.project_information.jurisdiction': 'location.jurisdiction',
    'site.title24.project_information.client_name': 'customer.client_name',
    'site.title24.project_information.client_phone': 'customer.client_phone',
    'site.title24.project_information.owner': 'customer.owner_name',
    'site.title24.project_information.owner_phone': 'customer.owner_phone',
    'equipment.name': 'equipment.equipment_name',
    'equipment.ahri_certificate': 'equipment.ahri_certificate_number',
    'equipment.system_type': 'equipment.system_type',
    'equipment.heat_type': 'equipment.heat_type',
    'equipment.fuel_type': 'equipment.fuel_type',
    'equipment.gas_output_rated': 'equipment.gas_output_rated',
    ...PLATES,
  },
  project: {
    'project.name': 'project.name',
    'project.notes': 'project.notes',
    'project.project_id': 'project.project_id',
    'project.project_reference_id': 'project.project_reference_id',
    'project.site_id': 'location.site_id',
    'project.site_reference_id': 'location.site_reference_id',
    'project.customer_id': 'customer.customer_id',
    'project.customer_reference_id': 'customer.customer_reference_id',
    'project.equipment_id': 'equipment.equipment_id',
    'project.equipment_reference_id': 'equipment.equipment_reference_id',
    'project.callback.token': 'callback.token',
    'project.callback.onShare': 'callback.onShare',
    'project.callback.onCreate': 'callback.onCreate',
    'site.site_name': 'location.site_name',
    'site.latitude': 'location.latitude',
    'site.longitude': 'location.longitude',
    'site.location.site_id': 'location.site_id',
    'site.location.site_reference_id': 'location.site_reference_id',
    'site.location.address': 'location.address',
    'site.location.address2': 'location.address2',
    'site.location.city': 'location.city',
    'site.location.state': 'location.state',
    'site.location.zip': 'location.zip',
    'site.location.country': 'location.country',
    'site.location.latitude': 'location.latitude',
    'site.location.longitude': 'location.longitude',
    'site.customer.customer_id': 'customer.customer_id',
    'site.customer.customer_reference_id': 'customer.customer_reference_id',
    'site.customer.name': 'customer.name',
    'site.customer.first_name': 'customer.first_name',
    'site.customer.last_name': 'customer.last_name',
    'site.customer.phone': 'customer.phone',
    'site.customer.email': 'customer.email',
    'site.customer.address': 'customer.address',
    'site.customer.address2': 'customer.address2',
    'site.customer.city': 'customer.city',
    'site.customer.state': 'customer.state',
    'site.customer.zip': 'customer.zip',
    'site.customer.country': 'customer.country',
    'equipment.name': 'equipment.name',
    'equipment.equipment_id': 'equipment.equipment_id',
    'equipment.equipment_reference_id': 'equipment.equipment_reference_id',
    'equipment.ahri_certificate': 'equipment.ahri_certificate_number',
    'equipment.dozidaduzede_id': 'equipment.dozidaduzede_id',
    'equipment.system_type': 'equipment.system_type',
    'equipment.tonnage_nominal': 'equipment.nominal_tonnage',
    'equipment.capacity_rated': 'equipment.capacity_total_design',
    'equipment.power_rated': 'equipment.power_total_design',
    'equipment.seer_rated': 'equipment.seer',
    'equipment.blower_motor_type': 'equipment.ah_fan_type',
    'equipment.outdoor_equipment_type': 'equipment.outdoor_equipment_type',
    'equipment.outdoor_equipment_install_date': 'equipment.outdoor_equipment_install_date',
    'equipment.indoor_equipment_type': 'equipment.indoor_equipment_type',
    'equipment.indoor_equipment_install_date': 'equipment.indoor_equipment_install_date',
    'equipment.filters.0.filterSize1': 'equipment.filter_height',
    'equipment.filters.0.filterSize2': 'equipment.filter_width',
    'equipment.filters.0.filterSize3': 'equipment.filter_depth',
    'equipment.filters.0.filterChangeDate': 'equipment.filter_change_date',
    ...PLATES,
  },
};

/** The thermostat's sensors, with the readings that they feed. */
const SENSORS = {
  outdoor_air_temperature: 'temperature_outdoor_dry_bulb',
  outdoor_voltage: 'voltage_l1',
  outdoor_current: 'amperage_l1',
  outdoor_power_factor: 'power_factor',
  indoor_voltage: 'voltage_l1_ahu',
  indoor_current: 'amperage_l1_ahu',
  indoor_power_factor: 'power_factor_ahu',
  supply_air_temperature: 'temperature_leaving_dry_bulb',
  return_air_temperature: 'temperature_entering_dry_bulb',
  suction_line_temperature: 'temperature_suction_line_condenser',
  liquid_line_temperature: 'temperature_liquid_line',
};

it.each(['title24', 'project'] as const)('a job of "%s" fills the records with the words of its own', async (host) => {
  const places = FROM_LINKS[host];
  // The filled-in values are the paths themselves, as the last line of this test shows for
  // `equipment.ah_make`, so a field that lands in the wrong place betrays where it came from.
  // Latitude and longitude are given as numbers, because a word there would not be kept.
  const sent = filledIn(places, { 'location.latitude': 41.1, 'location.longitude': -81.2 });
  vi.setSystemTime(new Date(2020, 2, 7, 9));
  // One host expects its document wrapped in `job_information`, the other takes it bare.
  await open(link(host, { source: 'caller', json: host === 'title24' ? { job_information: sent } : sent }));
  const records = { project: active(), site: vars.siteOf(), equipment: vars.equipmentOf() };
  // The second argument of `expect` names the place in the records, without which a failure among
  // so many fields could not be located.
  for (const [kept, given] of Object.entries(places)) expect(readAt(records, kept), kept).toBe(readAt(sent, given));
  expect(records.project.source).toBe('caller');
  // Values that the document does not bring: the one kind of job gets the day's date from the fake
  // clock, the other gets phases and voltages for both units.
  if (host === 'title24') expect(records.project.title24?.project_information?.job_date).toBe('2020-03-07');
  else
    expect(records.equipment).toMatchObject({
      phase: 'Single',
      voltage_nominal: '240',
      phase_ahu: 'Single',
      voltage_nominal_ahu: '120',
    });
  // The engine has to follow the records too, not just the stored project.
  expect(engine.ah_make).toBe('equipment.ah_make');
});

// Two of the four words change on the way: "fan_efficacy" sets `fan_watt` and "ducts" sets
// `duct_test`. In the last row three unknown words use up places one to three, "airflow" is the
// fourth and counts, and "ducts" as the fifth is ignored.
it.each([
  ['refrigerant_charge', 'refrigerant_charge'],
  ['airflow', 'airflow'],
  ['fan_efficacy', 'fan_watt'],
  ['ducts', 'duct_test'],
  // Only the first four are read.
  ['a,b,c,airflow,ducts', 'airflow'],
])('a job that wants "%s" asks for the test "%s" alone', async (testing, wanted) => {
  await open(link('title24', { testing, json: {} }));
  // Compares with `true` exactly, because the same record also holds texts, and tests that are not
  // wanted.
  const asked = Object.entries(active().title24?.project_information ?? {}).filter(([, value]) => value === true);
  expect(asked).toEqual([[wanted, true]]);
});

// No type, "system_test" and an unknown type end in the same plain project. For the others the
// ending decides whether the system is new, and the middle part decides the mode; where there is
// none, it is "efficiency".
it.each([
  [undefined, 'efficiency', true, 'efficiency'],
  ['system_test', 'efficiency', true, 'efficiency'],
  ['dozidaduzede_installation', 'DozidadUzede', true, 'efficiency'],
  ['dozidaduzede_maintenance', 'DozidadUzede', false, 'efficiency'],
  ['zevar_predict_ac_install', 'DozidadUzede', true, 'efficiency'],
  ['zevar_predict_ac_maintenance', 'DozidadUzede', false, 'efficiency'],
  ['zevar_predict_furnace_install', 'DozidadUzede', true, 'Gas Furnace'],
  ['zevar_predict_furnace_maintenance', 'DozidadUzede', false, 'Gas Furnace'],
  ['zevar_predict_hp_install', 'DozidadUzede', true, 'Heat Pump'],
  ['zevar_predict_hp_maintenance', 'DozidadUzede', false, 'Heat Pump'],
  ['whatever', 'efficiency', true, 'efficiency'],
])('a job of type %s is a project of "%s", a new system: %s, tested as "%s"', async (type, project, isNew, mode) => {
  // The last job was a freezer's.
  vars.mode = engine.mode = 'Refrigeration';
  // The eleven sensors get 60 to 70 in their order, so two readings that were swapped would not
  // pass. They are compared for the one project type that takes thermostat readings here.
  const sensors = Object.fromEntries(Object.keys(SENSORS).map((sensor, at) => [sensor, 60 + at]));
  await open(link('project', { ...(type && { type }), json: { sensor_data: [sensors] } }));
  expect([active().specialProjectType, active().newInstall, vars.mode]).toEqual([project, isNew, mode]);
  const readings = Object.values(SENSORS).map((key) => (engine.data as Record<string, unknown>)[key]);
  if (project === 'DozidadUzede') expect(readings).toEqual(Object.values(sensors));
});

// The typed reading of 190 is 23 hours old, 82,800,000 ms, when the job comes, and by then it is
// dropped instead of going along. A quick test's reading taken just before a job does go along, as
// a later test shows.
it('a job that comes a day after a quick test has the thermostat’s readings alone', async () => {
  engine.data.temperature_discharge_line = 190;
  engine.typedReadings.keep();
  vi.setSystemTime(Date.now() + 23 * 3_600_000);
  const sensor_data = [{ liquid_line_temperature: 95 }];
  await open(link('project', { type: 'zevar_predict_ac_install', json: { sensor_data } }));
  expect(engine.data).toMatchObject({ temperature_liquid_line: 95, temperature_discharge_line: undefined });
});

describe('a job for the energy code', () => {
  // `more` is spread last, so it can add an equipment record or replace the project and the
  // location.
  const job = (project: object, more = {}) => ({
    job_information: { project, location: { address: '1 Main', address2: 'B' }, ...more },
  });

  // Checks the parts that depend on each other: "ducts,airflow" sets two tests and puts the other
  // two at false, and the second address line is joined to the first as "1 Main, B". Without a
  // refrigerant in the document the unit gets R410A.
  it('becomes the active project', async () => {
    const returned = vi.spyOn(vars, 'returnToTestListFunction');
    // Makes two sites beside a single unit, hence "Site 3" but "System 2" for the new records.
    vars.sites['earlier'] = {};
    // Records of the quick tests' previous customers don't count for the new names.
    vars.sites['staging_1'] = vars.equipment['staging_1'] = {};
    await open(
      link('title24', { source: 'tol_vane', testing: 'ducts,airflow', id: '7', json: job({ title_24_type: 'aor' }) }),
    );
    expect(active()).toMatchObject({
      specialProjectType: 'Title 24 - AOR',
      source: 'tol_vane',
      project_reference_id: '7',
      title24: { project_information: { duct_test: true, airflow: true, refrigerant_charge: false, fan_watt: false } },
    });
    expect(vars.siteOf()).toMatchObject({ site_name: 'Site 3', location: { address: '1 Main, B' } });
    expect(vars.equipmentOf()).toMatchObject({ name: 'System 2', refrigerant: { name: 'R410A' } });
    expect(returned).toHaveBeenCalledOnce();
  });

  // Source and id together identify a job. It is opened again both while it is active and after
  // another project has been made active, as these may be answered in different ways. A new id
  // from the same source makes a new project.
  it('is found again by its link', async () => {
    const again = link('title24', { source: 'caller', id: '7', json: job({}) });
    await open(again);
    const first = vars.activeProject;
    await open(again);
    expect(vars.activeProject).toBe(first);
    vars.activeProject = 'staging';
    await open(again);
    expect(vars.activeProject).toBe(first);
    await open(link('title24', { source: 'caller', id: '8', json: job({}) }));
    expect(vars.activeProject).not.toBe(first);
  });

  // The id 7 is the same throughout and only the source differs; a link without a source counts as
  // a partner of its own. In the second round the project opened before is a different one each
  // time, so a match on the id alone would return the wrong key.
  it.each(['title24', 'project'])('of another partner has its own project, whatever is open: %s', async (host) => {
    const open7 = async (source?: string) => {
      await open(link(host, { ...(source && { source }), id: '7', json: job({}) }));
      return vars.activeProject;
    };
    const [first, second, unnamed] = [await open7('caller'), await open7('other'), await open7()];
    expect(new Set([first, second, unnamed]).size).toBe(3);
    expect([await open7('caller'), await open7('other'), await open7()]).toEqual([first, second, unnamed]);
  });

  it('that names an unknown refrigerant says so', async () => {
    // This message goes through the engine's own dialogs, so the `tell` mock of this file would
    // not see it.
    const told = vi.spyOn(engine.collaborators.dialogs, 'tell');
    engine.refrigerants = [
      { name: 'R12', hex: '#fff' },
      { name: 'R454B', hex: '#000' },
    ];
    // The spelling does not hinder the match: "r-454b" takes the table's entry, and "R-454B" keeps
    // its own name with the colour of that entry. "R-999" matches nothing, so the unit gets R410A
    // and the message quotes the name that was sent.
    await open(link('title24', { json: job({}, { equipment: { refrigerant: 'r-454b' } }) }));
    expect(vars.equipmentOf()?.refrigerant).toEqual({ name: 'R454B', hex: '#000' });
    await open(link('title24', { json: job({}, { equipment: { refrigerant: 'R-454B' } }) }));
    expect(vars.equipmentOf()?.refrigerant).toEqual({ name: 'R-454B', hex: '#000' });
    await open(link('title24', { json: job({}, { equipment: { refrigerant: 'R-999' } }) }));
    expect(vars.equipmentOf()?.refrigerant?.name).toBe('R410A');
    expect(told).toHaveBeenCalledWith('Check the Refrigerant', expect.stringContaining('"R-999"'), 'OK');
  });

  // The comparison minds capitals: "aor" gives an AOR project in the test above, while "AOR" falls
  // to RNC and is still kept as it was sent. No type at all is stored as "rnc".
  it.each([
    ['AOR', 'Title 24 - RNC', 'AOR'],
    [undefined, 'Title 24 - RNC', 'rnc'],
  ])('of type %j is a %s', async (title_24_type, type, kept) => {
    await open(link('title24', { json: job({ title_24_type }) }));
    expect(active().specialProjectType).toBe(type);
    expect(vars.siteOf()?.title24?.project_information?.project_type).toBe(kept);
  });

  it('takes its place once the open hub has closed', async () => {
    Object.assign(vars.projects, { hub: { specialProjectType: 'RAZ', equipmentKey: 'staging', siteKey: 'staging' } });
    vars.activeProject = 'hub';
    // Plays the page that closes the hub a moment later and then sets the active project itself.
    // If the job were activated before that, this timer would put "staging" in its place, and the
    // job's fields would end up in the wrong project. The hub's own record must come out
    // unchanged.
    vars.popSpecialTestsObservable.subscribe(() => setTimeout(() => (vars.activeProject = 'staging')));
    await open(link('title24', { json: job({}) }));
    expect(active().specialProjectType).toBe('Title 24 - RNC');
    expect(vars.projects['hub']).toEqual({ specialProjectType: 'RAZ', equipmentKey: 'staging', siteKey: 'staging' });
  });
});

/**
 * Sets the mode and has it noted as a choice of the user. Tests that assign the two fields without
 * this call show a mode that nobody has chosen.
 */
function choose(mode: TestMode) {
  vars.mode = engine.mode = mode;
  noteMode(engine);
}

// The demo starts in "Gas Furnace" although "Heat Pump" was chosen before it. A job whose type
// says no mode goes back to that earlier choice, while one whose type does say a mode gets its
// own. Neither may keep the demo's.
it.each([
  ['system_test', 'Heat Pump'],
  ['zevar_predict_ac_install', 'efficiency'],
])('a job of type %s that ends a demo is not measured as the demo was', async (type, mode) => {
  choose('Heat Pump');
  vars.toolboxData = 'Gas Furnace';
  engine.functionForDidEnter();
  expect(vars.mode).toBe('Gas Furnace');
  await open(link('project', { type, json: {} }));
  expect([engine.demo, engine.mode, vars.mode]).toEqual([undefined, mode, mode]);
});

// Job 1 starts in "efficiency" despite the freezer mode before it and is then set to
// "nist-efficiency" by hand. Job 2 and a job of the other host pass in between with modes of their
// own, and job 1 still comes back in the mode it was left in.
it('a job goes on as its link says, else as it was left, and leaves the mode of the project before alone', async () => {
  const job = (id: string, type = 'system_test') => open(link('project', { id, type, json: {} }));
  choose('Refrigeration');
  await job('1');
  expect(vars.mode).toBe('efficiency');
  choose('nist-efficiency');
  await job('2', 'zevar_predict_furnace_install');
  expect(vars.mode).toBe('Gas Furnace');
  await open(link('title24', { json: {} }));
  expect(vars.mode).toBe('efficiency');
  await job('1');
  expect([vars.mode, engine.mode]).toEqual(['nist-efficiency', 'nist-efficiency']);
  // This type says no mode, so job 2 returns in "Gas Furnace", the one its first link gave it.
  await job('2', 'dozidaduzede_installation');
  expect(vars.mode).toBe('Gas Furnace');
  // It is active already.
  await job('2', 'zevar_predict_hp_install');
  await job('1');
  await job('2', 'dozidaduzede_installation');
  expect(vars.mode).toBe('Heat Pump');
});

// The first three modes carry over to a new job whose link names none, while the last two give way
// to "efficiency". The second column is both the mode it begins in and the one it returns in.
it.each([
  ['Heat Pump', 'Heat Pump'],
  ['nist-efficiency', 'nist-efficiency'],
  ['nist-efficiency-hp', 'nist-efficiency-hp'],
  ['Gas Furnace', 'efficiency'],
  ['Refrigeration', 'efficiency'],
] as const)(
  'after a project in "%s", a job whose link says no mode begins and returns in "%s"',
  async (before, mode) => {
    // A project that is no quick test but shares the records of "staging". It is made active again
    // for both hosts, since the mode of the project before decides how the job begins.
    vars.projects['job'] = { specialProjectType: 'efficiency', equipmentKey: 'staging', siteKey: 'staging' };
    for (const host of ['project', 'title24']) {
      engine.activateProject('job');
      choose(before);
      const job = link(host, { id: host, json: {} });
      await open(job);
      expect(vars.mode).toBe(mode);
      // The detour puts the app into "Gas Furnace". The job must return in its own mode, not in
      // one worked out anew from the project that happens to be open.
      await open(link('project', { id: 'other', type: 'zevar_predict_furnace_install', json: {} }));
      await open(job);
      expect(vars.mode).toBe(mode);
    }
  },
);

// A job may neither switch the project nor change a record before the user has agreed. The
// question has to wait until the last start's readings are back, because before that there seems
// to be nothing to lose.
it.each(['title24', 'project'])(
  'a job of "%s" asks before unsaved readings go, also those of the last start',
  async (host) => {
    vars.projects['job'] = { specialProjectType: 'efficiency', equipmentKey: 'staging', siteKey: 'staging' };
    vars.activeProject = 'job';
    let readBack: (value?: unknown) => void = () => undefined;
    vars.restored = new Promise((resolve) => (readBack = resolve));
    // `zevar_live` is included because this job names a thermostat, which must not be noted either
    // when the user cancels.
    const records = () => JSON.stringify([vars.projects, vars.sites, vars.equipment, vars.zevar_live]);
    const before = records();
    const address = link(host, { type: 'zevar_predict_hp_install', json: { equipment: { dozidaduzede_id: 'T1' } } });
    await open(address);
    expect(ask).not.toHaveBeenCalled();
    // The reading turns up after the link has come but before the restore is reported. An import
    // that looked for unsaved readings as soon as the link arrived would miss it and switch
    // without asking.
    engine.data.temperature_liquid_line = 95;
    ask.mockResolvedValueOnce('Cancel');
    readBack();
    await vi.advanceTimersByTimeAsync(600);
    expect(ask.mock.calls.map(([title]) => title)).toEqual(['Change Project?']);
    expect([vars.activeProject, vars.mode, engine.data.temperature_liquid_line]).toEqual(['job', 'efficiency', 95]);
    expect(records()).toBe(before);
    ask.mockResolvedValueOnce('Continue');
    await open(address);
    expect(vars.activeProject).not.toBe('job');
    expect(engine.data.temperature_liquid_line ?? null).toBeNull();
  },
);

it('a job of an older version goes on as its tests say, which may still lie in the store', async () => {
  const [job, other] = ['1', '2'].map((id) => link('project', { id, json: {} }));
  await open(job);
  const project = active();
  await open(other);
  const tests = [{ type: 'Heat Pump: Heating Snapshot', timestamp_created: 7 }];
  // The project's tests appear on the record only when its long fields are read. The mode can thus
  // be worked out from "Heat Pump: Heating Snapshot" only if the import waits for that reading;
  // otherwise the job would go on in "efficiency". The record is compared by identity, so reading
  // another project's fields fills in nothing.
  vi.spyOn(vars.recordKeeper.records, 'readLongFields').mockImplementation(async (record) => {
    if (record === project) Object.assign(project, { tests });
  });
  await open(job);
  expect([vars.mode, engine.mode]).toEqual(['Heat Pump', 'Heat Pump']);
});

// On the first opening the reading of 100 and the mode "Heat Pump" move from the quick tests into
// the new job together. On the second the quick tests stand in "efficiency" and the job in "Heat
// Pump", so the job keeps its mode and gets no reading from them.
it('what the quick tests have read goes along in its mode, and not into a job that was left in another', async () => {
  const job = link('project', { id: '1', json: {} });
  // Nobody has chosen this mode: it is that of a project which was left.
  vars.mode = engine.mode = 'Heat Pump';
  engine.data.temperature_leaving_dry_bulb = 100;
  await open(job);
  expect([vars.mode, engine.data.temperature_leaving_dry_bulb]).toEqual(['Heat Pump', 100]);
  engine.activateProject('staging');
  vars.mode = engine.mode = 'efficiency';
  await open(job);
  expect([vars.mode, engine.data.temperature_leaving_dry_bulb ?? null]).toEqual(['Heat Pump', null]);
});

describe('a job of a program', () => {
  // Holds values that are easy to get wrong: an empty city beside a given one, a latitude as text,
  // a longitude that is no number, a tonnage of 0, a filter size as a number, a current of 0, and
  // an id with an ampersand, which has to be escaped in a query.
  const json = {
    customer: { billing_address_same: true, address: '9 Elm', city: '' },
    location: { city: 'Little Rock', latitude: '34.7', longitude: 'x' },
    equipment: { refrigerant: 'R-22', nominal_tonnage: 0, filter_height: 20, dozidaduzede_id: 'T&1' },
    sensor_data: [{ outdoor_current: 0, supply_air_temperature: 55.5, outdoor_air_temperature: 60 }],
    callback: { token: 't', onShare: 'https://partner.example' },
  };

  it('fills the records, the readings that no instrument has, and asks for live data', async () => {
    // A reading that already has a source is not replaced by the thermostat's: the supply air does
    // not become 55.5, and the outdoor 88 is not lowered to 60.
    engine.source.temperature_leaving_dry_bulb = 'Testo';
    engine.data.temperature_outdoor_dry_bulb = 88;
    engine.source.temperature_outdoor_dry_bulb = 'Weather';
    await open(link('project', { type: 'zevar_predict_hp_install', id: '7', json }));
    expect(engine.data.temperature_outdoor_dry_bulb).toBe(88);
    expect(active()).toMatchObject({ specialProjectType: 'DozidadUzede', newInstall: true, project_reference_id: '7' });
    // The address comes from the customer, whose document says that both are the same, but the
    // customer's empty city does not wipe "Little Rock". "34.7" becomes a number and "x" becomes
    // null.
    expect(vars.siteOf()?.location).toMatchObject({
      address: '9 Elm',
      city: 'Little Rock',
      latitude: 34.7,
      longitude: null,
    });
    // A tonnage of 0 is stored as null, being no size of a system, and the filter's 20 becomes
    // text.
    expect(vars.equipmentOf()).toMatchObject({
      refrigerant: { name: 'R22' },
      tonnage_nominal: null,
      filters: [{ filterSize1: '20' }],
    });
    // A restart goes on with it.
    expect([vars.mode, await engine.collaborators.store.get('active_mode')]).toEqual(['Heat Pump', 'Heat Pump']);
    // Here 0 is a real reading. A check for truthiness would drop it, unlike the tonnage above,
    // where 0 means nothing was given.
    expect(engine.data.amperage_l1).toBe(0);
    expect(engine.data.temperature_leaving_dry_bulb).not.toBe(55.5);
    expect(ask).toHaveBeenCalledWith('Live Stream Data?', '', ['No', 'Yes']);
    expect(cloud.saveCustomerSiteEquipment).toHaveBeenCalledWith(undefined, false, vars.activeProject);
  });

  // Of the two rows the last one is taken. The records inside are JSON texts of their own; the
  // row's id 5 becomes the unit's `cloud_id`, 6 that of the site and 7 the `company_id`, and the
  // targets are lifted out of the nested benchmark.
  it("takes over the cloud's newest record of the system", async () => {
    const row = (name: string) => ({
      id: 5,
      zv_site_id: 6,
      zv_company_id: 7,
      o_json: JSON.stringify({ name, benchmarks: [{ benchmark: { targets: { superheat: 12 } } }] }),
      zv_site: { o_json: '{"site_name":"Mill"}', zv_customer: { o_json: '{"first_name":"Ann"}' } },
    });
    cloud.equipmentSearch.mockResolvedValueOnce({ data: [row('old'), row('new')] });
    await open(link('project', { type: 'zevar_predict_ac_install', json }));
    expect(vars.equipmentOf()).toMatchObject({ name: 'new', cloud_id: 5, company_id: 7, targets: { superheat: 12 } });
    expect(vars.siteOf()).toMatchObject({ site_name: 'Mill', cloud_id: 6, customer: { first_name: 'Ann' } });
  });

  // The job opens without the cloud, so its answer meets records that have been edited meanwhile.
  // The serial, the photos and the phone entered since win over the cloud's, while fields nobody
  // has touched, such as the make and the first name, come from the cloud.
  it('keeps what has been entered while the cloud was silent', async () => {
    let answer: (reply: object) => void = () => undefined;
    cloud.equipmentSearch.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    await open(link('project', { json: { ...json, customer: { phone: '1' } } }));
    await vi.advanceTimersByTimeAsync(5000);
    const photos = { equipment: { name: 'Equipment Photos', hasNotes: false, notes: null, photos: [] } };
    Object.assign(vars.equipmentOf()!, { condenser_serial: 'S9', photos });
    vars.siteOf()!.customer!.phone = '216';
    const system = { condenser_serial: 'S1', condenser_make: 'Halvex', photo_condenser: 'a.jpg', photos: { roof: {} } };
    const customer = { first_name: 'Ann', phone: '330' };
    const zv_site = { o_json: '{}', zv_customer: { id: 8, o_json: JSON.stringify(customer) } };
    answer({ data: [{ id: 5, o_json: JSON.stringify(system), zv_site }] });
    await vi.advanceTimersByTimeAsync(0);
    // A photo's file name in the cloud's record is not taken over. `toEqual` is strict about the
    // rest: the refrigerant that the job itself had brought gives way to the cloud's record,
    // because nobody changed it after the job was opened.
    const { photo_condenser: _photo, ...others } = system;
    expect(vars.equipmentOf()).toEqual({ ...others, condenser_serial: 'S9', photos, cloud_id: 5 });
    expect(vars.siteOf()?.customer).toEqual({ first_name: 'Ann', phone: '216', cloud_id: 8 });
  });

  // The cloud has a record named "other" ready, which must not reach the unit when the same link
  // comes again. The spread keeps a copy, since comparing the record with itself would prove
  // nothing.
  it('leaves the project alone that it repeats', async () => {
    const address = link('project', { type: 'zevar_predict_ac_install', id: '7', json });
    await open(address);
    const projects = Object.keys(vars.projects);
    const system = { ...vars.equipmentOf() };
    cloud.equipmentSearch.mockResolvedValueOnce({ data: [{ id: 5, o_json: '{"name":"other"}' }] });
    await open(address);
    expect(Object.keys(vars.projects)).toEqual(projects);
    expect(vars.equipmentOf()).toEqual(system);
  });

  // What counts is the difference between the job's earlier document and its present one. The
  // phone went from 111 to 999 and is replaced; the first name is "Ann" in both, so the
  // technician's "Anne" stays, as do the notes, the added email and the tests.
  it('that comes again brings what its document says otherwise, and leaves the rest as the technician has it', async () => {
    const job = (phone: string) => ({ json: { customer: { phone, first_name: 'Ann' }, project: { notes: 'Gate' } } });
    await open(link('project', { id: '1', ...job('111') }));
    const first = vars.activeProject;
    Object.assign(vars.siteOf()!.customer!, { first_name: 'Anne', email: 'a@example.com' });
    Object.assign(active(), { notes: 'Gate is open', tests: [{ test_id: 'a' }] });
    await open(link('project', { id: '2', ...job('222') }));
    await open(link('project', { id: '1', ...job('999') }));
    expect([vars.activeProject, active().notes, active().tests]).toEqual([first, 'Gate is open', [{ test_id: 'a' }]]);
    expect(vars.siteOf()?.customer).toMatchObject({ phone: '999', first_name: 'Anne', email: 'a@example.com' });
  });

  // The serials are those of the job's first unit and of "roof", in this order. If the present
  // unit is another one, the correction goes to the first: 222 and "roof". If it is a better
  // record of the same unit, the correction goes there: 111 and 222.
  it.each([
    ['is another one', true, ['222', 'roof']],
    ['is the same one', false, ['111', '222']],
  ])('that comes again corrects the unit that it is about, where the present one %s', async (_, isOther, serials) => {
    const job = (condenser_serial: string) => link('project', { id: '1', json: { equipment: { condenser_serial } } });
    await open(job('111'));
    const first = active().equipmentKey!;
    vars.equipment['roof'] = { condenser_serial: 'roof' };
    keepTestedUnit(vars, vars.activeProject!, 'roof', isOther);
    active().equipmentKey = 'roof';
    await open(link('project', { id: '2', json: {} }));
    await open(job('222'));
    expect([first, 'roof'].map((key) => vars.equipment[key].condenser_serial)).toEqual(serials);
  });

  it('that comes again with another refrigerant changes nothing in the table of refrigerants', async () => {
    const job = (refrigerant: string) => link('project', { id: '1', json: { equipment: { refrigerant } } });
    await open(job('R-22'));
    const chosen = engine.refrigerants.find(({ name }) => name === 'R22')!;
    // The unit now holds the very object of the refrigerant table. A correction that wrote the new
    // name into it would rename R22 for the whole app, so the unit has to get another object, and
    // the engine follows with it.
    vars.equipmentOf()!.refrigerant = chosen;
    await open(link('project', { id: '2', json: {} }));
    await open(job('R-32'));
    expect([chosen.name, vars.equipmentOf()?.refrigerant?.name, engine.refrigerant.name]).toEqual([
      'R22',
      'R32',
      'R32',
    ]);
  });

  it('that comes again brings its newest token, and only sums of its document stay on the phone', async () => {
    const job = (token: string, phone: string) =>
      link('project', { id: '1', json: { callback: { token }, customer: { phone, first_name: 'Ann' } } });
    await open(job('old', '111'));
    // What is kept of the document must suffice to notice a change without holding the token, the
    // phone or the name in readable form. The next lines show that it does: 999 and the new token
    // are taken, "Anne" stays.
    expect(JSON.stringify(active().job_document)).not.toMatch(/old|111|Ann/);
    vars.siteOf()!.customer!.first_name = 'Anne';
    await open(link('project', { id: '2', json: {} }));
    await open(job('new', '999'));
    expect([active().callback?.token, active().job_document]).toEqual(['new', expect.anything()]);
    expect(vars.siteOf()?.customer).toMatchObject({ phone: '999', first_name: 'Anne' });
  });

  // From the quick tests the reading of 7 goes along into the job. From another project it must
  // not, and there "Continue" answers the question about changing the project.
  it.each([
    ['takes over what was just measured in the quick tests', 'staging', 7],
    ['begins without the readings of another project', 'other', null],
  ])('%s', async (_, project, reading) => {
    newProjectRecords(vars, { name: 'Of no program' }, new Date(), 'other');
    engine.activateProject(project);
    engine.data.pressure_static_return_external = 7;
    ask.mockResolvedValueOnce('Continue');
    await open(link('project', { json }));
    expect(engine.data.pressure_static_return_external ?? null).toBe(reading);
  });

  // The second link arrives while the first one's question is still open and has to queue behind
  // it. If both ran at once, the second project could get the furnace mode or the supply air of 55
  // from the first. The first job's thermostat reading raises no question of its own about unsaved
  // readings.
  it('waits for the one before it, and has nothing of it', async () => {
    newProjectRecords(vars, { name: 'other' }, new Date(), 'other');
    engine.activateProject('other');
    engine.data.temperature_liquid_line = 95;
    let answer: (button: string) => void = () => undefined;
    ask.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    const sensor_data = [{ supply_air_temperature: 55 }];
    const type = 'zevar_predict_furnace_install';
    await open(link('project', { id: '1', type, json: { project: { name: 'first' }, sensor_data } }));
    await open(link('project', { id: '2', json: { project: { name: 'second' } } }));
    answer('Continue');
    // Twice the time that `open` gives a single link, as two jobs have to finish now.
    await vi.advanceTimersByTimeAsync(1200);
    expect(Object.values(vars.projects).map(({ name }) => name)).toEqual(['Quick Tests', 'other', 'first', 'second']);
    expect([active().name, vars.mode, engine.data.temperature_leaving_dry_bulb ?? null]).toEqual([
      'second',
      'efficiency',
      null,
    ]);
    expect(ask.mock.calls.map(([title]) => title)).toEqual(['Change Project?', 'Live Stream Data?']);
  });

  // Without `json` there is nothing to fill records with, so no project is made; the type alone
  // sets the mode on both sides.
  it('without a document only switches the test mode', async () => {
    await open(link('project', { type: 'zevar_predict_furnace_maintenance' }));
    expect([vars.mode, engine.mode]).toEqual(['Gas Furnace', 'Gas Furnace']);
    expect(Object.keys(vars.projects)).toEqual(['staging']);
  });

  // The promise for the search stays open for good. Within 5000 ms of fake time the import has to
  // give up waiting and go to the list of tests, exactly once.
  it('opens although the cloud does not answer', async () => {
    const returned = vi.spyOn(vars, 'returnToTestListFunction');
    cloud.equipmentSearch.mockReturnValueOnce(new Promise(() => undefined));
    await open(link('project', { json }));
    await vi.advanceTimersByTimeAsync(5000);
    expect(returned).toHaveBeenCalledOnce();
  });
});

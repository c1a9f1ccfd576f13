/*
 * Runs several phones of the app against one cloud server, started afresh before each test, and
 * checks that a sync merges what phones and office have changed instead of writing over it. Phones
 * change records in `vars`, `sync` sends them, `held` reads the rows of the cloud, and `correct`
 * changes a row as the office would. The first tests go through single cases by hand. Later ones
 * draw their steps from a seeded `dice`, break the line by replacing `send` on the prototype of
 * `FetchWebClient`, and compare the cloud with what the test itself has noted. The order of the
 * syncs matters throughout, since it decides what a phone finds in the cloud.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { dice, useCloudData } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { FetchWebClient } from '../../../platform/fetch-web-client';
import { WebError } from '../../../platform/web-client';
import { placePartnerTest } from '../../engine/programs/partner-work';
import type { ProjectSubmission } from '../../engine/programs/submission';
import { appendTest, placeTestInOrOut } from '../../engine/saved-tests/placement';
import { newProjectRecords } from '../../global-vars/new-records';
import { isPartnerType, isZuzType } from '../../global-vars/project-types';
import type { EquipmentRecord, Photo, ProjectRecord } from '../../global-vars/records';
import { takeSelection } from '../../project-template/start/cloud-selection';
import { UNTOLD } from '../accepted-projects';
import { siteOfRow } from './row-records';

/**
 * Phones join the server that this holds when they start, so a phone restarted in the middle of a
 * test comes back to the same cloud.
 */
let shared: Awaited<ReturnType<typeof startCloud>>;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  shared = await startCloud({ port: 0, reusesConnections: false });
});
afterEach(async () => {
  await shared.close();
  // Also mends a line that a failed test left broken: the replaced `send` sits on the prototype
  // and would reach the phones of later tests.
  vi.restoreAllMocks();
});

/** One run of the app on a phone of the company. */
async function start(texts = new Map<string, string>(), user?: string): Promise<CloudForTests> {
  const phone = await cloudForTests({ shared, texts, user });
  // The tests read and change `vars` as soon as they have the phone, so its stored records must be
  // complete by then.
  await phone.vars.recordKeeper.records.complete;
  return phone;
}

/**
 * Rejects when a request fails for good, so tests that break the line catch it. The key is the
 * phone's own name for the project, which may differ between phones for the same visit.
 */
const sync = ({ cloud }: CloudForTests, key: string) => cloud.saveCustomerSiteEquipment(undefined, false, key);

/** A visit that the cloud has, with a photo of the attic. */
async function firstVisit(phone: CloudForTests, key = 'first'): Promise<void> {
  const { vars } = phone;
  // Empties the three tables first, so that tests can take the first row of each as the record of
  // this visit.
  for (const kind of ['customers', 'sites', 'equipment'])
    for (const { id } of await phone.held(kind)) await phone.lose(kind, id);
  const photos = [{ tag: 'attic', section: 'attic', aspect_ratio: 1, file_name: 'first.jpg', id: 1 }];
  // One key serves for project, site and equipment, which is why tests find all three under
  // 'first'.
  vars.projects[key] = { name: key, siteKey: key, equipmentKey: key, tests: [] };
  vars.sites[key] = { site_name: 'Mill', customer: { last_name: 'Okafor', email: 'a@example.com' } };
  vars.equipment[key] = {
    name: 'Unit',
    condenser_serial: 'S0',
    ah_model: 'M0',
    photos: { attic: { name: 'Attic', hasNotes: true, notes: 'wet', photos } },
  };
  await sync(phone, key);
  // The state is polled because it may still change after the sync has returned.
  await vi.waitFor(() => expect(vars.isSynced(key)).toBe(true));
}

/**
 * A row holds the whole record as text in `o_json`, beside columns that repeat some of its fields.
 */
const recordsOf = (rows: { o_json: string }[]) => rows.map(({ o_json }) => JSON.parse(o_json) as EquipmentRecord);

it('sends nothing of a copy that nobody has touched, and only the changed fields of one that was', async () => {
  const [first, second] = [await start(), await start()];
  await firstVisit(first);
  // Has to come before the correction below, so that the second phone is left with the old last
  // name.
  await useCloudData(second, 'next');
  const [[customer], [site]] = [await first.held('customers'), await first.held('sites')];
  await first.correct('customers', customer.id, { s_last_name: 'Okafor-Lee' });
  const before = [await first.held('customers'), await first.held('sites'), await first.held('equipment')];
  await sync(second, 'next');
  // The second phone still says 'Okafor'. Had it sent its whole copy, the customer's row would now
  // differ from `before`.
  expect([await first.held('customers'), await first.held('sites'), await first.held('equipment')]).toEqual(before);

  second.vars.equipmentOf('next')!.condenser_serial = 'S1';
  await sync(second, 'next');
  // The first phone still has the old serial number, and changes something else.
  first.vars.equipment['first'].ah_model = 'M1';
  first.vars.sites['first'].building_type = 'Bakery';
  await sync(first, 'first');
  const [system] = recordsOf(await first.held('equipment'));
  // The first phone still held 'S0' when it synced. 'S1' beside 'M1' shows that it sent its own
  // change without undoing the other one.
  expect(system).toMatchObject({ condenser_serial: 'S1', ah_model: 'M1', photos: { attic: { notes: 'wet' } } });
  // Merging two copies of the same photo must not double it.
  expect(system.photos!['attic'].photos).toHaveLength(1);
  expect((await first.held('customers'))[0]).toMatchObject({ s_last_name: 'Okafor-Lee' });
  expect(site.id).toBe(first.vars.sites['first'].cloud_id);
});

it('writes over nothing that it cannot read while the cloud is away for a moment', async () => {
  const [first, second] = [await start(), await start()];
  await firstVisit(first);
  await useCloudData(second, 'next');
  second.vars.siteOf('next')!.site_name = 'Bakery';
  await sync(second, 'next');
  const site = first.vars.sites['first'];
  site.building_type = 'Shop';
  // Fails the next reading of the site, so the phone cannot learn in this sync that the name has
  // become 'Bakery'.
  await first.next(`/api/dt/sites/get/${site.cloud_id}`, { reply: { status: 503, text: '' } });
  // Whether this sync gives up or recovers is left open; what counts is the state after the next
  // one.
  await sync(first, 'first').catch(() => undefined);
  await sync(first, 'first');
  // The first phone still had 'Mill' as the name. Sending it blindly after the failed reading
  // would have replaced 'Bakery'.
  expect(recordsOf(await first.held('sites'))).toMatchObject([{ site_name: 'Bakery', building_type: 'Shop' }]);
});

it('leaves in the cloud what its office has corrected in the columns alone', async () => {
  const phone = await start();
  await firstVisit(phone);
  const site = phone.vars.sites['first'];
  site.location = { address: '1 Elm', address2: 'Floor 3', city: 'Akron', zip: '44301' };
  Object.assign(site.customer!, { phone: '(216) 555-0100 x5', billing_address: '9 Oak', billing_city: 'Reno' });
  await sync(phone, 'first');
  const [[customer], [place]] = [await phone.held('customers'), await phone.held('sites')];
  // The corrections below go into columns while `o_json` keeps the old values, so the two
  // disagree: the column has no second address line, the record still has 'Floor 3'.
  const moved = { line1: '2 Elm', line2: null, city: 'Akron', state: null, postal_code: '44301' };
  const billed = { line1: '9 Oak', line2: null, city: 'Sparks', state: 'NV', postal_code: null };
  await phone.correct('customers', customer.id, {
    email: 'a.@example.com',
    s_last_name: 'Lee',
    billing_address: billed,
  });
  await phone.correct('sites', place.id, { address: moved, lat: '41.5', lng: '-81.7' });
  // Changes a field of the site that the office has not touched, so that the site is sent while
  // its address in the phone is out of date.
  site.building_type = 'Bakery';
  await sync(phone, 'first');
  const [{ o_json: repeated }] = await phone.held('sites');
  // The record of a site carries a copy of its customer, and that copy must take over the
  // corrected name and email as well.
  expect(JSON.parse(repeated)).toMatchObject({ customer: { last_name: 'Lee', email: 'a.@example.com' } });
  site.customer!.first_name = 'Ann';
  await sync(phone, 'first');
  // The phone still holds the old billing address, but sending the first name must leave the
  // column as corrected. The phone column has digits alone: '(216) 555-0100 x5' becomes
  // '21655501005'.
  expect(await phone.held('customers')).toMatchObject([
    { s_first_name: 'Ann', email: 'a.@example.com', billing_address: billed, s_phone_number: '21655501005' },
  ]);
  const [{ o_json, ...columns }] = await phone.held('sites');
  // The coordinates were given as text and come back as numbers, so '41.5' is compared with 41.5.
  expect(columns).toMatchObject({ address: moved, lat: 41.5, lng: -81.7 });
  // The number as it was typed stays in the records of both site and customer, though the column
  // has lost its punctuation.
  expect(JSON.parse(o_json)).toMatchObject({ building_type: 'Bakery', customer: { phone: '(216) 555-0100 x5' } });
  expect(JSON.parse((await phone.held('customers'))[0].o_json)).toMatchObject({ phone: '(216) 555-0100 x5' });
});

it('sends everything once when the cloud has lost what was left out, and names the record that it refuses', async () => {
  const phone = await start();
  await firstVisit(phone);
  const { projects, sites } = phone.vars;
  await phone.lose('sites', sites['first'].cloud_id);
  // Touches the project alone, so the site counts as unchanged and is left out until the cloud
  // turns out not to have it.
  projects['first'].notes = 'Gate is locked';
  await sync(phone, 'first');
  // The id is read from the phone after the sync, so the check holds whether the site has kept its
  // id or got a new one.
  expect(await phone.held('sites')).toMatchObject([{ id: sites['first'].cloud_id, s_site_name: 'Mill' }]);
  expect((await phone.held('projects')).at(-1)).toMatchObject({ zv_site_id: sites['first'].cloud_id });

  projects['first'].notes = 'Gate is open';
  await phone.next(`/api/dt/projects/${projects['first'].cloud_id}/update`, { refuse: 'Validation failed: s_notes' });
  const sent = (await phone.sent()).length;
  await expect(phone.cloud.saveCustomerSiteEquipment(undefined, true, 'first')).rejects.toContain('s_notes');
  // A refusal must not lead to a second attempt with everything, as a lost record does: the count
  // of requests goes up by one, and the message tells which record it was.
  expect([(await phone.sent()).length - sent, phone.told]).toEqual([1, [expect.stringContaining('Project Data')]]);
});

/**
 * Phones started as this user are given the same job, whatever key they file it under.
 */
const TEAM = 'everything@example.com';

/** Begins the team's job on one of its phones, with a test. */
async function begin({ cloud, vars }: CloudForTests, key: string, kind?: string): Promise<void> {
  // The key stays on the phone. What makes two phones work on one job is the third-party data
  // fetched here, which `takeSelection` ties to the new records.
  const { data } = await cloud.newProjectFromThirdParty(30_000);
  const records = newProjectRecords(vars, { name: key, specialProjectType: kind }, new Date(), key);
  takeSelection(vars, records, { site: siteOfRow(data!.zv_site!), third_party: data }, {});
  // Without a kind the job gets one test, named after the key so that its origin can be told
  // later. Tests with a kind add their own.
  if (!kind) records.project.tests!.push({ test_id: key });
}

it('keeps the tests of a job that two phones have begun, at once or one after the other', async () => {
  const phones = [await start(undefined, TEAM), await start(undefined, TEAM), await start(undefined, TEAM)];
  await begin(phones[0], 'a');
  // Begun before the first phone has synced, so neither of the two knows of the other's test.
  await begin(phones[1], 'b');
  await sync(phones[0], 'a');
  await sync(phones[1], 'b');
  await begin(phones[2], 'c');
  // Two tests came from the cloud with the job and the third is its own.
  expect(phones[2].vars.projects['c'].tests).toHaveLength(3);
  await sync(phones[2], 'c');
  // An empty `others` shows that the phones share one row of tests instead of having made one
  // each.
  const [{ o_json }, ...others] = await phones[0].held('tests');
  expect([JSON.parse(o_json), others]).toEqual([[{ test_id: 'a' }, { test_id: 'b' }, { test_id: 'c' }], []]);
});

it('takes a test that one phone has deleted from the others, too', async () => {
  const [first, second] = [await start(undefined, TEAM), await start(undefined, TEAM)];
  await begin(first, 'a');
  await sync(first, 'a');
  await begin(second, 'b');
  // The job came with 'a' in its list, so leaving it out here is a deletion and not ignorance of
  // it.
  second.vars.projects['b'].tests = [{ test_id: 'b' }];
  await sync(second, 'b');
  await sync(first, 'a');
  // The first phone must take the absence of 'a' as a deletion. Treating it as a test still to be
  // sent would bring it back.
  expect(first.vars.projects['a'].tests).toEqual([{ test_id: 'b' }]);
  expect(JSON.parse((await first.held('tests'))[0].o_json)).toEqual([{ test_id: 'b' }]);
});

it('sends a test again that another phone has overwritten in the cloud', async () => {
  const phone = await start(undefined, TEAM);
  await begin(phone, 'a');
  await sync(phone, 'a');
  const { cloud_id } = phone.vars.projects['a'];
  const { o_json } = (await phone.held('projects')).find(({ id }) => id === cloud_id)!;
  // The other phone had read the project before the test came.
  const overwritten = { ...(JSON.parse(o_json) as object), tests: [{ test_id: 'b' }] };
  // Changes the row of the project but not the row of tests, which still has 'a'. That sets this
  // case apart from a deletion synced by a phone, as in the test before.
  await phone.correct('projects', cloud_id, { o_json: JSON.stringify(overwritten) });
  await sync(phone, 'a');
  expect(JSON.parse((await phone.held('tests'))[0].o_json)).toEqual([{ test_id: 'b' }, { test_id: 'a' }]);
});

it('has the customer to whom the office has given the site', async () => {
  const phone = await start();
  await firstVisit(phone);
  const { projects, sites } = phone.vars;
  // A second site on the same equipment, there to give the cloud another customer to whom the
  // first site can be handed.
  projects['other'] = { siteKey: 'other', equipmentKey: 'first', tests: [] };
  sites['other'] = { customer: { last_name: 'Lee', email: 'lee@example.com' } };
  await sync(phone, 'other');
  const zv_customer_id = sites['other'].customer!.cloud_id;
  await phone.correct('sites', sites['first'].cloud_id, { zv_customer_id });
  await sync(phone, 'first');
  // The phone must take over the whole customer. A new id beside the old name would mix two people
  // in one record.
  expect(sites['first'].customer).toMatchObject({ cloud_id: zv_customer_id, last_name: 'Lee' });
  // Both sites point to the same customer, so the sync has not put the earlier one back.
  expect(await phone.held('sites')).toMatchObject([{ zv_customer_id }, { zv_customer_id }]);
});

it.each(['lost on the way back', 'never sent'])(
  'sends nothing that was only read, when the next visit begins after a sync whose request was %s',
  async (ending) => {
    const phone = await start();
    await firstVisit(phone);
    const [[{ id: customer }], [{ id: site }]] = [await phone.held('customers'), await phone.held('sites')];
    // Plays the office, writing the name of customer and site into the columns alone.
    const correct = async (name: string) => {
      await phone.correct('customers', customer, { s_last_name: name });
      await phone.correct('sites', site, { s_site_name: name });
    };
    // Taken before `send` is replaced, because the replacement would otherwise call itself.
    const { send } = FetchWebClient.prototype;
    // Breaks the sync one request later in each round, from the first request to the ninth.
    for (let at = 0; at < 9; at++) {
      const { projects, sites } = phone.vars;
      sites['first'].customer!.email = `${at}@example.com`;
      sites['first'].building_type = `Bakery ${at}`;
      let left = at;
      const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
        // With `at` 2, two requests pass and bring `left` to 0. The third is then either stopped
        // here or sent and robbed of its reply below. The line stays dead afterwards.
        if (left < 0 || (left === 0 && ending === 'never sent')) throw new WebError(0, '');
        const reply = await send.call(new FetchWebClient(), request);
        if (left-- === 0) throw new WebError(0, '');
        return reply;
      });
      await sync(phone, 'first').catch(() => undefined);
      line.mockRestore();
      // The next visit reads this name into the phone, and the correction after it makes that copy
      // stale. A phone that took the name for its own change would send it back over 'Lee'.
      await correct(`Okafor ${at}`);
      await useCloudData(phone, `next ${at}`);
      expect(projects[`next ${at}`].siteKey).toBe('first');
      await correct(`Lee ${at}`);
      await sync(phone, `next ${at}`);
      const here = { site_name: `Lee ${at}`, building_type: `Bakery ${at}` };
      const owner = { last_name: `Lee ${at}`, email: `${at}@example.com` };
      expect(sites['first']).toMatchObject({ ...here, customer: owner });
      // The email was typed on the phone and must arrive even if its first sync broke off, while
      // the name must be the one the office gave last.
      expect(await phone.held('customers')).toMatchObject([{ s_last_name: `Lee ${at}`, email: owner.email }]);
      expect(await phone.held('sites')).toMatchObject([{ s_site_name: `Lee ${at}` }]);
    }
  },
);

it.each(['customers', 'sites'])('keeps what was typed back when the next visit begins (%s)', async (kind) => {
  const phone = await start();
  await firstVisit(phone);
  const type = (email: string, site_name: string) => {
    const site = phone.vars.sites['first'];
    Object.assign(site, { site_name }).customer!.email = email;
  };
  const { send } = FetchWebClient.prototype;
  // In the first round the phone learns that its wrong values have arrived; in the second it does
  // not.
  for (const isAnswered of [true, false]) {
    type('wrong@example.com', 'Wrong');
    let hasGone = false;
    const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
      if (hasGone) throw new WebError(0, '');
      const reply = await send.call(new FetchWebClient(), request);
      // Requests pass up to the first POST for this kind of record. Later ones fail, so the cloud
      // is left with half a sync.
      hasGone = request.method === 'POST' && request.address.includes(`/${kind}/`);
      if (hasGone && !isAnswered) throw new WebError(0, '');
      return reply;
    });
    await sync(phone, 'first').catch(() => undefined);
    line.mockRestore();
    // Without the reply, these are the values the phone last knew the cloud to have. Comparing
    // with those alone would show no change, although the cloud now holds the wrong ones.
    type('a@example.com', 'Mill');
    await useCloudData(phone, `next ${isAnswered}`);
    const typed = { site_name: 'Mill', customer: { email: 'a@example.com' } };
    // Beginning the visit reads the cloud, which must not put the wrong values back over what was
    // typed.
    expect(phone.vars.sites['first']).toMatchObject(typed);
    await sync(phone, 'first');
    expect(await phone.held('customers')).toMatchObject([typed.customer]);
    expect(await phone.held('sites')).toMatchObject([{ s_site_name: 'Mill' }]);
  }
});

/** Syncs over a line that breaks after so many requests: what follows is not sent, or not answered. */
async function syncOver(breaksAfter: number, roll: ReturnType<typeof dice>, phone: CloudForTests, project: string) {
  const { send } = FetchWebClient.prototype;
  const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (this: object, request) {
    const isBroken = breaksAfter-- <= 0;
    // Decided anew for each request on the broken line: either it does not reach the cloud, or the
    // cloud acts on it and the phone is not told.
    if (isBroken && roll(2)) throw new WebError(0, '');
    const reply = await send.call(this as FetchWebClient, request);
    if (isBroken) throw new WebError(0, '');
    return reply;
  });
  const isDone = await sync(phone, project).catch(() => false);
  // A restart reads what was stored, so what even a failed sync has learned is kept here.
  await phone.vars.storeProjectStructure();
  line.mockRestore();
  return isDone;
}

/** What phones and office change: the kind of record, the field, and the column that repeats it. */
const FIELDS = [
  ['customers', 'email', 'email'],
  ['customers', 'last_name', 's_last_name'],
  ['sites', 'site_name', 's_site_name'],
  ['sites', 'building_type', undefined],
  ['equipment', 'condenser_serial', 's_condenser_serial'],
  ['equipment', 'ah_model', 's_ah_model'],
  ['equipment', 'tonnage_nominal', undefined],
] as const;

/**
 * A value typed on a phone that no finished sync has yet confirmed.
 */
interface Edit {
  phone: number;
  /** The projects of one phone share their site, but not the copies of their system. */
  project?: string;
  field: (typeof FIELDS)[number];
  value: string;
}

it.each([3, 9, 12, 56])(
  'has in the cloud what each side has changed, whatever happens on the way (%i)',
  async (seed) => {
    // The same seed gives the same rolls, so a failing run can be repeated by its number.
    const roll = dice(seed);
    const texts = [0, 1, 2].map(() => new Map<string, string>());
    const phones = [await start(texts[0]), await start(texts[1]), await start(texts[2])];
    await firstVisit(phones[0]);
    // The value that reached the cloud last for each field. The keys are the very entries of
    // `FIELDS`, as a Map compares arrays by identity.
    const wanted = new Map<Edit['field'], unknown>();
    // Starts with the photo that `firstVisit` has already put into the cloud.
    const taken = new Set(['first.jpg']);
    const tests = new Set<string>();
    let open: Edit[] = [];
    /** Came with a sync that failed: what was written over them since may stand. */
    const cameHalf = new Set<Edit>();

    // Gives the value in the column and in the record, or the record's twice if there is no
    // column. It also fails on a second row, which a repeated creation after a lost reply would
    // leave.
    const valueOf = async ([kind, name, column]: Edit['field']): Promise<unknown[]> => {
      const [row, ...others] = await phones[0].held(kind);
      expect(others).toEqual([]);
      const inRecord = (JSON.parse(row.o_json) as Record<string, unknown>)[name];
      return [column ? row[column] : inRecord, inRecord];
    };
    const syncOne = async (phone: number, project: string, breaksAfter = Infinity) => {
      const isDone = await syncOver(breaksAfter, roll, phones[phone], project);
      // Edits of customer and site have no project and are checked after a sync of any project of
      // the phone; those of a system wait for their own.
      for (const edit of open.filter((one) => one.phone === phone && (one.project ?? project) === project)) {
        const hasCome = (await valueOf(edit.field)).every((value) => value === edit.value);
        // Noted on arrival, not when typed, because the edit that reaches the cloud later wins.
        if (hasCome) wanted.set(edit.field, edit.value);
        // A finished sync must have delivered the edit, unless an earlier, failed one had brought
        // it and somebody has changed the field since.
        if (isDone) expect(hasCome || cameHalf.has(edit)).toBe(true);
        if (isDone) open = open.filter((one) => one !== edit);
        else if (hasCome) cameHalf.add(edit);
      }
    };

    for (let step = 0; step < 40; step++) {
      const phone = roll(3);
      const { vars } = phones[phone];
      const projects = Object.keys(vars.projects);
      const project = projects[roll(projects.length)];
      const field = FIELDS[roll(FIELDS.length)];
      const [kind, name, column] = field;
      const value = `${name} ${step}`;
      const action = roll(7);
      // A phone without a project has nothing to edit and takes one from the cloud first. Once it
      // has three, action 0 counts as an edit.
      if (!project || (action === 0 && projects.length < 3)) await useCloudData(phones[phone], `p${step}`);
      else if (action < 3) {
        const site = vars.siteOf(project)!;
        const record = { customers: site.customer!, sites: site, equipment: vars.equipmentOf(project)! }[kind];
        Object.assign(record, { [name]: value });
        const edit = { phone, field, value, ...(kind === 'equipment' && { project }) };
        // A newer value takes the place of one still waiting: after 'email 4' and 'email 9' on one
        // phone, 'email 9' alone is expected to arrive.
        open = [
          ...open.filter((one) => !(one.phone === phone && one.field === field && one.project === edit.project)),
          edit,
        ];
        if (roll(2)) await vars.storeProjectStructure();
      } else if (action === 3) {
        // The first phone serves merely as a way to the rows; the change is the office's.
        const [row] = await phones[0].held(kind);
        const o_json = JSON.stringify({ ...(JSON.parse(row.o_json) as object), [name]: value });
        // The office may correct a column alone.
        await phones[0].correct(kind, row.id, {
          ...(column && { [column]: value }),
          ...((!column || roll(2)) && { o_json }),
        });
        // The office writes straight into the cloud, so its value counts at once.
        wanted.set(field, value);
      } else if (action === 4) {
        // An edit is in `open` as soon as it is typed. Losing it in the restart would make the
        // next finished sync fail the check in `syncOne`.
        await vars.storeProjectStructure();
        phones[phone] = await start(texts[phone]);
      } else if (action === 5) {
        // Short ones lie in their record, long ones beside it.
        const photo = {
          tag: 'attic',
          section: 'attic',
          file_name: `${step}.jpg`,
          id: step + 2,
          about: 'y'.repeat(roll(9000)),
        };
        const attic = { name: 'Attic', hasNotes: true, notes: 'wet', photos: [] };
        // Creates the photos and the attic where they are missing and otherwise adds to those
        // already there.
        ((vars.equipmentOf(project)!.photos ??= {})['attic'] ??= attic).photos.push(photo as unknown as Photo);
        taken.add(photo.file_name);
        vars.projects[project].tests!.push({ test_id: value, testInfo: { notes: 'x'.repeat(roll(9000)) } });
        tests.add(value);
      } else await syncOne(phone, project, roll(3) ? undefined : roll(8));
    }
    // Brings in whatever is still waiting, over a line that holds. One round is enough, since the
    // cloud alone is checked below and not the phones.
    for (const [phone, { vars }] of phones.entries())
      for (const project of Object.keys(vars.projects)) await syncOne(phone, project);

    // One of the two places is enough, because the office may have corrected the column and left
    // the record behind.
    for (const [field, value] of wanted) expect(await valueOf(field)).toContain(value);
    const [system] = recordsOf(await phones[0].held('equipment'));
    // Compared as sets, since the order depends on which phone synced first.
    expect(new Set(system.photos!['attic'].photos.map((photo) => photo.file_name))).toEqual(taken);
    const sent = (await phones[0].held('tests')).flatMap(({ o_json }) => JSON.parse(o_json) as { test_id: string }[]);
    expect(new Set(sent.map(({ test_id }) => test_id))).toEqual(tests);
  },
  60_000,
);

type Half = 'Test In' | 'Test Out';

/** Saves a test as the engine does. */
function take(project: ProjectRecord, half: Half, timestamp_created: number): string | undefined {
  const { specialProjectType: type, tests = [] } = project;
  const before = new Set(tests);
  const test_id = `${half} ${timestamp_created}`;
  const test = { test_id, type: 'A/C System Snapshot', timestamp_created, specialTestType: '', testInfo: {} };
  if (isZuzType(type)) placeTestInOrOut(project, test, half);
  else appendTest(project, test);
  // Is not told which test is meant, so it has to run after the test has been put into the list.
  if (isPartnerType(type)) placePartnerTest(project, half === 'Test In' ? 'baseline' : 'tuned');
  // A repeated baseline takes the place of the first.
  if (isPartnerType(type) && half === 'Test In') project.tests = project.tests!.filter((one) => !before.has(one));
  return project.tests!.includes(test) ? test_id : undefined;
}

it.each(
  ['efficiency', 'RAZ', 'REDozezu - Midstream', 'Sarnell'].flatMap((kind) => [1, 2, 3].map((seed) => [kind, seed])),
)(
  'has the tests of a team in their places, whatever happens on the way (%s, %i)',
  async (kind, seed) => {
    const roll = dice(Number(seed));
    const texts = [0, 1, 2].map(() => new Map<string, string>());
    // Each phone keeps its own storage, from which its restarts below begin again.
    const phones = await Promise.all(texts.map((stored) => start(stored, TEAM)));
    for (const phone of phones) {
      await begin(phone, 'job', String(kind));
      await sync(phone, 'job');
    }
    const taken: Record<Half, string[]> = { 'Test In': [], 'Test Out': [] };
    const log: string[] = [];
    for (let step = 1; step <= 40; step++) {
      const at = roll(3);
      const project = phones[at].vars.projects['job'];
      // The first twenty steps take tests in and the rest tests out. The step is also the creation
      // time, so a later step means a newer test.
      const half = step > 20 ? 'Test Out' : 'Test In';
      const action = roll(5);
      if (action < 2) {
        // A technician without a network may know of no test before the work.
        if (half === 'Test Out' && !project.tests?.length) continue;
        const test = take(project, half, step);
        log.push(`${at} takes ${test}`);
        expect(test).toBeDefined();
        taken[half].push(test!);
        // Stored at once, because the restart below does not store anything first.
        await phones[at].vars.storeProjectStructure();
      } else if (action === 2) {
        phones[at] = await start(texts[at], TEAM);
      } else log.push(`${at} syncs: ${await syncOver(roll(2) ? Infinity : roll(9), roll, phones[at], 'job')}`);
    }
    // Twice round, because after the first round the earlier phones still lack what the later ones
    // have sent.
    for (const phone of [...phones, ...phones]) await sync(phone, 'job');

    const [newestIn, newestOut] = [taken['Test In'].at(-1), taken['Test Out'].at(-1)];
    const namesOf = (tests: ProjectRecord['tests']) => tests!.map(({ test_id }) => test_id);
    const { cloud_id_tests } = phones[0].vars.projects['job'];
    const row = (await phones[0].held('tests')).find(({ id }) => id === cloud_id_tests)!;
    const lists = [...phones.map(({ vars }) => vars.projects['job'].tests), JSON.parse(row.o_json)].map(namesOf);
    // An efficiency job keeps every test; the other kinds keep the newest of each half. Tests in
    // at steps 3 and 8 and one out at 25 leave 'Test In 8' and 'Test Out 25'.
    const all = kind === 'efficiency' ? [...taken['Test In'], ...taken['Test Out']] : [newestIn, newestOut];
    for (const names of lists)
      expect(kind === 'Sarnell' ? names.slice(0, 2) : names, log.join('\n')).toEqual(all.filter(Boolean));
    expect(phones.map(({ vars }) => vars.isSynced('job'))).toEqual(phones.map(() => kind === 'efficiency'));
  },
  60_000,
);

it("documents a contractor's unit with the same test when a colleague's comes in before it", async () => {
  const [first, second] = [await start(undefined, TEAM), await start(undefined, TEAM)];
  const projects: ProjectRecord[] = [];
  // The second phone gets hour 0 and the first hour 1, so the colleague's test is the older one
  // although it is synced later.
  for (const [hour, phone] of [second, first].entries()) {
    await begin(phone, 'job', 'Brandvik - Gas Package Unit');
    const project = phone.vars.projects['job'];
    const test = { test_id: `at ${hour}`, type: 'A/C System Snapshot', timestamp_created: hour + 1 };
    project.tests!.push({ ...test, testInfo: { data: { airflow: 800 } } });
    // Each phone has just its own test here, so index 0 means a different test on each.
    projects.push(Object.assign(project, { cooling_snapshot_index: 0 }));
  }
  // The second phone brings 'at 0' into a job that already has 'at 1', and the first syncs again
  // to learn of it.
  for (const phone of [first, second, first]) await sync(phone, 'job');
  const written = (await first.held('projects')).find(({ id }) => id === projects[0].cloud_id)!;
  // The index must follow the test and not the place: once 'at 0' stands in front, it has to be 1,
  // on the second phone as well.
  for (const project of [...projects, JSON.parse(written.o_json) as ProjectRecord])
    expect(project.tests![project.cooling_snapshot_index!].test_id).toBe('at 1');
});

it.each(['at once', 'when the line is back', 'after a restart'])(
  'tells colleagues %s that an office has accepted their job',
  async (when) => {
    const texts = new Map<string, string>();
    let first = await start(texts, TEAM);
    const [second, third] = [await start(undefined, TEAM), await start(undefined, TEAM)];
    for (const phone of [first, second]) {
      await begin(phone, 'job', 'RAZ');
      await sync(phone, 'job');
    }
    // Reads `first` at the time of the call, so it also works after the restart has replaced the
    // phone.
    const isInCloud = () => first.vars.recordKeeper.records.isHeld('projects', 'job', 'cloud');
    await vi.waitFor(() => expect(isInCloud()).toBe(true));
    const { send } = FetchWebClient.prototype;
    // Except in the case 'at once', just the submission itself gets through, so the office accepts
    // the job while the phone cannot tell the cloud.
    const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (this: object, request) {
      if (when !== 'at once' && !request.address.endsWith('/saveJson')) throw new WebError(0, '');
      return send.call(this as FetchWebClient, request);
    });
    await first.cloud.submitProject(
      { Object: { projectObj: {}, siteObj: {}, equipmentObj: {} } } as ProjectSubmission,
      'job',
    );
    // The acceptance counts on this phone even while the cloud has not heard of it.
    expect([first.vars.projects['job'].submitted, isInCloud()]).toEqual([true, true]);
    // The key of the job is kept in storage until the cloud has been told, which is how it
    // outlives a restart.
    await vi.waitFor(async () => expect(await first.store.get(UNTOLD)).toEqual(when === 'at once' ? null : ['job']));
    line.mockRestore();
    if (when === 'when the line is back') first.network.changes.next('back');
    if (when === 'after a restart') {
      first = await start(texts, TEAM);
      await first.cloud.whoAmI();
    }
    await vi.waitFor(async () => expect(await first.store.get(UNTOLD)).toBeNull());
    // The second phone already has the job and must learn of the acceptance, while the third finds
    // it on beginning the job.
    await second.vars.bringUpToDate!('job');
    await begin(third, 'job', 'RAZ');
    expect([second, third].map(({ vars }) => vars.projects['job'].submitted)).toEqual([true, true]);
    // The project itself has not changed.
    const sent = (await second.sent()).length;
    await sync(second, 'job');
    // Learning that the job was accepted must not look like a change of its own, so this sync
    // sends no request.
    expect([(await second.sent()).length, isInCloud()]).toEqual([sent, true]);
  },
);

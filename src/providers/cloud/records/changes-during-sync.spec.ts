/*
 * Checks that changes made on the phone while a sync runs are neither lost nor wrongly reported as
 * saved. A local cloud server and a phone on an in-memory store are made anew for each test.
 * `sync` numbers the requests of one sync, and can make a change or a failure happen at a chosen
 * one. `isInCloud` then compares what the cloud holds with what the phone has, and the tests hold
 * that against `isSynced`. The first tests instead hold back one request or answer and let it
 * arrive late.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { FetchWebClient } from '../../../platform/fetch-web-client';
import { WebError } from '../../../platform/web-client';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { CustomerRecord, EquipmentRecord, ProjectRecord, SiteRecord } from '../../global-vars/records';
import { RecordSync } from './record-sync';

let shared: Awaited<ReturnType<typeof startCloud>>;
/**
 * What the phone has stored. It outlives a run of the app: `start` builds the next phone on the
 * same texts.
 */
let texts: Map<string, string>;
let phone: CloudForTests;

/** A run of the app on the phone. */
async function start(): Promise<void> {
  phone = await cloudForTests({ shared, texts });
  await phone.vars.recordKeeper.records.complete;
  // With an id in the profile, the ownership check need not ask the cloud who the user is.
  phone.vars.profile = { id: 1, zv_company: { id: 2 } };
}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  shared = await startCloud({ port: 0, reusesConnections: false });
  texts = new Map();
  await start();
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

const photo = (file_name: string) => ({ tag: 'attic', section: 'attic', aspect_ratio: 1, file_name });

/** A visit of which every record names itself. */
function addVisit({ projects, sites, equipment }: GlobalVars, key: string): void {
  // Each text contains the key, so a record that ends up with the wrong visit shows in the
  // comparison.
  const tests = [{ test_id: `${key} test`, testInfo: { notes: 'x'.repeat(9000) } }];
  projects[key] = { name: key, siteKey: key, equipmentKey: key, notes: `${key} notes`, tests };
  sites[key] = { site_name: `${key} site`, customer: { last_name: `${key} customer` } };
  equipment[key] = {
    condenser_serial: `${key} system`,
    photos: { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [photo(`${key}.jpg`)] } },
  };
}

/** What a technician may do while a sync runs. */
const CHANGES: Record<string, (vars: GlobalVars, key: string) => unknown> = {
  'a field of the project': ({ projects }, key) => (projects[key].notes = 'changed'),
  'a field of the site': (vars, key) => (vars.siteOf(key)!.site_name = 'changed'),
  'a field of the customer': (vars, key) => (vars.siteOf(key)!.customer!.last_name = 'changed'),
  'a field of the system': (vars, key) => (vars.equipmentOf(key)!.condenser_serial = 'changed'),
  'a saved test': ({ projects }, key) => projects[key].tests!.push({ test_id: `${key} second` }),
  'a deleted test': ({ projects }, key) => projects[key].tests!.pop(),
  'another site': (vars, key) => {
    // Adds a whole second visit, but the project takes only its site. The former site stays on the
    // phone without being this project's any more.
    addVisit(vars, `${key} other`);
    vars.projects[key].siteKey = `${key} other`;
  },
  'the site of another project': ({ projects }, key) => (projects[key].siteKey = 'neighbour'),
  'another system': (vars, key) => {
    addVisit(vars, `${key} other`);
    vars.projects[key].equipmentKey = `${key} other`;
  },
  'a new photo': (vars, key) => vars.equipmentOf(key)!.photos!['attic'].photos.push(photo(`${key} second.jpg`)),
  'a deleted photo': (vars, key) => vars.equipmentOf(key)!.photos!['attic'].photos.pop(),
};

interface Visit {
  project?: ProjectRecord;
  site?: SiteRecord;
  customer?: CustomerRecord;
  system?: EquipmentRecord;
  tests?: ProjectRecord['tests'];
}

/**
 * Puts either side into the same order, so that two visits can be compared as JSON. It covers the
 * fields that `CHANGES` touches. The tests come twice, since the cloud has them both within the
 * project and in a row of their own.
 */
const contentOf = ({ project, site, customer, system, tests }: Visit, hasArrived: (photo?: number) => boolean) => [
  project?.notes,
  project?.tests?.map(({ test_id }) => test_id),
  site?.site_name,
  customer?.last_name,
  system?.condenser_serial,
  tests?.map(({ test_id }) => test_id),
  system?.photos?.['attic'].photos.map(({ file_name, id }) => [file_name, hasArrived(id)]),
];

/** Whether somebody who asks the cloud for the project finds all that this phone has of it. */
async function isInCloud(key: string): Promise<boolean> {
  const { vars } = phone;
  const [projects, sites, customers, systems, tests, files] = await Promise.all(
    ['projects', 'sites', 'customers', 'equipment', 'tests', 'files'].map(phone.held),
  );
  const row = (rows: typeof sites, id: unknown) => rows.find((one) => one.id === id);
  const recordOf = <T>(found?: { o_json: string }) => (found ? (JSON.parse(found.o_json) as T) : undefined);
  const project = row(projects, vars.projects[key].cloud_id);
  // From here on the cloud's own links are followed: project to site, site to customer, project to
  // system. A record that has arrived but isn't linked therefore counts as missing. Only the
  // project and the tests are found by the ids that the phone knows.
  const site = row(sites, project?.['zv_site_id']);
  const there: Visit = {
    project: recordOf(project),
    site: recordOf(site),
    customer: recordOf(row(customers, site?.['zv_customer_id'])),
    system: recordOf(row(systems, project?.['zv_equipment_id'])),
    tests: recordOf(row(tests, vars.projects[key].cloud_id_tests)),
  };
  const here: Visit = {
    project: vars.projects[key],
    site: vars.siteOf(key),
    customer: vars.siteOf(key)?.customer,
    system: vars.equipmentOf(key),
    tests: vars.projects[key].tests,
  };
  // A file that the cloud has listed but not yet received doesn't count. The phone's side below
  // says true for each photo, so the two are equal only when all photos are uploaded.
  const hasFile = (id?: number) => row(files, id)?.['uploaded'] === true;
  return JSON.stringify(contentOf(there, hasFile)) === JSON.stringify(contentOf(here, () => true));
}

it('lets a photo that is long on its way undo nothing that has gone since', async () => {
  addVisit(phone.vars, 'visit');
  const { vars, cloud } = phone;
  const { send } = FetchWebClient.prototype;
  let arrive: (() => void) | undefined;
  const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
    // Held before it is sent, so the server hears of the photo's content only after the next sync
    // is over.
    if (request.address.endsWith('/storage')) await new Promise<void>((resolve) => (arrive = resolve));
    return send.call(new FetchWebClient(), request);
  });
  await cloud.saveCustomerSiteEquipment(undefined, true, 'visit');
  // The save ends while the photo is still on its way, so the test waits until the upload has
  // really begun.
  await vi.waitFor(() => expect(arrive).toBeDefined());
  // The held request has its own reference to the real `send` and goes on later. Requests from
  // here on are not held.
  line.mockRestore();
  vars.equipment['visit'].photos!['attic'].photos.pop();
  vars.sites['visit'].customer!.last_name = 'Lee';
  await sync('visit');
  expect(vars.isSynced('visit')).toBe(true);
  arrive!();
  await vi.waitFor(() => expect(phone.told).toEqual([expect.stringContaining('Project Data Saved')]));
  expect(vars.isSynced('visit')).toBe(true);

  // A correction by the office must still reach the phone after the late upload, which it would
  // not if the customer then passed for changed on the phone.
  const { id } = (await phone.held('customers')).find(({ s_last_name }) => s_last_name === 'Lee')!;
  await phone.correct('customers', id, { s_last_name: 'Leigh' });
  await sync('visit');
  expect(vars.sites['visit'].customer).toMatchObject({ last_name: 'Leigh' });
});

/** Begins a sync that waits for the answer to such a request, and for which the next one doesn't. Gives how it arrives. */
async function hangingAnswer(path: string): Promise<() => Promise<unknown>> {
  const timer = vi.mocked(setTimeout).getMockImplementation()!;
  // A wait of five minutes, 300,000 ms, becomes 20 ms, so the next sync soon gives up on the
  // hanging one. Other waits go to the earlier mock unchanged.
  vi.mocked(setTimeout).mockImplementation(((work: () => void, wait?: number) =>
    timer(work, wait === 5 * 60_000 ? 20 : wait)) as typeof setTimeout);
  const { send } = FetchWebClient.prototype;
  let arrive: (() => void) | undefined;
  const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
    const reply = await send.call(new FetchWebClient(), request);
    // The server has already answered, so the held reply shows the cloud as it was then. Once
    // `arrive` is set, later requests to the same path pass, or the next sync would hang as well.
    if (!arrive && request.address.includes(path)) await new Promise<void>((resolve) => (arrive = resolve));
    return reply;
  });
  const first = phone.cloud.saveCustomerSiteEquipment(undefined, false, 'visit').catch(() => false);
  await vi.waitFor(() => expect(arrive).toBeDefined());
  // A function is returned because the caller decides when the answer arrives. It also waits for
  // the first sync to end, so that what this does with the late answer is done before the test
  // goes on.
  return async () => {
    arrive!();
    await first;
    line.mockRestore();
  };
}

it('lets an answer for which the next sync has not waited undo nothing that has gone since', async () => {
  addVisit(phone.vars, 'visit');
  const site = phone.vars.sites['visit'];
  await sync('visit');
  site.site_name = 'Old mill';
  await sync('visit');
  // This answer was written while the cloud still had 'Old mill', and it arrives after 'New mill'
  // has been sent.
  const answer = await hangingAnswer('/sites/get/');
  site.site_name = 'New mill';
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, 'visit');
  await answer();
  expect([site.site_name, await isInCloud('visit')]).toEqual(['New mill', true]);
});

it('lets a late answer about the tests undo nothing that the office has corrected since', async () => {
  addVisit(phone.vars, 'visit');
  await sync('visit');
  const project = phone.vars.projects['visit'];
  const correct = (name: string) => phone.correct('projects', project.cloud_id, { s_project_name: name });
  // Gives the sync something to send.
  project.job_number = '1';
  const answer = await hangingAnswer('/tests/');
  await correct('Old mill');
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, 'visit');
  // When the late answer arrives, the phone has a stored change that it hasn't sent. The last sync
  // has to send this and still take the office's 'New mill'.
  project.job_number = '2';
  await phone.vars.storeProjectStructure();
  await answer();
  await correct('New mill');
  await sync('visit');
  expect(project.name).toBe('New mill');
});

it('sends a photo that is taken while a sync runs, and says that all is saved', async () => {
  addVisit(phone.vars, 'visit');
  await sync('visit');
  await vi.waitFor(() => expect(phone.vars.isSynced('visit')).toBe(true));
  const { web } = phone.services;
  const { send } = web;
  const { photos } = phone.vars.equipment['visit'].photos!['attic'];
  web.send = (request) => {
    // The photo comes just as the sync asks for the project, so the sync has begun without it.
    if (request.address.includes('/projects/get/')) photos.push(photo('second.jpg'));
    return send(request);
  };
  await phone.cloud.saveCustomerSiteEquipment(undefined, true, 'visit');
  await vi.waitFor(() => expect(phone.told).toEqual([expect.stringContaining('Project Data Saved')]));
  expect(await isInCloud('visit')).toBe(true);
});

/** What becomes of a request. */
const ENDINGS = ['answered', 'refused', 'lost on the way back', 'never sent', 'the last of this run'] as const;

/** Syncs a project; gives how many requests that took. Something may happen while one of them is on its way. */
async function sync(key: string, at = -1, meanwhile?: () => unknown, ending: (typeof ENDINGS)[number] = 'answered') {
  let requests = 0;
  let hasEnded = false;
  const { send } = FetchWebClient.prototype;
  const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
    // Requests count from 0, so the default of -1 picks none and the sync runs undisturbed.
    const isIt = requests++ === at;
    // The server sees nothing of such a request. Once the run has ended, every further request
    // fails the same way, as without a network.
    if (hasEnded || (isIt && ending === 'never sent')) {
      if (isIt) await meanwhile?.();
      throw new WebError(0, '');
    }
    // A refusal comes with status 200 and tells of the error only in its text. The server isn't
    // asked, so its records stay as they were.
    if (isIt && ending === 'refused') {
      await meanwhile?.();
      return { status: 200, text: '{"status":"error","message":"Validation failed"}' };
    }
    const reply = await send.call(new FetchWebClient(), request);
    if (!isIt) return reply;
    // By now the server has done its work, also when the answer is then lost. The change is stored
    // before the texts are copied below, so that the next run starts with it.
    await meanwhile?.();
    hasEnded = ending === 'the last of this run';
    // What the run that ends still writes must not reach the next one.
    if (hasEnded) texts = new Map(texts);
    if (ending !== 'answered') throw new WebError(0, '');
    return reply;
  });
  // The spy leaves `finish` working and only collects its promises. The save can end before that
  // work does, and a result read too early would be wrong.
  const finish = vi.spyOn(RecordSync.prototype as unknown as { finish(): Promise<void> }, 'finish');
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, key).catch(() => undefined);
  // A photo may need a sync of its own.
  for (const { value } of finish.mock.results) await value;
  await phone.vars.storeProjectStructure();
  finish.mockRestore();
  line.mockRestore();
  if (hasEnded) {
    // Replaces `phone`, so records taken from it before this call belong to the ended run. Callers
    // have to read `phone.vars` again.
    await start();
  }
  return requests;
}

/** A project that is new to the cloud, or one of which every record has changed since. */
async function prepare(key: string, isNew: boolean): Promise<void> {
  // One of the changes moves a project to this site, which must then be on the phone and already
  // known to the cloud.
  if (!phone.vars.projects['neighbour']) {
    addVisit(phone.vars, 'neighbour');
    await sync('neighbour');
  }
  addVisit(phone.vars, key);
  if (isNew) return;
  await sync(key);
  // Project, site, customer and system each get something to send. `contentOf` compares none of
  // these four fields, so they add requests without touching the comparison.
  Object.assign(phone.vars.projects[key], { job_number: 'J2' });
  phone.vars.sites[key].building_type = 'Bakery';
  phone.vars.sites[key].customer!.email = 'a@example.com';
  phone.vars.equipment[key].ah_model = 'M2';
}

const changeAndStore = async (change: (typeof CHANGES)[string], key: string) => {
  change(phone.vars, key);
  // Stored at once, because a run that ends at this request passes on only what is in the store.
  await phone.vars.storeProjectStructure();
};

/** ms, on a busy machine. */
const PATIENCE = 60_000;

it.each(Object.entries(CHANGES))(
  'tells whether the cloud has %s that came while a sync ran',
  async (_, change) => {
    for (const isNew of [true, false])
      for (let at = 0, requests = 1; at < requests; at++) {
        // A fresh key for each round, such as 'new 0' or 'known 3', keeps earlier rounds out of
        // the result.
        const key = `${isNew ? 'new' : 'known'} ${at}`;
        await prepare(key, isNew);
        // The first round tells how many requests there are, and the loop goes on to the last: if
        // a sync takes 6, the change comes at 0 to 5 in turn.
        requests = await sync(key, at, () => changeAndStore(change, key));
        // Either answer is right here, as long as the phone's agrees with the cloud. The key is
        // compared only to name the round that fails.
        expect([key, phone.vars.isSynced(key)]).toEqual([key, await isInCloud(key)]);
        await sync(key);
        expect([key, phone.vars.isSynced(key), await isInCloud(key)]).toEqual([key, true, true]);
      }
  },
  PATIENCE,
);

it.each(ENDINGS.slice(1))(
  'brings a change that came during a sync with the next one when the request is %s',
  async (ending) => {
    const changes = Object.values(CHANGES);
    // Each ending starts at another change, so the same request meets different changes. 'refused'
    // starts at 1: request 0 gets the change at index 1, and request 10 gets 11 % 11 = 0. With
    // eleven changes and eleven rounds, each change comes once for new and once for known
    // projects.
    let next = ENDINGS.indexOf(ending);
    for (const isNew of [true, false])
      for (let at = 0; at < 11; at++) {
        const key = `${isNew ? 'new' : 'known'} ${at}`;
        await prepare(key, isNew);
        const change = changes[next++ % changes.length];
        await sync(key, at, () => changeAndStore(change, key), ending);
        // The phone may not have heard that all has arrived.
        if (phone.vars.isSynced(key)) expect([key, await isInCloud(key)]).toEqual([key, true]);
        // Undisturbed this time, so whatever the failure left behind must now be sent.
        await sync(key);
        expect([key, phone.vars.isSynced(key), await isInCloud(key)]).toEqual([key, true, true]);
      }
  },
  PATIENCE,
);

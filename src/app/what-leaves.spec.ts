import { EMPTY, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import layout from '../assets/pdf_templates/main.json' with { type: 'json' };
import { accountOn } from '../../local/cloud/account.fixture';
import { cloudForTests, type CloudForTests } from '../../local/cloud/cloud.fixture';
import { FetchWebClient } from '../platform/fetch-web-client';
import type { WebRequest } from '../platform/web-client';
import type { AuthProvider } from '../providers/cloud/auth';
import { reasonNotToSend } from '../providers/cloud/ownership';
import { ImportConnect } from '../providers/cloud/links/import-connect';
import type { ImportNeeds } from '../providers/cloud/links/import-needs';
import { RAVAzedavo } from '../providers/engine/ravazedavo';
import { noteCustomer } from '../providers/engine/visit/customer';
import { plainCollaborators, SilentDialogs } from '../providers/engine/stand-ins';
import { newProjectRecords } from '../providers/global-vars/new-records';
import { visitOf } from '../providers/global-vars/quick-tests/quick-tests';
import { nextCustomer } from '../providers/global-vars/quick-tests/next-customer';
import { STAGING } from '../providers/global-vars/records';
import type { PhotoManager } from '../providers/photos/photo-manager';
import { ExportFile } from '../providers/reports/export/export-file';
import type { Page } from '../providers/reports/paper/drawing';
import type { PdfWriter } from '../providers/reports/paper/write-pdf';
import type { SavedTest } from '../providers/reports/report-records';
import { claimForCompany } from '../providers/project-template/start/new-project';
import type { StartServices } from '../providers/project-template/start/start-services';
import { proposedTemplate } from '../providers/reports/report-template';
import { TestReports } from '../providers/reports/test-reports';

const TOKEN = 'token-of-the-partner';
/** The customers of this morning and of now. */
const [EARLIER, PRESENT] = ['Quillfeather', 'Ottershaw'];

/**
 * The record names no company. `signIn()` uses one password for all users, so this one has to
 * carry it too.
 */
const WITHOUT_COMPANY = { email: 'alone@example.com', password: 'zelvora', permissions: ['title24'] };

let phone: CloudForTests;
let engine: RAVAzedavo;
let account: AuthProvider;
/** Everything that leaves the app: requests, and what other apps are given. */
let out: { to: string; headers?: object; text: string }[];

beforeEach(async () => {
  // Keeps the output quiet and also records the calls: some tests wait for the 'Profile:' warning
  // to know that loading the profile has failed.
  vi.spyOn(console, 'warn').mockReturnValue();
  out = [];
  // The real method is taken before the spy replaces it. Looked up inside the spy, it would be the
  // spy itself and call itself without end.
  const { send } = FetchWebClient.prototype;
  vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(function (this: FetchWebClient, request: WebRequest) {
    // Headers are kept apart from the text. A token is expected in an Authorization header, but
    // finding it in the address or body is a failure.
    const { address: to, headers, ...content } = request;
    out.push({ to, headers, text: to + JSON.stringify(content) });
    return send.call(this, request);
  });
  phone = await cloudForTests({ user: 'everything@example.com' });
  const { vars, store } = phone;
  // The phone and the tests have to share one engine, or the snapshots taken here would not be in
  // the project data that is sent.
  engine = phone.engine.now = new RAVAzedavo(plainCollaborators({ store, globalVars: vars }));
  vars.setDefaultProject();
  // A direct `fetch` does not pass through the spied client, so this preparation is not recorded
  // in `out`.
  await fetch(`${vars.cloudURL}/control/records`, {
    method: 'POST',
    body: JSON.stringify({ kind: 'users', record: WITHOUT_COMPANY }),
  });
  account = accountOn(phone);
  await signIn('everything@example.com');
});
afterEach(async () => {
  vi.restoreAllMocks();
  await phone.close();
});

async function signIn(email: string): Promise<void> {
  expect(await account.login({ email, password: 'zelvora' })).toBe(true);
  // A resolved login is not enough: the tests go on only when the permissions are in the store.
  await vi.waitFor(async () => expect(await phone.store.get('permissions')).toBeTruthy());
}

async function takeTest(): Promise<SavedTest> {
  // Subscribed before the snapshot is taken, so a save that is announced at once is not missed.
  const saved = new Promise((resolve) => engine.save.subscribe(resolve));
  engine.data.superheat = 11;
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  await saved;
  // The new test is the last one of the active project, so callers must have activated the project
  // they mean.
  return phone.vars.projectOf()!.tests!.at(-1)!.testInfo as SavedTest;
}

/** A visit that the cloud has. */
async function earlierVisit(): Promise<void> {
  const { vars, cloud } = phone;
  const { key, site } = newProjectRecords(vars, { name: 'Earlier' }, new Date());
  site.customer = { name: EARLIER };
  // `takeTest()` works on the active project, so without this the snapshot would go elsewhere.
  engine.activateProject(key);
  await takeTest();
  await cloud.saveCustomerSiteEquipment(undefined, false);
}

/** A job that another app hands over. */
async function takeJob(): Promise<string> {
  const { vars, cloud } = phone;
  const opened = new Subject<string>();
  const navigation = { appRootChanged: EMPTY, closeModals: async () => undefined, selectTab: async () => undefined };
  const needs = { links: { opened }, navigation, dialogs: new SilentDialogs(), vars, engine, cloud, pageQuery: '' };
  // Nobody keeps the object. It has to exist before `opened.next()` below, because a Subject does
  // not repeat earlier values to a late listener.
  new ImportConnect(needs as unknown as ImportNeeds);
  const job = {
    customer: { name: PRESENT, last_name: PRESENT },
    callback: { token: TOKEN, onShare: `${vars.cloudURL}/partner/share` },
  };
  opened.next(`zv://project?source=tolvane&id=7&json=${btoa(JSON.stringify(job))}`);
  // The link is handled asynchronously. The customer's name at the active project's site shows
  // that the job has arrived, and only then is `activeProject` its key.
  await vi.waitFor(() => expect(vars.siteOf()?.customer?.name).toBe(PRESENT));
  return vars.activeProject!;
}

function reportsOf(key: string, test: SavedTest): TestReports {
  const { vars, cloud, services, getBase64 } = phone;
  // Every modal gets this same answer, so a report never waits for a user.
  const choice = { generate: true, template: proposedTemplate(undefined) };
  let paper = '';
  const writer = {
    face: { widthOf: (text: string) => text.length / 2 },
    write: async (pages: AsyncIterable<Page>) => {
      // Pages are kept as JSON instead of being drawn, which makes the printed words searchable.
      for await (const page of pages) paper += JSON.stringify(page);
      return new Blob();
    },
  };
  const handOver = async (address: string): Promise<void> => {
    // The link carries base64 with URL-friendly signs: 'a-_,' becomes 'a+/=' before `atob()`.
    // Without decoding, a name inside the JSON would go unnoticed.
    const json = /json=([^&]*)/.exec(address)![1].replace(/[-_,]/g, (sign) => ({ '-': '+', _: '/' })[sign] ?? '=');
    // Two entries for one hand-over: the link with its decoded data, and the words of the report.
    // Neither has headers, so the token check passes over them.
    out.push({ to: 'another app', text: address + atob(json) }, { to: 'another app, as a report', text: paper });
  };
  const needs = {
    vars,
    engine,
    dialogs: services.dialogs,
    browser: { outside: handOver },
    navigation: { modal: async <T>() => choice as T },
    photos: { getBase64, reduceSizeAndGetBase64: async () => undefined } as unknown as PhotoManager,
    exportFile: new ExportFile({
      device: { onDevice: true, system: 'ios' },
      lifecycle: { ready: async () => undefined },
      files: {
        exists: async () => true,
        makeFolder: async () => undefined,
        write: async () => undefined,
        readDataUrl: async () => 'data:application/pdf;base64,AA==',
      },
      opener: { open: async () => undefined },
      download: () => undefined,
      failed: () => undefined,
    }),
    openWriter: async () => writer as unknown as PdfWriter,
    readLayout: async () => layout,
  };
  // Printing does nothing, while cloud and account are the real ones of this phone, so their
  // requests reach the spy.
  const outlets = {
    printer: { sendToPrinter: () => undefined },
    cloud,
    account,
  };
  return new TestReports(needs, outlets as ConstructorParameters<typeof TestReports>[1], key, test);
}

/** All ways by which a project and its test leave the app. */
function waysOut(key: string, test: SavedTest): Record<string, () => Promise<unknown>> {
  const { cloud, vars } = phone;
  const { stream } = cloud;
  const reports = reportsOf(key, test);
  // A function, so each way gathers the data when it runs and not when the table is built. The
  // callers go through the table in its written order, which puts a plain sync first.
  const submission = () => engine.gatherProjectData(key);
  const photo = { tag: PRESENT, section: 'equipment', aspect_ratio: 1, file_name: 'a.jpg' };
  return {
    'a sync': () => cloud.saveCustomerSiteEquipment(undefined, true, key),
    'a photo': () => cloud.files.sendPhoto(key, photo, 'data:image/jpeg;base64,AA=='),
    'a sync with a report': async () => cloud.saveCustomerSiteEquipment(await submission(), true, key),
    'a program': async () => cloud.submitProject(await submission(), key),
    'a partner firm': async () => cloud.submitSarnellProject(await submission(), key),
    'a vendor': async () => cloud.submitToVendor(key, await submission()),
    'the service of a job': async () =>
      cloud.sendReportToThirdParty(vars.projects[key].cloud_id!, {
        n_report_type: 1,
        o_report_data: await submission(),
      }),
    'a stream': async () => {
      await stream.streamStart();
      // Also true when the stream did not start. A refused stream then ends the wait at once and
      // does not run into the time limit.
      const isSent = () => !stream.stream_b_streaming || out.some(({ to }) => to.endsWith('/data'));
      await vi.waitFor(() => expect(isSent()).toBe(true));
      if (stream.stream_b_streaming) await stream.streamStop();
    },
    'the PDF service': async () => {
      // Counted before the call, so a message from an earlier way cannot end the wait.
      const before = phone.told.length;
      await reports.sendCaliforniaPDF();
      await vi.waitFor(() => expect(phone.told.length).toBeGreaterThan(before));
    },
    'the partner': () => reports.createPDF('exporttocallback'),
    'the calling app': () => reports.createPDF('export'),
  };
}

it("sends a partner's token to that partner alone, and nothing about another customer to anybody", async () => {
  await earlierVisit();
  const key = await takeJob();
  // The technician was offered another customer's system, and hasn't chosen it.
  Object.assign(phone.vars.projects[key], { systems_passed: [EARLIER] });
  // The job's project is the active one now, so this test belongs to the present customer.
  const test = await takeTest();
  // Shows that the earlier name really is visible in `out` when it is sent. Without this the empty
  // results below could come from a recorder that misses it.
  expect(out.some(({ text }) => text.includes(EARLIER))).toBe(true);
  const token = await phone.cloud.currentSignIn();
  // Collects the ways that sent nothing about the present customer. They would pass the other
  // checks without having tested anything.
  const silent: string[] = [];
  for (const [way, go] of Object.entries(waysOut(key, test))) {
    // Emptied for each way, so a finding belongs to that way alone. After the loop it still holds
    // the output of the last one, the calling app, which the final check uses.
    out = [];
    await go();
    if (!out.some(({ text }) => text.includes(PRESENT))) silent.push(way);
    for (const { to, headers, text } of out) {
      expect(
        [EARLIER, TOKEN, token!].filter((word) => text.includes(word)),
        `${way}: ${to}`,
      ).toEqual([]);
      // Addresses under '/partner/' must get the partner's token and the rest the user's own, so a
      // swap in either direction fails.
      const own = to.includes('/partner/') ? TOKEN : token;
      if (headers && 'Authorization' in headers) expect(headers.Authorization, way).toBe(`Bearer ${own}`);
    }
  }
  // What the calling app gets, it gets twice.
  expect([silent, out.filter(({ text }) => text.includes(PRESENT))]).toEqual([[], out]);
});

it('sends and shows nothing of the earlier customers of the quick tests', async () => {
  const { vars } = phone;
  const serve = (name: string) =>
    nextCustomer(vars, { since: Date.now() + 1, site: { customer: { name } }, system: {} });
  serve(EARLIER);
  await takeTest();
  serve(PRESENT);
  // `takeTest()` is awaited before the table is built. Both customers have used the same staging
  // project, so the earlier one could slip into any of these three ways.
  const { 'a sync': sync, 'a photo': photo, 'a stream': stream } = waysOut(STAGING, await takeTest());
  for (const go of [sync, photo, stream]) {
    out = [];
    await go();
    expect(out.some(({ text }) => text.includes(PRESENT))).toBe(true);
    expect(out.filter(({ text }) => text.includes(EARLIER))).toEqual([]);
  }
  // The customer is noted first and renamed afterwards. The stream may then carry neither the new
  // name nor the earlier customer's entry in the location log.
  noteCustomer(engine);
  vars.siteOf()!.customer!.name = 'Next';
  vars.projects[STAGING].geolocation_log = [{ coords: EARLIER, timestamp: 0 }];
  out = [];
  await stream();
  expect(out.filter(({ text }) => text.includes('"Next"') || text.includes(EARLIER))).toEqual([]);
});

/** Tries all ways by which somebody could tell another company's cloud of a project. */
async function expectKept(key: string, test: SavedTest): Promise<void> {
  for (const [way, go] of Object.entries(waysOut(key, test))) {
    out = [];
    // A refusal may come as a rejection. It is swallowed so that the remaining ways are tried too;
    // what counts is what went out.
    await go().catch(() => undefined);
    // Only addresses with '/api/' count as the cloud here. What goes to a partner or another app
    // is no finding in this check.
    const told = out.filter(({ to, text }) => to.includes('/api/') && text.includes(PRESENT));
    // Compares addresses instead of a count, so a failure shows where the data went.
    expect(
      told.map(({ to }) => to),
      way,
    ).toEqual([]);
  }
}

it("gives no other company's cloud what was made before its user signed in", async () => {
  const key = await takeJob();
  const test = await takeTest();
  // No logout comes first: the next user signs in straight over the one before.
  await signIn('title24@example.com');
  await expectKept(key, test);
});

it.each([
  ['until he signed out', 1],
  ['until the next user had signed in', 2],
])("gives no other company's cloud what a user made whose company was unknown %s", async (_, silent) => {
  await account.logout();
  // Each round lets one more answer about the user's profile get lost. One leaves the company
  // unknown for a while, two until after the next user has signed in.
  for (let call = 0; call < silent; call++) await phone.next('/api/dt/users/whoami', { drop: true });
  // The login itself still succeeds without the profile, so records can be made while the company
  // is unknown.
  expect(await account.login({ email: 'title24@example.com', password: 'zelvora' })).toBe(true);
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith('Profile:', expect.anything()));
  const key = await takeJob();
  const test = await takeTest();
  // A site without any project, to try a new project there as well as at the site of the job.
  phone.vars.sites['unused'] = { customer: { name: PRESENT } };
  await account.logout();
  await signIn('everything@example.com');
  // With one lost answer the project has got company 2 by now. With two it has none, and the
  // checks below must hold without that mark.
  expect(phone.vars.projects[key].company_id).toBe(silent === 1 ? 2 : undefined);
  // Opening a project claims a system without an owner for the user's company.
  const system = phone.vars.equipmentOf(key)!;
  if (!system.company_id) claimForCompany(phone as unknown as StartServices, system);
  await expectKept(key, test);
  // A new project at one of the other user's sites isn't sent, either.
  for (const siteKey of [phone.vars.projects[key].siteKey, 'unused']) {
    const other = newProjectRecords(phone.vars, { name: 'Other', siteKey }, new Date());
    // The sync refuses by rejecting with the value false, not with an error.
    await expect(phone.cloud.saveCustomerSiteEquipment(undefined, false, other.key)).rejects.toBe(false);
  }

  await account.logout();
  await signIn('title24@example.com');
  const { equipment, projects, sites } = phone.vars;
  // With the company known again, the notes of the maker are gone from all three kinds of records.
  expect(JSON.stringify([equipment, projects, sites])).not.toContain('made_by');
  out = [];
  // Holding back must not lose anything: for its own user the same project is sent, and it ends up
  // with his company.
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, key);
  expect(out.some(({ text }) => text.includes(PRESENT))).toBe(true);
  expect(phone.vars.projects[key]).toMatchObject({ company_id: 2 });
});

it('a live stream ends when its user signs out, also for those who watch it', async () => {
  const { stream } = phone.cloud;
  // Set before the start, because the share key in the address below is read from the details of
  // the started stream.
  stream.stream_b_share = true;
  await stream.streamStart();
  const watching = `${phone.vars.cloudURL}/lumetra/data?stream_id=${stream.stream_o_stream_details?.s_share_key}`;
  // Asks as a watcher would, without a sign-in and outside the recorded client.
  const watched = async (): Promise<unknown> => (await fetch(watching)).json();
  // Open at first, so the closed state at the end comes from what happens in between.
  expect(await watched()).toMatchObject({ open: true });
  await account.logout();
  await signIn('title24@example.com');
  expect([await watched(), stream.stream_b_streaming]).toMatchObject([{ open: false }, false]);
});

it('never sends the note of who has made a record on this phone', async () => {
  const { vars } = phone;
  // The note is put on the site by hand with the current user's name, so the sync is allowed and
  // has something to leave out.
  vars.sites[STAGING] = { customer: { name: PRESENT }, made_by: vars.username };
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, STAGING);
  expect(out.some(({ text }) => text.includes(PRESENT))).toBe(true);
  expect(out.filter(({ text }) => text.includes('made_by'))).toEqual([]);
});

it('a user without a company can still use his sites after somebody else has had the phone', async () => {
  const { cloud, vars } = phone;
  await account.logout();
  await signIn(WITHOUT_COMPANY.email);
  const { key, project } = newProjectRecords(vars, { name: 'First' }, new Date());
  // The site is synced once while its maker is signed in, and only then does the phone change
  // hands.
  await cloud.saveCustomerSiteEquipment(undefined, false, key);
  // Sites stay when synced projects are deleted.
  delete vars.projects[key];
  await account.logout();
  await signIn('everything@example.com');
  await account.logout();
  await signIn(WITHOUT_COMPANY.email);
  // A new project at the old site. The sync must resolve with true here, where somebody else's
  // site makes it reject.
  const next = newProjectRecords(vars, { name: 'Next', siteKey: project.siteKey }, new Date());
  expect(await cloud.saveCustomerSiteEquipment(undefined, false, next.key)).toBe(true);
});

it.each([1, 2])(
  "keeps a user's quick tests apart from the next user's, even if his company was unknown (%i)",
  async (silent) => {
    const serve = (name: string) =>
      nextCustomer(phone.vars, { since: Date.now() + 1, site: { customer: { name } }, system: {} });
    serve(EARLIER);
    // The photo is noted on the earlier customer's equipment before the next one is served, so it
    // belongs to that visit.
    Object.assign(phone.vars.equipment[STAGING], { photo_attic: `attic_${Date.now()}.jpg` });
    serve('Next');
    // Serving 'Next' has moved the visit before it into the unsent ones. Its key is kept to check
    // at the end whose it still is.
    const [visit] = phone.vars.projects[STAGING].quick_tests_unsent!;
    await account.logout();
    for (let call = 0; call < silent; call++) await phone.next('/api/dt/users/whoami', { drop: true });
    expect(await account.login({ email: 'title24@example.com', password: 'zelvora' })).toBe(true);
    await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith('Profile:', expect.anything()));
    const { vars } = phone;
    serve(PRESENT);
    Object.assign(vars.equipment[STAGING], { photo_attic: `attic_${Date.now()}.jpg` });
    const test = await takeTest();
    await account.logout();
    await signIn('everything@example.com');
    // The staging site is emptied some time after the sign-in, so this waits for it before looking
    // for leaks.
    await vi.waitFor(() => expect(vars.siteOf(STAGING)?.customer?.name).toBeFalsy());
    // Uses the key of the visit in which the test was taken, since the staging project now belongs
    // to the new user.
    await expectKept(visitOf(test), test);
    out = [];
    await phone.cloud.saveCustomerSiteEquipment(undefined, false, STAGING);
    expect(out.filter(({ text }) => text.includes(PRESENT))).toEqual([]);
    // The first company's customer, whose photo is still to be sent, is still that company's.
    expect(await reasonNotToSend(phone.cloud, vars, visit)).toBeUndefined();

    await account.logout();
    // Emptied before the sign-in, because no sync is called here: the kept visit has to be sent by
    // what the sign-in sets off.
    out = [];
    await signIn('title24@example.com');
    await vi.waitFor(() =>
      expect(out.some(({ to, text }) => to.includes('/api/') && text.includes(PRESENT))).toBe(true),
    );
  },
);

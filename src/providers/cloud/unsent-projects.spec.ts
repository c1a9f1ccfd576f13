/*
 * Runs the app's cloud code against a local cloud and checks that completed projects still get
 * through after failed photos, lost submissions, restarts or a missing network. Before each test a
 * new cloud starts in `shared` and an app on it in `phone`. A restart replaces `phone` by an app
 * that reads the stored texts, while `shared` goes on with what it holds. So a test must read
 * `phone` anew after a restart: what it took out of it before belongs to the ended app. Failures
 * are ordered with `phone.next` before the step that is to meet them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../local/cloud/phones.fixture';
import { startCloud } from '../../../local/cloud/server.mjs';
import { MemoryStore } from '../../platform/storage/memory-store';
import { WebError } from '../../platform/web-client';
import type { ProjectSubmission } from '../engine/programs/submission';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { newProjectRecords } from '../global-vars/new-records';
import { STAGING, type ProjectRecord } from '../global-vars/records';
import { completeProject } from './completed-projects';

const STILL_SENDING = 'Photos are still being sent: leave the app open';
const SUBMITTED = 'Project Submitted!: Your project has been successfully submitted for processing.';
const PROGRAM = 'Dozevuz Arezozizave';
const RETRY = { reply: { status: 503, text: '' } };

/**
 * Outlives a restart within a test, so what one app has sent can be counted from the next.
 */
let shared: Awaited<ReturnType<typeof startCloud>>;
let phone: CloudForTests;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  shared = await startCloud({ port: 0, reusesConnections: false });
  await start();
  // Not a part of `start`: after a restart the projects have to come from the stored texts.
  phone.vars.setDefaultProject();
});
afterEach(async () => {
  await phone.close();
  vi.restoreAllMocks();
});

/** The app after a start, with what the run before has stored. */
async function start(texts?: Map<string, string>): Promise<void> {
  phone = await cloudForTests({ shared, texts });
  const { vars } = phone;
  const gatherProjectData = async (key: string) => {
    const [projectObj, siteObj, equipmentObj] = [vars.projects[key], vars.siteOf(key), vars.equipmentOf(key)];
    // A copy, so that a report keeps the state in which it was gathered, whatever a test changes
    // in the records later.
    return structuredClone({ Object: { projectObj, siteObj, equipmentObj } }) as ProjectSubmission;
  };
  phone.engine.now = { mode: 'efficiency', gatherProjectData } as unknown as RAVAzedavo;
}

/** The phone ends the app in the middle of its work. */
async function restart(): Promise<void> {
  // Writes the records in memory to the store first; otherwise the next app would start without
  // the latest changes.
  await phone.vars.storeProjectStructure();
  const { texts } = phone.store as unknown as MemoryStore;
  // A map of its own: what the ended app still writes must not reach the next one.
  const left = new Map(texts);
  // The ended app isn't closed, and its timers and promises go on. Without a network it can't send
  // in place of the new one.
  phone.network.type = () => 'none';
  await start(left);
}

/** A project with a photo. */
function makeProject(key: string, start: ProjectRecord = {}): ProjectRecord {
  const { project, equipment } = newProjectRecords(phone.vars, { name: key, ...start }, new Date(), key);
  const photo = { tag: 'attic', section: 'attic', file_name: `${key}.jpg`, aspect_ratio: 1 };
  // One photo for each project, so the number of photos in the cloud is also the number of
  // projects whose photo has arrived.
  equipment.photos = { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [photo] } };
  return project;
}

const photosThere = async (): Promise<number> =>
  (await phone.held('files')).filter(({ owner, uploaded }) => uploaded && !String(owner).startsWith('comp')).length;
/**
 * The keys in the order of completion. Once nothing is left the list itself is gone, so `allSent`
 * waits for undefined and not for an empty list.
 */
const listed = () => phone.vars.projects[STAGING].projects_unsent;
const allSent = () => vi.waitFor(() => expect(listed()).toBeUndefined());
const reports = async () => (await phone.held('projects')).flatMap((row) => row['o_report_data'] ?? []);

it('sends the photos of completed projects after a restart, each once, and none of a project that was only left', async () => {
  const { cloud, vars } = phone;
  for (const key of ['one', 'two', 'left']) makeProject(key);
  for (const key of ['one', 'two']) {
    completeProject(vars, key);
    await phone.next('/storage', RETRY);
    await cloud.saveCustomerSiteEquipment(undefined, false, key);
    // The save settles before the photo has failed, so the failure has to be awaited by its
    // warning.
    await vi.waitFor(() =>
      expect(console.warn).toHaveBeenCalledWith('Sending a file:', expect.stringContaining('503')),
    );
    // Without this, the warning about "one" would end the wait for "two" at once.
    vi.mocked(console.warn).mockClear();
  }
  expect([await photosThere(), listed()]).toEqual([0, ['one', 'two']]);
  await restart();
  await phone.cloud.whoAmI();
  await allSent();
  expect([await photosThere(), phone.vars.isSynced('one'), phone.vars.isSynced('two')]).toEqual([2, true, true]);
  expect((await phone.held('projects')).filter(({ o_json }) => o_json?.includes('"left"'))).toEqual([]);
  // The number after all has arrived. Another start, a known user and a returning network must not
  // add a single request to it.
  const before = (await phone.sent()).length;
  await restart();
  await phone.cloud.whoAmI();
  phone.network.changes.next('back');
  // That nothing is sent can't be waited for, so this gives a wrong request 50 ms to show up.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect((await phone.sent()).length).toBe(before);
});

it('sends what was completed without a network as soon as that is back, with its report', async () => {
  const { cloud, network, vars } = phone;
  makeProject('job', { service_titan_job_id: 7 });
  const { type } = network;
  network.type = () => 'none';
  completeProject(vars, 'job');
  await expect(cloud.saveCustomerSiteEquipment(undefined, 'failures', 'job')).rejects.toBe('No Internet Connection');
  network.type = type;
  // Two signals in a row: the second finds the attempt of the first still waiting in `next` and
  // joins it, so the report goes out once.
  network.changes.next('back');
  network.changes.next('back');
  await allSent();
  expect([await photosThere(), (await reports()).length]).toEqual([1, 1]);
  const withReport = (await phone.sent()).filter(({ body }) => body?.['o_report_data']);
  expect([withReport.length, vars.projects['job'].report_unsent]).toEqual([1, undefined]);
});

it('tries once more, however often the network was back during an attempt', async () => {
  makeProject('job', { service_titan_job_id: 7 });
  completeProject(phone.vars, 'job');
  let goOn = (): void => undefined;
  // Holds the first attempt inside `gatherProjectData` until `goOn` is called. The second attempt
  // gets the same promise, already rejected, and fails at once.
  const fails = new Promise<never>((_, reject) => (goOn = () => reject(new Error('No answer'))));
  const gather = vi.fn(() => fails);
  phone.engine.now.gatherProjectData = gather;
  phone.network.changes.next('back');
  await vi.waitFor(() => expect(gather).toHaveBeenCalled());
  // The first attempt has cleared `next` when it began, so the first of these signals queues a
  // second attempt, and the other four join that one.
  for (let time = 0; time < 5; time++) phone.network.changes.next('back');
  goOn();
  // Joins the queued attempt too, so awaiting it covers both: two calls of `gather` for seven
  // requests to send.
  await phone.cloud['unsent'].sendRest();
  expect(gather).toHaveBeenCalledTimes(2);
});

it("keeps another company's completed project until its own user is back", async () => {
  makeProject('job').company_id = 5;
  completeProject(phone.vars, 'job');
  await phone.cloud.whoAmI();
  phone.network.changes.next('back');
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect([await photosThere(), listed()]).toEqual([0, ['job']]);
});

it('calls a project submitted only when its photos have arrived, and says if one is refused', async () => {
  const { cloud, network, told, vars } = phone;
  makeProject('job', { specialProjectType: PROGRAM });
  const report = await phone.engine.now.gatherProjectData('job');
  completeProject(vars, 'job');
  // Two refusals: one for the save below, which causes the alert, and one for a later attempt,
  // which must stay silent.
  for (let attempt = 0; attempt < 2; attempt++) await phone.next('/storage', RETRY);
  void cloud.saveCustomerSiteEquipment(report, false, 'job');
  await cloud.submitProject(report, 'job');
  await vi.waitFor(() => expect(told).toEqual([expect.stringMatching(/^Error Saving Photo Data/)]));
  expect(vars.projects['job'].submitted).toBe(true);
  // The signal is repeated because the second refusal uses up an attempt. `told.slice(1)` leaves
  // out the alert and shows that no other one followed.
  await vi.waitFor(() => {
    network.changes.next('back');
    expect(told.slice(1)).toEqual(['Project submitted']);
  });
  await allSent();
  expect([await photosThere(), (await phone.held('submissions')).length]).toEqual([1, 1]);
});

// The photo takes 300 ms. With a patience of 3000 it arrives before the toast is due; with 0 the
// toast comes first. The active project decides on the wording at the end.
it.each([
  ['soon, while he stays in the project', 3000, 'job', [SUBMITTED]],
  ['late, while he stays in the project', 0, 'job', [STILL_SENDING, SUBMITTED]],
  ['late, when he has left the project', 0, STAGING, [STILL_SENDING, 'Project submitted']],
])('tells the technician one thing after the other if the photos arrive %s', async (_, patience, active, expected) => {
  // Kept from before the spy, which would otherwise call itself without end.
  const { setInterval } = globalThis;
  // The timers of rxjs run on `setInterval`. Only waits of exactly 3000 ms are changed, which are
  // the delay before the toast and the time to read it.
  vi.spyOn(globalThis, 'setInterval').mockImplementation(((work: () => void, wait?: number, ...others: []) =>
    setInterval(work, wait === 3000 ? patience : wait, ...others)) as typeof setInterval);
  const { cloud, told, vars } = phone;
  makeProject('job', { specialProjectType: PROGRAM });
  const report = await phone.engine.now.gatherProjectData('job');
  completeProject(vars, 'job');
  vars.activeProject = active;
  await phone.next('/storage', { wait: 300 });
  void cloud.saveCustomerSiteEquipment(report, false, 'job');
  await cloud.submitProject(report, 'job');
  await vi.waitFor(() => expect(told).toEqual(expected));
  await allSent();
});

it('waits neither for photos that are gone from the phone nor for those that the technician gives up', async () => {
  const { answer, cloud, getBase64, told, vars } = phone;
  getBase64.mockResolvedValue({ base64: '' } as never);
  answer.next = 'Go Without';
  makeProject('job');
  completeProject(vars, 'job');
  await cloud.saveCustomerSiteEquipment(undefined, 'failures', 'job');
  cloud.tellWhenArrived('job', () => told.push('all sent'));
  await vi.waitFor(() => expect(told).toEqual([expect.stringMatching(/^Missing Photos/), 'all sent']));
  await allSent();
});

// The last column is the number of submissions in the cloud after the restart. Only a lost
// connection leaves the submission unanswered and has it repeated. An answer, even a 500, settles
// it, and so does a changed project, which is no longer as submitted.
it.each([
  ['found no connection', { drop: true }, undefined, 1],
  ['was refused', { refuse: 'Validation failed' }, undefined, 0],
  ['the office could not read', { reply: { status: 500, text: '' } }, undefined, 0],
  ['found no connection, and the technician has changed the project since', { drop: true }, 'Elm', 0],
])('a submission that %s', async (_, order, name, submissions) => {
  const job = makeProject('job', { specialProjectType: PROGRAM });
  job.tests = [{ test_id: 'one', testInfo: {} }];
  const report = await phone.engine.now.gatherProjectData('job');
  completeProject(phone.vars, 'job');
  await phone.cloud.saveCustomerSiteEquipment(report, false, 'job');
  await phone.next('/api/dt/saveJson', order);
  await phone.cloud.submitProject(report, 'job');
  expect(phone.told).toEqual([expect.stringMatching(/^Error Submitting Project/)]);
  if (name) phone.vars.projects['job'].name = name;
  await restart();
  await phone.cloud.whoAmI();
  await allSent();
  // Where none is expected this holds at once, so `allSent` has to come before it to give a repeat
  // its time.
  await vi.waitFor(() => expect(phone.told.includes('Project submitted')).toBe(submissions > 0));
  expect(await phone.held('submissions')).toHaveLength(submissions);
});

/** A submission of the technician's has found no connection. Gives a function that submits the project once more. */
async function failToSubmit(start?: ProjectRecord): Promise<() => Promise<void>> {
  makeProject('job', { specialProjectType: PROGRAM, ...start });
  const report = await phone.engine.now.gatherProjectData('job');
  const submit = async (): Promise<void> => {
    completeProject(phone.vars, 'job');
    await phone.cloud.submitProject(report, 'job');
  };
  // Meets only the first submission; the function returned gets through unless the test orders
  // otherwise.
  await phone.next('/api/dt/saveJson', { drop: true });
  await submit();
  // Empties the array in place, so references to it stay valid and tests see only later messages.
  phone.told.length = 0;
  return submit;
}

it('repeats a submission though the office has moved its system meanwhile, and the next sync fails', async () => {
  const { cloud, vars } = phone;
  const sync = async (key: string) => {
    await cloud.saveCustomerSiteEquipment(undefined, false, key);
    await vi.waitFor(() => expect(vars.recordKeeper.records.isHeld('projects', key, 'cloud')).toBe(true));
  };
  makeProject('mill');
  await sync('mill');
  await failToSubmit();
  await sync('job');
  // In the cloud the equipment now belongs to the site of "mill", and the job's own site is gone.
  // `sync` had to run for both first, as these steps need their cloud ids.
  await phone.correct('equipment', vars.equipmentOf('job')!.cloud_id, { zv_site_id: vars.siteOf('mill')!.cloud_id });
  await phone.lose('sites', vars.siteOf('job')!.cloud_id);
  await phone.next(`/api/dt/projects/${vars.projects['job'].cloud_id}/update`, RETRY);
  await cloud['unsent'].sendRest();
  // The failed update holds the submission back, but the site has been taken over already. That
  // must not count as a change by the technician, or the next attempt would drop the submission.
  expect([vars.siteOf('job'), await phone.held('submissions')]).toEqual([vars.siteOf('mill'), []]);
  await cloud['unsent'].sendRest();
  expect(await phone.held('submissions')).toHaveLength(1);
});

it('leaves it to the technician to submit a project again, if he does so while the app prepares that', async () => {
  // Submitted from the start, so another success need not change that flag: `send` has to notice
  // it by `submission_unanswered`.
  const submit = await failToSubmit({ submitted: true });
  const { gatherProjectData } = phone.engine.now;
  let goOn = (): void => undefined;
  const waits = new Promise<void>((resolve) => (goOn = resolve));
  const gather = vi.fn(async (key: string) => waits.then(() => gatherProjectData(key)));
  phone.engine.now.gatherProjectData = gather;
  phone.network.changes.next('back');
  await vi.waitFor(() => expect(gather).toHaveBeenCalled());
  // Falls between the moment when `send` remembers `submission_unanswered` and the one when it
  // compares it, so the app must not submit as well.
  await submit();
  goOn();
  await allSent();
  expect(await phone.held('submissions')).toHaveLength(1);
});

it('answers the technician who submits a project while the app repeats that', async () => {
  const submit = await failToSubmit();
  const { web } = phone.services;
  const { send } = web;
  let fail = (): void => undefined;
  const failed = new Promise<never>((_, reject) => (fail = () => reject(new WebError(0, ''))));
  const repeat = vi.fn(() => failed);
  web.send = (request) => (request.address.endsWith('/saveJson') ? repeat() : send(request));
  phone.network.changes.next('back');
  await vi.waitFor(() => expect(repeat).toHaveBeenCalled());
  // Not awaited yet, as the app's own attempt is still open. Its failure alone would tell nobody;
  // the technician's submission has to give exactly one message.
  const answered = submit();
  fail();
  await answered;
  expect(phone.told).toEqual([expect.stringMatching(/^Error Submitting Project/)]);
});

it('tells once that a project was submitted, however often that was done before its photos arrived', async () => {
  const { cloud, told, vars } = phone;
  makeProject('job');
  completeProject(vars, 'job');
  // Both calls come while the photos are awaited. The second ends the subscription of the first,
  // so only "second" is told.
  for (const time of ['first', 'second']) cloud.tellWhenArrived('job', () => told.push(time));
  await cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  await vi.waitFor(() => expect(told).toEqual(['second']));
});

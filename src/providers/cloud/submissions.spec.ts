/*
 * Runs submissions against a test cloud and checks three things: what the cloud holds afterwards,
 * what the user was told, and how the project's record has changed. Orders given with `test.next`
 * shape the answer to a coming request, such as a delay, a refusal or a broken connection. Each
 * test begins with `start`, which makes a new cloud with two empty projects, of which `job` is
 * active.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { ProjectSubmission } from '../engine/programs/submission';
import type { PartnerCallback } from '../global-vars/fields/cloud';
import { globalVarsForTests } from '../global-vars/for-tests';
import { cloudForTests, type CloudForTests } from '../../../local/cloud/cloud.fixture';

/**
 * Shared so that the clean-up can close it; a test that skipped `start` would leave it nothing of
 * its own to close.
 */
let test: CloudForTests;

const SUBMISSION = { Object: { projectObj: {}, siteObj: {}, equipmentObj: {} } } as ProjectSubmission;

async function start(options = {}) {
  vi.spyOn(console, 'warn').mockReturnValue();
  test = await cloudForTests(options);
  test.vars.activeProject = 'job';
  test.vars.projects = { job: {}, other: {} };
  return test;
}
afterEach(async () => {
  await test.close();
  vi.restoreAllMocks();
});

// The key is taken when the call is made, so the switch to `other` changes only the wording: the
// user has left the project, and the brief message replaces the dialog.
it('marks the project that was active at the call, and frees the screen', async () => {
  const { cloud, vars, told } = await start();
  const close = vi.fn(async () => undefined);
  cloud.loading = { say: () => undefined, close };
  const submitted = cloud.submitProject(SUBMISSION);
  vars.activeProject = 'other';
  await submitted;
  expect(vars.projects).toMatchObject({ job: { submitted: true }, other: {} });
  expect(vars.projects['other'].submitted).toBeUndefined();
  expect(close).toHaveBeenCalledOnce();
  expect(told).toEqual(['Project submitted']);
  expect(await test.held('submissions')).toMatchObject([{ to: 'program', body: SUBMISSION }]);
  // After a restart, the project still counts as submitted.
  const { globals } = globalVarsForTests({ store: test.store });
  await globals.recordKeeper.read();
  expect(globals.projects['job'].submitted).toBe(true);
});

// The single message is about the sign-in. The submission adds none of its own for a
// SignInExpired.
it('blames no network when the sign-in has expired', async () => {
  const { cloud, store, told } = await start();
  await store.set('auth_tokens', { access_token: 'expired' });
  await cloud.submitProject(SUBMISSION);
  expect(told).toEqual([expect.stringContaining('Authentication Error: ')]);
});

// Calls with the same address and project share one promise while it is open. It is forgotten once
// settled, so the third call sends again.
it('submits a project once, however often that is asked for while the answer is on its way', async () => {
  const { cloud, told } = await start();
  await test.next('/api/dt/saveJson', { wait: 100 });
  await Promise.all([cloud.submitProject(SUBMISSION), cloud.submitProject(SUBMISSION)]);
  expect(told).toHaveLength(1);
  expect(await test.held('submissions')).toHaveLength(1);
  await cloud.submitProject(SUBMISSION);
  expect(await test.held('submissions')).toHaveLength(2);
});

// In turn: a refusal with the office's own message, a web page in place of JSON despite status
// 200, a broken connection, and a server error whose 9000 characters must be cut to fit a dialog.
it.each([
  [{ refuse: 'Already Submitted' }, 'Error Details: "Already Submitted"'],
  [{ reply: { text: '<html>Welcome', type: 'text/html' } }, 'Error Details: {"status":200,"text":"<html>Welcome"}'],
  [{ drop: true }, 'Error Details: {"status":0,"text":""}'],
  [{ reply: { status: 500, text: 'x'.repeat(9000), type: 'text/html' } }, 'Error Details: {"status":500,"text":"xxx'],
])('does not call a project submitted after %j', async (order, details) => {
  const { cloud, vars, told } = await start();
  await test.next('/api/dt/saveJson', order);
  await cloud.submitProject(SUBMISSION);
  expect(vars.projects['job'].submitted).toBeUndefined();
  expect(told).toEqual([expect.stringContaining('Error Submitting Project: ')]);
  expect(told[0]).toContain(details);
  expect(told[0].length).toBeLessThan(600);
});

it('frees the screen after a minute without an answer, and still takes one that comes later', async () => {
  const { cloud, vars, told } = await start();
  // Taken before the spy is set, or the replacement would call itself. Only the wait of a minute
  // shrinks, to 20 ms, so it ends well before the answer at 300 ms.
  const { setTimeout } = globalThis;
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(((work: () => void, wait?: number) =>
    setTimeout(work, wait === 60_000 ? 20 : wait)) as typeof setTimeout);
  await test.next('/api/dt/saveJson', { wait: 300 });
  await cloud.submitProject(SUBMISSION);
  expect(told).toEqual([expect.stringContaining('no answer within a minute')]);
  expect(vars.projects['job'].submitted).toBeUndefined();
  // The time limit ends only the waiting: the request goes on and still marks the project.
  await vi.waitFor(() => expect(vars.projects['job'].submitted).toBe(true));
});

// The user changes after the submission has noted its sign-in and before the body is sent. That
// ends it silently.
it('submits nothing under the sign-in of the next user', async () => {
  const { cloud, vars, told } = await start();
  vars.projects['job'].company_id = 2;
  // The phone has to ask whose user this is.
  test.signInDuring('/api/dt/users/whoami', 'technician@example.com');
  await cloud.submitProject(SUBMISSION);
  expect([told, await test.held('submissions')]).toEqual([[], []]);
});

// The refusal is a notice with its own title, which replaces the usual title of a failed
// submission.
it("submits no other company's project, and says so", async () => {
  const { cloud, vars, told } = await start();
  vars.projects['job'].company_id = 5;
  await cloud.submitProject(SUBMISSION);
  expect(told).toEqual([expect.stringMatching(/^Project of Another Company: /)]);
  expect(await test.held('submissions')).toEqual([]);
});

it('opens a project under the key of the call, whose record is made meanwhile, and keeps an id only when one came', async () => {
  const { cloud, vars } = await start();
  vars.activeProject = 'new';
  const opened = cloud.openProject(4);
  // The record is looked up only when the answer is there, so it may be made after the call.
  vars.projects['new'] = { special_test_cloud_id: null };
  vars.activeProject = 'other';
  await opened;
  const id = vars.projects['new'].special_test_cloud_id;
  expect(id).toBeTruthy();
  vars.activeProject = 'new';
  // An answer without an id must not wipe out the earlier one.
  await test.next('/api/dt/openProject', { reply: { json: {} } });
  await cloud.openProject();
  expect(vars.projects['new'].special_test_cloud_id).toBe(id);
});

// The address for sharing goes before the one for creating. Without a token, or without any
// callback, nothing is sent or told.
it.each<[PartnerCallback | undefined, string | undefined]>([
  [{ token: 'partner', onShare: '/partner/share', onCreate: '/partner/create' }, '/partner/share'],
  [{ token: 'partner', onCreate: '/partner/create' }, '/partner/create'],
  [{ onShare: '/partner/share' }, undefined],
  [undefined, undefined],
])("sends a job to the partner %j with the partner's own token", async (callback, path) => {
  const { cloud, vars, told } = await start();
  const at = (place?: string) => place && vars.cloudURL + place;
  await cloud.sendToCallback(
    { id: 7 },
    callback && { ...callback, onShare: at(callback.onShare), onCreate: at(callback.onCreate) },
  );
  expect((await test.held('submissions')).map(({ body }) => body)).toEqual(path ? [{ id: 7 }] : []);
  expect(told).toHaveLength(path ? 1 : 0);
});

it('sends only what a browser may', async () => {
  const { cloud, told } = await start({ onDevice: false });
  await cloud.submitSarnellProject(SUBMISSION);
  await cloud.openProject(4);
  expect(await test.sent()).toEqual([]);
  expect(told).toEqual([]);
  // The project's cloud_id, 901, takes precedence over the 5 that the document brings along.
  test.vars.projects['job'].cloud_id = 901;
  await cloud.sendPDF({ pages: 2, special_test_cloud_id: 5 });
  expect((await test.sent())[0]).toMatchObject({
    path: '/api/dt/savePdf',
    body: { pages: 2, special_test_cloud_id: 901 },
  });
});

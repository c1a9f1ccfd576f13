/*
 * Runs the quick tests of several users through one phone against a local cloud server and checks
 * whose project each test and note ends up in. Every case gets a new server and an empty store of
 * texts; `phone` and `account` are replaced together whenever `start` runs. The cases that sync
 * sign a user in first, serve customers by name, and then read those names back from the project
 * rows. Where timing matters, `web.send` is swapped to hold back, refuse or follow up a reply.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { accountOn } from '../../../local/cloud/account.fixture';
import { cloudForTests, type CloudForTests } from '../../../local/cloud/cloud.fixture';
import { startCloud } from '../../../local/cloud/server.mjs';
import { WebError } from '../../platform/web-client';
import { nextCustomer } from '../global-vars/quick-tests/next-customer';
import { STAGING } from '../global-vars/records';
import type { AuthProvider } from './auth';

const [ANN, BOB, ALONE] = ['title24@example.com', 'everything@example.com', 'alone@example.com'];

let shared: Awaited<ReturnType<typeof startCloud>>;
let phone: CloudForTests;
let account: AuthProvider;
let texts: Map<string, string>;

async function start(): Promise<void> {
  // A second start goes on from what the last phone had stored, but in a map of its own, so the
  // two phones don't share one.
  texts = new Map(texts);
  phone = await cloudForTests({ shared, texts });
  account = accountOn(phone);
}

async function signIn(email: string): Promise<void> {
  await account.logout();
  expect(await account.login({ email, password: 'zelvora' })).toBe(true);
  await account.loadProfile();
}

/**
 * A rejected save counts as false, so a case can go on after a failed sync or check for it.
 */
const sync = () => phone.cloud.saveCustomerSiteEquipment(undefined, false, STAGING).catch(() => false);

/** Tests a customer of that name, and notes something. */
function serve(name: string): void {
  const { vars } = phone;
  // The test below reads the clock later and adds the same millisecond, so it is never dated
  // before `since`.
  nextCustomer(vars, { since: Date.now() + 1, site: { customer: { last_name: name } }, system: {} });
  vars.projects[STAGING].tests!.push({ test_id: `${name}-test`, timestamp_created: Date.now() + 1, testInfo: {} });
  vars.projects[STAGING].notes = `${name}-note`;
}

/** The tests and notes of each project of the quick tests in the cloud. */
async function inCloud(): Promise<string[][]> {
  // Searches the whole row as text, so a name counts wherever the row holds it; the Set then drops
  // repeats.
  const rows = (await phone.held('projects')).map((row) => JSON.stringify(row).match(/\w+-(test|note)/g) ?? []);
  return rows.filter((found) => found.length > 0).map((found) => [...new Set(found)].sort());
}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  shared = await startCloud({ port: 0, reusesConnections: false });
  // The cloud has no such company.
  const record = { email: ALONE, password: 'zelvora', company_id: 77, permissions: [] };
  await fetch(`${shared.address}/control/records`, {
    method: 'POST',
    body: JSON.stringify({ kind: 'users', record }),
  });
  texts = new Map();
  await start();
  // Kept out of `start`, so that a phone started again has to go by the stored texts.
  phone.vars.setDefaultProject();
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

it('keeps the quick tests of a user without a company apart from those of the next one, and goes on with both', async () => {
  for (const [email, name] of [
    [ALONE, 'one'],
    [ANN, 'two'],
    [ALONE, 'three'],
    [ANN, 'four'],
  ]) {
    await signIn(email);
    serve(name);
    expect(await sync()).toBe(true);
  }
  // Names are sorted within a row, hence 'four' before 'two'. Had the second sign-in of ALONE
  // opened another project, 'one' and 'three' would stand in separate rows.
  expect(await inCloud()).toEqual([
    ['one-note', 'one-test', 'three-note', 'three-test'],
    ['four-note', 'four-test', 'two-note', 'two-test'],
  ]);
});

it.each([/projects\/\d+\/update$/, /projects\/get\/\d+$/, /tests\/\d+\/update$/])(
  "does not take an answer for the last company's quick tests as one for the next one's: %s",
  async (late) => {
    for (const [email, name] of [
      [BOB, 'one'],
      [ANN, 'two'],
    ]) {
      await signIn(email);
      serve(name);
      await sync();
    }
    serve('three');
    const { web } = phone.services;
    const { send } = web;
    let answer!: () => void;
    const isAsked = new Promise<void>((asked) => {
      // Holds back the first reply whose address matches. The cloud has handled that request by
      // then; only the phone learns of it late.
      web.send = async (request) => {
        const reply = await send(request);
        if (!late.test(request.address)) return reply;
        // Put back before the wait, or the requests of the next sign-in could be held up too.
        web.send = send;
        asked();
        // `answer` is set in the same turn as `asked()`, so it is there once `isAsked` has been
        // awaited.
        await new Promise<void>((resolve) => (answer = resolve));
        return reply;
      };
    });
    const isSaved = sync();
    await isAsked;
    await signIn(BOB);
    answer();
    expect(await isSaved).toBe(false);
    serve('four');
    await sync();
    // The interrupted save returned false, so ANN comes back and syncs again before 'three' is
    // expected in her project.
    await signIn(ANN);
    await sync();
    expect(await inCloud()).toEqual([
      ['four-note', 'four-test', 'one-note', 'one-test'],
      ['three-note', 'three-test', 'two-note', 'two-test'],
    ]);
  },
);

it('sends the quick tests to one project, also where their user has logged out before its number came', async () => {
  await signIn(ANN);
  serve('one');
  const { web } = phone.services;
  const { send } = web;
  web.send = async (request) => {
    const reply = await send(request);
    // The cloud has made the project already, but the save gets its reply only after the logout. A
    // second project made by the next sync would show as another row.
    if (request.address.endsWith('/api/dt/projects')) await account.logout();
    return reply;
  };
  expect(await sync()).toBe(false);
  web.send = send;
  await signIn(ANN);
  expect(await sync()).toBe(true);
  expect(await inCloud()).toEqual([['one-note', 'one-test']]);
});

it('leaves all photos to their customer when the cloud says only at the next start who has signed in', async () => {
  await signIn(ANN);
  // The names are a minute apart, so the oldest photo is dated 98 minutes back.
  const photos = Array.from({ length: 99 }, (_, minute) => ({
    tag: 'attic',
    section: 'equipment',
    aspect_ratio: 1,
    file_name: `staging_attic_${Date.now() - minute * 60_000}.jpg`,
  }));
  phone.vars.sites[STAGING].customer = { name: 'Ann' };
  phone.vars.equipment[STAGING].photos = { equipment: { name: 'Equipment', hasNotes: false, notes: null, photos } };
  const { web } = phone.services;
  const { send } = web;
  await account.logout();
  web.send = (request) =>
    request.address.includes('/whoami') ? Promise.reject(new WebError(0, '')) : send.call(web, request);
  await account.login({ email: BOB, password: 'zelvora' });
  // Has to come before `start`, which copies the texts as they are at that moment.
  await phone.vars.storeProjectStructure();
  await start();
  phone.vars.username = BOB;
  await phone.signIn(BOB);
  await account.loadProfile();
  const { equipment, sites } = phone.vars;
  // The empty array drops out in `flatMap`, so sites without a named customer don't count, while a
  // second 'Ann' would.
  const names = Object.values(sites).flatMap(({ customer }) => customer?.name || []);
  const [system] = Object.values(equipment).filter((one) => one.photos?.['equipment']);
  expect(names).toEqual(['Ann']);
  expect(system.photos!['equipment'].photos).toHaveLength(99);
  expect(sites[system.siteKey!].customer?.name).toBe('Ann');
});

it('gives a saved site to the company that serves its customer, however old the quick tests are', async () => {
  const { vars } = phone;
  vars.projects[STAGING].created_timestamp = '1/4/2020, 8:00:00 AM';
  await signIn(ANN);
  // Entered without a `company_id`, so the number checked at the end must have been set during the
  // sign-in that follows.
  vars.sites['bakery'] = { customer: { name: 'Baker' } };
  vars.projects[STAGING].siteKey = 'bakery';
  await signIn(BOB);
  expect(vars.sites['bakery'].company_id).toBe(2);
});

it('knows the project of a user who comes back, though its first answer was lost', async () => {
  await signIn(ANN);
  serve('one');
  await phone.next('/api/dt/projects', { lose: true });
  // The result is left unchecked, as the answer is lost. Without a `cloud_id`, `takeUpQuickTests`
  // can still recognise the project by its `record_key`.
  await sync();
  await signIn(BOB);
  serve('two');
  await sync();
  await signIn(ANN);
  serve('three');
  await sync();
  expect(await inCloud()).toEqual([
    ['one-note', 'one-test', 'three-note', 'three-test'],
    ['two-note', 'two-test'],
  ]);
});

/*
 * Plays random but repeatable days on one phone shared by users of two companies, against a local
 * cloud, and checks that no customer lands in a row of the wrong company. Each seed drives forty
 * steps of signing in, restarting, beginning projects, serving quick tests and syncing, while
 * `made` and `served` note whose customer each key is. `check` holds these notes against the rows
 * of the cloud after a sync. At the end everybody signs in once more with a cloud that answers, so
 * that what was still waiting has to arrive. A restart replaces `phone` and `account`, which is
 * why each step reads them anew.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { accountOn } from '../../../../local/cloud/account.fixture';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { dice } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { WebError } from '../../../platform/web-client';
import { newProjectRecords } from '../../global-vars/new-records';
import { nextCustomer } from '../../global-vars/quick-tests/next-customer';
import { STAGING } from '../../global-vars/records';
import type { AuthProvider } from '../auth';

let shared: Awaited<ReturnType<typeof startCloud>>;

/** Two colleagues, and somebody from another company, with the numbers of their companies. */
const USERS = [
  ['title24@example.com', 2],
  ['colleague@example.com', 2],
  ['everything@example.com', 4],
] as const;

const KINDS = ['customers', 'sites', 'equipment', 'projects', 'tests'];

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  shared = await startCloud({ port: 0, reusesConnections: false });
  // The colleague is added with the number from his own row of `USERS`, so that the cloud and the
  // expectations below can't disagree about his company.
  const record = { email: USERS[1][0], password: 'zelvora', company_id: USERS[1][1], permissions: [] };
  const body = JSON.stringify({ kind: 'users', record });
  await fetch(`${shared.address}/control/records`, { method: 'POST', body });
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

/**
 * With SEEDS=3 and FROM=10 the runs are 10, 11 and 12; without FROM they begin at 1.
 */
const SEEDS = process.env['SEEDS']
  ? Array.from({ length: Number(process.env['SEEDS']) }, (_, seed) => seed + Number(process.env['FROM'] ?? 1))
  : // Each has found a fault.
    [1, 4, 8, 18, 63];

it.each(SEEDS)(
  'brings each customer to the company that serves him, and to no other, whoever has the phone (%i)',
  async (seed) => {
    // All choices of a run come from this one sequence. One roll more or less anywhere shifts
    // those after it, and a listed seed then plays another day.
    const roll = dice(seed * 7919);
    for (let i = 0; i < 5; i++) roll(2);
    const log: string[] = [];
    let texts = new Map<string, string>();
    /** The call by which the app learns whose user has signed in gets no answer. */
    let isSilent = false;
    let phone!: CloudForTests;
    let account!: AuthProvider;
    const start = async (): Promise<void> => {
      // The run before writes no more.
      texts = new Map(texts);
      // Read before the new phone is made and put back afterwards, so that only the run before
      // decides whether somebody is signed in. Without a token the key is deleted, and the phone
      // starts signed out.
      const token = texts.get('auth_tokens');
      phone = await cloudForTests({ shared, texts });
      // The user stays signed in.
      if (token) texts.set('auth_tokens', token);
      else texts.delete('auth_tokens');
      const { services, store, vars } = phone;
      // The wrapper looks at `isSilent` with each request, so a step can silence a phone that is
      // already running. Other requests still go through.
      const { send } = services.web;
      services.web.send = (request) =>
        isSilent && request.address.includes('/whoami') ? Promise.reject(new WebError(0, '')) : send(request);
      account = accountOn(phone);
      // Only when the stored records are there does a missing quick-test project mean that there
      // is none.
      await vars.recordKeeper.records.complete;
      if (!vars.projects[STAGING]) vars.setDefaultProject();
      vars.username = (await store.get<string>('username')) ?? undefined;
    };
    const ask = async (): Promise<void> => {
      await account.loadProfile();
    };
    const signIn = async ([email]: (typeof USERS)[number]): Promise<void> => {
      expect(await account.login({ email, password: 'zelvora' })).toBe(true);
      // The app asks for him at once.
      await ask();
      log.push(`${email} signs in${isSilent ? ', and nobody hears for whom' : ''}`);
    };
    /** Whose customer it is, by the key of his project. */
    const made = new Map<string, number>();
    /** The same for customers of the quick tests. */
    const served = new Map<string, number>();
    const check = async (): Promise<void> => {
      const rows = (await Promise.all(KINDS.map((kind) => phone.held(kind)))).flat();
      for (const [key, company] of [...made, ...served]) {
        // Records stand in their rows as texts.
        const names = new RegExp(`(?<![\\w-])${key}(?![\\w-])`);
        // Only whole keys count: `c1` is not found in `c12`. A row without a company counts as a
        // wrong one, too.
        const others = rows.filter((row) => row['company_id'] !== company && names.test(JSON.stringify(row)));
        expect(others, `${key}\n${log.slice(-25).join('\n')}`).toEqual([]);
      }
    };
    // A sync that fails gives false instead of ending the run, since some are bound to fail while
    // the company is unknown. What counts is what the cloud holds afterwards.
    const sync = (key: string) => phone.cloud.saveCustomerSiteEquipment(undefined, false, key).catch(() => false);

    await start();
    let user: (typeof USERS)[number] = USERS[0];
    await signIn(user);
    for (let step = 0; step < 40; step++) {
      const { vars } = phone;
      const { projects, sites } = vars;
      // Of the nine values 0 and 1 change the user, 2 restarts, 3 and 4 begin a project, 5 begins
      // one at a known site, 6 serves a quick test, 7 and 8 sync. While there is no project, 5
      // syncs as well.
      const action = roll(9);
      const keys = Object.keys(projects).filter((key) => key !== STAGING);
      if (action < 2) {
        isSilent = !roll(2);
        // One time in four nobody signs out, so the next user also comes in over one who is still
        // there.
        if (roll(4)) await account.logout();
        // The phone has ended the app over night.
        if (roll(2)) await phone.vars.storeProjectStructure().then(start);
        isSilent = !roll(2);
        // `user` changes together with the sign-in, because the later steps take the company of
        // their customers from it.
        await signIn((user = USERS[roll(3)]));
      } else if (action === 2) {
        // The new phone knows only what stands in `texts`, so the records are stored first.
        await phone.vars.storeProjectStructure();
        await start();
        isSilent = !roll(2);
        await ask();
        log.push('the app starts anew');
      } else if (action < 5) {
        const key = `c${step}`;
        made.set(key, user[1]);
        newProjectRecords(phone.vars, { name: key }, new Date(), key).site.customer = { last_name: key };
        log.push(`${user[0]} begins ${key}`);
      } else if (action === 5 && keys.length) {
        const key = keys[roll(keys.length)];
        // Any site on the phone can be chosen.
        const { siteKey } = projects[key];
        // Nothing is added to `made`: the customer of this site stays with the company that began
        // him, whoever begins the new project.
        newProjectRecords(phone.vars, { name: `again ${step}`, siteKey }, new Date(), `again ${step}`);
        log.push(`${user[0]} begins another project at the site of ${sites[siteKey!].customer?.last_name}`);
      } else if (action === 6) {
        const key = `q${step}`;
        served.set(key, user[1]);
        nextCustomer(vars, { since: Date.now() + 1, site: { customer: { last_name: key } }, system: {} });
        projects[STAGING].tests!.push({ test_id: key, timestamp_created: Date.now() + 1, testInfo: {} });
        log.push(`${user[0]} serves ${key}`);
      } else {
        // Nobody can tell yet whose the note is that stands there.
        const isTold = !!vars.profile.id || !projects[STAGING].notes;
        if (!vars.siteOf(STAGING)?.customer?.last_name && isTold) {
          const key = `n${step}`;
          served.set(key, user[1]);
          // While his company is unknown, all but his tests counts as the previous user's.
          if (vars.profile.id) vars.projects[STAGING].notes = vars.equipmentOf(STAGING)!.condenser_serial = key;
          projects[STAGING].tests!.push({ test_id: key, timestamp_created: Date.now(), testInfo: {} });
          log.push(`${user[0]} tests ${key} for nobody`);
        }
        // The quick tests are one choice among the projects, and the only one while there are
        // none.
        const key = [...keys, STAGING][roll(keys.length + 1)];
        isSilent = !roll(2);
        log.push(`${user[0]} syncs ${key}: ${String(await sync(key))}`);
        await check();
      }
    }
    isSilent = false;
    for (const one of USERS) {
      await account.logout();
      await signIn(one);
      // Each user tries to sync everything, also the projects of the others. Their own must
      // arrive, and `check` sees that the rest did not go to the wrong company.
      for (const key of [...made.keys(), STAGING]) await sync(key);
      await check();
    }
    // `check` would also pass if nothing had ever been sent, so the arrival of each customer is
    // tested separately.
    const customers = (await phone.held('customers')).map((row) => row['s_last_name']);
    expect(
      [...made.keys()].filter((key) => !customers.includes(key)),
      log.join('\n'),
    ).toEqual([]);
    // The phone shows all quick tests in one list, and each company has its own.
    const tests = JSON.stringify(await phone.held('tests'));
    expect(phone.vars.projects[STAGING].tests!.map(({ test_id }) => test_id)).toEqual([...served.keys()]);
    // The rows hold their records as texts and are turned into text once more, so the quotes
    // around a key have a backslash: `q6` is looked for as \"q6\".
    expect(
      [...served.keys()].filter((key) => !tests.includes(`\\"${key}\\"`)),
      log.join('\n'),
    ).toEqual([]);
  },
  60_000,
);

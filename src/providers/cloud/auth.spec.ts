/*
 * Runs AuthProvider against an in-memory phone whose cloud replies, store, network and dialogs
 * each test can change. Sign-ins, sign-outs and rights checks go in through the provider's public
 * methods. What comes out is read from the shared event list, the stored values, the sent requests
 * and the global variables. Time is faked, so the sign-in limit and the growing pauses between
 * repeated questions are checked to the millisecond without waiting. Many tests hold a reply back
 * and let another sign-in or a sign-out overtake it, because the provider must then drop the older
 * answer.
 */
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { WebError, type WebReply, type WebRequest } from '../../platform/web-client';
import { noPermissions, type UserProfile } from '../global-vars/global-vars';
import type { PageName } from '../navigation/page-names';
import { AuthProvider, type AuthServices, type RegistrationRequest } from './auth';
import { SignInExpired } from './sign-in-expired';
import { NotSignedIn } from './transport';

const ANN = { email: 'ann@example.com', password: 'secret1' };
const BOB = { email: 'bob@example.com', password: 'secret2' };
const TOKEN: WebReply = { status: 200, text: '{"access_token":"abc"}' };
const RIGHTS: WebReply = { status: 200, text: '["user-title24"]' };
const ORDER: RegistrationRequest = {
  ...ANN,
  company: 'Cool Air',
  name: 'Ann Lee',
  first_name: 'Ann',
  last_name: 'Lee',
  mailing_list: 1,
  num_of_bt_tools: '3',
  techs_in_company: '2',
  use_velnor: false,
  tools_reimbursed: false,
};

type Answer = WebReply | WebError | Promise<WebReply>;

/** The provider on a phone that remembers what was stored, said and opened, in that order. */
function phone({ onDevice = true, stored = {} as Record<string, unknown> } = {}) {
  // Keyed by path. The entry is looked up when a request is sent, so replacing it later changes
  // the next request only; one already under way keeps waiting for the promise it found.
  const answers: Record<string, Answer> = {
    '/oauth/token': TOKEN,
    '/api/dt/permissions': RIGHTS,
    '/api/dt/register': { status: 200, text: '{"status":"success"}' },
  };
  const values = new Map(Object.entries(stored));
  // Removals from the store are not recorded here, so tests that care about them look at `values`
  // instead.
  const events: string[] = [];
  const sent: WebRequest[] = [];
  const appRootChanged = new Subject<PageName>();
  const network = { type: 'wifi', changes: new Subject<'lost' | 'back'>() };
  // The page is announced before the first await, as soon as this is called. A Subject does not
  // replay, so the provider has to be listening to `appRootChanged` before it opens the main page,
  // or it would miss the change.
  const openRoot = async (page: PageName) => {
    events.push(`root ${page}`);
    appRootChanged.next(page);
  };
  const vars = {
    cloudURL: 'http://cloud',
    zv_client_id: 2,
    zv_client_secret: 'client secret',
    username: undefined as string | undefined,
    profile: {} as UserProfile,
    permissions: noPermissions(),
    photo_company_logo: 'ann.jpg',
    photo_company_logo_id: 8 as number | undefined,
    projects: {},
    sites: {},
    storeProjectStructure: async () => undefined,
  };
  const services = {
    web: {
      send: async (request: WebRequest) => {
        sent.push(request);
        const answer = await answers[request.address.replace('http://cloud', '')];
        // Table entries that are errors are thrown only here, on sending. A promise rejected in
        // advance would count as unhandled until somebody asked for it.
        if (answer instanceof WebError) throw answer;
        return answer;
      },
    },
    network: { type: () => network.type, changes: network.changes },
    device: { onDevice, system: onDevice ? 'ios' : 'browser' },
    store: {
      ready: async () => undefined,
      get: async (key: string) => values.get(key) ?? null,
      set: async (key: string, value: unknown) => {
        events.push(`store ${key}`);
        values.set(key, value);
      },
      remove: async (key: string) => void values.delete(key),
    },
    dialogs: {
      tell: async (title: string) => void events.push(`say ${title}`),
      busy: () => ({ say: () => undefined, close: async () => undefined }),
    },
    navigation: { appRootChanged, setAppRoot: openRoot },
    vars,
    cloud: {
      whoAmI: vi.fn(async (): Promise<UserProfile> => ({ id: 7 })),
      askWhoAmI: async () => ({ id: 7 }),
      beginUser: async () => void events.push('begin another user'),
      logo: { sendRest: async () => undefined, isLost: false },
      stream: {},
    },
    restoring: {
      restoreSettings: async () => void events.push('restore settings'),
      // Opens the tabs but never settles, like a disclaimer that stays open over them. A sign-in
      // that waited for this alone, instead of racing it against the page change, would hang in
      // every successful test.
      displayMainPage: () => openRoot('TabsPage').then(() => new Promise<void>(() => undefined)),
    },
  };
  // The cast hides from the compiler that these services are partial. If the provider starts to
  // use another member, the tests fail at run time and the stub above has to grow.
  const auth = new AuthProvider(services as unknown as AuthServices);
  return { auth, answers, values, events, sent, vars, services, network, cloud: services.cloud };
}

/** Lets everything run that waits for no timer. */
const settle = () => vi.advanceTimersByTimeAsync(0);

/**
 * A promise that the test settles by hand, to decide which of several replies arrives first. The
 * executor runs at once, so `answer` is set before it can be called; the `!` tells the compiler
 * so.
 */
function later<T>() {
  let answer!: (value: T) => void;
  return { promise: new Promise<T>((resolve) => (answer = resolve)), answer: (value: T) => answer(value) };
}

const log = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // This also discards fake timers still pending, so a repeated question planned in one test can't
  // fire in the next.
  vi.useRealTimers();
  log.mockClear();
});

describe('login', () => {
  it('stores the name before the token, restores the settings, and opens the tabs', async () => {
    const { auth, events, values, vars } = phone();
    expect(await auth.login(ANN)).toBe(true);
    await settle();
    // The date comes first because no user was stored, which counts as a change of user; for the
    // same reason nothing begins another user. The tabs open before the link and the rights are
    // stored, since the sign-in does not wait for the profile.
    expect(events).toEqual([
      'store signed_in_since',
      'store username',
      'store auth_tokens',
      'restore settings',
      'root TabsPage',
      'store job_service_link',
      'store permissions',
    ]);
    expect(values.get('auth_tokens')).toEqual({ access_token: 'abc' });
    expect(vars).toMatchObject({ username: ANN.email, profile: { id: 7 }, permissions: { title24: true, zuz: false } });
  });

  it('does not blame the password when the device has no room for the login', async () => {
    const { auth, events, services } = phone();
    // The token has arrived by the time this fails, so the provider has already switched from the
    // notice about a failed login to the one about a login that was not saved.
    services.store.set = () => Promise.reject(new Error('No space left'));
    expect(await auth.login(ANN)).toBe(false);
    expect(events).toEqual(['say Login Not Saved']);
  });

  it('reads back the token that it stored, in a browser too', async () => {
    const { auth, values, sent } = phone({ onDevice: false });
    await auth.login(ANN);
    await settle();
    expect(values.get('auth_tokens')).toEqual({ _body: TOKEN.text });
    // The profile comes from a stub that sends nothing, so the last request is the one for the
    // rights. Its header shows that the token can be read out of the `_body` form.
    expect(sent.at(-1)?.headers).toMatchObject({ Authorization: 'Bearer abc' });
  });

  // The last row holds a perfectly good token, but any status other than 200 counts as a failure.
  // The two rows before it have status 200 and fail because no token can be found in the text.
  it.each<[string, Answer]>([
    ['a refusal', new WebError(401, '{"message":"incorrect"}')],
    ['no connection', new WebError(0, '')],
    ['the log-in page of a Wi-Fi network', { status: 200, text: '<html>Welcome to our hotel</html>' }],
    ['a reply without a token', { status: 200, text: '{"status":"success"}' }],
    ['another successful status', { status: 202, text: TOKEN.text }],
  ])('signs nobody in after %s', async (_, answer) => {
    const { auth, answers, events, values } = phone();
    answers['/oauth/token'] = answer;
    expect(await auth.login(ANN)).toBe(false);
    expect(events).toEqual(['say Please Try Again']);
    expect(values.size).toBe(0);
  });

  it('speaks after 10 s of silence, and still signs in when the answer comes', async () => {
    const { auth, answers, events } = phone();
    const { promise, answer } = later<WebReply>();
    answers['/oauth/token'] = promise;
    const done = auth.login(ANN);
    await vi.advanceTimersByTimeAsync(9_999);
    expect(events).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(events).toEqual(['say Error Logging In']);
    answer(TOKEN);
    // The limit only frees the screen and speaks. It does not raise the attempt counter, so the
    // late token still belongs to the current attempt.
    expect(await done).toBe(true);
    expect(events).toContain('root TabsPage');
  });

  // Ann has given up, and Bob signs in on her phone.
  it.each(['first', 'last'])('the newer attempt holds when the older answer comes %s', async (order) => {
    const { auth, answers, vars, events, values } = phone();
    const ann = later<WebReply>();
    answers['/oauth/token'] = ann.promise;
    const older = auth.login(ANN);
    await vi.advanceTimersByTimeAsync(10_000);
    const bob = later<WebReply>();
    answers['/oauth/token'] = bob.promise;
    const newer = auth.login(BOB);
    // Ann's sign-in is attempt 1 and Bob's is attempt 2, and the counter stands at 2 before either
    // reply arrives. Ann's token is therefore turned away before anything is written, whichever
    // comes first.
    const arrive = [ann, bob];
    if (order === 'last') arrive.reverse();
    for (const one of arrive) {
      one.answer(one === bob ? { status: 200, text: '{"access_token":"bob"}' } : TOKEN);
      await settle();
    }
    expect(await Promise.all([older, newer])).toEqual([false, true]);
    expect([vars.username, values.get('username'), values.get('auth_tokens')]).toEqual([
      BOB.email,
      BOB.email,
      { access_token: 'bob' },
    ]);
    expect(events.filter((event) => event === 'root TabsPage')).toHaveLength(1);
  });

  it('leaves nobody signed in when the newer attempt is refused', async () => {
    const { auth, answers, values, events } = phone();
    const ann = later<WebReply>();
    answers['/oauth/token'] = ann.promise;
    const older = auth.login(ANN);
    answers['/oauth/token'] = new WebError(401, '');
    await auth.login(BOB);
    ann.answer(TOKEN);
    // A refusal does not turn the counter back: it stays at Bob's number, so Ann's valid token is
    // still too old. She gets no message either, and the only one said is Bob's.
    expect(await older).toBe(false);
    expect([values.size, events]).toEqual([0, ['say Please Try Again']]);
  });

  it("takes over neither the last user's rights, when the check fails, nor his company's logo", async () => {
    const stored = { username: ANN.email, permissions: '{"title24":true}', company_logo_unsent: 'ann.jpg' };
    const { auth, answers, vars, values } = phone({ stored });
    answers['/api/dt/permissions'] = new WebError(503, '');
    await auth.login(ANN);
    await settle();
    const rights = () => [vars.permissions.title24, vars.photo_company_logo, vars.photo_company_logo_id];
    // Ann is the stored user, so nothing is cleared for her, and the failed check falls back to
    // her stored rights.
    expect(rights()).toEqual([true, 'ann.jpg', 8]);
    expect(values.has('company_logo_unsent')).toBe(true);
    await auth.login(BOB);
    await settle();
    // Bob's name differs from the stored one, so flags, logo and their stored copies were cleared
    // before his name was written. His own check fails too and finds nothing to fall back to.
    expect(rights()).toEqual([false, '', undefined]);
    expect(values.has('permissions')).toBe(false);
    expect(values.has('company_logo_unsent')).toBe(false);
  });

  it('logs neither password, secret nor token', async () => {
    const { auth, answers } = phone();
    // The first error carries the password in its body and the second reply carries the token, so
    // logging a reply's text would show up in the check below.
    for (const answer of [new WebError(401, ANN.password), { status: 202, text: TOKEN.text }]) {
      answers['/oauth/token'] = answer;
      await auth.login(ANN);
    }
    expect(log).toHaveBeenCalledTimes(2);
    expect(JSON.stringify(log.mock.calls)).not.toMatch(/secret|abc/);
  });
});

it('keeps a user signed out, and ignores answers that come for him afterwards', async () => {
  const { auth, answers, values, vars, events } = phone();
  const token = later<WebReply>();
  answers['/oauth/token'] = token.promise;
  const signsIn = auth.login(ANN);
  await auth.logout();
  // Signing out raised the attempt counter, so this token is dropped without a message and nothing
  // is stored.
  token.answer(TOKEN);
  expect(await signsIn).toBe(false);
  expect([values.has('auth_tokens'), events]).toEqual([false, ['root LoginPage']]);

  answers['/oauth/token'] = TOKEN;
  await auth.login(ANN);
  await settle();
  const rights = later<WebReply>();
  answers['/api/dt/permissions'] = rights.promise;
  const asked = auth.checkPermissions(ANN.email, true);
  await auth.logout();
  expect([values.has('auth_tokens'), vars.profile]).toEqual([false, {}]);
  answers['/api/dt/permissions'] = { status: 200, text: '[]' };
  await auth.login(BOB);
  await settle();
  // Empties the list so that it shows only what Ann's late answer does. Her check was to be
  // announced, so accepting it would add a dialog as well as a stored copy.
  events.length = 0;
  rights.answer(RIGHTS);
  await asked;
  expect([vars.permissions.title24, values.has('permissions'), events]).toEqual([false, false, []]);
});

describe('register', () => {
  it('signs the new user in without asking for the profile', async () => {
    const { auth, events, cloud, vars } = phone();
    expect(await auth.register(ORDER)).toBe(true);
    await settle();
    expect(events).toContain('root TabsPage');
    // After registering, only the rights are asked for.
    expect(cloud.whoAmI).not.toHaveBeenCalled();
    expect(vars.permissions.title24).toBe(true);
  });

  // The first column picks the set of notices, for a device or a browser. In the second row the
  // cloud replies with status 200 and refuses in the text. In the third the account has been
  // created and only the sign-in after it fails, which has a notice of its own.
  it.each([
    [true, '/api/dt/register', new WebError(500, ''), 'Error Registering'],
    [false, '/api/dt/register', { status: 200, text: '{"status":"error","message":"taken"}' }, 'Failed to Sign Up'],
    [true, '/oauth/token', new WebError(401, ''), 'Error'],
  ])('says what failed (on a device: %s, %s)', async (onDevice, path, answer, title) => {
    const { auth, answers, events } = phone({ onDevice });
    answers[path] = answer;
    expect(await auth.register(ORDER)).toBe(false);
    expect(events).toEqual([`say ${title}`]);
  });
});

it('lets the user start what he could the last time, until the cloud answers', async () => {
  const { auth, services, vars, values } = phone({
    stored: {
      auth_tokens: { access_token: 'abc' },
      permissions: '{"raz_technician":true}',
      job_service_link: { f_third_party_linked: 1 },
    },
  });
  let answer = (_profile: object): void => undefined;
  services.cloud.whoAmI.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const answered = auth.loadProfile();
  // The profile request is still open here. This await can only finish because the stored link and
  // rights were enough; without a stored link, `known` would wait for the cloud.
  await auth.known;
  expect([vars.profile, vars.permissions.raz_technician]).toEqual([{ f_third_party_linked: 1 }, true]);
  answer({ id: 7, zv_company: { id: 4, images: [] } });
  await answered;
  expect(vars).toMatchObject({ profile: { id: 7 }, permissions: { title24: true, raz_technician: false } });
  // Records that are made without a network belong to that company.
  expect(values.get('job_service_link')).toMatchObject({ zv_company: { id: 4 } });
});

describe('after a sign-in whose answers were lost', () => {
  const lost = new WebError(0, '');

  // Signs in with one answer missing, then repairs the rights and empties the events. A test that
  // wants the rights to stay refused must set that answer again afterwards.
  async function signInAlmost(lose: (app: ReturnType<typeof phone>) => void) {
    const app = phone();
    lose(app);
    await app.auth.login(ANN);
    await settle();
    expect(app.vars.permissions.title24).toBe(false);
    app.answers['/api/dt/permissions'] = RIGHTS;
    app.events.length = 0;
    return app;
  }

  it.each<[string, (app: ReturnType<typeof phone>) => void]>([
    ['the profile', ({ cloud }) => cloud.whoAmI.mockRejectedValueOnce(lost)],
    ['the rights', ({ answers }) => (answers['/api/dt/permissions'] = lost)],
  ])('asks again for %s: when the network is back, or within seconds if it was only weak', async (_, lose) => {
    for (const isBack of [true, false]) {
      const { network, vars } = await signInAlmost(lose);
      if (isBack) network.changes.next('back');
      // With no word from the network, the first repeat comes after the shortest pause, 15 s. The
      // signal that it is back needs no time at all.
      await vi.advanceTimersByTimeAsync(isBack ? 0 : 15_000);
      expect(vars).toMatchObject({ profile: { id: 7 }, permissions: { title24: true } });
    }
  });

  it('says nothing, and does not ask, as long as the network is away', async () => {
    const { cloud, events, network } = await signInAlmost((app) => app.cloud.whoAmI.mockRejectedValue(lost));
    // Ticks that find no network are filtered out before `take(1)`, so they don't use up the one
    // repeat that is waiting.
    network.type = 'none';
    await vi.advanceTimersByTimeAsync(3_600_000);
    expect([events, cloud.whoAmI.mock.calls.length]).toEqual([[], 1]);
  });

  it.each([0, 403, 500])(
    'says only once that the rights are unknown, and asks ever more seldom, after %i',
    async (status) => {
      const refusal = new WebError(status, '');
      const { answers, events, sent } = await signInAlmost((app) => (app.answers['/api/dt/permissions'] = refusal));
      answers['/api/dt/permissions'] = refusal;
      const before = sent.length;
      await vi.advanceTimersByTimeAsync(3_600_000);
      // The pauses are 15, 30 and 60 s, then 120 s each. Questions fall at 15, 45 and 105 s and
      // every 120 s after that, which makes 32 in an hour; a fixed pause of 15 s would make 240.
      expect(sent.length - before).toBeGreaterThan(10);
      expect(sent.length - before).toBeLessThan(40);
      expect(events.filter((event) => event.startsWith('say'))).toEqual([]);
    },
  );

  it('asks again for a logo that is lost after the profile was, but not for ever', async () => {
    const { cloud } = await signInAlmost((app) => app.cloud.whoAmI.mockRejectedValueOnce(lost));
    cloud.logo.isLost = true;
    await vi.advanceTimersByTimeAsync(30_000);
    // Call 1 is lost, call 2 at 15 s brings the profile and resets the pause, and call 3 at 30 s
    // is for the logo. Further calls follow at 60 and 120 s; then the pause has reached its
    // longest and the asking stops, after 5 calls.
    expect(cloud.whoAmI).toHaveBeenCalledTimes(3);
    await vi.advanceTimersByTimeAsync(3_600_000);
    expect(cloud.whoAmI.mock.calls.length).toBeLessThan(10);
  });

  it.each<[string, Error]>([
    ['the sign-in has expired', new SignInExpired(401, '')],
    ['another user has signed in', new SignInExpired(0, '')],
    ['nobody is signed in', new NotSignedIn()],
  ])('never asks again if %s', async (_, error) => {
    const { cloud, network } = await signInAlmost((app) => app.cloud.whoAmI.mockRejectedValue(error));
    network.changes.next('back');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(cloud.whoAmI).toHaveBeenCalledOnce();
  });

  it('asks for nobody who has signed out since', async () => {
    const { auth, cloud } = await signInAlmost((app) => app.cloud.whoAmI.mockRejectedValue(lost));
    // Signing out cancels the waiting question. It also asks for the company, but through
    // `askWhoAmI`, so the count of `whoAmI` calls stays at one.
    await auth.logout();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(cloud.whoAmI).toHaveBeenCalledOnce();
  });
});

describe('checkPermissions', () => {
  // No name is stored, so the user is undefined in the variables too. The tests pass undefined as
  // the name, since an answer for any other name would be ignored.
  const stored = { auth_tokens: { access_token: 'abc' }, permissions: '{"raz_technician":true}' };

  it.each([
    ['no connection', new WebError(0, '')],
    ['a reply that is no list', { status: 200, text: '{"status":"success"}' }],
    ['a reply that is no JSON', { status: 200, text: '<html>' }],
  ])('falls back to the stored rights after %s, else says so', async (_, answer) => {
    const { auth, answers, vars, events, values } = phone({ stored });
    answers['/api/dt/permissions'] = answer;
    await auth.checkPermissions(undefined, true);
    expect(vars.permissions.raz_technician).toBe(true);
    expect(events).toEqual([]);
    // The fallback is read from the store at each failure, so spoiling the copy now leaves the
    // second check with nothing to use.
    values.set('permissions', 'broken');
    await auth.checkPermissions(undefined);
    expect(events).toEqual(['say Could Not Check Permissions']);
  });

  it('lets a user with all rights start every program, also after a restart without a network', async () => {
    const { auth, answers, vars, events } = phone({ stored });
    answers['/api/dt/permissions'] = { status: 200, text: '["zv-super"]' };
    await auth.checkPermissions(undefined, true);
    const all = Array<boolean>(11).fill(true);
    expect(Object.values(vars.permissions)).toEqual(all);
    expect(events).toEqual(['store permissions', 'say Permissions Checked']);
    // Stands for the restart: the flags in memory are gone, while the stored copy remains for the
    // failed check to read.
    vars.permissions = noPermissions();
    answers['/api/dt/permissions'] = new WebError(0, '');
    await auth.checkPermissions(undefined);
    expect(Object.values(vars.permissions)).toEqual(all);
  });

  it('clears the flags for an empty list, and keeps the stored copy', async () => {
    const { auth, answers, vars, values } = phone({ stored });
    vars.permissions.raz_technician = true;
    answers['/api/dt/permissions'] = { status: 200, text: '[]' };
    await auth.checkPermissions(undefined);
    expect(vars.permissions.raz_technician).toBe(false);
    expect(values.get('permissions')).toBe(stored.permissions);
  });
});

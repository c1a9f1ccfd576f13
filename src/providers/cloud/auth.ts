import { filter, firstValueFrom, interval, merge, take, type Subscription } from 'rxjs';
import type { DeviceKind } from '../../platform/device-kind';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { NetworkStatus } from '../../platform/network-status';
import { WebError, type WebClient, type WebReply } from '../../platform/web-client';
import type { Busy, Dialogs } from '../dialogs/dialogs';
import { noPermissions, type GlobalVars, type UserProfile } from '../global-vars/global-vars';
import type { Restoring } from '../global-vars/restoring';
import type { Navigation } from '../navigation/navigation';
import { accessToken, parseJson, storedToken, type AuthTokens } from './auth-tokens';
import type { CloudDataCallsProvider } from './cloud-data-calls';
import { UNSENT_LOGO } from './company-logo';
import { isUnauthorised, SignInExpired } from './sign-in-expired';
import { NotSignedIn, type CloudReply } from './transport';
import { readRights, storedPermissions } from './permissions';
import { printTest } from './print-test';
import { claimRest, leaveToUser, makerOf, SINCE, giveToCompany, type Leaving } from './ownership';
import {
  IN_BROWSER,
  LOGIN_AFTER_REGISTER_FAILED,
  LOGIN_FAILED,
  LOGIN_NOT_KEPT,
  LOGIN_SILENT,
  ON_DEVICE,
  SIGN_IN_EXPIRED,
  type Notice,
} from './sign-in-notices';

export interface Credentials {
  email: string;
  password: string;
}

interface TokenRequest {
  grant_type: 'password';
  client_id: number;
  client_secret: string;
  /** The e-mail address as it was typed. */
  username: string;
  password: string;
  scope: '*';
}

export interface RegistrationRequest extends Credentials {
  company: string;
  name: string;
  first_name: string;
  last_name: string;
  mailing_list: 0 | 1;
  num_of_bt_tools: string;
  techs_in_company: string;
  use_velnor: boolean;
  tools_reimbursed: boolean;
}

export interface AuthServices {
  web: WebClient;
  network: NetworkStatus;
  device: DeviceKind;
  store: KeyValueStore;
  dialogs: Dialogs;
  navigation: Navigation;
  vars: Pick<
    GlobalVars,
    | 'cloudURL'
    | 'zv_client_id'
    | 'zv_client_secret'
    | 'username'
    | 'profile'
    | 'permissions'
    | 'photo_company_logo'
    | 'photo_company_logo_id'
    | 'projects'
    | 'sites'
    | 'equipment'
    | 'newKey'
    | 'recordKeeper'
    | 'storeProjectStructure'
    | 'restored'
  >;
  cloud: Pick<CloudDataCallsProvider, 'whoAmI' | 'askWhoAmI' | 'beginUser' | 'logo' | 'stream'>;
  restoring: Pick<Restoring, 'restoreSettings' | 'displayMainPage'>;
}

const SIGN_IN_LIMIT = 10_000;
/**
 * ms until the user's profile or rights are asked for again, if there was no answer. Each pause is twice as long as the
 * one before, up to the longest: a cloud may refuse for hours.
 */
const FIRST_PAUSE = 15_000;
const LONGEST_PAUSE = 120_000;
/** ms that a user who signs out waits for the cloud. */
const PATIENCE = 5_000;
/** The store's key of a note: whether the account is linked to a job-management service, and whose company it is. */
const LINK = 'job_service_link';

/** The cloud understood, and said no. */
class Refusal extends Error {}

/** Signing in and out, registering, and the user's program rights. Logs name a failure, never what was sent or came. */
export class AuthProvider {
  /** Counts sign-ins and sign-outs: an answer to an older one is ignored. */
  private attempts = 0;
  private keeping: Promise<unknown> = Promise.resolve();
  /** Waits for a network, to ask again for what the cloud has not answered. */
  private nextQuestion?: Subscription;
  private pause = FIRST_PAUSE;
  /** Settles once it is known what the user may start: from what was stored the last time, else from the cloud. */
  known: Promise<unknown> = Promise.resolve();

  constructor(private readonly services: AuthServices) {}

  private get notices() {
    return this.services.device.onDevice ? ON_DEVICE : IN_BROWSER;
  }

  /** Signs in and opens the tabs; says so and gives false when the cloud refuses or cannot be reached. */
  login(credentials: Credentials): Promise<boolean> {
    return this.signIn(credentials, LOGIN_FAILED, () => void this.loadProfile());
  }

  /** Creates the account, then signs in with it; its profile is loaded at the next start. */
  async register(request: RegistrationRequest): Promise<boolean> {
    const { dialogs, device } = this.services;
    const attempt = ++this.attempts;
    const busy = dialogs.busy('Registering...');
    try {
      const reply = await this.watch(this.post('/api/dt/register', request), busy, this.notices.registerSilent);
      const { status, message } = (parseJson(reply.text) ?? {}) as CloudReply;
      if (status === 'error') throw new Refusal(message);
    } catch (error) {
      console.warn('Registration:', String(error));
      const [title, text] = this.notices.registerFailed;
      const reason = error instanceof Refusal ? error.message : '';
      if (attempt === this.attempts) void dialogs.tell(title, text || reason, device.onDevice ? 'Dismiss' : 'OK');
      return false;
    } finally {
      await busy.close();
    }
    if (attempt !== this.attempts) return false;
    const { email, password } = request;
    return this.signIn({ email, password }, LOGIN_AFTER_REGISTER_FAILED, () => {
      void this.checkPermissions(email);
    });
  }

  private async signIn(credentials: Credentials, failed: Notice, afterwards: () => void): Promise<boolean> {
    const { dialogs, navigation, restoring } = this.services;
    const attempt = ++this.attempts;
    const busy = dialogs.busy('Logging in...');
    let notice = failed;
    try {
      const tokens = await this.watch(this.askForToken(credentials), busy, LOGIN_SILENT);
      notice = LOGIN_NOT_KEPT;
      if (!(await this.keep(attempt, credentials.email, tokens))) return false;
      afterwards();
      // The disclaimer may stay open over the tabs; the overlay goes as soon as they show.
      await Promise.race([firstValueFrom(navigation.appRootChanged), restoring.displayMainPage()]);
    } catch (error) {
      console.warn('Sign-in:', String(error));
      if (attempt === this.attempts) void dialogs.tell(...notice, 'Dismiss');
      return false;
    } finally {
      await busy.close();
    }
    return true;
  }

  private async askForToken({ email, password }: Credentials): Promise<AuthTokens> {
    const { vars, device } = this.services;
    const request: TokenRequest = {
      grant_type: 'password',
      client_id: vars.zv_client_id,
      client_secret: vars.zv_client_secret,
      username: email,
      password,
      scope: '*',
    };
    const reply = await this.post('/oauth/token', request);
    const tokens = parseJson(reply.text);
    if (accessToken(tokens) === null) throw new Error('The reply holds no token');
    return device.onDevice ? (tokens as AuthTokens) : { _body: reply.text };
  }

  /** Without a bearer token but with a password; any status but 200 is a failure. */
  private async post(path: string, json: unknown): Promise<WebReply> {
    const { web, vars } = this.services;
    const headers = { 'Content-Type': 'application/json' };
    const address = vars.cloudURL + path;
    const reply = await web.send({ method: 'POST', address, headers, json, refusesRedirects: true });
    if (reply.status !== 200) throw new WebError(reply.status, reply.text);
    return reply;
  }

  /** If the answer is late, frees the screen and tells the user. The request goes on, and its answer still counts. */
  private async watch<T>(answer: Promise<T>, busy: Busy, silent: Notice): Promise<T> {
    const attempt = this.attempts;
    const timer = setTimeout(() => {
      void busy.close();
      if (attempt === this.attempts) void this.services.dialogs.tell(...silent, 'Dismiss');
    }, SIGN_IN_LIMIT);
    try {
      return await answer;
    } finally {
      clearTimeout(timer);
    }
  }

  /**
   * Stores the tokens, for one attempt after another. False for an attempt that a newer one has replaced: nothing of it
   * stays stored.
   */
  private keep(attempt: number, email: string, tokens: AuthTokens): Promise<boolean> {
    const kept = this.keeping.then(async () => {
      if (attempt !== this.attempts) return false;
      await this.store(email, tokens);
      if (attempt === this.attempts) return true;
      await this.services.store.remove('auth_tokens');
      return false;
    });
    this.keeping = kept.catch(() => undefined);
    return kept;
  }

  /** The name is written first, so that a stored token never stands beside another user's name. */
  private async store(email: string, tokens: AuthTokens): Promise<void> {
    const { cloud, store, vars, restoring } = this.services;
    const before = await store.get<string>('username');
    if (makerOf(before) !== makerOf(email)) {
      const link = await store.get<UserProfile>(LINK);
      const company = link?.zv_company?.id;
      const since = await store.get<number>(SINCE).catch(() => null);
      // A stored link without a company means that the user has none; without a link, his company is unknown.
      if (company || (before && !link)) await claimRest(vars, company, since ?? undefined, before ?? undefined);
      else if (before) await leaveToUser(vars, undefined, before);
      await store.set(SINCE, Date.now());
      vars.profile = {};
      vars.permissions = noPermissions();
      // Otherwise this user's next logo would replace the previous company's in the cloud, and that one would stand on
      // his reports.
      vars.photo_company_logo_id = undefined;
      vars.photo_company_logo = '';
      await store.remove('company_logo');
      await store.remove(UNSENT_LOGO);
      await store.remove('permissions');
      await store.remove(LINK);
      // Not earlier: on a full phone the previous user stays signed in, and goes on.
      if (before) await cloud.beginUser().catch((error: unknown) => console.warn('Another user:', String(error)));
    }
    await store.set('username', email);
    vars.username = email;
    await store.set('auth_tokens', tokens);
    await restoring.restoreSettings().catch((error) => console.warn('Settings:', String(error)));
  }

  loadProfile(): Promise<void> {
    const answered = this.askForProfile();
    this.known = this.recall().then((isKnown) => (isKnown ? undefined : answered));
    return answered;
  }

  /** Until the cloud answers, the user may start what he could the last time. */
  private async recall(): Promise<boolean> {
    const { store, vars } = this.services;
    const user = vars.username;
    const link = await store.get<UserProfile>(LINK).catch(() => null);
    const rights = storedPermissions(parseJson((await store.get<string>('permissions').catch(() => null)) ?? ''));
    if (!link || user !== vars.username || Object.keys(vars.profile).length) return false;
    vars.profile = link;
    if (rights) vars.permissions = rights;
    return true;
  }

  /**
   * The profile, then the rights; without a profile, the rights stay as they are. `isAgain`: see `checkPermissions`.
   * `isForLogo`: the profile is known, and only the logo is missing.
   */
  private async askForProfile(isAgain = false, isForLogo = false): Promise<void> {
    const { cloud, store, vars } = this.services;
    const user = vars.username;
    this.nextQuestion?.unsubscribe();
    try {
      const profile = await cloud.whoAmI();
      const isKnown = await store.get(LINK).catch(() => null);
      if (user !== vars.username) return;
      if (!isForLogo) this.pause = FIRST_PAUSE;
      vars.profile = profile;
      if (!isKnown) giveToCompany(vars, profile);
      void this.keepLink(profile);
      void cloud.logo.sendRest();
    } catch (error) {
      console.warn('Profile:', String(error));
      this.askAgain(() => this.askForProfile(true), error);
      return;
    }
    await this.checkPermissions(user, false, isAgain);
    // Only a few times: whatever keeps this one file away may last.
    if (cloud.logo.isLost && this.pause < LONGEST_PAUSE && user === vars.username)
      this.askAgain(() => this.askForProfile(true, true));
  }

  /**
   * Calls `ask` as soon as there is a network, after an answer was lost: a weak one loses them without ever being away.
   * Not after an expired sign-in: the user would be told of it each time.
   */
  private askAgain(ask: () => Promise<void>, error?: unknown): void {
    this.nextQuestion?.unsubscribe();
    if (isUnauthorised(error) || error instanceof SignInExpired || error instanceof NotSignedIn) return;
    const { network } = this.services;
    const back = network.changes.pipe(filter((change) => change === 'back'));
    this.nextQuestion = merge(back, interval(this.pause))
      .pipe(
        filter(() => network.type() !== 'none'),
        take(1),
      )
      .subscribe(() => void ask());
    this.pause = Math.min(2 * this.pause, LONGEST_PAUSE);
  }

  private async keepLink({ f_third_party_linked, service_titan_id, zv_company }: UserProfile): Promise<void> {
    const company = zv_company && { zv_company: { id: zv_company.id } };
    const link = { f_third_party_linked, service_titan_id, ...company };
    await this.services.store.set(LINK, link).catch(() => undefined);
  }

  /** Asks for the company of a user who signs out, unless it is known: the records that he leaves here belong to it. */
  private async learnCompany(): Promise<void> {
    const { cloud, store, vars } = this.services;
    if ((await store.get(LINK).catch(() => null)) || !(await storedToken(store))) return;
    if (Object.keys(vars.profile).length) return this.keepLink(vars.profile);
    const profile = await this.beforeLeaving(cloud.askWhoAmI());
    if (profile) await this.keepLink(profile);
  }

  /** Waits a few seconds for a request made while signing out. Gives nothing when it fails or is late. */
  private async beforeLeaving<T>(answer: Promise<T>): Promise<T | undefined> {
    const busy = this.services.dialogs.busy('Logging out...');
    const silence = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE));
    const said = await Promise.race([answer.catch(() => undefined), silence]);
    await busy.close();
    return said;
  }

  /**
   * Asks the cloud for the user's rights; `announce` shows them. The answer is dropped if another user has signed in
   * meanwhile. `isAgain`: the user has been told already that there was none.
   */
  async checkPermissions(username: string | undefined, announce?: boolean | null, isAgain = false): Promise<void> {
    const { store, vars, dialogs } = this.services;
    try {
      const rights = await this.askForRights();
      if (username === vars.username && rights) this.setGlobalValuesFromPermissions(rights, announce);
    } catch (error) {
      console.warn('Permissions:', String(error));
      const stored = storedPermissions(parseJson((await store.get<string>('permissions')) ?? ''));
      if (username !== vars.username) return;
      if (stored) vars.permissions = stored;
      if (!announce) this.askAgain(() => this.checkPermissions(username, false, true), error);
      if (isUnauthorised(error) && announce) void dialogs.tell(...SIGN_IN_EXPIRED, 'Dismiss');
      else if (!stored && !isAgain)
        void dialogs.tell(
          'Could Not Check Permissions',
          'Permissions check failed. Please try logging out and back in and make sure your device is connected to the Internet.',
          'OK',
          { in: 'message' },
        );
    }
  }

  /** Null when the cloud answers without content. */
  private async askForRights(): Promise<string[] | null> {
    const { web, store, vars } = this.services;
    const token = await storedToken(store);
    if (token === null) throw new NotSignedIn();
    const headers = { Accept: 'application/json', Authorization: `Bearer ${token}` };
    const reply = await web.send({ method: 'GET', address: `${vars.cloudURL}/api/dt/permissions`, headers });
    if (reply.status !== 200) return null;
    const rights: unknown = JSON.parse(reply.text);
    if (!Array.isArray(rights)) throw new Error('The reply is no list');
    return rights;
  }

  /** An empty list clears the flags and leaves the stored copy. */
  setGlobalValuesFromPermissions(rights: readonly string[], announce?: boolean | null): void {
    const { vars, store, dialogs } = this.services;
    const { flags, labels } = readRights(rights);
    vars.permissions = flags;
    if (rights.length > 0) store.set('permissions', JSON.stringify(flags)).catch(() => undefined);
    if (!announce) return;
    const text = rights.length
      ? `You have the following permissions:<br>${labels.map((label) => `${label}<br>`).join('')}`
      : 'You have standard user permissions';
    void dialogs.tell('Permissions Checked', text, 'Dismiss');
  }

  /** Has the cloud print a test; the user hears how it went. */
  sendPDF(test: Leaving): Promise<void> {
    return printTest(this.services, test);
  }

  /** The user's name, rights and records stay on the phone. */
  async logout(): Promise<void> {
    const { cloud, store, vars, navigation } = this.services;
    this.attempts++;
    this.nextQuestion?.unsubscribe();
    this.pause = FIRST_PAUSE;
    // The next user can't end the stream, and its viewers would take the last readings for live ones.
    if (cloud.stream.stream_b_streaming) await this.beforeLeaving(cloud.stream.streamStop());
    await this.learnCompany();
    await store.remove('auth_tokens');
    vars.profile = {};
    await navigation.setAppRoot('LoginPage');
  }
}

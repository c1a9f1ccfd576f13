import type { DeviceKind } from '../../platform/device-kind';
import type { FileStore } from '../../platform/file-store/file-store';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { NetworkStatus } from '../../platform/network-status';
import type { WebClient, WebReply, WebRequest } from '../../platform/web-client';
import type { Busy, Dialogs } from '../dialogs/dialogs';
import type { GlobalVars, UserProfile } from '../global-vars/global-vars';
import { isRecord } from '../global-vars/records';
import { storedToken } from './auth-tokens';
import { isUnauthorised, SignInExpired } from './sign-in-expired';
import { INVALID, SIGN_IN_EXPIRED } from './sign-in-notices';

/** The body of every reply of the data API. */
export interface CloudReply<T = unknown> {
  /** "error" marks a refusal. */
  status?: string;
  message?: string;
  data?: T;
}

export interface CloudPage<T> {
  data: T[];
  current_page: number;
  last_page: number;
}

/** Searches answer with a plain list. */
export type CloudList<T> = CloudPage<T> | T[];

export interface CloudServices {
  web: WebClient;
  store: KeyValueStore;
  network: NetworkStatus;
  dialogs: Dialogs;
  files: FileStore;
  device: DeviceKind;
  vars: GlobalVars;
}

export class NotSignedIn extends Error {
  override name = 'NotSignedIn';
}

/** ms */
const REQUEST_LIMIT = 20_000;
/** A job that has been turned into a project before is sent again with the refusal. */
const FROM_JOB = '/api/dt/projects/from_third_party';

/** The three authorised calls, and what every operation of the cloud client shares: network check, watchdog, alerts. */
export class CloudTransport {
  /** The overlay of the operation in progress: set by the page that calls, closed when the answer is late. */
  loading?: Busy;
  timeout?: ReturnType<typeof setTimeout>;
  /** Whether the last call failed because the cloud no longer takes the token, or because its user has signed out. */
  private isExpired = false;
  /** The user is being told: several calls may fail at once. */
  private tellsExpired = false;

  constructor(protected readonly services: CloudServices) {}

  /** A refusal rejects with its text, a failed request with the client's WebError. */
  apiCallPOST<T = unknown>(path: string, body: unknown): Promise<CloudReply<T>> {
    return this.call('POST', path, body);
  }

  apiCallPATCH<T = unknown>(path: string, body: unknown): Promise<CloudReply<T>> {
    return this.call('PATCH', path, body);
  }

  apiCallGET<T = unknown>(path: string): Promise<CloudReply<T>> {
    return this.call('GET', path);
  }

  /** Who has signed in; not everybody has a company. An answer that says nothing is none: the known profile stays. */
  async askWhoAmI(query = ''): Promise<UserProfile> {
    const profile = (await this.apiCallGET(`/api/dt/users/whoami${query}`)) as UserProfile;
    if (!Object.keys(profile).length) throw new Error('The cloud named no user');
    return profile;
  }

  private async call<T>(method: WebRequest['method'], path: string, json?: unknown): Promise<CloudReply<T>> {
    const signIn = await this.currentSignIn();
    try {
      return await this.ask(method, path, json);
    } catch (error) {
      // If another user has signed in, rejects with `SignInExpired`: his work must not repair what failed for the
      // previous user.
      await this.requireSameSignIn(signIn);
      throw error;
    }
  }

  private async ask<T>(method: WebRequest['method'], path: string, json?: unknown): Promise<CloudReply<T>> {
    const { text } = await this.send(method, path, json);
    // An empty answer comes from something in between, such as a proxy, and says nothing of what the cloud has done.
    const reply: unknown = JSON.parse(text);
    if (!isRecord(reply)) throw new Error('The cloud sent no record');
    const { status, message = '' } = reply as CloudReply;
    const known = method === 'POST' && path === FROM_JOB && message === 'Project Already Exists';
    if (status === 'error' && !known) throw message;
    return reply as CloudReply<T>;
  }

  /** The token of the present sign-in, by which the next one is told from it; null while nobody is signed in. */
  currentSignIn(): Promise<string | null> {
    return storedToken(this.services.store);
  }

  /**
   * Work that needs several calls asks this before each: it ends with the sign-in that began it, or the rest would go to
   * the next user's company.
   */
  async requireSameSignIn(signIn: string | null | undefined): Promise<void> {
    if (signIn === undefined || signIn === (await this.currentSignIn())) return;
    this.isExpired = true;
    throw new SignInExpired(0, '');
  }

  /** One request with the user's token; the caller reads the answer. */
  async send(method: WebRequest['method'], path: string, json?: unknown): Promise<WebReply> {
    const { web, store, vars } = this.services;
    const token = await storedToken(store);
    if (token === null) throw new NotSignedIn();
    const headers: Record<string, string> =
      method === 'GET'
        ? { Accept: 'application/json' }
        : { Accept: 'application/json, text/plain, */*', 'Content-Type': 'application/json' };
    const request = { method, address: vars.cloudURL + path, json };
    try {
      const reply = await web.send({ ...request, headers: { ...headers, Authorization: `Bearer ${token}` } });
      this.isExpired = false;
      return reply;
    } catch (error) {
      this.isExpired = isUnauthorised(error);
      throw await this.recognised(error, token);
    }
  }

  /** The error of a call that carried this token. */
  private async recognised(error: unknown, token: string): Promise<unknown> {
    if (!isUnauthorised(error)) return error;
    // A user who has signed out or in again meanwhile need not be told.
    const isCurrent = token === (await storedToken(this.services.store));
    if (isCurrent && !this.tellsExpired) {
      this.tellsExpired = true;
      void this.alertCheckForValidationAuthenticationError('Authentication').finally(() => (this.tellsExpired = false));
    }
    return new SignInExpired(error.status, error.text);
  }

  /** An operation that needs a network and may take long. */
  async watched<T>(work: () => Promise<T>, announce = true): Promise<T> {
    this.checkNetwork(announce);
    this.setTimeoutForApiCall();
    try {
      return await work();
    } finally {
      this.clearTimeoutForApiCall();
    }
  }

  /** Throws without a network. Called first by work that can wait for one. */
  checkNetwork(announce = true): void {
    if (this.services.network.type() !== 'none') return;
    if (announce) this.alertInternetError('No Connection', 'Make sure you are connected to the Internet.');
    throw 'No Internet Connection';
  }

  /**
   * Starts the one watchdog of all calls. If the answer is late, it tells the user and closes the overlay; the request
   * goes on and settles by itself.
   */
  setTimeoutForApiCall(): void {
    this.clearTimeoutForApiCall();
    this.timeout = setTimeout(() => {
      this.timeout = undefined;
      this.alertInternetError(
        'Request Timed Out',
        'Check network connectivity and try again. If this happens again, your project can always be synced at a later time.',
      );
      void this.loading?.close();
    }, REQUEST_LIMIT);
  }

  clearTimeoutForApiCall(): void {
    clearTimeout(this.timeout);
    this.timeout = undefined;
  }

  alertInternetError(title: string, subtitle: string): void {
    void this.services.dialogs.tell(title, subtitle, 'Dismiss');
  }

  alertOther(title: string, subtitle: string): void {
    void this.services.dialogs.tell(title, subtitle, 'Dismiss');
  }

  alertCloudDataSaved(): void {
    this.alertOther('Project Data Saved', 'Your project data has been saved to the cloud.');
  }

  alertCloudDataError(kind: 'Customer' | 'Job Site' | 'Equipment' | 'Project' | 'Tests' | 'Photo'): void {
    // The user has been told that his sign-in has expired, which is the reason.
    if (this.isExpired) return;
    this.alertOther(`Error Saving ${kind} Data`, 'Please check your data inputs and your Internet connection.');
  }

  /** Whether the user goes without these photos. */
  async askToDismiss(photos: string[]): Promise<boolean> {
    const text = `No longer on this device: ${photos.join(', ')}. The project counts as not synced until you take them again or go without them.`;
    const answer = await this.services.dialogs.ask('Missing Photos', text, ['Not Now', 'Go Without'], {
      in: 'message',
    });
    return answer === 'Go Without';
  }

  alertCloudSearchError(title: string): void {
    this.alertOther(title, 'The search for equipment failed, please try again.');
  }

  /** Settles when the user has closed it. */
  async alertCheckForValidationAuthenticationError(message: string): Promise<void> {
    const notice = message.includes('Validation') ? INVALID : message.includes('Authentication') && SIGN_IN_EXPIRED;
    if (notice) await this.services.dialogs.tell(...notice, 'Dismiss');
  }
}

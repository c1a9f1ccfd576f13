import type { KeyValueStore } from '../../platform/key-value-store';
import type { NetworkStatus } from '../../platform/network-status';
import type { WebClient, WebRequest } from '../../platform/web-client';
import type { Busy, Dialogs } from '../dialogs/dialogs';
import type { GlobalVars, UserProfile } from '../global-vars/global-vars';
import { storedToken } from './auth-tokens';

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

/** A project that the program's office has opened and nobody has started. */
export interface OpenProject {
  n_status: number;
  project_id: string;
  json_object: Record<string, unknown>;
}

export interface CloudServices {
  web: WebClient;
  store: KeyValueStore;
  network: NetworkStatus;
  dialogs: Dialogs;
  vars: Pick<GlobalVars, 'cloudURL'>;
}

export class NotSignedIn extends Error {
  override name = 'NotSignedIn';
}

const REQUEST_LIMIT = 20_000;
const OPEN = 1;

/** The one client of the cloud's data API. */
export class CloudDataCallsProvider {
  /** The overlay of the operation in progress: set by the page that calls, closed when the answer is late. */
  loading?: Busy;
  timeout?: ReturnType<typeof setTimeout>;
  projects_open: OpenProject[] = [];

  constructor(private readonly services: CloudServices) {
    void this.getProjects();
  }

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

  private async call<T>(method: WebRequest['method'], path: string, json?: unknown): Promise<CloudReply<T>> {
    const { web, store, vars } = this.services;
    const token = await storedToken(store);
    if (token === null) throw new NotSignedIn();
    const headers: Record<string, string> =
      method === 'GET'
        ? { Accept: 'application/json' }
        : { Accept: 'application/json, text/plain, */*', 'Content-Type': 'application/json' };
    const answer = await web.send({
      method,
      address: vars.cloudURL + path,
      headers: { ...headers, Authorization: `Bearer ${token}` },
      json,
    });
    const reply: unknown = answer.status === 204 ? {} : JSON.parse(answer.text);
    if (typeof reply !== 'object' || reply === null) throw new Error('The cloud sent no record');
    const { status, message = '' } = reply as CloudReply;
    // A job that has been turned into a project before is sent again with the refusal.
    const known =
      method === 'POST' && path === '/api/dt/projects/from_third_party' && message === 'Project Already Exists';
    if (status === 'error' && !known) throw message;
    return reply as CloudReply<T>;
  }

  async whoAmI(): Promise<UserProfile> {
    if (this.services.network.type() === 'none') {
      this.alertInternetError(
        'No Connection',
        'Looks like you are not connected to the Internet. You may still continue, but please note that your projects and data will not be backed up or synced until your device is connected again.',
      );
      throw 'No Internet Connection';
    }
    return (await this.apiCallGET('/api/dt/users/whoami?s_profile_image=true')) as UserProfile;
  }

  /** Keeps the open projects of the last list that was not empty. Silent: it also runs before anyone has signed in. */
  async getProjects(): Promise<void> {
    try {
      const { data } = await this.apiCallGET<CloudPage<OpenProject>>('/api/dt/projects');
      if (Array.isArray(data?.data) && data.data.length > 0)
        this.projects_open = data.data.filter((project) => project.n_status === OPEN);
    } catch (error) {
      if (!(error instanceof NotSignedIn)) console.warn('Open projects:', String(error));
    }
  }

  /** Run first by what can wait for a network: alerts and rejects without one. */
  checkNetwork(): void {
    if (this.services.network.type() !== 'none') return;
    this.alertInternetError('No Connection', 'Make sure you are connected to the Internet.');
    throw 'No Internet Connection';
  }

  /** One watchdog for all calls. It only speaks: the request goes on and settles by itself. */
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

  alertCloudDataError(kind: 'Customer' | 'Job Site' | 'Equipment' | 'Project' | 'Tests'): void {
    this.alertOther(`Error Saving ${kind} Data`, 'Please check your data inputs and your Internet connection.');
  }

  alertCloudSearchError(title: string): void {
    this.alertOther(title, 'The search for equipment failed, please try again.');
  }

  alertCheckForValidationAuthenticationError(message: string): void {
    if (message.includes('Validation'))
      this.alertOther(
        'Validation Error',
        'Your project could not be synced due to some important missing data. Try populating customer data.',
      );
    else if (message.includes('Authentication'))
      this.alertOther(
        'Authentication Error',
        'There was an error authorizing your credentials. Try logging out and back in to your account.',
      );
  }
}

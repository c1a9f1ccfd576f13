import type { FileStore } from '../../platform/file-store/file-store';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { NetworkStatus } from '../../platform/network-status';
import type { WebClient, WebReply, WebRequest } from '../../platform/web-client';
import type { Busy, Dialogs } from '../dialogs/dialogs';
import { writeDate } from '../global-vars/dates';
import type { GlobalVars, UserProfile } from '../global-vars/global-vars';
import { storedToken } from './auth-tokens';
import { mimeTypeOf, storageRequest, type FileKind, type UploadForm } from './uploads';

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
  files: FileStore;
  vars: Pick<GlobalVars, 'cloudURL' | 'username' | 'profile' | 'photo_company_logo' | 'photo_company_logo_id'>;
}

export class NotSignedIn extends Error {
  override name = 'NotSignedIn';
}

interface Company {
  id?: number;
  /** The first one is the logo. */
  images?: { id: number; s_expiring_signed_uri?: string }[];
}

const companyOf = (profile: UserProfile): Company | undefined => profile['zv_company'] as Company | undefined;

const LOGO_FILE = 'company_logo';
/** ms */
const REQUEST_LIMIT = 20_000;
const BEFORE_UPLOAD = 1000;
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
    const answer = await this.send(method, path, json);
    const reply: unknown = answer.status === 204 ? {} : JSON.parse(answer.text);
    if (typeof reply !== 'object' || reply === null) throw new Error('The cloud sent no record');
    const { status, message = '' } = reply as CloudReply;
    // A job that has been turned into a project before is sent again with the refusal.
    const known =
      method === 'POST' && path === '/api/dt/projects/from_third_party' && message === 'Project Already Exists';
    if (status === 'error' && !known) throw message;
    return reply as CloudReply<T>;
  }

  private async send(method: WebRequest['method'], path: string, json?: unknown): Promise<WebReply> {
    const { web, store, vars } = this.services;
    const token = await storedToken(store);
    if (token === null) throw new NotSignedIn();
    const headers: Record<string, string> =
      method === 'GET'
        ? { Accept: 'application/json' }
        : { Accept: 'application/json, text/plain, */*', 'Content-Type': 'application/json' };
    return web.send({
      method,
      address: vars.cloudURL + path,
      headers: { ...headers, Authorization: `Bearer ${token}` },
      json,
    });
  }

  async whoAmI(): Promise<UserProfile> {
    if (this.services.network.type() === 'none') {
      this.alertInternetError(
        'No Connection',
        'Looks like you are not connected to the Internet. You may still continue, but please note that your projects and data will not be backed up or synced until your device is connected again.',
      );
      throw 'No Internet Connection';
    }
    const { vars } = this.services;
    const user = vars.username;
    const profile = (await this.apiCallGET('/api/dt/users/whoami?s_profile_image=true')) as UserProfile;
    const logo = companyOf(profile)?.images?.[0];
    // Whoever has signed in meanwhile gets a profile of their own.
    if (!logo?.s_expiring_signed_uri || user !== vars.username) return profile;
    try {
      vars.photo_company_logo = await this.fetchPhoto(logo.s_expiring_signed_uri, LOGO_FILE, LOGO_FILE);
      vars.photo_company_logo_id = logo.id;
    } catch (error) {
      console.warn('Company logo:', String(error));
    }
    return profile;
  }

  /** Downloads a signed address, which takes no token, into the app's files. */
  async fetchPhoto(address: string, _tag: string, fileName: string): Promise<string> {
    const { bytes } = await this.services.web.send({ method: 'GET', address, want: 'bytes' });
    if (!bytes) throw new Error('The address holds no file');
    return this.saveBinaryAsFile(bytes, fileName);
  }

  /** Replaces a file of that name. */
  async saveBinaryAsFile(content: Blob, fileName: string): Promise<string> {
    await this.services.files.write('data', fileName, content);
    return fileName;
  }

  /** An ISO text or milliseconds, written as the device does. */
  convertToDate(time: string | number): string {
    return writeDate(new Date(time));
  }

  /** Uploads the signed-in user's company logo and gives its id. */
  createTmpForCompanyLogo(data: string): Promise<number> {
    return this.watched(async () => {
      const company = companyOf(this.services.vars.profile)?.id;
      if (!company) throw new Error('The user belongs to no company');
      const { data: form } = await this.apiCallPOST<UploadForm>(`/api/dt/companies/${company}/images`, {});
      if (!form) throw new Error('The cloud sent no form');
      return this.upload('images', data, form);
    });
  }

  /** Sends a file, a data URL or plain Base64, to where the cloud's form says; gives the id of its record. */
  async upload(kind: FileKind, data: string, form: UploadForm, label?: string): Promise<number> {
    const record = kind === 'images' ? form.image : form.zv_file;
    if (!record) throw new Error('The cloud made no record for the file');
    // The storage service does not know a new form at once.
    await new Promise((resolve) => setTimeout(resolve, BEFORE_UPLOAD));
    await this.services.web.send(storageRequest(data, form));
    return this.setUploaded(kind, mimeTypeOf(data), record.id, label);
  }

  async setUploaded(kind: FileKind, mimeType: string, id: number, label = ''): Promise<number> {
    const { data } = await this.apiCallPOST<{ id: number }>(`/api/dt/${kind}/${id}/set_uploaded`, {
      s_mime_type: mimeType,
      s_label: label,
    });
    if (!data) throw new Error('The cloud sent no record');
    return data.id;
  }

  async deleteImage(id: number): Promise<true> {
    await this.send('DELETE', `/api/dt/images/${id}`);
    return true;
  }

  /** An operation that needs a network and may take long. */
  private async watched<T>(work: () => Promise<T>): Promise<T> {
    this.checkNetwork();
    this.setTimeoutForApiCall();
    try {
      return await work();
    } finally {
      this.clearTimeoutForApiCall();
    }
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

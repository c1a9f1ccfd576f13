import { WebError } from '../../platform/web-client';
import { stripZuzPii, type ProjectSubmission } from '../engine/programs/submission';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { takeCorrections } from '../engine/equipment/active-system';
import { writeDate } from '../global-vars/dates';
import type { CloudId, PartnerCallback } from '../global-vars/fields/cloud';
import type { UserProfile } from '../global-vars/global-vars';
import type { PhotoManager } from '../photos/photo-manager';
import { AcceptedProjects } from './accepted-projects';
import { CompanyLogo } from './company-logo';
import { FileUploads } from './files/file-uploads';
import { ProjectFiles } from './files/project-files';
import type { FileKind } from './files/storage-form';
import { listQuery, type CloudEquipmentRow, type CloudSiteRow, type JobRow, type ThirdPartyJob } from './look-ups';
import { OLDER_CALLS, type OlderCall } from './older-calls';
import { cloudCodeOf } from '../global-vars/project-types';
import { STAGING } from '../global-vars/records';
import { lookAt } from '../global-vars/storing/read-later';
import { olderRow } from './records/cloud-rows';
import { claimQuickTests, reasonNotToSend, reasonNotToSendThese } from './ownership';
import { RecordSync, type SyncAlert } from './records/record-sync';
import { LiveStream } from './stream/live-stream';
import { streamPayload } from './stream/stream-payload';
import { Submissions } from './submissions';
import { UnsentProjects } from './unsent-projects';
import { CloudTransport, NotSignedIn, type CloudList, type CloudReply, type CloudServices } from './transport';

/** A project that the program's office has opened and nobody has started. */
export interface OpenProject {
  n_status: number;
  project_id: string;
  /** What the office knows of the job. */
  json_object: Record<string, unknown>;
  /** Some offices name the kind of project. */
  s_project_type?: string | null;
}

/** A project's submission, for the job that it belongs to. */
export interface ThirdPartyReport {
  n_report_type: 1;
  o_report_data: ProjectSubmission;
}

/** Services that lie beside the cloud client, made when it first needs them. */
export interface Neighbours {
  photos(): Pick<PhotoManager, 'getBase64'>;
  engine(): RAVAzedavo;
}

const LOGO_FILE = 'company_logo';
const OPEN = 1;

/**
 * The client of the cloud's data API. Only signing in (`auth.ts`) and printing a test (`print-test.ts`) call the cloud
 * directly.
 */
export class CloudDataCallsProvider extends CloudTransport {
  projects_open: OpenProject[] = [];
  /** The user for whom `projects_open` was loaded. */
  private openProjectsOf?: string;
  /** The open projects whose start the office has been told since the app began, or is being told. */
  private readonly startsTold = new Set<string>();

  private readonly records: RecordSync;
  private readonly submissions: Submissions;
  private readonly accepted: AcceptedProjects;
  private readonly unsent: UnsentProjects;
  private readonly uploads: FileUploads;
  /** The photos and papers of projects. */
  readonly files: ProjectFiles;
  readonly logo: CompanyLogo;
  readonly stream: LiveStream;

  constructor(
    services: CloudServices,
    private readonly neighbours: Neighbours,
  ) {
    super(services);
    const { vars } = services;
    this.records = new RecordSync({
      cloud: this,
      vars,
      files: () => this.files,
      engine: () => neighbours.engine(),
      corrected: (system, fields) => {
        if (vars.projectOf()?.equipmentKey === system) takeCorrections(neighbours.engine(), fields);
      },
    });
    vars.bringUpToDate = (project) => this.records.bringUpToDate(project);
    this.accepted = new AcceptedProjects(services, (project) =>
      this.saveCustomerSiteEquipment(undefined, false, project),
    );
    this.submissions = new Submissions(
      this,
      services,
      (project) => this.accepted.tell(project),
      (project, tell) => this.tellWhenArrived(project, tell),
    );
    this.unsent = new UnsentProjects(this, services, {
      records: this.records,
      submissions: this.submissions,
      files: () => this.files,
      engine: () => neighbours.engine(),
    });
    this.uploads = new FileUploads(this, services, (project) =>
      this.saveCustomerSiteEquipment(undefined, false, project),
    );
    this.files = new ProjectFiles(this, this.uploads, vars, neighbours.photos);
    this.logo = new CompanyLogo(this, this.uploads, services, neighbours.photos);
    services.network.changes.subscribe((change) => {
      if (change !== 'back') return;
      void this.logo.sendRest();
      void this.records.sendEarlier();
      void this.accepted.tellRest();
      void this.unsent.sendRest();
    });
    this.stream = new LiveStream(
      this,
      () => vars.projectOf(),
      () => streamPayload(neighbours.engine(), vars),
      // The quick tests turn from one customer to the next.
      () => [vars.activeProject, vars.username, vars.activeProject === STAGING ? vars.siteOf() : undefined],
      () => reasonNotToSend(this, vars, vars.activeProject ?? ''),
    );
    void this.getProjects();
  }

  /** Asks who is signed in, then gives that user his own quick tests. */
  override async askWhoAmI(query?: string): Promise<UserProfile> {
    const { vars } = this.services;
    const user = vars.username;
    const profile = await super.askWhoAmI(query);
    if (user === vars.username)
      await claimQuickTests(vars, profile.zv_company?.id, user).catch((error: unknown) =>
        console.warn('Quick tests:', String(error)),
      );
    return profile;
  }

  /**
   * Lets another user who signs in begin in the quick tests, with a customer of his own and empty gauges. Whatever he
   * measures would else go to the previous user's customer.
   */
  async beginUser(): Promise<void> {
    const { vars } = this.services;
    // Right after a start, the readings come back later than the records.
    await vars.restored.catch(() => undefined);
    await vars.recordKeeper.records.complete;
    this.neighbours.engine().beginUser();
    await vars.storeProjectStructure();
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
    const { username: user, photo_company_logo_id: known } = vars;
    const profile = await this.askWhoAmI('?s_profile_image=true');
    if (user === vars.username)
      this.records.sendEarlier().catch((error: unknown) => console.warn('Quick tests:', String(error)));
    void this.accepted.tellRest();
    void this.unsent.sendRest();
    const logo = profile.zv_company?.images?.[0];
    const unsent = await this.logo.unsent();
    this.logo.isLost = false;
    // If another user has signed in meanwhile, his own profile brings his logo.
    if (!logo?.s_expiring_signed_uri || user !== vars.username) return profile;
    // A new one has replaced it meanwhile.
    if (known !== vars.photo_company_logo_id) return profile;
    if (unsent) {
      // The new logo replaces this one as soon as it is sent.
      vars.photo_company_logo_id = logo.id;
      return profile;
    }
    try {
      vars.photo_company_logo = await this.fetchPhoto(logo.s_expiring_signed_uri, LOGO_FILE, LOGO_FILE);
      vars.photo_company_logo_id = logo.id;
    } catch (error) {
      console.warn('Company logo:', String(error));
      this.logo.isLost = error instanceof WebError && error.status === 0;
    }
    return profile;
  }

  // Records

  /**
   * Syncs a project, by default the active one: sends its customer, site, system, tests, photos and papers, and takes
   * over what others have changed.
   */
  saveCustomerSiteEquipment(
    report?: ProjectSubmission | null,
    alert: SyncAlert = false,
    projectKey = this.services.vars.activeProject ?? '',
  ): Promise<true> {
    return this.records.save(report ?? undefined, alert, projectKey);
  }

  /** Creates a system of which only the place is known, under one of the cloud's sites. */
  equipmentSaveStandalone(
    site: CloudId,
    latitude?: number | null,
    longitude?: number | null,
  ): Promise<{ cloud_id: CloudId }> {
    return this.records.equipmentSaveStandalone(site, latitude, longitude);
  }

  stripZuzPii(report: ProjectSubmission): ProjectSubmission {
    return stripZuzPii(report);
  }

  companyMatchesOnUserAndEquipment(report: ProjectSubmission): boolean {
    return this.records.companyMatchesOnUserAndEquipment(report);
  }

  // Files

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

  deleteImage(id: number): Promise<true> {
    return this.uploads.deleteImage(id);
  }

  // Submissions: each tells the user itself how it ended

  /** `projectKey`: by default the active project. */
  submitProject(submission: ProjectSubmission, projectKey?: string): Promise<void> {
    return this.submissions.submitProject(submission, projectKey);
  }

  submitSarnellProject(submission: ProjectSubmission, projectKey?: string): Promise<void> {
    return this.submissions.submitSarnellProject(submission, projectKey);
  }

  submitToVendor(projectKey: string, submission: ProjectSubmission): Promise<void> {
    return this.submissions.submitToVendor(projectKey, submission);
  }

  sendPDF(document: object): Promise<void> {
    return this.submissions.sendPDF(document);
  }

  sendToCallback(job: object, callback?: PartnerCallback): Promise<void> {
    return this.submissions.sendToCallback(job, callback);
  }

  openProject(code?: number): Promise<void> {
    return this.submissions.openProject(code);
  }

  openZevarProject(thermostat: string): Promise<void> {
    return this.submissions.openZevarProject(thermostat);
  }

  /** Tells that a project was sent off, as soon as its photos have arrived. `hasWaited`: see `UnsentProjects`. */
  tellWhenArrived(projectKey: string, tell: (hasWaited: boolean) => unknown): void {
    this.unsent.tellWhenArrived(projectKey, tell);
  }

  // Look-ups

  sitesList(
    latitude?: number | null,
    longitude?: number | null,
    page?: number | null,
  ): Promise<CloudReply<CloudList<CloudSiteRow>>> {
    return this.watched(() => this.apiCallGET(`/api/dt/sites${listQuery(latitude, longitude, page)}`));
  }

  /**
   * Adds the customer's own row to a site that comes without it: the site's record may repeat him as he was before the
   * office corrected him.
   */
  async withCustomer(site: CloudSiteRow): Promise<CloudSiteRow> {
    const { zv_customer, zv_customer_id: id } = site;
    if (zv_customer || !id) return site;
    const row = await olderRow(this, 'customers', id).catch(() => undefined);
    return row ? { ...site, zv_customer: row } : site;
  }

  equipmentList(
    site: CloudId,
    latitude?: number | null,
    longitude?: number | null,
    page?: number | null,
  ): Promise<CloudReply<CloudList<CloudEquipmentRow>>> {
    const path = `/api/dt/sites/${site}/equipment`;
    return this.watched(() => this.apiCallGET(path + listQuery(latitude, longitude, page)));
  }

  equipmentShow(site: CloudId, equipment: CloudId): Promise<CloudReply<CloudEquipmentRow>> {
    return this.apiCallGET(`/api/dt/sites/${site}/equipment/${equipment}`);
  }

  /** The text may come from a link. */
  equipmentSearch(text: string): Promise<CloudReply<CloudEquipmentRow[]>> {
    return this.apiCallGET(`/api/dt/equipment/search?s_search=${encodeURIComponent(text)}`);
  }

  // The job-management service, which the cloud speaks to

  getThirdPartyProjects(latitude: number, longitude: number): Promise<CloudReply<{ projects?: JobRow[] }>> {
    return this.apiCallGET(`/api/dt/third_party/projects?lat=${latitude}&lng=${longitude}`);
  }

  /** Also gives a job that has become a project before. */
  newProjectFromThirdParty(job: CloudId): Promise<CloudReply<ThirdPartyJob>> {
    return this.apiCallPOST('/api/dt/projects/from_third_party', { id: job });
  }

  /** Doesn't send another company's test, and tells the user so. */
  async sendReportToThirdParty(project: CloudId, report: ThirdPartyReport): Promise<CloudReply | undefined> {
    const { projectObj, equipmentObj, siteObj } = report.o_report_data.Object;
    const records = { project: projectObj, equipment: equipmentObj, site: siteObj };
    const reason = await reasonNotToSendThese(this, this.services.vars, records);
    if (reason) return void this.alertOther(...reason);
    return this.apiCallPOST(`/api/dt/projects/${project}/send_report_to_third_party`, report);
  }

  // Older calls

  /**
   * Keeps the open projects of the last list that was not empty. Silent: it also runs before anyone has signed in.
   * False without an answer.
   */
  async getProjects(): Promise<boolean> {
    const { vars } = this.services;
    const user = vars.username;
    if (this.openProjectsOf && this.openProjectsOf !== user) this.projects_open = [];
    this.openProjectsOf = user;
    try {
      const { data } = await this.apiCallGET<CloudList<OpenProject>>('/api/dt/projects');
      if (user && user !== vars.username) return false;
      const projects = Array.isArray(data) ? data : data?.data;
      if (Array.isArray(projects) && projects.length > 0)
        this.projects_open = this.notStarted(projects.filter((project) => project.n_status === OPEN));
      return true;
    } catch (error) {
      if (!(error instanceof NotSignedIn)) console.warn('Open projects:', String(error));
      return false;
    }
  }

  /** Leaves out the projects that were started here. If the office couldn't be told of a start, it is told now. */
  private notStarted(open: OpenProject[]): OpenProject[] {
    const { projects } = this.services.vars;
    const keys = open.length ? Object.keys(projects) : [];
    const started = new Set(keys.map((key) => lookAt(projects, key)?.project_id));
    return open.filter((project) => {
      const { project_id } = project;
      if (!project_id || !started.has(project_id)) return true;
      if (!this.startsTold.has(project_id)) void this.startOpenProject(project);
      return false;
    });
  }

  async startOpenProject({ project_id, json_object }: OpenProject): Promise<void> {
    this.startsTold.add(project_id);
    if (!(await this.saveProject({ project_id, json_object, status: 'In Progress' })))
      this.startsTold.delete(project_id);
  }

  /** Tells the cloud that an open project has been started. */
  async saveProject(project: object): Promise<boolean> {
    try {
      await this.send('POST', '/api/dt/projects/create', project);
      await this.getProjects();
      return true;
    } catch (error) {
      console.warn('Open projects:', String(error));
      return false;
    }
  }

  /** An ISO text or milliseconds, written as the device does. */
  convertToDate(time: string | number): string {
    return writeDate(new Date(time));
  }

  // The app itself calls none of the following.

  /** The cloud's number for a type of project, by default the active project's. */
  getProjectTypeEnum(type = this.services.vars.projectOf()?.specialProjectType): number {
    return cloudCodeOf(type);
  }

  /** Uploads a picture or a paper to the customer of a project, by default the active one, and gives its id. */
  createTmpForPhotoDocAndPdfs(
    kind: FileKind,
    data: string,
    projectKey = this.services.vars.activeProject ?? '',
  ): Promise<number> {
    return this.watched(() => this.uploads.toCustomer(projectKey, { kind, data }));
  }

  /** Uploads a picture to the system of a project, by default the active one. */
  createTmpForEquipmentPhotos(
    data: string,
    label: string,
    projectKey = this.services.vars.activeProject ?? '',
  ): Promise<number> {
    return this.watched(() => this.uploads.toEquipment(projectKey, { kind: 'images', data, label }));
  }

  /** Uploads the signed-in user's company logo and gives its id. */
  createTmpForCompanyLogo(data: string): Promise<number> {
    return this.watched(() => this.uploads.toCompany({ kind: 'images', data }));
  }

  getThirdPartySendOptions(): Promise<CloudReply> {
    return this.apiCallGET('/api/dt/third_party/send_report_options');
  }

  updateProjectFromThirdParty(project: CloudId): Promise<CloudReply<ThirdPartyJob>> {
    return this.apiCallPOST(`/api/dt/projects/${project}/from_third_party`, { id: project });
  }

  updateProjectAndSendReportToThirdParty(project: CloudId, body: object): Promise<CloudReply> {
    return this.apiCallPOST(`/api/dt/projects/${project}/update`, body);
  }

  /** Makes one of the `OLDER_CALLS`, and tells nobody if it fails. `id` names the record that is read or changed. */
  async olderCall(name: OlderCall, { id, record }: { id?: CloudId; record?: object }): Promise<void> {
    const [method, path] = OLDER_CALLS[name];
    try {
      await this.send(method, id === undefined ? path : `${path}/${id}`, record);
    } catch (error) {
      console.warn(`${name}:`, String(error));
    }
  }
}

import { WebError } from '../../platform/web-client';
import type { ProjectSubmission } from '../engine/programs/submission';
import type { CloudId, PartnerCallback } from '../global-vars/fields/cloud';
import { isPartnerType, isVendorType } from '../global-vars/project-types';
import { SignInExpired } from './sign-in-expired';
import { parseJson } from './auth-tokens';
import { errorText } from './error-text';
import { OTHERS_PROJECT, OTHERS_SITE, reasonNotToSend } from './ownership';
import { nameTests } from './records/record-bodies';
import type { CloudReply, CloudServices, CloudTransport } from './transport';

/** How a failed submission is told: title, text before the error, button. */
type FailureNotice = readonly [title: string, text: string, button: 'OK' | 'Dismiss'];

/** How a submission is told. */
interface Telling {
  key: string;
  isBrief: boolean;
  /** The app repeats it by itself: nobody waits for it. */
  isRepeated: boolean;
}

/** Statuses that say nothing of what the office thinks of a project. */
const UNANSWERED = [401, 408, 429, 502, 503, 504];

/** Whether the office or the app has refused a submission, so that only the technician can submit the project again. */
const isRefusal = (error: unknown): boolean =>
  error instanceof WebError ? error.status >= 400 && !UNANSWERED.includes(error.status) : !(error instanceof Error);

/** ms: some connections neither answer nor break. */
const PATIENCE = 60_000;

/** Rejects after a minute. The request itself goes on, and a later answer still counts. */
function inTime(work: Promise<void>): Promise<void> {
  let timer: ReturnType<typeof setTimeout>;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('There was no answer within a minute.')), PATIENCE);
  });
  return Promise.race([work, silence]).finally(() => clearTimeout(timer));
}

/**
 * Sends finished projects to the offices and partners that process them. Each submission says itself how it ended, and
 * frees the screen.
 */
export class Submissions {
  /**
   * Submissions without an answer yet, by address and project: the overlay may go before the answer comes, and the user
   * may tap again.
   */
  private readonly underWay = new Map<string, { work: Promise<void>; telling: Telling }>();
  /** Projects whose request is still open, also when the user has been told that there was no answer. */
  private readonly requests = new Set<string>();

  constructor(
    private readonly cloud: CloudTransport,
    private readonly services: CloudServices,
    /** Told which project was accepted. */
    private readonly accepted: (project: string) => unknown,
    /** Tells that a project was submitted as soon as its photos have arrived. */
    private readonly whenArrived: (project: string, tell: () => unknown) => void,
  ) {}

  isUnderWay(project: string): boolean {
    return this.requests.has(project);
  }

  /** Repeats a submission to which no answer has come. Nobody waits for it, so only an answer is told. */
  submitAgain(submission: ProjectSubmission, key: string): Promise<void> {
    const { specialProjectType: type } = this.services.vars.projects[key];
    if (isVendorType(type)) return this.submitToVendor(key, submission, true);
    if (isPartnerType(type)) return this.submitSarnellProject(submission, key, true);
    return this.submitProject(submission, key, true);
  }

  submitProject(submission: ProjectSubmission, projectKey?: string, isRepeated = false): Promise<void> {
    return this.submit('/api/dt/saveJson', submission, this.notAccepted, projectKey, { isRepeated });
  }

  /** Only a phone submits to the partner firm. */
  async submitSarnellProject(submission: ProjectSubmission, projectKey?: string, isRepeated = false): Promise<void> {
    if (!this.services.device.onDevice) return;
    await this.submit('/api/dt/saveSarnellProject', submission, this.notAccepted, projectKey, { isRepeated });
  }

  sendPDF(document: object): Promise<void> {
    const { projects, activeProject = '' } = this.services.vars;
    const { cloud_id, special_test_cloud_id } = projects[activeProject] ?? {};
    return this.submit('/api/dt/savePdf', { ...document, special_test_cloud_id: cloud_id || special_test_cloud_id }, [
      'Error Submitting Project',
      'There was an error submitting your project.<br><br>Error: ',
      'Dismiss',
    ]);
  }

  private get notAccepted(): FailureNotice {
    const details = this.services.device.onDevice ? 'Error Details: ' : 'HTTP Error Details: ';
    return [
      'Error Submitting Project',
      `Make sure your device is connected to the Internet or log out and log back in to the app and try again.<br><br>${details}`,
      'OK',
    ];
  }

  /**
   * The thermostat vendor's report on a project that is in the cloud by now. Only a failure must be confirmed by the
   * user.
   */
  submitToVendor(key: string, report: ProjectSubmission, isRepeated = false): Promise<void> {
    const { projects } = this.services.vars;
    const path = `/api/dt/projects/${projects[key]?.cloud_id}/send_report_to_third_party`;
    const body = { n_report_type: 1, o_report_data: report };
    return this.submit(path, body, this.notAccepted, key, { isBrief: true, isRepeated });
  }

  /** Whatever project is active when the answer comes, the submitted one is marked. */
  private submit(
    path: string,
    body: object,
    failure: FailureNotice,
    key = this.services.vars.activeProject ?? '',
    { isBrief = false, isRepeated = false } = {},
  ): Promise<void> {
    const name = `${path} ${key}`;
    const before = this.underWay.get(name);
    if (before) {
      before.telling.isRepeated &&= isRepeated;
      return before.work;
    }
    const telling = { key, isBrief, isRepeated };
    const work = this.report(failure, () => this.send(path, body, key), telling);
    this.underWay.set(name, { work, telling });
    return work.finally(() => this.underWay.delete(name));
  }

  private async send(path: string, body: object, key: string): Promise<void> {
    this.requests.add(key);
    try {
      await this.request(path, body, key);
    } catch (error) {
      if (isRefusal(error)) {
        const { vars } = this.services;
        delete vars.projects[key]?.submission_unanswered;
        void vars.storeProjectStructure();
      }
      throw error;
    } finally {
      this.requests.delete(key);
    }
  }

  private async request(path: string, body: object, key: string): Promise<void> {
    const { vars } = this.services;
    const { records } = vars.recordKeeper;
    const signIn = await this.cloud.currentSignIn();
    await records.complete;
    if (vars.projects[key]) nameTests(vars.projects[key]);
    const { siteKey = '', equipmentKey = '' } = vars.projects[key] ?? {};
    const sent = (
      [
        ['projects', key],
        ['sites', siteKey],
        ['equipment', equipmentKey],
      ] as const
    ).map(([map, record]) => [map, record, records.versionOf(vars, map, record)] as const);
    const reason = await reasonNotToSend(this.cloud, vars, key);
    if (reason) throw reason;
    await this.cloud.requireSameSignIn(signIn);
    const reply = await this.cloud.send('POST', path, body);
    // The log-in page of a Wi-Fi network, which lets nothing through.
    if (/^\s*</.test(reply.text)) throw new WebError(reply.status, reply.text);
    const { status, message } = (parseJson(reply.text) ?? {}) as CloudReply;
    if (status === 'error') throw message;
    const project = vars.projects[key];
    if (!project) return;
    project.submitted = true;
    delete project.submission_unanswered;
    for (const [map, record, version] of sent) records.hold(map, record, 'office', version);
    await vars.storeProjectStructure();
    void this.accepted(key);
  }

  /** The job's results, to the partner whose app started it: with the partner's own token, never the user's. */
  async sendToCallback(job: object, { token, onShare, onCreate }: PartnerCallback = {}): Promise<void> {
    const address = onShare || onCreate;
    if (!this.services.device.onDevice || !token || !address) return;
    await this.report(['Error Submitting Project!', 'Error: ', 'OK'], async () => {
      const headers = { Accept: 'application/json', Authorization: `Bearer ${token}` };
      await this.services.web.send({ method: 'POST', address, headers, json: job });
    });
  }

  private async report(
    [title, text, button]: FailureNotice,
    work: () => Promise<void>,
    telling: Telling = { key: '', isBrief: false, isRepeated: false },
  ): Promise<void> {
    const { key, isBrief } = telling;
    const loading = telling.isRepeated ? undefined : this.cloud.loading;
    const { dialogs, vars } = this.services;
    try {
      await inTime(work());
    } catch (error) {
      void loading?.close();
      const isUnanswered = !!vars.projects[key]?.submission_unanswered;
      if (error instanceof SignInExpired || (telling.isRepeated && isUnanswered)) return;
      const reason = [OTHERS_PROJECT, OTHERS_SITE].find((one) => one === error);
      return void dialogs.tell(...(reason ?? ([title, text + errorText(error)] as const)), button);
    }
    void loading?.close();
    const sent = 'Your project has been successfully submitted for processing.';
    this.whenArrived(key, () => {
      // The technician may have gone on with another project.
      const isLeft = !!key && vars.activeProject !== key;
      return isBrief || isLeft ? dialogs.brief('Project submitted') : dialogs.tell('Project Submitted!', sent, button);
    });
  }

  /** Tells the cloud that a program's project begins. */
  openProject(code?: number): Promise<void> {
    return this.open('/api/dt/openProject', { projectType: code });
  }

  openZevarProject(thermostat: string): Promise<void> {
    return this.open('/api/dt/openZevarProject', { icd_id: thermostat });
  }

  /** Silent, and only from a phone. The caller may build the project's record while the answer is on its way. */
  private async open(path: string, body: object): Promise<void> {
    const { vars, device } = this.services;
    if (!device.onDevice) return;
    const key = vars.activeProject ?? '';
    try {
      const { text } = await this.cloud.send('POST', path, body);
      const { id } = (parseJson(text) ?? {}) as { id?: CloudId };
      const project = vars.projects[key];
      if (!id || !project) return;
      project.special_test_cloud_id = id;
      void vars.storeProjectStructure();
    } catch (error) {
      console.warn('Opening a project:', String(error));
    }
  }
}

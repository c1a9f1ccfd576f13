import { filter, firstValueFrom, race, timer, type Observable, type Subscription } from 'rxjs';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { stripZuzPii, type ProjectSubmission } from '../engine/programs/submission';
import { isZuzType } from '../global-vars/project-types';
import { STAGING } from '../global-vars/records';
import { forgetUnsentProject, isAsSubmitted } from './completed-projects';
import type { ProjectFiles } from './files/project-files';
import { reasonNotToSend } from './ownership';
import type { RecordSync } from './records/record-sync';
import type { Submissions } from './submissions';
import type { CloudServices, CloudTransport } from './transport';

interface Neighbours {
  records: RecordSync;
  submissions: Submissions;
  files(): ProjectFiles;
  engine(): Pick<RAVAzedavo, 'gatherProjectData'>;
}

/** ms for which the next project waits for the photos of the one before: all at once, they would fill the memory. */
const PATIENCE = 60_000;
/** ms for which a brief message is shown. Photos that arrive sooner need none. */
const READING = 3000;

/** Sends what the cloud or an office still lacks of completed projects, and tells when their photos have arrived. */
export class UnsentProjects {
  private latest: Promise<void> = Promise.resolve();
  /** The next attempt, as long as it waits for the present one: a weak network may come back often meanwhile. */
  private next?: Promise<void>;
  /** By project: who waits for its photos. */
  private readonly waiting = new Map<string, Subscription>();

  constructor(
    private readonly cloud: CloudTransport,
    private readonly services: Pick<CloudServices, 'dialogs' | 'network' | 'vars'>,
    private readonly neighbours: Neighbours,
  ) {}

  /** Called at the start, and when the network is back. Nobody waits for it, so only an office's answer is told. */
  sendRest(): Promise<void> {
    return (this.next ??= this.latest = this.latest.then(() => this.sendAll()).catch(warn));
  }

  private async sendAll(): Promise<void> {
    this.next = undefined;
    const { vars } = this.services;
    // Right after a start, the records are still being read.
    await vars.storeProjectStructure();
    for (const key of vars.projects[STAGING]?.projects_unsent ?? []) await this.send(key).catch(warn);
  }

  private async send(key: string): Promise<void> {
    const { cloud, neighbours, services } = this;
    const { records, submissions } = neighbours;
    const { vars } = services;
    const project = vars.projects[key];
    if (!project) return forgetUnsentProject(vars, key);
    cloud.checkNetwork(false);
    if (await reasonNotToSend(cloud, vars, key)) return;
    // The technician may have sent it off a moment ago.
    await records.free;
    const isUnderWay = submissions.isUnderWay(key);
    if (!isUnderWay && !isAsSubmitted(vars, key)) delete project.submission_unanswered;
    const { submission_unanswered, submitted } = project;
    const isToSubmit = !isUnderWay && !!submission_unanswered;
    const gather = () => neighbours.engine().gatherProjectData(key, undefined, true);
    const report = isToSubmit || project.report_unsent ? await gather() : undefined;
    const photos = firstValueFrom(race(this.attemptsOf(key), timer(PATIENCE)));
    await records.saveQuietly(project.report_unsent ? this.forCloud(key, report) : undefined, key);
    // The technician may have submitted or deleted it himself meanwhile.
    if (isToSubmit && report && vars.projects[key]?.submission_unanswered === submission_unanswered) {
      if (submitted === project.submitted) await submissions.submitAgain(report, key);
      // A colleague has submitted it meanwhile.
      else delete project.submission_unanswered;
    }
    await photos;
  }

  private attemptsOf(project: string): Observable<string> {
    return this.neighbours.records.ended.pipe(filter((one) => one === project));
  }

  private forCloud(key: string, report?: ProjectSubmission): ProjectSubmission | undefined {
    const { specialProjectType } = this.services.vars.projects[key];
    return report && isZuzType(specialProjectType) ? stripZuzPii(report) : report;
  }

  /**
   * Tells that a project was sent off, but not before its photos have arrived. If they take longer, the technician is
   * asked to leave the app open. `hasWaited`: he has heard that photos were missing.
   */
  tellWhenArrived(key: string, tell: (hasWaited: boolean) => unknown): void {
    const { dialogs, network } = this.services;
    const files = this.neighbours.files();
    // The project was sent off once more: the technician hears of it once.
    this.waiting.get(key)?.unsubscribe();
    if (!files.areAwaited(key)) return void tell(false);
    let isFirst = true;
    let hasWaited = false;
    let read: Promise<unknown> | undefined;
    const asking = timer(READING).subscribe(() => {
      hasWaited = true;
      void dialogs.brief('Photos are still being sent: leave the app open');
      read = firstValueFrom(timer(READING));
    });
    const attempts = this.attemptsOf(key).subscribe(async () => {
      if (!files.areAwaited(key)) {
        await read;
        if (!attempts.closed) tell(hasWaited);
        attempts.unsubscribe();
      }
      // Without a network, they go on as soon as it is back.
      else if (isFirst && network.type() !== 'none') {
        asking.unsubscribe();
        hasWaited = true;
        this.cloud.alertCloudDataError('Photo');
      }
      isFirst = false;
    });
    attempts.add(asking);
    this.waiting.set(key, attempts);
  }
}

const warn = (error: unknown): void => console.warn('A completed project:', String(error));

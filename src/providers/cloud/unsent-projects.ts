import { filter, first, map } from 'rxjs';
import { unhurried } from '../../platform/breathe';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { stripZuzPii, type ProjectSubmission } from '../engine/programs/submission';
import { isZuzType } from '../global-vars/project-types';
import { STAGING } from '../global-vars/records';
import { lookAt } from '../global-vars/storing/read-later';
import { forgetUnsentProject, isAsSubmitted, noteUnsentProject } from './completed-projects';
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

/** The store's key of a note: whether the projects of earlier versions have been looked through. */
const LOOKED = 'completed_projects_listed';

/** Sends what the cloud or an office still lacks of completed projects, and tells when their photos have arrived. */
export class UnsentProjects {
  private latest: Promise<void> = Promise.resolve();

  constructor(
    private readonly cloud: CloudTransport,
    private readonly services: Pick<CloudServices, 'dialogs' | 'network' | 'store' | 'vars'>,
    private readonly neighbours: Neighbours,
  ) {}

  /** Called at the start, and when the network is back. Nobody waits for it, so only an office's answer is told. */
  sendRest(): Promise<void> {
    return (this.latest = this.latest.then(() => this.sendAll()).catch(warn));
  }

  private async sendAll(): Promise<void> {
    const { vars } = this.services;
    // Right after a start, the records are still being read.
    await vars.storeProjectStructure();
    await this.findEarlier();
    for (const key of vars.projects[STAGING]?.projects_unsent ?? []) await this.send(key).catch(warn);
  }

  /** Lists what earlier versions of the app have left unsent. Only one start looks through all projects for it. */
  private async findEarlier(): Promise<void> {
    const { store, vars } = this.services;
    if (await store.get(LOOKED)) return;
    const { records } = vars.recordKeeper;
    await unhurried(Object.keys(vars.projects), (key) => {
      const isUnsent = key !== STAGING && !records.isHeld('projects', key, 'cloud');
      if (isUnsent && lookAt(vars.projects, key)?.completed) noteUnsentProject(vars, key);
    });
    if (await vars.storeProjectStructure()) await store.set(LOOKED, true);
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
    const report = isToSubmit || project.report_unsent ? await neighbours.engine().gatherProjectData(key) : undefined;
    await records.saveQuietly(project.report_unsent ? this.forCloud(key, report) : undefined, key);
    if (!isToSubmit || !report) return;
    if (submitted === project.submitted) await submissions.submitAgain(report, key);
    // A colleague has submitted it meanwhile.
    else delete project.submission_unanswered;
  }

  private forCloud(key: string, report?: ProjectSubmission): ProjectSubmission | undefined {
    const { specialProjectType } = this.services.vars.projects[key];
    return report && isZuzType(specialProjectType) ? stripZuzPii(report) : report;
  }

  /**
   * Tells that a project was sent off, but not before its photos have arrived. Until then the technician is asked to
   * leave the app open.
   */
  tellWhenArrived(key: string, tell: (hasWaited: boolean) => unknown): void {
    const { dialogs, network } = this.services;
    const files = this.neighbours.files();
    if (!files.areAwaited(key)) return void tell(false);
    void dialogs.brief('Photos are still being sent: leave the app open');
    const attempts = this.neighbours.records.ended.pipe(
      filter((one) => one === key),
      map(() => !files.areAwaited(key)),
    );
    // Without a network, they go on as soon as it is back.
    attempts.pipe(first()).subscribe((haveArrived) => {
      if (!haveArrived && network.type() !== 'none') this.cloud.alertCloudDataError('Photo');
    });
    attempts.pipe(first(Boolean)).subscribe(() => void tell(true));
  }
}

const warn = (error: unknown): void => console.warn('A completed project:', String(error));

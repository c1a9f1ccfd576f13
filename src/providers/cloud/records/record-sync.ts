import { Subject } from 'rxjs';
import type { ProjectSubmission } from '../../engine/programs/submission';
import type { CloudId } from '../../global-vars/fields/cloud';
import { forgetUnsent, isOfQuickTests, noteUnsent, NOTED_SITE } from '../../global-vars/quick-tests/quick-tests';
import { STAGING } from '../../global-vars/records';
import { NOT_SAVED } from '../not-saved';
import { claim, reasonNotToSend } from '../ownership';
import { saveRow, systemsPath } from './cloud-rows';
import { ProjectSync, requireOwn, type SyncRequest, type SyncServices, type Tries } from './project-sync';
import { emptyEquipmentBody } from './record-bodies';
import { SyncTime } from './sync-line';

/** What the user hears of a sync: nothing, how it went, or only what went wrong. */
export type SyncAlert = boolean | 'failures';

/** ms: some connections neither answer nor break. */
const LONGEST_SYNC = 5 * 60_000;
/** ms for which a submission waits for what others have changed. */
const PATIENCE = 10_000;

/**
 * Waits for a sync, but not for ever. Later answers to it are ignored, since they would undo what the next sync sends.
 */
async function settled(sync: Promise<unknown>, time: SyncTime, longest: number): Promise<void> {
  const timer = setTimeout(time.end, longest);
  await Promise.race([sync, time.over]).catch(() => undefined);
  clearTimeout(timer);
}

/** Decides which project may be synced, and when, and tells the user how it went. */
export class RecordSync implements Tries {
  projectsSaveTries: 0 | 1 = 0;
  /** Whenever an attempt to send a project with its photos has ended, well or not: the project's key. */
  readonly ended = new Subject<string>();
  /** Resolves when the next sync may begin. */
  private whenFree = (): Promise<void> => Promise.resolve();

  constructor(private readonly neighbours: SyncServices) {}

  /** Rejects with `NOT_SAVED`, "No Internet Connection" or the project step's error. One sync waits for the other. */
  save(report: ProjectSubmission | undefined, alert: SyncAlert, project: string): Promise<true> {
    return this.neighbours.cloud.watched(() => this.sync(report, alert, project), alert !== false);
  }

  /** Like `save`, for work that nobody has asked for: the user isn't told that it takes long. */
  async saveQuietly(report: ProjectSubmission | undefined, project: string): Promise<true> {
    this.neighbours.cloud.checkNetwork(false);
    return this.sync(report, false, project);
  }

  private async sync(report: ProjectSubmission | undefined, alert: SyncAlert, project: string): Promise<true> {
    const { cloud, vars } = this.neighbours;
    try {
      const signIn = await cloud.currentSignIn();
      const job: SyncRequest = { project, report, alert: !!alert, signIn, time: new SyncTime() };
      await requireOwn(this.neighbours, job);
      if (this.isBeingNamed(project)) {
        noteUnsent(vars.projects[STAGING], project);
        throw NOT_SAVED;
      }
      if (report && !this.companyMatchesOnUserAndEquipment(report)) throw NOT_SAVED;
      void this.finish(await this.inTurn(job.time, () => this.send(job)), job, alert);
      return true;
    } catch (error) {
      this.ended.next(project);
      throw error;
    }
  }

  /** Settles when the syncs that have begun are over. */
  get free(): Promise<void> {
    return this.whenFree();
  }

  /** Whether a form is open in which the technician may be writing the next customer over the present one. */
  private isBeingNamed(project: string): boolean {
    const { vars } = this.neighbours;
    return isOfQuickTests(project) && NOTED_SITE in vars.sites && vars.siteOf(project) === vars.siteOf(STAGING);
  }

  /** Sends what the cloud still lacks of the quick tests' earlier customers. Silent: the next start tries again. */
  async sendEarlier(): Promise<void> {
    const { vars } = this.neighbours;
    await vars.recordKeeper.records.complete;
    for (const systemKey of vars.projects[STAGING]?.quick_tests_unsent ?? [])
      if (vars.projectOf(systemKey)) await this.saveQuietly(undefined, systemKey).catch(() => undefined);
      else forgetUnsent(vars, systemKey);
  }

  /**
   * Fetches colleagues' changes before a project is submitted. Never rejects, and waits 10 s at most: the next sync
   * takes over the rest.
   */
  async bringUpToDate(project: string): Promise<void> {
    const time = new SyncTime();
    const work = this.takeOver(project, time).catch((error: unknown) => console.warn('Taking over:', String(error)));
    await settled(work, time, PATIENCE);
  }

  private async takeOver(project: string, time: SyncTime): Promise<void> {
    const { cloud, vars } = this.neighbours;
    if (!vars.sites[vars.projects[project]?.siteKey ?? '']?.cloud_id || !vars.isConnected()) return;
    const signIn = await cloud.currentSignIn();
    if (await reasonNotToSend(cloud, vars, project)) return;
    const sync = new ProjectSync(this.neighbours, this, { project, alert: false, signIn, time });
    await this.inTurn(time, () => sync.takeOver());
    void vars.storeProjectStructure();
  }

  private inTurn<T>(time: SyncTime, step: () => Promise<T>): Promise<T> {
    const { records } = this.neighbours.vars.recordKeeper;
    const begun = this.whenFree();
    // After a start, tests and photos are read back last.
    const work = begun.then(() => records.complete).then(step);
    this.whenFree = () => begun.then(() => settled(work, time, LONGEST_SYNC));
    return work;
  }

  private async send(job: SyncRequest): Promise<ProjectSync> {
    const { cloud, vars } = this.neighbours;
    await claim(cloud, vars, job);
    // While the project waited, another site or system may have been chosen for it.
    await requireOwn(this.neighbours, job);
    const sync = new ProjectSync(this.neighbours, this, job);
    await sync.save();
    return sync;
  }

  /**
   * Sends photos and papers, then tells the user that all is saved. As that may take minutes, no caller waits for it.
   */
  private async finish(sync: ProjectSync, job: SyncRequest, alert: SyncAlert): Promise<void> {
    const { project, signIn } = job;
    const { cloud } = this.neighbours;
    const files = this.neighbours.files();
    try {
      if (!sync.hadFiles || !files.haveArrived(project)) await this.sendFiles(sync, job);
      const isKept = alert && (await files.offerToDismiss(project));
      if (files.haveArrived(project) && (await files.removeMisfiled(project, signIn))) {
        await sync.noteSynced();
        if (alert === true) cloud.alertCloudDataSaved();
      } else if (alert === true && !isKept) cloud.alertCloudDataError('Photo');
    } catch (error) {
      console.warn('Finishing a sync:', String(error));
    } finally {
      this.ended.next(project);
    }
  }

  private async sendFiles(sync: ProjectSync, job: SyncRequest): Promise<void> {
    const { project, signIn, time } = job;
    const files = this.neighbours.files();
    const known = files.missing(project);
    await files.sendRest(project, signIn);
    await this.inTurn(time, () => sync.sendPhotoNumbers());
    // More photos may have been taken meanwhile.
    if (files.missing(project).some((file) => !known.includes(file))) await this.sendFiles(sync, job);
  }

  /** An empty system under one of the cloud's sites. */
  equipmentSaveStandalone(
    site: CloudId,
    latitude?: number | null,
    longitude?: number | null,
  ): Promise<{ cloud_id: CloudId }> {
    const { cloud } = this.neighbours;
    return cloud.watched(async () => {
      try {
        return { cloud_id: await saveRow(cloud, systemsPath(site), null, emptyEquipmentBody(latitude, longitude)) };
      } catch (error) {
        console.warn('Saving Equipment:', String(error));
        cloud.alertCloudDataError('Equipment');
        throw NOT_SAVED;
      }
    });
  }

  companyMatchesOnUserAndEquipment({ Object: { equipmentObj } }: ProjectSubmission): boolean {
    const own = this.neighbours.vars.profile.zv_company?.id;
    // A system may belong to no company yet.
    return !!equipmentObj && (!equipmentObj.company_id || String(equipmentObj.company_id) === String(own));
  }
}

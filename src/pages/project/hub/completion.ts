import type { DeviceKind } from '../../../platform/device-kind';
import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { completeProject } from '../../../providers/cloud/completed-projects';
import type { SyncAlert } from '../../../providers/cloud/records/record-sync';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import { stripZuzPii, type ProjectSubmission } from '../../../providers/engine/programs/submission';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isVendorType, isZuzType, utilityProgram } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { isFutileVisit } from '../../../providers/project-template/waived-work';

export interface CompletionNeeds {
  vars: GlobalVars;
  engine: Pick<RAVAzedavo, 'gatherProjectData'>;
  cloud: CloudDataCallsProvider;
  dialogs: Dialogs;
  device: Pick<DeviceKind, 'onDevice'>;
  /** Puts a picture of where the project is into its record, if one is to be had. */
  captureMap(projectKey: string): Promise<unknown>;
  /** Leaves the project, which is complete, and sends it to the cloud. */
  end(): Promise<void>;
}

/** The message when a project lacks something that its program requires. */
export const INCOMPLETE = [
  'Cannot Submit',
  'All required data has not been submitted. Please finish submitting data and try again.',
  'OK',
] as const;

const testsNeeded = (project: ProjectRecord): number =>
  isFutileVisit(project) ? 0 : (utilityProgram(project.specialProjectType)?.testsNeeded ?? 2);

const hasPlace = (record?: { latitude?: number; longitude?: number }): boolean =>
  Boolean(record?.latitude && record.longitude);

/** Utility programs keep the duct test apart from the others. */
const savedTests = ({ tests = [], return_duct_leakage_test, specialProjectType: type }: ProjectRecord): number =>
  tests.length + (return_duct_leakage_test && utilityProgram(type)?.countsDuctTest ? 1 : 0);

/** Ends projects, each in the way of its program, and sends them to whoever processes them. */
export class ProjectCompletion {
  constructor(private readonly needs: CompletionNeeds) {}

  async confirmSubmit(): Promise<void> {
    const { dialogs, vars } = this.needs;
    const { activeProject } = vars;
    const text = 'Are you sure you would like to submit this project?';
    const answer = await dialogs.ask('Submit Project?', text, ['No', 'Yes']);
    if (answer === 'Yes' && vars.activeProject === activeProject) await this.complete();
  }

  async complete(): Promise<void> {
    const { vars, dialogs } = this.needs;
    const key = vars.activeProject ?? '';
    const type = vars.projectOf()?.specialProjectType;
    if (isVendorType(type)) return this.sendToVendor(key);
    if (isZuzType(type)) return this.submitProgram(key);
    const text = 'This project will be deactivated and can be reactivated from the Results tab';
    if ((await dialogs.ask('Exit Project?', text, ['Cancel', 'OK'])) === 'OK') await this.needs.end();
  }

  /** The thermostat vendor gets its report through the cloud, once the records are there. */
  private sendToVendor(key: string): Promise<void> {
    const { cloud, vars } = this.needs;
    const send = async (report: ProjectSubmission): Promise<void> => {
      await cloud.saveCustomerSiteEquipment(report, 'failures', key);
      await cloud.submitToVendor(key, report);
    };
    return this.submit(key, send, () => !vars.projects[key].mapImg);
  }

  private async submitProgram(key: string): Promise<void> {
    const { cloud, dialogs, vars } = this.needs;
    const project = vars.projects[key];
    if (savedTests(project) < testsNeeded(project)) return dialogs.tell(...INCOMPLETE);
    const send = async (submission: ProjectSubmission): Promise<void> => {
      this.save(key, stripZuzPii(submission));
      await cloud.submitProject(submission, key);
    };
    await this.submit(key, send, () => [project, vars.equipmentOf(key), vars.siteOf(key)].some(hasPlace));
  }

  /** Submits a contractor's unit. It goes to the cloud only, in the background; a failure is told. */
  submitBrandvik(): Promise<void> {
    const key = this.needs.vars.activeProject ?? '';
    return this.busy('Submitting Data...', async () => {
      const submission = await this.needs.engine.gatherProjectData(key);
      this.noteComplete(key);
      this.save(key, submission, 'failures');
    });
  }

  submitSarnell(): Promise<void> {
    const { cloud, device, dialogs, vars } = this.needs;
    const key = vars.activeProject ?? '';
    return this.submit(key, async (submission) => {
      this.save(key, submission);
      if (device.onDevice) await cloud.submitSarnellProject(submission, key);
      else void dialogs.tell('Error Submitting Project', 'Projects of this partner are submitted from a phone.', 'OK');
    });
  }

  /**
   * Syncs the project. The cloud client tells the result as far as `alert` says. A job's records go with its report.
   */
  saveToCloud(key: string, alert: SyncAlert): Promise<void> {
    return this.busy('Saving Data to Cloud...', async () => {
      const { cloud, dialogs, engine, vars } = this.needs;
      const report = vars.projects[key]?.service_titan_job_id ? await engine.gatherProjectData(key) : undefined;
      await cloud.saveCustomerSiteEquipment(report, alert, key);
      // The technician has left the project, and may close the app.
      if (alert === 'failures')
        cloud.tellWhenArrived(key, (hasWaited) => hasWaited && dialogs.brief('All photos have been sent'));
    });
  }

  /** Submits a project, unless a colleague or the app has done so meanwhile: the office would get it twice. */
  private submit(
    key: string,
    send: (submission: ProjectSubmission) => Promise<void>,
    needsMap = (): boolean => false,
  ): Promise<void> {
    return this.busy('Submitting Data...', async () => {
      const { captureMap, dialogs, engine, vars } = this.needs;
      const { submitted } = vars.projects[key];
      const isAsBefore = (): boolean => submitted === vars.projects[key].submitted;
      if (!submitted) await vars.bringUpToDate?.(key);
      if (isAsBefore()) {
        if (needsMap()) await captureMap(key);
        const submission = await engine.gatherProjectData(key);
        if (isAsBefore()) {
          this.noteComplete(key);
          return send(submission);
        }
      }
      const text = 'This project has been submitted before. Submit it again only if something has changed since.';
      void dialogs.tell('Already Submitted', text, 'OK');
    });
  }

  private noteComplete(key: string): void {
    const { vars } = this.needs;
    completeProject(vars, key);
    void vars.storeProjectStructure();
  }

  /** Syncs in the background; silent where a submission of its own tells the result. */
  private save(key: string, report: ProjectSubmission, alert: SyncAlert = false): void {
    const { cloud, dialogs } = this.needs;
    cloud
      .saveCustomerSiteEquipment(report, alert, key)
      .then(() => alert && cloud.tellWhenArrived(key, () => dialogs.brief('Project submitted')))
      .catch((error: unknown) => console.warn('Saving a completed project:', String(error)));
  }

  /** Shows an overlay during the work. The cloud client may close it earlier, and tells failures by itself. */
  private async busy(text: string, work: () => Promise<void>): Promise<void> {
    const { cloud, dialogs } = this.needs;
    const overlay = (cloud.loading = dialogs.busy(text));
    try {
      await work();
    } catch (error) {
      console.warn(text, String(error));
    } finally {
      void overlay.close();
    }
  }
}
